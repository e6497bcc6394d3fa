import { Bone, Group, MathUtils, Matrix4, Quaternion, Vector3 } from "three";
import { FINGERS } from "../../../client/src/models/rig/names";

/**
 * The skeleton of all people: of heroes, townspeople and monsters, of what they wear, and of their clips. Clips hold
 * rotations as they are, so names and local frames are the same in every file; lengths may differ.
 */

type Point = readonly [x: number, y: number, z: number];

export interface Proportions {
  /** Heights along the spine, from the pelvis to the head's joint, and how far forward the trunk stands. */
  spine: readonly [pelvis: number, s1: number, s2: number, s3: number, neck: number, head: number];
  upperarm: Point;
  upper: number;
  fore: number;
  thigh: Point;
  knee: number;
  ankle: number;
}

/** The heroes' measures: handles, picks and bows were fitted to these. */
export const HERO: Proportions = {
  spine: [0.97, 1.0, 1.12, 1.25, 1.5, 1.6],
  upperarm: [0.2, 1.45, -0.035],
  upper: 0.265,
  fore: 0.26,
  thigh: [0.095, 0.93, 0],
  knee: 0.5,
  ankle: 0.08,
};

/** Women share all heights; shoulders are narrower and arms shorter. `blender/bodies/person.py` has the same measures. */
const WOMAN: Proportions = { ...HERO, upperarm: [0.186, 1.45, -0.035], upper: 0.256, fore: 0.252 };

export const PROPORTIONS = { m: HERO, f: WOMAN } as const;

/** From the wrist along the hand, sideways, and the lengths of the first two joints. */
const HAND: Readonly<Record<(typeof FINGERS)[number], readonly [number, number, number, number]>> = {
  index: [0.098, 0.028, 0.044, 0.027],
  middle: [0.1, 0.006, 0.049, 0.032],
  ring: [0.094, -0.014, 0.044, 0.03],
  pinky: [0.085, -0.032, 0.036, 0.022],
};

/** The clips' own back is rounded at rest by these turns about x, degrees. */
export const ROUNDED: Readonly<Record<string, number>> = { spine_02: 4, spine_03: 16, neck_01: -3, Head: -4 };

/** Heroes carry their shoulders lower by this turn of the clavicles about x, degrees; `POSTURA_HEROI` gives it to clips. */
export const HERO_CLAVICLE = 6;

const X = new Vector3(1, 0, 0);

interface Node {
  name: string;
  parent: string;
  at: Point;
  /** Where y points: toward the child. Spine and legs stand upright. */
  toward?: Point;
}

function armNodes(side: "l" | "r", { upperarm: [x, y, z], upper, fore }: Proportions): Node[] {
  const s = side === "l" ? 1 : -1;
  const out: Point = [s, 0, 0];
  const wrist = x + upper + fore;
  const drop = MathUtils.degToRad(5);
  /** A point of the hand, which hangs a little. */
  const inHand = (along: number, sideways: number): Point => [
    s * (wrist + along * Math.cos(drop)),
    y - along * Math.sin(drop),
    z + sideways,
  ];
  const down: Point = [s * Math.cos(drop), -Math.sin(drop), 0];
  const at = (name: string, parent: string, place: Point, toward: Point): Node => ({
    ...{
      name: `${name}_${side}`,
      parent: parent.startsWith("spine") ? parent : `${parent}_${side}`,
      at: place,
      toward,
    },
  });
  const nodes = [
    at("clavicle", "spine_03", [s * 0.02, y - 0.01, z + 0.03], out),
    at("upperarm", "clavicle", [s * x, y, z], out),
    at("lowerarm", "upperarm", [s * (x + upper), y, z], out),
    at("hand", "lowerarm", [s * wrist, y, z], down),
  ];
  for (const finger of FINGERS) {
    const [along, sideways, first, second] = HAND[finger];
    let parent = "hand";
    for (const [i, far] of [along, along + first, along + first + second].entries()) {
      nodes.push(at(`${finger}_0${i + 1}`, parent, inHand(far, sideways), down));
      parent = `${finger}_0${i + 1}`;
    }
  }
  for (const [i, far] of [0.028, 0.062, 0.092].entries())
    nodes.push(at(`thumb_0${i + 1}`, i ? `thumb_0${i}` : "hand", inHand(0.03 + 0.3 * far, 0.02 + far), [0, 0, 1]));
  return nodes;
}

function legNodes(side: "l" | "r", { thigh: [x, y, z], knee, ankle }: Proportions): Node[] {
  const s = side === "l" ? 1 : -1;
  const at = (name: string, parent: string, place: Point): Node => ({
    name: `${name}_${side}`,
    parent: parent === "pelvis" ? parent : `${parent}_${side}`,
    at: place,
  });
  return [
    at("thigh", "pelvis", [s * x, y, z]),
    at("calf", "thigh", [s * x, knee, z + 0.005]),
    at("foot", "calf", [s * x, ankle, z - 0.02]),
    at("ball", "foot", [s * x, 0.02, z + 0.12]),
  ];
}

const PALM = new Vector3(0, -1, 0);

/** A frame whose y points along the arm and whose z points out of the palm. */
function armFrame([x, y, z]: Point): Quaternion {
  const along = new Vector3(x, y, z).normalize();
  const palm = PALM.clone().addScaledVector(along, -PALM.dot(along)).normalize();
  const side = new Vector3().crossVectors(along, palm);
  return new Quaternion().setFromRotationMatrix(new Matrix4().makeBasis(side, along, palm));
}

/** The bones at rest, arms spread, palms down. Heroes stand upright; everybody else, and the clips, are `rounded`. */
export function humanSkeleton(p: Proportions = HERO, rounded = false): { root: Group; bones: Record<string, Bone> } {
  const [pelvis, s1, s2, s3, neck, head] = p.spine;
  const line: Node[] = [
    { name: "root", parent: "", at: [0, 0, 0] },
    { name: "pelvis", parent: "root", at: [0, pelvis, 0] },
    { name: "spine_01", parent: "pelvis", at: [0, s1, 0.005] },
    { name: "spine_02", parent: "spine_01", at: [0, s2, 0.005] },
    { name: "spine_03", parent: "spine_02", at: [0, s3, 0.005] },
    { name: "neck_01", parent: "spine_03", at: [0, neck, -0.01] },
    { name: "Head", parent: "neck_01", at: [0, head, 0] },
  ];
  const nodes = [...line, ...armNodes("l", p), ...armNodes("r", p), ...legNodes("l", p), ...legNodes("r", p)];
  const bones: Record<string, Bone> = {};
  const frames: Record<string, Quaternion> = {};
  const root = new Group();
  let bend = 0;
  for (const { name, parent, at, toward } of nodes) {
    const bone = new Bone();
    bone.name = name;
    bones[name] = bone;
    bend += rounded ? (ROUNDED[name] ?? 0) : 0;
    const frame = toward ? armFrame(toward) : new Quaternion();
    if (!toward && rounded && /spine|neck|Head/.test(name)) frame.setFromAxisAngle(X, MathUtils.degToRad(bend));
    if (!rounded && name.startsWith("clavicle"))
      frame.multiply(new Quaternion().setFromAxisAngle(X, MathUtils.degToRad(HERO_CLAVICLE)));
    frames[name] = frame;
    const up = bones[parent];
    if (!up) {
      root.add(bone);
      continue;
    }
    up.add(bone);
    root.updateMatrixWorld(true);
    bone.position.copy(up.worldToLocal(new Vector3(...at)));
    bone.quaternion.copy(frames[parent]!.clone().invert().multiply(frame));
  }
  root.updateMatrixWorld(true);
  return { root, bones };
}
