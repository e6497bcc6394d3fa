import { type Table, table } from "../../base/table";
import type { AnimState, Model } from "../types";
import { ease } from "./ease";
import type { Stance } from "./legs";
import { type KeyPose, keyPose, lean, type Pose } from "./pose";

/** Seconds of one stroke: the beat of the sounds of work. */
const STROKE = 0.45;

/** One kind of work. */
interface Job {
  /** The pose between the strokes, and what changes as the tool rises. */
  low: KeyPose;
  high: KeyPose;
  /** How deep the worker crouches, in metres. */
  crouch: number;
  /** Strokes in the time of one; slow work has less. */
  pace: number;
}

const job = (low: Partial<Pose>, high: Partial<Pose>, crouch = 0, pace = 1): Job => ({
  low: keyPose(low),
  high: keyPose(high),
  crouch,
  pace,
});

/** Axe and pick are held with both hands: the left fist closes on the end of the haft, all the way up and down. */
const JOBS: Table<Job> = table<Job>(
  Object.entries({
    // From behind the right shoulder into the trunk.
    chop: job(
      {
        armR: -0.29,
        outR: -0.24,
        turnR: 0.42,
        elbowR: -1.14,
        wristR: 1.25,
        armL: -0.27,
        outL: -0.67,
        turnL: -0.2,
        elbowL: -0.61,
        aside: 0.03,
        hipsYaw: 0.14,
        chestYaw: 0.35,
        spine: 0.2,
        headYaw: -0.2,
      },
      {
        armR: -0.45,
        outR: -0.86,
        turnR: 0.03,
        elbowR: -1.73,
        wristR: 0.56,
        armL: -0.36,
        outL: -0.19,
        turnL: -0.32,
        elbowL: -1.67,
        aside: -0.03,
        hipsYaw: -0.22,
        chestYaw: -0.65,
        spine: 0.02,
        headYaw: 0.45,
      },
    ),
    mine: job(
      {
        armR: -0.6,
        outR: -0.25,
        turnR: 0.01,
        elbowR: -0.56,
        wristR: 1.2,
        armL: -0.34,
        outL: -0.5,
        turnL: -0.42,
        elbowL: -0.74,
        fore: 0.06,
        spine: 0.32,
        headPitch: -0.1,
      },
      {
        armR: -1.51,
        outR: -0.1,
        turnR: -0.23,
        elbowR: -1.51,
        wristR: 0.68,
        armL: -1.58,
        outL: -0.67,
        turnL: 0.19,
        elbowL: -0.27,
        fore: -0.05,
        spine: -0.1,
        headPitch: 0,
      },
    ),
    dig: job(
      {
        armR: -0.89,
        outR: -0.21,
        turnR: 0.1,
        elbowR: -0.11,
        wristR: 1.25,
        armL: -0.5,
        outL: -0.53,
        turnL: -0.5,
        elbowL: -0.77,
        fore: 0.04,
        spine: 0.6,
        headPitch: -0.15,
      },
      {
        armR: -0.87,
        outR: -0.17,
        turnR: -0.28,
        elbowR: -1.31,
        wristR: 0.66,
        armL: -1.27,
        outL: -0.52,
        turnL: -0.5,
        elbowL: -0.29,
        fore: -0.04,
        spine: 0.15,
        headPitch: 0.05,
      },
      0.08,
    ),
    // Both hands on the rod, which dips a little with the water.
    fish: job(
      {
        armL: -0.83,
        outL: -0.54,
        turnL: -0.01,
        elbowL: -0.45,
        armR: -0.22,
        outR: 0.3,
        turnR: -0.55,
        elbowR: -1.3,
        wristR: 0.75,
        spine: 0.06,
        headPitch: 0.12,
      },
      { armL: -0.805, outL: -0.605, turnL: 0.065, elbowL: -0.57, armR: -0.31, wristR: 0.65, spine: 0.035 },
      0,
      0.25,
    ),
    herb: job(
      {
        armR: -0.8,
        outR: 0.05,
        elbowR: -0.3,
        wristR: 0,
        armL: -0.65,
        outL: 0.05,
        elbowL: -0.45,
        spine: 0.7,
        chestPitch: 0.2,
        headPitch: -0.15,
      },
      { armR: -0.3, elbowR: -1.5, armL: -0.95, elbowL: -0.2, chestYaw: -0.2, spine: 0.6 },
      0.4,
      0.4,
    ),
    skin: job(
      {
        armR: -0.85,
        outR: 0,
        elbowR: -0.4,
        wristR: 0.5,
        armL: -0.8,
        outL: 0,
        elbowL: -0.45,
        spine: 0.66,
        chestPitch: 0.2,
        headPitch: -0.1,
      },
      { armR: -0.6, elbowR: -0.8, chestYaw: -0.1 },
      0.42,
      0.6,
    ),
    smith: job(
      {
        fore: 0.03,
        aside: 0.01,
        armR: -0.75,
        outR: 0.05,
        elbowR: -0.5,
        wristR: 0.5,
        armL: -0.5,
        outL: 0.1,
        turnL: -0.6,
        elbowL: -1,
        spine: 0.22,
        headPitch: 0.1,
      },
      { fore: -0.02, aside: -0.02, armR: -1.5, outR: 0.2, elbowR: -1.5, wristR: -0.2, spine: 0.08 },
    ),
    cook: job(
      {
        armR: -0.6,
        outR: 0,
        elbowR: -0.8,
        wristR: 1,
        armL: -0.2,
        outL: 0.2,
        elbowL: -0.9,
        spine: 0.28,
        headPitch: 0.15,
      },
      { armR: -0.75, outR: 0.28, elbowR: -0.65 },
      0,
      0.45,
    ),
    table: job(
      {
        armR: -0.4,
        outR: 0.2,
        turnR: -0.66,
        elbowR: -1.15,
        wristR: 0,
        armL: -0.37,
        outL: 0.2,
        turnL: -0.66,
        elbowL: -1.2,
        spine: 0.14,
        headPitch: 0.2,
      },
      { armR: -0.5, elbowR: -0.95, armL: -0.3, elbowL: -1.3 },
      0,
      0.6,
    ),
  }),
);

/** For actors who only say that they gather: the tool tells what. */
const TOOL_WORK: Table<string> = table({ pickaxe: "mine", rod: "fish", axe: "chop" });

/** Which work the state shows, or null. */
export function workOf(model: Model, state: AnimState): string | null {
  let kind: string | null = null;
  if (state.gather) kind = state.work ?? TOOL_WORK[model.weaponKind ?? ""] ?? "herb";
  else if ((state.craftT ?? 0) > 0) kind = state.craftKind ?? "table";
  if (kind === null) return null;
  if (kind === "carp") return "smith";
  return JOBS[kind] ? kind : "table";
}

export function work(pose: KeyPose, stance: Stance, kind: string, state: AnimState): void {
  const { low, high, crouch, pace } = JOBS[kind] as Job;
  const beats = pace / STROKE;
  const beat = state.gather && state.workT !== undefined ? state.workT * beats : (state.t ?? 0) * beats;
  const u = beat - Math.floor(beat);
  // Up slowly, down fast; the tool lands on the beat.
  if (u < 0.62) {
    high.weight = u / 0.62;
    ease(high);
  } else high.weight = 1 - ((u - 0.62) / 0.38) ** 2;
  lean(pose, low);
  lean(pose, high);
  const deep = crouch > 0.2;
  stance.drop += deep ? crouch : crouch + 0.04;
  stance.left.fore = deep ? 0.26 : 0.16;
  stance.right.fore = deep ? -0.26 : -0.14;
}
