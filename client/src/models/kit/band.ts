/*
 * Turns a line of points into a ribbon of triangles, two vertices to a point, with the given
 * directions as normals. It needs at least two points and an outward direction for each.
 */
import { BufferAttribute, BufferGeometry, Vector3 } from "three";

const _along = new Vector3();
const _across = new Vector3();

/** A flat strap over a row of points, `half` as wide on each side, that lies with its face toward the `outward` directions. */
export function bandGeometry(points: readonly Vector3[], outward: readonly Vector3[], half: number): BufferGeometry {
  const count = points.length;
  const position = new Float32Array(count * 6);
  const normal = new Float32Array(count * 6);
  const uv = new Float32Array(count * 4);
  const index: number[] = [];
  for (let i = 0; i < count; i++) {
    const out = outward[i] as Vector3;
    const from = points[Math.max(0, i - 1)] as Vector3;
    const to = points[Math.min(count - 1, i + 1)] as Vector3;
    // The neighbours on both sides give the direction, so bends are mitred; at the ends the point
    // itself stands in. An outward direction parallel to the line would collapse the width to
    // zero.
    _across.crossVectors(out, _along.subVectors(to, from)).normalize();
    for (const side of [0, 1]) {
      const at = i * 2 + side;
      _along
        .copy(points[i] as Vector3)
        .addScaledVector(_across, side ? half : -half)
        .toArray(position, at * 3);
      out.toArray(normal, at * 3);
      uv[at * 2] = side * 0.15;
      uv[at * 2 + 1] = i / (count - 1);
    }
    // This winding makes the front faces look along `out`.
    if (i + 1 < count) index.push(i * 2, i * 2 + 2, i * 2 + 1, i * 2 + 2, i * 2 + 3, i * 2 + 1);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(position, 3));
  geometry.setAttribute("normal", new BufferAttribute(normal, 3));
  geometry.setAttribute("uv", new BufferAttribute(uv, 2));
  geometry.setIndex(index);
  return geometry;
}
