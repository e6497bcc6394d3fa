/*
 * Plays special moves against real creatures and measures what they leave: life, status effects,
 * mana, ammunition and cooldowns. A check usually readies a weapon with `ready`, places passive
 * bears at chosen angles, calls `armSpecial` and lets time run before it compares. Some moves
 * strike from `armSpecial` itself, while others merely become armed and need `resolvePlayerHit` to
 * release them. Positions and random numbers are fixed where the result depends on them, and mana
 * is refilled before a second attempt.
 */
import { groundDist } from "../../../../base/distance";
import type { Creature } from "../../../../combat/types";
import { INST_GCD, ITEMS, SPECIAL_REQ, SPECIALS } from "../../../../data/index";
import type { ItemDef } from "../../../../data/types";
import type { DebugApi, ValidationAssert } from "../../../types";
import { openField, specialSetup, target } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { swap } from "../../undo";

/** The special moves, one by one. Each weapon's three are played in `armas.ts`. */
const check = checksOf("combate");
/**
 * For checks that need no drawing. The two that look at cracks, particles or circles in `g.fx` use
 * `check` instead.
 */
const rule = checksOf("combate", { headless: true });

/** Readies a weapon whose last move is the expected one. Answers the slot of that move. */
function ready(a: ValidationAssert, d: DebugApi, weapon: string, move: string): number {
  // The slot is returned even if the move in it is another one; the failed comparison is then what
  // explains later failures.
  const slot = specialSetup(d, weapon);
  a.eq(d.g.specialFor(slot), move, `${weapon}: golpe de mestre`);
  return slot;
}

/**
 * The default angle is read when the function is called, so a bear without one stands straight
 * ahead of the hero. Life and maximum are set equal, and the high number lets a bear survive a
 * blow, so a life of exactly 3000 means untouched.
 */
const bear = (d: DebugApi, distance: number, angle = d.g.rotY, hp = 3000): Creature => {
  const creature = d.spawn("urso_pardo", distance, { passive: true, angle });
  creature.hp = creature.maxHp = hp;
  return creature;
};

rule(41, "golpes especiais: bloqueados sem skill, armados com skill e mana", (a, d) => {
  const { g } = d;
  d.equip("espada_larga");
  d.skill("espadas", 10);
  g.armSpecial(0);
  a.ok(!g.armed, "bloqueado com 10");
  d.skill("espadas", 100);
  d.full();
  g.armSpecial(0);
  a.eq(g.armed, g.specialFor(0), "armado");
  // Arming the same slot twice takes the move back.
  g.armSpecial(0);
  a.ok(!g.armed, "desarmar");
  a.eq(SPECIAL_REQ.length, 3, "três golpes");
  a.eq(SPECIAL_REQ[2], 90, "golpe de mestre na skill 90");
  // Tests both sides of the limit: 89 is still locked and 90 is open.
  d.skill("espadas", 89);
  a.ok(g.specialState(2)?.locked, "mestre bloqueado com 89");
  d.skill("espadas", 90);
  a.ok(!g.specialState(2)?.locked, "mestre liberado com 90");
  for (const [id, { type, specials }] of Object.entries(ITEMS) as [string, ItemDef][])
    if (type === "weapon" && specials) a.eq(specials.length, 3, `${id}: 3 golpes`);
});

rule(42, "Redemoinho atinge todos ao redor", (a, d) => {
  const { g } = d;
  openField(d);
  // Takes the first weapon in the data that has the move, so the check doesn't depend on a
  // weapon's name. If none is found, the empty list leaves both undefined.
  const [id, weapon] =
    (Object.entries(ITEMS) as [string, ItemDef][]).find(([, item]) => item.specials?.includes("redemoinho")) ?? [];
  a.ok(id && weapon, "arma com redemoinho");
  if (!id || !weapon) return;
  d.equip(id);
  d.skill(weapon.skill ?? "", 100);
  d.full();
  // One troll on each of two opposite sides, so a blow that only reaches forward would miss one.
  const trolls = [0, Math.PI].map((angle) => d.spawn("troll", 1.5, { passive: true, angle }));
  // No step follows: this move has to wound within the call.
  g.armSpecial(weapon.specials?.indexOf("redemoinho") ?? 0);
  trolls.forEach((troll, i) => {
    a.lt(troll.hp, troll.maxHp, `alvo ${i + 1}`);
  });
});

rule(43, "Investida avança até o alvo distante, golpeia e atordoa", async (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "espada_larga", "investida");
  const near = d.target(bear(d, 7));
  // A copy, so the starting point stays put if the hero's position is changed in place.
  const from = g.pos.clone();
  g.armSpecial(slot);
  a.ok(g.charge, "avançando");
  // The charge moves the hero over several ticks, so it is followed in steps of 0.02 s, for 1 s at
  // most.
  await d.stepUntil(() => !g.charge, 1, 0.02);
  // Starting 7 away and ending closer than 3.2 needs a way of more than 3.8 in a straight line;
  // 3.5 leaves a little room.
  a.gt(groundDist(g.pos, from), 3.5, "andou na direção do alvo");
  a.lt(groundDist(g.pos, near.pos), 3.2, "chegou perto");
  a.lt(near.hp, near.maxHp, "golpeou");
  a.gt(near.status.stun ?? 0, 0, "atordoou");
  d.remove(near);

  // Cooldowns and mana are reset, so that distance is the reason left for the refusal.
  d.clearCD();
  d.target(bear(d, 15));
  d.full();
  const { mana } = g.state;
  g.armSpecial(slot);
  a.ok(!g.charge, "longe demais não avança");
  a.eq(g.state.mana, mana, "nem gasta mana");
});

rule(44, "Corte em Leque acerta à frente e não atrás; faz sangrar", (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "cutelo", "corte_cruzado");
  g.rotY = 0;
  // The angles are absolute and fit the `rotY = 0` above: one bear a little to each side of the
  // front, the third exactly behind.
  const front = [bear(d, 2, 0.5), bear(d, 2.5, -0.1)];
  const behind = bear(d, 2, Math.PI);
  d.target(front[0] as Creature);
  g.armSpecial(slot);
  front.forEach((creature, i) => {
    a.lt(creature.hp, 3000, `à frente ${i + 1}`);
    a.ok(creature.status.bleed, `sangrando ${i + 1}`);
  });
  a.eq(behind.hp, 3000, "atrás intacto");
});

rule(45, "Estocada Perfurante atravessa quem está na linha", (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "kryss", "estocada");
  g.rotY = 0;
  // Two bears stand in one line at different depths. The third is closer than the second, but 1.3
  // rad, about 74°, off to the side, so range alone can't explain that it is spared.
  const [first, second, aside] = [bear(d, 2, 0), bear(d, 4.8, 0), bear(d, 3, 1.3)];
  d.target(first);
  g.armSpecial(slot);
  // The thrust doesn't have to wound at once; the result is read after 0.2 s in fine ticks.
  d.step(0.2, 0.02);
  a.lt(first.hp, 3000, "1º na linha");
  a.lt(second.hp, 3000, "2º na linha");
  a.eq(aside.hp, 3000, "fora da linha intacto");
});

check(46, "Impacto Sísmico fere e atordoa todos ao redor", (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "marreta", "impacto");
  // The second bear stands 1.2 rad, about 69°, to the side to show that the blow works around the
  // hero, and the third at 9 is out of reach.
  const [first, second, far] = [bear(d, 2), bear(d, 2.2, g.rotY + 1.2), bear(d, 9)];
  g.armSpecial(slot);
  d.step(0.2, 0.02);
  a.lt(first.hp, 3000, "perto 1");
  a.lt(second.hp, 3000, "perto 2");
  a.gt(first.status.stun ?? 0, 0, "atordoado");
  a.eq(far.hp, 3000, "longe intacto");
  a.gt(g.fx.decals.length, 0, "rachaduras no chão");
});

rule(47, "Chuva de Flechas gasta 3 flechas e acerta a área do alvo", (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "arco", "chuva_flechas");
  // Empties the quiver first, so the count afterwards is exact: 10 - 3 = 7.
  g.removeItem("flecha", 999);
  d.give("flecha", 10);
  // At 11 and 0.12 rad the neighbour stands about 1.6 from the target, inside the area but not on
  // the point aimed at.
  const [aim, neighbour] = [bear(d, 10), bear(d, 11, g.rotY + 0.12)];
  d.target(aim);
  g.armSpecial(slot);
  a.eq(g.countItem("flecha"), 7, "3 flechas");
  d.step(1.4, 0.02);
  a.lt(aim.hp, 3000, "alvo");
  a.lt(neighbour.hp, 3000, "vizinho na área");

  g.removeItem("flecha", 999);
  d.give("flecha", 2);
  // With mana full again, a lack of mana can't be what stops the second attempt.
  d.full();
  const { mana } = g.state;
  g.armSpecial(slot);
  a.eq(g.countItem("flecha"), 2, "sem 3 flechas: não gasta");
  a.eq(g.state.mana, mana, "nem mana");
});

rule(48, "Fúria acelera e fortalece por 8 s", (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "machado_batalha", "furia");
  // Taken before the move, as the measure for both the gain and the return to normal.
  const [delay, strength] = [g.swingDelay(), g.dmgMult()];
  g.armSpecial(slot);
  a.gt(g.status.furia ?? 0, 7, "fúria");
  a.lt(g.swingDelay(), 0.8 * delay, "golpes mais rápidos");
  a.gt(g.dmgMult(), 1.1 * strength, "mais forte");
  // Just past the 8 s for which the effect lasts.
  d.step(8.2);
  a.eq(g.status.furia, 0, "acabou");
  a.eq(g.swingDelay(), delay, "tudo como antes");
});

rule(50, "Tiro Perfurante atravessa quem está atrás do alvo", async (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "besta", "tiro_perfurante");
  d.give("virote", 10);
  const [near, behind] = [d.target(bear(d, 6)), bear(d, 10)];
  // The callback is async so that the lucky numbers last until the bolt has arrived, not merely
  // until it is shot.
  await d.withRng("lucky", async () => {
    g.armSpecial(slot);
    // Unlike the instant moves, this one waits for the next hit to release it.
    a.eq(g.armed, "tiro_perfurante", "armado");
    g.resolvePlayerHit(near);
    await d.stepUntil(() => near.hp < 3000, 2, 0.02);
  });
  a.lt(near.hp, 3000, "alvo");
  a.lt(behind.hp, 3000, "atravessou e acertou o de trás");
});

rule(51, "Sequência: três golpes seguidos", async (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "bastao", "sequencia");
  const foe = target(d, "urso_pardo", 1.6, 5000);
  let hits = 0;
  // Taken out before the swap: afterwards `g.hurtCreature` is the counter itself, and calling that
  // from within would never end.
  const { hurtCreature } = g;
  swap(g, "hurtCreature", function (this: typeof g, ...args: Parameters<typeof hurtCreature>) {
    if (args[0] === foe) hits++;
    return hurtCreature.apply(this, args);
  });
  await d.withRng("lucky", () => {
    g.armSpecial(slot);
    g.resolvePlayerHit(foe);
    d.step(0.5, 0.02);
  });
  a.eq(hits, 3, "três acertos");
});

rule(52, "golpes instantâneos: recarga global de 1 s (toque duplo não solta dois)", (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "kryss", "estocada");
  const cost = SPECIALS.estocada.mana;
  g.rotY = 0;
  d.target(bear(d, 2, 0, 5000));
  let { mana } = g.state;
  // Three presses with no time between them, like a finger that taps too fast.
  for (let i = 0; i < 3; i++) g.armSpecial(slot);
  d.step(0.2, 0.02);
  // The tolerance of 1 leaves room for a little mana gained in 0.2 s, as long as a second charge
  // costs more than that.
  a.near(g.state.mana, mana - cost, 1, "só uma Estocada cobrada");
  a.ok(!g.specialState(slot)?.ok, "botão apagado na recarga");
  a.gt(g.specialState(slot)?.cd ?? 0, 0, "recarga visível");
  d.step(INST_GCD);
  d.full();
  mana = g.state.mana;
  g.armSpecial(slot);
  a.lt(g.state.mana, mana - cost + 1, "depois de 1 s sai de novo");
});

rule(53, "Fúria: não recobra enquanto ativa, recarga de 25 s e não fura o mínimo de velocidade", (a, d) => {
  const { g } = d;
  const slot = ready(a, d, "machado_batalha", "furia");
  const fury = () => g.status.furia ?? 0;
  g.armSpecial(slot);
  a.gt(fury(), 7, "ativa");
  // Read after the first payment, so the second press can be seen to cost nothing.
  const { mana } = g.state;
  // Longer than the shared cooldown of 1 s, so what refuses the second press is the running
  // effect.
  d.step(1.1);
  g.armSpecial(slot);
  a.near(g.state.mana, mana, 1, "ativa: não cobra de novo");
  a.ok(g.specialState(slot)?.active, "marcada como ativa");
  d.step(8, 0.1);
  a.eq(fury(), 0, "acabou");
  d.full();
  g.armSpecial(slot);
  a.eq(fury(), 0, "na recarga não ativa");
  // About 9.1 s have passed since the move, so of 25 s some 16 should be left.
  a.gt(g.specialCD("furia"), 10, "recarga restante");
  // Together with the 9.1 s before, this makes 26.1 s, just over the 25 s.
  d.step(17, 0.25);
  d.full();
  g.armSpecial(slot);
  a.gt(fury(), 7, "depois de 25 s ativa de novo");
  // A light weapon, high dexterity and ample stamina push the delay down to its floor. The 1e-9
  // keeps a delay of exactly 0.45 from failing.
  d.equip("adaga");
  d.stat("dex", 100);
  g.state.stam = 9999;
  a.gt(g.swingDelay(), 0.45 - 1e-9, "mínimo de 0,45 s mesmo com Fúria");
});

rule(54, "atordoamento pausa o ataque do monstro e dá 3 s de imunidade", (a, d) => {
  const { g } = d;
  specialSetup(d, "marreta");
  const troll = d.spawn("troll", 1.6);
  // The attack clock has just 0.3 s left, less than the stun lasts. If it ran on during the stun,
  // it would be used up after the first second.
  Object.assign(troll, { aggressive: true, hp: 5000, maxHp: 5000, target: g.me, state: "chase", atkCD: 0.3 });
  const stun = () => troll.status.stun ?? 0;
  a.eq(g.stunCreature(troll, 1.5), true, "atordoou");
  d.step(1);
  a.gt(troll.atkCD, 0.25, "relógio do ataque parado atordoado");
  // 1 + 0.6 is just over the 1.5 s of the stun, so hardly 0.1 s of the immunity is gone when it is
  // read.
  d.step(0.6);
  a.eq(stun(), 0, "acordou");
  a.gt(troll.status.stunImm ?? 0, 2, "imune depois");
  a.eq(g.stunCreature(troll, 1.5), false, "imune: não atordoa de novo");
  a.eq(stun(), 0, "continua acordado");
  d.step(3.1, 0.1);
  a.eq(g.stunCreature(troll, 1), true, "imunidade acabou");
});

check(58, "golpe em área online vai como aoe; efeitos de estado e círculo mágico aparecem", (a, d) => {
  const { g } = d;
  specialSetup(d, "marreta");
  const foe = d.spawn("urso_pardo", 2, { passive: true });
  // Collects what would be sent over the network, in order.
  const sent: { k?: string; fx?: { stun?: number } }[] = [];
  const { net } = g;
  foe.net = 77;
  g.net = { connected: true, id: 1, send: (message: object) => sent.push(message) } as unknown as typeof net;
  try {
    g.hurtCreature(foe, 20, { aoe: true });
    // Set between the two calls, so the second message, and not the first, should carry the stun.
    foe.status.stun = 1.2;
    g.hurtCreature(foe, 20, { aoe: true });
  } finally {
    g.net = net;
    foe.net = null;
  }
  a.eq(sent[0]?.k, "aoe", "tipo aoe");
  a.eq(sent[1]?.fx?.stun, 1.2, "atordoamento vai junto");
  a.gt(foe.vstat?.["stun"] ?? 0, 1, "visual do estado fica no cliente");

  const dot = () => ({ t: 2, dps: 1 });
  const states = { bleed: dot(), poison: dot(), burn: dot(), para: 2, stun: 2, mortal: 2, slow: 2, disarm: 2 };
  // All the states at once, so one call goes through the drawing of each of them.
  Object.assign(foe.status, states);
  g.fx.statusFx(foe, 0.2);
  // Passes as soon as one of the two particle pools is no longer idle.
  a.ok(!g.fx.add.idle || !g.fx.norm.idle, "partículas de estado");
  d.remove(foe);

  d.learn("bola_de_fogo");
  d.give("perola_negra", 5);
  d.give("cinza_sulfurosa", 5);
  d.equip("cajado_nodoso");
  d.skill("magia", 100);
  d.full();
  g.castCD = 0;
  d.target(d.spawn("urso_pardo", 5, { passive: true }));
  g.castSpell("bola_de_fogo");
  a.ok(g.cast, "conjurando");
  a.gt(g.fx.circles.length, 0, "círculo mágico sob o mago");
  // Ends the spell by hand instead of waiting for it. The circle has to notice that and fade
  // within 0.6 s.
  g.cast = null;
  d.step(0.6);
  a.eq(g.fx.circles.length, 0, "círculo some ao terminar");
});

rule(162, "pancada do chefe derruba a bandagem e a armadura segura no máximo 30%", async (a, d) => {
  const { g } = d;
  openField(d, 40);
  // God mode must be off, or the blow would leave no damage to measure.
  d.god(false);
  d.unequipAll();
  d.equip("peitoral");
  d.equip("elmo");
  d.full();
  d.give("bandagem", 5);
  d.skill("cura", 80);
  // A wound first, so that there is something for the bandage to heal.
  g.state.hp = g.maxHp - 30;
  g.useBandage();
  a.ok(g.bandage, "aplicando bandagem");
  const grul = d.spawn("grul", 2, { passive: true });
  const { hp } = g.state;
  grul.bossSlam();
  // The slam is wound up before it lands; the damage is read when it is over.
  await d.stepUntil(() => !grul.slamming, 3);
  a.ok(!g.bandage, "bandagem caiu");
  a.ok(d.logHas("derrubou sua bandagem"), "aviso");
  const lost = hp - g.state.hp;
  // Armour may take 30% at most: 24 × 0.7 is 16.8, rounded down to 16, less 1 for tolerance, so at
  // least 15 points must be lost.
  a.ok(lost >= Math.floor(24 * 0.7) - 1, `dano da pancada com placas ${lost.toFixed(1)} (≥ 70% de 24)`);
  d.remove(grul);
  d.unequipAll();
  d.restoreArea();
  d.tp("town");
  d.full();
});
