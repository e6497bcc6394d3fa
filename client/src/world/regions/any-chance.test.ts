/** Whatever tries until something fits gives up in the end: every land is built with a source that never changes. */
import { afterAll, expect, it, vi } from "vitest";
import { randomSpawnPoint, worldSpawnZones } from "../rules/spawn";
import { REGIONS } from "../terrain/frames";
import { forgetTowns, mountArea } from "../testing";

const dice = vi.hoisted(() => ({ value: 0 }));
vi.mock("../../base/random", async (original) => ({
  ...(await original<typeof import("../../base/random")>()),
  makeRng: () => () => dice.value,
}));
afterAll(() => {
  vi.restoreAllMocks();
  forgetTowns();
});

it.each(["coast", "grutas", "brenhas", "varga", "swamp", "ice", "desfiladeiro", "ermo"])(
  "%s is built, and gives homes to its creatures, with any constant chance",
  (area) => {
    const frame = REGIONS[area]!;
    for (const value of [0, 0.5, 0.9999]) {
      dice.value = value;
      vi.spyOn(Math, "random").mockReturnValue(value);
      const { world } = mountArea(area, "baixo");
      expect(world.interactables.length, `${frame.name} at ${value}`).toBeGreaterThan(0);
      const free = (x: number, z: number) => !world.grid.any(x, z, 0.5);
      const zones = worldSpawnZones(free).filter(({ x }) => Math.abs(x - frame.cx) < frame.half);
      expect(zones.length).toBeGreaterThan(0);
      for (const zone of zones) {
        const { x, z } = randomSpawnPoint(zone, free);
        expect(Math.hypot(x - zone.x, z - zone.z)).toBeLessThanOrEqual(zone.r + 1e-6);
      }
    }
  },
);
