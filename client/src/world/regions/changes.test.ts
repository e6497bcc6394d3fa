/*
 * Walks across seven regions and checks that the ground, the light and the sound each change
 * clearly at least three times. `along` turns a list of corners into evenly spaced points, and
 * three measures turn a point into a row of numbers. `changes` then counts how often such a row
 * moves away from the last one it kept. The measures weight their numbers so that one threshold
 * can serve a whole row, so weights and thresholds must be changed together.
 */
import { expect, it } from "vitest";
import { profileAt } from "../../audio/rules/place-sounds";
import { LOOPS, ONE_SHOTS } from "../../audio/rules/profiles";
import { makeSkyValues, skyValues } from "../../game/rules/sky-values";
import { areaAt, heightAt, surfAt } from "../terrain/space";
import { makeSplatSample, terrainSplat } from "../terrain/splat";

const STEP = 20;

/** Points every 20 m along a way: x and z of its corners in turn, local metres. */
function along(cx: number, way: number[]): [number, number][] {
  const points: [number, number][] = [];
  // Distance from the start of the leg to its next point, carried over each corner so that the
  // spacing doesn't restart. The first swamp leg is 28 long and gives points at 0 and 20; the next
  // leg then begins at 12.
  let left = 0;
  for (let i = 0; i + 3 < way.length; i += 2) {
    const [x0, z0, x, z] = way.slice(i) as [number, number, number, number];
    const length = Math.hypot(x - x0, z - z0);
    for (; left < length; left += STEP)
      points.push([cx + x0 + ((x - x0) * left) / length, z0 + ((z - z0) * left) / length]);
    left -= length;
  }
  return points;
}

/** The ground's layers and colour, a little way round. */
function ground(x: number, z: number): number[] {
  const sum = [0, 0, 0, 0, 0, 0, 0, 0];
  const out = makeSplatSample();
  for (const [dx, dz] of [
    [0, 0],
    [6, 0],
    [-6, 0],
    [0, 6],
    [0, -6],
  ] as const) {
    terrainSplat(x + dx, z + dz, heightAt(x + dx, z + dz), out);
    const layers = [...out.a, out.s];
    // The layers are scaled to sum to one, so only their mixture counts and not their total. The
    // colour is added as it is.
    const all = layers.reduce((a, b) => a + b, 0);
    [...layers.map((w) => w / all), ...out.t].forEach((v, i) => {
      // Averages five samples, which keeps a single odd spot from counting as a change.
      sum[i]! += v / 5;
    });
  }
  return sum;
}

/** Strength and hue of the light at noon. */
function light(x: number, z: number): number[] {
  // Everything but the place is held fixed, so a difference can only come from where one stands.
  const plain = { ghost: false, nightSight: false, torch: false, heroLight: true, time: 0 };
  const { sun, sunColor, hemi, hemiColor, tint } = skyValues(
    { dayTime: 0.5, area: areaAt(x, z), x, z, ...plain },
    makeSkyValues(),
  );
  const rgb = tint.map((t, i) => t * (0.6 * sun * sunColor[i]! + 0.4 * hemi * hemiColor[i]!));
  const all = rgb.reduce((a, b) => a + b, 0);
  // Brightness and hue are kept apart. The three colour shares add up to 10, so with a threshold
  // of 0.12 a shift of little more than one percent counts.
  return [all / 12, ...rgb.map((v) => (v / all) * 10)];
}

/** How loud the loops are, and how often the voices come, by day. */
function sound(x: number, z: number): number[] {
  const area = areaAt(x, z);
  const profile = profileAt(area, x, z);
  const now = { area, night: false, waterNear: 0, fireNear: 0, surf: surfAt(x, z) };
  return [
    ...LOOPS.map(({ level }) => 2 * level(profile, now)),
    ...ONE_SHOTS.map(({ chance }) => 8 * chance(profile, now)),
    profile.windRate ?? 1,
  ];
}

/** How often something becomes clearly different from what it was at the last change. */
function changes(points: [number, number][], measure: (x: number, z: number) => number[], least: number): number {
  let count = 0;
  let last: number[] | null = null;
  for (const [x, z] of points) {
    const now = measure(x, z);
    // Compares with the last row that counted, not with the point before. A slow drift therefore
    // adds up until one value passes the threshold.
    if (last && !now.some((v, i) => Math.abs(v - last![i]!) > least)) continue;
    // The first point only sets the start and is no change.
    if (last) count++;
    last = now;
  }
  return count;
}

// Each row gives a name, the region's x in the world, and the corners as x and z in turn. Only x
// is shifted by `along`; z is used as written.
it.each([
  ["swamp", 2000, [-146, 0, -118, 0, -60, -8, 29, -10, 146, -20]],
  ["the peaks", 3000, [-154, 0, -125, 0, -20, -20, 28, -2, 71, 0, 113, 15, 146, 30]],
  ["canyon", 5500, [-200, 0, -150, 6, -85, 30, -20, 10, 40, -22, 110, 12, 172, -36]],
  ["waste", 6500, [-188, 0, -160, 24, -120, 24, -40, -6, 150, -112]],
  ["coast", -6000, [192, -10, 90, -4, 168, -168]],
  ["dark woods", -4000, [20, 200, 30, 128, 10, 40, -10, -175]],
  ["steppe", -2500, [-210, 6, -110, 0, 10, 0, 172, 12]],
])("%s: ground, light and sound change at least three times on the way across", (_, cx, way) => {
  const points = along(cx, way);
  expect(changes(points, ground, 0.2), "ground").toBeGreaterThanOrEqual(3);
  expect(changes(points, light, 0.12), "light").toBeGreaterThanOrEqual(3);
  expect(changes(points, sound, 0.14), "sound").toBeGreaterThanOrEqual(3);
});
