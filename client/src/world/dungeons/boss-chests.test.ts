/*
 * Fells each dungeon boss twice in a headless game and counts the corpses left: one in his own
 * hall, since the first chest still stands at the second kill, and none at a foreign place or
 * without a position.
 */
import { expect, test } from "vitest";
import type { Creature } from "../../combat/types";
import { startHeadless } from "../../start/headless/start-headless";
import { CRYPT_POINTS } from "../terrain/dungeons/crypt";
import { MASMORRA_POINTS } from "../terrain/dungeons/levels";
import type { GroundPoint } from "../types";
import { bossKillHook } from "./boss-chests";

const { covas, forja, sepulcro } = MASMORRA_POINTS;

/** How many chests stand after a boss fell there twice. */
function chests(type: string, pos?: GroundPoint): number {
  const { game, stop } = startHeadless();
  // The empty def carries no key, so the crypt's key branch stays out of the count.
  for (let i = 0; i < 2; i++) bossKillHook({ type, def: {}, pos } as unknown as Creature, game);
  stop();
  return game.corpses.length;
}

test.each([
  ["velmorath", CRYPT_POINTS.boss],
  ["grakk", covas.boss],
  ["golem_anciao", forja.boss],
  ["wyrm_geada", sepulcro.boss],
])("%s opens one chest in his own hall, and none elsewhere", (type, hall) => {
  expect(chests(type, hall)).toBe(1);
  expect(chests(type, { x: 0, z: 20 })).toBe(0);
  expect(chests(type, type === "grakk" ? forja.boss : covas.boss)).toBe(0);
  expect(chests(type)).toBe(0);
});
