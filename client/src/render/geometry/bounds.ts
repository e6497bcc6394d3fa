/** What bounds a shape, read from its plain numbers: large merged shapes have tens of thousands of vertices. */
import { Box3, type BufferGeometry, Sphere } from "three";

/** Gives a shape its box and its sphere. */
export function boundShape(geometry: BufferGeometry): void {
  const position = geometry.getAttribute("position");
  // Interleaved, missing, non-float or empty positions go to the library. Without a single vertex
  // the loops below would leave an inverted, infinite box and a centre that is not a number.
  if (!position || "data" in position || !(position.array instanceof Float32Array) || position.count === 0) {
    geometry.computeBoundingBox();
    geometry.computeBoundingSphere();
    return;
  }
  const { array } = position;
  const end = 3 * position.count;
  let [x0, y0, z0, x1, y1, z1] = [Infinity, Infinity, Infinity, -Infinity, -Infinity, -Infinity];
  for (let i = 0; i < end; i += 3) {
    const x = array[i]!;
    const y = array[i + 1]!;
    const z = array[i + 2]!;
    if (x < x0) x0 = x;
    if (x > x1) x1 = x;
    if (y < y0) y0 = y;
    if (y > y1) y1 = y;
    if (z < z0) z0 = z;
    if (z > z1) z1 = z;
  }
  // The sphere sits at the box's middle, so its radius needs a second pass once the extremes are
  // known. That needn't be the smallest sphere, but no vertex lies outside it beyond rounding.
  const [cx, cy, cz] = [(x0 + x1) / 2, (y0 + y1) / 2, (z0 + z1) / 2];
  // Holds a squared distance, so that one root at the end is enough.
  let far = 0;
  for (let i = 0; i < end; i += 3) {
    const x = array[i]! - cx;
    const y = array[i + 1]! - cy;
    const z = array[i + 2]! - cz;
    const d = x * x + y * y + z * z;
    if (d > far) far = d;
  }
  geometry.boundingBox = new Box3();
  geometry.boundingBox.min.set(x0, y0, z0);
  geometry.boundingBox.max.set(x1, y1, z1);
  geometry.boundingSphere = new Sphere();
  geometry.boundingSphere.center.set(cx, cy, cz);
  geometry.boundingSphere.radius = Math.sqrt(far);
}
