/** Signs that somebody has cut into a flat stone. */
import type { BufferGeometry } from "three";
import { FlatFaces, type Spot } from "./flat-faces";

/** A cut from one point of the stone's face to another, and half as wide as it is in its middle. */
export type Stroke = readonly [x0: number, y0: number, x1: number, y1: number, wide: number];

/** Metres before the stone: what fills a cut lies over its dark edge. */
const [EDGE, FILL] = [0.008, 0.018];

/** A chisel goes in and comes out again: each cut runs out to a point at both ends. The sign looks to +z. */
function cuts(strokes: readonly Stroke[], before: number, wider: number): BufferGeometry {
  const faces = new FlatFaces();
  for (const [x0, y0, x1, y1, wide] of strokes) {
    const [dx, dy] = [x1 - x0, y1 - y0];
    const long = Math.hypot(dx, dy);
    const at = (along: number, aside: number): Spot => {
      const [u, v] = [along + (wider / long) * (2 * along - 1), aside * (wide + wider)];
      return [x0 + u * dx - (v * dy) / long, y0 + u * dy + (v * dx) / long, before];
    };
    faces.face([at(0, 0), at(0.16, -0.8), at(0.6, -1), at(1, 0), at(0.7, 0.9), at(0.22, 1)], [1, 1, 1]);
  }
  return faces.done();
}

/** The shaded edge of a sign's cuts, and what shines or has dried in them. */
export const carved = (strokes: readonly Stroke[]): { edge: BufferGeometry; fill: BufferGeometry } => ({
  edge: cuts(strokes, EDGE, 0.03),
  fill: cuts(strokes, FILL, 0),
});
