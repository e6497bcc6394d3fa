/*
 * Brings pieces into one plain layout and joins them into a single geometry. Each piece is first
 * copied, and its matrix is worked into the copied points and normals, so the source geometry
 * keeps its own arrays. Joining then lays the attributes end to end in list order and shifts the
 * indices to match. Pieces can be joined only if they carry the same attribute names with the same
 * item sizes; otherwise the result is null and the caller has to deal with it.
 */
import { BufferAttribute, BufferGeometry, type InterleavedBufferAttribute, Matrix3, type Matrix4 } from "three";
import { indexFor } from "../../base/numbers";
import { markUpperEdges } from "./upper-edges";

type AnyAttribute = BufferAttribute | InterleavedBufferAttribute;

/** Copies an attribute as plain floats, whatever packing a model file chose. */
export function floatAttribute(source: AnyAttribute): BufferAttribute {
  const { itemSize, count } = source;
  // An interleaved attribute shares its array with others, so it can't be sliced whole and goes
  // through the slow path. Both paths give a fresh array, which the in-place moves below rely on.
  const plain = source instanceof BufferAttribute && source.array instanceof Float32Array;
  const out = plain ? source.array.slice(0, count * itemSize) : new Float32Array(count * itemSize);
  if (!plain) {
    for (let i = 0; i < count; i++) {
      // Reading by component undoes the packing: a normalized byte of 255 arrives as 1. The result
      // is therefore not marked as normalized.
      for (let k = 0; k < itemSize; k++) out[i * itemSize + k] = source.getComponent(i, k);
    }
  }
  return new BufferAttribute(out, itemSize);
}

const _turn = new Matrix3();

/** Moves points, or turns normals: a town is put together of thousands of pieces, so this writes plain numbers. */
function movePoints(points: BufferAttribute, { elements: m }: Matrix4): void {
  const array = points.array as Float32Array;
  // The elements lie column by column, with the shift in 12 to 14. The bottom row is left out, so
  // the matrix must be affine, not a projection.
  const [a, b, c, d, e, f] = [m[0], m[1], m[2], m[4], m[5], m[6]];
  const [g, h, i, x0, y0, z0] = [m[8], m[9], m[10], m[12], m[13], m[14]];
  for (let at = 0; at < array.length; at += 3) {
    const x = array[at]!;
    const y = array[at + 1]!;
    const z = array[at + 2]!;
    array[at] = a * x + d * y + g * z + x0;
    array[at + 1] = b * x + e * y + h * z + y0;
    array[at + 2] = c * x + f * y + i * z + z0;
  }
}

function turnNormals(normals: BufferAttribute, matrix: Matrix4): void {
  const array = normals.array as Float32Array;
  // The normal matrix is the inverse transpose, which keeps normals upright on stretched faces:
  // with x doubled, a normal along (1, 1, 0) turns to (0.5, 1, 0), then about (0.45, 0.89, 0).
  const [a, b, c, d, e, f, g, h, i] = _turn.getNormalMatrix(matrix).elements;
  for (let at = 0; at < array.length; at += 3) {
    const nx = array[at]!;
    const ny = array[at + 1]!;
    const nz = array[at + 2]!;
    const x = a * nx + d * ny + g * nz;
    const y = b * nx + e * ny + h * nz;
    const z = c * nx + f * ny + i * nz;
    // A normal of length zero is divided by 1 and stays zero instead of becoming NaN.
    const length = Math.sqrt(x * x + y * y + z * z) || 1;
    array[at] = x / length;
    array[at + 1] = y / length;
    array[at + 2] = z / length;
  }
}

/**
 * A copy that carries only position, normal and uv, with an index, moved by the matrix.
 * So all static pieces can be merged. A mirroring matrix keeps the faces' outer sides outside.
 */
export function plainPart(geometry: BufferGeometry, matrix?: Matrix4): BufferGeometry {
  const out = new BufferGeometry();
  const position = geometry.getAttribute("position");
  const normal = geometry.getAttribute("normal");
  const uv = geometry.getAttribute("uv");
  const n = position.count;
  const points = floatAttribute(position);
  const normals = normal ? floatAttribute(normal) : null;
  out.setAttribute("position", points);
  if (normals) out.setAttribute("normal", normals);
  // Missing texture coordinates become zeros, so that the piece still matches its neighbours when
  // merged. Missing normals are not filled in: such a piece joins only others without them.
  out.setAttribute("uv", uv ? floatAttribute(uv) : new BufferAttribute(new Float32Array(n * 2), 2));

  const source = geometry.index;
  const index = indexFor(n, source ? source.count : n);
  if (source) index.set(source.array);
  else for (let i = 0; i < n; i++) index[i] = i;
  out.setIndex(new BufferAttribute(index, 1));

  if (matrix) {
    movePoints(points, matrix);
    if (normals) turnNormals(normals, matrix);
    // Mirroring reverses the winding, so each triangle 0, 1, 2 becomes 0, 2, 1.
    if (matrix.determinant() < 0) {
      for (let i = 0; i + 2 < index.length; i += 3) {
        const second = index[i + 1]!;
        index[i + 1] = index[i + 2]!;
        index[i + 2] = second;
      }
    }
  }
  // Must follow the move, as it is handed the moved points and normals.
  if (normals) markUpperEdges(geometry, points.array as Float32Array, normals.array as Float32Array);
  return out;
}

function joinAttribute(parts: AnyAttribute[]): BufferAttribute | null {
  const first = parts[0]!;
  let count = 0;
  let alike = true;
  for (const part of parts) {
    if (part.itemSize !== first.itemSize) return null;
    count += part.count;
    // Raw numbers may be copied only between arrays of one type and one normalized flag. One
    // differing part turns them all into floats, and the flag is then dropped.
    alike &&=
      part instanceof BufferAttribute &&
      part.normalized === first.normalized &&
      part.array.constructor === first.array.constructor;
  }
  const { itemSize } = first;
  if (!alike) {
    // Some are packed otherwise: plain floats can hold them all.
    parts = parts.map(floatAttribute);
  }
  const Kind = parts[0]!.array.constructor as new (length: number) => Float32Array;
  const out = new Kind(count * itemSize);
  let at = 0;
  for (const part of parts) {
    const length = part.count * itemSize;
    const array = part.array as Float32Array;
    out.set(array.length === length ? array : array.subarray(0, length), at);
    at += length;
  }
  return new BufferAttribute(out, itemSize, alike && first.normalized);
}

/**
 * Joins geometries into one new geometry. Null when the list is empty or the geometries carry
 * different attributes. The result has an index as soon as one of them has one.
 */
export function mergeGeos(list: readonly BufferGeometry[]): BufferGeometry | null {
  const first = list[0];
  if (!first) return null;
  const names = Object.keys(first.attributes);
  let vertices = 0;
  let indices = 0;
  let indexed = false;
  for (const geometry of list) {
    // Equal counts plus every name present mean the same set, in whatever order.
    if (Object.keys(geometry.attributes).length !== names.length) return null;
    if (!names.every((name) => geometry.attributes[name])) return null;
    const count = geometry.attributes["position"]?.count ?? 0;
    vertices += count;
    indices += geometry.index?.count ?? count;
    indexed ||= geometry.index !== null;
  }

  const out = new BufferGeometry();
  for (const name of names) {
    const joined = joinAttribute(list.map((geometry) => geometry.getAttribute(name) as AnyAttribute));
    if (!joined) return null;
    out.setAttribute(name, joined);
  }
  if (indexed) {
    const index = indexFor(vertices, indices);
    let at = 0;
    let base = 0;
    for (const geometry of list) {
      const count = geometry.attributes["position"]?.count ?? 0;
      const source = geometry.index?.array;
      const length = geometry.index?.count ?? count;
      // Indices count from each piece's own first vertex. After a piece of 4 vertices, the next
      // one's 0, 1, 2 become 4, 5, 6; a piece without an index simply counts up.
      for (let i = 0; i < length; i++) index[at++] = base + (source ? source[i]! : i);
      base += count;
    }
    out.setIndex(new BufferAttribute(index, 1));
  }
  return out;
}
