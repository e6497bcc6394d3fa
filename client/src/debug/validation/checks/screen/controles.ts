import { finePointer } from "../../../../base/pointer";
import { SPELLS } from "../../../../data/index";
import { newCharacter } from "../../../../game/rules/creation";
import type { DebugApi } from "../../../types";
import { openField } from "../../fixtures/field";
import { EMOJI, pressKey } from "../../fixtures/keys";
import { find, findAll, pointer, showHud, wholeHud } from "../../fixtures/page";
import { checksOf } from "../../registry";

const check = checksOf("controles");

function calmDown(d: DebugApi): void {
  d.god(false);
  d.clearArea(60);
  d.tp("town");
  d.g.target = null;
  d.g.setWar(false);
}

check(
  128,
  "janela do corpo: E pega tudo, F esfola; com a mochila aberta Q e os atalhos continuam valendo",
  async (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    d.god();
    openField(d, 40);
    Object.assign(g.state.opts, { autoLoot: false, autoSkin: false });
    d.equip("adaga", { mat: "cobre" });
    const wolf = d.spawn("lobo", 1.5);
    wolf.hp = 1;
    g.hurtCreature(wolf, 50);
    const corpse = () => g.corpses.find((each) => each.c === wolf);
    await d.stepUntil(corpse, 3);
    g.interactable = g.findInteract();
    pressKey("KeyE");
    a.eq(g.ui.panelMode, "loot", "E abre o corpo");
    const body = corpse();
    pressKey("KeyF");
    a.ok(body?.skinned, "F esfola o corpo aberto");
    pressKey("KeyE");
    a.eq(body?.items.length, 0, "E de novo pega tudo");
    a.ok(g.countItem("couro_grosso") || g.countItem("couro"), "couro na mochila");

    g.ui.closePanel();
    g.ui.openPanel("inv");
    d.give("pocao_vida");
    const potions = g.countItem("pocao_vida");
    g.state.hp = 10;
    g.potionCD = 0;
    pressKey("KeyQ");
    a.eq(g.countItem("pocao_vida"), potions - 1, "Q com a mochila aberta");
    a.eq(g.ui.panelMode, "inv", "janela continua aberta");
    pressKey("KeyI");
    a.ok(!g.ui.panelMode, "I fecha");
    calmDown(d);
  },
);

check(
  129,
  "barra de 12 atalhos (1–0, -, =) e 2 páginas no celular; modo de guerra liga e desliga com Espaço",
  (a, d) => {
    const { g } = d;
    const hud = wholeHud(d);
    d.newChar("guerreiro");
    d.god();
    openField(d, 40);
    a.eq(findAll("#actions .hb").length, 12, "12 botões");
    d.give("pocao_vida", 3);
    const potions = g.countItem("pocao_vida");
    const drink = (slot: number, key: string) => {
      g.setHotbar(slot, { t: "item", id: "pocao_vida" });
      g.state.hp = 10;
      g.potionCD = 0;
      pressKey(key);
    };
    drink(10, "Minus");
    a.eq(g.countItem("pocao_vida"), potions - 1, "tecla - usa o atalho 11");
    drink(6, "Digit7");
    a.eq(g.countItem("pocao_vida"), potions - 2, "tecla 7 usa o atalho 7");
    hud.setHbPage(1);
    a.ok(find("#actions")?.classList.contains("pg1"), "página 2");
    hud.setHbPage(0);

    g.state.opts.warMode = true;
    const wolf = d.target(d.spawn("lobo", 2));
    wolf.status.para = 99;
    pressKey("Space");
    a.ok(g.warOn && g.input.attack, "Espaço liga o ataque contínuo");
    d.step(0.5);
    a.ok(g.input.attack, "continua atacando sem segurar");
    pressKey("Space");
    a.ok(!g.warOn && !g.input.attack, "Espaço de novo desliga");
    pressKey("Space");
    wolf.die(g.me);
    g.target = null;
    d.clearArea(40);
    d.step(5.5);
    a.ok(!g.warOn, "desliga sozinho sem alvo");
    g.state.opts.warMode = false;
    calmDown(d);
  },
);

check(
  130,
  'HUD: dicas de tecla, hora e ouro sem emoji, placa "E — Minerar", Sem mana e saque automático ligado em personagem novo',
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    const { opts } = newCharacter("Novo", "#2f6fd6", "#e0ac7e", "guerreiro");
    a.ok(opts.autoLoot && opts.autoSkin, "personagem novo: saque e esfola automáticos ligados");
    showHud(d);
    const info = find("#infoline");
    a.ok(info && !EMOJI.test(info.textContent ?? ""), `sem emoji na hora e no ouro: ${info?.textContent}`);
    a.ok(info?.querySelector("svg"), "ícones SVG");
    for (const [button, key] of [
      ["attack", "Espaço"],
      ["potion", "Q"],
      ["dodge", "Shift"],
    ])
      a.eq(find(`#btn-${button} .kb`)?.textContent, key, "dicas Espaço, Q e Shift");
    if (!finePointer()) {
      a.ok(true, "pulado (tela de toque)");
      return;
    }
    d.skill("mineracao", 100);
    d.give("picareta");
    const rock = d.nearestNode("rock");
    a.ok(rock, "rocha no mundo");
    if (!rock) return;
    d.goToNode(rock);
    d.clearArea(20);
    g.interactT = 0;
    d.step(0.3);
    showHud(d);
    const plate = find("#eplate");
    const text = plate?.textContent ?? "";
    a.ok(plate && !plate.classList.contains("hidden") && text.startsWith("EMinerar"), `placa sobre a rocha: ${text}`);
    a.eq(find("#btn-interact .kb")?.textContent, "E", "botão de interagir mostra o E");
    d.tp("town");
  },
);

check(131, "arrastar magia do grimório para a barra (desktop)", (a, d) => {
  const { g } = d;
  d.newChar("mago");
  g.ui.openPanel("book");
  d.step(0.05);
  const card = findAll("#panel [data-spell]").find((each) => each.dataset["spell"]);
  const button = find("#ab9");
  a.ok(card && button, "magia e atalho na tela");
  if (!card || !button) return;
  const spell = card.dataset["spell"] ?? "";
  const from = card.getBoundingClientRect();
  const to = button.getBoundingClientRect();
  const [x, y] = [to.left + to.width / 2, to.top + to.height / 2];
  const mouse = { pointerId: 7, pointerType: "mouse" };
  card.dispatchEvent(pointer("pointerdown", from.left + from.width / 2, from.top + from.height / 2, mouse));
  window.dispatchEvent(pointer("pointermove", from.left + 40, from.top + 40, mouse));
  window.dispatchEvent(pointer("pointermove", x, y, mouse));
  a.ok(document.body.classList.contains("hbdrag"), "barra por cima durante o arraste");
  window.dispatchEvent(pointer("pointerup", x, y, mouse));
  const entry = g.hotbar[9];
  a.eq(entry?.t, "spell", "atalho 0 virou a magia");
  a.eq(entry?.t === "spell" && entry.id, spell, "a magia arrastada");
  a.ok(!document.body.classList.contains("hbdrag"), "barra de volta ao lugar");
  g.ui.closePanel();
  for (const id of Object.keys(SPELLS[spell]?.regs ?? {})) d.give(id, 5);
  g.state.mana = 0;
  g.cast = null;
  pressKey("Digit0");
  a.ok(d.logHas("Sem mana"), 'aviso curto "Sem mana" ao usar o atalho sem mana');
  d.tp("town");
});
