/*
 * Builds two equal gloves on the hero skeleton, bends the fingers of one by hand and lets
 * `stillFingers` treat the other, then turns the same arm bones on both and compares where the
 * skinned corners land. The bend can reach the second glove only through the shared rig library,
 * so the clip is put there before that call.
 */
import {
  AnimationClip,
  BoxGeometry,
  BufferAttribute,
  Matrix4,
  MeshStandardMaterial,
  Quaternion,
  QuaternionKeyframeTrack,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from "three";
import { afterAll, expect, test } from "vitest";
import { type RigLib, setRigLib } from "../../../client/src/models/rig/library";
import { stillFingers } from "../../../client/src/models/rig/still-fingers";
import type { RigHuman } from "../../../client/src/models/rig/types";
import { humanSkeleton } from "./skeletons";

// The library outlives a test, so the clip is taken out again.
afterAll(() => setRigLib(null));

const bend = new Quaternion().setFromAxisAngle(new Vector3(1, 0, 0), 1.1);
const fist = new AnimationClip("Sword_Idle", 1, [
  ...["middle_01_r", "middle_02_r", "thumb_01_l"].map(
    (bone) => new QuaternionKeyframeTrack(`${bone}.quaternion`, [0], bend.toArray()),
  ),
]);

/** A glove whose corners hang on hand, fingers and forearm, each on two of them. */
function glove() {
  const { root, bones } = humanSkeleton();
  const list = Object.values(bones);
  const shape = new BoxGeometry(1.6, 0.1, 0.1).translate(0, 1.4, 0);
  // Corner i takes pair i % 4, so each pair gets six of the box's 24 corners. The last pair has no
  // finger and must come through unchanged; the thumb's names one bone twice, with weights 1 and
  // 0.
  const pairs = [
    ["hand_r", "middle_02_r", 0.25],
    ["middle_01_r", "middle_02_r", 0.5],
    ["thumb_01_l", "thumb_01_l", 1],
    ["lowerarm_l", "hand_l", 0.5],
  ] as const;
  const { count } = shape.getAttribute("position");
  const joints = new Uint8Array(4 * count);
  const weights = new Float32Array(4 * count);
  for (let i = 0; i < count; i++) {
    const [a, b, share] = pairs[i % pairs.length]!;
    joints.set([list.indexOf(bones[a]!), list.indexOf(bones[b]!)], 4 * i);
    weights.set([share, 1 - share], 4 * i);
  }
  shape.setAttribute("skinIndex", new BufferAttribute(joints, 4));
  shape.setAttribute("skinWeight", new BufferAttribute(weights, 4));
  const mesh = new SkinnedMesh(shape, new MeshStandardMaterial());
  root.add(mesh);
  root.updateMatrixWorld(true);
  // The skeleton takes its inverse matrices from the bones as they stand now, so world matrices
  // are updated first and nothing is bent before this.
  mesh.bind(new Skeleton(list), new Matrix4());
  return { root, bones, mesh };
}

const corners = ({ root, mesh }: ReturnType<typeof glove>): Vector3[] => {
  root.updateMatrixWorld(true);
  const { count } = mesh.geometry.getAttribute("position");
  return Array.from({ length: count }, (_, i) => mesh.getVertexPosition(i, new Vector3()));
};

test("fingers that went into the hand stay bent as they were, wherever arm and hand turn", () => {
  setRigLib({ clips: { Sword_Idle: fist } } as unknown as RigLib);
  const [free, stilled] = [glove(), glove()];
  for (const name of ["middle_01_r", "middle_02_r", "thumb_01_l"]) free.bones[name]!.quaternion.copy(bend);
  stillFingers(stilled as unknown as RigHuman);
  expect(Object.keys(stilled.bones).filter((name) => /middle|thumb/.test(name))).toEqual([]);
  // Each hand loses four fingers and a thumb, of three joints each: 2 × 5 × 3 = 30.
  expect(stilled.mesh.skeleton.bones).toHaveLength(free.mesh.skeleton.bones.length - 30);
  // Turned only after the fingers are gone, so a bend that did not follow the hand would show.
  for (const { bones } of [free, stilled]) {
    bones["upperarm_r"]!.rotateZ(0.8);
    bones["hand_r"]!.rotateY(-0.6);
    bones["lowerarm_l"]!.rotateX(1.2);
  }
  const [theirs, ours] = [corners(free), corners(stilled)];
  for (const [i, place] of theirs.entries()) expect(place.distanceTo(ours[i]!), `corner ${i}`).toBeLessThan(1e-4);
});
