/*
 * Takes one skirt through standing, fallen and risen, in that order since its state carries over,
 * and reads the depth of a hem point after each step.
 */
import { Bone, Matrix4, Skeleton, type SkinnedMesh, Vector3 } from "three";
import { expect, it } from "vitest";
import { laySkirt, skirtOf } from "./laid-skirt";
import type { RigHuman } from "./types";

const playing = (name: string, time: number) => ({ cur: { time, getClip: () => ({ name }) } }) as unknown as RigHuman;

it("lays a skirt down with its wearer alone, and lets it hang again when she rises", () => {
  const bones = ["pelvis", "thigh_l"].map((name) => Object.assign(new Bone(), { name }));
  const shared = bones.map(() => new Matrix4().makeTranslation(0, -0.9, 0));
  const [hers, others] = [new Skeleton(bones, shared), new Skeleton(bones, shared)];
  // The same skeleton comes twice but is held once, or its thigh would be pressed twice.
  const skirt = skirtOf([{ skeleton: hers }, { skeleton: hers }] as SkinnedMesh[]);
  const hem = (of: Skeleton, bone = 1) => new Vector3(0, 0.5, 0.2).applyMatrix4(of.boneInverses[bone]!).z;

  laySkirt(playing("Death01", 0.3), skirt);
  expect(hem(hers)).toBeCloseTo(0.2);
  laySkirt(playing("Death01", 1.1), skirt);
  // At 1.1 s the sinking is complete: 0.2 shrinks to 0.05, less 0.14 * 0.75, which gives -0.055.
  expect(hem(hers)).toBeLessThan(0);
  expect(hem(hers, 0)).toBeCloseTo(0.2);
  expect(hem(others)).toBeCloseTo(0.2);
  laySkirt(playing("Idle_Loop", 0), skirt);
  expect(hem(hers)).toBeCloseTo(0.2);
});
