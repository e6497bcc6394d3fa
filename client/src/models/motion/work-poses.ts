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

const JOBS: Table<Job> = table<Job>(
  Object.entries({
    // From behind the right shoulder into the trunk.
    chop: job(
      {
        armR: -1.0,
        outR: -0.1,
        elbowR: -0.5,
        wristR: 0.9,
        armL: -0.9,
        outL: -0.35,
        turnL: -0.5,
        elbowL: -0.7,
        chestYaw: 0.35,
        spine: 0.2,
        headYaw: -0.2,
      },
      {
        armR: -0.9,
        outR: 0.9,
        elbowR: -1.6,
        wristR: 0,
        armL: -1.5,
        outL: -0.75,
        elbowL: -0.8,
        chestYaw: -0.65,
        spine: 0.02,
        headYaw: 0.45,
      },
    ),
    mine: job(
      {
        armR: -0.85,
        outR: 0.05,
        elbowR: -0.35,
        wristR: 0.75,
        armL: -0.8,
        outL: -0.2,
        turnL: -0.5,
        elbowL: -0.55,
        spine: 0.32,
        headPitch: -0.1,
      },
      {
        armR: -2.2,
        outR: 0.2,
        elbowR: -1.2,
        wristR: -0.2,
        armL: -2.0,
        outL: -0.25,
        elbowL: -1.2,
        spine: -0.1,
        headPitch: 0,
      },
    ),
    dig: job(
      {
        armR: -0.6,
        outR: 0.05,
        elbowR: -0.2,
        wristR: 0.85,
        armL: -0.65,
        outL: -0.2,
        elbowL: -0.35,
        spine: 0.6,
        headPitch: -0.15,
      },
      {
        armR: -1.5,
        outR: 0.15,
        elbowR: -1.1,
        wristR: 0.2,
        armL: -1.4,
        outL: -0.2,
        elbowL: -1,
        spine: 0.15,
        headPitch: 0.05,
      },
      0.08,
    ),
    // Both hands on the rod, which dips a little with the water.
    fish: job(
      {
        armR: -0.22,
        outR: 0.3,
        turnR: -0.55,
        elbowR: -1.3,
        wristR: 0.75,
        armL: -0.6,
        outL: -0.1,
        turnL: -0.9,
        elbowL: -1,
        spine: 0.06,
        headPitch: 0.12,
      },
      { armR: -0.26, wristR: 0.68, elbowL: -1.04 },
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
      { armR: -0.5, elbowR: -0.9, armL: -0.85, elbowL: -0.3 },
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
      { armR: -1.5, outR: 0.2, elbowR: -1.5, wristR: -0.2, spine: 0.08 },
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
