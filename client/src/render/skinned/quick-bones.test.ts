/*
 * Compares `quickenBones` with the library's own update on two skeletons over the same three
 * bones, first after a large move and then after a tiny one.
 */
import { Bone, Skeleton } from "three";
import { expect, it } from "vitest";
import { quickenBones } from "./quick-bones";

it("places bones as the library does, on a large body that leans and walks", () => {
  const bones = [new Bone(), new Bone(), new Bone()];
  bones[0]!.add(bones[1]!.add(bones[2]!));
  bones.forEach((bone, i) => {
    bone.position.set(0.1 * i, 0.5, -0.2);
    // `Skeleton` takes its rest inverses from these world matrices, so they must be ready first.
    bone.updateWorldMatrix(true, false);
  });
  const [plain, quick] = [new Skeleton(bones), new Skeleton(bones)];
  quickenBones(quick);
  bones[0]!.scale.set(1.4, 1.2, 1.3);
  bones[0]!.position.set(882, 3, -14);
  bones.forEach((bone, i) => {
    bone.rotation.set(0.3 + i, -0.7, 0.2 * i);
  });
  bones[0]!.updateMatrixWorld(true);
  plain.update();
  quick.update();
  const theirs = () => [...plain.boneMatrices!].map((value) => expect.closeTo(value, 3));
  expect([...quick.boneMatrices!]).toEqual(theirs());
  // With three bones the pose number reads bones 0, 0, 1, 1 and 2, so a turn of the last one alone
  // must show.
  bones[2]!.rotation.x += 0.01;
  bones[0]!.updateMatrixWorld(true);
  plain.update();
  quick.update();
  expect([...quick.boneMatrices!]).toEqual(theirs());
});
