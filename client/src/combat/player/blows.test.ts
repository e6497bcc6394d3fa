import { afterEach, beforeEach, describe, expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import type { Creature } from "../types";

let scene: ReturnType<typeof startHeadless>;
const { random } = Math;

beforeEach(() => {
  scene = startHeadless();
  scene.game.pos.set(-40, 1, 60);
});
afterEach(() => {
  Math.random = random;
  scene.stop();
});

const spawn = (type: string, distance: number): Creature => {
  const creature = scene.game.newCreature(type, { pos: { x: -40, z: 60 + distance } });
  scene.game.creatures.push(creature);
  return creature;
};

/** Feeds the draws of one action, and writes down when it drew and when it trained a skill. */
function script(draws: number[], action: () => void): string[] {
  const trace: string[] = [];
  const left = [...draws];
  scene.game.gainSkill = (skill: string) => void trace.push(skill);
  Math.random = () => {
    const value = left.shift() ?? 0.5;
    trace.push(String(value));
    return value;
  };
  action();
  Math.random = random;
  return trace;
}

describe("the order of the draws", () => {
  test("a blow of the player: hit, wear, damage, critical", () => {
    const { game } = scene;
    game.equipItem(
      game.state.inv.findIndex((stack) => stack.id === "espada_larga"),
      true,
    );
    const skill = game.weaponSkillKey();
    const bear = spawn("urso_pardo", 1.5);
    const [, most] = game.dmgRange();
    const trace = script([0.01, 0.9, 0.999999, 0.02], () => game.resolvePlayerHit(bear));
    expect(trace).toEqual([skill, "taticas", "0.01", "anatomia", "0.9", "0.999999", "0.02"]);
    expect(bear.maxHp - bear.hp).toBe(Math.round(most * 1.6 * (1 - bear.def.armor / 120)));
  });

  test("a blow on the player: damage, hit, wear, parry, poison, slip", () => {
    const { game } = scene;
    const spider = spawn("aranha", 1.2);
    game.state.equip.chest = { id: "gibao_couro" };
    game.state.hp = 60;
    game.bandage = { t: 0, dur: 9, pet: null, skill: "cura" };
    const trace = script([0, 0.01, 0.9, 0.999, 0, 0.1], () => game.creatureStrike(spider, game.me));
    expect(trace).toEqual(["0", game.weaponSkillKey(), "0.01", "defesa", "0.9", "0.999", "0", "0.1"]);
    const damage = Math.max(1, Math.round(spider.def.dmg[0] * (1 - game.armor() / 100)));
    expect(game.state.hp).toBe(60 - damage);
    expect(game.status.poison).toMatchObject({ dps: spider.def.poison?.dps });
    expect(game.bandage.slip).toBe(1);
  });
});

test("a blow that is no number hurts nobody", () => {
  const { game } = scene;
  const wolf = spawn("lobo", 2);
  const { hp } = game.state;
  wolf.takeDamage(Number.NaN, game.me);
  game.damagePlayer(Number.NaN, wolf);
  expect([wolf.hp, wolf.state, game.state.hp, game.inCombatT]).toEqual([wolf.maxHp, "idle", hp, 0]);
});

test("a blow on a creature of the server is told to it, with the states that go along, and changes nothing here", () => {
  const { game } = scene;
  const bear = spawn("urso_pardo", 2);
  const sent: unknown[] = [];
  game.net = { connected: true, id: 1, send: (message) => void sent.push(message) };
  bear.net = 77;
  bear.status = { stun: 1.2, bleed: { t: 8, dps: 3, acc: 0.5, src: game.me } };
  game.hurtCreature(bear, 19.6, { aoe: true });
  bear.takeDamage(5, spawn("lobo", 3));
  game.hurtCreature(bear, 0.2, { dot: true, aoe: true });
  const fx = { bleed: { t: 8, dps: 3 }, stun: 1.2 };
  expect(sent).toEqual([
    { t: "matk", id: 77, dmg: 20, k: "aoe", crit: false, fx },
    { t: "matk", id: 77, dmg: 1, k: "spell", crit: false },
  ]);
  expect([bear.hp, bear.status, bear.vstat]).toEqual([bear.maxHp, {}, { stun: 1.2, bleed: 8 }]);
});

test("an arrow in the air keeps the bow that shot it", () => {
  const { game } = scene;
  game.state.equip.weapon = { id: "arco" };
  game.ammoBonus = 0;
  const troll = spawn("troll", 8);
  troll.hp = troll.maxHp = 5000;
  const [least] = game.dmgRange();
  Math.random = () => 0.04;
  game.resolvePlayerHit(troll);
  game.state.equip.weapon = null;
  scene.fx.update(3);
  expect(5000 - troll.hp).toBeGreaterThanOrEqual(Math.floor(least * (1 - troll.def.armor / 120)));
  expect(game.state.mana).toBeLessThanOrEqual(game.maxMana);
});

test("a piece that fails its last repair is gone, and says so once", () => {
  const { game, hud } = scene;
  game.skill = () => 0;
  game.state.equip.weapon = { id: "espada_larga", dur: 0.5, durMax: 1 };
  expect(game.repairItem({ eq: "weapon" })).toBe(true);
  expect(game.state.equip.weapon).toBeNull();
  game.state.inv = [{ id: "espada_larga", qty: 1, dur: 0, durMax: 1 }];
  game.repairItem({ inv: 0 });
  expect(game.state.inv).toEqual([]);
  game.state.equip.weapon = { id: "espada_larga" };
  game.wearEquip("weapon", 999);
  expect(hud.lines.filter((line) => line.includes("quase quebrando"))).toEqual([]);
});

test("of all buffs of an attribute only the best counts, and of all curses the worst", () => {
  const { game } = scene;
  const base = game.stat("str");
  expect(game.addBuff("str", 18, 60, "Força")).toBe(true);
  expect(game.addBuff("str", 10, 60, "Poção de Força")).toBe(false);
  expect(game.addBuff("all", 15, 60, "Bênção")).toBe(true);
  game.addBuff("str", -12, 60, "Enfraquecer");
  game.addBuff("all", -10, 60, "Maldição");
  expect(game.stat("str")).toBe(base + 18 - 12);
  expect(game.statParts("dex")).toMatchObject({ buff: 15, debuff: -10 });
});

test("an armed move goes with the weapon that breaks", () => {
  const { game } = scene;
  game.state.skills.espadas = 100;
  game.state.equip.weapon = { id: "espada_longa" };
  game.armSpecial(0);
  expect(game.armed).toBeTruthy();
  game.wearEquip("weapon", 999);
  expect([game.state.equip.weapon, game.armed]).toEqual([null, null]);
});
