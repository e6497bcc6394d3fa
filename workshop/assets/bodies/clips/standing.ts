import { draw, GAZE, holding, type Motion, plus, still } from "./motion";

/** Bodies at rest: on their feet, on a bench and in the saddle. */

const TAU = 2 * Math.PI;

/** Breath, and a lifted head that looks about a little. Every part has its own time, so that nothing moves at once. */
const breathing =
  (seconds: number, depth = 1) =>
  (t: number) => {
    const at = (late: number): number => Math.sin(TAU * (t / seconds - late));
    return {
      chestPitch: -0.02 * depth * at(0),
      spine: 0.008 * depth * at(0.08),
      headPitch: GAZE + 0.016 * depth * at(0.12),
      shrugL: 1.6 * depth * at(0.03),
      shrugR: 1.6 * depth * at(0.05),
      outL: 0.018 * depth * at(0.1),
      outR: 0.018 * depth * at(0.14),
      elbowL: -0.02 * depth * at(0.2),
      elbowR: -0.02 * depth * at(0.24),
    };
  };

export const IDLE_SECONDS = 4;

/** The weight on the right leg, the left knee loose, and the shoulders against the hips. */
const CONTRAPPOSTO = {
  ...{ lift: -0.014, aside: -0.026, hipsRoll: -0.055, hipsYaw: 0.1, spine: 0.02, chestRoll: 0.07, chestYaw: -0.06 },
  ...{ headRoll: -0.015, headYaw: -0.04 },
  ...{ foreL: 0.07, wideL: 0.135, outwardL: 0.32, foreR: -0.04, wideR: 0.11, outwardR: 0.2 },
  ...{ armL: 0.14, outL: 0.26, turnL: -0.34, elbowL: -0.2, armR: 0.1, outR: 0.28, turnR: -0.4, elbowR: -0.16 },
  ...{ wristL: 0.04, wristR: 0.04, fistL: 0.24, fistR: 0.32 },
};

export const idle: Motion = plus(
  draw(
    [
      [0, CONTRAPPOSTO],
      [1.1, { aside: -0.022, hipsRoll: -0.05, headYaw: 0.05, headPitch: 0.015 }],
      [2.2, { aside: -0.012, hipsRoll: -0.032, chestRoll: 0.045, headYaw: 0.09, headPitch: 0, armL: 0.045 }],
      [3.1, { aside: -0.02, hipsRoll: -0.046, chestRoll: 0.06, headYaw: 0 }],
    ],
    IDLE_SECONDS,
  ),
  breathing(IDLE_SECONDS),
);

/** The same stance; the blade points at the ground ahead. */
export const swordIdle: Motion = holding(idle, {
  armR: 0,
  outR: 0.2,
  turnR: -0.1,
  elbowR: -0.38,
  wristR: 0.84,
  fistR: 1,
});

/** Behind the shield, on bent knees, the left side ahead. */
export const shieldIdle: Motion = plus(
  draw(
    [
      [
        0,
        {
          ...{
            lift: -0.05,
            fore: 0.015,
            hipsYaw: -0.28,
            spine: 0.08,
            chestYaw: -0.08,
            headYaw: 0.32,
            headPitch: -0.05,
          },
          ...{ foreL: 0.17, wideL: 0.13, outwardL: 0.05, foreR: -0.15, wideR: 0.14, outwardR: 0.55 },
          ...{ armL: -0.5, outL: 0.22, turnL: -0.75, elbowL: -1.3, wristL: 0, fistL: 0.9, reachL: 6 },
          ...{ armR: 0.12, outR: 0.32, turnR: -0.1, elbowR: -0.95, wristR: 0.55, fistR: 1 },
        },
      ],
      [1.2, { lift: -0.058, aside: 0.01, armL: -0.47 }],
      [2.4, { lift: -0.052, aside: 0.004, armL: -0.52 }],
    ],
    3.2,
  ),
  breathing(3.2),
);

const SEAT = { lift: -0.7, planted: 0 };

/** On a bench, hands on the thighs. */
export const sitting: Motion = plus(
  draw(
    [
      [
        0,
        {
          ...SEAT,
          ...{ legL: -1.42, legR: -1.36, kneeL: 1.4, kneeR: 1.3, footL: 0, footR: 0.05, splayL: 0.16, splayR: 0.2 },
          ...{ hipsPitch: -0.06, spine: 0.12, chestPitch: 0.08, headPitch: -0.1, chestYaw: 0.03 },
          ...{
            armL: -0.42,
            outL: 0.12,
            turnL: -0.2,
            elbowL: -0.85,
            armR: -0.38,
            outR: 0.14,
            turnR: -0.25,
            elbowR: -0.95,
          },
          ...{ wristL: 0.1, wristR: 0.15, fistL: 0.1, fistR: 0.15 },
        },
      ],
      [1.3, { headYaw: 0.1, chestYaw: 0.05 }],
      [2.6, { headYaw: -0.05, chestYaw: 0.01 }],
    ],
    4,
  ),
  breathing(4),
);

/** Astride: thighs open round the horse, heels low, reins before the belt. */
const ASTRIDE = {
  ...SEAT,
  ...{ legL: -0.95, legR: -0.95, splayL: 0.62, splayR: 0.62, kneeL: 1.25, kneeR: 1.25, footL: -0.42, footR: -0.42 },
  ...{ spine: 0.04, chestPitch: 0.02, headPitch: -0.03 },
  ...{ armL: -0.2, outL: 0.16, turnL: -0.55, elbowL: -1.25, armR: -0.14, outR: 0.18, turnR: -0.5, elbowR: -1.2 },
  ...{ wristL: 0, wristR: 0, fistL: 0.85, fistR: 0.85 },
};

export const riding = {
  idle: plus(
    draw(
      [
        [0, ASTRIDE],
        [1.5, { chestYaw: 0.04, headYaw: 0.12 }],
        [2.9, { chestYaw: -0.02, headYaw: -0.06, armL: -0.23 }],
      ],
      4,
    ),
    breathing(4),
  ),
  /** The horse's back lifts first one hip and then the other; the rider's belt gives, and his head stays level. */
  walk: ((t) => {
    const u = t / 1;
    const wave = (late: number, times = 1): number => Math.sin(TAU * times * (u - late));
    const c = { ...still(), ...ASTRIDE };
    c.lift += 0.012 * wave(0, 2) - 0.01;
    c.fore += 0.014 * wave(0.1, 2);
    c.hipsRoll = 0.045 * wave(0);
    c.hipsPitch = 0.05 * wave(0.05, 2);
    c.chestRoll = -0.04 * wave(0.05);
    c.chestYaw = 0.04 * wave(0.25);
    c.spine += 0.03 - 0.045 * wave(0.1, 2);
    c.headPitch += GAZE - 0.03 - 0.01 * wave(0.15, 2);
    c.armL += 0.06 * wave(0.15, 2);
    c.armR += 0.06 * wave(0.2, 2);
    c.elbowL -= 0.05 * wave(0.2, 2);
    c.elbowR -= 0.05 * wave(0.25, 2);
    return c;
  }) satisfies Motion,
  /** Out of the saddle, the back flat, and the hands go with the horse's neck. */
  gallop: ((t) => {
    const u = t / 0.5;
    const wave = (late: number): number => Math.sin(TAU * (u - late));
    const c = { ...still(), ...ASTRIDE };
    c.lift += 0.022 * wave(0) - 0.02;
    c.fore += 0.02 * wave(0.2);
    c.hipsPitch = 0.16 + 0.07 * wave(0.1);
    c.legL -= 0.12 + 0.06 * wave(0.05);
    c.legR -= 0.12 + 0.06 * wave(0.05);
    c.kneeL += 0.1 + 0.06 * wave(0.05);
    c.kneeR += 0.1 + 0.06 * wave(0.05);
    c.spine += 0.2 - 0.08 * wave(0.18);
    c.chestPitch += 0.08 - 0.05 * wave(0.24);
    c.headPitch -= 0.36 - 0.06 * wave(0.25);
    c.armL -= 0.25 - 0.14 * wave(0.3);
    c.armR -= 0.22 - 0.14 * wave(0.32);
    c.elbowL += 0.1 + 0.16 * wave(0.3);
    c.elbowR += 0.1 + 0.16 * wave(0.32);
    c.outL += 0.03 * wave(0.35);
    c.outR += 0.03 * wave(0.35);
    return c;
  }) satisfies Motion,
};

/** Head on one shoulder, hands half raised, and a slow sway that never comes to rest. */
export const zombieIdle: Motion = draw(
  [
    [
      0,
      {
        ...{
          lift: -0.04,
          hipsYaw: 0.12,
          spine: 0.32,
          chestPitch: 0.12,
          chestRoll: 0.08,
          headPitch: -0.12,
          headRoll: 0.3,
        },
        ...{ foreL: 0.1, foreR: -0.08, outwardL: -0.1, outwardR: 0.5, toesR: 0.08 },
        ...{ armL: -0.55, outL: 0.12, elbowL: -0.75, wristL: 0.6, armR: -0.2, outR: 0.1, elbowR: -0.4, wristR: 0.4 },
        ...{ fistL: 0.3, fistR: 0.35, shrugL: 8 },
      },
    ],
    [1.1, { aside: -0.035, hipsRoll: -0.05, chestRoll: 0.14, headRoll: 0.22, armL: -0.62 }],
    [1.9, { spine: 0.4, headPitch: -0.22, armR: -0.3 }],
    [3, { aside: 0.03, hipsRoll: 0.04, chestRoll: 0.02, headRoll: 0.36, armL: -0.5, spine: 0.3 }],
  ],
  4,
);
