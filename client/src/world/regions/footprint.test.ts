/** Nothing grows through stones and hulls, and plants stand between thin legs. */
import { expect, it } from "vitest";
import { CollisionGrid } from "../rules/collision";
import { footprint, shadedBy, stemsOf } from "./footprint";
import { standInTheWay } from "./near-things";
import { bough, boulder, planks, post, put, together } from "./set-shapes";
import { rootCollar } from "./wood-shapes";

it("is as wide as the foot of what is solid, and nothing under a frame on legs", () => {
  // The boulder must come back as exactly one circle. Its radius may lie between 0.8 and 1.3,
  // since the stone is uneven and footprint widens a solid foot by 1.06.
  const [stone, ...more] = footprint(boulder(5, 1.2, 0.9));
  expect(more).toEqual([]);
  expect(stone![2]).toBeGreaterThan(0.8);
  expect(stone![2]).toBeLessThan(1.3);
  // Four metres long and 0.8 deep about x = 1, it gets ceil(4 / 0.8 - 0.35) = 5 circles, with
  // centres from x = -0.6 to 2.6.
  const beam = footprint(planks([4, 0.6, 0.8, 1, 0.2, 0]));
  expect(beam.length).toBeGreaterThan(3);
  expect(Math.min(...beam.map(([x]) => x))).toBeLessThan(-0.5);
  expect(Math.max(...beam.map(([x]) => x))).toBeGreaterThan(2.5);
  // Two thin posts fill far less than half of the box round both, so the frame does not count as
  // solid.
  expect(footprint(together(put(post(2, 0.1), -1, 0, 0), put(post(2, 0.1), 1, 0, 0.4)))).toEqual([]);
  // It lies on the ground, or hangs in the air.
  expect(footprint(planks([2, 0.05, 2, 0, 1.5, 0]))).toEqual([]);
});

it("tells where each leg stands, and no more of roots than the trunk that they leave", () => {
  const legs = stemsOf(together(put(post(2, 0.1), -1, 0, 0), put(post(2, 0.1), 1, 0, 0.4)));
  // Rounding hides the small unevenness of a post. The second number tells the leg at z = 0.4 from
  // the one at z = 0.
  expect(legs.map(([x, z]) => [Math.round(x), z > 0.2])).toEqual([
    [-1, false],
    [1, true],
  ]);
  const [trunk, ...more] = stemsOf(rootCollar(0.5, 3, 0));
  expect(more).toEqual([]);
  // An outline that fills less than half its box gets the circle of equal area, so roots that
  // reach far out hardly widen it.
  expect(trunk![2]).toBeLessThan(1.1);
});

it("turns and grows with the thing", () => {
  const grid = new CollisionGrid();
  const form = { pieces: [], reach: 2, solid: [[1, 0, 0.3]] as const };
  // A quarter turn to the left: what lay east now lies north.
  standInTheWay(grid, [{ x: 10, z: 10, r: Math.PI / 2, s: 2, form }]);
  // Size 2 puts the circle two metres off, and the turn carries it from +x to -z: (10, 10) becomes
  // (10, 8).
  expect(grid.any(10, 8, 0.1)).toBe(true);
  // In turn: where it would lie unturned, where a turn the wrong way would bring it, and the
  // middle of the thing.
  expect(grid.any(12, 10, 0.1) || grid.any(10, 12, 0.1) || grid.any(10, 10, 0.1)).toBe(false);
});

it("covers ground without stopping anybody, and anew for each who says so", () => {
  const grid = new CollisionGrid();
  grid.cover("stones", [{ x: 0, z: 0, r: 1 }]);
  expect([grid.covered(0.9, 0, 0), grid.covered(1.2, 0, 0), grid.any(0, 0, 1)]).toEqual([true, false, false]);
  // The same name replaces what it covered before, so the circle at 0 must be gone.
  grid.cover("stones", [{ x: 5, z: 0, r: 1 }]);
  expect([grid.covered(0, 0, 0), grid.covered(5, 0, 0)]).toEqual([false, true]);
});

it("shades the ground all along a bent log, and nothing between posts", () => {
  const log = bough(
    [
      [-1.5, 0.3, -0.5],
      [0, 0.3, 0.5],
      [1.5, 0.3, -0.5],
    ],
    0.3,
    0.3,
    8,
  );
  const shaded = (x: number, z: number): boolean => shadedBy(log).some(([cx, cz, r]) => Math.hypot(x - cx, z - cz) < r);
  // The last point lies inside the log's box, but in the crook of its bend.
  expect([shaded(-1.2, -0.3), shaded(0, 0.4), shaded(1.2, -0.3), shaded(0, -0.5)]).toEqual([true, true, true, false]);
  // Two posts stand abreast at x = -1, so that slice looks about 1.1 wide although it is nearly
  // empty. Their outlines hold about 0.09 square metres, less than 0.3 of the 0.7 or so that the
  // slices span, so shadedBy falls back to footprint, which finds nothing solid.
  const posts = together(put(post(2, 0.1), -1, 0, 0), put(post(2, 0.1), -1, 0, 0.9), put(post(2, 0.1), 1, 0, 0));
  expect(shadedBy(posts)).toEqual([]);
});
