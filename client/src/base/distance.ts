import type { GroundPoint } from "./points";

type Flat = Readonly<GroundPoint>;

/** Metres between two points, height left out. `Math.hypot` is many times slower. */
export function groundDist(a: Flat, b: Flat): number {
  const dx = a.x - b.x;
  const dz = a.z - b.z;
  return Math.sqrt(dx * dx + dz * dz);
}

export const within = (a: Flat, b: Flat, reach: number): boolean => groundDist(a, b) <= reach;

/** The way from one point to another, one metre long; null when they are (almost) the same, or one is missing. */
export function hitDir(from?: Flat | null, to?: Flat | null): GroundPoint | null {
  if (!from || !to) return null;
  const d = groundDist(from, to);
  return d > 0.01 ? { x: (to.x - from.x) / d, z: (to.z - from.z) / d } : null;
}
