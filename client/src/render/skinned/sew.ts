import {
  BufferAttribute,
  BufferGeometry,
  type InterleavedBufferAttribute,
  MathUtils,
  type MeshStandardMaterial,
  Skeleton,
  type SkinnedMesh,
} from "three";
import { groupByRest } from "./merge";
import { outlineOf } from "./silhouette";

/** Merges all that somebody wears into one geometry, whose vertices know the piece that they belong to. */

/** The vertex attributes, and their values where a piece has none. */
const CORNER = {
  position: { size: 3, none: 0 },
  normal: { size: 3, none: 0 },
  uv: { size: 2, none: 0 },
  color: { size: 3, none: 1 },
  skinWeight: { size: 4, none: 0 },
  /** How much of a cape's swing reaches it. */
  balanco: { size: 1, none: 0 },
} as const;
type Name = keyof typeof CORNER;
const NAMES = Object.keys(CORNER) as Name[];

/** A piece as plain numbers. Skin under armour is cut away: vertices that no triangle needs are left out. */
interface Part {
  count: number;
  numbers: Record<Name, Float32Array | null>;
  joints: Uint16Array;
  faces: Uint32Array;
}

/** Reads numbers however a file has packed them. Asking for each by itself takes several times as long. */
function copyCorners(
  given: BufferAttribute | InterleavedBufferAttribute,
  corners: readonly number[],
  size: number,
  into: Float32Array | Uint16Array,
): void {
  const packed = "data" in given ? given.data : null;
  const { array } = packed ?? given;
  const stride = packed?.stride ?? given.itemSize;
  const first = "offset" in given ? given.offset : 0;
  const unit = given.normalized ? MathUtils.denormalize(1, array as Float32Array) : 1;
  for (let i = 0; i < corners.length; i++) {
    const from = first + stride * corners[i]!;
    for (let k = 0; k < size; k++) into[size * i + k] = unit * array[from + k]!;
  }
}

const parts = new WeakMap<BufferGeometry, Part>();

function partOf(geometry: BufferGeometry): Part {
  const known = parts.get(geometry);
  if (known) return known;
  const { attributes } = geometry;
  const index = geometry.index!;
  const places = new Int32Array(attributes["position"]!.count).fill(-1);
  const corners: number[] = [];
  const faces = new Uint32Array(index.count);
  for (let i = 0; i < index.count; i++) {
    const from = index.getX(i);
    if (places[from] === -1) places[from] = corners.push(from) - 1;
    faces[i] = places[from]!;
  }
  const read = <A extends Float32Array | Uint16Array>(name: string, size: number, into: A): A | null => {
    const given = attributes[name];
    if (given) copyCorners(given, corners, size, into);
    return given ? into : null;
  };
  const count = corners.length;
  const numbers = Object.fromEntries(
    NAMES.map((name) => [name, read(name, CORNER[name].size, new Float32Array(CORNER[name].size * count))]),
  ) as Part["numbers"];
  const joints = new Uint16Array(4 * count);
  read("skinIndex", 4, joints);
  const part = { count, numbers, joints, faces };
  parts.set(geometry, part);
  return part;
}

interface Piece extends Part {
  /** Its bones in the common skeleton. */
  bones: readonly number[];
  coloured: boolean;
  number: number;
}

function join(pieces: readonly Piece[], names: readonly Name[]): BufferGeometry {
  const count = pieces.reduce((sum, piece) => sum + piece.count, 0);
  const shape = new BufferGeometry();
  for (const name of names) {
    const { size, none } = CORNER[name];
    const all = new Float32Array(size * count);
    let at = 0;
    for (const { numbers, coloured, count: own } of pieces) {
      const given = name === "color" && !coloured ? null : numbers[name];
      if (given) all.set(given, at);
      else all.fill(none, at, at + size * own);
      at += size * own;
    }
    shape.setAttribute(name, new BufferAttribute(all, size));
  }
  const joints = new Uint16Array(4 * count);
  const numbers = new Float32Array(count);
  const length = pieces.reduce((sum, piece) => sum + piece.faces.length, 0);
  const faces = count > 65_535 ? new Uint32Array(length) : new Uint16Array(length);
  let [corner, face] = [0, 0];
  for (const { joints: own, bones, faces: triangles, number, count: corners } of pieces) {
    for (let i = 0; i < own.length; i++) joints[4 * corner + i] = bones[own[i]!]!;
    for (let i = 0; i < triangles.length; i++) faces[face + i] = corner + triangles[i]!;
    numbers.fill(number, corner, corner + corners);
    corner += corners;
    face += triangles.length;
  }
  shape.setAttribute("skinIndex", new BufferAttribute(joints, 4));
  shape.setAttribute("peca", new BufferAttribute(numbers, 1));
  return shape.setIndex(new BufferAttribute(faces, 1));
}

export interface Sewn {
  shape: BufferGeometry;
  /** The same in few triangles, for shadows. */
  outline: BufferGeometry;
  skeleton: Skeleton;
}

/** One shape and one skeleton for some meshes. `pieceOf` tells the number of a mesh's piece. */
export function sewShapes(meshes: readonly SkinnedMesh[], pieceOf: (mesh: SkinnedMesh) => number): Sewn {
  const groups = groupByRest(meshes);
  const [pieces, outlines]: [Piece[], Piece[]] = [[], []];
  // A bone that rests in two ways stands in the skeleton twice.
  let before = 0;
  for (const { at, bones, meshes: alike } of groups) {
    for (const mesh of alike) {
      const more = {
        bones: mesh.skeleton.bones.map((bone) => before + (at.get(bone) ?? 0)),
        coloured: (mesh.material as MeshStandardMaterial).vertexColors,
        number: pieceOf(mesh),
      };
      pieces.push({ ...partOf(mesh.geometry), ...more });
      outlines.push({ ...partOf(outlineOf(mesh.geometry)), ...more });
    }
    before += bones.length;
  }
  const skeleton = new Skeleton(
    groups.flatMap(({ bones }) => bones),
    groups.flatMap(({ inverses }) => inverses),
  );
  return { shape: join(pieces, NAMES), outline: join(outlines, ["position", "normal", "skinWeight"]), skeleton };
}
