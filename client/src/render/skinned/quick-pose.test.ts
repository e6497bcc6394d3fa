/*
 * Runs two equal bodies through the same changes, one with `quickenPose` and one without, and
 * expects every bone and the socket at the same place in the world. Both ways of asking for an
 * update are tried.
 */
import { Bone, BufferGeometry, Group, Object3D, Quaternion, Skeleton, SkinnedMesh, Vector3 } from "three";
import { expect, test } from "vitest";
import { quickenPose } from "./quick-pose";

/** A leaning body with an arm, and a sword in its hand. */
function body() {
  const root = new Group();
  root.position.set(7500, 2, -40);
  root.scale.setScalar(1.3);
  root.rotation.set(0.1, 2, 0.3);
  const bones = Array.from({ length: 4 }, (_, i) => {
    const bone = new Bone();
    bone.position.set(0.1 * i, 0.4, 0.05);
    bone.quaternion.copy(new Quaternion().setFromAxisAngle(new Vector3(1, i, 2).normalize(), 0.4 * i));
    return bone;
  });
  // The chain hangs on the root, since `quickenPose` passes over a topmost bone without a parent.
  for (const [i, bone] of bones.entries()) (i ? bones[i - 1]! : root).add(bone);
  bones[2]!.scale.set(1, 1.2, 0.9);
  const socket = new Object3D();
  socket.position.set(0, 0.1, 0);
  bones[3]!.add(socket);
  const mesh = new SkinnedMesh(new BufferGeometry());
  root.add(mesh);
  mesh.bind(new Skeleton(bones));
  return { root, bones, socket, mesh };
}

const places = ({ bones, socket }: ReturnType<typeof body>) =>
  [...bones, socket].map(({ matrixWorld }) => matrixWorld.elements.map((value) => Number(value.toFixed(6))));

test.each([
  ["a frame's round", (root: Object3D) => root.updateMatrixWorld()],
  ["whoever needs a hand's place at once", (root: Object3D) => root.updateWorldMatrix(true, true)],
])("%s finds all bones where the library would put them, also what is hung on them later", (_, update) => {
  const [plain, quick] = [body(), body()];
  quickenPose(quick.mesh);
  for (const one of [plain, quick]) {
    one.bones[1]!.rotation.x += 0.7;
    const sheath = new Object3D();
    sheath.position.x = 0.2;
    // Hung on after `quickenPose` has listed the bones, and the socket then moves from bone 3 to
    // the sheath: both events mark the list as changed, and it must be gathered anew before the
    // bones are placed.
    one.bones[0]!.add(sheath);
    sheath.add(one.socket);
    update(one.root);
  }
  expect(places(quick)).toEqual(places(plain));
});
