/*
 * Samples 3000 seeded points and, through one result object that every query overwrites, checks
 * how much ground is overgrown and how far the nearest growth is.
 */
import { expect, it } from "vitest";
import { makeRng } from "../../base/random";
import { type Community, communityAt } from "./communities";

const found: Community = { heart: 0, kind: 0 };
const grownOver = (x: number, z: number): boolean => {
  communityAt(x, z, found);
  return found.heart > 0;
};

it("leaves most of the floor quiet, and yet nobody stands farther than six metres from what grows", () => {
  const rng = makeRng(91);
  let rich = 0;
  for (let n = 0; n < 3000; n++) {
    const [x, z] = [13_000 * (rng() - 0.5), 400 * (rng() - 0.5)];
    if (grownOver(x, z)) rich++;
    let near = false;
    // Half-metre steps over a square, ending at the first hit; the distance test cuts off corners
    // such as (6, 6), about 8.5 metres away.
    for (let i = -6; i <= 6 && !near; i += 0.5)
      for (let j = -6; j <= 6 && !near; j += 0.5) near = Math.hypot(i, j) <= 6 && grownOver(x + i, z + j);
    expect(near, `at ${x}, ${z}`).toBe(true);
  }
  expect(rich / 3000).toBeGreaterThan(0.15);
  expect(rich / 3000).toBeLessThan(1 / 3);
});
