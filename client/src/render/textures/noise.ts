import { TAU } from "../../base/numbers";

/**
 * Noise that repeats at the edges of a texture. The single-point functions say what each noise is;
 * `textures/fields.ts` evaluates the same noise for a whole picture at once, much faster.
 */

export const fade = (t: number): number => t * t * (3 - 2 * t);
/** 1 where x is 0.5, falling to 0 on both sides: turns noise into thin lines. */
export const ridge = (x: number): number => 1 - Math.abs(2 * x - 1);
const wrap = (i: number, period: number): number => ((i % period) + period) % period;

/** Hash of a lattice corner, in [0, 1]. Whole numbers only; products wrap at 32 bits. */
export function latticeHash(x: number, y: number, seed: number): number {
  let h = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(seed, 2147483647);
  h = Math.imul(h ^ (h >>> 13), 1274126177);
  return ((h ^ (h >>> 16)) >>> 0) / 4294967295;
}

function tiledValue(x: number, y: number, px: number, py: number, seed: number): number {
  const ix = Math.floor(x);
  const iy = Math.floor(y);
  const sx = fade(x - ix);
  const sy = fade(y - iy);
  const x0 = wrap(ix, px);
  const x1 = wrap(ix + 1, px);
  const y0 = wrap(iy, py);
  const y1 = wrap(iy + 1, py);
  const c00 = latticeHash(x0, y0, seed);
  const c10 = latticeHash(x1, y0, seed);
  const c01 = latticeHash(x0, y1, seed);
  const c11 = latticeHash(x1, y1, seed);
  return c00 + (c10 - c00) * sx + (c01 - c00) * sy + (c00 - c10 - c01 + c11) * sx * sy;
}

export const tiledValueNoise = (x: number, y: number, period: number, seed: number): number =>
  tiledValue(x, y, period, period, seed);

/** Octaves of value noise over the texture's coordinates; `f` cells across the first one. */
export function tiledFbm(u: number, v: number, f: number, octaves: number, seed = 1): number {
  let sum = 0;
  let weight = 0;
  for (let k = 0; k < octaves; k++) {
    const fk = f * 2 ** k;
    sum += tiledValueNoise(u * fk, v * fk, fk, seed + 17 * k) * 0.5 ** k;
    weight += 0.5 ** k;
  }
  return sum / weight;
}

/**
 * The same, bent: its patches lie in bays and tongues instead of along the axes. What is cut out of plain noise by a
 * threshold ends in straight sides.
 */
export function bentFbm(u: number, v: number, f: number, octaves: number, seed = 1): number {
  const k = Math.round(0.4 * f);
  const bend = 0.18 / f;
  const across = Math.sin(TAU * (k * v + 0.31)) + 0.6 * Math.sin(TAU * (2 * k * v - k * u));
  const down = Math.sin(TAU * (k * u + 0.77)) + 0.6 * Math.sin(TAU * (2 * k * u + k * v));
  return tiledFbm(u + bend * across, v + bend * down, f, octaves, seed);
}

/** The same with cells longer than wide: grain, fibres, brushed metal. */
export function anisoFbm(u: number, v: number, fx: number, fy: number, octaves: number, seed = 1): number {
  let sum = 0;
  let weight = 0;
  for (let k = 0; k < octaves; k++) {
    const px = fx * 2 ** k;
    const py = fy * 2 ** k;
    sum += tiledValue(u * px, v * py, px, py, seed + 31 * k) * 0.5 ** k;
    weight += 0.5 ** k;
  }
  return sum / weight;
}
