/*
 * Holds the layout from seaThings against the terrain: enough to look at out at sea, and no solid
 * in wading depth or by the pier. Things and solids come in world metres but coastHeight takes
 * local ones, so COAST.cx is subtracted from x each time.
 */
import { expect, it } from "vitest";
import { COAST, COAST_PLACES, coastHeight } from "../../terrain/regions/coast";
import { seaThings } from "./afloat";

/** The living wade no deeper. */
const WADE = -1.2;

it("has something to look at from nearly every place at sea", () => {
  const { things } = seaThings();
  let [places, bare] = [0, 0];
  for (let x = -130; x < -70; x += 3)
    for (let z = -130; z <= 130; z += 3) {
      if (coastHeight(x, z) > -2.5) continue;
      places++;
      const near = things.some((one) => Math.abs(one.x - COAST.cx - x) < 9 && Math.abs(one.z - z) < 5);
      if (!near) bare++;
    }
  expect(places).toBeGreaterThan(500);
  expect(bare / places).toBeLessThan(0.15);
});

it("puts no rock where one wades, nor before the pier", () => {
  const { post, pierEnd } = COAST_PLACES;
  for (const { x, z, r } of seaThings().solid) {
    for (const [dx, dz] of [
      [r, 0],
      [-r, 0],
      [0, r],
      [0, -r],
    ] as const)
      expect(coastHeight(x + dx - COAST.cx, z + dz)).toBeLessThan(WADE);
    // Free water between the rock's rim and the line z = post.z: 5 m off with r 2 leaves 3, too
    // little beside the pier.
    const beside = Math.abs(z - post.z) - r;
    expect(x - COAST.cx > pierEnd.x - 3 && beside < 4).toBe(false);
  }
});
