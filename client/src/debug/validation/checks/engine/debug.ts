/*
 * Registers checks of the debug interface itself: that a jump and a step bring the framing up to
 * date, that a new character carries no blow over, and that staging gives a complete kit. The
 * staging check is one long story on a single character. It stages twice and compares, then uses
 * the griffin, the garlic and the sword from that kit, so its parts depend on the ones before
 * them.
 */
import { BAG_SLOTS, cleanPetStack, ITEMS, REAGENTS, SPELLS } from "../../../../data/index";
import { sphereInFrustum } from "../../../../render/culling";
import type { DebugApi } from "../../../types";
import { openField } from "../../fixtures/field";
import { clipName, hasCharacterAnims } from "../../fixtures/models";
import { standEast, stowed } from "../../fixtures/pets";
import { checksOf } from "../../registry";

const check = checksOf("debug", { headless: true });

/** How many of an item the character owns, wherever he keeps it. */
function owned({ g }: DebugApi, id: string): number {
  // A worn piece counts as one, and so does a stack without a quantity. With 60 in the bag and 40
  // in the bank the answer is 100.
  const { inv, bank, equip } = g.state;
  const worn = Object.values(equip).flatMap((piece) => (piece ? [{ id: piece.id, qty: 1 }] : []));
  return [...inv, ...bank.items, ...worn].reduce((sum, stack) => sum + (stack.id === id ? (stack.qty ?? 1) : 0), 0);
}

/**
 * A text of the possessions, to be compared before and after. The order of the stacks is part of
 * it, so a mere reshuffle counts as a change; skills, stats and loose pets are not in it.
 */
const kitOf = ({ g }: DebugApi): string => {
  const { inv, bank, equip, gold, spells } = g.state;
  return JSON.stringify([inv, bank.items, equip, gold, spells]);
};

const GEAR = ["weapon", "shield", "helm", "chest"];

/** Whether a body of 2 m at this point counts as on screen. */
const onScreen = ({ x, y, z }: { x: number; y: number; z: number }): boolean => sphereInFrustum(x, y + 1, z, 2);

check(
  266,
  "d.step atualiza o enquadramento: depois de um d.tp longe, o herói e quem está perto contam como na tela",
  (a, d) => {
    const { g } = d;
    d.tp(-40, 60);
    d.step(0.2);
    a.ok(onScreen(g.pos), "herói na tela");
    d.tp(150, -150);
    d.step(0.1);
    a.ok(onScreen(g.pos), "herói na tela depois do salto");
    // The two places are about 283 units apart (190 in x, 210 in z), so a framing left over from
    // before the jump would still show the old one.
    a.ok(!onScreen({ x: -40, y: g.world.heightAt(-40, 60), z: 60 }), "o lugar antigo saiu da tela");
    const wolf = d.spawn("lobo", 4, { passive: true });
    d.step(0.1);
    a.ok(onScreen(wolf.pos), "lobo na tela");
    d.remove(wolf);
  },
);

check(267, "newChar zera o golpe recebido: a reação Hit_* não vaza para o teste seguinte", async (a, d) => {
  const { g } = d;
  openField(d);
  g.damagePlayer(5);
  a.gt(g.hurtT, 0.25, "golpe recebido");
  d.newChar("guerreiro");
  // No step runs between the blow and this line, so the timer cannot have run out by itself:
  // newChar has to clear it.
  a.eq(g.hurtT, 0, "zerado");
  d.tp(-40, 60);
  d.step(0.1);
  a.ok(!g.anim.hurt, "sem reação");
  if (await hasCharacterAnims()) a.ok(!clipName(g.model)?.startsWith("Hit_"), `clipe: ${clipName(g.model)}`);
});

check(
  243,
  "jogador de teste (stage): skills, atributos, equipamentos, magias, reagentes e munição; idempotente",
  async (a, d) => {
    const { g } = d;
    const { equip } = d.stage(99);
    const { state } = g;
    a.ok(
      Object.values(state.skills).every((value) => value === 99),
      "todas as skills em 99",
    );
    a.ok(
      Object.values(state.stats).every((value) => value >= 100),
      "atributos ≥ 100",
    );
    a.eq(
      [equip.weapon, equip.shield, equip.helm, equip.chest].join(),
      "espada_longa,escudo_metal,elmo,peitoral",
      "equipa espada longa, escudo de metal, elmo e peitoral",
    );
    // Applies the same choice as the staging code, but from its own list of types, so a new kind
    // of gear has to be added here as well to be covered.
    for (const [id, item] of Object.entries(ITEMS))
      if (id !== "punhos" && [...GEAR, "tool"].includes(item.type) && (!item.tool || item.tier === 5))
        a.gt(owned(d, id), 0, `possui ${id}`);
    a.ok(state.inv.length <= BAG_SLOTS, `mochila dentro do limite: ${state.inv.length}/${BAG_SLOTS}`);
    a.eq(state.spells.length, Object.keys(SPELLS).length, "todas as magias");
    a.gt(owned(d, "grimorio_5"), 0, "grimório T5");
    for (const id of Object.keys(REAGENTS)) a.ok(g.countItem(id) >= 100, `${id} ≥ 100 na mochila`);
    a.ok(g.countItem("flecha") >= 200 && g.countItem("virote") >= 200, "munição ≥ 200 na mochila");
    a.ok(state.gold >= 10_000 && state.stage === true, "ouro e marcador stage");
    a.eq(state.hp, g.maxHp, "vida cheia");
    a.eq(stowed(d)?.pet?.type, "grifo", "grifo guardado na mochila");
    a.ok(cleanPetStack(stowed(d)), "o grifo da mochila passa na conferência do servidor");
    const kit = kitOf(d);
    d.stage(99);
    a.eq(kitOf(d), kit, "segunda chamada não muda nada (idempotente)");

    openField(d);
    g.inCombatT = 0;
    const count = g.pets.length;
    g.releasePet(state.inv.findIndex((stack) => stack.id === "animal"));
    const griffin = g.pets.find((pet) => pet.type === "grifo");
    a.ok(griffin && g.pets.length === count + 1, "soltou o grifo");
    // Never taken at run time, since the failed assertion has thrown by then. It narrows the type,
    // because ok returns void and tells the compiler nothing.
    if (!griffin) return;
    standEast(d, griffin, 1.5);
    g.mountPet(griffin);
    d.step(0.15);
    a.eq(g.mount, griffin, "montou no grifo");
    g.dismount();
    g.stowPet(griffin);
    await d.stepUntil(() => !g.stow, 5);
    a.eq(stowed(d)?.pet?.type, "grifo", "guardado de novo na mochila");
    d.tp("town");

    // Moves the garlic stack to the bank. Staging must bring those 100 back before it counts; if
    // it looked only in the bag, it would add another 100 and the character would own 200.
    const at = state.inv.findIndex((stack) => stack.id === "alho");
    state.bank.items.push(...state.inv.splice(at, 1));
    d.stage(99);
    a.eq(owned(d, "alho"), 100, "alho do banco não duplica");
    a.eq(g.countItem("alho"), 100, "alho volta para a mochila");

    openField(d, 40);
    const bear = d.target(d.spawn("urso_pardo", 1.6, { passive: true }));
    const { hp } = bear;
    // With chance fixed at 0.001 the outcome of the blow does not vary from run to run.
    await d.withRng("lucky", () => g.resolvePlayerHit(bear));
    a.lt(bear.hp, hp, "golpe com a espada longa causa dano");
    d.remove(bear);
    g.castSpell("curar");
    a.ok(g.cast, "conjura com os reagentes do kit");
  },
);
