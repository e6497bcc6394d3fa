/*
 * Plays fights against other players and online creatures from this client's side, with the
 * network replaced by a recorder. For outgoing blows, `strike` clears the record, lands one lucky
 * hit and returns the "hit" message with the mana it cost, and `base` rebuilds the expected damage
 * from the weapon range. For incoming blows, the checks hand-feed "hit" messages to `g.onNet` or
 * call `g.netStrike`, then read the player's status. Each check sets its own weapon, skills and
 * mana first, because the damage sums and the slot numbers depend on what is equipped.
 */
import { resolveMobStrike } from "../../../../combat/rules/mobs/strike";
import type { Mob } from "../../../../combat/rules/mobs/types";
import { MobWorld } from "../../../../combat/rules/mobs/world";
import { INST_GCD, MONSTERS, PVP, PVP_LUTA, RIPOSTE_CD, SPECIALS, SPELLS } from "../../../../data/index";
import type { NetMessage } from "../../../../net/types";
import type { DebugApi } from "../../../types";
import { bareNet, dropRemotes, fakeRival, meet, RIVAL, type Sent, sentOf } from "../../fixtures/fake-net";
import { openField, specialSetup, target } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { onEnd } from "../../undo";

/** Fights between players, without a server: what is sent, and what a received blow does. */
const check = checksOf("combate", { headless: true });

/**
 * An unknown special id costs 0, so a misspelt id here would make a "spends mana" assertion
 * compare against zero.
 */
const cost = (id: string): number => SPECIALS[id]?.mana ?? 0;

/** One lucky hit on the target, with the special move of a slot or without one. Answers its message and the mana spent. */
async function strike(d: DebugApi, sent: Sent, slot?: number): Promise<{ hit: NetMessage | undefined; spent: number }> {
  // Everything an earlier blow may have left behind is reset first: recorded messages, an armed
  // move, the common pause and the cooldowns. Without this, `[0]` below could pick up an older
  // hit, or a plain blow could carry the previous special.
  const { g } = d;
  sent.length = 0;
  g.armed = null;
  g.instGCD = 0;
  d.clearCD();
  if (slot !== undefined) g.armSpecial(slot);
  // Mana is read after arming and before the blow, so `spent` covers what the hit itself consumes
  // and not a cost taken while arming.
  const { mana } = g.state;
  await d.withRng("lucky", () => g.resolvePlayerHit(g.target as never));
  return { hit: sentOf(sent, "hit")[0], spent: mana - g.state.mana };
}

/** Damage of a lucky critical hit before armour. */
function base({ g }: DebugApi): number {
  // The roll sits a thousandth of the way up the range and is then multiplied by 1.6 for the
  // critical. With a range of 10 to 20 this gives 10.01 × 1.6 = 16.016. It reads the current
  // weapon and skills, so it must be called while the gear that struck is still equipped.
  const [low, high] = g.dmgRange();
  return (low + 0.001 * (high - low)) * 1.6;
}

// Runs the guard twice: once against a local creature strike, which must be parried and answered,
// and once against a server message whose result is already "riposte". Between the two, arming
// during the cooldown must neither raise the guard nor cost mana.
check(49, "Contra-Ataque apara e revida; online o servidor responde riposte e não há dano", (a, d) => {
  const { g } = d;
  specialSetup(d, "katana");
  // Invulnerability must be off, or unchanged life would prove nothing about the parry.
  d.god(false);
  const bear = target(d, "urso_pardo", 1.6, 3000);
  a.eq(g.specialState(2)?.id, "contra_ataque", "terceiro golpe da katana");
  g.armSpecial(2);
  const { hp } = g.state;
  g.creatureStrike(bear, g.me);
  d.step(0.3, 0.02);
  a.eq(g.state.hp, hp, "sem dano");
  a.lt(bear.hp, 3000, "revidou");
  a.gt(bear.status.stun ?? 0, 0, "atordoou");
  a.ok(!g.status.riposte, "guarda gasta");
  // The half second of slack covers the 0.3 s just played, during which the cooldown has already
  // been running down.
  a.gt(g.specialCD("contra_ataque"), RIPOSTE_CD - 0.5, "recarga depois do revide");
  d.full();
  const { mana } = g.state;
  g.armSpecial(2);
  a.ok(!g.status.riposte, "na recarga não entra em guarda");
  a.eq(g.state.mana, mana, "nem gasta mana");
  // The cooldown left by the first riposte would refuse the guard again, so it is cleared before
  // the online half.
  d.clearCD();
  d.full();
  g.armSpecial(2);
  const before = g.state.hp;
  g.netStrike(bear, { t: "mstrike", res: "riposte", dmg: 0 });
  d.step(0.3, 0.02);
  a.eq(g.state.hp, before, "divivi: sem dano");
  a.gt(INST_GCD, 0, "golpes imediatos têm pausa comum");
});

// A special that is not accepted against players must still let the blow go out as a hit, while
// its mana stays with the attacker. The attack on an innocent also has to change the player's
// notoriety.
check(
  200,
  "golpe especial fora da lista do PvP (Concussão) não se aplica em jogador e não gasta mana",
  async (a, d) => {
    const { g } = d;
    openField(d);
    d.equip("maca");
    d.skill("macas", 100);
    d.stats({ int: 100 });
    d.full();
    const sent = bareNet(g);
    // Registered before the rival is created, so the cleanup is already in place if a later step
    // fails.
    onEnd(() => dropRemotes(g));
    a.ok(!g.remotes.has(999), "ninguém antes");
    const rival = meet(g, RIVAL);
    a.ok(rival?.isRemote, "jogador remoto criado");
    d.target(rival);
    const { hit, spent } = await strike(d, sent, 0);
    a.eq(hit?.to, 999, "golpe enviado ao servidor");
    a.near(spent, 0, 0.01, "mana não gasta");
    a.eq(g.notoriety(), "g", "atacar inocente → criminoso");
  },
);

// Each special is checked against the same formula: base × special factor × armour factor × 0.8,
// rounded, with a tolerance of 1. With a base of 20 and armour 48, the plain blow is 20 × 0.6 ×
// 0.8 = 9.6, so 10, and Esmagador is 20 × 1.5 × 0.6 × 0.8 = 14.4, so 14.
check(
  201,
  "PvP (J6/J8): golpe em jogador ×0,8; Esmagador, Ignorar Armadura e Golpe Mortal valem em jogador e gastam mana",
  async (a, d) => {
    const { g } = d;
    openField(d);
    d.equip("espada_larga");
    d.skills({ espadas: 100, taticas: 100, anatomia: 100 });
    d.stats({ str: 100, int: 100 });
    d.full();
    a.eq(PVP.melee, 0.8, "golpe em jogador ×0,8 (era 0,6)");
    const { rem, sent } = fakeRival(g, 48);
    d.target(rem);
    a.eq(rem.def.armor, 48, "armadura do outro jogador vem da rede");
    // Share of the damage that passes the armour: 48 / 120 = 0.4 is stopped, so 0.6 gets through.
    const through = 1 - 48 / 120;

    let { hit, spent } = await strike(d, sent);
    a.ok(hit?.to === 999 && !hit.sp, "golpe comum chega sem id de especial");
    a.near(hit?.dmg, Math.round(base(d) * through * 0.8), 1, "golpe comum = dano × (1 − arm/120) × 0,8");

    ({ hit, spent } = await strike(d, sent, 0));
    a.near(spent, cost("esmagador"), 0.01, "Esmagador gasta a mana no jogador");
    a.near(hit?.dmg, Math.round(base(d) * 1.5 * through * 0.8), 1, "Esmagador ×1,5 com o ×0,8 do PvP");
    a.ok(!g.armed, "golpe consumido");

    ({ hit, spent } = await strike(d, sent, 1));
    a.near(spent, cost("ignorar_armadura"), 0.01, "Ignorar Armadura gasta a mana");
    // The armour factor is absent on purpose in this sum: 20 × 0.9 × 0.8 = 14.4, whatever the
    // rival wears.
    a.near(hit?.dmg, Math.round(base(d) * 0.9 * 0.8), 1, "Ignorar Armadura zera a armadura do jogador (×0,9 × 0,8)");

    // Golpe Mortal belongs to another weapon's slot 1, so the gear changes here and `base` below
    // uses the new weapon's range.
    d.equip("machado_batalha");
    d.full();
    ({ hit, spent } = await strike(d, sent, 1));
    a.near(spent, cost("golpe_mortal"), 0.01, "Golpe Mortal gasta a mana");
    a.eq(hit?.sp, "golpe_mortal", "Golpe Mortal vai ao alvo pelo hit (ele aplica em si)");
    a.near(hit?.dmg, Math.round(base(d) * 1.15 * through * 0.8), 1, "Golpe Mortal ×1,15 com o ×0,8 do PvP");
  },
);

// Covers three separate pieces: how effects land on a server creature, how disarm scales its
// strike, and whether the client's attack message carries the disarm time.
check(
  204,
  "Luta Livre online: monstro do servidor recebe Desarmar e respeita a imunidade da paralisia (mobcore)",
  (a, d) => {
    const { g } = d;
    const world = new MobWorld([]);
    // A bare object with a definition and a status is enough for `applyFx` here. The definition is
    // copied, so later changes to it do not reach the shared MONSTERS table.
    const mob: Pick<Mob, "def" | "status"> = { def: { ...MONSTERS.urso_pardo }, status: {} };
    const fx = (effects: object) => world.applyFx(mob as Mob, { id: 1 }, effects);
    fx({ para: 3 });
    a.near(mob.status.para ?? 0, 3, 0.01, "paralisa");
    // The whole status is replaced, which also removes the paralysis just applied; otherwise the
    // refusal below could not be told from the old 3 seconds.
    mob.status = { paraImm: 4 };
    fx({ para: 3 });
    a.ok(!mob.status.para, "imune: recusa");
    mob.status = { paraImm: 0 };
    // From here the creature counts as a boss, so 3 seconds of paralysis become 1.5. It is still a
    // boss for the disarm step, which means the 6 second ceiling is seen on a boss.
    mob.def = { ...mob.def, boss: true };
    fx({ para: 3 });
    a.near(mob.status.para ?? 0, 1.5, 0.01, "chefe: metade");
    fx({ disarm: 20 });
    a.near(mob.status.disarm ?? 0, 6, 0.01, "Desarmar com teto de 6 s");

    const draws = [0, 0, 0.9];
    // Hands out the three numbers in a circle by moving each one to the back of the list. Calls
    // that use three draws apiece therefore see the same sequence, which lets the two strikes
    // below differ by the 0.6 factor alone: 10 against 6.
    const rnd = () => {
      const next = draws.shift() ?? 0;
      draws.push(next);
      return next;
    };
    const blow = { level: 1, dmg: [10, 10] as const };
    a.eq(resolveMobStrike(blow, { lv: 0 }, false, rnd).dmg, 10, "golpe cheio");
    a.eq(resolveMobStrike(blow, { lv: 0 }, false, rnd, 0.6).dmg, 6, "desarmado ×0,6");

    openField(d);
    const sent = bareNet(g);
    const bear = d.spawn("urso_pardo", 2, { passive: true });
    // The creature is spawned locally and borrows a network id just for this blow, so the damage
    // is reported as a "matk" message. The id is removed right after, returning the creature to
    // local play.
    bear.net = 77;
    bear.status.disarm = 5;
    bear.takeDamage(10, g.me);
    bear.net = null;
    a.eq(sentOf(sent, "matk")[0]?.fx?.disarm, 5, "matk leva fx.disarm");
  },
);

// The first half sends specials from fist weapons and from a mace, to see which ones reach a rival
// and cost mana. The second half receives them in a fixed order, because each step relies on the
// effect or the immunity left by the one before.
check(
  205,
  "Luta Livre no PvP: Desarmar e Paralisante valem só com arma de Luta; recebidos com imunidade; soco interrompe magia; esquiva",
  async (a, d) => {
    const { g } = d;
    openField(d);
    d.equip("soqueira_couro");
    d.skills({ luta: 100, magia: 100, defesa: 0 });
    d.stats({ int: 100 });
    d.full();
    // With Luta at 100 the dodge is 100 / 450, about 0.222; Defesa is 0, so it adds nothing to the
    // figure.
    a.near(g.parryChance(), 100 / 450, 0.001, "esquiva = Luta/450 (Defesa 0)");
    d.unequipAll();
    d.equip("espada_longa");
    a.eq(g.parryChance(), 0, "espada de uma mão sem escudo: 0");
    d.equip("soqueira_couro");
    const { rem, sent } = fakeRival(g);
    // Refills the player and selects the rival again before each blow, so a shortage of mana or a
    // lost target cannot explain a missing special.
    const on = async (slot: number) => {
      d.full();
      d.target(rem);
      return strike(d, sent, slot);
    };
    let { hit, spent } = await on(0);
    a.eq(hit?.sp, "desarmar", "Desarmar vai ao jogador");
    a.near(spent, cost("desarmar"), 0.01, "gasta mana");
    a.eq(hit?.lt, 1, "soco de Luta marcado (lt)");
    ({ hit } = await on(1));
    a.eq(hit?.sp, "paralisante", "Paralisante vai ao jogador");
    ({ hit, spent } = await on(2));
    a.ok(!hit?.sp, "Sequência fica fora do PvP");
    a.near(spent, 0, 0.01, "sem gastar mana");
    d.equip("maca");
    d.skill("macas", 100);
    ({ hit, spent } = await on(1));
    a.ok(!hit?.sp && !hit?.lt, "Maça: Desarmar não vale em jogador");
    a.near(spent, 0, 0.01, "mana guardada");

    const struck = (more: object) => g.onNet({ t: "hit", from: 999, name: "Rival", dmg: 1, ...more });
    // Taken before the disarm lands, as the reference for the weaker multiplier checked below.
    const factor = g.dmgMult();
    struck({ sp: "desarmar" });
    a.near(g.status.disarm ?? 0, PVP_LUTA.disarmT, 0.01, "desarmado 3 s");
    a.near(g.dmgMult(), factor * PVP_LUTA.disarm, 0.001, "arma ×0,8");
    // 3.2 seconds outlast the disarm but not the immunity that follows it, so the next attempt
    // must be refused.
    d.step(3.2);
    a.ok(!g.status.disarm, "passou");
    struck({ sp: "desarmar" });
    a.ok(!g.status.disarm, "imune nos 9 s seguintes");
    struck({ sp: "paralisante" });
    a.near(g.status.para ?? 0, PVP_LUTA.para, 0.01, "parado 1 s");
    d.step(1.2);
    struck({ sp: "paralisante" });
    a.ok(!g.status.para, "imune 12 s");
    d.equip("soqueira");
    // The immunity is cleared so that the refusal can come from the fist weapon alone.
    g.status.disImm = 0;
    struck({ sp: "desarmar" });
    a.ok(!g.status.disarm, "quem luta com arma de Luta não é desarmado");

    d.learn("raio");
    d.reagents(5);
    d.full();
    g.castCD = 0;
    // Any paralysis still on the player is removed first, so that it cannot get in the way of the
    // cast that the punch has to interrupt.
    g.status.para = 0;
    g.castSpell("raio");
    a.ok(g.cast, "conjurando");
    await d.withRng("unlucky", () => struck({ lt: 1 }));
    a.ok(!g.cast, "soco de Luta interrompeu");
  },
);

// Bandages are measured three times with the same lucky rolls, changing nothing but the aggressor
// entry. The check then compares a sent spell with its computed damage, and lastly receives a
// spell and a Golpe Mortal.
check(
  206,
  "PvP (J7): bandagem com agressor jogador nos últimos 10 s cura ×0,6; magia em jogador ×0,8 com o id; magia resistida e Golpe Mortal recebidos",
  async (a, d) => {
    const { g } = d;
    openField(d);
    d.skills({ cura: 100, anatomia: 100, magia: 100, avaliar: 100, resistencia: 50 });
    d.stats({ str: 100, dex: 100, int: 100 });
    d.full();
    d.give("bandagem", 10);
    const bandage = async (): Promise<number> => {
      g.state.hp = 40;
      // The wound stops natural regeneration, so the life gained comes from the bandage. Its 100
      // seconds outlast the 12 second wait.
      g.status.mortal = 100;
      g.useBandage();
      await d.withRng("lucky", () => d.stepUntil(() => !g.bandage, 12));
      return g.state.hp - 40;
    };
    g.aggressors.clear();
    const whole = await bandage();
    a.gt(whole, 20, "bandagem fora do PvP cura cheia");
    // The aggressor entry stores the clock time of the blow. One dated now falls inside the 10
    // second window and cuts the healing to 0.6, so 50 would become 30; one dated 11 seconds back
    // falls outside.
    g.aggressors.set(999, g.clock);
    a.ok(g.inPvP(), "em combate PvP");
    a.eq(await bandage(), Math.round(whole * PVP.band), "agressor jogador há menos de 10 s: cura ×0,6");
    g.aggressors.set(999, g.clock - 11);
    a.ok(!g.inPvP(), "golpe de jogador há mais de 10 s não conta");
    a.eq(await bandage(), whole, "depois de 10 s a bandagem volta a curar cheia");

    g.status.mortal = 0;
    g.aggressors.clear();
    const { rem, sent } = fakeRival(g);
    d.target(rem);
    const raio = SPELLS.raio!;
    // Damage is worked out under the same lucky rolls as the cast below, so the sent value should
    // differ from it by the player-versus-player factor and rounding alone.
    const damage = await d.withRng("lucky", () => g.spellDamage(raio, rem));
    sent.length = 0;
    await d.withRng("lucky", () => g.applySpell("raio", rem));
    const [hit] = sentOf(sent, "hit");
    a.eq(hit?.sp, "raio", "magia em jogador manda o id (o servidor sorteia a Resistência do alvo)");
    a.near(hit?.dmg, Math.round(damage * PVP.spell), 1, "magia em jogador ×0,8");

    const { hp } = g.state;
    const resistance = g.skill("resistencia");
    // Cleared so that a skill gain from an earlier step cannot hold back the Resistência gain
    // expected from this single blow.
    g.skillCD = {};
    const struck = (more: object) => g.onNet({ t: "hit", from: 999, name: "Rival", ...more });
    await d.withRng("lucky", () => struck({ dmg: 28, sp: "coluna_de_fogo", mg: 1, rs: 1 }));
    a.eq(g.state.hp, hp - 28, "dano recebido é o que o servidor decidiu (já resistido)");
    a.gt(g.skill("resistencia"), resistance, "magia de jogador treina Resistência");
    a.ok(g.inPvP(), "golpe recebido marca o combate PvP");
    a.ok(!g.status.mortal, "sem Golpe Mortal ainda");
    struck({ dmg: 10, sp: "golpe_mortal" });
    a.near(g.status.mortal ?? 0, 6, 0.01, "Golpe Mortal recebido: não regenera por 6 s");
    a.ok(d.logHas("Golpe Mortal"), "avisa no log");
    const after = g.state.hp;
    // Three seconds stay inside the 6 second wound, so life may fall or hold but must not rise.
    d.step(3);
    a.ok(g.state.hp <= after, "sem regenerar durante o Golpe Mortal");
  },
);
