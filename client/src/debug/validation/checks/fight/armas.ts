import type { Creature } from "../../../../combat/types";
import { ITEMS, MELEE_MANA, SPECIALS } from "../../../../data/index";
import type { ItemDef, SpecialDef } from "../../../../data/types";
import type { DebugApi, ValidationAssert } from "../../../types";
import { openField } from "../../fixtures/field";
import { specialEffectChecks } from "../../fixtures/move-effects";
import { checksOf } from "../../registry";

/** Every weapon's three special moves, each by a fresh character. */
const check = checksOf("combate");
const rule = checksOf("combate", { headless: true });

/** Until an instant move has done its harm, seconds. */
const HARM: { readonly [move: string]: number | undefined } = { chuva_flechas: 1.3, impacto: 0.2 };

/** A fresh fighter with a weapon before a bear that lives long enough. */
function face(d: DebugApi, id: string, { skill = "", ranged, ammo }: ItemDef): Creature {
  d.cleanup();
  d.newChar("guerreiro");
  openField(d, 40);
  d.god();
  d.stats({ int: 100 });
  if (id === "punhos") d.unequipAll();
  else d.equip(id);
  if (ammo) d.give(ammo, 30);
  d.skill(skill, 100);
  d.full();
  const bear = d.target(d.spawn("urso_pardo", ranged ? 4 : 1.8, { passive: true }));
  bear.hp = bear.maxHp = 5000;
  return bear;
}

async function useInstant(a: ValidationAssert, d: DebugApi, move: string, bear: Creature): Promise<void> {
  const { g } = d;
  await d.stepUntil(() => !g.charge, 1);
  d.step(HARM[move] ?? 0.1, 0.02);
  if (move !== "contra_ataque") return;
  a.gt(g.status.riposte ?? 0, 0, "em guarda");
  const { hp } = g.state;
  g.creatureStrike(bear, g.me);
  d.step(0.2, 0.02);
  a.eq(g.state.hp, hp, "golpe aparado sem dano");
}

async function useOnHit(a: ValidationAssert, d: DebugApi, move: string, bear: Creature): Promise<void> {
  a.eq(d.g.armed, move, `${SPECIALS[move]?.name} armado`);
  d.g.resolvePlayerHit(bear);
  await d.stepUntil(() => !d.g.armed, 2);
}

const shown = ({ g: { fx } }: DebugApi): number =>
  fx.slashes.length + fx.flashes.length + fx.sprites.length + fx.tasks.length + (fx.add.idle ? 0 : 1);

async function playMove(a: ValidationAssert, d: DebugApi, id: string, weapon: ItemDef, slot: number): Promise<void> {
  const { g } = d;
  const move = weapon.specials?.[slot] ?? "";
  const { name, mana: cost, inst } = SPECIALS[move] as SpecialDef;
  const bear = face(d, id, weapon);
  const { mana } = g.state;
  await d.withRng("lucky", async () => {
    g.armSpecial(slot);
    if (inst) await useInstant(a, d, move, bear);
    else await useOnHit(a, d, move, bear);
  });
  if (move !== "furia") a.lt(bear.hp, 5000, `${name}: causou dano`);
  a.ok(!g.armed, `${name}: consumido no golpe`);
  if (inst) a.gt(shown(d), 0, `${name}: efeito visual`);
  const given = weapon.ranged || inst ? 0 : 3 * MELEE_MANA;
  a.lt(g.state.mana, mana - cost + 1 + given, `${name}: gastou ${cost} de mana`);
  const proof = specialEffectChecks[move];
  if (proof) a.ok(proof(bear, g), `${name}: efeito aplicado`);
  if (move !== "golpe_duplo") return;
  const { hp } = bear;
  await d.withRng("lucky", () => d.stepUntil(() => bear.hp < hp, 1));
  a.lt(bear.hp, hp, "Golpe Duplo: segundo golpe (tempo de jogo)");
}

for (const [id, weapon] of Object.entries(ITEMS) as [string, ItemDef][]) {
  const { type, specials, name } = weapon;
  if (type !== "weapon" || !specials?.length) continue;
  const names = specials.map((move) => SPECIALS[move]?.name).join(" / ");
  check(199, `especiais — ${name}: ${names}`, async (a, d) => {
    for (const move of specials) a.ok(SPECIALS[move], `${move} existe`);
    for (let slot = 0; slot < 3; slot++) await playMove(a, d, id, weapon, slot);
  });
}

rule(
  203,
  "Luta Livre: Paralisante deixa o monstro imune por 6 s (chefe: metade); Desarmar ×0,6 por 5 s (chefe ×0,75)",
  async (a, d) => {
    const { g } = d;
    openField(d, 40);
    d.god();
    d.equip("soqueira_couro");
    d.skill("luta", 100);
    d.stats({ int: 100 });
    d.full();
    const train = (boss = false): Creature => {
      const bear = d.target(d.spawn("urso_pardo", 1.8, { passive: true }));
      bear.hp = bear.maxHp = 5000;
      if (boss) bear.def = { ...bear.def, boss: true };
      return bear;
    };
    const strike = (bear: Creature, slot: number) => {
      g.armed = null;
      g.armSpecial(slot);
      d.full();
      return d.withRng("lucky", () => g.resolvePlayerHit(bear));
    };
    const bear = train();
    const held = () => bear.status.para ?? 0;
    await strike(bear, 1);
    a.near(held(), 3, 0.01, "paralisado 3 s");
    d.step(3.1);
    a.eq(held(), 0, "acabou");
    a.gt(bear.status.paraImm ?? 0, 5.5, "imune ~6 s");
    await strike(bear, 1);
    a.eq(held(), 0, "imune: o 2º Paralisante não pega");
    d.step(6.2, 0.1);
    a.eq(bear.status.paraImm, 0, "imunidade acabou");
    await strike(bear, 1);
    a.gt(held(), 0, "volta a paralisar");
    await strike(bear, 0);
    a.near(bear.status.disarm ?? 0, 5, 0.01, "desarmado 5 s");

    bear.def = { ...bear.def, dmg: [10, 10] };
    d.god(false);
    bear.status.para = 0;
    g.status.riposte = 0;
    const { hp } = g.state;
    await d.withRng("seed:7", () => {
      Math.random = () => 0.5;
      g.creatureStrike(bear, g.me);
    });
    const lost = hp - g.state.hp;
    a.ok(lost <= Math.ceil(10 * 0.6) + 1, `golpe do desarmado ≤ 6: ${lost}`);
    d.god();
    const boss = train(true);
    await strike(boss, 1);
    a.near(boss.status.para ?? 0, 1.5, 0.01, "chefe: 1,5 s");
  },
);
