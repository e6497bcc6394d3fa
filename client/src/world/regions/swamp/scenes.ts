/** What people and the witch have left on the mud: things on stilts, and lines that droop. */
import { overgrown } from "../../../render/geometry/overgrown";
import { rowingHull } from "../coast/hulls";
import type { Upright, UprightLook } from "../near-things";
import type { Scene } from "../set-pieces";
import { bough, boulder, cloth, planks, post, put, ribs, ropeRing, thatch, together } from "../set-shapes";
import { landmark, type UprightKind } from "../threes";
import { brokenEnd, limb, shaggy, snappedTrunk, stilted, strands, weeping } from "../wood-shapes";

type Point = readonly [x: number, y: number, z: number];

/**
 * The second item of a piece's pair is a key of this table, so a new name there needs a row here.
 * The numbers are not held to 1: amber reaches 3.8 and bone 1.6, so code that handles them cannot
 * assume a range of 0 to 1.
 */
export const SWAMP_TONES: UprightLook["tones"] = {
  "contact shade": { side: [0.045, 0.05, 0.035], top: [0.045, 0.05, 0.035], drift: true },
  wood: { side: [0.44, 0.37, 0.28], top: [0.5, 0.46, 0.27] },
  plank: { side: [0.4, 0.33, 0.25], top: [0.66, 0.58, 0.43] },
  rope: { side: [0.8, 0.68, 0.42], top: [1.15, 1, 0.64] },
  cut: { side: [0.85, 0.64, 0.4], top: [1.1, 0.86, 0.54] },
  straw: { side: [0.56, 0.46, 0.24], top: [0.86, 0.72, 0.36] },
  hanging: { side: [0.26, 0.32, 0.13], top: [0.36, 0.44, 0.17] },
  willow: { side: [0.2, 0.28, 0.1], top: [0.28, 0.38, 0.13] },
  stone: { side: [0.42, 0.44, 0.38], top: [0.5, 0.53, 0.42] },
  "old stone": { side: [0.36, 0.38, 0.33], top: [0.46, 0.48, 0.38] },
  bone: { side: [1.2, 1.12, 0.9], top: [1.6, 1.5, 1.2] },
  "old bone": { side: [0.62, 0.6, 0.44], top: [1.05, 1, 0.76] },
  rag: { side: [0.62, 0.16, 0.1], top: [0.9, 0.24, 0.14] },
  amber: { side: [3.4, 2, 0.6], top: [3.8, 2.5, 0.9] },
  iron: { side: [0.2, 0.21, 0.2], top: [0.4, 0.42, 0.38] },
  hollow: { side: [0.04, 0.045, 0.035], top: [0.04, 0.045, 0.035] },
};

/** A line that hangs between two points. */
function drooping(a: Point, b: Point, sag: number, thick = 0.03): ReturnType<typeof bough> {
  // Six points make five stretches. As t runs from 0 to 1 inclusive, the line begins exactly at a
  // and ends exactly at b, and so meets what it is tied to.
  const line = Array.from({ length: 6 }, (_, i): Point => {
    const t = i / 5;
    // The term 4 * sag * t * (1 - t) is nothing at both ends and would be the full sag at t = 0.5.
    // No point falls there: those at 0.4 and 0.6 reach 0.96 of it, so a sag of 0.2 hangs 0.192
    // below the straight line.
    return [a[0] + t * (b[0] - a[0]), a[1] + t * (b[1] - a[1]) - 4 * sag * t * (1 - t), a[2] + t * (b[2] - a[2])];
  });
  return bough(line, thick, thick, 4);
}

/** A drowned tree on its roots, with moss that hangs from it. */
export const drowned = (high: number, r: number, seed: number, reach: number, lean: number): Upright => ({
  pieces: [
    [stilted(high, r, seed), "wood"],
    [
      strands(
        [
          [0.35, 0.74 * high, 0.2, 0.24 * high],
          [-0.4, 0.68 * high, 0.15, 0.3 * high],
          [0.1, 0.6 * high, 0.32, 0.2 * high],
        ],
        seed,
      ),
      "hanging",
    ],
  ],
  far: [[stilted(high, r, seed, false), "wood"]],
  needles: true,
  ...{ reach, lean, sunk: 0.36 },
});

/**
 * Order matters: the two are taken apart by position further down, the lying trunk first. Its
 * broken ends sit at -1.47 and 1.47, just inside the limb's tips at 1.5, and repeat its
 * thicknesses of 0.3 and 0.2. Whoever moves or thickens the limb must carry them along, or the
 * cuts come loose from the wood.
 */
export const fallenTrunks: readonly Upright[] = [
  {
    pieces: [
      [
        limb(
          [
            [-1.5, 0.2, 0],
            [-0.5, 0.27, 0.1],
            [0.6, 0.27, -0.08],
            [1.5, 0.26, 0.1],
          ],
          0.3,
          0.2,
          7,
          9,
          0.45,
        ),
        "wood",
      ],
      [together(brokenEnd([-1.47, 0.2, 0], 0.3, -1, 5), brokenEnd([1.47, 0.26, 0.1], 0.2, 1, 8)), "cut"],
      [
        limb(
          [
            [-0.4, 0.3, 0.1],
            [-0.1, 0.75, 0.2],
            [0.35, 1.05, 0.1],
          ],
          0.1,
          0.03,
          4,
          5,
          0.3,
        ),
        "wood",
      ],
    ],
    reach: 0,
    solid: [
      [-1.1, 0, 0.32],
      [-0.4, 0.05, 0.32],
      [0.3, 0, 0.3],
      [1, 0, 0.25],
    ],
  },
  { pieces: [[snappedTrunk(1.5, 0.2, 41, 1), "wood"]], reach: 0.25, lean: 0.3, sunk: 0.3 },
];

/** A willow that leans: each of its boughs carries a head of its own, whose twigs hang down in tiers. */
export const willow = (seed: number, high: number, side: 1 | -1): Upright => {
  // The crown stands off the root by 0.45 of the height: 1.485 for a willow of 3.3. With side at
  // -1 that offset is mirrored, while z stays as it is.
  const [x, y] = [0.45 * high * side, high];
  // The first head crowns the tree, the second hangs back towards the root, the third reaches
  // furthest out and is the lowest. For a height of 3.3 and side 1 they come to x of about 1.49,
  // 0.24 and 2.44, at heights of 3.3, 2.64 and 2.24. Boughs and leaves both read this list, so a
  // moved head keeps its bough.
  const heads: readonly (readonly [...Point, reach: number])[] = [
    [x, y, 0, 1.15],
    [x - 1.25 * side, 0.8 * y, -0.35, 0.85],
    [x + 0.95 * side, 0.68 * y, 0.3, 0.8],
  ];
  // The trunk ends and the boughs begin at this one point, which keeps them joined. For a height
  // of 3.3 it is about 0.92 out and 2.05 up.
  const fork: Point = [0.62 * x, 0.62 * y, 0];
  // The middle point blends fork and head. Its shares for x add up to 1, but those for y to 1.04,
  // so a bough arches a little above the straight line: on the way to the top head of a willow of
  // 3.3, that point is 2.93 high.
  const boughs = heads.map(([hx, hy, hz], k) =>
    limb(
      [fork, [0.45 * fork[0] + 0.55 * hx, 0.4 * fork[1] + 0.64 * hy, 0.6 * hz], [hx, hy, hz]],
      0.17,
      0.06,
      seed + k,
      6,
    ),
  );
  // The foot starts 0.4 below the ground, so uneven mud does not bare it, and a little to the side
  // away from the lean, which gives the trunk its bend.
  const trunk = limb(
    [[-0.12 * x, -0.4, 0], [0.05 * x, 0.22 * y, 0.03], [0.34 * x, 0.45 * y, -0.04], fork],
    0.36,
    0.2,
    seed,
    9,
  );
  const stems = together(trunk, ...boughs);
  // A head's reach also scales its count: of 34, the widest asks for about 39 and the smallest for
  // about 27. The seeds do not depend on count, so the near and far crowns start from the same
  // ones.
  const leaves = (count: number) =>
    together(
      ...heads.map(([hx, hy, hz, reach], k) => weeping([hx, hy, hz], reach, 0.62 * hy, seed + k, count * reach)),
    );
  // Both versions share the same stems; the far one saves on leaves, with 14 in place of 34.
  return {
    pieces: [
      [stems, "wood"],
      [leaves(34), "willow"],
    ],
    far: [
      [stems, "wood"],
      [leaves(14), "willow"],
    ],
    needles: true,
    reach: 0.5,
  };
};

/** Somebody left it at its mooring, and never came back. */
const punt = rowingHull();
/** Metres above the ground at which its hull floats. */
export const AFLOAT_AT = 0.4;
/**
 * Hull and wood ride at AFLOAT_AT, but pole, rope and rag have plain heights. A change to that
 * constant would leave the rope's lower end behind at 0.72, so the two must be changed together.
 * AFLOAT knows this boat by identity: a spread copy would not be found in the set.
 */
const boat: Upright = {
  rare: true,
  pieces: [
    [put(punt.hull, 0, AFLOAT_AT, 0), "plank"],
    [put(punt.wood, 0, AFLOAT_AT, 0), "wood"],
    [
      // It goes down into the mud, or the boat would sink to the lowest ground below it, and water stand on its floor.
      bough(
        [
          [-0.2, -0.7, -0.1],
          [-0.42, 1.3, -0.2],
          [-0.65, 2.4, -0.3],
        ],
        0.07,
        0.045,
        6,
      ),
      "wood",
    ],
    [drooping([-0.63, 2.3, -0.3], [1.6, 0.72, 0], 0.2, 0.018), "rope"],
    [
      cloth(
        [
          [-0.6, 2.2, -0.26],
          [-0.15, 1.9, -0.22],
          [0.3, 1.6, -0.18],
        ],
        [
          [-0.48, 1.25, -0.2],
          [-0.12, 1.15, -0.16],
          [0.2, 1.4, -0.14],
        ],
      ),
      "rag",
    ],
  ],
  reach: 0.9,
  sunk: 0,
};

/** Those who have no ground to kneel on have set their saint on stilts. */
const shrine: Upright = {
  rare: true,
  pieces: [
    [
      together(
        bough(
          [
            [-0.5, -0.4, 0.36],
            [-0.42, 1.2, 0.3],
          ],
          0.06,
          0.05,
          5,
        ),
        bough(
          [
            [0.52, -0.4, 0.36],
            [0.42, 1.2, 0.3],
          ],
          0.06,
          0.05,
          5,
        ),
        bough(
          [
            [-0.5, -0.4, -0.36],
            [-0.42, 1.2, -0.3],
          ],
          0.06,
          0.05,
          5,
        ),
        bough(
          [
            [0.52, -0.4, -0.36],
            [0.42, 1.2, -0.3],
          ],
          0.06,
          0.05,
          5,
        ),
        bough(
          [
            [-0.5, 0.35, 0.34],
            [0.46, 0.75, 0.32],
          ],
          0.03,
          0.03,
          4,
        ),
      ),
      "wood",
    ],
    [
      together(
        planks([1.2, 0.07, 0.95, 0, 1.2, 0]),
        planks([0.06, 0.75, 0.6, -0.42, 1.58, -0.06]),
        planks([0.06, 0.75, 0.6, 0.42, 1.58, -0.06]),
        planks([0.86, 0.75, 0.06, 0, 1.58, -0.33]),
      ),
      "plank",
    ],
    [put(thatch(9, [0.8, 0], [0.56, 0.26], [0.3, 0.54], [0.02, 0.8]), 0, 1.86, 0), "straw"],
    [shaggy(2.78, 1.88, 0.98, 5), "straw"],
    [put(boulder(4, 0.12, 0.42, 0.1), 0, 1.24, 0), "stone"],
    [put(boulder(6, 0.08, 0.14, 0.08), 0.26, 1.24, 0.16), "amber"],
    [put(boulder(7, 0.07, 0.1, 0.07), -0.24, 1.24, 0.2), "amber"],
    [drooping([-0.56, 1.16, 0.46], [0.56, 1.16, 0.46], 0.14, 0.015), "rope"],
    [
      strands(
        [
          [-0.2, 1.06, 0.47, 0.35],
          [0.22, 1.06, 0.47, 0.3],
        ],
        5,
        0.07,
      ),
      "rag",
    ],
  ],
  ...{ reach: 1, lean: 0.11 },
};

/** Where each hangs on its cord, and how long it is. */
const BASKETS = [
  [-0.72, 1.6, 0.9],
  [0.05, 1.54, 0.75],
  [0.75, 1.58, 0.92],
] as const;

/** Baskets for eels, hung up to dry. */
const traps: Upright = {
  rare: true,
  pieces: [
    [together(put(post(2.2, 0.075, 0.06), -1.25, 0, 0), put(post(2.05, 0.07, -0.04), 1.25, 0, 0)), "wood"],
    [
      bough(
        [
          [-1.5, 1.98, 0],
          [0, 1.9, 0.02],
          [1.5, 1.96, 0],
        ],
        0.05,
        0.04,
        5,
      ),
      "wood",
    ],
    [
      together(
        ...BASKETS.map(([x, y, long]) =>
          put(thatch(7, [0.2, 0], [0.24, 0.3 * long], [0.2, 0.7 * long], [0.06, long]), x, y - long, 0, [0, x, 0.06]),
        ),
      ),
      "straw",
    ],
    [
      together(
        ...BASKETS.map(([x, y]) =>
          bough(
            [
              [x, y - 0.12, 0],
              [x, 1.96, 0.01],
            ],
            0.026,
            0.026,
            4,
          ),
        ),
      ),
      "rope",
    ],
  ],
  reach: 0.3,
};

/** Where its light falls, one may tread. */
const lamp = (high: number, side: 1 | -1): Upright => {
  // What hangs is measured from this tip, so it follows height and side. For a lamp of 2.7 the tip
  // is at 2.58, the iron runs down to 2.23, and the amber is set at 1.92, between caps at 2.18 and
  // 1.87.
  const end: Point = [0.78 * side, high - 0.12, 0.1];
  return {
    pieces: [
      [
        limb(
          [
            [0, -0.4, 0],
            [-0.08 * side, 0.5 * high, 0],
            [0.05 * side, 0.9 * high, 0.03],
            [0.45 * side, high, 0.08],
            end,
          ],
          0.1,
          0.03,
          4,
          6,
        ),
        "wood",
      ],
      [bough([end, [end[0], end[1] - 0.35, end[2]]], 0.014, 0.014, 3), "iron"],
      [put(boulder(4, 0.13, 0.26, 0.13, 6), end[0], end[1] - 0.66, end[2]), "amber"],
      [put(thatch(6, [0.2, 0], [0.05, 0.14]), end[0], end[1] - 0.4, end[2]), "iron"],
      [put(thatch(6, [0.15, 0], [0.14, 0.05]), end[0], end[1] - 0.71, end[2]), "iron"],
    ],
    reach: 0.2,
  };
};

/** Whoever owed the witch something. */
const boneLine: Upright = {
  pieces: [
    [
      limb(
        [
          [-1.6, -0.4, 0],
          [-1.75, 0.9, 0],
          [-1.5, 1.9, 0.05],
          [-1.62, 2.5, 0.1],
        ],
        0.11,
        0.03,
        3,
        6,
      ),
      "wood",
    ],
    [
      limb(
        [
          [1.6, -0.4, 0],
          [1.7, 0.8, 0],
          [1.52, 1.7, 0.05],
          [1.75, 2.3, 0],
        ],
        0.1,
        0.03,
        8,
        6,
      ),
      "wood",
    ],
    [drooping([-1.55, 2.05, 0.05], [1.56, 1.95, 0.05], 0.36, 0.018), "rope"],
    [
      together(
        ...[-1.05, -0.62, -0.2, 0.3, 0.72, 1.12].map((x, k) => {
          // The rope's own curve, written about its middle: 1.64 at the centre, about 1.8 at x =
          // -1.05. The 2 is the mean of the rope's ends, 0.36 its sag and 1.56 half its span, so
          // they must follow when the rope changes, or the bones hang in the air. The slight slope
          // between the ends is left out, which costs about 0.05 at most.
          const y = 2 - 0.36 * (1 - (x / 1.56) ** 2);
          // Uneven without any chance: the remainder of 0.7 * k gives 0.32, 0.418, 0.376 and so
          // on, below 0.46 throughout.
          const long = 0.32 + 0.14 * ((0.7 * k) % 1);
          return bough(
            [
              [x, y - 0.06, 0.05],
              [x + 0.03, y - 0.5 * long, 0.06],
              [x, y - long, 0.05],
            ],
            0.045,
            0.035,
            5,
          );
        }),
        put(boulder(9, 0.13, 0.2, 0.14), 0.06, 1.2, 0.06),
      ),
      "bone",
    ],
    [
      strands(
        [
          [-0.85, 1.78, 0.05, 0.55],
          [0.52, 1.7, 0.05, 0.6],
        ],
        3,
        0.1,
      ),
      "rag",
    ],
  ],
  reach: 0,
};

/** Its guest was never taken down. */
const gibbet: Upright = (() => {
  // The upright axis of the cage: bars, rings, floor, chain and bones are offset from it. The arm
  // above ends at a plain x of 1.1, and would have to be moved by hand.
  const [x, z] = [1, 0.12];
  // Seven steps of 0.898 come to 6.286, about a full turn, so the bars stand evenly. Another
  // number of bars needs another step.
  const bars = Array.from({ length: 7 }, (_, k) => {
    const [c, s] = [Math.cos(0.898 * k), Math.sin(0.898 * k)];
    // From 0.04 off the axis at the top a bar swells to 0.34 and 0.38, then draws in to 0.28 at
    // its foot. The rings of 0.35 and 0.38, at heights of 2.32 and 1.62, are sized to it and would
    // come loose if these radii changed.
    return bough(
      [
        [x + 0.04 * c, 2.62, z + 0.04 * s],
        [x + 0.34 * c, 2.34, z + 0.34 * s],
        [x + 0.38 * c, 1.6, z + 0.38 * s],
        [x + 0.28 * c, 1.08, z + 0.28 * s],
      ],
      0.022,
      0.022,
      3,
    );
  });
  // The last of the bones runs from inside to about 0.56 off the axis, past the bars at 0.38, so a
  // limb dangles out of the cage.
  return {
    pieces: [
      [
        together(
          limb(
            [
              [0, -0.4, 0],
              [-0.12, 1.2, 0],
              [-0.02, 2.7, 0.03],
              [0.45, 3.15, 0.08],
              [1.1, 3.05, z],
            ],
            0.17,
            0.06,
            4,
            7,
          ),
          bough(
            [
              [-0.06, 1.9, 0],
              [0.55, 3.05, 0.08],
            ],
            0.05,
            0.05,
            5,
          ),
        ),
        "wood",
      ],
      [
        together(
          ...bars,
          bough(
            [
              [x, 3.02, z],
              [x, 2.6, z],
            ],
            0.018,
            0.018,
            3,
          ),
          put(ropeRing(0.38, 0.028), x, 1.62, z),
          put(ropeRing(0.35, 0.028), x, 2.32, z),
          put(boulder(8, 0.3, 0.06, 0.3, 8), x, 1.05, z),
        ),
        "iron",
      ],
      [
        together(
          put(boulder(9, 0.12, 0.19, 0.13), x + 0.04, 1.86, z + 0.1),
          put(ribs(4, 0.34, 0.3, 0.14, 0.03), x, 1.5, z, [0, 0, 1.5]),
          bough(
            [
              [x + 0.1, 1.75, z + 0.1],
              [x + 0.3, 1.45, z + 0.36],
              [x + 0.26, 1, z + 0.5],
            ],
            0.035,
            0.025,
            4,
          ),
        ),
        "bone",
      ],
      [
        strands(
          [
            [x - 0.12, 1.7, z + 0.2, 0.75],
            [x + 0.15, 1.5, z + 0.25, 0.6],
          ],
          6,
          0.1,
        ),
        "rag",
      ],
    ],
    rare: true,
    reach: 0.3,
  };
})();

/** What lies in water, wherever it is set down. */
export const AFLOAT: ReadonlySet<Upright> = new Set([boat]);

/** Nobody has set them up. */
export const stones: Upright = {
  pieces: [
    [put(overgrown(boulder(3, 0.8, 1.05, 0.6, 9), 3), -0.2, 0, -0.2), "old stone"],
    [put(overgrown(boulder(7, 0.5, 0.75, 0.42, 8), 7), -1.2, 0, -0.1, [0, 0.7, 0.1]), "old stone"],
  ],
  ...{ reach: 0.8, sunk: 0.28, faceless: true },
};

/**
 * Several scenes share this one object, so a change to it shows in all of them. Its slabs are
 * boulders far thinner than high, 0.17 against 1.3.
 */
const grave: Upright = {
  pieces: [
    [put(overgrown(boulder(11, 0.46, 1.3, 0.17, 8), 11), 0, 0, 0, [-0.12, 0, 0.12]), "stone"],
    [put(overgrown(boulder(15, 0.36, 0.85, 0.15, 8), 15), 1, 0, 0.3, [-0.3, 0.2, -0.24]), "stone"],
    [put(boulder(6, 0.07, 0.16, 0.07), 0.35, 0, 0.5), "amber"],
  ],
  reach: 0.4,
};

/**
 * The moss goes by shares of the height, so here it starts at about 2.15, 1.97 and 1.74. The far
 * version is made without it.
 */
const dead = drowned(2.9, 0.2, 5, 0.7, 0.1);
/**
 * The cast promises two entries where the type admits any number, so the compiler would not notice
 * a shorter or reordered list.
 */
const [log, snag] = fallenTrunks as [Upright, Upright];

const old = willow(8, 3.3, 1);

/**
 * Of the kinds given, the first alone is read, and an empty list throws at once. The first four
 * scenes are full ones, their tallest things near z = -2; the last four set one thing at the
 * middle and one companion beside it. Boat, log, snag and grave are the same objects throughout,
 * while lamps and the small willow are made anew with each call.
 */
export const swampScenes = ([stilts]: readonly UprightKind[]): readonly Scene[] => [
  // A wood that drowned, and willows that did not.
  [
    [landmark(stilts!.tall[0]!), 0.3, -2.2, 1.2],
    [stones, -3, -0.8],
    [dead, 3, -0.9, 0.9],
    [log, -0.2, 0.9, 1.1],
    [snag, 2.4, 1.4],
  ],
  [
    [landmark(old), 0.3, -2, 1.1],
    [snag, -2.9, -0.6, 1.25],
    [dead, 3.2, -0.6],
    [log, 0.4, 0.9, 0.9, 0.4],
    [grave, -1.9, 1.9, 0.9],
  ],
  // A landing where people still fish, and a yard where they lie.
  [
    [shrine, -1.4, -2, 1.15],
    [lamp(2.7, 1), 1.1, -2.2],
    [traps, 2.9, -0.7],
    [log, -1.3, 1, 0.9, 0.15],
    [boat, 2.6, 2.1, 0.95, 0.2],
  ],
  [
    // Nothing tall beside it: one would see its cage through boughs.
    [gibbet, 0, -2, 1.15],
    [snag, -2.9, -0.2],
    [boneLine, 3.4, -2.1],
    [grave, 1.7, -0.6],
    [grave, -0.6, 0.4, 0.85, 0.4],
    [grave, 2.4, 1, 1.1, -0.3],
  ],
  [
    [boat, 0, 0, 1, 0.25],
    [lamp(2.3, -1), 2.2, -0.6],
  ],
  [
    [traps, 0, 0],
    [log, -1.6, 1.3, 0.8],
  ],
  [
    [landmark(willow(3, 2.7, -1)), 0, 0],
    [log, 1.6, 0.9, 0.8, 0.4],
  ],
  [
    [dead, 0, 0],
    [grave, 1.9, 0.5],
  ],
];
