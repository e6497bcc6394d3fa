import { clamp, lerp } from "../../base/numbers";

/** Thigh and shin of a human leg. */
const THIGH = 0.45;
const SHIN = 0.43;
/** From the ankle to the ball of the foot, on which the heel rises. */
const BALL = 0.13;
/** A leg is never stretched quite straight. */
const REACH = 0.995;

/** A solved leg: pitches of thigh, knee and foot. One record, rewritten by every call. */
export const leg = { thigh: 0, knee: 0, foot: 0 };

/**
 * Bends a leg so that its ankle stands `fore` in front of the hip, `up` above its standing height, while the hip itself
 * is `sink` below its own. With `pitch` the toes point down. When the leg is too short the heel rises.
 */
export function solveLeg(size: number, sink: number, fore: number, up: number, pitch: number): void {
  const thigh = THIGH * size;
  const shin = SHIN * size;
  const reach = (thigh + shin) * REACH;
  const far = clamp(fore, -reach * 0.9, reach * 0.9);
  const lowest = Math.sqrt(reach * reach - far * far);
  let drop = thigh + shin - sink - up;
  let toes = pitch;
  if (drop > lowest) {
    const heel = drop - lowest;
    toes += Math.asin(Math.min(0.95, heel / BALL));
    drop = lowest;
  }
  const d = clamp(Math.sqrt(drop * drop + far * far), Math.abs(thigh - shin) + 0.02, reach);
  const swing = Math.atan2(far, drop);
  const bend = Math.acos(clamp((thigh * thigh + d * d - shin * shin) / (2 * thigh * d), -1, 1));
  leg.thigh = -(swing + bend);
  leg.knee = Math.PI - Math.acos(clamp((thigh * thigh + shin * shin - d * d) / (2 * thigh * shin), -1, 1));
  leg.foot = toes - leg.thigh - leg.knee;
}

/** Where a foot is in its step. One record, rewritten by every call. */
export const foot = { fore: 0, up: 0, pitch: 0 };

/**
 * The path of a foot over one step, `u` from 0 (it touches down in front) to 1. For the first `duty` of the step it
 * stands on the ground and moves back as fast as the body moves on; then it swings forward. `haste` is 0 in a walk
 * and 1 in a run, which throws the heel up behind.
 */
export function stepFoot(u: number, duty: number, stride: number, haste: number): void {
  const front = stride * 0.45;
  const back = -stride * 0.55;
  if (u < duty) {
    foot.fore = lerp(front, back, u / duty);
    foot.up = 0;
    foot.pitch = 0;
    return;
  }
  const s = (u - duty) / (1 - duty);
  const eased = s * s * (3 - 2 * s);
  foot.fore = lerp(back, front, eased) + stride * 0.1 * haste * Math.sin(Math.PI * s);
  const arc = Math.sin(Math.PI * s ** 0.75);
  foot.up = arc * lerp(0.07, 0.3, haste) * Math.min(1, stride / 0.5);
  foot.pitch = Math.sin(Math.PI * Math.min(1, s * 1.5)) * lerp(0.5, 0.9, haste) - 0.22 * Math.max(0, s - 0.6) * 2.5;
}

/**
 * Bends an animal's leg, straight at rest, so that its foot stands `fore` in front of the hip while the hip is `drop`
 * above the ground that it stands on. Front legs fold forward at the knee, hind legs (`hind`) backward at the hock.
 */
export function solveBeastLeg(upper: number, lower: number, drop: number, fore: number, hind: boolean): void {
  const reach = (upper + lower) * 0.999;
  const d = clamp(Math.sqrt(drop * drop + fore * fore), Math.abs(upper - lower) + 0.05 * upper, reach);
  const swing = Math.atan2(fore, drop);
  const bend = Math.acos(clamp((upper * upper + d * d - lower * lower) / (2 * upper * d), -1, 1));
  const fold = Math.PI - Math.acos(clamp((upper * upper + lower * lower - d * d) / (2 * upper * lower), -1, 1));
  const way = hind ? -1 : 1;
  leg.thigh = -(swing + way * bend);
  leg.knee = way * fold;
  leg.foot = 0;
}
