import { Bone, Matrix4, type Object3D } from "three";
import { type Table, table } from "../../base/table";
import type { Proportions } from "../types";

/** The sign of a side: a figure that looks along +z has its left hand at +x. */
export const SIDE = { L: 1, R: -1 } as const;
export type Side = keyof typeof SIDE;
export const SIDES: readonly Side[] = ["L", "R"];

export const HUMANOID_PROPORTIONS: Table<Proportions> = table({
  human: { bulk: 1, legL: 1, armL: 1, headS: 1 },
  goblin: { bulk: 0.82, legL: 0.72, armL: 0.9, headS: 1.4 },
  zombie: { bulk: 1.02, legL: 1, armL: 1.05, headS: 1 },
  orc: { bulk: 1.45, legL: 1.02, armL: 1.12, headS: 1.15 },
  boss: { bulk: 1.55, legL: 1.05, armL: 1.15, headS: 1.15 },
  skeleton: { bulk: 0.9, legL: 1, armL: 1, headS: 1 },
});

/** In the order of the skeleton. */
export const HUMANOID_BONES = [
  "root",
  "hips",
  "spine",
  "chest",
  "neck",
  "head",
  "shL",
  "elL",
  "haL",
  "shR",
  "elR",
  "haR",
  "legL",
  "knL",
  "ftL",
  "legR",
  "knR",
  "ftR",
] as const;

export const boneIndex = (names: readonly string[]): { readonly [bone: string]: number } =>
  table(names.map((name, i) => [name, i] as const));

export const HUMANOID_INDEX = boneIndex(HUMANOID_BONES);

/** Bone → [parent, x, y, z, turn about y]: its rest pose, in metres and radians. */
export type BonePlan = {
  readonly [bone: string]: readonly [parent: string | null, x: number, y: number, z: number, turn?: number];
};

/** Makes the named bones in their rest pose, and notes that pose for whoever bakes on them later. */
export function buildSkeleton(names: readonly string[], plan: BonePlan): Bone[] {
  const made = table<Bone>([]);
  return names.map((name) => {
    const [parent, x, y, z, turn = 0] = plan[name] as BonePlan[string];
    const bone = new Bone();
    bone.name = name;
    bone.position.set(x, y, z);
    bone.rotation.y = turn;
    bone.userData.rest = new Matrix4().makeRotationY(turn).setPosition(x, y, z);
    if (parent) made[parent]?.add(bone);
    made[name] = bone;
    return bone;
  });
}

/** Where a bone stands at rest, beside its parent: axis 0 is x, 1 is y, 2 is z. */
export const restAt = (bone: Object3D, axis: 0 | 1 | 2): number =>
  (bone.userData.rest as Matrix4).elements[12 + axis] as number;

export function humanoidSkeleton(P: Proportions): Bone[] {
  const shoulder = 0.2 * P.bulk + 0.02;
  const hip = 0.1 * P.bulk;
  const limbs = (side: Side): BonePlan => ({
    [`sh${side}`]: ["chest", SIDE[side] * shoulder, 0.25, 0],
    [`el${side}`]: [`sh${side}`, 0, -0.29 * P.armL, 0],
    [`ha${side}`]: [`el${side}`, 0, -0.26 * P.armL, 0],
    [`leg${side}`]: ["hips", SIDE[side] * hip, -0.03, 0],
    [`kn${side}`]: [`leg${side}`, 0, -0.45 * P.legL, 0],
    [`ft${side}`]: [`kn${side}`, 0, -0.43 * P.legL, 0],
  });
  return buildSkeleton(HUMANOID_BONES, {
    root: [null, 0, 0, 0],
    hips: ["root", 0, 0.1 + 0.88 * P.legL, 0],
    spine: ["hips", 0, 0.12, 0],
    chest: ["spine", 0, 0.2, 0],
    neck: ["chest", 0, 0.3, 0],
    head: ["neck", 0, 0.08, 0],
    ...limbs("L"),
    ...limbs("R"),
  });
}
