import { BufferAttribute, BufferGeometry } from "three";

const floats = (list: Float32Array | readonly number[]): Float32Array =>
  list instanceof Float32Array ? list : new Float32Array(list);

/** Triangles whose corners each have their own direction, place on the picture, and colour with its strength. */
export function painted(
  position: readonly number[],
  normal: readonly number[],
  uv: readonly number[],
  color: readonly number[],
  index: number[],
): BufferGeometry {
  return new BufferGeometry()
    .setAttribute("position", new BufferAttribute(floats(position), 3))
    .setAttribute("normal", new BufferAttribute(floats(normal), 3))
    .setAttribute("uv", new BufferAttribute(floats(uv), 2))
    .setAttribute("color", new BufferAttribute(floats(color), 4))
    .setIndex(index);
}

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
