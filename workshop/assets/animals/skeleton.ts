import { Bone, Group } from "three";

/**
 * Skeletons of four-legged animals. At rest no bone is turned, so that a turn about x always bends a leg, a back or a
 * neck in the plane in which the animal is drawn.
 */

/** Depth and height in the standing animal, metres. */
export type Spot = readonly [z: number, y: number];

/** From the shoulder blade or hip down to the toes. */
export type LegSpots = readonly [Spot, Spot, Spot, Spot, Spot];

/** How a leg is built: joints in shares of the height of the hip, before or behind the foot. */
const LEGS = {
  hoof: {
    fore: [
      [-0.01, 1.0],
      [-0.07, 0.75],
      [-0.01, 0.41],
      [-0.01, 0.14],
      [0.035, 0.02],
    ],
    hind: [
      [0.12, 1.0],
      [0.22, 0.73],
      [-0.06, 0.46],
      [-0.01, 0.15],
      [0.03, 0.02],
    ],
  },
  paw: {
    fore: [
      [0.0, 1.0],
      [-0.06, 0.7],
      [-0.01, 0.27],
      [0.0, 0.06],
      [0.1, 0.03],
    ],
    hind: [
      [0.17, 1.0],
      [0.27, 0.66],
      [-0.1, 0.33],
      [0.0, 0.06],
      [0.1, 0.03],
    ],
  },
  none: { fore: [], hind: [] },
  /** Birds stand on their toes; what looks like a knee is a heel. They have no fore legs. */
  bird: {
    fore: [],
    hind: [
      [0.0, 1.0],
      [0.13, 0.8],
      [-0.09, 0.5],
      [0.0, 0.06],
      [0.13, 0.02],
    ],
  },
  /** They sit on long hind feet. */
  hare: {
    fore: [
      [-0.1, 0.95],
      [-0.26, 0.62],
      [-0.02, 0.26],
      [0.02, 0.09],
      [0.16, 0.05],
    ],
    hind: [
      [-0.18, 1.05],
      [0.3, 0.6],
      [-0.5, 0.16],
      [0.05, 0.09],
      [0.24, 0.05],
    ],
  },
  /** Bears walk on their soles. */
  sole: {
    fore: [
      [-0.02, 1.0],
      [-0.1, 0.62],
      [-0.02, 0.17],
      [0.08, 0.07],
      [0.2, 0.04],
    ],
    hind: [
      [0.04, 1.0],
      [0.16, 0.58],
      [-0.08, 0.16],
      [0.08, 0.07],
      [0.2, 0.04],
    ],
  },
} as const;

type Line = readonly [number, number, number, number, number, number];

export interface Frame {
  legs: keyof typeof LEGS;
  /** Height of hip and shoulder joint, and where the feet stand. */
  hips: readonly [hind: number, fore: number];
  feet: readonly [hind: number, fore: number];
  /** From the middle to the joints above, and to the feet. */
  wide: readonly [above: number, below: number];
  /** How far the knees stand out, for those who crawl. */
  sprawl?: number;
  /**
   * Depths and heights by turns: hips, middle of the back, shoulders; the neck's root, its middle, the head's joint; the
   * tail's joints and its end.
   */
  back: Line;
  neck: Line;
  tail: readonly number[];
  /** The lower jaw's joint. */
  jaw?: Spot;
  /** Where a rider sits. */
  saddle?: Spot;
  /** The left wing's shoulder, wrist, the first finger's middle and its tip: x, y and z by turns. */
  wing?: readonly number[];
}

export type Joints = Record<string, readonly [x: number, y: number, z: number]>;

/** A bone and the one it hangs on. Those of a side stand for two. */
const CHAIN: readonly (readonly [name: string, parent: string])[] = [
  ["root", ""],
  ["hips", "root"],
  ["spine", "hips"],
  ["chest", "spine"],
  ["neck_1", "chest"],
  ["neck_2", "neck_1"],
  ["head", "neck_2"],
  ["jaw", "head"],
  ["saddle", "spine"],
  ["tail_1", "hips"],
  ["tail_2", "tail_1"],
  ["tail_3", "tail_2"],
  ["tail_4", "tail_3"],
  ["tail_5", "tail_4"],
  ["tail_6", "tail_5"],
  ["tail_7", "tail_6"],
  ["tail_8", "tail_7"],
  ["hind_1", "hips"],
  ["hind_2", "hind_1"],
  ["hind_3", "hind_2"],
  ["hind_4", "hind_3"],
  ["fore_1", "chest"],
  ["fore_2", "fore_1"],
  ["fore_3", "fore_2"],
  ["fore_4", "fore_3"],
  ["wing_1", "chest"],
  ["wing_2", "wing_1"],
  ["wing_3", "wing_2"],
];

export const SIDED = /^(hind|fore|wing)_/;

/** Where everything bends on the left side, by the names of the bones. The fifth joint of a leg is the tip of its toes. */
export function jointsOf({
  legs,
  hips,
  feet,
  wide,
  back,
  neck,
  jaw,
  tail,
  saddle,
  wing = [],
  sprawl = 0,
}: Frame): Joints {
  const joints: Joints = { root: [0, 0, 0] };
  const put = (name: string, [z, y]: Spot, x = 0): void => {
    joints[name] = [x, y, z];
  };
  const along = (line: readonly number[], names: readonly string[]): void => {
    for (const [i, name] of names.entries()) put(name, [line[2 * i]!, line[2 * i + 1]!]);
  };
  along(back, ["hips", "spine", "chest"]);
  along(neck, ["neck_1", "neck_2", "head"]);
  const links = tail.length / 2 - 1;
  along(tail, [...Array.from({ length: links }, (_, i) => `tail_${i + 1}`), "tail_end"]);
  if (jaw) put("jaw", jaw);
  if (saddle) put("saddle", saddle);
  for (let i = 0; i < wing.length; i += 3)
    joints[i < 9 ? `wing_${i / 3 + 1}` : "wing_tip"] = [wing[i]!, wing[i + 1]!, wing[i + 2]!];
  for (const [pair, leg] of (["hind", "fore"] as const).entries())
    for (const [i, [z, y]] of LEGS[legs][leg].entries()) {
      const high = hips[pair]!;
      const x = wide[1] + (wide[0] - wide[1]) * Math.min(1, y * 1.15) + (i ? sprawl * (i === 1 ? 1 : 0.8) : 0);
      put(`${leg}_${i + 1}`, [feet[pair]! + z * high, y * high], x);
    }
  return joints;
}

/** The bones of an animal, standing. */
export function skeletonOf(joints: Joints): { root: Group; bones: Record<string, Bone> } {
  const bones: Record<string, Bone> = {};
  const root = new Group();
  const add = (name: string, parent: string, side: "" | "_l" | "_r"): void => {
    const from = joints[name];
    if (!from) return;
    const above = SIDED.test(parent) ? `${parent}${side}` : parent;
    const [x, y, z] = joints[parent] ?? [0, 0, 0];
    const bone = new Bone();
    bone.name = `${name}${side}`;
    const way = side === "_r" ? -1 : 1;
    bone.position.set(way * (from[0] - (SIDED.test(parent) ? x : 0)), from[1] - y, from[2] - z);
    (bones[above] ?? root).add(bone);
    bones[bone.name] = bone;
  };
  for (const [name, parent] of CHAIN)
    for (const side of SIDED.test(name) ? (["_l", "_r"] as const) : ([""] as const)) add(name, parent, side);
  root.updateMatrixWorld(true);
  return { root, bones };
}
