import { type Bone, type BufferGeometry, Color, type Matrix4 } from "three";
import { atlasPart } from "../../render/geometry/atlas-part";
import { mergeGeos } from "../../render/geometry/merge";
import type { AtlasPartOptions } from "../../render/types";

/** Whole texture coordinates would all land in one corner of the atlas, so a piece covers a hair less than it. */
const WHOLE = 0.999;

/** Limbs swing out of the rest pose: a model is only culled when this much more than its body is out of sight. */
const SWING_ROOM = 1.6;

/** How much of a point hangs on another bone, 0 to 1. Coordinates as in the piece's own bone's space. */
export type Share = (x: number, y: number, z: number) => number;

/** A piece in the space of its bone. */
export type PieceOptions = Omit<AtlasPartOptions, "bone"> & {
  /** Up to three more bones that carry the piece with its own: a sleeve over an elbow, a skirt over two thighs. */
  bend?: { readonly [bone: string]: Share };
  /** Changes the piece's colour from place to place: blush, shade, dirt. Coordinates as in the bone's space. */
  paint?: (color: Color, x: number, y: number, z: number, vertex: number) => void;
};

const _color = new Color();

/**
 * Collects coloured pieces, each written in the space of its bone, and merges them into one skinned geometry.
 * Everything is placed in the rest pose of the skeleton, whatever pose and place the bones have now.
 */
export class BoneParts {
  readonly bones: readonly Bone[];
  readonly idx: { readonly [bone: string]: number };
  private readonly rest: Matrix4[] = [];
  private readonly pieces: BufferGeometry[] = [];

  constructor(bones: readonly Bone[], idx: { readonly [bone: string]: number }) {
    this.bones = bones;
    this.idx = idx;
    for (const bone of bones) {
      // Builders note the rest pose, because a body may be baked anew while it moves.
      const own = (bone.userData.rest as Matrix4 | undefined)?.clone() ?? bone.matrix.clone();
      const parent = bones.indexOf(bone.parent as Bone);
      this.rest.push(parent < 0 ? own : own.premultiply(this.rest[parent] as Matrix4));
    }
  }

  add(boneName: string, geometry: BufferGeometry, options: PieceOptions = {}): this {
    const bone = this.idx[boneName];
    if (bone === undefined) throw new Error(`No bone "${boneName}" for a piece of a body`);
    if (!geometry.getAttribute("normal") || !geometry.getAttribute("uv"))
      throw new Error(`A piece on "${boneName}" lacks normals or texture coordinates`);
    const uvs = WHOLE * (options.uvs ?? 1);
    const part = indexedPart(geometry, { ...options, uvs, bone });
    if (options.paint) paintPiece(part, options.paint);
    if (options.bend) this.bendPiece(part, options.bend);
    this.pieces.push(part.applyMatrix4(this.rest[bone] as Matrix4));
    return this;
  }

  private bendPiece(part: BufferGeometry, bend: NonNullable<PieceOptions["bend"]>): void {
    const position = part.getAttribute("position");
    const index = part.getAttribute("skinIndex");
    const weight = part.getAttribute("skinWeight");
    Object.entries(bend).forEach(([name, share], k) => {
      const bone = this.idx[name];
      if (bone === undefined) throw new Error(`No bone "${name}" to bend a piece of a body`);
      for (let i = 0; i < position.count; i++) {
        const part = Math.min(weight.getX(i), share(position.getX(i), position.getY(i), position.getZ(i)));
        index.setComponent(i, k + 1, bone);
        weight.setComponent(i, k + 1, part);
        weight.setX(i, weight.getX(i) - part);
      }
    });
  }

  geometry(): BufferGeometry {
    const merged = mergeGeos(this.pieces);
    if (!merged) throw new Error("The pieces of a body carry different attributes");
    merged.computeBoundingSphere();
    if (merged.boundingSphere) merged.boundingSphere.radius *= SWING_ROOM;
    return merged;
  }
}

function paintPiece(part: BufferGeometry, paint: NonNullable<PieceOptions["paint"]>): void {
  const position = part.getAttribute("position");
  const color = part.getAttribute("color");
  for (let i = 0; i < position.count; i++) {
    paint(_color.fromBufferAttribute(color, i), position.getX(i), position.getY(i), position.getZ(i), i);
    color.setXYZ(i, _color.r, _color.g, _color.b);
  }
}

/**
 * An atlas part that keeps the index of its source, and so a fifth of the vertices: the part is made from the bare
 * vertices, each once, and the triangles are put back afterwards.
 */
function indexedPart(source: BufferGeometry, options: AtlasPartOptions): BufferGeometry {
  const { scale = 1 } = options;
  const mirrored = typeof scale === "number" ? scale < 0 : scale[0] * scale[1] * scale[2] < 0;
  const { index } = source;
  if (!index || mirrored) {
    const part = atlasPart(source, options);
    return part.setIndex([...Array(part.getAttribute("position").count).keys()]);
  }
  source.setIndex(null);
  const part = atlasPart(source, options);
  source.setIndex(index);
  return part.setIndex(index);
}
