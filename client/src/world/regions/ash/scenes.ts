/** Who came through the ash heath before the fire, and what it has left of them. */
import type { BufferGeometry } from "three";
import { turned } from "../../../render/geometry/round-shapes";
import { flames, OWN } from "../flames";
import { vault, wall } from "../masonry";
import type { Tone, Upright } from "../near-things";
import { firelight } from "../on-the-ground";
import type { Scene } from "../set-pieces";
import { bough, chunk, cloth, hanging, planks, post, put, ropeRing, sewnStar, thatch, together } from "../set-shapes";
import { beastBones } from "../skeleton";
import { landmark, type UprightKind } from "../threes";
import { charredTrunk, embers } from "./charred";

/**
 * Each key is the name a form puts beside a geometry in its `pieces`, as in `[footing(), "wall"]`.
 * Those names are plain strings to the compiler, so it does not report a misspelt one: rename a
 * key here and in every form that uses it together. Channels are not limited to 0 to 1; the red of
 * `glow` is 3.4 on the sides and 3.6 on top. The three tones with `drift` have equal `side` and
 * `top`, so their colour does not depend on which way a face points. `own` is for what
 * `charredTrunk`, `embers` and `flames` return, and takes its tone from `flames`.
 */
export const HEATH_TONES: { readonly [name: string]: Tone } = {
  charred: { side: [0.2, 0.175, 0.17], top: [0.4, 0.355, 0.34] },
  glow: { side: [3.4, 1, 0.24], top: [3.6, 1.2, 0.3] },
  bone: { side: [1.05, 0.94, 0.82], top: [1.6, 1.46, 1.28] },
  iron: { side: [0.26, 0.23, 0.23], top: [0.6, 0.54, 0.5] },
  brass: { side: [0.75, 0.5, 0.22], top: [1.5, 1.05, 0.5] },
  singed: { side: [0.62, 0.24, 0.15], top: [0.82, 0.33, 0.2] },
  wall: { side: [0.5, 0.445, 0.44], top: [0.62, 0.55, 0.525] },
  ochre: { side: [0.85, 0.52, 0.2], top: [1.15, 0.74, 0.3] },
  light: { side: [2.4, 0.95, 0.3], top: [2.4, 0.95, 0.3], drift: true },
  shield: { side: [0.5, 0.13, 0.1], top: [0.72, 0.17, 0.12] },
  own: OWN,
  "ember light": { side: [2.1, 0.42, 0.12], top: [2.1, 0.42, 0.12], drift: true },
  "contact shade": { side: [0.15, 0.135, 0.135], top: [0.15, 0.135, 0.135], drift: true },
};

/** Pilgrims hung a light on it. It still burns, though nobody knows who fills it. */
const pilgrimsPole: Upright = {
  pieces: [
    [
      together(
        put(post(2.35, 0.09, 0.04), 0, 0, 0),
        bough(
          [
            [-0.78, 2.04, 0.08],
            [0, 2.06, 0],
            [0.4, 2.08, 0.05],
            [0.78, 2, 0.08],
          ],
          0.05,
          0.03,
          5,
        ),
        bough(
          [
            [0.05, 1.45, 0],
            [0.4, 2.02, 0.05],
          ],
          0.035,
          0.03,
          4,
        ),
      ),
      "charred",
    ],
    [
      together(
        bough(
          [
            [0.7, 2, 0.08],
            [0.7, 1.72, 0.08],
          ],
          0.012,
          0.012,
          3,
        ),
        // What the bells hang from.
        ...[-0.34, -0.66].map((x) =>
          bough(
            [
              [x, 2.08, 0.06],
              [x, 1.9, 0.07],
            ],
            0.03,
            0.03,
            4,
          ),
        ),
        put(thatch(6, [0.17, 0], [0.05, 0.13], [0.01, 0.14]), 0.7, 1.64, 0.08),
        put(thatch(6, [0.01, 0], [0.14, 0.01], [0.13, 0.05]), 0.7, 1.32, 0.08),
      ),
      "iron",
    ],
    [put(thatch(6, [0.09, 0], [0.12, 0.14], [0.08, 0.28]), 0.7, 1.36, 0.08), "glow"],
    [firelight(1.8, 0.7, 0.5), "light"],
    [
      together(
        put(thatch(7, [0.15, 0], [0.1, 0.1], [0.07, 0.2], [0.01, 0.24]), -0.34, 1.74, 0.06),
        put(thatch(7, [0.12, 0], [0.08, 0.08], [0.06, 0.16], [0.01, 0.2]), -0.66, 1.79, 0.08),
      ),
      "brass",
    ],
    [
      cloth(
        [
          [-0.04, 1.75, 0.1],
          [0.14, 1.75, 0.1],
        ],
        [
          [-0.24, 1.1, 0.14],
          [0.02, 0.92, 0.16],
        ],
      ),
      "singed",
    ],
  ],
  reach: 0.3,
};

/** What is left of a watch's tower: its foot, and the post of its stair. */
const towerStump: Upright = {
  built: true,
  pieces: [
    [
      vault(
        33,
        [0, 1, 2, 3, 4, 5, 6].map((k) => [1.22 - 0.02 * k, 0.36 * k - 0.15] as const),
        (a, k) => k < 1 || (Math.cos(a) < 0.72 && 1.25 - 0.42 * k + 1.6 * Math.cos(a - 2.5) > -0.6),
        0.34,
      ),
      "wall",
    ],
    [
      together(
        put(post(2.5, 0.11, 0.04), 0.1, 0, -0.1),
        ...[0, 1, 2, 3, 4].map((k) =>
          put(planks([0.72, 0.09, 0.26, 0.4, 0, 0]), 0.1, 0.25 + 0.32 * k, -0.1, [0, 0.3 + 0.62 * k, 0]),
        ),
      ),
      "charred",
    ],
  ],
  reach: 1.35,
};

/** A smith's hearth and his anvil. Nobody has put out the fire. */
const smithy: Upright = {
  rare: true,
  built: true,
  pieces: [
    [
      together(
        wall(41, 1.7, [0.9, 1.8, 2.1, 1.5], 0.45).translate(-0.3, 0, -0.75),
        wall(43, 1.5, [0.6, 0.6, 0.6], 0.9).translate(-0.35, 0, -0.15),
        wall(45, 0.7, [0.9, 0.6], 0.35)
          .rotateY(0.5 * Math.PI)
          .translate(-1.2, 0, -0.2),
      ),
      "wall",
    ],
    [put(post(0.5, 0.26, 0, 8), 1.15, 0, 0.45), "charred"],
    [
      planks(
        [0.52, 0.16, 0.26, 1.15, 0.78, 0.45],
        [0.26, 0.2, 0.18, 1.15, 0.62, 0.45],
        [0.22, 0.1, 0.14, 1.5, 0.8, 0.45],
        [0.4, 0.06, 0.06, 1.1, 0.9, 0.5],
      ),
      "iron",
    ],
    [put(embers(17, 0.5, 0.1).scale(1, 1, 0.6), -0.35, 0.5, -0.1), "own"],
    [flames(0.62, [-0.35, 0.55, -0.02], 7), "own"],
    [firelight(2, 0.1, 0.8), "light"],
  ],
  reach: 1.2,
};

/** A host's banner, planted among stones: a pale star on its cloth, which the fire has frayed. */
const hung = [
  [
    [-0.5, 2.6, 0.08],
    [0, 2.56, 0.11],
    [0.56, 2.58, 0.08],
  ],
  [
    [-0.56, 0.98, 0.24],
    [-0.02, 0.86, 0.32],
    [0.52, 0.98, 0.24],
  ],
] as const;
/**
 * Four stones round the origin, where a form's shaft meets the ground. Each stands 0.22 from the
 * middle: the first, at angle 0.3, lands at x 0.21 and z 0.065, the third, at angle 3, at x -0.218
 * and z 0.031. The angles lie 1.3 to 1.4 apart, but about 2.2 from the last round to the first, so
 * the ring has one wider gap. Seeds 70 to 73 give each stone its own. This is a function so that
 * `banner` and `lances` each get a geometry of their own instead of sharing one.
 */
const footing = (): BufferGeometry =>
  together(
    ...[0.3, 1.7, 3, 4.4].map((a, k) => put(chunk(70 + k, 0.22, 0.26), 0.22 * Math.cos(a), 0, 0.22 * Math.sin(a))),
  );

/**
 * The cloth and the star both take their shape from `hung`, so the star stays on the cloth only
 * while both get the same edges; move the banner by changing `hung`, not one of the two calls. The
 * crossbar is separate and has to be moved by hand. It runs from x -0.68 to 0.76, past the cloth's
 * upper corners at -0.5 and 0.56, and its z of 0.03 to 0.05 keeps it behind the upper edge at 0.08
 * to 0.11. The lower edge swings forward, to z 0.32 in the middle.
 */
const banner: Upright = {
  pieces: [
    [
      together(
        put(post(2.9, 0.075, 0.015), 0, 0, 0),
        bough(
          [
            [-0.68, 2.62, 0.03],
            [0.04, 2.66, 0.05],
            [0.76, 2.6, 0.03],
          ],
          0.045,
          0.04,
          5,
        ),
      ),
      "charred",
    ],
    [cloth(...hung, { torn: 0.22 }), "shield"],
    [sewnStar(hanging(...hung), 0.5, 0.42, 4, 0.4, 0.13), "bone"],
    [footing(), "wall"],
  ],
  reach: 0.35,
};

/** The upper and the lower edge of the pennant on a lance. */
const PENNANT = [
  [
    [0.16, 2.6, 0.02],
    [0.6, 2.5, 0.1],
    [1.1, 2.56, 0.04],
  ],
  [
    [0.12, 2.14, 0.03],
    [0.6, 2.06, 0.16],
    [1.05, 2.2, 0.08],
  ],
] as const;

/** Lances that nobody came back for, with a pennant on one, and a shield leaning on them. */
const lances: Upright = {
  pieces: [
    [
      together(
        put(post(2.7, 0.05, 0.1), -0.1, 0, 0),
        put(post(2.2, 0.05, -0.16), 0.35, 0, -0.1),
        put(post(1.2, 0.05, 0.3), -0.5, 0, 0.1),
      ),
      "charred",
    ],
    [cloth(...PENNANT, { notch: 0.35 }), "ochre"],
    [sewnStar(hanging(...PENNANT), 0.32, 0.5, 4, 0.17, 0.06), "bone"],
    [put(thatch(14, [0.46, 0], [0.4, 0.06], [0.01, 0.12]), 0.05, 0.36, 0.4, [1.05, -0.2, 0]), "shield"],
    [
      together(
        put(ropeRing(0.46, 0.045), 0.05, 0.36, 0.4, [1.05, -0.2, 0]),
        put(thatch(7, [0.13, 0], [0.1, 0.07], [0.01, 0.1]), 0.07, 0.42, 0.52, [1.05, -0.2, 0]),
        put(thatch(5, [0.06, 0], [0.05, 0.12], [0.004, 0.32]), 0.17, 2.68, 0),
        put(thatch(5, [0.06, 0], [0.05, 0.12], [0.004, 0.32]), 0, 2.18, -0.1),
      ),
      "iron",
    ],
    [footing(), "wall"],
  ],
  reach: 0.5,
};

/** A giant that burns inside. */
const giant: Upright = {
  pieces: [
    [charredTrunk(23, 3.7, 0.5), "own"],
    [firelight(1.5, 0, 0.3), "ember light"],
    [
      together(
        ...[0.5, 1.7, 2.9, 4.2, 5.4].map((a, k) => {
          // `c` and `s` give the direction in which a root leaves the trunk, and `far` is how far
          // from the axis it ends. The remainder of `k` makes the lengths alternate: roots 0, 2
          // and 4 end at 1.15, roots 1 and 3 at 1.35. With five roots the last and the first are
          // neighbours of equal length, so only the uneven angles tell those two apart.
          const [c, s, far] = [Math.cos(a), Math.sin(a), 1.15 + 0.2 * (k % 2)];
          // A root starts 0.34 from the axis at height 0.46, drops to 0.1 at 0.66, and ends at
          // -0.16, below the form's foot, so that its tip goes into the ground instead of lying on
          // it. Only the last point is turned by a further 0.2 radians, which bends each root the
          // same way round the trunk. For the first, at angle 0.5, the points are about (0.30,
          // 0.46, 0.16), (0.58, 0.1, 0.32) and (0.88, -0.16, 0.74). The limbs after these roots
          // are written out point by point, since they follow no such ring.
          return bough(
            [
              [0.34 * c, 0.46, 0.34 * s],
              [0.66 * c, 0.1, 0.66 * s],
              [far * Math.cos(a + 0.2), -0.16, far * Math.sin(a + 0.2)],
            ],
            0.17,
            0.05,
            6,
          );
        }),
        bough(
          [
            [0.2, 2, 0],
            [0.95, 2.5, 0.15],
            [1.35, 3.2, 0.1],
            [1.75, 3.5, 0.2],
          ],
          0.17,
          0.05,
          6,
        ),
        bough(
          [
            [-0.2, 1.5, 0.1],
            [-0.85, 1.9, 0.3],
            [-1.05, 2.3, 0.35],
          ],
          0.14,
          0.07,
          6,
        ),
        bough(
          [
            [0.9, 2.45, 0.15],
            [1.35, 2.5, 0.5],
            [1.6, 2.8, 0.6],
          ],
          0.08,
          0.03,
          5,
        ),
      ),
      "charred",
    ],
  ],
  reach: 0.75,
};

/** A trunk that fell before it burnt through, with a bough. */
const log: Upright = {
  pieces: [
    [
      together(
        bough(
          [
            [-1.35, 0.2, 0.16],
            [-0.5, 0.22, -0.08],
            [0.4, 0.14, 0.08],
            [1.3, 0.1, -0.1],
          ],
          0.27,
          0.16,
          7,
        ),
        put(turned(7, 2, [0.27, -0.03], [0.22, 0.03], [0.002, 0.01]), -1.35, 0.2, 0.16, [0, -0.2, 0.5 * Math.PI]),
        put(turned(7, 2, [0.16, -0.03], [0.1, 0.12], [0.002, 0.16]), 1.3, 0.1, -0.1, [0, 0.2, -0.5 * Math.PI]),
        bough(
          [
            [0.5, 0.2, 0],
            [0.95, 0.3, -0.4],
            [1.3, 0.3, -0.6],
          ],
          0.08,
          0.03,
          5,
        ),
      )
        .scale(0.72, 1, 1)
        .translate(0, -0.02, 0),
      "charred",
    ],
  ],
  reach: 0,
};

/**
 * Only the first kind is used, and it must bring at least three `tall`, two `leaning` and two
 * `fallen` forms. The `!` marks check nothing at run time: an empty list throws at the first
 * `slabs!.tall`, and a shorter `tall` hands `undefined` on to `landmark`. An entry is a form with
 * its place, then an optional size and an optional turn, so a turn cannot be given without a size.
 * A scene has at most one `landmark`, as its first entry; the last three scenes are pairs without
 * one. `giant` and `log` recur as the same objects, so changing one changes every scene that has
 * it.
 */
export const heathScenes = ([slabs]: readonly UprightKind[]): readonly Scene[] => [
  // What the heath did by itself: a crown of columns, and a wood that burnt where it stood.
  [
    [landmark(slabs!.tall[1]!), 0.2, -2.2, 1.3],
    [slabs!.tall[0]!, -2.9, -0.7, 1.1],
    [slabs!.leaning[0]!, 2.7, -1, 1.2],
    [slabs!.leaning[1]!, -0.9, 1, 0.9],
    [slabs!.fallen[1]!, 2.5, 1.1],
    [slabs!.fallen[0]!, -3.4, 1.9, 0.8],
  ],
  [
    [landmark(slabs!.tall[2]!), 0.9, -2, 1.35],
    [slabs!.leaning[1]!, -2, -1.8, 1.3],
    [giant, -3.3, 0.4, 0.8, 2.4],
    [slabs!.leaning[0]!, 3.4, 0.4],
    [slabs!.fallen[0]!, 0.1, 1.2],
  ],
  [
    [landmark(giant), 0.2, -2.1, 1.25],
    [giant, -2.9, -0.8, 0.9, 2],
    [giant, 2.9, -0.6, 0.72, 4],
    [log, -0.8, 0.9, 1.1],
    [log, 2, 1.9, 0.75, 2.2],
  ],
  // And whom it met.
  [
    [landmark(towerStump), 0.2, -1.9, 1.2],
    [giant, -3.1, -1.5, 0.85, 1],
    [slabs!.leaning[1]!, 3.3, -0.8],
    [log, -1.9, 0.9, 0.9, 0.4],
    [slabs!.fallen[1]!, 1.7, 1.1, 0.7],
  ],
  [
    [landmark(slabs!.tall[0]!), 0, -1.9, 1.35],
    [slabs!.leaning[0]!, 2.2, -1.3, 1.3],
    [lances, -2.9, -0.4, 1.1],
    [slabs!.fallen[0]!, 0.7, 1.1],
  ],
  [
    [smithy, -0.3, -1.6, 1.15],
    [giant, 3, -1.9, 0.9, 2],
    [slabs!.leaning[0]!, -3.5, -1.1],
    [log, 1.9, 0.9, 0.8, 0.3],
    [slabs!.fallen[1]!, -1.8, 1.2, 0.7],
  ],
  [
    [beastBones("aurochs"), 0, -1.4, 1.1, 0.2],
    [banner, 3.6, -1.9, 1.1],
    [slabs!.leaning[0]!, -4.3, -1.7, 1.1],
    [slabs!.fallen[1]!, -2, 1.4, 0.9],
  ],
  [
    [landmark(pilgrimsPole), 0.6, -1.3, 1.2],
    [slabs!.tall[1]!, -1.9, -1.9, 1.15],
    [slabs!.leaning[1]!, 3, -1.1, 1.2],
    [slabs!.fallen[0]!, -0.6, 1.1, 0.9],
    [log, 2.6, 0.9, 0.8, 0.2],
  ],
  [
    [giant, 0.3, -0.6],
    [log, -1.2, 0.9],
  ],
  [
    [slabs!.leaning[0]!, 0.8, -0.6, 1.35],
    [giant, -1.6, -0.4, 0.62, 2.6],
  ],
  [
    [slabs!.leaning[1]!, -0.6, -0.5, 1.5],
    [log, 1.2, 0.9, 0.9, 2.5],
  ],
];
