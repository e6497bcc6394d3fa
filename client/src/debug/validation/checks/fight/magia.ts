/*
 * Registers checks that play out magic rules on the real game object. Each one prepares a
 * character through the debug API, calls the game's own cast, learn or equip methods, steps the
 * clock, then compares mana, reagents, logs and status with what the rule promises. `g.cast`
 * carries the progress: set while a cast runs and null when it was refused, broken or finished.
 * Random outcomes are pinned with `withRng`. The check built per entry of `SPELLS` takes a
 * snapshot first and picks its final assertion from a table keyed by the spell's kind.
 */
import { sleep } from "../../../../base/clock";
import { groundDist } from "../../../../base/distance";
import { recommendedCircle } from "../../../../combat/rules/magic";
import type { Creature } from "../../../../combat/types";
import { CIRCLE_MANA, ITEMS, REAGENTS, SPELLS } from "../../../../data/index";
import type { SpellDef } from "../../../../data/types";
import type { Game } from "../../../../game/types";
import type { DebugApi, ValidationAssert } from "../../../types";
import { removeGrimoires } from "../../fixtures/bag";
import { openField, target } from "../../fixtures/field";
import { checksOf } from "../../registry";
import { swap } from "../../undo";

const rule = checksOf("magia", { headless: true });

/** Lets a cast come to its end. */
const castOut = (d: DebugApi, limit = 5) => d.stepUntil(() => !d.g.cast, limit);

/**
 * Yields -1 when no stack has the id, and only the first match when several do.
 */
const indexOf = ({ state }: Game, id: string): number => state.inv.findIndex((stack) => stack.id === id);

rule(62, "sem grimório / magia desconhecida / sem reagentes = não conjura", (a, d) => {
  const { g } = d;
  // The three refusals are tested one prerequisite at a time. Each missing item is supplied before
  // the next is taken away, so a null `g.cast` can be blamed on just one cause.
  removeGrimoires(g);
  g.castSpell("curar");
  a.eq(g.cast, null, "sem grimório");
  d.give("grimorio");
  g.state.spells = [];
  g.castSpell("curar");
  a.eq(g.cast, null, "desconhecida");
  d.learn("curar");
  for (const id of Object.keys(REAGENTS)) g.removeItem(id, 999);
  g.castSpell("curar");
  a.eq(g.cast, null, "sem reagentes");
});

rule(63, "falha (fizzle) gasta metade da mana e preserva reagentes", async (a, d) => {
  const { g } = d;
  d.skill("magia", 0);
  d.learn("curar");
  d.reagents(5);
  d.full();
  // Read after the reagents and the refill, since both change these numbers.
  const [mana, garlic] = [g.state.mana, g.countItem("alho")];
  await d.withRng("unlucky", async () => {
    g.castSpell("curar");
    await castOut(d);
  });
  // The half is rounded up: a cost of 5 would take 3 mana.
  a.eq(g.state.mana, mana - Math.ceil((CIRCLE_MANA[1] ?? 0) / 2), "metade da mana");
  a.eq(g.countItem("alho"), garlic, "reagentes mantidos");
});

rule(
  64,
  "armadura de metal atrapalha do 3º círculo em diante: placas 15%, cota 7%, elmo +3%; couro não",
  async (a, d) => {
    const { g } = d;
    // Compared with a tiny tolerance because sums such as 0.15 + 0.03 are not exact in floating
    // point.
    const penalty = (expected: number, label: string) => a.near(g.metalSpellPen(), expected, 1e-9, label);
    d.unequipAll();
    penalty(0, "sem armadura: 0");
    d.equip("peitoral");
    penalty(0.15, "placas 15%");
    d.equip("elmo");
    penalty(0.18, "placas + elmo 18%");
    // The mail takes the place of the plate while the helm stays on, so the expected value is 0.07
    // + 0.03 and not 0.25.
    d.equip("cota_malha");
    penalty(0.1, "cota + elmo 10%");

    d.unequipAll();
    d.equip("peitoral");
    g.state.skillMax["magia"] = 120;
    d.skills({ magia: 120, avaliar: 100 });
    d.stat("int", 120);
    d.learn(["raio", "curar"]);
    d.reagents(10);
    d.full();
    openField(d);
    const bear = target(d, "urso_pardo", 5, 2000);
    // With the penalty and the base chance both forced to 1, armour is the only thing that can
    // spoil a cast. The 4th circle spell must then fail, and the 1st circle one must still get
    // through.
    swap(g, "metalSpellPen", () => 1);
    swap(g, "castChance", () => 1);
    g.castSpell("raio");
    await castOut(d, 6);
    a.ok(d.logHas("armadura de metal atrapalhou"), "Raio (4º) com metal falhou pela armadura");
    g.castCD = 0;
    d.full();
    d.step(1.2);
    // Drops the earlier failure message, which the search for "atrapalhou" below could otherwise
    // find.
    d.clearLogs();
    g.castSpell("curar");
    await castOut(d, 6);
    a.ok(!d.lastLogs(2).some((line) => line.includes("atrapalhou")), "Curar (1º) não sofre a penalidade");
    d.remove(bear);
    d.unequipAll();
    d.restoreArea();
    d.tp("town");
  },
);

/** How things stood before a cast. */
interface Before {
  hp: number;
  x: number;
  z: number;
  pets: number;
  food: number;
  fields: number;
  buffs: number;
}

const food = (g: Game): number => ["pao", "carne_assada", "peixe_assado"].reduce((n, id) => n + g.countItem(id), 0);

/**
 * Holds plain numbers rather than references, so later changes to the game leave it untouched.
 * With `x` and `z` at the top level it can be passed straight to `groundDist`.
 */
const snapshot = (g: Game): Before => ({
  hp: g.state.hp,
  x: g.pos.x,
  z: g.pos.z,
  pets: g.pets.length,
  food: food(g),
  fields: g.fields.length,
  buffs: g.status.buffs.length,
});

/**
 * The result is `unknown` so that a proof may be synchronous or return a promise; the caller
 * awaits it either way.
 */
type Proof = (a: ValidationAssert, g: Game, was: Before, target: Creature | null, spell: SpellDef) => unknown;

/**
 * Spells marked `self` pass without a target. For the rest, 2000 is the figure `subject` hands to
 * `target`, so the two must change together.
 */
const harm: Proof = (a, _g, _was, foe, spell) => spell.self || a.ok(foe && foe.hp < 2000, "causou dano");
/**
 * Uses the spell's kind as the key into `g.status`, so both must share a name. A missing entry
 * counts as 0 and fails.
 */
const selfState: Proof = (a, g, _was, _foe, { kind }) =>
  a.gt(Number((g.status as unknown as Record<string, unknown>)[kind] ?? 0), 0, `status ${kind}`);

/** What each kind of spell must have done. */
const PROOFS: Readonly<Record<SpellDef["kind"], Proof>> = {
  dmg: harm,
  aoe: harm,
  heal: (a, g, was) => a.gt(g.state.hp, was.hp, "curou"),
  buff: (a, g, was) => a.gt(g.status.buffs.length, was.buffs, "buff aplicado"),
  // Any one of three signs is enough: a slow, a disarm, or the creature having turned on the
  // player.
  debuff(a, g, _, foe) {
    const { slow = 0, disarm = 0 } = foe?.status ?? {};
    a.ok(slow > 0 || disarm > 0 || foe?.target === g.me, "feitiço atingiu o alvo");
  },
  poison: (a, _g, _was, foe) => a.ok(foe?.status.poison, "envenenou"),
  paralyze: (a, _g, _was, foe) => a.gt(foe?.status.para ?? 0, 0, "paralisou"),
  food: (a, g, was) => a.gt(food(g), was.food, "criou comida"),
  teleport: (a, g, was) => a.gt(groundDist(g.pos, was), 2, "teleportou"),
  async recall(a, g) {
    // The arrival may still be pending, so the position is read only after this settles.
    await g.crossing;
    const home = g.state.ilha ? g.world.areaAt(g.pos.x, g.pos.z) === "ilha" : g.inTown();
    a.ok(home, "voltou à vila (ou à ilha)");
  },
  summon: (a, g, was) => a.gt(g.pets.length, was.pets, "invocou"),
  field: (a, g, was) => a.gt(g.fields.length, was.fields, "campo criado"),
  res: (a, _g, _was, pet) => a.ok(pet?.alive, "reviveu o animal"),
  cure: () => undefined,
  light: selfState,
  reactive: selfState,
  protect: selfState,
  reflect: selfState,
  invis: selfState,
};

/** Whom a spell is for, standing ready. */
function subject(d: DebugApi, aim: SpellDef["target"]): Creature | null {
  const { g } = d;
  if (aim === "enemy") return target(d, "urso_pardo", 5, 2000);
  if (aim !== "pet") return null;
  // A resurrection needs a dead pet, so the horse joins the player's list and is then killed. This
  // happens before the snapshot, so it is already in the `pets` count there.
  const horse = d.spawn("cavalo", 2, { owner: "me" });
  g.pets.push(horse);
  horse.die(null);
  g.target = null;
  return horse;
}

// All of these checks share number 65 and differ by title, so a new entry in `SPELLS` gets one
// without further work here.
for (const [id, spell] of Object.entries(SPELLS) as [string, SpellDef][])
  rule(65, `${spell.c}º círculo — ${spell.name}`, async (a, d) => {
    const { g } = d;
    openField(d, 50);
    d.god();
    g.state.skillMax["magia"] = 120;
    d.skills({ magia: 120, avaliar: 100 });
    d.stats({ int: 120, str: 100 });
    // Metal on head or chest would bring the armour penalty into the cast, which this check does
    // not mean to test.
    for (const slot of ["helm", "chest"] as const) if (ITEMS[g.state.equip[slot]?.id ?? ""]?.metal) g.unequip(slot);
    d.learn(id);
    d.reagents(10);
    d.full();
    // Must follow `d.full()`: at full health a healing spell would have nothing to show.
    g.state.hp = Math.round(g.maxHp / 2);
    const who = subject(d, spell.target);
    const was = snapshot(g);
    // Works out beforehand what should remain: 10 held and 1 required gives 9.
    const regs = Object.entries(spell.regs).map(([reg, n]) => ({ reg, left: g.countItem(reg) - n }));
    await d.withRng("seed:7", async () => {
      g.castSpell(id);
      a.ok(g.cast, "começou a conjurar");
      await castOut(d, 10);
      // Runs past the end of the cast by the spell's own delay, so that late effects have landed
      // before the proof looks.
      d.step(1.2 + (spell.delay ?? 0));
    });
    if (spell.kind === "aoe") {
      // Area spells get a pause outside the stepped game time, then one more short step.
      await sleep(800);
      d.step(0.2);
    }
    a.ok(!d.lastLogs(5).some((line) => line.includes("falhou")), "não falhou");
    for (const { reg, left } of regs) a.eq(g.countItem(reg), left, `consumiu ${REAGENTS[reg]?.name}`);
    await PROOFS[spell.kind](a, g, was, who, spell);
  });

rule(66, "pergaminho: aprender adiciona ao grimório; repetido é recusado", (a, d) => {
  const { g } = d;
  g.state.spells = [];
  // Two scrolls, so that one is left for the repeated attempt after the first is used up.
  d.give("perg_raio", 2);
  removeGrimoires(g);
  // The index is looked up on every call, because adding or using items can move the stack.
  const learn = () => g.learnScroll(indexOf(g, "perg_raio"));
  learn();
  a.ok(!g.knows("raio"), "sem grimório não aprende");
  d.give("grimorio");
  learn();
  a.ok(!g.knows("raio"), "grimório T1 não guarda magia T2 (4º círculo)");
  d.give("grimorio_2");
  learn();
  a.ok(g.knows("raio"), "aprendeu");
  a.eq(g.countItem("perg_raio"), 1, "consumiu 1");
  learn();
  a.eq(g.countItem("perg_raio"), 1, "repetido não consome");
});

rule(67, "conjurar direto do pergaminho (sem grimório e sem reagentes)", async (a, d) => {
  const { g } = d;
  removeGrimoires(g);
  for (const id of Object.keys(REAGENTS)) g.removeItem(id, 999);
  d.skill("magia", 50);
  d.full();
  // Set after the refill, so that the heal has room to show.
  g.state.hp = 20;
  d.give("perg_curar");
  await d.withRng("lucky", async () => {
    g.castScroll(indexOf(g, "perg_curar"));
    await castOut(d);
  });
  a.gt(g.state.hp, 20, "curou");
  a.eq(g.countItem("perg_curar"), 0, "pergaminho usado");
});

rule(68, "meditação acelera mana; armadura de metal atrapalha", (a, d) => {
  const { g } = d;
  // Mana starts at zero, so the value after three seconds is the gain itself. The last fight is
  // pushed far into the past to keep recent combat out of the measurement.
  const gained = (): number => {
    g.state.mana = 0;
    g.lastCombat = -1e9;
    d.step(3);
    return g.state.mana;
  };
  d.skill("meditacao", 0);
  const plain = gained();
  d.skill("meditacao", 100);
  const trained = gained();
  a.gt(trained, 2 * plain, "meditação");
  d.equip("cota_malha");
  a.ok(g.metalArmor(), "cota é metal");
  // Meditation is still 100 here, so the armour is the only difference from `trained`.
  a.lt(gained(), trained, "metal reduz");
});

/** A healer with his reagents on the open field, a little hurt. */
function readyHealer(d: DebugApi): void {
  openField(d, 50);
  d.skill("magia", 100);
  d.learn("curar");
  d.reagents(5);
  d.stat("str", 100);
  d.full();
  // Comes after `d.full()`, which would otherwise undo the wound.
  d.g.state.hp = 40;
}

rule(197, "dano interrompe a conjuração (meia mana, reagentes mantidos); Proteção evita", async (a, d) => {
  const { g } = d;
  readyHealer(d);
  const { mana } = g.state;
  const garlic = g.countItem("alho");
  // The blow lands before any time is stepped, so the cast is still open. Whether it began is
  // noted first, since the damage may clear `g.cast`.
  const castAndHurt = (damage: number) => {
    g.castSpell("curar");
    const started = !!g.cast;
    g.damagePlayer(damage);
    return started;
  };
  a.ok(await d.withRng("lucky", () => castAndHurt(3)), "conjurando");
  a.eq(g.cast, null, "conjuração interrompida");
  a.ok(d.logHas("concentração"), "mensagem de concentração");
  a.near(g.state.mana, mana - 2, 0.01, "gasta metade da mana");
  a.eq(g.countItem("alho"), garlic, "reagentes preservados");

  d.full();
  g.state.hp = 40;
  g.status.protect = 30;
  await d.withRng("lucky", async () => {
    castAndHurt(3);
    a.ok(g.cast, "Proteção mantém a conjuração");
    await castOut(d);
  });
  // 40 health less 3 damage is 37, so anything above that must come from the heal.
  a.gt(g.state.hp, 37, "curou mesmo levando dano");
  // One garlic in total: the interrupted cast before this took none.
  a.eq(g.countItem("alho"), garlic - 1, "reagente consumido no sucesso");

  g.status.protect = 0;
  d.full();
  let broken = 0;
  await d.withRng("seed:11", () => {
    for (let i = 0; i < 60; i++) {
      // A cast refused for recovery would also leave `g.cast` null and be counted as broken.
      // Clearing the wait, dropping a surviving cast and refilling after each round keep the 60
      // trials independent.
      g.castCD = 0;
      castAndHurt(1);
      if (!g.cast) broken++;
      g.cast = null;
      d.full();
    }
  });
  // Accepts 16 to 44 breaks, a wide band around the expected 30.
  a.ok(broken > 15 && broken < 45, `interrupções ~50%: ${broken}/60`);
});

rule(198, "recuperação de 1 s depois de conjurar: não dá para emendar magias", async (a, d) => {
  const { g } = d;
  readyHealer(d);
  await d.withRng("lucky", async () => {
    g.castSpell("curar");
    await castOut(d);
  });
  a.gt(g.castCD, 0.5, "recuperando");
  g.castSpell("curar");
  a.eq(g.cast, null, "não conjura durante a recuperação");
  // Just over the one second of recovery, so the next cast must be accepted.
  d.step(1.05);
  g.castSpell("curar");
  a.ok(g.cast, "depois de 1 s conjura de novo");
  g.cast = null;
});

rule(
  291,
  `A6: dica do Mago — com Magia 56 a Bola de Fogo (3º círculo) ensina pouco e o jogo diz "treine no 4º círculo", uma vez só`,
  async (a, d) => {
    const { g } = d;
    d.newChar("mago");
    a.eq([50, 56, 70].map(recommendedCircle).join(), "3,4,5", "círculo recomendado");
    openField(d, 40);
    const bear = target(d, "urso_pardo", 6, 5000);
    g.faceTo(bear.pos);
    // Counts hints over the recent log, not per cast. A third result of 1 therefore means that no
    // new hint was added.
    const hints = () => d.lastLogs(400).filter((line) => line.includes("Dica do Mago")).length;
    const castOnce = async (): Promise<number> => {
      d.full();
      g.cast = null;
      // Removes the recovery between casts, which would otherwise block the next fireball.
      g.castCD = 0;
      g.castSpell("bola_de_fogo");
      a.ok(g.cast, "conjurando");
      await castOut(d, 8);
      return hints();
    };
    await d.withRng("lucky", async () => {
      a.eq(await castOnce(), 0, "Magia 50: sem dica");
      d.skill("magia", 56);
      a.eq(await castOnce(), 1, "Magia 56: a dica");
      a.ok(d.logHas("treine no 4º círculo", 40) && d.logHas("Selene", 40), "diz o círculo e onde comprar");
      a.eq(await castOnce(), 1, "uma vez só");
    });
    // The record is keyed by the recommended circle, 4 for a skill of 56.
    a.ok(g.state.dicaMago?.[4], "anotada no personagem");
    d.remove(bear);
  },
);
