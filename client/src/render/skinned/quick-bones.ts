import type { Bone, Matrix4, Skeleton, Texture, WebGLRenderer } from "three";

/**
 * Each body tells the card in every frame where its bones are. The library takes that for a new picture: it looks its
 * kind up anew and says again how it is to be read, a dozen calls for a few numbers. These bodies send the numbers alone.
 */

let renderer: WebGLRenderer | null = null;

/** Whom bodies send their bones to. Until then, and whenever a body is new to the card, the library does it. */
export function sendBonesTo(card: WebGLRenderer): void {
  renderer = card;
}

/** Writes the product of two matrices that neither tilt nor narrow space toward a point. */
function writeProduct({ elements: a }: Matrix4, { elements: b }: Matrix4, to: Float32Array, at: number): void {
  for (let column = 0; column < 16; column += 4) {
    const x = b[column]!;
    const y = b[column + 1]!;
    const z = b[column + 2]!;
    const w = column === 12 ? 1 : 0;
    to[at + column] = a[0]! * x + a[4]! * y + a[8]! * z + a[12]! * w;
    to[at + column + 1] = a[1]! * x + a[5]! * y + a[9]! * z + a[13]! * w;
    to[at + column + 2] = a[2]! * x + a[6]! * y + a[10]! * z + a[14]! * w;
    to[at + column + 3] = w;
  }
}

interface OnCard {
  __webglTexture?: WebGLTexture;
  __version?: number;
}

/** Answers whether the card has the numbers now. */
function send(texture: Texture, bones: number): boolean {
  if (!renderer) return false;
  const { properties, state } = renderer;
  const { __webglTexture: known, __version: version } = properties.get(texture) as OnCard;
  if (!known || version !== texture.version) return false;
  const gl = renderer.getContext();
  const { data, width } = texture.image as { data: Float32Array; width: number };
  state.bindTexture(gl.TEXTURE_2D, known);
  state.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
  state.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
  state.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
  gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, 0, width, Math.ceil((4 * bones) / width), gl.RGBA, gl.FLOAT, data);
  return true;
}

/** A number that changes when a body moves: five bones from hip to toe tell enough. */
function poseOf(bones: readonly Bone[]): number {
  let pose = 0;
  for (let k = 0; k < 5; k++) {
    const e = bones[(k * (bones.length - 1)) >> 2]!.matrixWorld.elements;
    pose = 1.7 * pose + e[0]! + 1.1 * e[1]! + 1.3 * e[2]! + 1.9 * e[5]! + 2.3 * e[12]! + 2.9 * e[13]! + 3.1 * e[14]!;
  }
  return pose;
}

/** How each body stood when the card was told last. */
interface Told extends Skeleton {
  stood?: number;
}

function update(this: Told): void {
  const { bones, boneInverses, boneMatrices, boneTexture } = this;
  const pose = poseOf(bones);
  if (!boneMatrices || this.stood === pose) return;
  this.stood = pose;
  for (let i = 0; i < bones.length; i++) writeProduct(bones[i]!.matrixWorld, boneInverses[i]!, boneMatrices, 16 * i);
  if (boneTexture && !send(boneTexture, bones.length)) boneTexture.needsUpdate = true;
}

export function quickenBones(skeleton: Skeleton): void {
  skeleton.update = update;
}

const nothing = (): void => {};

/** Lets the bones of a body that no longer moves rest: the card has them. */
export function holdBones(skeleton: Skeleton, still: boolean): void {
  if (still && skeleton.update === update) {
    skeleton.update();
    skeleton.update = nothing;
  } else if (!still && skeleton.update === nothing) skeleton.update = update;
}
