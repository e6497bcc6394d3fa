import type { GroundPoint } from "../../base/points";

/** The master's last steps, a metre apart: where he went, his animals can go. The newest lies at `n - 1`. */
export interface Footprints {
  readonly xs: Float64Array;
  readonly zs: Float64Array;
  /** How many were ever made. */
  n: number;
}

const KEPT = 64;
const APART = 1;
/** Nobody walks so far between two looks: he was put elsewhere. */
const LEAP = 3;

export const newFootprints = (): Footprints => ({ xs: new Float64Array(KEPT), zs: new Float64Array(KEPT), n: 0 });

/** Answers whether he came far enough for another one. */
export function leaveFootprint(prints: Footprints, { x, z }: GroundPoint): boolean {
  const last = (prints.n - 1) % KEPT;
  if (prints.n > 0) {
    const way = Math.hypot(x - (prints.xs[last] as number), z - (prints.zs[last] as number));
    if (way < APART) return false;
    if (way > LEAP) prints.n = 0;
  }
  prints.xs[prints.n % KEPT] = x;
  prints.zs[prints.n % KEPT] = z;
  prints.n++;
  return true;
}

const _print = { x: 0, z: 0 };

/** Where to walk next from a point to come after him; null when that is his own place. */
export function nextFootprint({ xs, zs, n }: Footprints, from: GroundPoint): GroundPoint | null {
  let near = Number.POSITIVE_INFINITY;
  let next = n;
  for (let i = Math.max(0, n - KEPT); i < n; i++) {
    const d = Math.hypot((xs[i % KEPT] as number) - from.x, (zs[i % KEPT] as number) - from.z);
    if (d > near) continue;
    near = d;
    // To the one after the nearest: between two of them it would turn for ever.
    next = i + 1;
  }
  if (next >= n) return null;
  _print.x = xs[next % KEPT] as number;
  _print.z = zs[next % KEPT] as number;
  return _print;
}
