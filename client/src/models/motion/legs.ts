import type { Object3D } from "three";
import { clamp, clamp01, lerp } from "../../base/numbers";

/** Thigh and shin of a human leg. */
const THIGH = 0.45;
const SHIN = 0.43;
/** From the ankle to the ball of the foot, on which the heel rises. */
const BALL = 0.13;
/** A leg is never stretched quite straight. */
const REACH = 0.995;

/** Turns a joint that only bends about x. */
export const hinge = (bone: Object3D | undefined, pitch: number): void => {
  if (bone) bone.rotation.x = pitch;
};

/** One leg in this frame: where its foot is wanted, and how it bends to reach that place. */
export interface Leg {
  /** In front of the hip, above the ground, and the toes' angle downward. */
  fore: number;
  up: number;
  toes: number;
  /** How much weight it bears: 1 on the ground, fading as the foot leaves it and growing before it comes back. */
  bears: number;
  /** Lengths of thigh and shin, and the hip's height above the foot. */
  upper: number;
  lower: number;
  drop: number;
  /** Pitches of thigh, knee and foot. */
  thigh: number;
  knee: number;
  foot: number;
}

export const makeLeg = (): Leg => ({
  fore: 0,
  up: 0,
  toes: 0,
  bears: 0,
  upper: 0,
  lower: 0,
  drop: 0,
  thigh: 0,
  knee: 0,
  foot: 0,
});

/** The gait of the body that is posed now. */
export const gait = {
  /** True speed over the ground, 1 = walking pace, and the same in m/s. */
  speed: 1,
  pace: 0,
  /** Steps taken so far. A foot touches down at every whole number. */
  step: 0,
  /** The part of a step for which a foot stands on the ground. */
  duty: 0,
  /** How far the ground passes under a standing foot. */
  stride: 0,
  /** 0 in a walk and 1 in a run, which throws the heel up behind. */
  haste: 0,
  /** Beasts only: how far the trunk is above its rest, and its pitch. */
  lift: 0,
  pitch: 0,
  /** Beasts only: how far one has drawn back for its attack, and how far it has thrown itself at the enemy. */
  ready: 0,
  strike: 0,
  /** Beasts only: how far the mouth is open. It snaps shut when the blow counts. */
  gape: 0,
};

/**
 * The path of a foot over one step. It touches down in front, stands on the ground and moves back as fast as the body
 * moves on; then it swings forward.
 */
export function stepFoot(leg: Leg): void {
  const { step, duty, stride, haste } = gait;
  const u = step - Math.floor(step);
  const front = stride * 0.45;
  const back = -stride * 0.55;
  if (u < duty) {
    leg.fore = lerp(front, back, u / duty);
    leg.up = 0;
    leg.toes = 0;
    leg.bears = 1;
    return;
  }
  const s = (u - duty) / (1 - duty);
  const off = clamp01(Math.min(s, 1 - s) / 0.3);
  leg.bears = 1 - off * off * (3 - 2 * off);
  const eased = s * s * (3 - 2 * s);
  leg.fore = lerp(back, front, eased) + stride * 0.1 * haste * Math.sin(Math.PI * s);
  const arc = Math.sin(Math.PI * s ** 0.75);
  leg.up = arc * lerp(0.07, 0.3, haste) * Math.min(1, stride / 0.5);
  leg.toes = Math.sin(Math.PI * Math.min(1, s * 1.5)) * lerp(0.5, 0.9, haste) - 0.22 * Math.max(0, s - 0.6) * 2.5;
}

/**
 * Bends a leg, straight at rest, so that its foot stands `fore` in front of the hip and `drop` below it. Knees fold
 * forward, the hocks of hind legs (`hind`) backward.
 */
export function solveLeg(leg: Leg, hind: boolean): void {
  const { upper, lower, drop, fore } = leg;
  const reach = (upper + lower) * 0.999;
  const d = clamp(Math.sqrt(drop * drop + fore * fore), Math.abs(upper - lower) + 0.05 * upper, reach);
  const bend = Math.acos(clamp((upper * upper + d * d - lower * lower) / (2 * upper * d), -1, 1));
  const fold = Math.PI - Math.acos(clamp((upper * upper + lower * lower - d * d) / (2 * upper * lower), -1, 1));
  const way = hind ? -1 : 1;
  leg.thigh = -(Math.atan2(fore, drop) + way * bend);
  leg.knee = way * fold;
}

/** Where the feet of a standing or walking person are. The legs are bent to reach them once the pose is complete. */
export interface Stance {
  /** Length of the legs, 1 for a human. */
  size: number;
  /** Girth, 1 for a human. */
  bulk: number;
  /** Hips below their rest height. */
  drop: number;
  left: Leg;
  right: Leg;
}

/** Bends a person's leg. When it is too short the heel rises. */
export function standOn({ size, bulk, drop: sink }: Stance, leg: Leg): void {
  leg.upper = THIGH * size;
  leg.lower = SHIN * size;
  const length = leg.upper + leg.lower;
  const reach = length * REACH;
  leg.fore = clamp(leg.fore, -reach * 0.9, reach * 0.9);
  const lowest = Math.sqrt(reach * reach - leg.fore * leg.fore);
  const heel = Math.max(0, length - sink - leg.up - lowest);
  leg.drop = length - sink - leg.up - heel;
  solveLeg(leg, false);
  leg.foot = leg.toes + Math.asin(Math.min(0.95, heel / (BALL * bulk))) - leg.thigh - leg.knee;
}
