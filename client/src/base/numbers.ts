/** Small arithmetic that every floor uses. */

export const TAU = Math.PI * 2;

export const lerp = (a: number, b: number, t: number): number => a + (b - a) * t;

export const clamp = (v: number, lo: number, hi: number): number => (v < lo ? lo : v > hi ? hi : v);

export const clamp01 = (v: number): number => (v < 0 ? 0 : v > 1 ? 1 : v);

/**
 * A test for a stretch of numbers: `between(0, 5, "[)")` holds for 0 and not for 5. All such tests are one and the same
 * function to the engine, which is why the areas' bands are made here.
 */
export function between(from: number, to: number, ends: "()" | "(]" | "[)" | "[]"): (x: number) => boolean {
  const first = ends[0] === "[";
  const last = ends[1] === "]";
  return (x) => (first ? x >= from : x > from) && (last ? x <= to : x < to);
}

/** Eased 0 to 1 between two edges. With `e0` above `e1` it falls as `x` rises. */
export function smoothstep(e0: number, e1: number, x: number): number {
  const t = clamp01((x - e0) / (e1 - e0));
  return t * t * (3 - 2 * t);
}

/** The shorter way round from one heading to another, in radians. */
export const turnBetween = (from: number, to: number): number => to - from - TAU * Math.round((to - from) / TAU);

/** Rounds halves up, and forgives the float noise of prices such as 90 × 1.15. */
export const roundHalfUp = (x: number): number => Math.floor(x + 0.5 + 1e-9);

/** Rounds up, unless only float noise stands above the whole number. */
export const roundUp = (x: number): number => Math.ceil(x - 1e-9);

/** Distance on the ground from a point to the segment a–b. */
export function segmentDist(px: number, pz: number, ax: number, az: number, bx: number, bz: number): number {
  const dx = bx - ax;
  const dz = bz - az;
  const t = clamp01(((px - ax) * dx + (pz - az) * dz) / (dx * dx + dz * dz));
  const ox = px - (ax + t * dx);
  const oz = pz - (az + t * dz);
  return Math.sqrt(ox * ox + oz * oz); // hypot is many times slower
}

/** A finite number, or the given default. For numbers that come from a save or a message. */
export const finite = (v: unknown, otherwise: number): number =>
  typeof v === "number" && Number.isFinite(v) ? v : otherwise;

/** The index of a shape, for as many corners: as small as their count allows. */
export const indexFor = (vertices: number, length: number): Uint16Array<ArrayBuffer> | Uint32Array<ArrayBuffer> =>
  vertices > 65535 ? new Uint32Array(length) : new Uint16Array(length);
