import { expect, test } from "vitest";
import { makeRng } from "../../base/random";
import { ITEMS, MONSTERS } from "../../data/index";
import { BOSS_CHESTS } from "./boss-chests";
import { rollLoot } from "./loot";
import { isMarkable, markedDef, rollMarked } from "./marked";

test("marked creatures are stronger, richer and nobody's pets", () => {
  const markable = Object.keys(MONSTERS).filter((type) => isMarkable(MONSTERS[type]));
  expect(markable.length).toBeGreaterThan(25);
  expect(markable).toEqual(expect.arrayContaining(["goblin", "javali"]));
  for (const type of ["grul", "coelho", "cavalo"]) expect(markable).not.toContain(type);
  expect(markedDef("goblin")).toMatchObject({ hp: 120, dmg: [6.5, 13], tame: null, level: MONSTERS.goblin.level });
  expect(markedDef("goblin")).toBe(markedDef("goblin"));
});

test("a mark that cannot come draws no chance", () => {
  const refuse = () => {
    throw new Error("drew");
  };
  expect(rollMarked(MONSTERS.goblin, 0, refuse)).toBe(false);
  expect(rollMarked(MONSTERS.coelho, 1, refuse)).toBe(false);
});

test("every creature's loot and every boss chest holds real goods", () => {
  const rnd = makeRng(7);
  const rolls = Object.values(MONSTERS).flatMap((def) => Array.from({ length: 40 }, () => rollLoot(def, rnd)));
  const chests = Object.values(BOSS_CHESTS).map((chest) => chest.roll(rnd));
  for (const { items, gold } of [...rolls, ...chests]) {
    expect(Number.isInteger(gold)).toBe(true);
    for (const { id, qty } of items) expect([id, ITEMS[id] !== undefined, qty >= 1]).toEqual([id, true, true]);
  }
  expect(chests.map((chest) => chest.items.length)).toEqual([2, 2, 4, 4]);
});
