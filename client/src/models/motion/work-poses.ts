import { type Table, table } from "../../base/table";
import type { AnimState, Model } from "../types";
import { easeInOutQuad as ease } from "./ease";
import { lean, type Pose, type Stance } from "./pose";

/** Seconds of one stroke: the beat of the sounds of work. */
const STROKE = 0.45;

/** One kind of work: the pose between the strokes, and what changes as the tool rises. */
interface WorkPose {
  low: Partial<Pose>;
  high: Partial<Pose>;
  /** How deep the worker crouches, in metres. */
  crouch?: number;
  /** Strokes in the time of one; slow work has less. */
  pace?: number;
}

const WORK_POSES: Table<WorkPose> = table<WorkPose>(
  Object.entries({
    // From behind the right shoulder into the trunk.
    chop: {
      low: {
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
      high: {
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
    },
    mine: {
      low: {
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
      high: {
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
    },
    dig: {
      low: {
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
      high: {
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
      crouch: 0.08,
    },
    // Both hands on the rod, which dips a little with the water.
    fish: {
      low: {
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
      high: { armR: -0.26, wristR: 0.68, elbowL: -1.04 },
      pace: 0.25,
    },
    herb: {
      low: {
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
      high: { armR: -0.5, elbowR: -0.9, armL: -0.85, elbowL: -0.3 },
      crouch: 0.4,
      pace: 0.4,
    },
    skin: {
      low: {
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
      high: { armR: -0.6, elbowR: -0.8, chestYaw: -0.1 },
      crouch: 0.42,
      pace: 0.6,
    },
    smith: {
      low: {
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
      high: { armR: -1.5, outR: 0.2, elbowR: -1.5, wristR: -0.2, spine: 0.08 },
    },
    cook: {
      low: {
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
      high: { armR: -0.75, outR: 0.28, elbowR: -0.65 },
      pace: 0.45,
    },
    table: {
      low: {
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
      high: { armR: -0.5, elbowR: -0.95, armL: -0.3, elbowL: -1.3 },
      pace: 0.6,
    },
  } satisfies { [kind: string]: WorkPose }),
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
  return WORK_POSES[kind] ? kind : "table";
}

export function work(pose: Pose, stance: Stance, kind: string, state: AnimState): void {
  const { low, high, crouch = 0, pace = 1 } = WORK_POSES[kind] as WorkPose;
  const beat = (((state.gather ? state.workT : undefined) ?? state.t ?? 0) * pace) / STROKE;
  const u = beat - Math.floor(beat);
  // Up slowly, down fast; the tool lands on the beat.
  const raised = u < 0.62 ? ease(u / 0.62) : 1 - ((u - 0.62) / 0.38) ** 2;
  lean(pose, low);
  lean(pose, high, raised);
  stance.drop += crouch;
  if (crouch > 0.2) {
    stance.foreL = 0.26;
    stance.foreR = -0.26;
  } else {
    stance.foreL = 0.16;
    stance.foreR = -0.14;
    stance.drop += 0.04;
  }
}
