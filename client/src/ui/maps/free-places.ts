/** Names on a map stand where gates, signs and other names have left room. Canvas px; y grows downwards. */

export interface Taken {
  left: number;
  right: number;
  top: number;
  bottom: number;
}

/** The place that something of a size takes round its middle. */
export const around = (x: number, y: number, width: number, height = width): Taken => ({
  left: x - width / 2,
  right: x + width / 2,
  top: y - height / 2,
  bottom: y + height / 2,
});

const overlap = (a: Taken, b: Taken): number =>
  Math.max(0, Math.min(a.right, b.right) - Math.max(a.left, b.left)) *
  Math.max(0, Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top));

/** How far a name may stand from what it names, and in which steps. */
const FARTHEST = 84;
const STEP = 6;

/**
 * The free place for a name of a size that lies nearest to its point: under it, over it or beside it, within a square sheet
 * of `sheet` px. Where nothing is free, the place that hides least. The answer is added to what is taken.
 */
export function freePlace(
  x: number,
  y: number,
  width: number,
  height: number,
  taken: Taken[],
  sheet: number,
): { x: number; y: number } {
  const margin = 10;
  const inside = (at: number, size: number): number =>
    Math.max(margin + size / 2, Math.min(sheet - margin - size / 2, at));
  let best = around(inside(x, width), inside(y, height), width, height);
  let least = Number.POSITIVE_INFINITY;
  for (let out = 0; out <= FARTHEST && least > 0; out += STEP) {
    const [up, side] = [height / 2 + out, width / 2 + out];
    const places = [
      [x, y + up],
      [x, y - up],
      [x + side, y],
      [x - side, y],
      [x + side, y + up],
      [x - side, y + up],
      [x + side, y - up],
      [x - side, y - up],
    ] as const;
    for (const [px, py] of places) {
      const place = around(inside(px, width), inside(py, height), width, height);
      const hides = taken.reduce((sum, other) => sum + overlap(place, other), 0);
      if (hides >= least) continue;
      least = hides;
      best = place;
    }
  }
  taken.push(best);
  return { x: (best.left + best.right) / 2, y: (best.top + best.bottom) / 2 };
}
