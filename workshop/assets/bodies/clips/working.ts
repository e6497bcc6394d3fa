import { type Channels, draw, holding, line, type Motion, plus, record, shifted, warped } from "./motion";

/** Work. Tools strike at the second that the game expects: `hit` of its table of works. */

const STROKE = 0.45;

/**
 * A stroke of the bodies made in code: up slowly, down fast, and a moment's rest where it struck. `pace` is theirs for
 * this work.
 */
function strokes(work: string, tool: string, seconds: number, hit: number, pace = 1): Motion {
  const beat = line([0, 0], [0.12, 0.05], [0.8, 0.62], [1, 1]);
  const recorded = record({
    look: { hero: true },
    held: [tool],
    seconds: 2 * STROKE,
    state: (t) => ({ gather: true, work, workT: t / pace }),
  });
  return warped(recorded, (t) => STROKE * beat(((((t - hit) / seconds) % 1) + 1) % 1));
}

const TAU = 2 * Math.PI;

/** Hips sink into the blow and rise before the tool does. */
const weight =
  (seconds: number, hit: number, deep: number) =>
  (t: number): Partial<Channels> => {
    const u = (t - hit) / seconds;
    const down = 0.5 + 0.5 * Math.cos(TAU * (u - 0.03));
    return { lift: -deep * down ** 2, fore: 0.4 * deep * down ** 2, hipsPitch: 0.8 * deep * down ** 2 };
  };

const both = { fistL: 1, fistR: 1 };

export const MINING = { seconds: 1.5, hit: 0.95 };
/** Whose arms the game moves itself still needs shoulders that go with them. */
export const mining: Motion = holding(
  plus(plus(strokes("mine", "pickaxe", MINING.seconds, MINING.hit), weight(MINING.seconds, MINING.hit, 0.05)), (t) => {
    const reach = draw(
      [
        [0, { reachL: -14, shrugL: -8, reachR: -26, shrugR: 2 }],
        [0.45, { reachL: -28, shrugL: -6, reachR: -28 }],
        [0.84, { reachL: -20, shrugL: -8 }],
        [0.95, { reachL: -12, shrugL: -10, reachR: -25 }],
      ],
      MINING.seconds,
    )(t);
    return { reachL: reach.reachL, shrugL: reach.shrugL, reachR: reach.reachR, shrugR: reach.shrugR };
  }),
  both,
);

export const DIGGING = { seconds: 1.35, hit: 0.88 };
export const digging: Motion = holding(
  plus(strokes("dig", "pickaxe", DIGGING.seconds, DIGGING.hit), weight(DIGGING.seconds, DIGGING.hit, 0.06)),
  both,
);

export const HAMMERING = { seconds: 1.2, hit: 0.7 };
export const hammering: Motion = holding(
  plus(
    shifted(
      warped(
        record({
          look: { hero: true },
          held: ["hammer"],
          seconds: 2 * STROKE,
          state: (t) => ({ craftT: 1, craftKind: "smith", t }),
        }),
        (t) => {
          const u = ((((t - HAMMERING.hit) / HAMMERING.seconds) % 1) + 1) % 1;
          return STROKE * line([0, 0], [0.1, 0.04], [0.78, 0.62], [1, 1])(u);
        },
      ),
      {},
    ),
    // The hammer's face comes down flat.
    (t) => ({ ...weight(HAMMERING.seconds, HAMMERING.hit, 0.02)(t), wristR: 0.4, armR: 0.12 }),
  ),
  { fistR: 1, fistL: 0.8 },
);

/** Two chops, for a chop sounds every .45 s. */
export const chopping: Motion = holding(strokes("chop", "axe", STROKE, STROKE), both);

const ROD = {
  ...{ lift: -0.02, spine: 0.05, headPitch: 0.12, foreL: 0.14, foreR: -0.1, outwardR: 0.4, hipsYaw: -0.1 },
  ...{ armR: -0.35, outR: 0.2, turnR: -0.4, elbowR: -1.2, wristR: -0.05, fistR: 1 },
  ...{ armL: -0.75, outL: -0.1, turnL: -0.45, elbowL: -0.95, fistL: 0.9, headYaw: 0.08 },
};

/** The rod goes back over the shoulder, waits, and whips ahead; the line is out at .8 s. */
export const casting: Motion = draw([
  [0, ROD],
  [
    0.45,
    {
      ...{ fore: -0.06, hipsYaw: -0.35, chestYaw: -0.35, headYaw: 0.6, spine: -0.08, headPitch: 0 },
      ...{ armR: -1.5, outR: 0.55, elbowR: -2, wristR: 0.1, armL: -1.2, outL: 0.05, elbowL: -1.1, shrugR: 6 },
    },
  ],
  [0.62, { elbowR: -2.1, fore: -0.05 }],
  [0.7, { hipsYaw: -0.05, fore: 0.02 }],
  [
    0.82,
    {
      ...{ fore: 0.07, hipsYaw: 0.08, chestYaw: 0.12, headYaw: -0.15, spine: 0.16 },
      ...{
        armR: -1.25,
        outR: 0.05,
        elbowR: -0.45,
        wristR: 0.6,
        armL: -0.85,
        outL: 0,
        elbowL: -0.6,
        shrugR: 0,
        reachR: 12,
      },
    },
  ],
  [1.05, { armR: -1.05, elbowR: -0.6, spine: 0.12 }],
  [1.5, { ...ROD, fore: 0, chestYaw: 0, reachR: 0 }],
]);

export const fishing: Motion = draw(
  [
    [0, { ...ROD }],
    [0.9, { armR: -0.39, elbowR: -1.16, armL: -0.78, spine: 0.04, headYaw: 0.02 }],
    [1.5, { armR: -0.42, wristR: -0.12, headPitch: 0.16 }],
    [1.75, { armR: -0.36, wristR: -0.05, headPitch: 0.13 }],
    [2.3, { headYaw: 0.1, aside: 0.01 }],
  ],
  3,
);

/** On one knee, the weight on the left foot. */
const KNEEL = {
  ...{ lift: -0.5, fore: -0.06, hipsPitch: 0.1, spine: 0.35, chestPitch: 0.16, headPitch: 0.05 },
  ...{ foreL: 0.24, wideL: 0.13, foreR: -0.36, toesR: 1.05, wideR: 0.1 },
};

/** One hand parts the leaves, the other plucks and lifts. */
export const gathering: Motion = draw(
  [
    [
      0,
      {
        ...KNEEL,
        armR: -0.95,
        outR: 0.05,
        elbowR: -0.35,
        armL: -0.9,
        outL: 0.15,
        elbowL: -0.5,
        fistR: 0.3,
        fistL: 0.4,
      },
    ],
    [0.3, { armR: -1.1, elbowR: -0.15, chestYaw: 0.1, reachR: 10, fistR: 0.9, headYaw: -0.04 }],
    [0.42, { armR: -1.08, elbowR: -0.25 }],
    [
      0.7,
      {
        armR: -0.65,
        elbowR: -1.3,
        turnR: -0.3,
        chestYaw: -0.06,
        reachR: 0,
        headPitch: 0.12,
        armL: -0.95,
        elbowL: -0.35,
      },
    ],
    [0.92, { fistR: 0.4, turnR: -0.2, headPitch: 0.06 }],
  ],
  1.2,
);

/** The left hand holds the hide, the right one draws the knife along it in short strokes. */
export const skinning: Motion = draw(
  [
    [
      0,
      {
        ...KNEEL,
        armR: -0.95,
        outR: 0.1,
        elbowR: -0.35,
        armL: -0.95,
        outL: 0.02,
        elbowL: -0.45,
        wristR: 0.95,
        fistR: 1,
        fistL: 0.9,
      },
    ],
    [0.4, { armR: -0.62, elbowR: -0.85, chestYaw: -0.12, headYaw: 0.08, outR: 0.2 }],
    [0.62, { armR: -0.98, elbowR: -0.32, chestYaw: 0.02, headYaw: 0, outR: 0.1 }],
    [1, { armR: -0.58, elbowR: -0.95, chestYaw: -0.14, armL: -0.86, elbowL: -0.65, spine: 0.31 }],
    [1.3, { armR: -0.9, elbowR: -0.5, armL: -0.92, spine: 0.34 }],
  ],
  1.6,
);

/** The ladle goes round; the shoulders and the head follow it. */
export const stirring: Motion = (t) => {
  const u = t / 1.2;
  const [x, z] = [Math.sin(TAU * u), Math.cos(TAU * u)];
  const base = draw([
    [
      0,
      {
        ...{ lift: -0.03, spine: 0.22, chestPitch: 0.08, headPitch: 0.16, foreL: 0.12, foreR: -0.08, outwardR: 0.3 },
        ...{ armR: -0.5, outR: 0.18, turnR: -0.3, elbowR: -0.4, wristR: 0.98, fistR: 1 },
        ...{ armL: -0.15, outL: 0.35, turnL: -0.9, elbowL: -1.5, fistL: 0.6 },
      },
    ],
  ])(0);
  base.armR -= 0.15 * z;
  base.elbowR += 0.2 * z;
  base.outR += 0.16 * x;
  base.reachR += 5 * z;
  base.chestYaw -= 0.05 * x;
  base.hipsYaw -= 0.03 * Math.sin(TAU * (u + 0.08));
  base.spine += 0.02 * z;
  base.aside -= 0.008 * x;
  base.headYaw += 0.02 * x;
  return base;
};
