import { draw, GAZE, holding, line, type Motion, plus, record, shifted, still, warped } from "./motion";

/** Blows, throws and spells. They count at .42 of their time: a third winds up, three frames strike, the rest settles. */

export const CONTACT = 0.42;

/**
 * A blow of the bodies made in code, with its moment of truth at ours. `edge` turns the hand about the hilt while the
 * blade is fast: their hands only bend one way, and a wide sweep would strike with the flat.
 */
function blow(seconds: number, forceClip: string | null, edge = 0): Motion {
  // An even wind-up, so that nothing in it is as fast as the blow.
  const progress = line(
    [0, 0],
    [0.05 * seconds, 0.08],
    [0.27 * seconds, 0.25],
    [0.335 * seconds, 0.35],
    [CONTACT * seconds, 0.45],
    [0.52 * seconds, 0.55],
    [seconds, 0.999],
  );
  const recorded = record({
    look: { hero: true },
    held: ["sword"],
    seconds,
    state: (t) => ({ attack: progress(t), attackDur: seconds, forceClip }),
  });
  const turned = draw([
    [0, {}],
    [0.3 * seconds, { edge: 0.8 * edge }],
    [CONTACT * seconds, { edge }],
    [0.6 * seconds, { edge: 0.8 * edge }],
    [seconds, { edge: 0 }],
  ]);
  return holding(
    plus(shifted(recorded), (t) => ({ edge: turned(t).edge, headPitch: GAZE })),
    { fistR: 1, fistL: 0.5 },
  );
}

/** The arm stays lower than that of bodies made in code, whose wrists let the point look ahead from any height. */
const thrusting = draw([
  [0.2, {}],
  [0.36, { armR: 1 }],
  [0.62, { armR: 1 }],
  [0.85, { armR: 0 }],
]);

export const swordBlows = {
  /** A thrust, a cut from the right shoulder, a wide sweep, and a blow from above the head. */
  Sword_Regular_A: plus(blow(0.9, "Sword_Regular_A"), (t) => ({
    armR: 0.26 * thrusting(t).armR,
    outR: 0.4 * thrusting(t).armR,
  })),
  Sword_Regular_B: blow(0.9, null, 0.2),
  Sword_Regular_C: blow(0.95, "Sword_Regular_C", 1.2),
  Sword_Attack: blow(1.05, "Sword_Attack"),
};

/** Fists before the chin, the left foot ahead. */
const GUARD = {
  ...{ lift: -0.045, hipsYaw: -0.35, chestYaw: -0.15, headYaw: 0.45, spine: 0.1, headPitch: GAZE, chestPitch: 0.06 },
  ...{ foreL: 0.17, wideL: 0.1, outwardL: 0, foreR: -0.17, wideR: 0.12, outwardR: 0.6 },
  ...{ armL: -0.85, outL: 0.1, turnL: -0.25, elbowL: -1.95, armR: -0.55, outR: 0.12, turnR: -0.3, elbowR: -2.15 },
  ...{ wristL: 0, wristR: 0, fistL: 1, fistR: 1 },
};

export const jab: Motion = draw([
  [0, GUARD],
  [
    0.17,
    { fore: -0.02, hipsYaw: -0.28, chestYaw: -0.02, headYaw: 0.27, armL: -0.7, elbowL: -2.1, reachL: -6, lift: -0.055 },
  ],
  [0.25, { fore: 0.03, hipsYaw: -0.5, chestYaw: -0.28, headYaw: 0.7 }],
  [
    0.31,
    { fore: 0.06, armL: -1.5, outL: 0.62, turnL: 0, elbowL: -0.08, reachL: 16, shrugL: 4, armR: -0.6, spine: 0.17 },
  ],
  [0.38, { hipsYaw: -0.52, chestYaw: -0.32, elbowL: -0.12 }],
  [0.58, { ...GUARD, fore: 0, reachL: 0, shrugL: 0 }],
  [0.74, {}],
]);

/** The whole right side comes with it: the heel turns out, the hips lead, the fist arrives last. */
export const cross: Motion = draw([
  [0, GUARD],
  [
    0.2,
    { fore: -0.04, hipsYaw: -0.55, chestYaw: -0.3, headYaw: 0.8, armR: -0.35, elbowR: -2.25, reachR: -10, lift: -0.06 },
  ],
  [0.28, { hipsYaw: 0.05, fore: 0.03, toesR: 0.35, chestYaw: -0.1, headYaw: 0.1 }],
  [
    0.345,
    {
      ...{ fore: 0.09, hipsYaw: 0.22, chestYaw: 0.32, headYaw: -0.48, toesR: 0.6, outwardR: 0.25, spine: 0.2 },
      ...{ armR: -1.5, outR: 0.48, turnR: 0, elbowR: -0.06, reachR: 18, shrugR: 5, armL: -0.7, elbowL: -2.1 },
    },
  ],
  [0.43, { chestYaw: 0.38, headYaw: -0.54, elbowR: -0.12 }],
  [0.66, { ...GUARD, fore: 0, toesR: 0, reachR: 0, shrugR: 0 }],
  [0.82, {}],
]);

/** A blade across the breast takes the blow, and gives a little. */
export const block: Motion = draw([
  [0, { ...still(), armR: -0.16, outR: 0.2, elbowR: -0.62, wristR: 0.7, fistR: 1, elbowL: -0.3 }],
  [
    0.14,
    {
      ...{
        lift: -0.06,
        fore: -0.02,
        spine: 0.08,
        chestYaw: 0.2,
        headYaw: -0.15,
        foreL: 0.16,
        foreR: -0.15,
        outwardR: 0.4,
      },
      ...{ armR: -0.55, outR: 0.45, turnR: -0.6, elbowR: -1.65, wristR: 0.5, reachR: 8, shrugR: 5 },
      ...{ armL: -0.55, outL: 0.25, turnL: -0.4, elbowL: -1.3, fistL: 0.6 },
    },
  ],
  [0.24, { fore: -0.06, spine: -0.03, lift: -0.075, armR: -0.42, elbowR: -1.8, headPitch: 0.06 }],
  [0.5, { fore: -0.03, spine: 0.05, lift: -0.06, armR: -0.52, elbowR: -1.68, headPitch: 0 }],
  [0.85, { ...still(), armR: -0.16, outR: 0.2, elbowR: -0.62, wristR: 0.7, fistR: 1, elbowL: -0.3 }],
]);

/** The shield goes out to meet the blow. */
export const shieldBlock: Motion = draw([
  [
    0,
    {
      ...{ lift: -0.05, hipsYaw: -0.28, spine: 0.08, chestYaw: -0.08, headYaw: 0.32, foreL: 0.17, foreR: -0.15 },
      ...{ outwardR: 0.5, armL: -0.5, outL: 0.22, turnL: -0.75, elbowL: -1.3, fistL: 0.9, reachL: 6 },
      ...{ armR: 0.12, outR: 0.32, elbowR: -0.95, wristR: 0.55, fistR: 1 },
    },
  ],
  [0.12, { lift: -0.09, fore: 0.05, spine: 0.16, armL: -0.95, elbowL: -1.15, reachL: 16, shrugL: 8, headPitch: 0.08 }],
  [0.22, { fore: -0.05, spine: 0.02, lift: -0.11, armL: -0.78, elbowL: -1.45, reachL: 4, armR: 0.25 }],
  [0.5, { fore: -0.01, spine: 0.1, lift: -0.07, armL: -0.62, elbowL: -1.32, shrugL: 2, headPitch: 0 }],
  [0.8, { fore: 0, spine: 0.08, lift: -0.05, armL: -0.5, elbowL: -1.3, reachL: 6, shrugL: 0, armR: 0.12 }],
]);

/** Over the shoulder; a crossbow is lowered to the target by the same arm. */
export const throwing: Motion = draw([
  [0, { ...still(), elbowL: -0.3, elbowR: -0.4, fistR: 0.9 }],
  [
    0.3,
    {
      ...{
        fore: -0.06,
        hipsYaw: -0.5,
        chestYaw: -0.5,
        headYaw: 0.9,
        spine: -0.1,
        foreL: 0.22,
        foreR: -0.14,
        outwardR: 0.6,
      },
      ...{
        armR: -1.55,
        outR: 0.95,
        elbowR: -1.9,
        reachR: -14,
        shrugR: 8,
        armL: -1.35,
        outL: 0.1,
        elbowL: -0.35,
        lift: -0.04,
      },
    },
  ],
  [0.36, { hipsYaw: -0.1, fore: 0.02, chestYaw: -0.2, headYaw: 0.3, armL: -0.9 }],
  [
    0.42,
    {
      ...{ fore: 0.1, hipsYaw: 0.15, chestYaw: 0.25, headYaw: -0.35, spine: 0.2, toesR: 0.5 },
      ...{ armR: -1.7, outR: 0.35, elbowR: -0.2, wristR: 0.3, reachR: 16, armL: -0.1, elbowL: -0.9 },
    },
  ],
  [0.56, { spine: 0.34, chestYaw: 0.42, armR: -0.8, outR: -0.2, elbowR: -0.35, armL: 0.35, headPitch: -0.15 }],
  [0.98, { ...still(), elbowL: -0.3, elbowR: -0.4, fistR: 0.9 }],
]);

/** Both hands gather the spell and throw it; they stay stretched on the last frame. */
export const spell: Motion = draw([
  [0, { ...still(), elbowL: -0.35, elbowR: -0.35 }],
  [
    0.34,
    {
      ...{
        fore: -0.06,
        lift: -0.05,
        hipsYaw: -0.25,
        chestYaw: -0.35,
        headYaw: 0.5,
        spine: -0.08,
        foreL: 0.18,
        foreR: -0.14,
      },
      ...{ outwardR: 0.5, armR: -0.75, outR: 0.35, turnR: -0.3, elbowR: -2.05, wristR: -0.5, reachR: -10 },
      ...{ armL: -0.95, outL: 0.25, turnL: -0.35, elbowL: -1.75, wristL: -0.4 },
    },
  ],
  [0.4, { fore: 0.02, hipsYaw: 0, spine: 0.05 }],
  [
    0.47,
    {
      ...{ fore: 0.09, hipsYaw: 0.12, chestYaw: 0.2, headYaw: -0.28, spine: 0.16, toesR: 0.35, lift: -0.07 },
      ...{ armR: -1.5, outR: 0.3, turnR: 0, elbowR: -0.1, wristR: -0.7, reachR: 18, fistR: -0.3 },
      ...{ armL: -1.35, outL: -0.12, turnL: 0, elbowL: -0.35, wristL: -0.6, reachL: 8, fistL: -0.3 },
    },
  ],
  [0.75, { spine: 0.14, armR: -1.44, elbowR: -0.16, armL: -1.25, elbowL: -0.45 }],
  [1, { armR: -1.4, elbowR: -0.2, armL: -1.2, elbowL: -0.5 }],
]);

const TAU = 2 * Math.PI;

/** Something grows between the hands. */
export const spellIdle: Motion = plus(
  draw(
    [
      [
        0,
        {
          ...{ lift: -0.05, spine: 0.06, foreL: 0.14, foreR: -0.12, outwardR: 0.45, hipsYaw: -0.12, headPitch: 0.06 },
          ...{ armL: -0.8, outL: 0.25, turnL: -0.45, elbowL: -1.3, wristL: -0.35, fistL: -0.1 },
          ...{ armR: -0.9, outR: 0.3, turnR: -0.5, elbowR: -1.2, wristR: -0.4, fistR: -0.1 },
        },
      ],
      [1, { lift: -0.06, chestYaw: 0.06, armL: -0.98, armR: -0.78, elbowL: -1.18, elbowR: -1.36 }],
    ],
    2,
  ),
  (t) => ({ outL: 0.05 * Math.sin(TAU * t), outR: 0.05 * Math.sin(TAU * t + 1), fistL: 0.12 * Math.sin(2 * TAU * t) }),
);

/** Both arms draw power from the ground and break it loose all round. */
export const areaSpell: Motion = draw([
  [0, { ...still(), elbowL: -0.35, elbowR: -0.35 }],
  [
    0.55,
    {
      ...{
        lift: -0.2,
        spine: 0.42,
        chestPitch: 0.2,
        headPitch: 0.1,
        foreL: 0.16,
        foreR: -0.14,
        wideL: 0.2,
        wideR: 0.2,
      },
      ...{
        armL: -0.5,
        outL: 0.1,
        turnL: -0.5,
        elbowL: -0.9,
        armR: -0.45,
        outR: 0.1,
        turnR: -0.5,
        elbowR: -1,
        fistL: 0.7,
        fistR: 0.7,
      },
    },
  ],
  [0.68, { lift: -0.1, spine: 0.1 }],
  [
    0.8,
    {
      ...{ lift: 0.01, spine: -0.22, chestPitch: -0.16, headPitch: -0.12, toesL: 0.2, toesR: 0.2 },
      ...{ armL: -1.9, outL: 1.05, turnL: 0, elbowL: -0.3, armR: -1.85, outR: 1.1, turnR: 0, elbowR: -0.25 },
      ...{ shrugL: 8, shrugR: 8, fistL: -0.4, fistR: -0.4 },
    },
  ],
  [1.15, { lift: -0.01, toesL: 0.1, toesR: 0.1, armL: -1.8, armR: -1.78 }],
  [1.5, { ...still(), elbowL: -0.35, elbowR: -0.35 }],
]);

/** The dead scratch with both hands, one after the other. */
export const scratch: Motion = holding(
  warped(
    record({
      look: { kind: "zombie" },
      seconds: 1,
      state: (t) => ({ attack: Math.min(0.999, t), attackDur: 1 }),
    }),
    line([0, 0], [CONTACT, 0.45], [1, 1]),
  ),
  { fistL: 0.3, fistR: 0.3 },
);
