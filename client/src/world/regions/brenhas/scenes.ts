/** What stands between the old trunks of the woods: each a small thought of those who pass, or of the wood itself. */
import { type Cut, hewn } from "../../../render/geometry/hewn";
import { overgrown } from "../../../render/geometry/overgrown";
import { turned } from "../../../render/geometry/round-shapes";
import type { Upright, UprightLook } from "../near-things";
import type { Scene } from "../set-pieces";
import {
  beastSkull,
  bough,
  boulder,
  cairn,
  chunk,
  cloth,
  fern,
  graveHeap,
  leafage,
  planks,
  post,
  put,
  together,
} from "../set-shapes";
import {
  brokenEnd,
  creepers,
  hook,
  hookBulk,
  hookStrands,
  ivy,
  limb,
  oldTrunk,
  rootCollar,
  rootedStump,
  shelves,
} from "../wood-shapes";

/**
 * The second element of every piece below names one of these tones, so a new piece needs a name
 * from this table. Channels are not held to 1: "glow" reaches 3.2.
 */
export const WOODS_LOOK: UprightLook = {
  name: "woods things",
  tones: {
    "contact shade": { side: [0.045, 0.05, 0.035], top: [0.045, 0.05, 0.035], drift: true },
    bark: { side: [0.5, 0.4, 0.31], top: [0.62, 0.56, 0.4] },
    young: { side: [0.62, 0.55, 0.42], top: [0.8, 0.74, 0.52] },
    cut: { side: [1.1, 0.8, 0.5], top: [1.35, 1.02, 0.64] },
    moss: { side: [0.3, 0.42, 0.13], top: [0.52, 0.76, 0.2] },
    hanging: { side: [0.24, 0.31, 0.12], top: [0.34, 0.44, 0.16] },
    stone: { side: [0.42, 0.44, 0.4], top: [0.58, 0.62, 0.5] },
    leaf: { side: [0.4, 0.74, 0.12], top: [0.68, 1.16, 0.17] },
    berry: { side: [1.5, 0.18, 0.1], top: [1.9, 0.26, 0.14] },
    fern: { side: [0.5, 0.8, 0.22], top: [0.7, 1.1, 0.3] },
    fungus: { side: [0.5, 0.34, 0.2], top: [0.78, 0.54, 0.32] },
    glow: { side: [1.7, 2.4, 0.8], top: [2.4, 3.2, 1.1] },
    bone: { side: [1.25, 1.16, 0.95], top: [1.7, 1.6, 1.3] },
    rag: { side: [0.6, 0.16, 0.1], top: [0.85, 0.24, 0.15] },
    "bare stone": { side: [0.46, 0.48, 0.47], top: [0.74, 0.78, 0.72], bend: [0.35, 0.8] },
    steel: { side: [0.4, 0.44, 0.48], top: [0.66, 0.72, 0.78] },
    gilt: { side: [0.85, 0.56, 0.2], top: [1.35, 0.95, 0.38] },
    soil: { side: [0.3, 0.22, 0.15], top: [0.46, 0.35, 0.23] },
    hollow: { side: [0.03, 0.03, 0.025], top: [0.03, 0.03, 0.025] },
  },
};

const _rock = (seed: number, wide: number, high: number): Upright => ({
  ...{ pieces: [[overgrown(boulder(seed, wide, high), seed), "stone"]], reach: high > 0.6 ? 0.8 * wide : 0 },
});

/** Leaves of one bough: where their middle lies, how far they reach, and their colour. */
export type Crown = readonly [x: number, y: number, z: number, reach: number, color: number];

/**
 * Base tints only: `hangLeaves` multiplies each by 0.8 up to 1.15, depending on where the bough
 * stands, so neighbours of one kind still differ.
 */
const [GREEN, DARK, PALE] = [0xb6c474, 0x9aaa74, 0xccca80];

/** The leaves of whatever has some. They sway, and so are drawn apart. */
export const CROWNS = new Map<Upright, readonly Crown[]>();

/** Stems give way with their leaves: bare ones would be left. */
function leafy(stems: Upright, ...crowns: readonly Crown[]): Upright {
  // A new object, not `stems` itself, becomes the key in CROWNS. The map goes by identity, so a
  // scene must place the very object returned here; a spread copy of it would stand without
  // leaves. `bulk` comes last and so replaces one that `stems` brings along.
  const thing = { ...stems, bulk: { wide: 1.7, high: 4.5, middle: 1.9, rest: 0 } };
  // The boughs are kept in the measures of size 1. `hangLeaves` turns them with the thing, scales
  // offset and reach by its size, and only then draws them.
  CROWNS.set(thing, crowns);
  return thing;
}

/**
 * Above the camera: one sees its shadow alone, where a bare trunk's would end like a bar. In a mirror its leaves look down,
 * and so throw one.
 */
const canopy = (count: number, size: number) =>
  [leafage({ seed: 7, count, middle: [0.2, 12.9, 0], reach: [1.1, 0.8, 1.05], size }).scale(-1, 1, 1), "leaf"] as const;
/**
 * Built once and shared by every trunk below. The far one has fewer but larger leaves, so that its
 * shadow stays about as dense: 44 × 0.38² is 6.4, and 24 × 0.5² is 6.
 */
const [CANOPY, FAR_CANOPY] = [canopy(44, 0.38), canopy(24, 0.5)];

/**
 * The radius 0.42 has to agree with GIRTH in scatter.ts: `grown` divides a tree's reach by GIRTH
 * to get its size, and `growOldWood` blocks GIRTH times the size. A growth with a reach of 0.63
 * thus gets size 1.5. The far form drops the creepers and whatever `more` adds, so nothing that
 * matters from a distance may be passed there.
 */
const trunk = (seed: number, more: Upright["pieces"] = []): Upright => ({
  pieces: [[oldTrunk(0.42, seed), "bark"], [creepers(0.42, seed), "young"], CANOPY, ...more],
  far: [[oldTrunk(0.42, seed, { fine: false }), "bark"], FAR_CANOPY],
  reach: 0.42,
});

/** Old trunks as they stand everywhere; from afar, and on weak devices, with fewer faces. */
export const TRUNKS: readonly Upright[] = [
  trunk(3),
  trunk(5, [[ivy(0.42, 0.4, 5), "leaf"]]),
  trunk(8, [[shelves(0.44, 1, 4, 0.35, 4), "fungus"]]),
  trunk(13),
  trunk(17),
  trunk(21),
  trunk(26),
];

/** Those that have bent, to either side: whole within the picture, with moss that hangs from their arm. */
export const HOOKS: readonly Upright[] = (
  [
    [3.9, 5, 1],
    [4.3, 9, -1],
    [3.5, 14, 1],
    [3.8, 19, -1],
  ] as const
).map(([high, seed, side]) => ({
  pieces: [
    [hook(high, 0.27, seed, side), "bark"],
    [hookStrands(high, seed, side), "hanging"],
  ],
  far: [[hook(high, 0.27, seed, side, false), "bark"]],
  bulk: hookBulk(high, side),
  reach: 0.42,
}));

/**
 * The fern stands 0.86 m from the middle, outside the reach of 0.6, so it does not widen what
 * stops a walker.
 */
export const STUMP: Upright = {
  pieces: [
    [rootCollar(0.34, 6, 0.9), "bark"],
    [put(fern(6, 0.5), 0.7, 0, 0.5), "fern"],
  ],
  reach: 0.6,
};

/**
 * A trunk along the x axis, its middle at 0, tapering from `r` to 0.7 of it. Its axis lies lower
 * than its radius, so it sinks into the ground: at the thick end 0.6 r high, which leaves 0.4 r
 * below. Both broken ends sit 0.03 inside the tips so that no gap shows. The three stubs lean to
 * different sides, the first toward negative z and the last furthest toward positive. The result
 * is a list of pieces, to be spread into a form's own.
 */
const lying = (long: number, r: number, seed: number): Upright["pieces"] => [
  [
    limb(
      [
        [-0.5 * long, 0.6 * r, 0],
        [-0.2 * long, 0.72 * r, 0.08],
        [0.2 * long, 0.62 * r, -0.06],
        [0.5 * long, 0.4 * r, 0.1],
      ],
      r,
      0.7 * r,
      seed,
      12,
      0.5,
    ),
    "bark",
  ],
  [brokenEnd([0.5 * long - 0.03, 0.4 * r, 0.1], 0.7 * r, 1, seed), "cut"],
  [brokenEnd([-0.5 * long + 0.03, 0.6 * r, 0], r, -1, seed + 1), "cut"],
  // Stubs of the boughs that it broke when it fell.
  ...[-0.22, 0.06, 0.3].map(
    (x, k) =>
      [
        limb(
          [
            [x * long, 0.7 * r, 0],
            [x * long + 0.1, 1.5 * r, 0.25 * r * (k - 1)],
            [x * long + 0.3, (1.9 + 0.5 * (k % 2)) * r, 0.9 * r * (k - 0.6)],
          ],
          0.26 * r,
          0.1 * r,
          seed + k,
          5,
          0.3,
        ),
        "bark",
      ] as const,
  ),
];

/**
 * One circle would either block the ground beside the log or let a walker through its ends. Four
 * of radius 0.5 in a row cover -1.75 to 1.75, just past the trunk's ±1.7, and lie at most 0.85
 * apart, so they overlap. Since `solid` is set, `growOldWood` uses them for scattered logs too,
 * instead of the reach that scatter.ts gives. Whoever changes the length 3.4 must move them as
 * well.
 */
export const LOG: Upright = {
  pieces: [...lying(3.4, 0.38, 8), [put(shelves(0.4, 0.05, 3, 0, 5), -0.6, 0.1, 0.02), "fungus"]],
  reach: 0.9,
  solid: [-1.25, -0.4, 0.45, 1.25].map((along) => [along, 0, 0.5]),
};

/**
 * Three shapes from one recipe: the main block gets higher with `k`, 0.66, 0.76 and 0.86, and the
 * second one has its broken parts on the left. The parts are joined before `overgrown` sees them,
 * so it works on the whole rock at once. Scattered rocks have no `solid` and take their blocking
 * radius from scatter.ts; the reach here serves those in scenes.
 */
export const ROCKS: readonly Upright[] = [5, 9, 14].map((seed, k) => ({
  pieces: [
    // Broad backs, and what has broken from them.
    [
      overgrown(
        together(
          boulder(seed, 1, 0.66 + 0.1 * k, 0.78, 9),
          put(boulder(seed + 2, 0.42, 0.34, 0.36, 7), k === 1 ? -1.05 : 1, 0, 0.42),
          put(chunk(seed + 4, 0.22, 0.18), k === 1 ? -0.75 : 0.62, 0, 0.82),
        ),
        seed,
      ),
      "stone",
    ],
  ],
  reach: 0.8,
  faceless: true,
}));

/** A giant that a storm has thrown: the plate of its roots stands as high as a man. */
const giant: Upright = {
  rare: true,
  pieces: [
    ...lying(5, 0.62, 3),
    [
      together(
        ...Array.from({ length: 13 }, (_, k) => {
          // Thirteen roots fan out from -0.6 to 3.8 radians. The part left open lies round 4.7,
          // which is straight down, where the ground is.
          const a = -0.6 + (k * 4.4) / 12;
          // The remainders stand in for dice and come out the same on every load. Length runs from
          // 1.2 to below 1.9: root 1 gets 1.2 + 0.7 × 0.37 = 1.46.
          const [c, s, far] = [Math.cos(a), Math.sin(a), 1.2 + 0.7 * ((k * 0.37) % 1)];
          // `bent` swings the tip up to half a radian off the root's own direction, and `back`
          // carries it 0.3 to 0.65 away from the trunk, so the plate is neither flat nor regular.
          const [bent, back] = [a + 0.5 * Math.sin(5 * k), 0.3 + 0.35 * ((k * 0.61) % 1)];
          // The trunk ends at x = -2.5. Each root starts at -2.35, inside the wood, so that its
          // open beginning is hidden.
          return bough(
            [
              [-2.35, 0.55, 0],
              [-2.62, 0.55 + 0.5 * far * s, 0.5 * far * c],
              [-2.6 - 0.5 * back, 0.5 + 0.85 * far * s, 0.85 * far * c],
              [-2.6 - back, 0.5 + far * Math.sin(bent), far * Math.cos(bent)],
            ],
            0.17,
            0.02,
            5,
          );
        }),
      ),
      "bark",
    ],
    [
      together(
        put(boulder(8, 0.8, 0.3, 0.85), -2.4, 0.5, 0, [0, 0, 1.4]),
        put(chunk(4, 0.42, 0.4), -2.62, 0.55, 0.3, [0, 0, 1.2]),
        put(chunk(9, 0.36, 0.36), -2.6, 0.9, -0.25, [0, 0, 1.3]),
      ),
      "soil",
    ],
    [put(shelves(0.6, 0.1, 3, 0, 5), 0.5, 0.12, 0.02), "fungus"],
    [put(shelves(0.6, 0.3, 2, 0.3, 9), -0.7, 0.1, 0.04), "fungus"],
  ],
  reach: 0.9,
  solid: [-2.4, -1.5, -0.6, 0.3, 1.2, 2].map((along) => [along, 0, along < -2 ? 0.95 : 0.7]),
};

/**
 * The stem ends at 0.9 of `high`, within the uppermost leaves: for 2.4 and 0.8 it stops at 2.16,
 * while that bough has its middle at 2.08 and reaches 0.66. The lowest bough hides the foot.
 * Change the proportions together, or a bare tip shows. Each call makes a form with its own entry
 * in CROWNS, even for equal numbers.
 */
const sapling = (high: number, wide: number, color = GREEN): Upright =>
  leafy(
    {
      pieces: [
        [
          bough(
            [
              [0, -0.2, 0],
              [0.06, 0.4 * high, 0.04],
              [0.1, 0.9 * high, 0],
            ],
            0.09,
            0.03,
            6,
          ),
          "young",
        ],
      ],
      reach: 0.2,
    },
    [0.1 + 0.2 * wide, high - 0.4 * wide, -0.1, 0.82 * wide, color],
    [0.1 - 0.42 * wide, high - 0.9 * wide, 0.2, 0.7 * wide, color],
    [0.25 * wide, 0.3, 0.15, 0.62 * wide, color],
  );

/** Many stems from one root. */
const hazel = leafy(
  {
    pieces: [
      [
        together(
          ...[0, 1, 2, 3, 4, 5].map((k) => {
            // 1.05 is about a sixth of a full turn, so the six stems stand evenly round the root.
            const [c, s] = [Math.cos(1.05 * k), Math.sin(1.05 * k)];
            // Stems begin 0.2 below the ground, which hides their feet on a slope, and spread from
            // 0.1 to 0.6 at a height of 1.5. They spread less along z, so the bush is wider than
            // deep.
            return bough(
              [
                [0.1 * c, -0.2, 0.1 * s],
                [0.32 * c, 0.8, 0.28 * s],
                [0.6 * c, 1.5, 0.48 * s],
              ],
              0.06,
              0.025,
              5,
            );
          }),
        ),
        "young",
      ],
    ],
    reach: 0.35,
  },
  [-0.7, 1.5, 0.2, 0.85, GREEN],
  [0.65, 1.8, 0.1, 0.7, PALE],
  [0, 2.2, -0.4, 0.95, GREEN],
  [-0.35, 0.4, 0.4, 0.75, GREEN],
  [0.6, 0.5, 0.3, 0.62, PALE],
);

/**
 * The berries are an ordinary piece and do not sway, while the leaves come from CROWNS. Both are
 * placed by hand round the same stem: berries lie between heights 0.15 and 1.85, among the three
 * boughs. Move one and the other has to follow.
 */
const holly = leafy(
  {
    pieces: [
      [
        bough(
          [
            [0, -0.2, 0],
            [0.03, 1, 0],
            [0, 2.1, 0],
          ],
          0.1,
          0.03,
          6,
        ),
        "bark",
      ],
      [leafage({ seed: 9, count: 34, middle: [0, 1, 0.1], reach: [0.72, 0.85, 0.7], size: 0.045 }), "berry"],
    ],
    reach: 0.5,
  },
  [-0.4, 0.35, 0.2, 0.76, DARK],
  [0.42, 0.85, 0, 0.72, DARK],
  [-0.02, 1.6, -0.1, 0.6, DARK],
);

/**
 * Two pieces, since wax and flame have different tones; callers spread the pair. The foot is at
 * height 0 of the thing it belongs to, and the flame adds 0.15, so a candle of 0.36 ends at 0.51
 * before the scene's size is applied.
 */
const candle = (x: number, z: number, high: number) =>
  [
    [
      bough(
        [
          [x, 0, z],
          [x, high, z],
          [x, high + 0.01, z],
        ],
        0.055,
        0.05,
        6,
      ),
      "bone",
    ],
    [
      bough(
        [
          [x, high, z],
          [x, high + 0.06, z],
          [x, high + 0.15, z],
        ],
        0.045,
        0.005,
        5,
      ),
      "glow",
    ],
  ] as const;

/**
 * Each row is a direction outward and how far that face lies from the origin. The first six lean
 * round the sides, the next two slope for the top, and the last is the underside, 0.4 below the
 * ground. That depth lets `elder` tilt the stone by 0.07 without lifting an edge into view.
 */
const STANDING: readonly Cut[] = [
  [1, 0.06, 0.15, 0.56],
  [-1, 0.14, 0.05, 0.6],
  [0.15, 0.08, 1, 0.4],
  [-0.1, 0.05, -1, 0.36],
  [0.6, 0.1, 0.8, 0.6],
  [-0.7, 0.16, 0.7, 0.66],
  [0.5, 1, 0.25, 2.3],
  [-0.75, 0.8, 0.1, 1.95],
  [0, -1, 0, 0.4],
];

/** A stone that was here before the wood, and is still given something. */
const elder: Upright = {
  rare: true,
  pieces: [
    [put(overgrown(hewn(STANDING, { edge: 0.05, seed: 4 }), 4), 0, 0, 0, [0, 0.2, 0.07]), "stone"],
    [put(boulder(4, 0.5, 0.22, 0.35), 0.1, 0, 0.75), "stone"],
    ...candle(-0.25, 0.72, 0.36),
    ...candle(0.5, 0.85, 0.26),
    [put(beastSkull("ram"), 0.12, 0.3, 0.95, [-0.7, 0.2, 0], 0.62), "bone"],
  ],
  reach: 0.6,
};

/** What is left of a trunk that broke, with something in it that shines. */
const hollowStump: Upright = {
  rare: true,
  pieces: [
    [
      limb(
        [
          [0, -0.3, 0],
          [0, 0.25, 0],
          [0.05, 0.8, 0],
          [0.1, 1.3, -0.05],
        ],
        0.82,
        0.52,
        6,
        11,
      ),
      "bark",
    ],
    [
      together(
        ...Array.from({ length: 13 }, (_, k) => {
          // 0.483 is a thirteenth of a full turn. The ring is centred on (0.1, -0.05), where the
          // trunk ends, and its radius of 0.5 falls just within the trunk's 0.52 there.
          const [x, z] = [0.1 + 0.5 * Math.cos(0.483 * k), -0.05 + 0.5 * Math.sin(0.483 * k)];
          // Splinters on the north side may rise to 1.98, those toward the camera in the south
          // only to 1.52, so that one can see into the hollow over the front rim.
          const high = 1.36 + (z < -0.05 ? 0.62 : 0.16) * (0.5 + 0.5 * Math.sin(2.3 * k));
          // Each starts at 1.1, below the trunk's end at 1.3, and so seems to grow out of the wood
          // instead of standing on it.
          return bough(
            [
              [x, 1.1, z],
              [1.05 * x, 0.5 * (1.1 + high), 1.05 * z],
              [1.02 * x, high, z],
            ],
            0.15,
            0.02,
            5,
          );
        }),
      ),
      "bark",
    ],
    [put(boulder(3, 0.42, 0.06, 0.42, 9), 0.1, 1.08, -0.02), "hollow"],
    ...[0, 1, 2, 3, 4, 5, 6].map((k) => {
      // An arc round the front of the stump: the outer ones at z = 0.18, the middle one at 1.12.
      // The remainders of `k` vary depth and height, so that no row shows; heights go 0.14, 0.22,
      // 0.30 and start again.
      const [x, z, high] = [-0.9 + 0.31 * k, 1.02 - 0.28 * Math.abs(k - 3) + 0.1 * (k % 2), 0.14 + 0.08 * (k % 3)];
      // Stem and cap share one tone and so are joined into one piece. The cap starts 0.02 below
      // the stem's top, which closes the seam.
      return [
        together(
          bough(
            [
              [x, -0.05, z],
              [x, high, z],
            ],
            0.03,
            0.025,
            4,
          ),
          bough(
            [
              [x, high - 0.02, z],
              [x, high + 0.03, z],
              [x, high + 0.08, z],
            ],
            0.11,
            0.015,
            6,
          ),
        ),
        "glow",
      ] as const;
    }),
  ],
  reach: 0.75,
};

/** Somebody talks with the dead here. */
const totem: Upright = {
  pieces: [
    [post(2.3, 0.1, 0.04), "bark"],
    [put(beastSkull("aurochs"), 0.09, 2.15, 0.12, [-0.35, 0, 0], 1.15), "bone"],
    [
      cloth(
        [
          [-0.16, 1.55, 0.14],
          [0.22, 1.55, 0.14],
        ],
        [
          [-0.26, 0.75, 0.2],
          [0.3, 0.9, 0.2],
        ],
        { torn: 0.55 },
      ),
      "rag",
    ],
    [
      bough(
        [
          [-0.55, 1.55, 0.04],
          [0.05, 1.6, 0.1],
          [0.68, 1.68, 0.02],
        ],
        0.045,
        0.03,
        5,
      ),
      "bark",
    ],
  ],
  reach: 0.25,
};

/** A blade with its hilt up, its point at the foot. */
const sword = (long: number) => ({
  blade: together(planks([0.12, long, 0.035, 0, 0.5 * long, 0]), planks([0.04, long, 0.055, 0, 0.5 * long, 0])),
  hilt: together(
    planks([0.56, 0.075, 0.09, 0, long, 0]),
    planks([0.065, 0.3, 0.065, 0, long + 0.17, 0]),
    put(chunk(3, 0.085, 0.15, 0.085), 0, long + 0.29, 0),
  ),
});

/** Nobody has drawn it yet. */
const swordInStone: Upright = (() => {
  // Blade and hilt come apart because they have different tones, but are modelled round one
  // origin, the point of the blade. They fit only while both get exactly the same place and turn
  // below.
  const { blade, hilt } = sword(1.3);
  // The point sits at 0.62 inside a boulder about 0.95 high, so roughly a third of a metre of the
  // blade is hidden. Raising it, or lowering the stone, would leave the sword hanging in the air.
  return {
    pieces: [
      [boulder(9, 1.05, 0.95, 0.9), "bare stone"],
      [put(chunk(5, 0.5, 0.42), -1.05, 0, 0.4), "bare stone"],
      [put(chunk(14, 0.36, 0.26), 0.95, 0, 0.65), "bare stone"],
      [put(blade, 0.05, 0.62, 0.1, [0.05, 0.35, 0.08]), "steel"],
      [put(hilt, 0.05, 0.62, 0.1, [0.05, 0.35, 0.08]), "gilt"],
      ...candle(-0.9, 0.75, 0.62),
      ...candle(0.55, 0.95, 0.24),
      ...candle(0.75, 0.85, 0.36),
    ],
    rare: true,
    reach: 0.95,
  };
})();

/** He lies where he fell. Somebody has laid his shield on the stones, and his hat beside them. */
const knightsGrave: Upright = (() => {
  const { blade, hilt } = sword(1.35);
  // One placement for both halves of the sword, so they cannot drift apart. It stands behind the
  // heap, with the point 0.05 in the ground.
  const at = [0.05, -0.05, -0.85, [-0.12, 0.15, 0.09]] as const;
  // The shield is three turned shapes with the same place and tilt: face, rim and boss. The rim
  // begins at radius 0.43 and the face goes out to 0.47, so they overlap and no ring of stones
  // shows between. The hat lies at 0.74, on top of the boulder behind.
  return {
    pieces: [
      [graveHeap(5), "bare stone"],
      [put(boulder(21, 0.62, 0.75, 0.5), -0.95, 0, -0.85), "bare stone"],
      [put(blade, ...at), "steel"],
      [put(hilt, ...at), "gilt"],
      [
        // A hat of iron, whose brim one knows from above.
        put(
          turned(12, 1, [0.31, -0.03], [0.19, 0.03], [0.17, 0.14], [0.09, 0.22], [0.01, 0.24]),
          -0.92,
          0.74,
          -0.72,
          [0.3, 0, 0.12],
        ),
        "steel",
      ],
      [put(turned(14, 1, [0.47, 0], [0.45, 0.05], [0.14, 0.11], [0.01, 0.12]), 0.04, 0.42, 0.12, [0.3, 0, 0.1]), "rag"],
      [put(turned(14, 1, [0.52, -0.02], [0.52, 0.04], [0.43, 0.055]), 0.04, 0.42, 0.12, [0.3, 0, 0.1]), "steel"],
      [put(turned(9, 1, [0.13, 0.08], [0.11, 0.15], [0.01, 0.18]), 0.04, 0.42, 0.12, [0.3, 0, 0.1]), "gilt"],
    ],
    rare: true,
    reach: 0.6,
  };
})();

const pile = (seed: number): Upright => ({ pieces: [[cairn(seed, 0.42, 0.95, 5), "stone"]], reach: 0.35 });
/** What is left of trees that fell long before anybody came: no two are alike. */
const rooted = (seed: number, high: number, r: number, broken = false): Upright => ({
  rare: true,
  pieces: [[rootedStump(high, r, seed, broken), "bark"]],
  reach: 1.6 * r,
  // Too low to hide anybody: cut off, it would lie open.
  bulk: { wide: 0, high: 0, middle: 0, rest: 1 },
});
/**
 * Taken by position: putting HOOKS in another order changes the scenes without any type error, as
 * the cast hides it. These are the same objects that `old` picks from, so a change to one shows in
 * the whole wood.
 */
const [tallHook, wideHook, lowHook] = HOOKS as [Upright, Upright, Upright, Upright];

/**
 * Position counts here too: the second trunk is the one with ivy, the third the one with fungus.
 */
const [trunkA, ivied, shelved] = TRUNKS as [Upright, Upright, Upright];

/** Places of the woods: something great, and what has gathered round it. */
const PLACES: readonly Scene[] = [
  // A giant among its children.
  [
    [giant, -0.3, -1.5, 1.3, 0.12],
    [sapling(2.4, 0.8, PALE), 3.9, 0.1],
    [sapling(3.2, 1.1), -3.8, -1.9],
    [holly, -3.4, 0.7],
    [ROCKS[0]!, 2, 1.7, 0.8],
  ],
  // Where somebody felled a tree, long ago.
  [
    [ivied, -0.4, -2.3, 1.25],
    [LOG, -2.2, 0.9, 0.9, 0.3],
    [STUMP, 1.9, 0.6],
    [hazel, -3.9, -1.9],
  ],
  // A stump on its roots under hooked trees.
  [
    [rooted(11, 1.5, 0.38), 0, -0.9, 1.1],
    [tallHook, -3.6, -1.4, 1.1],
    [holly, 3, -1.2, 1.1],
    [sapling(2.4, 0.8, PALE), -2.7, 0.9],
    [ROCKS[1]!, 2.5, 1, 0.9],
  ],
  // Old stones in a ring.
  [
    [elder, 0, -1.6, 1.5],
    [pile(3), -2.4, -0.9, 1.3],
    [pile(5), 2.5, -1, 1.4],
    [pile(8), -1.9, 1.1, 1.1],
    [pile(4), 2, 1.2, 1.1],
    [hazel, 4.2, -2.2],
  ],
  // Where a storm has broken the wood.
  [
    [hollowStump, -0.5, -1.4, 1.3],
    [LOG, 2.8, -0.4, 1.1, 0.35],
    [ivied, -3.5, -1.9, 1.2],
    [holly, 3.6, -2.2, 1.1],
    [STUMP, -1.9, 1.2, 0.9],
  ],
  // A close stand of old trees.
  [
    [ivied, -0.2, -1.8, 1.4],
    [trunkA, -3.6, -0.8, 1.2],
    [shelved, 3.4, -1, 1.25],
    [LOG, 1.4, 1, 0.7, 0.4],
    [sapling(2.4, 0.8), -1.8, 1],
  ],
];

/**
 * The six great places, then small groups. A row holds the form, its offset east and south, and,
 * if need be, size and turn; the giant spells out size 1 only because a turn follows. In the great
 * places the big things have a negative z, behind the low ones as the camera sees them, so a tall
 * form put in front would hide the rest. Forms such as `giant` and `holly` are shared between
 * scenes, not copied, and keep their leaves that way.
 */
export const SCENES: readonly Scene[] = [
  ...PLACES,
  [
    [giant, 0, 0, 1, 0.12],
    [sapling(2.6, 0.85), 1.6, -1.3],
  ],
  [
    [elder, 0, 0],
    [pile(3), 1.4, 0.5],
  ],
  [[swordInStone, 0, 0]],
  [
    [knightsGrave, 0, 0],
    [sapling(2.5, 0.8, PALE), 1.9, -0.8],
  ],
  [[hollowStump, 0, 0]],
  [
    [rooted(23, 1.9, 0.42, true), 0, 0],
    [ROCKS[1]!, 1.9, 0.4, 0.8],
  ],
  [
    [totem, 0, 0],
    [lowHook, -2.4, -0.8, 0.95],
  ],
  [[hazel, 0, 0]],
  [
    [sapling(3.2, 1.1), 0, 0],
    [sapling(2.3, 0.8, PALE), 1.5, 0.5],
  ],
  [
    [holly, 0, 0],
    [holly, 1.3, 0.5, 0.62],
  ],
  [[tallHook, -1, 0]],
  [
    [wideHook, 1.2, 0],
    [sapling(2.4, 0.8, PALE), -1.8, -0.3],
  ],
  [
    [rooted(17, 2.1, 0.46, true), 0, 0],
    [holly, 2.4, -0.9, 0.8],
  ],
];
