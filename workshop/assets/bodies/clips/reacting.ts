import { draw, line, type Motion, record, still, warped } from "./motion";

/** What happens to people: rolls and hits; and what they do on the way: drinking, searching, using things. */

const HERO = { hero: true } as const;

/** Seconds that the landed roll takes, and then needs to stand. */
const ROLLED = 0.45;

export const roll: Motion = warped(
  record({ look: HERO, seconds: 0.62, fresh: true, state: (t) => ({ dodge: t < ROLLED, moving: t < ROLLED }) }),
  line([0, 0], [0.56, ROLLED], [0.7, 0.6]),
);

const STAND = { ...still(), elbowL: -0.3, elbowR: -0.35, outL: 0.12, outR: 0.12 };

/** The breast is thrown back, the head comes after it, one foot catches the body. */
export const hitChest: Motion = draw([
  [0, STAND],
  [
    0.09,
    {
      ...{ fore: -0.07, lift: -0.04, hipsPitch: 0.06, spine: 0.22, chestPitch: 0.16, headPitch: 0.28, chestYaw: 0.22 },
      ...{ armL: -0.7, elbowL: -1, outL: 0.35, armR: -0.5, elbowR: -0.9, outR: 0.4, fistL: 0.6, fistR: 0.7 },
      ...{ reachL: 12, reachR: 12, foreR: -0.05, raiseR: 0.04 },
    },
  ],
  [
    0.2,
    { fore: -0.13, lift: -0.09, spine: 0.28, headPitch: 0.05, foreR: -0.24, raiseR: 0, outwardR: 0.4, chestYaw: 0.12 },
  ],
  [0.36, { fore: -0.08, lift: -0.06, spine: 0.14, chestPitch: 0.06, headPitch: -0.1 }],
  [0.6, STAND],
]);

/** The head is struck aside and draws the shoulders after it. */
export const hitHead: Motion = draw([
  [0, STAND],
  [0.07, { headYaw: -0.55, headRoll: 0.3, headPitch: -0.2, chestYaw: -0.1, fore: -0.03, shrugL: 8 }],
  [
    0.17,
    {
      ...{ chestYaw: -0.35, chestRoll: 0.14, hipsYaw: -0.12, aside: -0.05, lift: -0.06, spine: 0.08, headYaw: -0.35 },
      ...{ armL: -0.9, outL: 0.5, elbowL: -1.2, armR: 0.2, outR: 0.45, elbowR: -0.5, fistL: 0.5, fistR: 0.7 },
      ...{ wideR: 0.2, foreR: -0.08, outwardR: 0.35 },
    },
  ],
  [0.34, { headYaw: 0.05, headRoll: 0.05, headPitch: 0.08, chestYaw: -0.15, chestRoll: 0.05 }],
  [0.6, STAND],
]);

/** The flask comes to the mouth, the head goes back, a swallow, and the arm sinks. */
export const drink: Motion = draw([
  [0, STAND],
  [0.3, { armL: -0.45, outL: 0.15, turnL: -0.5, elbowL: -1.7, fistL: 0.85, headPitch: 0.08, hipsYaw: 0.05 }],
  [0.5, { armL: -0.85, outL: 0.1, turnL: -0.55, elbowL: -2.15, headPitch: -0.08, chestPitch: -0.04, shrugL: 5 }],
  [0.75, { armL: -1.08, elbowL: -2.2, headPitch: -0.4, spine: -0.08, wristL: 0.2 }],
  [0.98, { armL: -1.12, headPitch: -0.44 }],
  [1.12, { headPitch: 0.02, armL: -0.75, wristL: 0, spine: 0.02, shrugL: 0 }],
  [1.4, STAND],
]);

/** A bow from the hips, both hands among the things on the ground or a table. */
export const pickUp: Motion = draw([
  [0, STAND],
  [
    0.4,
    {
      ...{
        lift: -0.26,
        fore: -0.1,
        hipsPitch: 0.45,
        spine: 0.4,
        chestPitch: 0.2,
        headPitch: -0.3,
        foreL: 0.18,
        foreR: -0.16,
        toesR: 0.5,
      },
      ...{ armL: -0.95, outL: 0.05, elbowL: -0.3, armR: -1.05, outR: 0.05, elbowR: -0.25, reachL: 10, reachR: 12 },
    },
  ],
  [0.58, { chestYaw: 0.1, armR: -1.2, elbowR: -0.12, fistR: 0.2, armL: -0.8, elbowL: -0.5 }],
  [0.72, { chestYaw: 0.02, armR: -0.9, elbowR: -0.5, fistR: 0.9, armL: -1, elbowL: -0.2 }],
  [0.85, { fistL: 0.7, armL: -0.8, elbowL: -0.5 }],
  [1.3, { ...STAND, fistR: 0.5 }],
]);

/** Hands at work on something at the height of a table. */
export const interact: Motion = draw(
  [
    [
      0,
      {
        ...{ spine: 0.16, chestPitch: 0.06, headPitch: 0.2, foreL: 0.08, foreR: -0.06, lift: -0.015 },
        ...{ armL: -0.42, outL: 0.2, turnL: -0.6, elbowL: -1.2, armR: -0.45, outR: 0.22, turnR: -0.65, elbowR: -1.1 },
        ...{ fistL: 0.55, fistR: 0.6 },
      },
    ],
    [0.3, { armR: -0.62, elbowR: -0.85, turnR: -0.5, chestYaw: 0.05, headYaw: -0.03 }],
    [0.62, { armR: -0.48, elbowR: -1.1, armL: -0.52, elbowL: -1.02, chestYaw: -0.04 }],
    [0.9, { armR: -0.42, armL: -0.38, elbowL: -1.25, headYaw: 0.04 }],
  ],
  1.2,
);
