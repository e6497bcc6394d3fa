/** What the sea has thrown on the coast, and what its people have hung up, turned over and forgotten there. */

import { embers } from "../ash/charred";
import { cottage } from "../cottage";
import { flames, OWN } from "../flames";
import { drystone } from "../masonry";
import { PANE, type Tone, type Upright } from "../near-things";
import { firelight } from "../on-the-ground";
import type { Scene } from "../set-pieces";
import {
  bough,
  chunk,
  cloth,
  hanging,
  loose,
  planks,
  post,
  put,
  ropeRing,
  sewnStar,
  thatch,
  together,
} from "../set-shapes";
import { beastBones } from "../skeleton";
import { beachedBoat, shipsBow, upturnedBoat } from "./hulls";

/**
 * Shapes name their tone by these keys as plain strings, and the index signature takes any name,
 * so the type checker won't catch a misspelt or renamed key; rename a key only together with its
 * uses. The side and top triples differ where a thing should read as lit from above: fish goes
 * from 1.5 to 2.2 in its first number. "contact shade" and "light" carry the same triple twice, so
 * they look alike from every direction, and these two also set drift. Numbers above 1 are meant,
 * as the 2.7 of "light" shows, so don't clamp them.
 */
export const COAST_TONES: { readonly [name: string]: Tone } = {
  "contact shade": { side: [0.12, 0.105, 0.085], top: [0.12, 0.105, 0.085], drift: true },
  pane: PANE,
  bleached: { side: [0.85, 0.79, 0.68], top: [1.4, 1.32, 1.16] },
  bone: { side: [1.25, 1.2, 1.05], top: [1.75, 1.7, 1.55] },
  hemp: { side: [1.1, 0.92, 0.62], top: [1.4, 1.18, 0.82] },
  signal: { side: [1.3, 0.3, 0.18], top: [1.6, 0.44, 0.28] },
  rust: { side: [0.36, 0.26, 0.22], top: [0.62, 0.44, 0.36] },
  basalt: { side: [0.4, 0.4, 0.4], top: [0.8, 0.79, 0.74] },
  tar: { side: [0.2, 0.19, 0.19], top: [0.42, 0.4, 0.4] },
  planks: { side: [0.6, 0.52, 0.44], top: [0.98, 0.87, 0.74] },
  fish: { side: [1.5, 1.28, 1], top: [2.2, 1.9, 1.5] },
  fire: OWN,
  light: { side: [2.7, 1.35, 0.6], top: [2.7, 1.35, 0.6], drift: true },
};

/**
 * Each call goes to loose again and nothing is kept here, so two scenes with equal arguments don't
 * share a stone through this function. The seeds 9, 10 and 13 come back across the scenes with
 * sizes of their own: seed 9 stays at 0.95 by 0.95, while seed 10 appears at 0.5 by 0.4 and at 0.6
 * by 0.5. It must stay above places, which calls it while the module loads.
 */
const black = (seed: number, wide: number, high: number): Upright => loose("basalt", seed, wide, high);

/** A sail hangs over a rail to dry. */
const sailRack: Upright = {
  built: true,
  pieces: [
    [
      together(
        put(post(2.05, 0.09, 0.05), -1.2, 0, 0),
        put(post(2, 0.09, -0.04), 1.2, 0, 0),
        bough(
          [
            [-1.4, 1.88, 0.04],
            [0, 1.8, 0.06],
            [1.4, 1.9, 0.04],
          ],
          0.055,
          0.05,
          5,
        ),
        bough(
          [
            [-1.15, 1.1, 0],
            [-1.5, 0, -0.75],
          ],
          0.05,
          0.05,
          4,
        ),
        bough(
          [
            [1.15, 1.1, 0],
            [1.5, 0, -0.75],
          ],
          0.05,
          0.05,
          4,
        ),
      ),
      "bleached",
    ],
    [
      cloth(
        [
          [-1.05, 1.95, 0.1],
          [0, 1.88, 0.12],
          [1.05, 1.96, 0.1],
        ],
        [
          [-0.95, 0.62, 0.3],
          [0.1, 0.5, 0.42],
          [1, 0.7, 0.3],
        ],
      ),
      "hemp",
    ],
  ],
  reach: 1.1,
};

/** A herring, split and hung by its tail. */
const herring = (x: number, y: number, z: number, k: number) =>
  together(
    put(thatch(5, [0.01, -0.56], [0.1, -0.42], [0.115, -0.28], [0.03, -0.08], [0.02, 0]).scale(1, 1, 0.4), x, y, z, [
      -0.12,
      0,
      0.08 * ((k % 3) - 1),
    ]),
    planks([0.17, 0.07, 0.03, x, y - 0.04, z]),
  );

/** Two rods of fish in the smoke of a small fire, under a roof of old planks. */
const smokery: Upright = {
  rare: true,
  built: true,
  pieces: [
    [
      together(
        ...[-1.3, 1.3].flatMap((x) => [
          put(post(1.9, 0.1, -0.03 * x), x, 0, 0.35),
          put(post(2.35, 0.1, -0.03 * x), x, 0, -0.75),
        ]),
      ),
      "bleached",
    ],
    [
      together(
        ...[0, 1, 2, 3, 4].map((k) =>
          put(
            planks([3 + 0.2 * Math.sin(4 * k), 0.06, 0.2, 0, 0, 0]),
            0.1 * Math.sin(7 * k),
            2.52 - 0.066 * k,
            -1.12 + 0.21 * k,
            [0.32, 0.02 * (k % 3) - 0.02, 0],
          ),
        ),
      ),
      "planks",
    ],
    [
      together(
        ...[1.85, 1.2].map((y, k) =>
          bough(
            [
              [-1.5, y, 0.42 + 0.4 * k],
              [0, y - 0.04, 0.44 + 0.4 * k],
              [1.5, y, 0.42 + 0.4 * k],
            ],
            0.05,
            0.05,
            4,
          ),
        ),
        ...[-1.3, 1.3].map((x) => put(post(1.25, 0.07), x, 0, 0.82)),
      ),
      "tar",
    ],
    [
      together(
        ...Array.from({ length: 7 }, (_, k) => herring(0.36 * k - 1.08, 1.82, 0.46, k)),
        ...Array.from({ length: 6 }, (_, k) => herring(0.38 * k - 0.95, 1.16, 0.86, k + 1)),
      ),
      "fish",
    ],
    [
      together(
        ...[0, 1, 2, 3, 4, 5, 6].map((k) =>
          put(chunk(40 + k, 0.2, 0.2), 0.5 * Math.cos(0.9 * k), 0.06, 1.55 + 0.36 * Math.sin(0.9 * k)),
        ),
      ),
      "basalt",
    ],
    [flames(0.75, [0, 0.08, 1.58]), "fire"],
    [firelight(1.8, 0, 1.6), "light"],
  ],
  reach: 1.25,
  solid: [
    [-0.75, 0.1, 0.85],
    [0.75, 0.1, 0.85],
  ],
};

/** It tells ships where the rocks are. */
const beacon: Upright = {
  rare: true,
  pieces: [
    [drystone(51, 1.02, 1.3), "basalt"],
    [
      together(
        ropeRing(0.38, 0.05, 1.3),
        ropeRing(0.54, 0.055, 1.78),
        ...[0, 1, 2, 3, 4, 5, 6, 7].map((k) => {
          // Eight steps of 0.785, about π/4, close the circle, so the number of bars and the step
          // must change together. Each bar leans outward as it rises: 0.3 from the middle at
          // height 1.2, 0.44 at 1.5 and 0.58 at 1.92. The two rings, 0.38 at height 1.3 and 0.54
          // at 1.78, follow that slope; a new slope needs new rings, or they come away from the
          // bars. The embers are lifted to 1.5, the height of the middle points.
          const [c, s] = [Math.cos(0.785 * k), Math.sin(0.785 * k)];
          return bough(
            [
              [0.3 * c, 1.2, 0.3 * s],
              [0.44 * c, 1.5, 0.44 * s],
              [0.58 * c, 1.92, 0.58 * s],
            ],
            0.04,
            0.03,
            4,
          );
        }),
      ),
      "rust",
    ],
    [
      together(
        ...[0.2, 1.3, 2.3].map((a) => put(planks([0.95, 0.13, 0.14, 0, 0, 0]), 0, 1.5 + 0.06 * a, 0, [0.1, a, 0.08])),
      ),
      "tar",
    ],
    [embers(9, 0.42, 0.2).translate(0, 1.5, 0), "fire"],
    [flames(1.7, [0, 1.56, 0.1], 3), "fire"],
    [firelight(3.4, 0, 0.6), "light"],
  ],
  reach: 0.85,
};

/**
 * One object serves several scenes here and the strand as well, so a change to its shape or reach
 * shows in all of them; size and turn are given where it is placed. The trunk thickens from 0.13
 * to 0.27 toward the end that carries the roots. The branches start on points of the wood: one at
 * x -0.4 and one at -1.1 on the trunk's line, and one at -0.62 beside the first branch, from which
 * it forks. Move the trunk's points and these starts must move too, or the branches float.
 */
export const driftwood: Upright = {
  pieces: [
    [
      together(
        bough(
          [
            [-1.9, 0.25, 0.2],
            [-0.5, 0.4, 0],
            [0.7, 0.5, 0],
            [1.4, 0.6, -0.1],
          ],
          0.13,
          0.27,
          7,
        ),
        ...[0.3, 1.3, 2.3, 3.6, 4.9].map((a, k) => {
          // The angle a goes round the trunk's axis, so its sine lifts a root and its cosine moves
          // it along z. For a = 1.3 the tip stands at about y = 0.75 + 1.05 * 0.96 = 1.76; for a =
          // 4.9 the sine is -0.98 and the tip ends near -0.28, under the foot of the piece. The
          // steps between angles are uneven, which keeps the roots from looking like spokes. They
          // start at x = 1.35, just short of the trunk's end at 1.4, so their joints are hidden in
          // the thick wood. The tips step forward from 1.5 to 1.9.
          const [c, s] = [Math.cos(a), Math.sin(a)];
          return bough(
            [
              [1.35, 0.6 + 0.15 * s, 0.15 * c],
              [1.6, 0.65 + 0.65 * s, 0.6 * c],
              [1.5 + 0.1 * k, 0.75 + 1.05 * s, 0.95 * c],
            ],
            0.12,
            0.025,
            4,
          );
        }),
        bough(
          [
            [-0.4, 0.4, 0],
            [-0.7, 1.05, 0.1],
            [-0.5, 1.6, 0.05],
          ],
          0.1,
          0.03,
          5,
        ),
        bough(
          [
            [-0.62, 0.95, 0.1],
            [-1.05, 1.3, 0.2],
            [-1.2, 1.75, 0.15],
          ],
          0.06,
          0.015,
          4,
        ),
        bough(
          [
            [-1.1, 0.33, 0.1],
            [-1.4, 0.7, 0.4],
            [-1.75, 0.85, 0.4],
          ],
          0.06,
          0.02,
          4,
        ),
      ),
      "bleached",
    ],
  ],
  reach: 0.8,
};

/** The upper and the lower edge of the landing's pennant. */
const PENNANT = [
  [
    [0.11, 2.18, 0.02],
    [0.45, 2.12, 0.1],
    [0.85, 2.18, 0.05],
  ],
  [
    [0.09, 1.78, 0.02],
    [0.43, 1.74, 0.13],
    [0.71, 1.94, 0.05],
  ],
] as const;

/** A pennant marks where boats land; a rope lies ready at its foot. */
const landing: Upright = {
  pieces: [
    [together(ropeRing(0.36, 0.055, 0.04, 0), ropeRing(0.28, 0.055, 0.12, 0), ropeRing(0.33, 0.055, 0.2, 0)), "hemp"],
    [post(2.2, 0.05, 0.05), "tar"],
    [cloth(...PENNANT, { notch: 0.3 }), "signal"],
    [sewnStar(hanging(...PENNANT), 0.3, 0.5, 5, 0.13, 0.055), "bleached"],
  ],
  reach: 0.4,
};

/**
 * The keys are parts of the cottage and the values are names of tones, not colours. Apart from its
 * spelling it has nothing to do with driftwood, the trunk above: only the hut reads this one.
 */
const DRIFTWOOD = { wall: "planks", frame: "wood", roof: "rope", ridge: "wood", door: "float" };
/**
 * Built once as the module loads, and it must stay above places, which reads it at once; below it,
 * the load would stop with a ReferenceError. If wide runs along x about the middle, the hut at x =
 * -0.4 ends at -0.4 + 1.95 = 1.55. The driftwood at 3.9 reaches back to about 3.9 - 1.9 * 0.9 =
 * 2.2 before it is turned, so little room is left for a wider hut.
 */
const fishersHut = cottage({ wide: 3.9, deep: 2.9, wall: 1.8, tones: DRIFTWOOD });

/** Where people of the coast live and work: each place has a trade of its own. */
const places: readonly Scene[] = [
  // A fisherman's hut, and his boat.
  [
    [fishersHut, -0.4, -2.2],
    [beachedBoat, -4.6, 0.8, 1.1, 0.5],
    [landing, 2.4, 1.2, 1.1],
    [driftwood, 3.9, -1.4, 0.9, 0.4],
    [black(10, 0.5, 0.4), -2.2, 2.1],
  ],
  // Herrings are smoked here.
  [
    [smokery, -1.9, -1.5, 1.15],
    [smokery, 1.6, -1.9, 1.05, -0.2],
    [driftwood, -0.5, 1.9, 1, 0.1],
    [black(13, 0.55, 0.42), 3.4, -0.2],
    [black(9, 0.95, 0.95), -4.2, -0.4],
  ],
  // A ship that came in with a storm.
  [
    [shipsBow, -0.4, -1.4, 1.35, -0.12],
    [driftwood, 3.6, 0.2, 1.15, 0.5],
    [black(10, 0.6, 0.5), -3.3, 0.3],
    [black(9, 0.95, 0.95), -4.1, -1.1],
    [black(13, 0.55, 0.42), 1.3, 1.8],
  ],
];

/** What lies between them: one thing at a time, so that no two places look alike. */
export const coastScenes = (): readonly Scene[] => [
  ...places,
  [[beastBones(), 0, -0.3, 1.1, -0.2]],
  [
    [upturnedBoat, 0, -0.3, 1.05, 0.2],
    [black(10, 0.5, 0.4), -2.4, 0.7],
  ],
  [
    [beachedBoat, 0, 0.2, 1.1, -0.3],
    [driftwood, 1.3, -2, 0.9, 0.3],
  ],
  [
    [sailRack, 0, -0.4, 1.1, 0.15],
    [landing, 2.3, 0.8],
    [driftwood, -1.2, 2.2, 0.8, 0.2],
  ],
  [[beacon, 0, -0.3]],
  [
    [driftwood, 0, 0, 1.25, 0.15],
    [black(9, 0.95, 0.95), -3.4, -1.5],
    [black(10, 0.5, 0.4), 2.6, 1.4],
  ],
];
