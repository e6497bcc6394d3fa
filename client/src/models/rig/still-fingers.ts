import { type Bone, BufferAttribute, BufferGeometry, Matrix4, Skeleton, type SkinnedMesh, Vector3 } from "three";
import { tracksOf } from "./clip-tracks";
import { skinnedIn } from "./human";
import { rigLib } from "./library";
import type { RigHuman } from "./types";

/**
 * More than half of a body's bones are in its fingers, and on a phone a hand is five points wide. There the fingers of
 * the many are bent once, in the shape itself: the right hand closed, as round a handle, the left at ease. From then on
 * they go with the hand.
 */

const POSE = "Sword_Idle";
const FINGER = /^(?:index|middle|ring|pinky|thumb)_0\d_([lr])$/;

interface Stilled {
  shape: BufferGeometry;
  /** The bones that it still hangs on, by their number in the body's skeleton. */
  kept: readonly number[];
}

/** Bodies that share a shape share the stilled one. */
const known = new WeakMap<BufferGeometry, Stilled>();

/** The way from a bone to the hand that bears it. */
function toHand(finger: Bone, hand: Bone): Matrix4 {
  const way = new Matrix4();
  const _step = new Matrix4();
  for (let bone = finger; bone !== hand; bone = bone.parent as Bone)
    way.premultiply(_step.compose(bone.position, bone.quaternion, bone.scale));
  return way;
}

const _place = new Vector3();
const _sum = new Vector3();

/** Bends what hangs on fingers, and hangs it on the hands. `bends` is null for all other bones. */
function bent(source: BufferGeometry, bends: readonly (Matrix4 | null)[], numbers: readonly number[]): BufferGeometry {
  const { position, normal, skinIndex, skinWeight } = source.attributes as Record<string, BufferAttribute | undefined>;
  const shape = new BufferGeometry();
  for (const [name, attribute] of Object.entries(source.attributes)) shape.setAttribute(name, attribute);
  shape.setIndex(source.index);
  shape.userData["shared"] = true;
  const { count } = position!;
  const joints = new BufferAttribute(new Uint16Array(4 * count), 4);
  for (let i = 0; i < count; i++)
    for (let k = 0; k < 4; k++) joints.setComponent(i, k, numbers[skinIndex!.getComponent(i, k)]!);
  shape.setAttribute("skinIndex", joints);
  const change = (given: BufferAttribute | undefined, name: string, turn: (place: Vector3, by: Matrix4) => void) => {
    if (!given) return;
    const Numbers = given.array.constructor as new (length: number) => Float32Array;
    const changed = new BufferAttribute(new Numbers(3 * count), 3, given.normalized);
    for (let i = 0; i < count; i++) {
      _sum.set(0, 0, 0);
      let whole = 0;
      for (let k = 0; k < 4; k++) {
        const weight = skinWeight!.getComponent(i, k);
        if (!weight) continue;
        _place.fromBufferAttribute(given, i);
        const by = bends[skinIndex!.getComponent(i, k)];
        if (by) turn(_place, by);
        _sum.addScaledVector(_place, weight);
        whole += weight;
      }
      if (whole) _sum.divideScalar(whole);
      else _sum.fromBufferAttribute(given, i);
      changed.setXYZ(i, _sum.x, _sum.y, _sum.z);
    }
    shape.setAttribute(name, changed);
  };
  change(position, "position", (place, by) => place.applyMatrix4(by));
  change(normal, "normal", (place, by) => place.transformDirection(by));
  return shape;
}

function still({ geometry, skeleton }: SkinnedMesh): Stilled | null {
  const { bones, boneInverses } = skeleton;
  const kept: number[] = [];
  const numbers = bones.map(({ name }, i) => (FINGER.test(name) ? -1 : kept.push(i) - 1));
  if (kept.length === bones.length) return null;
  const bends = bones.map((bone, i) => {
    const side = FINGER.exec(bone.name)?.[1];
    if (!side) return null;
    const at = bones.findIndex(({ name }) => name === `hand_${side}`);
    numbers[i] = numbers[at]!;
    return toHand(bone, bones[at]!).multiply(boneInverses[i]!).premultiply(boneInverses[at]!.clone().invert());
  });
  return { shape: bent(geometry, bends, numbers), kept };
}

/** Takes the fingers off a dressed body's skeleton. Before its pieces become one, and before it moves. */
export function stillFingers(body: RigHuman): void {
  const { bones, root } = body;
  const pose = rigLib()?.clips[POSE];
  if (!pose || !bones["hand_l"] || !bones["hand_r"]) return;
  for (const { bone, turns, keys } of tracksOf(pose))
    if (turns && FINGER.test(bone)) bones[bone]?.quaternion.fromArray(keys);
  for (const mesh of skinnedIn(root)) {
    const { geometry, skeleton, bindMatrix } = mesh;
    const stilled = known.get(geometry) ?? still(mesh);
    if (!stilled) continue;
    known.set(geometry, stilled);
    mesh.geometry = stilled.shape;
    const { kept } = stilled;
    const rests = kept.map((i) => skeleton.boneInverses[i]!);
    mesh.bind(
      new Skeleton(
        kept.map((i) => skeleton.bones[i]!),
        rests,
      ),
      bindMatrix,
    );
  }
  for (const name of Object.keys(bones)) {
    if (!FINGER.test(name)) continue;
    bones[name]?.removeFromParent();
    delete bones[name];
  }
}
