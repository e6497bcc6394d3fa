import { BufferAttribute, BufferGeometry } from "three";

const floats = (list: Float32Array | readonly number[]): Float32Array =>
  list instanceof Float32Array ? list : new Float32Array(list);

/** A surface of triangles, smooth wherever they share a vertex. */
export function surface(
  position: Float32Array | readonly number[],
  uv: Float32Array | readonly number[],
  index: number[],
): BufferGeometry {
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(floats(position), 3));
  geometry.setAttribute("uv", new BufferAttribute(floats(uv), 2));
  geometry.setIndex(index);
  geometry.computeVertexNormals();
  return geometry;
}
