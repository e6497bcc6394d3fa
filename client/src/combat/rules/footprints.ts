import type { GroundPoint } from "../../base/points";

/** The master's last steps, a metre apart: where he went, his animals can go. The newest lies at `n - 1`. */
export interface Footprints {
  readonly x: Float64Array;
  readonly z: Float64Array;
  /** How many were ever made. */
  n: number;
}

const KEPT = 64;
const APART = 1;
/** Nobody walks so far between two looks: he was put elsewhere. */
const LEAP = 3;

export const newFootprints = (): Footprints => ({ x: new Float64Array(KEPT), z: new Float64Array(KEPT), n: 0 });

/** Answers whether he came far enough for another one. */
export function leaveFootprint(prints: Footprints, { x, z }: GroundPoint): boolean {
  const last = (prints.n - 1) % KEPT;
  if (prints.n > 0) {
    const way = Math.hypot(x - (prints.x[last] as number), z - (prints.z[last] as number));
    if (way < APART) return false;
    if (way > LEAP) prints.n = 0;
  }
  prints.x[prints.n % KEPT] = x;
  prints.z[prints.n % KEPT] = z;
  prints.n++;
  return true;
}

const _print = { x: 0, z: 0 };

/** Where to walk next from a point to come after him; null when that is his own place. */
export function nextFootprint({ x, z, n }: Footprints, from: GroundPoint): GroundPoint | null {
  let near = Number.POSITIVE_INFINITY;
  let next = n;
  for (let i = Math.max(0, n - KEPT); i < n; i++) {
    const d = Math.hypot((x[i % KEPT] as number) - from.x, (z[i % KEPT] as number) - from.z);
    if (d > near) continue;
    near = d;
    // To the one after the nearest: between two of them it would turn for ever.
    next = i + 1;
  }
  if (next >= n) return null;
  _print.x = x[next % KEPT] as number;
  _print.z = z[next % KEPT] as number;
  return _print;
}
