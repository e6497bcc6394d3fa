import type { GroundPoint } from "./points";

type Flat = Readonly<GroundPoint>;

/** Metres between two points, height left out. `Math.hypot` is many times slower. */
export function groundDist(a: Flat, b: Flat): number {
  const dx = a.x - b.x;
  const dz = a.z - b.z;
  return Math.sqrt(dx * dx + dz * dz);
}

export const within = (a: Flat, b: Flat, reach: number): boolean => groundDist(a, b) <= reach;
