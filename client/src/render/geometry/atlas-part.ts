import { BufferAttribute, BufferGeometry, Color, Euler, Matrix4, Quaternion, Vector3 } from "three";
import type { AtlasPartOptions } from "../types";
import { floatAttribute } from "./merge";

/** Where plain, cloth, leather, metal, fur and mail lie, and how high they are. Margins keep neighbours from bleeding in. */
const PLACES = [
  [0, 0, 0.23],
  [0.5, 0, 0.48],
  [0, 0.5, 0.48],
  [0.5, 0.5, 0.23],
  [0, 0.25, 0.23],
  [0.5, 0.75, 0.23],
] as const;
const METALNESS = [0, 0, 0, 0.85, 0, 0.75] as const;
const ROUGHNESS = [0.6, 0.85, 0.7, 0.38, 0.86, 0.5] as const;

const _color = new Color();
const _position = new Vector3();
const _turn = new Quaternion();
const _euler = new Euler();
const _scale = new Vector3();
const _matrix = new Matrix4();

const fraction = (x: number): number => x - Math.floor(x);

function filled(count: number, values: readonly number[]): Float32Array {
  const out = new Float32Array(count * values.length);
  for (let i = 0; i < out.length; i++) out[i] = values[i % values.length]!;
  return out;
}

/**
 * Makes any shape a part of a character, a weapon or a tool: a copy without index, mapped into one
 * quadrant of the atlas, with its colour and gloss in every vertex. The parts of one model are then
 * merged and drawn with `charMaterial`, all in one draw.
 *
 * A face whose texture coordinates run exactly from 0 to 1 shows one texel only, that is, plain
 * colour: choose `uvs` a little below 1 to see the cloth or the leather.
 */
export function atlasPart(geometry: BufferGeometry, options: AtlasPartOptions = {}): BufferGeometry {
  const { pos = [0, 0, 0], rot = [0, 0, 0], scale = 1, q = 1, uvs = 1, color = 0xffffff, emis = 0, bone } = options;
  const source = geometry.index ? geometry.toNonIndexed() : geometry;
  const out = new BufferGeometry();
  const position = floatAttribute(source.getAttribute("position"));
  const n = position.count;
  out.setAttribute("position", position);
  const normal = source.getAttribute("normal");
  if (normal) out.setAttribute("normal", floatAttribute(normal));
  else out.computeVertexNormals();

  _turn.setFromEuler(_euler.set(rot[0], rot[1], rot[2]));
  if (typeof scale === "number") _scale.setScalar(scale);
  else _scale.set(scale[0], scale[1], scale[2]);
  out.applyMatrix4(_matrix.compose(_position.set(pos[0], pos[1], pos[2]), _turn, _scale));
  const mirrored = _matrix.determinant() < 0;

  const uv = new Float32Array(n * 2);
  const given = source.getAttribute("uv");
  const [qu, qv, high] = PLACES[q];
  if (given) {
    for (let i = 0; i < n; i++) uv.set([given.getX(i) * uvs, given.getY(i) * uvs], i * 2);
    for (let face = 0; face + 6 <= uv.length; face += 6) {
      keepWhole(uv, face);
      keepWhole(uv, face + 1);
    }
  }
  for (let i = 0; i < n; i++) {
    uv[i * 2] = qu + 0.01 + fraction(uv[i * 2]!) * 0.48;
    uv[i * 2 + 1] = qv + 0.01 + fraction(uv[i * 2 + 1]!) * high;
  }
  out.setAttribute("uv", new BufferAttribute(uv, 2));
  if (mirrored) turnFaces(out);

  _color.set(color);
  out.setAttribute("color", new BufferAttribute(filled(n, [_color.r, _color.g, _color.b]), 3));
  const gloss = [options.metal ?? METALNESS[q], options.rough ?? ROUGHNESS[q], emis];
  out.setAttribute("pbr", new BufferAttribute(filled(n, gloss), 3));
  if (bone !== undefined) {
    const bones = new Uint16Array(n * 4);
    for (let i = 0; i < n; i++) bones[i * 4] = bone;
    out.setAttribute("skinIndex", new BufferAttribute(bones, 4));
    out.setAttribute("skinWeight", new BufferAttribute(filled(n, [1, 0, 0, 0]), 4));
  }
  return out;
}

/**
 * A small face across the edge of its quadrant would show the whole quadrant squeezed into itself: it slides back to
 * the quadrant's beginning. `at` is the face's first coordinate along one axis.
 */
function keepWhole(uv: Float32Array, at: number): void {
  const [a, b, c] = [uv[at]!, uv[at + 2]!, uv[at + 4]!];
  const low = Math.min(a, b, c);
  const high = Math.max(a, b, c);
  if (high - low >= 0.999 || Math.floor(low) === Math.ceil(high) - 1 || low === high) return;
  for (let i = at; i < at + 6; i += 2) uv[i] = uv[i]! - low;
}

/** Swaps two vertices of every face, so that a mirrored part keeps its outer side outside. */
function turnFaces(geometry: BufferGeometry): void {
  for (const attribute of Object.values(geometry.attributes)) {
    const { array, itemSize } = attribute;
    for (let i = 0; i + 3 * itemSize <= array.length; i += 3 * itemSize) {
      for (let k = i + itemSize; k < i + 2 * itemSize; k++) {
        const second = array[k]!;
        array[k] = array[k + itemSize]!;
        array[k + itemSize] = second;
      }
    }
  }
}
