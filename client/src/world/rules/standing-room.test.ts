/*
 * Runs standingRoom over the world's own terrain and one obstacle, in a grid that both tests
 * share, and puts its answer to canStand again.
 */
import { expect, test } from "vitest";
import { groundDist } from "../../base/distance";
import { DESFILADEIRO } from "../terrain/regions/desfiladeiro";
import { GRUTAS } from "../terrain/regions/grutas";
import { CollisionGrid } from "./collision";
import { canStand, FOOTING_REACH, standingRoom } from "./standing-room";

const grid = new CollisionGrid();
grid.add(0, 20, 2, "house");

// The last two columns are the least and most metres the point may be moved; 0 and 0 demand the
// wish itself.
test.each([
  ["free ground", { x: 10, z: 20 }, 0, 0],
  ["a house", { x: 0.3, z: 20 }, 1.9, 2.6],
  ["the lake", { x: -150, z: 30 }, 5, 60],
  ["the cave's rock", { x: GRUTAS.cx, z: 60 }, 1, 30],
  ["a corner of the canyon's plateau", { x: DESFILADEIRO.cx + 216, z: -216 }, 90, FOOTING_REACH],
])("whoever is set down in %s stands beside it", (_name, wish, least, most) => {
  const point = standingRoom(grid, wish, { reach: FOOTING_REACH });
  expect(point).not.toBeNull();
  const away = groundDist(point!, wish);
  expect(away).toBeGreaterThanOrEqual(least);
  expect(away).toBeLessThanOrEqual(most);
  expect(canStand(grid, point!)).toBe(true);
});

test("bodies keep apart, and where nothing is free the answer says so", () => {
  const first = standingRoom(grid, { x: 10, z: 20 }, { girth: 0.7 })!;
  // Two girths of 0.7 need 1.4 m between centres; rings lie 0.5 m apart, so the one at 1.5 m is
  // the first that can serve.
  const second = standingRoom(grid, first, { girth: 0.7, others: [{ ...first, r: 0.7 }] })!;
  expect(groundDist(second, first)).toBeGreaterThanOrEqual(1.4);
  // The rings at 0.5 and 1 m both lie within the house's radius of 2.
  expect(standingRoom(grid, { x: 0, z: 20 }, { reach: 1 })).toBeNull();
});
