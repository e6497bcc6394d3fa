import type { Bone, Matrix4, Skeleton } from "three";
import { BonePlace, tellBones } from "./bone-store";

/** Updates bone matrices only when the pose has changed, and writes them into the texture that all skeletons share. */

/** Writes the product of two matrices that neither tilt nor narrow space toward a point. */
function writeProduct({ elements: a }: Matrix4, { elements: b }: Matrix4, to: Float32Array, at: number): void {
  const a0 = a[0];
  const a1 = a[1];
  const a2 = a[2];
  const a4 = a[4];
  const a5 = a[5];
  const a6 = a[6];
  const a8 = a[8];
  const a9 = a[9];
  const a10 = a[10];
  for (let column = 0; column < 16; column += 4) {
    const x = b[column]!;
    const y = b[column + 1]!;
    const z = b[column + 2]!;
    to[at + column] = a0 * x + a4 * y + a8 * z;
    to[at + column + 1] = a1 * x + a5 * y + a9 * z;
    to[at + column + 2] = a2 * x + a6 * y + a10 * z;
  }
  to[at + 12]! += a[12];
  to[at + 13]! += a[13];
  to[at + 14]! += a[14];
  to[at + 15] = 1;
}

/** A number that changes when a body moves: five bones from hip to toe tell enough. */
function poseOf(bones: readonly Bone[]): number {
  let pose = 0;
  for (let k = 0; k < 5; k++) {
    const e = bones[(k * (bones.length - 1)) >> 2]!.matrixWorld.elements;
    pose = 1.7 * pose + e[0] + 1.1 * e[1] + 1.3 * e[2] + 1.9 * e[5] + 2.3 * e[12] + 2.9 * e[13] + 3.1 * e[14];
  }
  return pose;
}

let shared = false;

/** From now on bodies keep their bones where `readBones` looks for them. Other pages leave that to the library. */
export function shareBones(): void {
  shared = true;
}

/** The pose that was uploaded last. */
interface Told extends Skeleton {
  stood?: number;
}

/** Answers the rows of a skeleton, which gives up a texture of its own for them. */
function placeOf(skeleton: Skeleton, numbers: Float32Array): BonePlace {
  const own: unknown = skeleton.boneTexture;
  if (own instanceof BonePlace) return own;
  skeleton.boneTexture?.dispose();
  const place = new BonePlace(numbers);
  skeleton.boneTexture = place as unknown as Skeleton["boneTexture"];
  return place;
}

function update(this: Told): void {
  const { bones, boneInverses, boneMatrices, boneTexture } = this;
  const pose = poseOf(bones);
  if (!boneMatrices || (this.stood === pose && boneTexture)) return;
  this.stood = pose;
  for (let i = 0; i < bones.length; i++) writeProduct(bones[i]!.matrixWorld, boneInverses[i]!, boneMatrices, 16 * i);
  if (shared) tellBones(placeOf(this, boneMatrices));
  else if (boneTexture) boneTexture.needsUpdate = true;
}

export function quickenBones(skeleton: Skeleton): void {
  skeleton.update = update;
}

const nothing = (): void => {};

/** Lets the bones of a body that no longer moves rest: the GPU has them. */
export function holdBones(skeleton: Skeleton, still: boolean): void {
  if (still && skeleton.update === update) {
    skeleton.update();
    skeleton.update = nothing;
  } else if (!still && skeleton.update === nothing) skeleton.update = update;
}
