/** Who has dug, died and hoped in the canyon, and what the river has balanced there. */
import type { Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import {
  bough,
  boulder,
  cairn,
  chunk,
  cloth,
  loose,
  oxSkull,
  planks,
  post,
  put,
  ribs,
  ropeRing,
  thatch,
  thorn,
  together,
  wheel,
} from "../set-shapes";

export const CANYON_TONES: { readonly [name: string]: Tone } = {
  "red rock": { side: [0.74, 0.38, 0.26], top: [1.1, 0.66, 0.46] },
  "pale rock": { side: [1.1, 0.76, 0.54], top: [1.45, 1.06, 0.78] },
  dry: { side: [0.72, 0.54, 0.42], top: [1.3, 1.02, 0.8] },
  bone: { side: [1.35, 1.2, 0.98], top: [1.9, 1.75, 1.5] },
  teal: { side: [0.24, 0.78, 0.72], top: [0.34, 1, 0.92] },
  iron: { side: [0.3, 0.24, 0.22], top: [0.62, 0.5, 0.44] },
  hemp: { side: [1.05, 0.84, 0.56], top: [1.35, 1.1, 0.76] },
  canvas: { side: [1.15, 0.92, 0.68], top: [1.5, 1.24, 0.96] },
  pit: { side: [0.05, 0.03, 0.03], top: [0.05, 0.03, 0.03] },
};

const rock = (seed: number, wide: number, high: number, tone = "red rock"): Upright => loose(tone, seed, wide, high);

/** The wind has left it on a neck that a child could push over. */
const balanced: Upright = {
  pieces: [
    [boulder(3, 0.62, 1.2, 0.55), "red rock"],
    [put(boulder(7, 0.5, 0.34, 0.46), 0.02, 1.02, 0), "pale rock"],
    [put(boulder(12, 1.2, 0.95, 0.95), 0.16, 1.5, 0, [0.04, 0.3, -0.1]), "red rock"],
  ],
  reach: 0.75,
};

const deadThorn: Upright = { pieces: [[thorn(5, 2.5), "dry"]], reach: 0.35 };

const windlass: Upright = {
  pieces: [
    [
      together(
        ...[-0.85, 0.85].flatMap((x) => [
          bough(
            [
              [x, -0.2, -0.5],
              [x, 0.75, -0.1],
              [x, 1.55, 0.16],
            ],
            0.07,
            0.06,
            5,
          ),
          bough(
            [
              [x, -0.2, 0.5],
              [x, 0.75, 0.1],
              [x, 1.55, -0.16],
            ],
            0.07,
            0.06,
            5,
          ),
        ]),
        bough(
          [
            [-1.1, 1.38, 0],
            [0, 1.38, 0],
            [1.15, 1.38, 0],
            [1.16, 1.38, 0],
          ],
          0.12,
          0.12,
          7,
        ),
        bough(
          [
            [1.15, 1.38, 0],
            [1.2, 1.1, 0.25],
            [1.45, 1.1, 0.25],
          ],
          0.035,
          0.035,
          4,
        ),
        planks(
          [1.5, 0.12, 0.12, 0, 0.1, 0.62],
          [1.5, 0.12, 0.12, 0, 0.1, -0.62],
          [0.12, 0.12, 1.3, -0.72, 0.2, 0],
          [0.12, 0.12, 1.3, 0.72, 0.2, 0],
        ),
      ),
      "dry",
    ],
    [
      together(
        ...[-0.18, -0.06, 0.06, 0.18].map((x) => put(ropeRing(0.145, 0.035), x, 1.38, 0, [0, 0, 1.57])),
        bough(
          [
            [0.05, 1.3, 0.13],
            [0.05, 0.7, 0.13],
          ],
          0.022,
          0.022,
          3,
        ),
      ),
      "hemp",
    ],
    [put(thatch(8, [0.14, 0], [0.2, 0.3], [0.16, 0.3], [0.01, 0.12]), 0.05, 0.42, 0.13), "iron"],
    [planks([1.35, 0.02, 1.15, 0, 0.07, 0]), "pit"],
  ],
  reach: 0.95,
};

const skullPost: Upright = {
  pieces: [
    [
      together(
        put(post(1.75, 0.08, 0.03), 0, 0, 0),
        bough(
          [
            [-0.45, 1.25, 0],
            [0.5, 1.32, 0],
          ],
          0.04,
          0.035,
          4,
        ),
      ),
      "dry",
    ],
    [put(oxSkull(), 0.05, 1.75, 0.14, [-0.25, 0.1, 0.05], 1.05), "bone"],
    [
      cloth(
        [
          [-0.42, 1.27, 0.06],
          [-0.2, 1.29, 0.08],
        ],
        [
          [-0.5, 0.78, 0.1],
          [-0.3, 0.62, 0.12],
        ],
      ),
      "teal",
    ],
    [
      cloth(
        [
          [0.26, 1.31, 0.06],
          [0.46, 1.32, 0.06],
        ],
        [
          [0.3, 0.9, 0.1],
          [0.56, 0.7, 0.08],
        ],
      ),
      "teal",
    ],
  ],
  reach: 0.3,
};

const carcass: Upright = {
  pieces: [
    [ribs(4, 1.6, 1.45, 0.55, 0.07), "bone"],
    [put(oxSkull(), 1.5, 0.28, 0.25, [-0.7, 0.5, 0.2]), "bone"],
  ],
  reach: 0.7,
};

const oreCart: Upright = {
  pieces: [
    [
      put(
        planks(
          [1.5, 0.08, 0.95, 0, 0, 0],
          [1.5, 0.55, 0.07, 0, 0.3, 0.46],
          [1.5, 0.55, 0.07, 0, 0.3, -0.46],
          [0.07, 0.55, 0.95, -0.72, 0.3, 0],
        ),
        ...([0, 0.62, 0] as const),
        [0, 0.1, -0.42],
      ),
      "dry",
    ],
    [
      together(put(wheel(0.3, 4), -0.45, 0.22, 0.56, [0, 0.1, 0]), put(wheel(0.3, 4), 0.5, -0.06, 0.56, [0, 0.1, 0])),
      "iron",
    ],
    [
      together(
        ...[0, 1, 2, 3, 4].map((k) => put(chunk(20 + k, 0.24, 0.24), 1.0 + 0.26 * (k % 3), 0.02, 0.5 * (k / 2 - 1))),
      ),
      "teal",
    ],
    [together(...[0, 1].map((k) => put(chunk(30 + k, 0.26, 0.3), 0.1 - 0.5 * k, 0.85 + 0.25 * k, 0.05))), "pale rock"],
  ],
  reach: 0.8,
};

const leanTo: Upright = {
  pieces: [
    [
      together(
        put(post(1.75, 0.06, 0.04), -1, 0, 0.45),
        put(post(1.65, 0.06, -0.05), 1, 0, 0.45),
        bough(
          [
            [-1.15, 1.66, 0.45],
            [1.1, 1.6, 0.45],
          ],
          0.045,
          0.04,
          4,
        ),
      ),
      "dry",
    ],
    [
      cloth(
        [
          [-1.2, 0.35, -1],
          [-0.4, 0.22, -1.05],
          [0.4, 0.28, -1.05],
          [1.15, 0.35, -1],
        ],
        [
          [-1.12, 1.68, 0.5],
          [-0.4, 1.52, 0.42],
          [0.4, 1.5, 0.42],
          [1.08, 1.62, 0.5],
        ],
      ),
      "canvas",
    ],
    [put(thatch(7, [0.16, 0], [0.2, 0.4], [0.16, 0.85], [0.01, 0.9]), 0.45, 0.2, 0.3, [0, 0.3, 1.57]), "teal"],
  ],
  reach: 1.05,
};

const flaggedCairn: Upright = {
  pieces: [
    [cairn(41, 0.75, 1.3, 6), "pale rock"],
    [
      bough(
        [
          [0, 1, 0],
          [0.05, 1.7, 0],
          [0.12, 2.35, 0],
        ],
        0.04,
        0.03,
        4,
      ),
      "dry",
    ],
    [
      bough(
        [
          [0.12, 2.3, 0],
          [-0.7, 1.45, 0.3],
          [-1.6, 0.1, 0.7],
        ],
        0.014,
        0.014,
        3,
      ),
      "hemp",
    ],
    [
      together(
        ...[0.2, 0.42, 0.64].map((t) => {
          const [x, y, z] = [0.12 - 1.7 * t, 2.28 - 2 * t, 0.65 * t];
          return cloth(
            [
              [x, y, z],
              [x - 0.24, y - 0.28, z + 0.09],
            ],
            [
              [x + 0.02, y - 0.34, z],
              [x - 0.2, y - 0.6, z + 0.09],
            ],
          );
        }),
      ),
      "teal",
    ],
  ],
  reach: 0.7,
};

export const canyonScenes = (): readonly Scene[] => [
  [
    [balanced, 0.2, -0.4],
    [rock(51, 0.5, 0.35, "pale rock"), -1.3, 0.6],
  ],
  [
    [deadThorn, 0.4, -0.5],
    [rock(53, 0.85, 0.65), -0.9, 0.1],
    [rock(55, 0.35, 0.24), 0.8, 0.9],
  ],
  [
    [windlass, 0.1, -0.4],
    [rock(57, 0.5, 0.36, "pale rock"), -1.7, 0.8],
  ],
  [
    [skullPost, 0.3, -0.3],
    [rock(59, 0.6, 0.42), -0.8, 0.3],
  ],
  [
    [carcass, 0, -0.2, 1, 0.25],
    [rock(61, 0.4, 0.3, "pale rock"), -1.4, 0.8],
  ],
  [[oreCart, -0.1, -0.2]],
  [
    [leanTo, 0, -0.3],
    [rock(63, 0.34, 0.26), 1.6, 0.9],
  ],
  [
    [flaggedCairn, 0.4, -0.4],
    [rock(65, 0.4, 0.28), 1.1, 0.8],
  ],
];
