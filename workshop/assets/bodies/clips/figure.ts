import { type Bone, MathUtils, type Object3D, Quaternion, Vector3 } from "three";
import { makeHumanoid } from "../../../../client/src/models/models";
import { applyPose } from "../../../../client/src/models/motion/pose";
import { turnWorld, twoBoneIk } from "../../../../client/src/models/rig/ik";
import { FINGERS, POSTURA, POSTURA_HEROI, type Posture } from "../../../../client/src/models/rig/names";
import type { Model } from "../../../../client/src/models/types";
import { HERO_CLAVICLE, humanSkeleton, ROUNDED } from "../skeletons";
import type { Channels } from "./motion";

/**
 * Lays poses of the game's own figure on the skeleton of loaded people. Clips are drawn in the same language as the
 * bodies made in code, and so none begins worse than they move.
 */

/** A moment on the new skeleton: the turn of each bone in its parent, and where the pelvis is. */
export interface Frame {
  turns: Record<string, Quaternion>;
  pelvis: Vector3;
}

/** How a clip is fitted to those who play it. */
export interface Fit {
  /** Bodies with rounded backs alone play it: the dead. */
  rounded?: boolean;
}

const X = new Vector3(1, 0, 0);
const Y = new Vector3(0, 1, 0);
const Z = new Vector3(0, 0, 1);
const SIDES = ["l", "r"] as const;
type Side = (typeof SIDES)[number];

const about = (axis: Vector3, degrees: number): Quaternion =>
  new Quaternion().setFromAxisAngle(axis, MathUtils.degToRad(degrees));

let clay: Model | null = null;

/** The figure that is posed: only its bones matter. */
const figure = (): Model => {
  clay ??= makeHumanoid({ procedural: true });
  return clay;
};

const { root, bones } = humanSkeleton();
const bone = (name: string): Bone => bones[name]!;
const REST: Record<string, Quaternion> = {};
const REST_AT: Record<string, Vector3> = {};
for (const [name, each] of Object.entries(bones)) {
  REST[name] = each.getWorldQuaternion(new Quaternion());
  REST_AT[name] = each.getWorldPosition(new Vector3());
}
const LOCAL = Object.fromEntries(Object.entries(bones).map(([name, each]) => [name, each.quaternion.clone()]));

/** From spread arms to hanging ones, palms toward the thighs. */
const HANG: Record<Side, Quaternion> = { l: about(Z, -90), r: about(Z, 90) };

/** Legs of the game's figure are this much longer; its hips and ankles rest at these heights. */
const LEGS = 0.85 / 0.88;
const FIGURE = { hips: 0.98, ankle: 0.07 };
const WIDTH = 0.95;

/** A wrist bends sideways no further than this, degrees: the rest of a weapon's aim is left to the arm. */
const WRIST = 57;

const _turn = new Quaternion();
const _place = new Vector3();

const worldTurn = (object: Object3D): Quaternion => object.getWorldQuaternion(new Quaternion());

/** Where a place of the game's figure lies on the new one. */
const placed = ({ x, y, z }: Vector3): Vector3 =>
  new Vector3(x * WIDTH, REST_AT["foot_l"]!.y + (y - FIGURE.ankle) * LEGS, z * LEGS);

/** Splits a turn into one about y and the rest before it. */
function twistOf(turn: Quaternion): Quaternion {
  const twist = new Quaternion(0, turn.y, 0, turn.w);
  return twist.lengthSq() < 1e-9 ? twist.identity() : twist.normalize();
}

/** Shoulders follow a raised arm, and reach after a stretched one. */
function clavicle(side: Side, chest: Quaternion, upper: Quaternion, c: Channels): void {
  const [reach, shrug] = side === "l" ? [c.reachL, c.shrugL] : [c.reachR, c.shrugR];
  const arm = new Vector3(0, -1, 0).applyQuaternion(upper).applyQuaternion(chest.clone().invert());
  const s = side === "l" ? 1 : -1;
  const up = 28 * MathUtils.clamp(arm.y + 0.25, 0, 1.2) + shrug;
  const forward = 16 * MathUtils.clamp(arm.z, -0.5, 1) * (1 - 0.5 * Math.abs(arm.y)) + reach;
  const turn = about(Z, s * up).multiply(about(Y, -s * forward));
  turnWorld(bone(`clavicle_${side}`), chest.clone().multiply(turn).multiply(REST[`clavicle_${side}`]!));
}

function arm(side: Side, from: Model["bones"], c: Channels): void {
  const letter = side.toUpperCase();
  const [upper, lower, hand] = ["sh", "el", "ha"].map((name) => worldTurn(from[`${name}${letter}`]!)) as [
    Quaternion,
    Quaternion,
    Quaternion,
  ];
  clavicle(side, worldTurn(from["chest"]!), upper, c);
  const onto = (turn: Quaternion, name: string): Quaternion =>
    turn.clone().multiply(HANG[side]).multiply(REST[`${name}_${side}`]!);
  turnWorld(bone(`upperarm_${side}`), onto(upper, "upperarm"));
  if (side === "r") hand.multiply(_turn.setFromAxisAngle(Z, c.edge));
  const forearm = onto(lower, "lowerarm");
  const wanted = onto(hand, "hand");
  // What the hand turns about the forearm is the forearm's own doing, and a wrist bends only so far.
  const bend = forearm.clone().invert().multiply(wanted).multiply(LOCAL[`hand_${side}`]!.clone().invert());
  const twist = twistOf(bend);
  const swing = bend.multiply(twist.clone().invert());
  const angle = 2 * Math.acos(Math.min(1, Math.abs(swing.w)));
  const most = MathUtils.degToRad(WRIST);
  if (angle > most) swing.slerp(_turn.identity(), 1 - most / angle);
  const half = new Quaternion().slerp(twist, 0.7);
  turnWorld(bone(`lowerarm_${side}`), forearm.clone().multiply(half));
  turnWorld(bone(`hand_${side}`), forearm.multiply(swing).multiply(twist).multiply(LOCAL[`hand_${side}`]!));
}

/** A hanging hand, and a fist as it closes round a handle. Degrees for the three joints. */
const FINGER = { open: [18, 26, 16], fist: [66, 58, 38] } as const;
const THUMB = { open: [10, 12, 10], fist: [26, 34, 30] } as const;
/** How far the thumb lies toward the fingertips. */
const THUMB_ASIDE = { open: 42, fist: 48 };

function hand(side: Side, closed: number): void {
  const mix = (from: number, to: number): number => from + (to - from) * closed;
  for (const [k, finger] of FINGERS.entries())
    for (const joint of [0, 1, 2]) {
      const name = `${finger}_0${joint + 1}_${side}`;
      // The little finger hangs more than the first one.
      const loose = FINGER.open[joint]! * (0.7 + 0.25 * k);
      bone(name)
        .quaternion.copy(LOCAL[name]!)
        .multiply(about(X, mix(loose, FINGER.fist[joint]!)));
    }
  for (const joint of [0, 1, 2]) {
    const name = `thumb_0${joint + 1}_${side}`;
    const turn = about(X, mix(THUMB.open[joint]!, THUMB.fist[joint]!));
    if (!joint) turn.premultiply(about(Z, (side === "l" ? -1 : 1) * mix(THUMB_ASIDE.open, THUMB_ASIDE.fist)));
    bone(name).quaternion.copy(LOCAL[name]!).multiply(turn);
  }
}

/** From the ankle to the ball of the foot and to the heel, on which it rolls. */
const BALL = new Vector3(0, -0.06, 0.14);
const HEEL = new Vector3(0, -0.08, -0.05);

/** Where a foot stands that the motion plants itself. */
function planted(side: Side, c: Channels): { target: Vector3; rotation: Quaternion } {
  const s = side === "l" ? 1 : -1;
  const [fore, wide, raise, toes, outward] =
    side === "l"
      ? [c.foreL, c.wideL, c.raiseL, c.toesL, c.outwardL]
      : [c.foreR, c.wideR, c.raiseR, c.toesR, c.outwardR];
  const rest = REST_AT[`foot_${side}`]!;
  const turn = new Quaternion().setFromAxisAngle(Y, s * outward);
  const rotation = turn.clone().multiply(_turn.setFromAxisAngle(X, toes));
  const pivot = toes > 0 ? BALL : HEEL;
  const target = new Vector3(s * wide * WIDTH, rest.y + raise, rest.z + fore)
    .add(pivot.clone().applyQuaternion(turn))
    .sub(pivot.clone().applyQuaternion(rotation));
  return { target, rotation };
}

function leg(side: Side, from: Model["bones"], c: Channels): void {
  const letter = side.toUpperCase();
  const [thigh, foot] = [from[`leg${letter}`]!, from[`ft${letter}`]!];
  const [upper, lower, ankle, ball] = ["thigh", "calf", "foot", "ball"].map((name) => bone(`${name}_${side}`)) as [
    Bone,
    Bone,
    Bone,
    Bone,
  ];
  for (const each of [upper, lower]) each.quaternion.copy(LOCAL[each.name]!);
  upper.updateWorldMatrix(true, true);
  const { target, rotation } = c.planted
    ? planted(side, c)
    : { target: placed(foot.getWorldPosition(_place)), rotation: worldTurn(foot) };
  const pole = c.planted
    ? new Vector3(side === "l" ? 0.12 : -0.12, 0.1, 1).applyQuaternion(worldTurn(from["hips"]!))
    : new Vector3(0, 0, 1).applyQuaternion(worldTurn(thigh));
  twoBoneIk(upper, lower, ankle, { target, rotation, pole, weight: 1 });
  // Toes stay on the ground while the heel rises.
  const down = new Vector3(0, 0, 1).applyQuaternion(rotation);
  const bent = Math.asin(MathUtils.clamp(-down.y, 0, 0.8));
  const low = MathUtils.clamp(1 - (target.y - 0.08 - 0.14 * Math.sin(bent)) / 0.06, 0, 1);
  ball.quaternion.copy(LOCAL[ball.name]!).multiply(about(X, -MathUtils.radToDeg(bent) * (0.2 + 0.8 * low)));
}

/** How far a clip's back is rounded before the game straightens it, by bone. */
function roundingOf(clip: string): Posture {
  const own = POSTURA_HEROI.clipes[clip]?.giros;
  const all = POSTURA[clip];
  const turn = (posture: Posture | undefined, name: string): number => Number(posture?.[name] ?? 0);
  return Object.fromEntries(Object.keys(ROUNDED).map((name) => [name, -turn(own, name) - turn(all, name)]));
}

/** Degrees by which hanging arms stay behind on rounded backs; on straight ones they hang as far forward. */
const SHARED = 10;
/** Uncorrected clips bend heroes by this part of the rounding, so that rounded backs do not lean back by all of it. */
const LEAN = 0.3;

/** Poses the skeleton for one moment and reads it. The clip's name tells how the game will straighten it. */
export function frameOf(clip: string, c: Channels, { rounded = false }: Fit = {}): Frame {
  const model = figure();
  const { mesh, bones: from } = model;
  applyPose(model, c);
  mesh.rotation.x = c.tip;
  mesh.position.set(0, c.tipUp, c.tipFore);
  model.root.updateMatrixWorld(true);

  const pelvis = bone("pelvis");
  pelvis.position.copy(placed(from["hips"]!.getWorldPosition(_place)));
  pelvis.position.y += REST_AT["pelvis"]!.y - placed(_place.set(0, FIGURE.hips, 0)).y;
  const turn = (name: string): Quaternion => worldTurn(from[name]!);
  const between = (a: string, b: string, k: number): Quaternion => turn(a).slerp(turn(b), k);
  turnWorld(pelvis, turn("hips"));
  turnWorld(bone("spine_01"), between("hips", "spine", 0.6));
  turnWorld(bone("spine_02"), between("spine", "chest", 0.45));
  turnWorld(bone("spine_03"), turn("chest"));
  turnWorld(bone("neck_01"), between("chest", "head", 0.45));
  turnWorld(bone("Head"), turn("head"));
  for (const side of SIDES) {
    arm(side, from, c);
    hand(side, side === "l" ? c.fistL : c.fistR);
    leg(side, from, c);
  }
  roundBack(clip, rounded);
  root.updateMatrixWorld(true);
  return {
    turns: Object.fromEntries(Object.entries(bones).map(([name, each]) => [name, each.quaternion.clone()])),
    pelvis: pelvis.position.clone(),
  };
}

/** Gives the clip the back that the game expects of it. */
function roundBack(clip: string, rounded: boolean): void {
  const corrected = Object.hasOwn(POSTURA_HEROI.clipes, clip);
  const share = rounded ? 1 : corrected ? 0 : LEAN;
  const posture = corrected ? roundingOf(clip) : ROUNDED;
  const behind = corrected ? SHARED : rounded ? 20 : 0;
  const arms = SIDES.map((side) => worldTurn(bone(`clavicle_${side}`)));
  for (const name of Object.keys(ROUNDED))
    bone(name).quaternion.multiply(about(X, Number(posture[name] ?? 0) * (corrected ? 1 : share)));
  // Corrected clips lose their rounding again; on all others the arms must not follow it.
  if (corrected || rounded) for (const side of SIDES) rotateClavicle(side, -behind);
  else {
    root.updateMatrixWorld(true);
    for (const [i, side] of SIDES.entries()) turnWorld(bone(`clavicle_${side}`), arms[i]!);
  }
  // Heroes get this turn from the game.
  for (const side of SIDES) bone(`clavicle_${side}`).quaternion.multiply(about(X, -HERO_CLAVICLE));
}

/** Swings a whole arm about the chest's x axis. */
function rotateClavicle(side: Side, degrees: number): void {
  bone(`clavicle_${side}`).quaternion.premultiply(about(X, degrees));
}
