/*
 * Exercises the collision grid through its public methods: filing circles in cells and removing
 * them, switching them off, pushing a point out, and telling barriers from other obstacles.
 */
import { expect, test } from "vitest";
import { groundDist } from "../../base/distance";
import { CollisionGrid } from "./collision";

const entries = (grid: CollisionGrid): number => [...grid.map.values()].reduce((sum, list) => sum + list.length, 0);

test("a circle on a cell border stands in every cell it touches, and leaves them all", () => {
  const grid = new CollisionGrid();
  grid.add(-40, 3, 2, "tree");
  const before = entries(grid);
  const rock = grid.add(7.5, 0, 1, "rock");
  // The rock spans x 6.5 to 8.5 and z -1 to 1, so it crosses borders at 8 and 0: two cells by two.
  expect(entries(grid) - before).toBe(4);
  expect(grid.any(8.8, 0.2, 0.4)).toBe(true);
  expect(grid.any(9, 0, 0.5)).toBe(false); // touching is not overlapping
  grid.remove(rock);
  // A second removal finds nothing in the lists and must not take out a neighbour.
  grid.remove(rock);
  expect([entries(grid), rock.on, grid.any(7.5, 0, 1)]).toEqual([before, false, false]);
});

test("an opened door lets everybody through and can be shut again", () => {
  const grid = new CollisionGrid();
  const door = grid.add(4, 4, 2, "door");
  door.on = false;
  const pos = { x: 4.5, z: 4 };
  grid.resolve(pos, 0.4);
  expect([grid.any(4, 4, 0.4), pos.x]).toEqual([false, 4.5]);
  door.on = true;
  grid.resolve(pos, 0.4);
  // Pushed straight east from the centre at 4 by both radii: 4 + 2 + 0.4.
  expect(pos).toEqual({ x: 6.4, z: 4 });
});

test("two overlapping circles push one after the other; a point on a centre stays, and stays a number", () => {
  const grid = new CollisionGrid();
  grid.add(0, 0, 1, "wall");
  const second = grid.add(1.5, 0, 1, "wall");
  const pos = { x: 0.7, z: 0.1 };
  grid.resolve(pos, 0.4);
  // Only the circle pushed from last is sure to be cleared; the margin allows for rounding.
  expect(groundDist(pos, second)).toBeGreaterThanOrEqual(1.4 - 1e-9);
  const centre = { x: 1.5, z: 0 };
  second.on = true;
  const alone = new CollisionGrid();
  alone.add(1.5, 0, 1, "wall");
  // At distance 0 there is no direction to push in, and dividing by it would give NaN.
  alone.resolve(centre, 0.4);
  expect(centre).toEqual({ x: 1.5, z: 0 });
});

test("a palisade parts those on its two sides, a trunk nobody, and neither does what one stands in", () => {
  const grid = new CollisionGrid();
  // Posts 0.7 apart with radius 0.55 overlap, so no line slips between them.
  for (let z = -20; z <= 20; z += 0.7) grid.add(0, z, 0.55, "palisade");
  const trunk = grid.add(5, 0, 1, "tree");
  const cases: [from: [number, number], to: [number, number], parted: boolean][] = [
    [[-2, 0], [2, 0], true],
    [[-2, -30], [2, 19], true],
    [[-2, 0], [-2, 9], false],
    [[-30, 0], [-1, 0], false],
    [[0, 22], [4, 22], false],
    [[3, 0], [9, 0], false],
    [[0.2, 0], [3, 0], false],
  ];
  for (const [[ax, az], [bx, bz], parted] of cases)
    expect([ax, az, bx, bz, grid.parted({ x: ax, z: az }, { x: bx, z: bz })]).toEqual([ax, az, bx, bz, parted]);
  expect([grid.barred(0.8, 3, 0.3), grid.barred(5, 0, 0.3), trunk.on]).toEqual([true, false, true]);
});
