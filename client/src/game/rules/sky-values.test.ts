/*
 * Checks the finished sky values for chosen hours, places and states of the player. Each case
 * changes a few inputs of one common noon in town and compares the result with fixed numbers or
 * with a second call. Comparisons are used where only the direction or a least difference matters,
 * so tuning a factor need not break them.
 */
import { expect, test } from "vitest";
import { VARGA_POINTS } from "../../world/terrain/regions/varga";
import { makeSkyValues, type SkyInput, skyValues } from "./sky-values";

/**
 * Each call gets new values to fill, because the moods multiply in place; with a shared object two
 * results could not be compared.
 */
const at = (input: Partial<SkyInput>) =>
  skyValues(
    {
      dayTime: 0.5,
      area: "town",
      x: 0,
      z: 0,
      ghost: false,
      nightSight: false,
      torch: false,
      heroLight: true,
      time: 0,
      ...input,
    },
    makeSkyValues(),
  );

test("the hour, the place and the player's eyes decide light and fog", () => {
  const noon = at({});
  // `dayTime` runs from 0 at midnight to 0.5 at noon.
  expect([noon.day, noon.sun, noon.fogNear, noon.fogFar]).toEqual([1, 2.95, 46, 150]);
  const midnight = at({ dayTime: 0 });
  expect([midnight.day, midnight.fogNear, midnight.fogFar]).toEqual([0, 28, 95]);
  const sight = at({ dayTime: 0, nightSight: true });
  expect(sight.bright).toBe(0.62);
  expect(sight.sun).toBeGreaterThan(midnight.sun + 1);
  expect(sight.fogFar).toBeGreaterThan(midnight.fogFar + 25);
  expect(at({ ghost: true }).fogFar).toBe(60);
  // For a ghost the fog has its own limits, and they are tighter underground.
  expect(at({ ghost: true, area: "dungeon" }).fogFar).toBe(40);
  // The area's factor shortens the noon fog from 150 to 82.5; rounding in the product forbids an
  // exact comparison.
  expect(at({ area: "graveyard" }).fogFar).toBeCloseTo(150 * 0.55);
});

test("without a light of his own the player still sees at night, and better with a torch", () => {
  const plain = at({ dayTime: 0, heroLight: false });
  const torch = at({ dayTime: 0, heroLight: false, torch: true });
  expect(plain.hemi).toBeGreaterThan(at({ dayTime: 0 }).hemi + 4);
  expect(torch.hemi).toBeGreaterThan(plain.hemi + 1);
  expect(torch.fogFar).toBe(plain.fogFar + 25);
});

test("a region's air changes the day's light, and caves know no hour", () => {
  const [open, woods] = [at({ area: "coast" }), at({ area: "brenhas" })];
  // The ratio to the coast at the same hour shows the woods' own factors.
  expect([woods.sun / open.sun, woods.hemi / open.hemi]).toEqual([0.55, 0.72]);
  // `applyMood` leaves the fog alone for ghosts, so the woods do not pull it closer still.
  expect(at({ area: "brenhas", ghost: true }).fogNear).toBe(14);
  const steppe = at({ area: "varga" });
  expect(steppe.sky[0]).toBeGreaterThan(steppe.sky[2]);
  for (const area of ["grutas", "dungeon"]) {
    const [noon, midnight] = [at({ area }), at({ area, dayTime: 0 })];
    // Noon and midnight must agree exactly, since an underground place sets its own light.
    expect([midnight.fogFar, midnight.hero, midnight.sky]).toEqual([noon.fogFar, noon.hero, noon.sky]);
    expect(noon.fogFar).toBeLessThanOrEqual(40);
    const torch = at({ area, torch: true });
    // A torch adds 12 metres of sight here, against 25 under the open sky.
    expect(torch.fogFar).toBe(noon.fogFar + 12);
    expect(torch.hero).toBeGreaterThan(1.4 * noon.hero);
  }
});

test("the eye opens for dark lands by day alone, and only a low sun gilds the picture", () => {
  const lift = (input: Partial<SkyInput>) => at(input).lift;
  expect(lift({ area: "swamp" })).toBeGreaterThan(lift({}) + 0.3);
  expect(lift({ area: "varga" })).toBeLessThan(lift({}));
  // The point replaces the default x and z. Its surroundings outweigh the bright steppe, so one
  // area gives both less and more lift than the town.
  expect(lift({ area: "varga", ...VARGA_POINTS.praca })).toBeGreaterThan(lift({}));
  for (const area of ["swamp", "brenhas", "varga"]) expect(lift({ area, dayTime: 0 })).toBeCloseTo(0);
  // Midnight, noon and low sun: gold depends on the sun's height, not merely on it being day.
  expect([0, 0.5, 0.75].map((dayTime) => at({ dayTime }).gold > 0.5)).toEqual([false, false, true]);
  // The same hour that gilds the town does nothing in a cave.
  expect(at({ area: "grutas", dayTime: 0.75 })).toMatchObject({ lift: 0, gold: 0 });
});
