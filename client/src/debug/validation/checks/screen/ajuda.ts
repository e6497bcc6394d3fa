import { sleep } from "../../../../base/clock";
import { readStored } from "../../../../base/storage";
import { CIRCLE_MANA, MONSTERS, RECIPES, recipeFor, SKILLS, SKIN, SPELLS } from "../../../../data/index";
import { itemSources } from "../../../../ui/help/sources";
import { itemUses } from "../../../../ui/help/uses";
import { displayTier } from "../../../../ui/icons/item-pictures";
import { liveResourceCensus, RESOURCE_CENSUS, resourceKeys } from "../../../../world/rules/resource-census";
import type { DebugApi } from "../../../types";
import { inBareFrame } from "../../fixtures/bare-frame";
import { find, findAll, mustFind, pointer, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";
import { onEnd, swap } from "../../undo";

const check = checksOf("ajuda");

/** Text of the open page of the encyclopedia; empty while it is closed. */
const textoDaAjuda = (): string => find("#ajuda:not(.hidden) .ajbody")?.textContent ?? "";

/** A fresh character with an empty bag, and the choices of the panels as on the first day. */
function begin(d: DebugApi, template: string) {
  d.newChar(template);
  d.clearInv();
  const hud = wholeHud(d);
  const reset = (): void => {
    hud.fecharAjuda?.();
    hud.closePanel();
    hud.craftMats = {};
    hud.ctab = {};
  };
  reset();
  onEnd(reset);
  return hud;
}

const recipeOf = (card: ParentNode) => {
  const id = card.querySelector<HTMLElement>("[data-craft]")?.dataset["craft"];
  return RECIPES.find((recipe) => recipe.id === id);
};

check(
  380,
  'criação: cada ingrediente mostra "tenho/preciso" igual ao inventário (verde/vermelho), skill, chance e o que falta',
  (a, d) => {
    const { g } = d;
    const hud = begin(d, "artesao");
    hud.craftPode = false;
    d.give("couro", 3);
    d.give("tecido");
    d.give("tesoura");
    hud.craftMats = { tear: "couro" };
    hud.openCraft("tear");
    const tabs = findAll("#panel [data-ctab]").flatMap(({ dataset }) =>
      dataset["ctab"] && dataset["ctab"] !== "rep" ? dataset["ctab"] : [],
    );
    a.gt(tabs.length, 1, "abas");
    const show = (tab: string): void => {
      hud.ctab = { "craft:tear": tab };
      hud.renderPanel?.();
    };
    let cards = 0;
    let chips = 0;
    for (const tab of tabs) {
      show(tab);
      for (const card of findAll("#panel .recipe")) {
        const recipe = recipeOf(card);
        if (!recipe) continue;
        cards++;
        const { ins, diff } = recipeFor(recipe, "couro");
        const own = [...card.querySelectorAll<HTMLElement>(".ajchip")];
        for (const chip of own) {
          chips++;
          const id = chip.dataset["ajopen"]?.slice(3) ?? "";
          const need = ins[id] ?? 0;
          const has = g.countItem(id);
          a.gt(need, 0, `${recipe.id}: ${id} é ingrediente`);
          a.eq(chip.querySelector(".ajq")?.textContent, `${has}/${need}`, `${recipe.id}: ${id}`);
          a.eq(chip.classList.contains("ok"), has >= need, `${recipe.id}: cor de ${id}`);
        }
        a.eq(own.length, Object.keys(ins).length, `${recipe.id}: um chip por ingrediente`);
        const facts = card.querySelector(".rc")?.textContent ?? "";
        const skill = new RegExp(`${SKILLS[recipe.skill]?.name} [\\d,]+ / dif\\. ${diff}`);
        a.ok(skill.test(facts) && /chance \d+%/.test(facts), `${recipe.id}: ${facts}`);
        a.eq(!!card.querySelector(".rfalta"), !g.canCraft(recipe, 1, "couro"), `${recipe.id}: linha do que falta`);
      }
    }
    a.ok(cards > 3 && chips > 3, `${cards} receitas, ${chips} ingredientes`);

    d.give("couro", 20);
    const counters: string[] = [];
    const results: string[] = [];
    for (const tab of tabs) {
      show(tab);
      counters.push(find('#panel [data-ajopen="it:couro"] .ajq')?.textContent ?? "");
      results.push(...findAll("#panel .rres").map((line) => line.textContent ?? ""));
    }
    a.ok(
      counters.some((text) => text.startsWith("23/")),
      `contador acompanha: ${counters}`,
    );
    a.ok(
      results.some((text) => /Armadura \d/.test(text)),
      "resultado mostra a armadura",
    );
  },
);

check(381, 'filtro "Posso criar agora": só receitas possíveis, lembrado, e desligar volta tudo', (a, d) => {
  const { g } = d;
  const hud = begin(d, "artesao");
  hud.craftPode = false;
  d.skill("culinaria", 100);
  d.give("peixe", 2);
  hud.ctab = { "craft:fogueira": "food" };
  hud.openCraft("fogueira");
  const shown = () => findAll("#panel [data-craft]").map(({ dataset }) => dataset["craft"] ?? "");
  const all = shown().length;
  a.gt(all, 2, "receitas");
  find("#panel [data-crpode]")?.click();
  a.eq(hud.craftPode, true, "ligado");
  a.ok(shown().length >= 1 && shown().length < all, `${shown().length} de ${all}`);
  for (const id of shown())
    a.ok(g.canCraft(RECIPES.find((recipe) => recipe.id === id)!, 1, "ferro"), `${id} dá para criar`);
  a.ok(find("#panel [data-crpode]")?.classList.contains("on"), "botão aceso");
  a.ok(["1", null].includes(readStored("tessmar_crpode")), "lembrado");
  d.clearInv();
  hud.renderPanel?.();
  a.eq(shown().length, 0, "mochila vazia: nada");
  a.ok(find("#panel .crvazio"), "e diz por quê");
  find("#panel [data-crpode]")?.click();
  a.eq(shown().length, all, "desligar volta tudo");
});

check(
  382,
  "detalhe de material: fontes reais (couro T1: as criaturas certas, onde vivem), mercadores, coleta e usos",
  (a, d) => {
    const { world } = d.g;
    const hud = begin(d, "guerreiro");
    const sourcesOf = (id: string, context = hud.ajudaCtx()) => itemSources(id, context)!;
    const sorted = (list: Iterable<string>) => [...new Set(list)].sort().join();
    const { esfolar, saque } = sourcesOf("couro");
    const skinned = esfolar.map(({ mob }) => mob);
    a.eq(sorted(skinned), sorted(Object.keys(SKIN).filter((mob) => SKIN[mob]?.couro)), "esfolar couro");
    const carriers = Object.keys(MONSTERS).filter((mob) => MONSTERS[mob]?.loot.some(([id]) => id === "couro"));
    a.eq(sorted(saque.map(({ mob }) => mob)), sorted(carriers), "saque de couro");
    a.ok(!skinned.some((mob) => SKIN[mob]?.couro_grosso), "nenhuma dá couro grosso");
    a.ok(esfolar.find(({ mob }) => mob === "cervo")?.areas.includes("vale"), "cervo no vale");
    const thick = sourcesOf("couro_grosso").esfolar;
    const has = (mob: string) => thick.some((source) => source.mob === mob);
    a.ok(has("lobo") && !has("coelho"), "couro grosso: lobo sim, coelho não");
    a.eq(thick[0]?.lamina, 2, "lâmina T2");

    hud.abrirAjuda?.("it:couro");
    a.ok(hud.ajudaAberta(), "abriu");
    const text = textoDaAjuda();
    for (const mob of skinned) a.ok(text.includes(MONSTERS[mob]?.name ?? "?"), `cita ${mob}`);
    for (const word of ["Vale de Aurora", "Esfolar", "Para que serve", "Tier I"]) a.ok(text.includes(word), word);

    a.ok(
      itemUses("couro").receitas.some(({ r }) => r.station === "tear"),
      "couro no tear",
    );
    a.ok(
      itemUses("couro_grosso").receitas.some(({ mat }) => mat === "grosso"),
      "couro grosso como material",
    );
    a.ok(
      itemUses("cinza_sulfurosa").magias.some(({ spell }) => spell === "seta_magica"),
      "reagente da seta mágica",
    );
    a.ok(
      sourcesOf("tecido").loja.some(({ vendor }) => vendor === "tobias"),
      "tecido com Tobias",
    );
    const gathered = (id: string, skill: string) =>
      sourcesOf(id).coleta.find((source) => source.skill === skill)?.areas;
    a.ok(gathered("minerio_ferro", "mineracao")?.includes("vale"), "ferro no vale");
    const waters = gathered("peixe_abissal", "pesca");
    a.ok(waters?.includes("ice") && !waters.includes("coast"), `peixe abissal: ${waters}`);
    a.gt(itemSources("sal_cinza")?.outro.length ?? 0, 0, "sal de cinza: outra fonte");

    const live = liveResourceCensus(world);
    for (const area of ["vale", ...(world.areas?.list() ?? [])])
      a.eq(
        JSON.stringify(live[area] ?? []),
        JSON.stringify(RESOURCE_CENSUS[area]),
        `censo de ${area} em dia (refaça com g.ui.censoColetaCompleto())`,
      );
    const near = world.nodes.filter(({ x }) => Math.abs(x) < 600);
    a.eq(resourceKeys(near).join(), RESOURCE_CENSUS.vale.join(), "censo do vale");

    find("#ajuda .ajout")?.click();
    a.eq(hud.ajPilha.length, 2, "abre por cima");
    find("#ajuda .ajback")?.click();
    a.eq(hud.ajPilha.length, 1, "volta");
    find("#ajuda .ajx")?.click();
    a.ok(find("#ajuda")?.classList.contains("hidden"), "X fecha");
    hud.abrirAjuda?.("it:couro");
    find("#ajuda .ajbg")?.click();
    a.ok(!hud.ajudaAberta(), "tocar fora fecha");
  },
);

check(
  383,
  'detalhe de magia: círculo, mana, skill, reagentes com quantidade e onde achar cada um; o "?" do grimório abre sem conjurar',
  (a, d) => {
    const { g } = d;
    const hud = begin(d, "mago");
    d.give("grimorio_5");
    d.learn("all");
    d.reagents(1);
    hud.openPanel("book");
    g.cast = null;
    const { c, regs } = SPELLS.bola_de_fogo!;
    hud.ctab = { "book:": String(c) };
    hud.renderPanel?.();
    find('#panel [data-ajopen="mg:bola_de_fogo"]')?.click();
    a.ok(hud.ajudaAberta() && !g.cast && hud.panelMode === "book", "abre sem conjurar");
    const text = textoDaAjuda();
    a.ok(text.includes("Terceiro círculo"), "círculo");
    a.ok(text.includes(`Mana${CIRCLE_MANA[c]}`), "mana");
    a.ok(/Skill necessária\s*Magia/.test(text), "skill");
    for (const [id, need] of Object.entries(regs)) {
      const chip = find(`#ajuda .ajreg .ajchip[data-ajopen="it:${id}"]`);
      a.eq(chip?.querySelector(".ajq")?.textContent, `${g.countItem(id)}/${need}`, `${id}: quantidade`);
      a.ok(/Maga Selene|à venda/.test(chip?.closest(".ajreg")?.textContent ?? ""), `${id}: onde achar`);
    }
    a.ok(text.includes("Como aprender") && text.includes("Maga Selene"), "pergaminho à venda");
    find("#ajuda .ajreg .ajchip")?.click();
    a.eq(hud.ajPilha.length, 2, "reagente por cima");
    a.ok(/Saque|Mercadores|Coleta/.test(textoDaAjuda()), "fontes do reagente");
  },
);

check(
  384,
  "toque longo num item da mochila abre a ajuda (sem arrastar nem selecionar); fora das janelas não",
  async (a, d) => {
    const hud = begin(d, "guerreiro");
    d.give("couro_grosso", 4);
    hud.openPanel("inv");
    const slot = () => find('#panel .bag .islot[data-i="0"]')!;
    const { left, top, width, height } = slot().getBoundingClientRect();
    const touch = { pointerId: 7, pointerType: "touch", isPrimary: true, button: 0 };
    const send = (type: string) => slot().dispatchEvent(pointer(type, left + width / 2, top + height / 2, touch));
    send("pointerdown");
    await sleep(650);
    a.ok(textoDaAjuda().includes("Couro Grosso"), "abre a página do item");
    a.ok(!hud.drag, "sem arrastar");
    send("pointerup");
    slot().click();
    a.eq(hud.selInv, -1, "sem selecionar");
    hud.fecharAjuda?.();
    send("pointerdown");
    send("pointerup");
    await sleep(600);
    a.ok(!hud.ajudaAberta(), "toque curto não abre");
  },
);

/** Descendants that stick out of an element's right edge, but for strips that scroll by themselves. */
function overhang(body: HTMLElement): string {
  const edge = body.getBoundingClientRect().right + 1;
  const out = [...body.querySelectorAll(":not(.ctabs *)")].filter(
    (element) => element.getBoundingClientRect().right > edge,
  );
  return out
    .slice(0, 4)
    .map(({ tagName, className }) => `${tagName}.${className}`)
    .join(" ");
}

check(
  385,
  'janelas cabem no celular 375×812: criação e tela "?" sem rolagem lateral, alvos ≥ 44 px, rolagem própria',
  async (a, d) => {
    const hud = begin(d, "artesao");
    d.give("couro", 2);
    hud.craftMats = { tear: "couro" };
    hud.openCraft("tear");
    hud.abrirAjuda?.("it:couro");
    const [width, height] = [375, 812] as const;
    await inBareFrame("#hud, #panel, #ajuda", [width, height], (page) => {
      page.querySelector("#hud")?.classList.remove("hidden");
      const one = (selector: string): HTMLElement => mustFind(page, selector);
      const boxes = (selector: string) =>
        [...page.querySelectorAll(selector)].map((element) => element.getBoundingClientRect());
      for (const [win, body] of [
        ["#panel .pwin", "#panel .pbody"],
        ["#ajuda .ajbox", "#ajuda .ajbody"],
      ] as const) {
        const { left, right, top, bottom } = one(win).getBoundingClientRect();
        const inside = left >= 0 && right <= width + 0.5 && top >= 0 && bottom <= height + 0.5;
        a.ok(inside, `${win}: ${left}–${right} × ${top}–${bottom}`);
        const { scrollWidth, clientWidth } = one(body);
        a.ok(scrollWidth <= clientWidth + 1, `${body} sem rolagem lateral: ${overhang(one(body))}`);
      }
      const chips = boxes("#panel .ajchip");
      a.ok(chips.length && chips.every((chip) => chip.height >= 44 && chip.right <= width), "ingredientes ≥ 44 px");
      a.ok(one("#panel .rq").getBoundingClientRect().width >= 26, 'botão "?"');
      const { overflowY } = page.defaultView!.getComputedStyle(one("#ajuda .ajbody"));
      a.ok(/auto|scroll/.test(overflowY), `rolagem própria: ${overflowY}`);
      const close = one("#ajuda .ajx").getBoundingClientRect();
      a.ok(close.width >= 44 && close.height >= 44, `fechar ${close.width}×${close.height}`);
      a.ok(
        boxes("#ajuda .ajout, #ajuda .ajchip").every((box) => box.height >= 44),
        "alvos da ajuda ≥ 44 px",
      );
      const seal = page.defaultView!.getComputedStyle(one("#panel .ttag"));
      a.ok(Number.parseFloat(seal.fontSize) >= 8, `selo: ${seal.fontSize}`);
    });
  },
);

/** Tiers that a plain stack shows; 0 for none. */
const SEALS: Readonly<Record<string, number>> = {
  ...{ couro: 1, couro_grosso: 2, lingote_cobre: 2, tora_freixo: 3, carne_assada: 1, tecido: 1, esturjao: 4 },
  ...{ pocao_vida: 0, ginseng: 0, perg_curar: 0, bandagem: 0 },
};
const ROMAN = ["", "I", "II", "III", "IV", "V"];

check(
  379,
  "selo de tier: nos ícones com tier (material, comida, equipamento) e não nos sem tier, em mochila, banco, consignação, correio, troca e criação",
  (a, d) => {
    const { g } = d;
    const hud = begin(d, "guerreiro");
    for (const [id, tier] of Object.entries(SEALS)) {
      d.give(id, 2);
      a.eq(displayTier({ id }), tier, `selo de ${id}`);
    }
    d.give("espada_longa", 1, { mat: "valorita" });
    a.eq(displayTier({ id: "espada_longa", mat: "valorita" }), 5, "selo da espada de valorita");

    /** Every picture of a list shows the tier of its stack, or none. */
    const sealed = (label: string, selector: string, key: string): void => {
      const slots = findAll(selector);
      a.gt(slots.length, 5, `${label}: ${slots.length} itens`);
      for (const slot of slots) {
        const stack = g.state.inv[Number(slot.dataset[key])];
        if (!stack) continue;
        const seal = slot.querySelector(".ttag")?.textContent ?? "";
        a.eq(seal, ROMAN[displayTier(stack)], `${label}: ${stack.id}`);
      }
    };
    /** Lists that only a server fills are written beside the page. */
    const beside = (html: string, run: () => void): void => {
      const box = document.createElement("div");
      box.id = "ajtst";
      box.innerHTML = html;
      document.body.append(box);
      try {
        run();
      } finally {
        box.remove();
      }
    };
    hud.openPanel("inv");
    sealed("mochila", "#panel .bag .islot[data-i]", "i");
    a.ok(/--tc:\s*#/.test(find("#panel .bag .ttag")?.getAttribute("style") ?? ""), "cor do tier");
    hud.openPanel("bank");
    sealed("banco", "#panel [data-dep]", "dep");
    hud.closePanel();

    swap(g, "netHas", () => true);
    swap(g, "net", { ...g.net, account: "teste" });
    swap(g, "consign", { l: [], max: 8 });
    hud.ctab = { "consign:": "vender" };
    swap(hud, "panelMode", "consign");
    swap(hud, "panelArg", undefined);
    beside(hud.htmlConsign(), () => sealed("consignação", "#ajtst [data-csel]", "csel"));
    swap(g, "mailReady", () => true);
    beside(hud.htmlMail(), () => sealed("correio", "#ajtst [data-mi]", "mi"));
    const none = { items: [], gold: 0, ok: false };
    swap(g, "trade", {
      ...{ id: 9, name: "Teste", draft: none },
      mine: { ...none, items: [{ id: "couro_grosso", qty: 2 }] },
      theirs: { ...none, items: [{ id: "pocao_vida", qty: 1 }] },
    });
    beside(hud.htmlTrade(), () =>
      a.ok(
        findAll("#ajtst .ttag").some(({ textContent }) => textContent === "II"),
        "troca: selo do couro grosso",
      ),
    );
    g.trade = null;

    hud.panelMode = null;
    hud.ctab = { "craft:tear": "res" };
    hud.openCraft("tear");
    const chips = findAll("#panel .recipe .ajchip");
    a.gt(chips.length, 0, "ingredientes na criação");
    for (const chip of chips) {
      const id = (chip.dataset["ajopen"] ?? "").split(":")[1] ?? "";
      a.eq(!!chip.querySelector(".ttag"), displayTier({ id }) > 0, `ingrediente ${id}`);
    }
  },
);
