/**
 * The bench on which all ground is shaped, measured and painted, so that millions of questions leave nothing to sweep up.
 *
 * To the engine, a computed fraction becomes an object on the heap when it crosses a call, unless the called function is
 * built into its caller; and that befalls only small functions, at places that are often passed. So computed numbers
 * don't cross the calls of big functions: they lie in the records below. Two habits follow:
 * - A small front, made by `heightOf`, `splatOf` or `measureOf`, lays down the point, runs the big functions without any
 *   number, and picks up the answer. Its callers never notice.
 * - What only some points need (a lake's bed, the bank under a pier) is a step kept `apart`, and the question whether a
 *   point needs it stands before the call. Constants may be passed on: they are on the heap already.
 *
 * All fields start as NaN: the engine then knows them as fractions and writes them in place. And each record has a class
 * of its own: plain ones share what the engine knows of a field with every record of the game whose names begin alike,
 * and one that keeps a list under `x` would turn all of them into makers of garbage.
 */
import { lerp } from "./numbers";

/** The ground layers at one terrain vertex. One record serves a whole mesh: every rule writes every field. */
export interface SplatSample {
  /** Weights of grass, dirt, rock and paving; they need not sum to 1. */
  a: [number, number, number, number];
  /** Weight of sand; under a strongly blue tint the material draws it as snow. */
  s: number;
  /** Tint multipliers: red, green, blue. */
  t: [number, number, number];
}

/** The point whose ground is being shaped or painted, and its height so far. Only a front writes `x` and `z`. */
export const here = new (class Here {
  x = NaN;
  z = NaN;
  h = NaN;
  slope = NaN;
  coarse = NaN;
  fine = NaN;
})();

/** What a measuring function (noise, the distance to a road) is asked, and its answer. The next question overwrites it. */
export const asked = new (class Asked {
  x = NaN;
  z = NaN;
  answer = NaN;
})();

/** How the ground at `here` is painted: the weights of its layers, its tint, and the light that scales the tint. */
export const paint = new (class Paint {
  grass = NaN;
  dirt = NaN;
  rock = NaN;
  paving = NaN;
  sand = NaN;
  r = NaN;
  g = NaN;
  b = NaN;
  light = NaN;
})();

export function tint(r: number, g: number, b: number): void {
  paint.r = r;
  paint.g = g;
  paint.b = b;
}

/** Mixes another tint in: all of it where `w` is 1. */
export function tintTowards(r: number, g: number, b: number, w: number): void {
  paint.r = lerp(paint.r, r, w);
  paint.g = lerp(paint.g, g, w);
  paint.b = lerp(paint.b, b, w);
}

function wipePaint(): void {
  paint.grass = 0;
  paint.dirt = 0;
  paint.rock = 0;
  paint.paving = 0;
  paint.sand = 0;
}

/**
 * Calls big functions one after the other. So many different ones are called from this line that the engine builds none
 * of them in here, and the fronts that lead here stay small enough to be built into their callers.
 */
export function run<T>(steps: readonly ((subject: T) => void)[], subject: T): void {
  for (let i = 0; i < steps.length; i++) (steps[i] as (subject: T) => void)(subject);
}

/**
 * Keeps a step apart that only some points need. Called by its name, it would be built into the ground wherever many ask
 * just there, and crowd out the small functions that have to be built in.
 */
export const apart = (...steps: readonly (() => void)[]): (() => void) => {
  return () => run(steps, null);
};

/**
 * The height of a ground: each step shapes `here.h` further. To the engine, all fronts made here are one and the same
 * small function, whichever ground stands behind them. No step may ask a front for another height: it would overwrite
 * `here`.
 */
export const heightOf =
  (...steps: readonly (() => void)[]) =>
  (x: number, z: number): number => {
    here.x = x;
    here.z = z;
    run(steps, null);
    return here.h;
  };

/**
 * The paint of a ground: each step adds to `paint`, whose layers start at 0. Asked with world metres, the height there
 * and two noises in [0, 1].
 */
export const splatOf =
  (...steps: readonly (() => void)[]) =>
  (x: number, z: number, h: number, out: SplatSample, coarse: number, fine: number): void => {
    here.x = x;
    here.z = z;
    here.h = h;
    here.coarse = coarse;
    here.fine = fine;
    wipePaint();
    run(steps, null);
    writeSample(out);
  };

function writeSample(out: SplatSample): void {
  out.a[0] = paint.grass;
  out.a[1] = paint.dirt;
  out.a[2] = paint.rock;
  out.a[3] = paint.paving;
  out.s = paint.sand;
  out.t[0] = paint.r * paint.light;
  out.t[1] = paint.g * paint.light;
  out.t[2] = paint.b * paint.light;
}

/** A measure of a point: the steps answer about the point in `asked`. */
export const measureOf =
  (...steps: readonly (() => void)[]) =>
  (x: number, z: number): number => {
    asked.x = x;
    asked.z = z;
    run(steps, null);
    return asked.answer;
  };
