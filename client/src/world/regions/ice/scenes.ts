/** What still stands in the peaks' snow: pines in company, needles of ice, and the way-posts of those who came before. */
import type { Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import {
  bough,
  cairn,
  cloth,
  loose,
  needles,
  oxSkull,
  planks,
  post,
  put,
  snowPine,
  thatch,
  together,
} from "../set-shapes";

const SNOW = [2.5, 3, 3.8] as const;

export const PEAK_TONES: { readonly [name: string]: Tone } = {
  white: { side: [1.5, 1.95, 2.8], top: SNOW, bend: [0.3, 0.85] },
  fir: { side: [0.15, 0.27, 0.23], top: [0.2, 0.36, 0.3] },
  frosted: { side: [0.42, 0.36, 0.34], top: SNOW, bend: [0.55, 0.9] },
  "pale ice": { side: [0.75, 1.35, 1.9], top: [1.7, 2.4, 3.1] },
  stone: { side: [0.46, 0.56, 0.76], top: SNOW, bend: [0.4, 0.8] },
  lamp: { side: [3.4, 1.7, 0.5], top: [3.6, 2, 0.7] },
  flag: { side: [1, 0.3, 0.2], top: [1.2, 0.4, 0.28] },
  bone: { side: [1.2, 1.25, 1.25], top: [2.1, 2.3, 2.6] },
};

const pine = (seed: number, high: number): Upright => {
  const { boughs, snow } = snowPine(seed, high);
  return {
    pieces: [
      [post(0.5, 0.12), "frosted"],
      [boughs, "fir"],
      [snow, "white"],
    ],
    reach: 0.4,
  };
};

const rock = (seed: number, wide: number, high: number): Upright => loose("stone", seed, wide, high);

const iceNeedles: Upright = { pieces: [[needles(3, 7, 2.3), "pale ice"]], reach: 0.75 };
const lowNeedles: Upright = { pieces: [[needles(9, 4, 0.9), "pale ice"]], reach: 0 };

/** Whoever lights it comes home. */
const wayPost: Upright = {
  pieces: [
    [
      together(
        put(post(2.15, 0.1, 0.03), 0, 0, 0),
        bough(
          [
            [-0.1, 1.8, 0],
            [0.35, 1.88, 0.05],
            [0.7, 1.82, 0.08],
          ],
          0.05,
          0.035,
          5,
        ),
        planks([0.95, 0.2, 0.05, -0.4, 1.35, 0.1]),
      ),
      "frosted",
    ],
    [put(thatch(6, [0.09, 0], [0.12, 0.14], [0.08, 0.27]), 0.62, 1.36, 0.08), "lamp"],
    [put(thatch(6, [0.17, 0], [0.08, 0.12], [0.01, 0.15]), 0.62, 1.62, 0.08), "white"],
    [put(needles(5, 5, 0.34), -0.42, 1.25, 0.1, [Math.PI, 0, 0]), "pale ice"],
    [thatch(9, [0.75, -0.06], [0.45, 0.16], [0.01, 0.26]), "white"],
  ],
  reach: 0.3,
};

const sled: Upright = {
  pieces: [
    [
      put(
        together(
          ...[-0.36, 0.36].map((z) =>
            bough(
              [
                [-1.3, 0.05, z],
                [0.6, 0.05, z],
                [1.1, 0.16, z],
                [1.35, 0.5, z],
              ],
              0.05,
              0.045,
              4,
            ),
          ),
          ...[-0.9, -0.45, 0, 0.45].map((x) => planks([0.34, 0.05, 0.9, x, 0.26, 0])),
          planks([0.06, 0.28, 0.06, -1, 0.14, 0.36], [0.06, 0.28, 0.06, 0.5, 0.14, 0.36]),
        ),
        ...([0, 0.1, 0] as const),
        [0.05, 0.2, 0.24],
      ),
      "frosted",
    ],
    [put(thatch(8, [0.34, 0], [0.4, 0.3], [0.25, 0.55], [0.02, 0.62]), -0.35, 0.2, -0.05, [0.05, 0, 0.24]), "flag"],
    [put(post(1.9, 0.045, 0.06), 0.95, 0, -0.4), "frosted"],
    [thatch(10, [1.2, -0.12], [0.7, 0.12], [0.01, 0.2]).translate(-0.95, 0, 0), "white"],
  ],
  reach: 0.8,
};

const flaggedCairn: Upright = {
  pieces: [
    [cairn(41, 0.75, 1.35, 5), "stone"],
    [
      bough(
        [
          [0, 1.1, 0],
          [0.04, 1.7, 0],
          [0.1, 2.3, 0],
        ],
        0.04,
        0.03,
        4,
      ),
      "frosted",
    ],
    [
      cloth(
        [
          [0.1, 2.25, 0.03],
          [0.4, 2.14, 0.1],
          [0.85, 2.2, 0.06],
        ],
        [
          [0.08, 1.95, 0.03],
          [0.38, 1.84, 0.12],
          [0.72, 1.98, 0.07],
        ],
      ),
      "flag",
    ],
  ],
  reach: 0.7,
};

/** The ice has given back a beast that nobody living has seen. */
const tusks: Upright = {
  pieces: [
    [
      together(
        bough(
          [
            [-0.25, -0.1, 0],
            [-0.85, 0.5, 0.25],
            [-0.95, 1.25, 0.3],
            [-0.5, 1.85, 0.15],
          ],
          0.16,
          0.03,
          6,
        ),
        bough(
          [
            [0.3, -0.1, 0],
            [0.85, 0.5, 0.2],
            [0.95, 1.2, 0.25],
            [0.6, 1.7, 0.1],
          ],
          0.16,
          0.03,
          6,
        ),
      ),
      "bone",
    ],
    [put(oxSkull(), 0, 0.22, 0.25, [-0.7, 0, 0], 1.3), "bone"],
    [thatch(10, [1.1, -0.1], [0.7, 0.14], [0.01, 0.2]).translate(0, 0, -0.25), "white"],
  ],
  reach: 0.8,
};

export const peakScenes = (): readonly Scene[] => [
  [
    [pine(3, 3.1), 0.6, -0.7],
    [pine(7, 2.2), -0.75, -0.1],
    [pine(11, 1.3), 0.35, 0.7],
  ],
  [
    [pine(13, 2.8), -0.5, -0.6],
    [pine(17, 1.8), 0.8, 0],
    [rock(19, 0.6, 0.45), -0.5, 0.8],
  ],
  [
    [iceNeedles, 0.3, -0.3],
    [lowNeedles, -0.95, 0.5],
  ],
  [
    [wayPost, 0.2, -0.2],
    [rock(21, 0.5, 0.36), -0.8, 0.5],
  ],
  [[sled, 0, -0.1]],
  [
    [flaggedCairn, 0.3, -0.3],
    [rock(23, 0.45, 0.32), -1, 0.5],
  ],
  [[tusks, 0, -0.2]],
];
