import type { GroundPoint } from "./points";

type Flat = Readonly<GroundPoint>;

/** Length of a way on the ground. `Math.hypot` is many times slower. */
export const flatLength = (dx: number, dz: number): number => Math.sqrt(dx * dx + dz * dz);

/**
 * Metres between two points, height left out. So many kinds of points come here that the engine makes an object of every
 * coordinate: what runs for each creature in each frame reads them itself and takes `flatLength`.
 */
export const groundDist = (a: Flat, b: Flat): number => flatLength(a.x - b.x, a.z - b.z);

export const within = (a: Flat, b: Flat, reach: number): boolean => groundDist(a, b) <= reach;

/** The way from one point to another, one metre long; null when they are (almost) the same, or one is missing. */
export function hitDir(from?: Flat | null, to?: Flat | null): GroundPoint | null {
  if (!from || !to) return null;
  const d = groundDist(from, to);
  return d > 0.01 ? { x: (to.x - from.x) / d, z: (to.z - from.z) / d } : null;
}
