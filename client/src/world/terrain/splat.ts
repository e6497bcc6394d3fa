/** Blend weights of the ground layers, one terrain vertex at a time. */

import type { SplatSample } from "../../base/ground";
import { here, run } from "../../base/ground";
import { fbm } from "../../base/noise";
import { smoothstep } from "../../base/numbers";
import { MAX_SLOPE } from "./bands";
import { terrainAt } from "./space";
import { washStretches } from "./stretches";

/** A sample to reuse for a whole mesh. */
export const makeSplatSample = (): SplatSample => ({ a: [0, 0, 0, 0], s: 0, t: [1, 1, 1] });

/** Bares the rock on steep ground. `slope` in metres a metre. */
export function slopeRock(out: SplatSample, slope: number): void {
  const w = smoothstep(0.7 * MAX_SLOPE, 1.05 * MAX_SLOPE, slope);
  if (w <= 0) return;
  out.a[2] += 1.8 * w;
  out.a[0] *= 1 - w;
  out.a[1] *= 1 - 0.7 * w;
  out.a[3] *= 1 - w;
  out.s *= 1 - 0.85 * w;
}

/** Fills `out` for a world point of height `h`. */
export function terrainSplat(x: number, z: number, h: number, out: SplatSample, slope = 0): void {
  here.x = x;
  here.z = z;
  here.h = h;
  here.slope = slope;
  run(layers, out);
}

const layers = [paintArea, washStretches, bareRock];

function paintArea(out: SplatSample): void {
  const { x, z, h } = here;
  const coarse = fbm(0.05 * x + 3, 0.05 * z - 7, 3);
  const fine = fbm(0.21 * x, 0.21 * z, 2);
  terrainAt(x).splat(x, z, h, out, coarse, fine);
}

function bareRock(out: SplatSample): void {
  slopeRock(out, here.slope);
}

/**
 * Slope at a vertex of a square grid of n × n heights, `step` metres apart. On the border the difference spans one
 * square and still counts as two.
 */
export function gridSlope(getY: (index: number) => number, n: number, index: number, step: number): number {
  const row = Math.floor(index / n);
  const col = index - row * n;
  const east = getY(col < n - 1 ? index + 1 : index);
  const west = getY(col > 0 ? index - 1 : index);
  const south = getY(row < n - 1 ? index + n : index);
  const north = getY(row > 0 ? index - n : index);
  const dx = east - west;
  const dz = south - north;
  return Math.sqrt(dx * dx + dz * dz) / (2 * step);
}
