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

export function coversAny(spot: Spot, boxes: readonly Spot[]): boolean {
  for (const box of boxes) if (covers(spot, box)) return true;
  return false;
}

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

/** Where a spot stands along one line: as it did, or right before or right behind one of the boxes. */
function besideBox(at: number, box: number, reach: number, way: number): number {
  if (!way) return at;
  return way % 2 ? box - reach : box + reach;
}

/**
 * Moves a spot to the nearest place on the page where it covers none of the boxes, at most so many px away. Without one
 * it stays, and the answer is false.
 */
export function moveClear(spot: Spot, boxes: readonly Spot[], farthest: number): boolean {
  if (!coversAny(spot, boxes)) return true;
  const { x, y, halfWidth, half } = spot;
  const ways = 2 * boxes.length;
  let [toX, toY, nearest] = [x, y, farthest];
  for (let i = 0; i <= ways; i++) {
    const column = boxes[(i - 1) >> 1] ?? spot;
    const atX = besideBox(x, column.x, column.halfWidth + halfWidth + GAP, i);
    if (Math.abs(atX - x) > nearest || atX < halfWidth || atX > viewport.width - halfWidth) continue;
    for (let j = 0; j <= ways; j++) {
      const row = boxes[(j - 1) >> 1] ?? spot;
      const atY = besideBox(y, row.y, row.half + half + GAP, j);
      const far = Math.hypot(atX - x, atY - y);
      if (far > nearest || atY < half || atY > viewport.height - half) continue;
      spot.x = atX;
      spot.y = atY;
      if (coversAny(spot, boxes)) continue;
      [toX, toY, nearest] = [atX, atY, far];
    }
  }
  spot.x = toX;
  spot.y = toY;
  return toX !== x || toY !== y;
}
