/** How plates and texts over the world keep out of each other's way. Page pixels; y grows downwards. */

/** The page's inner size. Asked for it between two writes, the page would reckon its style anew each time. */
export const viewport = { width: 0, height: 0 };

function measure(): void {
  viewport.width = innerWidth;
  viewport.height = innerHeight;
}

/** Keeps `viewport` true. Call it once. */
export function watchViewport(): void {
  measure();
  addEventListener("resize", measure);
}

/** Something with a middle, half its width and half its height. */
export interface Spot {
  x: number;
  y: number;
  halfWidth: number;
  half: number;
}

export const covers = (a: Spot, b: Spot): boolean =>
  Math.abs(a.x - b.x) < a.halfWidth + b.halfWidth && Math.abs(a.y - b.y) < a.half + b.half;

/** How far a text may rise to stand over another one; beyond that it stands beside it. */
const HIGHEST = 18;
const GAP = 3;
const TRIES = 6;

/** Moves a spot up, or else aside, until it covers none of the others. Among too many it stays where it is. */
export function settle(spot: Spot, others: readonly Spot[]): void {
  const { x, y } = spot;
  let side = 0;
  for (let tries = 0; tries < TRIES; tries++) {
    const other = others.find((each) => each !== spot && covers(spot, each));
    if (!other) return;
    const above = other.y - other.half - spot.half - 1;
    if (!side && y - above <= HIGHEST) {
      spot.y = above;
      continue;
    }
    // Right of it, then left of it, then farther out.
    side = side > 0 ? -side : spot.halfWidth + other.halfWidth + GAP - side;
    spot.x = x + side;
    spot.y = y;
  }
  spot.x = x;
  spot.y = y;
}
