/*
 * Drives the running game through simulated key presses and pointer events, then reads back
 * inventory, target, mount, hotbar and page elements. A check starts from a new character and
 * prepares its scene through the debug API: creatures, items, health and cooldowns. Steps within a
 * check build on one another, so a key press is judged against what the previous one left behind.
 * The checks act on one live game object, which is why they finish by dropping targets, emptying
 * the area or going back to town.
 */
import { finePointer } from "../../../../base/pointer";
import { SPELLS } from "../../../../data/index";
import { newCharacter } from "../../../../game/rules/creation";
import type { DebugApi } from "../../../types";
import { openField } from "../../fixtures/field";
import { EMOJI, pressKey } from "../../fixtures/keys";
import { find, findAll, pointer, showHud, wholeHud } from "../../fixtures/page";
import { ownPet, standEast } from "../../fixtures/pets";
import { checksOf } from "../../registry";

const check = checksOf("controles");

/**
 * Takes back what the fight scenes switch on. It comes last in the checks that use it, so a new
 * early return placed before it would leave war mode or a target to whatever runs next.
 */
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
    // With automatic looting and skinning on, the corpse could be emptied before the keys are
    // pressed, and E and F would have nothing left to prove.
    Object.assign(g.state.opts, { autoLoot: false, autoSkin: false });
    d.equip("adaga", { mat: "cobre" });
    const wolf = d.spawn("lobo", 1.5);
    wolf.hp = 1;
    g.hurtCreature(wolf, 50);
    // Matches by creature identity and gives undefined until the corpse exists, so the same
    // function serves as the stop condition for stepUntil.
    const corpse = () => g.corpses.find((each) => each.c === wolf);
    await d.stepUntil(corpse, 3);
    // E acts on the stored interactable, so it is refreshed by hand now that the corpse is there.
    g.interactable = g.findInteract();
    pressKey("KeyE");
    a.eq(g.ui.panelMode, "loot", "E abre o corpo");
    // Held from before the looting, so its items can still be read even if the emptied corpse
    // leaves g.corpses.
    const body = corpse();
    pressKey("KeyF");
    a.ok(body?.skinned, "F esfola o corpo aberto");
    pressKey("KeyE");
    a.eq(body?.items.length, 0, "E de novo pega tudo");
    a.ok(g.countItem("couro_grosso") || g.countItem("couro"), "couro na mochila");

    g.ui.closePanel();
    g.ui.openPanel("inv");
    d.give("pocao_vida");
    // Counted after the gift, so potions from the starting kit do not disturb the comparison.
    const potions = g.countItem("pocao_vida");
    // Low health and a cleared cooldown leave no ordinary reason to refuse the drink, so a failure
    // points at the key handling.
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
    // Slots count from 0 while labels count from 1: slot 10 is the eleventh button, on Minus, and
    // slot 6 is the seventh, on Digit7. Health and cooldown are reset on every call, otherwise the
    // first potion could block the second.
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
    // The page is HUD state that outlives this check, so the first one is put back.
    hud.setHbPage(0);

    g.state.opts.warMode = true;
    const wolf = d.target(d.spawn("lobo", 2));
    wolf.status.para = 99;
    pressKey("Space");
    a.ok(g.warOn && g.input.attack, "Espaço liga o ataque contínuo");
    // Time passes with no further key press, which tells a lasting attack from a single blow.
    d.step(0.5);
    a.ok(g.input.attack, "continua atacando sem segurar");
    pressKey("Space");
    a.ok(!g.warOn && !g.input.attack, "Espaço de novo desliga");
    pressKey("Space");
    // War mode has to end by itself here. The target is killed and cleared and the area emptied,
    // so that nothing can renew the fight during the 5.5 seconds that follow.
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
    // Built straight from the creation rules and read for its default options alone; the character
    // in play stays as it is.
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
    // The plate over the rock belongs to mouse play. On a touch screen the check records one
    // passing assertion and leaves before it has moved the player.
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
    // Clears the search timer, so the short step below looks for something to interact with again
    // at the new place.
    g.interactT = 0;
    d.step(0.3);
    showHud(d);
    const plate = find("#eplate");
    // The text of the key and of the label run together without a space, hence "EMinerar" below.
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
  // Skips cards whose data-spell is empty, since the value is later used as the spell's id.
  const card = findAll("#panel [data-spell]").find((each) => each.dataset["spell"]);
  // Button 9 is the tenth slot counting from 0, the same one as g.hotbar[9] and the Digit0 key.
  const button = find("#ab9");
  a.ok(card && button, "magia e atalho na tela");
  if (!card || !button) return;
  const spell = card.dataset["spell"] ?? "";
  const from = card.getBoundingClientRect();
  const to = button.getBoundingClientRect();
  // The centre of the button: a left edge of 900 and a width of 44 give x = 922.
  const [x, y] = [to.left + to.width / 2, to.top + to.height / 2];
  const mouse = { pointerId: 7, pointerType: "mouse" };
  // The press goes to the card, but the moves and the release go to the window, because a drag
  // goes on after the pointer has left the card. The shared pointerId makes them one gesture.
  card.dispatchEvent(pointer("pointerdown", from.left + from.width / 2, from.top + from.height / 2, mouse));
  window.dispatchEvent(pointer("pointermove", from.left + 40, from.top + 40, mouse));
  window.dispatchEvent(pointer("pointermove", x, y, mouse));
  a.ok(document.body.classList.contains("hbdrag"), "barra por cima durante o arraste");
  window.dispatchEvent(pointer("pointerup", x, y, mouse));
  const entry = g.hotbar[9];
  a.eq(entry?.t, "spell", "atalho 0 virou a magia");
  // Testing the type first narrows the entry, so id is read from a spell; another kind of entry
  // yields false and fails the comparison.
  a.eq(entry?.t === "spell" && entry.id, spell, "a magia arrastada");
  a.ok(!document.body.classList.contains("hbdrag"), "barra de volta ao lugar");
  g.ui.closePanel();
  // Five of each reagent rule out a refusal for lack of them, so that mana is what is missing.
  for (const id of Object.keys(SPELLS[spell]?.regs ?? {})) d.give(id, 5);
  g.state.mana = 0;
  g.cast = null;
  pressKey("Digit0");
  a.ok(d.logHas("Sem mana"), 'aviso curto "Sem mana" ao usar o atalho sem mana');
  d.tp("town");
});

check(126, "E montado ao lado da rocha desmonta e já minera; depois o E coleta em vez de remontar", (a, d) => {
  const { g } = d;
  d.newChar("guerreiro");
  d.skill("mineracao", 100);
  d.give("picareta");
  // A rock without a material counts as iron, so undefined passes this filter and another named
  // material does not.
  const rock = d.nearestNode((node) => node.kind === "rock" && (node.mat ?? "ferro") === "ferro");
  a.ok(rock, "pedra de ferro");
  if (!rock) return;
  d.goToNode(rock);
  d.clearArea(20);
  const horse = ownPet(d, "cavalo", 1.5);
  g.mountPet(horse);
  a.eq(g.mount, horse, "montado");
  const found = g.findInteract();
  a.ok(found?.kind === "node" && found.label.startsWith("Desmontar e minerar"), `rótulo "${found?.label}"`);
  g.interactable = found;
  pressKey("KeyE");
  a.ok(!g.mount, "desmontou");
  a.eq(g.action?.kind, "node", "e começou a minerar");
  // The mining just begun is stopped, so the next search starts from a player on foot and idle,
  // with rock and horse both near.
  g.cancelAction();
  const next = g.findInteract();
  a.ok(
    next?.kind === "node" && next.label.startsWith("Minerar"),
    `com o cavalo ao lado o E continua minerando: "${next?.label}"`,
  );
  // Twelve along both axes is about 17 from the rock, out of its reach. The horse is then set
  // beside the player again, so mounting is the choice left.
  d.tp(rock.x + 12, rock.z + 12);
  standEast(d, horse, 1.2);
  d.clearArea(4);
  a.eq(g.findInteract()?.kind, "mount", "longe da rocha, o E monta");
  d.clearArea(60);
  d.tp("town");
  // Removed by identity, so the horse does not follow the player into later checks and other pets
  // stay.
  g.pets = g.pets.filter((pet) => pet !== horse);
});

check(
  127,
  "teclas: Tab troca de alvo, R monta e desmonta, X alterna a arma, C come, V bandagem, Esc larga o alvo",
  (a, d) => {
    const { g } = d;
    d.newChar("guerreiro");
    d.god();
    openField(d, 40);
    // Different distances give Tab an unambiguous order, nearest first.
    const [near, far] = [4, 7].map((distance) => {
      const wolf = Object.assign(d.spawn("lobo", distance), { aggressive: true });
      wolf.status.para = 99;
      return wolf;
    });
    g.target = null;
    // Two wolves and three presses: the third has to wrap around to the first.
    for (const [wolf, label] of [
      [near, "Tab: o mais perto primeiro"],
      [far, "Tab de novo: o próximo"],
      [near, "e volta ao primeiro"],
    ] as const) {
      pressKey("Tab");
      a.ok(g.target === wolf, label);
    }
    pressKey("Escape");
    a.ok(!g.target, "Esc sem janela larga o alvo");

    d.clearArea(40);
    const horse = ownPet(d, "cavalo", 2);
    pressKey("KeyR");
    a.eq(g.mount, horse, "R monta");
    pressKey("KeyR");
    a.ok(!g.mount, "R desmonta");
    pressKey("ShiftLeft");
    g.mountPet(horse);
    pressKey("ShiftLeft");
    a.ok(d.logHas("Montado não dá para rolar"), "esquiva montado avisa");
    g.dismount();

    // Remembered before the mace is equipped, because X is expected to bring back exactly this
    // weapon.
    const weapon = g.state.equip.weapon?.id;
    d.give("maca");
    d.equip("maca");
    a.eq(g.state.equip.weapon?.id, "maca", "maça na mão");
    pressKey("KeyX");
    a.eq(g.state.equip.weapon?.id, weapon, `X volta para a arma anterior: ${weapon}`);
    pressKey("KeyX");
    a.eq(g.state.equip.weapon?.id, "maca", "X de novo: a maça");

    // Counted before the gift: if C wrongly ate bread, the count would be back at this number
    // instead of one above it.
    const breads = g.countItem("pao");
    d.give("pao");
    d.give("ensopado");
    g.foodCD = 0;
    pressKey("KeyC");
    a.eq(g.countItem("ensopado"), 0, "C come a comida que mais cura");
    a.eq(g.countItem("pao"), breads + 1, "o pão fica");
    d.give("bandagem", 2);
    g.state.hp = 10;
    g.bandage = null;
    pressKey("KeyV");
    a.ok(g.bandage, "V aplica bandagem");
    calmDown(d);
  },
);
