import { MathUtils } from "three";
import { type Channels, draw, type Motion, mix, still } from "./motion";

/** How people die: the knees give way, the trunk folds over them, and whatever is limp comes after it. */

/** The hips of the game's figure at rest, where its legs begin below them, how long these are, and how high ankles stand. */
const HIPS = 0.98;
const LEG = { below: 0.03, thigh: 0.45, shin: 0.43, ankle: 0.07 };

/** On his back. The right arm lies beside the body, its thumb outward: so a weapon lies on the ground. */
const LYING: Partial<Channels> = {
  ...{ lift: 0.13 - HIPS, fore: -0.08, hipsPitch: -Math.PI / 2, hipsYaw: 0, hipsRoll: 0, aside: 0 },
  ...{ spine: 0, chestPitch: 0, chestYaw: 0, chestRoll: 0, headPitch: 0, headYaw: 0.5, headRoll: 0 },
  ...{ armL: 0, outL: 0.85, turnL: 0, elbowL: -0.25, wristL: 0, fistL: 0.1 },
  ...{ armR: -0.1, outR: 0, turnR: 1.5, elbowR: -0.3, wristR: 0.05, fistR: 0.35 },
};
const LEGS_LIE: Partial<Channels> = {
  ...{ legL: -0.35, splayL: 0.12, kneeL: 0.6, footL: -0.1, legR: 0, splayR: 0.14, kneeR: 0.02, footR: 0.4 },
};

/** Trunk, head and arms; and where the feet are as long as they bear him, or slip away under him. */
const falling = draw([
  [0, { ...still(), lift: -0.02, foreL: 0.03, foreR: -0.03, outL: 0.1, outR: 0.1, elbowL: -0.25, elbowR: -0.25 }],
  // The left knee gives first.
  [0.1, { lift: -0.06, hipsPitch: 0.03, hipsRoll: -0.05, spine: 0.06, headPitch: 0.06, splayL: 0.1, splayR: 0.04 }],
  [
    0.25,
    {
      ...{ lift: -0.27, fore: -0.06, aside: 0.03, hipsPitch: 0, hipsRoll: -0.1, hipsYaw: -0.1 },
      ...{ spine: 0.3, chestPitch: 0.16, chestYaw: 0.1, chestRoll: -0.12, headPitch: 0.3, headRoll: -0.1 },
      ...{ armL: -0.1, outL: 0.35, elbowL: -0.4, armR: -0.1, outR: 0.3, elbowR: -0.4 },
      ...{ foreR: 0.06, splayL: 0.3, splayR: 0.06 },
    },
  ],
  [
    0.4,
    {
      ...{ lift: -0.62, fore: -0.14, aside: 0.05, hipsPitch: -0.3, hipsYaw: -0.18 },
      ...{ spine: 0.5, chestPitch: 0.3, chestYaw: 0.22, chestRoll: -0.25, headPitch: 0.42, headRoll: -0.25 },
      ...{ armL: -0.4, outL: 0.75, elbowL: -0.7, armR: -0.35, outR: 0.55, elbowR: -0.6 },
      ...{ foreL: 0.08, foreR: 0.32, splayL: 0.5, splayR: 0.1 },
    },
  ],
  // He sits down hard, and what is above goes on falling.
  [0.49, { lift: -0.83, fore: -0.16, hipsPitch: -0.55, hipsRoll: 0, spine: 0.6, chestPitch: 0.4, headPitch: 0.6 }],
  [0.55, { lift: -0.81, hipsPitch: -0.8, foreL: 0.18, foreR: 0.46, toesR: -0.2, armL: -0.8, armR: -0.6 }],
  [
    0.7,
    {
      ...{ lift: -0.84, fore: -0.12, hipsPitch: -1.4, spine: 0.25, chestPitch: 0.16, headPitch: 0.5 },
      ...{ foreL: 0.48, toesL: -0.3, foreR: 0.72, raiseR: 0.02, toesR: -0.5 },
    },
  ],
  [0.76, { hipsPitch: -1.56, spine: 0.03, chestPitch: 0, chestRoll: -0.05, headPitch: 0.4, armL: -1, elbowL: -0.8 }],
  // The head comes last, but for the hands.
  [0.84, { fore: -0.08, headPitch: 0.02, chestPitch: 0.05, chestYaw: 0, armL: -0.5, outL: 0.8, elbowL: -0.5 }],
  [
    0.92,
    { ...LYING, headPitch: 0.07, headYaw: 0.25, armL: -0.02, foreL: 0.79, raiseL: 0.1, foreR: 0.83, raiseR: 0.06 },
  ],
  [1.1, LYING],
]);

/** Bends a leg so that its ankle is where the feet's channels say. The knee goes ahead. */
function bent({ lift, fore, hipsPitch }: Channels, ahead: number, raised: number, toes: number) {
  const y = LEG.ankle + raised - (HIPS + lift - LEG.below * Math.cos(hipsPitch));
  const z = ahead - (fore - LEG.below * Math.sin(hipsPitch));
  const { thigh, shin } = LEG;
  const far = MathUtils.clamp(Math.hypot(y, z), Math.abs(thigh - shin) + 0.12, thigh + shin - 0.001);
  const upper = Math.acos((thigh ** 2 + far ** 2 - shin ** 2) / (2 * thigh * far));
  const knee = Math.PI - Math.acos((thigh ** 2 + shin ** 2 - far ** 2) / (2 * thigh * shin));
  const leg = -Math.atan2(z, -y) - upper - hipsPitch;
  return { leg, knee, foot: toes - hipsPitch - leg - knee };
}

export const death: Motion = (t) => {
  const body = falling(t);
  const left = bent(body, body.foreL, body.raiseL, body.toesL);
  const right = bent(body, body.foreR, body.raiseR, body.toesR);
  const stands = {
    ...{ ...body, planted: 0 },
    ...{ legL: left.leg, kneeL: left.knee, footL: left.foot, legR: right.leg, kneeR: right.knee, footR: right.foot },
  };
  return mix(stands, { ...stands, ...LEGS_LIE }, MathUtils.smoothstep(t, 0.76, 0.95));
};
