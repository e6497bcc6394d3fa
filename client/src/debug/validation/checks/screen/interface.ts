/** Panels and settings. */
import { sleep } from "../../../../base/clock";
import { finePointer } from "../../../../base/pointer";
import { readStored, removeStored, writeStored } from "../../../../base/storage";
import { MONSTERS, RECIPES, VENDORS } from "../../../../data/index";
import type { ItemPiece } from "../../../../data/types";
import type { PanelArg, PanelMode } from "../../../../ui/types";
import { openField } from "../../fixtures/field";
import { find, findAll, pointer, showHud, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

const check = checksOf("interface");
const rule = checksOf("interface", { headless: true });

check(
  105,
  "mochila: arrastar muda a ordem, Organizar junta pilhas e ordena por tipo e tier, selo I–V nos itens com tier",
  async (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    d.clearInv();
    d.give("tora", 3);
    d.give("espada_longa", 1, { mat: "valorita" });
    d.give("pocao_vida", 2);
    d.give("espada_longa");
    g.state.inv.push({ id: "tora", qty: 4 });
    const order = () => g.state.inv.map((stack) => stack.id);
    const [first] = order();
    const { length } = g.state.inv;
    a.eq(g.moveInvItem(0, 3), 3, "move a 1ª casa para a 4ª");
    a.eq(order()[3], first, "o item foi para a casa nova");
    a.eq(g.state.inv.length, length, "nada some");
    a.eq(g.moveInvItem(1, 99), length - 1, "além do fim vai para o fim");
    a.eq(g.moveInvItem(9, 0), 9, "origem inválida não muda nada");

    g.ui.openPanel("inv");
    await sleep(50);
    const slots = () => findAll("#panel .islot[data-i]");
    const seals = slots().map((slot) => slot.querySelector(".ttag")?.textContent ?? "");
    a.ok(seals.includes("V") && seals.includes("I"), `selo V na espada de valorita e I na de ferro: ${seals}`);
    const potion = order().indexOf("pocao_vida");
    a.ok(!find(`#panel .islot[data-i="${potion}"] .ttag`), "poção sem selo");

    find("#panel [data-act=sortinv]")?.click();
    const logs = g.state.inv.filter((stack) => stack.id === "tora");
    a.eq(logs.length, 1, "as duas pilhas de tora viram uma");
    a.eq(logs[0]?.qty, 7, "com 7 toras");
    const [best] = g.state.inv;
    a.ok(best?.id === "espada_longa" && best.mat === "valorita", `armas primeiro, maior tier antes: ${order()}`);
    a.ok(order().indexOf("pocao_vida") < order().indexOf("tora"), "consumíveis antes dos materiais");

    g.ui.renderPanel?.();
    await sleep(50);
    const errors: string[] = [];
    const onError = (event: ErrorEvent) => void errors.push(event.message);
    window.addEventListener("error", onError);
    onEnd(() => window.removeEventListener("error", onError));
    const nameAt = (i: number) => `${g.state.inv[i]?.id} ${g.state.inv[i]?.mat ?? ""}`;
    const moved = nameAt(0);
    const corner = (i: number) => {
      const box = find(`#panel .islot[data-i="${i}"]`)?.getBoundingClientRect() ?? new DOMRect();
      return [box.left + 10, box.top + 10] as const;
    };
    const [x0, y0] = corner(0);
    const [x1, y1] = corner(2);
    const touch = { pointerId: 9, pointerType: "touch", isPrimary: true };
    find('#panel .islot[data-i="0"]')?.dispatchEvent(pointer("pointerdown", x0, y0, touch));
    for (let i = 1; i <= 5; i++)
      document.body.dispatchEvent(pointer("pointermove", x0 + ((x1 - x0) * i) / 5, y0 + ((y1 - y0) * i) / 5, touch));
    a.ok(find(".dragghost"), "o ícone acompanha o dedo");
    a.ok(find('#panel .islot[data-i="2"]')?.classList.contains("dropto"), "a casa de destino fica marcada");
    (document.elementFromPoint(x1, y1) ?? document.body).dispatchEvent(pointer("pointerup", x1, y1, touch));
    a.eq(nameAt(2), moved, "arrastar pela tela muda a ordem");
    a.ok(!errors.length, `sem erro no arraste: ${errors[0]}`);
    g.ui.closePanel();
  },
);

check(132, "todos os painéis abrem e fecham", (a, d) => {
  const { g } = d;
  d.learn("all");
  const deer = d.spawn("cervo", 2, { passive: true });
  deer.die(g.me);
  const plain: PanelMode[] = ["inv", "skills", "book", "pets", "settings", "map", "chat", "bank", "quests"];
  const panels: [PanelMode, PanelArg?][] = [
    ...plain.map((mode): [PanelMode] => [mode]),
    ["hotbar", 0],
    ["loot", deer.id],
    ...Object.keys(VENDORS).map((vendor): [PanelMode, PanelArg] => ["vendor", vendor]),
  ];
  const panel = find("#panel");
  for (const [mode, arg] of panels) {
    g.ui.openPanel(mode, arg);
    a.ok(!panel?.classList.contains("hidden"), `painel ${mode}`);
    a.gt(panel?.textContent?.length ?? 0, 10, `conteúdo ${mode}`);
  }
  g.ui.closePanel();
  a.ok(panel?.classList.contains("hidden"), "painel fechado");
});

check(133, "HUD atualiza com o estado", (a, d) => {
  showHud(d);
  wholeHud(d).updateHotbar(d.g);
  a.ok(findAll(".hb").length >= 6, "atalhos");
});

rule(134, "comandos de debug no chat", async (a, d) => {
  const { g } = d;
  swap(g, "debugMode", true);
  g.sendChat("/skill pesca 77");
  await sleep(0);
  a.eq(g.state.skills.pesca, 77, "pesca 77");
});

check(157, "celular: bigorna, escriba, mercador, habilidades e grimório em abas (sem lista longa)", (a, d) => {
  const hud = wholeHud(d);
  d.stage();
  const tabs = () => findAll("#panel [data-ctab]");
  const body = () => find("#panel .pbody")?.innerHTML;
  const panels: [name: string, open: () => void][] = [
    ["bigorna", () => hud.openCraft("bigorna")],
    ["escriba", () => hud.openCraft("escriba")],
    [
      "selene",
      () => {
        hud.vendTab = "buy";
        hud.openVendor("selene");
      },
    ],
    ["skills", () => hud.openPanel("skills")],
    ["book", () => hud.openPanel("book")],
  ];
  for (const [name, open] of panels) {
    hud.closePanel();
    open();
    a.gt(tabs().length, 1, `${name}: ${tabs().length} abas`);
    const before = body();
    tabs()[1]?.click();
    a.ok(body() !== before, `${name}: trocar de aba muda o conteúdo`);
    a.eq(
      tabs().findIndex((tab) => tab.classList.contains("on")),
      1,
      `${name}: a segunda aba fica acesa`,
    );
  }
  hud.closePanel();
  hud.craftMats = { bigorna: "cobre" };
  hud.ctab = { "craft:bigorna": "tool" };
  hud.openCraft("bigorna");
  const tools = findAll("#panel [data-craft]").map(
    ({ dataset }) => RECIPES.find((recipe) => recipe.id === dataset["craft"])?.out[0],
  );
  const right = tools.includes("picareta_3") && !tools.includes("picareta_2") && !tools.includes("picareta_4");
  a.ok(right, `aba cobre/ferramentas: ${tools}`);
  hud.closePanel();
  hud.craftMats = {};
  hud.ctab = {};
  a.ok(find("#panel")?.classList.contains("hidden"), "painel fechado");
  d.newChar("guerreiro");
  d.tp(-40, 60);
});

check(
  163,
  'cards de skills e magias com ícone, descrição e barra; o "?" abre o detalhe; mapa só pelo minimapa',
  (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    d.skill("taticas", 72);
    hud.openPanel("skills");
    const cards = findAll("#panel .card.sk");
    a.gt(cards.length, 3, `${cards.length} cards de skill`);
    const whole = cards.every((card) =>
      [".cic", ".cd", ".cbar", ".cinfo"].every((part) => card.querySelector(part) !== null),
    );
    a.ok(whole, 'cada card: ícone, descrição, barra e "?"');
    find('#panel [data-info="sk:taticas"]')?.click();
    a.ok(find("#panel .cdetail")?.textContent?.includes("Como treinar"), "detalhe da skill");
    find("#panel .cdclose")?.click();
    a.ok(!find("#panel .cdetail"), "X fecha o detalhe");

    d.give("grimorio_5");
    d.learn("all");
    d.reagents(3);
    hud.openPanel("book");
    g.cast = null;
    a.gt(findAll("#panel .card.mg").length, 3, "cards de magia");
    find('#panel [data-ajopen="mg:curar"]')?.click();
    const shown = find("#ajuda .ajbody")?.textContent?.includes("Mana");
    a.ok(shown && !g.cast && hud.panelMode === "book", 'o "?" da magia abre o detalhe (tela de ajuda) sem conjurar');
    hud.fecharAjuda?.();
    hud.closePanel();
    a.ok(!find("#menubar [data-p=map]"), "sem botão de mapa na barra");
    find("#mapwrap")?.click();
    a.eq(hud.panelMode, "map", "tocar no minimapa abre o mapa");
    hud.closePanel();
  },
);

check(164, "tela aberta: as mensagens aparecem numa faixa por cima do painel e somem ao fechar", (a, d) => {
  const { ui } = d.g;
  const lines = () => findAll("#plog .plogline").map((line) => line.textContent ?? "");
  ui.openPanel("inv");
  ui.log("mensagem de teste da faixa");
  a.ok(
    lines().some((line) => line.includes("mensagem de teste da faixa")),
    "mensagem na faixa",
  );
  const [strip, panel] = ["#plog", "#panel"].map((id) => getComputedStyle(find(id) ?? document.body));
  const above = Number(strip?.zIndex) > Number(panel?.zIndex);
  a.ok(above && strip?.pointerEvents === "none", "acima do painel e sem bloquear toques");
  ui.closePanel();
  a.eq(lines().length, 0, "fechar a tela limpa a faixa");
  ui.log("sem tela aberta");
  a.eq(lines().length, 0, "sem tela, só o log lateral");
});

check(
  296,
  'textos flutuantes: "errou" e "esquivou" menores e cinza; dano e "errou" nascem acima da plaqueta do nome, sem cobri-la',
  (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    openField(d, 40);
    hud.closePanel();
    const goblin = d.spawn("goblin", 6, { passive: true, angle: 0.75 * Math.PI });
    goblin.hp = goblin.maxHp - 5;
    d.target(goblin);
    d.step(0.1);
    const clear = () => {
      for (const { el } of hud.floats.splice(0)) el.remove();
    };
    clear();
    showHud(d);
    const label = hud.labelEls.get(`m${goblin.id}`);
    a.ok(label, "plaqueta do goblin");
    if (!label) return;
    const head = goblin.headPos(g.pos.clone());
    hud.floatText(head, "errou", "#cccccc");
    hud.floatText(head, "12", "#ffffff");
    hud.floatText(head, "31!", "#ffdd33", true);
    hud.floatText(g.headPos(), "esquivou", "#bbbbbb");
    showHud(d);
    const [missed, damage, critical, dodged] = hud.floats.map((float) => float.el);
    if (!missed || !damage || !critical || !dodged) throw new Error("textos não criados");
    const size = (element: HTMLElement) => Number.parseFloat(getComputedStyle(element).fontSize);
    a.ok(missed.classList.contains("miss") && size(missed) <= 13.5, `errou menor: ${size(missed)} px`);
    a.ok(size(damage) >= 16, `dano: ${size(damage)} px`);
    const [r = 0, green = 0, b = 0] = (getComputedStyle(missed).color.match(/\d+/g) ?? []).map(Number);
    a.ok(r === green && green === b && r >= 140 && r <= 169, `errou cinza: ${r}, ${green}, ${b}`);
    a.ok(dodged.classList.contains("miss"), "esquivou menor");

    const tag = label.getBoundingClientRect();
    for (const [element, name] of [
      [missed, "errou"],
      [damage, "dano"],
      [critical, "crítico"],
    ] as const) {
      const box = element.getBoundingClientRect();
      const covers = box.bottom > tag.top + 1 && box.top < tag.bottom && box.right > tag.left && box.left < tag.right;
      a.ok(!covers, `${name} não cobre a plaqueta`);
      a.ok(box.bottom <= tag.top + 1 && tag.top - box.bottom < 30, `${name} logo acima da plaqueta`);
    }
    const own = hud.labelEls.get("me")?.getBoundingClientRect();
    a.ok(own && dodged.getBoundingClientRect().bottom <= own.top + 1, "esquivou acima da plaqueta do herói");
    clear();
    d.remove(goblin);
  },
);

/** Ticks a control of the open panel as the player's finger would. */
function tick(selector: string, on: boolean): void {
  const box = find(selector) as HTMLInputElement | null;
  if (!box) return;
  box.checked = on;
  box.dispatchEvent(new Event("change"));
}

/** Remembers a stored setting until the check is over. */
function keepStored(key: string): void {
  const before = readStored(key);
  onEnd(() => void (before === null ? removeStored(key) : writeStored(key, before)));
}

check(244, "configurações: opção de vibração liga e desliga (localStorage e ponte do APK)", (a, { g }) => {
  keepStored("tessmar_vibra");
  removeStored("tessmar_vibra");
  const told: boolean[] = [];
  const page = window as { TessmarNativo?: unknown };
  const { TessmarNativo: before } = page;
  page.TessmarNativo = { vibracao: (on: boolean) => told.push(on), vibracaoLigada: () => told.at(-1) ?? true };
  onEnd(() => {
    g.ui.closePanel();
    if (before === undefined) delete page.TessmarNativo;
    else page.TessmarNativo = before;
  });
  const ticked = () => (find("#setvib") as HTMLInputElement | null)?.checked;
  g.ui.openPanel("settings");
  a.ok(find("#setvib"), "opção Vibração nas configurações");
  a.ok(ticked(), "ligada por padrão");
  tick("#setvib", false);
  a.eq(readStored("tessmar_vibra"), "0", "desligada fica guardada");
  a.eq(told.at(-1), false, "avisa o APK (desliga a vibração do toque longo)");
  a.ok(!navigator.vibrate?.(50), "a página não vibra");
  g.ui.closePanel();
  g.ui.openPanel("settings");
  a.eq(ticked(), false, "reabrir mostra desligada");
  tick("#setvib", true);
  a.eq(told.at(-1), true, "religa");
});

check(
  402,
  "joystick: desligado no PC (Configurações liga); toque curto na área dele vai para o mundo, arrastar anda",
  (a, { g }) => {
    const before = readStored("tessmar_joy");
    keepStored("tessmar_joy");
    onEnd(() => document.body.classList.toggle("nojoy", before !== "1"));
    removeStored("tessmar_joy");
    const zone = () => find("#joyzone")!;
    const displayed = () => getComputedStyle(zone()).display !== "none";
    const choose = (on: boolean): void => {
      g.ui.openPanel("settings");
      tick("#setjoy", on);
      g.ui.closePanel();
    };
    g.ui.openPanel("settings");
    if (finePointer()) a.ok(!(find("#setjoy") as HTMLInputElement).checked, "desligado no PC");
    g.ui.closePanel();
    choose(true);
    a.ok(!document.body.classList.contains("nojoy") && displayed(), "ligado: a área aparece");
    a.eq(readStored("tessmar_joy"), "1", "fica guardado");

    const picks: unknown[] = [];
    const own = g as Partial<typeof g>;
    own.pickAt = (...args: unknown[]) => picks.push(args) > 0;
    onEnd(() => delete own.pickAt);
    const { left, bottom } = zone().getBoundingClientRect();
    const touch = (type: string, dx: number) =>
      zone().dispatchEvent(pointer(type, left + 80 + dx, bottom - 90, { pointerId: 7, pointerType: "touch" }));
    const { input } = g;
    touch("pointerdown", 0);
    touch("pointerup", 3);
    a.eq(`${picks.length} ${input.jx}`, "1 0", "toque curto vai para o mundo");
    touch("pointerdown", 0);
    touch("pointermove", 5);
    a.eq(input.jx, 0, "tremor de 5 px não anda");
    touch("pointermove", 45);
    a.gt(input.jx, 0.5, "arrastar anda");
    touch("pointerup", 45);
    a.eq(`${picks.length} ${input.jx}`, "1 0", "soltar para");
    delete own.pickAt;
    choose(false);
    a.ok(document.body.classList.contains("nojoy") && !displayed(), "desligado: a área some");
  },
);

check(142, "ícones de arte por pilha: animal pela espécie (e barda) e armadura de metal pelo metal", async (a, d) => {
  const hud = wholeHud(d);
  const { uiR } = hud;
  if (!uiR) {
    a.ok(true, "sem UI 3D");
    return;
  }
  await uiR.iconsReady;
  const pathOf = (item: string | ItemPiece): string => {
    const markup = hud.icon(item);
    return /src="([^"]*)"/.exec(markup)?.[1] ?? markup.slice(0, 40);
  };
  const horse = { type: "cavalo", hp: 10, barda: { mat: "ferro", dura: 50 } };
  const cases: [item: string | ItemPiece, picture: string, message: string][] = [
    [{ id: "animal", qty: 1, pet: { type: "grifo", hp: 10 } }, "animal_grifo", "grifo na bolsa"],
    [{ id: "animal", qty: 1, pet: horse }, "animal_cavalo_barda", "cavalo com barda"],
    [{ id: "animal", qty: 1, pet: { type: "nao_existe", hp: 1 } }, "animal", "espécie sem arte: ícone genérico"],
    [{ id: "peitoral", mat: "valorita" }, "peitoral_valorita", "peitoral de valorita"],
    [{ id: "peitoral", mat: "ferro" }, "peitoral", "ferro usa o ícone base"],
    [{ id: "gibao_couro", mat: "draconico" }, "gibao_couro", "couro não muda (o jogo não tinge o conjunto de couro)"],
    ["barda", "barda", "barda com ícone próprio"],
  ];
  for (const [item, picture, message] of cases) a.eq(pathOf(item), `assets/icones/${picture}.webp`, message);
  for (const [type, { tame, summoned }] of Object.entries(MONSTERS))
    if (tame && !summoned) a.ok(uiR.art?.has(`animal_${type}`), `arte de animal_${type}`);
});

check(408, "dois toques rápidos: o painel espera também o segundo dedo", async (a, d) => {
  d.newChar("guerreiro");
  const { ui } = d.g;
  ui.openPanel("vendor", "tobias");
  const body = () => find("#panel .pbody");
  const touch = (type: string) => body()?.dispatchEvent(pointer(type, 9, 9, { pointerId: 9, pointerType: "touch" }));
  touch("pointerdown");
  touch("pointerup");
  await sleep(30);
  touch("pointerdown");
  const pressed = body();
  ui.refresh();
  await sleep(120);
  a.ok(pressed && body() === pressed, "nada muda sob o dedo");
  touch("pointerup");
  await sleep(120);
  a.ok(body() !== pressed, "depois do toque, o painel se atualiza");
  ui.closePanel();
});
