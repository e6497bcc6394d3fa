/** An army came into the waste once. What stands of it is broken. */
import type { Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import {
  bough,
  boulder,
  chunk,
  cloth,
  loose,
  oxSkull,
  planks,
  post,
  put,
  ropeRing,
  thatch,
  thorn,
  together,
  wheel,
} from "../set-shapes";

const RIME = [1.35, 1.6, 2.2] as const;

export const WASTE_TONES: { readonly [name: string]: Tone } = {
  ruin: { side: [0.34, 0.37, 0.45], top: RIME, bend: [0.5, 0.85] },
  black: { side: [0.16, 0.155, 0.17], top: [0.62, 0.7, 0.92], bend: [0.5, 0.9] },
  torn: { side: [0.36, 0.06, 0.07], top: [0.5, 0.1, 0.1] },
  steel: { side: [0.5, 0.55, 0.66], top: [1.1, 1.25, 1.6] },
  skull: { side: [1, 1.02, 1.05], top: [1.6, 1.75, 2.1] },
  rune: { side: [1.7, 1.35, 3.4], top: [1.9, 1.5, 3.6] },
  rime: { side: [1.1, 1.32, 1.8], top: RIME },
};

const rock = (seed: number, wide: number, high: number): Upright => loose("ruin", seed, wide, high);

const wall = (seed: number, rows: readonly number[]): Upright => ({
  pieces: [
    [
      together(
        ...rows.flatMap((wide, row) =>
          Array.from({ length: Math.ceil(wide / 0.62) }, (_, k) =>
            put(
              chunk(seed + 7 * row + k, 0.33, 0.36, 0.3),
              -0.95 + 0.6 * k + 0.28 * (row % 2),
              0.42 * row,
              0.03 * ((k + row) % 3),
              [0, 0.12 * (k % 3), 0],
            ),
          ),
        ),
      ),
      "ruin",
    ],
  ],
  reach: 0.95,
});

const blackPost: Upright = {
  pieces: [
    [
      together(
        put(post(2.5, 0.09, 0.05), 0, 0, 0),
        bough(
          [
            [-0.35, 2.2, 0],
            [0.75, 2.3, 0.03],
          ],
          0.04,
          0.03,
          4,
        ),
      ),
      "black",
    ],
    [
      cloth(
        [
          [-0.22, 2.2, 0.08],
          [0.1, 2.22, 0.1],
          [0.4, 2.26, 0.1],
          [0.7, 2.28, 0.08],
        ],
        [
          [-0.3, 1.5, 0.12],
          [0.02, 1.05, 0.18],
          [0.34, 1.42, 0.16],
          [0.74, 0.95, 0.14],
        ],
      ),
      "torn",
    ],
  ],
  reach: 0.25,
};

const sword = (x: number, z: number, lean: number, high: number) =>
  put(
    together(
      planks(
        [0.09, high, 0.035, 0, 0.5 * high - 0.2, 0],
        [0.42, 0.06, 0.07, 0, high - 0.2, 0],
        [0.05, 0.28, 0.05, 0, high - 0.04, 0],
      ),
    ),
    ...([x, 0, z] as const),
    [-0.08, 0.2 * lean, lean],
  );
/** They planted their blades when they knew that nobody would come. */
const swords: Upright = {
  pieces: [
    [together(sword(0, -0.1, 0.08, 1.55), sword(-0.7, 0.3, -0.22, 1.3), sword(0.65, 0.35, 0.3, 1.25)), "steel"],
    [put(thatch(9, [0.2, 0], [0.21, 0.14], [0.13, 0.25], [0.01, 0.28]), 0.2, 0, 0.8, [0.3, 0, 0.35]), "steel"],
  ],
  reach: 0.75,
};

const column: Upright = {
  pieces: [
    [
      together(
        boulder(51, 0.72, 0.3, 0.72, 6),
        bough(
          [
            [0, 0.1, 0],
            [0, 1, 0],
            [0.02, 1.6, 0],
          ],
          0.42,
          0.4,
          9,
        ),
        put(boulder(53, 0.42, 0.5, 0.42, 6), 0.02, 1.5, 0, [0, 0, -0.2]),
      ),
      "ruin",
    ],
  ],
  reach: 0.65,
};
const drum: Upright = {
  pieces: [
    [
      bough(
        [
          [-0.55, 0.36, 0],
          [0, 0.38, 0],
          [0.55, 0.36, 0],
          [0.56, 0.36, 0],
        ],
        0.4,
        0.39,
        9,
      ),
      "ruin",
    ],
  ],
  reach: 0.6,
};

const cage: Upright = {
  pieces: [
    [
      together(
        put(post(2.55, 0.1, -0.04), -0.55, 0, -0.1),
        bough(
          [
            [-0.68, 2.35, -0.1],
            [0, 2.45, 0],
            [0.55, 2.4, 0.05],
          ],
          0.06,
          0.045,
          5,
        ),
        bough(
          [
            [0.42, 2.4, 0.05],
            [0.42, 1.95, 0.05],
          ],
          0.014,
          0.014,
          3,
        ),
        ...[0.7, 1.2, 1.85].map((y) => put(ropeRing(y > 1.8 ? 0.12 : 0.3, 0.022), 0.42, y, 0.05)),
        ...Array.from({ length: 7 }, (_, k) => {
          const [c, s] = [Math.cos(0.9 * k), Math.sin(0.9 * k)];
          return bough(
            [
              [0.42 + 0.3 * c, 0.7, 0.05 + 0.3 * s],
              [0.42 + 0.31 * c, 1.3, 0.05 + 0.31 * s],
              [0.42 + 0.1 * c, 1.86, 0.05 + 0.1 * s],
            ],
            0.016,
            0.016,
            3,
          );
        }),
      ),
      "black",
    ],
    [put(oxSkull(), 0.42, 0.9, 0.08, [-0.3, 0.2, 0], 0.5), "skull"],
  ],
  reach: 0.4,
};

const ram: Upright = {
  pieces: [
    [
      together(
        put(wheel(0.68, 8, 3), -0.55, 0, 0.55, [-0.12, 0.1, 0]),
        put(wheel(0.68), 0.95, 0, 0.5, [-0.14, -0.1, 0]),
        bough(
          [
            [-1.7, 0.75, 0],
            [0, 0.95, 0],
            [1.75, 1.3, 0],
            [1.76, 1.3, 0],
          ],
          0.2,
          0.22,
          7,
        ),
        bough(
          [
            [-0.5, 0.6, 0.4],
            [-0.3, 1.5, 0.1],
            [-0.2, 2, -0.1],
          ],
          0.06,
          0.04,
          4,
        ),
      ),
      "black",
    ],
    [put(oxSkull(), 1.8, 1.25, 0.1, [-0.2, 0.9, 0], 1.1), "steel"],
  ],
  reach: 1,
};

const runeStone: Upright = {
  pieces: [
    [boulder(61, 0.52, 2.2, 0.34, 6), "ruin"],
    [
      planks(
        [0.06, 0.5, 0.04, -0.06, 1.1, 0.33],
        [0.05, 0.3, 0.04, 0.1, 1.22, 0.33],
        [0.26, 0.05, 0.04, 0.02, 0.8, 0.33],
      ),
      "rune",
    ],
  ],
  reach: 0.5,
  lean: 0.16,
};

const deadTree: Upright = { pieces: [[thorn(15, 2.8, -0.15), "black"]], reach: 0.4 };

export const wasteScenes = (): readonly Scene[] => [
  [
    [blackPost, 0.4, -0.4],
    [wall(3, [1.8, 1.1]), -0.8, 0.3],
  ],
  [
    [wall(23, [2.2, 1.9, 1.2, 0.6]), 0.2, -0.4],
    [rock(41, 0.4, 0.3), 1.2, 0.9],
  ],
  [[swords, 0, -0.1]],
  [
    [column, 0.5, -0.5],
    [drum, -0.9, 0.5, 1, 0.4],
  ],
  [
    [cage, 0, -0.3],
    [rock(43, 0.45, 0.3), -0.9, 0.6],
  ],
  [[ram, 0, -0.2]],
  [
    [runeStone, 0.3, -0.3],
    [rock(45, 0.5, 0.35), -0.8, 0.4],
  ],
  [
    [deadTree, 0.4, -0.4],
    [rock(47, 0.8, 0.62), -0.9, 0.2],
  ],
];
