import { MathUtils } from "three";
import { GAIT_PACE, GAIT_SECONDS } from "../../../../client/src/models/rig/names";
import { type Channels, GAZE, type Motion, still } from "./motion";

/** Walk, jog and sprint: the ground passes under feet that stand, and the rest of the body answers them. */

/** The way of the feet alone. */
interface Steps {
  /** Seconds of two steps, and the speed over the ground for which they are made; m/s. */
  seconds: number;
  speed: number;
  /** The part of that time for which each foot stands. */
  stands: number;
  /** Where it lands, before the body's middle; metres. */
  lands: number;
  /** How high the ankle swings, and how far the toes point down as the foot leaves the ground. */
  high: number;
  push: number;
  /** How far the toes point up as it lands. */
  heel: number;
}

interface Gait extends Steps {
  /** The pelvis: how much lower than at rest, how far it rises and falls, and when it is lowest, in parts of a step. */
  low: number;
  bounce: number;
  lowest: number;
  /** From side to side; metres. */
  sway: number;
  hipsYaw: number;
  hipsRoll: number;
  chestYaw: number;
  lean: number;
  /** Upper arms forward and back about this middle, and how elbows bend at the back and before the body. */
  arms: number;
  middle: number;
  elbows: readonly [back: number, front: number];
  out: number;
  fist: number;
}

export const GAITS = {
  Stroll_Loop: {
    ...{ seconds: GAIT_SECONDS.Stroll_Loop, speed: GAIT_PACE.Stroll_Loop, stands: 0.6, lands: 0.26, high: 0.085 },
    ...{ push: 0.74, heel: 0.26, low: 0.032, bounce: 0.013, lowest: 0.08, sway: 0.028, hipsYaw: 0.1, hipsRoll: 0.06 },
    ...{ chestYaw: 0.13, lean: 0.03, arms: 0.26, middle: 0.06, elbows: [0.14, 0.34], out: 0.24, fist: 0.34 },
  },
  Walk_Loop: {
    ...{
      seconds: GAIT_SECONDS.Walk_Loop,
      speed: GAIT_PACE.Walk_Loop,
      stands: 0.56,
      lands: 0.34,
      high: 0.1,
      push: 0.92,
      heel: 0.34,
    },
    ...{ low: 0.05, bounce: 0.02, lowest: 0.08, sway: 0.022, hipsYaw: 0.16, hipsRoll: 0.075, chestYaw: 0.2 },
    ...{ lean: 0.05, arms: 0.44, middle: 0.08, elbows: [0.16, 0.46], out: 0.24, fist: 0.36 },
  },
  Jog_Fwd_Loop: {
    ...{
      seconds: GAIT_SECONDS.Jog_Fwd_Loop,
      speed: GAIT_PACE.Jog_Fwd_Loop,
      stands: 0.28,
      lands: 0.27,
      high: 0.27,
      push: 0.8,
      heel: 0.12,
    },
    ...{ low: 0.075, bounce: 0.034, lowest: 0.3, sway: 0.014, hipsYaw: 0.2, hipsRoll: 0.06, chestYaw: 0.34 },
    ...{ lean: 0.17, arms: 0.72, middle: 0.12, elbows: [1.15, 1.55], out: 0.2, fist: 0.6 },
  },
  Sprint_Loop: {
    ...{
      seconds: GAIT_SECONDS.Sprint_Loop,
      speed: GAIT_PACE.Sprint_Loop,
      stands: 0.22,
      lands: 0.29,
      high: 0.36,
      push: 0.95,
      heel: 0.05,
    },
    ...{ low: 0.085, bounce: 0.04, lowest: 0.26, sway: 0.01, hipsYaw: 0.26, hipsRoll: 0.06, chestYaw: 0.42 },
    ...{ lean: 0.3, arms: 1, middle: 0.12, elbows: [1.1, 1.75], out: 0.16, fist: 0.75 },
  },
} as const satisfies Record<string, Gait>;

const TAU = 2 * Math.PI;
const smooth = (x: number): number => MathUtils.smoothstep(x, 0, 1);

/** A foot at a part `u` of its cycle, which begins as it lands. */
function foot(gait: Steps, u: number): { fore: number; raise: number; toes: number } {
  const { seconds, speed, stands, lands, high, push, heel } = gait;
  const way = speed * seconds * stands;
  const leaves = lands - way;
  if (u < stands) {
    const k = u / stands;
    const toes = -heel * (1 - smooth(k / 0.22)) + push * smooth((k - 0.58) / 0.42) * 0.8;
    return { fore: lands - way * k, raise: 0, toes };
  }
  const s = (u - stands) / (1 - stands);
  // It leaves and meets the ground at the ground's own speed.
  const v = -speed * seconds * (1 - stands);
  const [s2, s3] = [s * s, s * s * s];
  const fore =
    leaves * (2 * s3 - 3 * s2 + 1) + v * 0.7 * (s3 - 2 * s2 + s) + lands * (3 * s2 - 2 * s3) + v * 0.5 * (s3 - s2);
  const raise = high * Math.sin(Math.PI * s ** 0.72) ** 1.15;
  const toes = MathUtils.lerp(push * (0.8 + 0.5 * Math.sin(Math.PI * Math.min(1, s * 1.6))), -heel, smooth(s / 0.95));
  return { fore, raise, toes };
}

/** The dead drag their right foot. */
const DRAGGED: Steps = {
  ...{ seconds: 1, speed: GAIT_PACE.Zombie_Walk_Fwd_Loop, stands: 0.56, lands: 0.42, high: 0.1, push: 0.7, heel: 0.1 },
};

/** The feet of the dead, who take so many seconds for two steps. The left one lands at a part `first` of them. */
export function shambling(seconds: number, first: number): (t: number) => Partial<Channels> {
  const steps = { ...DRAGGED, seconds };
  return (t) => {
    const u = (t / seconds + 1 - first) % 1;
    const [left, right] = [foot(steps, u), foot({ ...steps, high: 0.035, push: 0.9 }, (u + 0.5) % 1)];
    return {
      ...{ planted: 1, foreL: left.fore, raiseL: left.raise, toesL: left.toes, wideL: 0.1, outwardL: 0.15 },
      ...{ foreR: right.fore, raiseR: right.raise, toesR: right.toes, wideR: 0.1, outwardR: 0.35 },
    };
  };
}

/** One cycle of two steps: the left foot lands at 0, the right one half a cycle later. */
export function walking(gait: Gait): Motion {
  return (t) => {
    const u = (((t / gait.seconds) % 1) + 1) % 1;
    const [left, right] = [foot(gait, u), foot(gait, (u + 0.5) % 1)];
    // 1 as the left foot lands; 1 over the left foot; 1 at the lowest moment of every step.
    const ahead = (late = 0): number => Math.cos(TAU * (u - late));
    const over = (late = 0): number => Math.sin(TAU * (u - late) + 0.35);
    const deep = (late = 0): number => Math.cos(2 * TAU * (u - gait.lowest / 2 - late));
    const { lean, arms, middle, elbows, out, fist } = gait;
    const arm = (swing: number, late: number): { pitch: number; elbow: number } => ({
      pitch: middle - arms * swing,
      elbow: -MathUtils.lerp(elbows[0], elbows[1], smooth(0.5 + 0.5 * late)),
    });
    // Arms swing against the legs, forearms after the upper arms.
    const l = arm(-ahead(0.03), -ahead(0.09));
    // The right one has a weapon to carry, and swings less.
    const r = arm(0.75 * ahead(0.035), 0.7 * ahead(0.1));
    const body: Partial<Channels> = {
      lift: -gait.low - gait.bounce * deep(),
      aside: gait.sway * over(),
      fore: 0.01 * deep(0.1),
      hipsYaw: -gait.hipsYaw * ahead(),
      hipsRoll: gait.hipsRoll * over(-0.03),
      hipsPitch: 0.25 * lean,
      // The shoulders answer the hips a little later, and the head takes all of it back.
      chestYaw: gait.chestYaw * ahead(0.04) + gait.hipsYaw * ahead(),
      chestRoll: -1.1 * gait.hipsRoll * over(0.02),
      spine: lean + 0.25 * gait.bounce * deep(0.04),
      chestPitch: 0.2 * lean + 0.5 * gait.bounce * deep(0.09),
      headPitch: GAZE - 0.95 * lean - 0.6 * gait.bounce * deep(0.12),
      headYaw: -0.85 * gait.chestYaw * ahead(0.04),
      headRoll: 0.15 * gait.hipsRoll * over(0.05),
    };
    return {
      ...still(),
      ...body,
      ...{ armL: l.pitch, elbowL: l.elbow, outL: out, armR: r.pitch, elbowR: r.elbow, outR: out },
      ...{ turnL: -0.34, turnR: -0.34, wristL: 0.12, wristR: 0.12 + 0.35 * fist },
      ...{ fistL: fist, fistR: fist, outwardL: 0.1, outwardR: 0.1 },
      ...{ foreL: left.fore, raiseL: left.raise, toesL: left.toes, wideL: 0.075 },
      ...{ foreR: right.fore, raiseR: right.raise, toesR: right.toes, wideR: 0.075 },
    };
  };
}
