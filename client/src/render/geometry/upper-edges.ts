import type { BufferGeometry } from "three";

/**
 * Where the light line along a piece's upper edges lies. No attribute is left for it, and none needed: shaders only ask
 * for a normal's direction, so its length tells how far the face's upper edge is away. 2 is the edge itself, and each
 * `EDGE_REACH` metres below it take 1 away. Plain normals are 1 long: too far away for any line.
 */
export const EDGE_REACH = 8;

/** The highest face that can be told, m. */
const HIGHEST = 0.9 * EDGE_REACH;
/** A face that looks farther up or down than this has no upper edge. */
const SIDEWAYS = 0.8;

function lengthen(normals: Float32Array, vertex: number, below: number): void {
  const length = 2 - below / EDGE_REACH;
  for (let i = 3 * vertex; i < 3 * vertex + 3; i++) normals[i]! *= length;
}

/** The corners of a box's face stand in two rows of two. Its upper edge is the highest of the four, though it leans. */
function markFace(points: Float32Array, normals: Float32Array, first: number): void {
  const y = (corner: number): number => points[3 * (first + corner) + 1]!;
  let top = 0;
  for (let i = 1; i < 4; i++) if (sum(y, i) > sum(y, top)) top = i;
  const [a, b] = EDGES[top]!;
  const [c, d] = EDGES[top ^ 1]!;
  const far = Math.hypot(
    points[3 * (first + a) + 0]! - points[3 * (first + c) + 0]!,
    y(a) - y(c),
    points[3 * (first + a) + 2]! - points[3 * (first + c) + 2]!,
  );
  if (far > HIGHEST) return;
  lengthen(normals, first + a, 0);
  lengthen(normals, first + b, 0);
  lengthen(normals, first + c, far);
  lengthen(normals, first + d, far);
}

/** Corners of the four edges; each stands beside the one across from it, and corners that face one another agree. */
const EDGES = [
  [0, 1],
  [2, 3],
  [0, 2],
  [1, 3],
] as const;

const sum = (y: (corner: number) => number, edge: number): number => y(EDGES[edge]![0]) + y(EDGES[edge]![1]);

/** The mantle of a standing cylinder, with its rings. */
function markMantle(points: Float32Array, normals: Float32Array, first: number, end: number): void {
  let top = Number.NEGATIVE_INFINITY;
  let bottom = Number.POSITIVE_INFINITY;
  for (let i = first; i < end; i++) {
    const y = points[3 * i + 1]!;
    if (y > top) top = y;
    if (y < bottom) bottom = y;
  }
  if (top - bottom > HIGHEST) return;
  for (let i = first; i < end; i++) lengthen(normals, i, top - points[3 * i + 1]!);
}

/**
 * Marks the upper edges of a piece that stands where it belongs: `source` is the library's box or cylinder that it was
 * copied from. Such shapes list their faces as groups; all others stay as they are.
 */
export function markUpperEdges({ groups, index }: BufferGeometry, points: Float32Array, normals: Float32Array): void {
  if (!index) return;
  for (const { start, count } of groups) {
    let first = Number.POSITIVE_INFINITY;
    let end = 0;
    let sideways = true;
    for (let i = start; i < start + count; i++) {
      const vertex = index.array[i]!;
      if (vertex < first) first = vertex;
      if (vertex >= end) end = vertex + 1;
      if (Math.abs(normals[3 * vertex + 1]!) > SIDEWAYS) {
        sideways = false;
        break;
      }
    }
    if (!sideways) continue;
    if (end - first === 4) markFace(points, normals, first);
    else markMantle(points, normals, first, end);
  }
}
