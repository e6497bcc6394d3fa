/*
 * Finds a route through each dungeon with a shortest-path search over its walkable floor, then
 * steers a headless player along it with four animals following. After each tick the test notes
 * how far an animal lags, how far it jumped and whether it stands in a wall. The worst values are
 * judged once the player has reached the boss.
 */
import { expect, test } from "vitest";
import { groundDist } from "../../base/distance";
import type { GroundPoint } from "../../base/points";
import { newCharacter } from "../../game/rules/creation";
import { CRYPT_POINTS, cryptWalkable } from "../../world/terrain/dungeons/crypt";
import { MASMORRA_POINTS, masmorraWalkable } from "../../world/terrain/dungeons/levels";
import { wallAt } from "../../world/terrain/space";
import { startHeadless } from "./start-headless";

/** Animals on the real plans of the dungeons, behind somebody who takes the shortest way to the boss. */

const STEP = 0.5;
/**
 * The eight neighbours of a cell; the filter drops the cell itself.
 */
const SIDES = [-1, 0, 1].flatMap((i) => [-1, 0, 1].map((j) => [i, j] as const)).filter(([i, j]) => i || j);

/** The shortest way over floor that is wide enough for a man, as points half a metre apart. */
function shortestWay(from: GroundPoint, to: GroundPoint, walkable: (x: number, z: number) => boolean): GroundPoint[] {
  // Floor counts as wide enough when all eight points 0.45 to each side are walkable, so the way
  // keeps off the walls.
  const room = (x: number, z: number) => SIDES.every(([i, j]) => walkable(x + 0.45 * i, z + 0.45 * j));
  const at = (i: number, j: number) => ({ x: from.x + i * STEP, z: from.z + j * STEP });
  const came = new Map<string, string | null>([["0,0", null]]);
  const cost = new Map([["0,0", 0]]);
  // Cells wait in the list whose index is their cost, so walking the lists in order visits the
  // cheapest first. Indexes that no cost hits stay empty.
  const rings: string[][] = [["0,0"]];
  for (let reached = 0; reached < rings.length; reached++)
    for (const key of rings[reached] ?? []) {
      // A cell that later got a cheaper way still stands in its old list; this skips the outdated
      // entry.
      if (cost.get(key) !== reached) continue;
      const [i = 0, j = 0] = key.split(",").map(Number);
      const here = at(i, j);
      // The boss need not lie on the grid, so a cell within a metre ends the search.
      if (groundDist(here, to) < 1) {
        const way: GroundPoint[] = [];
        for (let step: string | null | undefined = key; step; step = came.get(step)) {
          const [a = 0, b = 0] = step.split(",").map(Number);
          way.unshift(at(a, b));
        }
        return way;
      }
      for (const [di, dj] of SIDES) {
        const next = `${i + di},${j + dj}`;
        // Tenths of a cell: a diagonal is 1.4 cells long.
        const far = reached + (di && dj ? 14 : 10);
        const { x, z } = at(i + di, j + dj);
        // From the start, the diagonal cell costs 14; reaching it by two straight steps would cost
        // 20 and is dropped here.
        if (far >= (cost.get(next) ?? Number.POSITIVE_INFINITY) || !room(x, z)) continue;
        cost.set(next, far);
        came.set(next, key);
        rings[far] ??= [];
        rings[far].push(next);
      }
    }
  throw new Error("there is no way to the boss");
}

const DUNGEONS = {
  criptas: [CRYPT_POINTS, cryptWalkable],
  covas: [MASMORRA_POINTS.covas, masmorraWalkable],
  forja: [MASMORRA_POINTS.forja, masmorraWalkable],
  sepulcro: [MASMORRA_POINTS.sepulcro, masmorraWalkable],
} as const;

test.each(Object.entries(DUNGEONS))("animals keep up through %s", (_, [{ entry, boss }, walkable]) => {
  const state = newCharacter("Ana", "#123456", "#cfa386", "domador");
  state.pos = { x: entry.x, z: entry.z };
  state.pets = ["lobo", "urso_pardo", "bufalo", "cavalo"].map((type) => ({
    type,
    name: null,
    hp: 50,
    command: "seguir",
  }));
  const { game, play, stop } = startHeadless({ state });
  const worst = new Map(game.pets.map((pet) => [pet.type, { behind: 0, leap: 0, inRock: 0 }]));
  for (const goal of shortestWay(entry, boss, walkable)) {
    // At most 60 steps of 0.05 are spent on one point, three seconds, so a stuck player cannot
    // hang the test.
    for (let n = 0; n < 60; n++) {
      const dx = goal.x - game.pos.x;
      const dz = goal.z - game.pos.z;
      const far = Math.hypot(dx, dz);
      if (far < 0.4) break;
      Object.assign(game.input, { jx: dx / far, jz: dz / far });
      const before = game.pets.map(({ pos }) => pos.clone());
      play(0.05);
      game.pets.forEach((pet, i) => {
        const record = worst.get(pet.type)!;
        record.behind = Math.max(record.behind, pet.pos.distanceTo(game.pos));
        record.leap = Math.max(record.leap, pet.pos.distanceTo(before[i]!));
        if (wallAt(pet.pos.x, pet.pos.z)) record.inRock++;
      });
    }
  }
  stop();
  expect(groundDist(game.pos, boss)).toBeLessThan(2);
  for (const [type, { behind, leap, inRock }] of worst) {
    // The type stands in both arrays so that a failure names the animal. A leap of 1.5 within 0.05
    // seconds would be 30 metres a second.
    expect([type, behind < 10, leap < 1.5, inRock]).toEqual([type, true, true, 0]);
  }
});
