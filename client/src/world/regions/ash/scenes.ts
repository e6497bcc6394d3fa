/** Who came through the ash heath before the fire, and what it has left of them. */
import type { Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import {
  bough,
  boulder,
  cairn,
  cloth,
  loose,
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

export const HEATH_TONES: { readonly [name: string]: Tone } = {
  cinder: { side: [0.38, 0.34, 0.35], top: [0.72, 0.66, 0.62] },
  charred: { side: [0.2, 0.175, 0.17], top: [0.52, 0.47, 0.45] },
  glow: { side: [3.4, 1, 0.24], top: [3.6, 1.2, 0.3] },
  ashen: { side: [0.85, 0.76, 0.7], top: [1.2, 1.1, 1.02] },
  iron: { side: [0.26, 0.23, 0.23], top: [0.6, 0.54, 0.5] },
  singed: { side: [0.62, 0.24, 0.15], top: [0.82, 0.33, 0.2] },
};

const rock = (seed: number, wide: number, high: number): Upright => loose("cinder", seed, wide, high);

const burntTree = (seed: number, high: number): Upright => ({ pieces: [[thorn(seed, high), "charred"]], reach: 0.4 });

/** Pilgrims hung a light on it. It still burns, though nobody knows who fills it. */
const pilgrimsPole: Upright = {
  pieces: [
    [
      together(
        put(post(2.35, 0.09, 0.04), 0, 0, 0),
        bough(
          [
            [-0.1, 1.95, 0],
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
        put(thatch(6, [0.17, 0], [0.05, 0.13], [0.01, 0.14]), 0.7, 1.64, 0.08),
        put(thatch(6, [0.01, 0], [0.14, 0.01], [0.13, 0.05]), 0.7, 1.32, 0.08),
      ),
      "iron",
    ],
    [put(thatch(6, [0.09, 0], [0.12, 0.14], [0.08, 0.28]), 0.7, 1.36, 0.08), "glow"],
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

const burntCart: Upright = {
  pieces: [
    [
      together(
        put(
          planks(
            [1.9, 0.08, 1, 0, 0, 0],
            [0.08, 0.75, 0.08, -0.9, 0.35, 0.45],
            [0.08, 0.9, 0.08, 0.1, 0.4, -0.45],
            [0.08, 0.5, 0.08, 0.9, 0.25, -0.45],
            [1.1, 0.14, 0.05, -0.4, 0.55, -0.46],
          ),
          0,
          0.45,
          0,
          [0.05, 0.08, 0.2],
        ),
        put(wheel(0.62), 0.1, 0, 0.68, [-0.1, 0.05, 0]),
        put(wheel(0.62, 8, 6), -1.3, 0.02, 0.75, [-1.3, 0.3, 0]),
        bough(
          [
            [0.85, 0.5, 0],
            [1.7, 0.2, 0.1],
            [2.2, 0.04, 0.1],
          ],
          0.055,
          0.04,
          4,
        ),
      ),
      "charred",
    ],
    [put(thatch(9, [0.7, 0], [0.45, 0.16], [0.01, 0.22]), 0, 0.5, 0), "ashen"],
  ],
  reach: 0.95,
};

const chimney: Upright = {
  pieces: [
    [cairn(31, 0.62, 0.9, 3), "cinder"],
    [put(cairn(35, 0.5, 1.2, 4), 0.05, 0.85, -0.08), "cinder"],
    [planks([0.3, 0.24, 0.06, 0, 0.2, 0.54]), "glow"],
    [
      planks(
        [0.56, 0.12, 0.16, 0, 0.38, 0.54],
        [0.13, 0.36, 0.16, -0.21, 0.16, 0.54],
        [0.13, 0.36, 0.16, 0.21, 0.16, 0.54],
      ),
      "charred",
    ],
  ],
  reach: 0.65,
};

const beam: Upright = {
  pieces: [
    [
      bough(
        [
          [-1.2, 0.1, 0.2],
          [0.2, 0.4, 0],
          [1.3, 0.95, -0.15],
        ],
        0.1,
        0.08,
        5,
      ),
      "charred",
    ],
  ],
  reach: 0,
};

const dragonRibs: Upright = { pieces: [[ribs(4, 2.2, 2, 0.8, 0.1), "ashen"]], reach: 0.9 };

const glass: Upright = {
  pieces: [
    [
      together(
        put(boulder(41, 0.3, 1.9, 0.26, 5), 0, 0, 0, [0, 0, -0.12]),
        put(boulder(43, 0.24, 1.35, 0.22, 5), -0.42, 0, 0.15, [0, 0, 0.3]),
        put(boulder(45, 0.22, 1, 0.2, 5), 0.42, 0, 0.2, [0.1, 0, -0.4]),
      ),
      "charred",
    ],
    [put(thatch(8, [0.75, 0], [0.4, 0.06], [0.01, 0.08]), 0, 0, 0.15), "glow"],
  ],
  reach: 0.6,
};

const anvil: Upright = {
  pieces: [
    [
      bough(
        [
          [0, -0.2, 0],
          [0, 0.3, 0],
          [0, 0.62, 0],
          [0, 0.63, 0],
        ],
        0.36,
        0.33,
        8,
      ),
      "charred",
    ],
    [planks([0.3, 0.2, 0.26, 0, 0.7, 0], [0.62, 0.16, 0.3, 0.05, 0.88, 0], [0.24, 0.1, 0.16, -0.34, 0.9, 0]), "iron"],
    [put(post(1.75, 0.05, 0.1), 0.55, 0, -0.2), "charred"],
    [put(ropeRing(0.2, 0.03), 0.66, 1.35, -0.1, [1.4, 0, 0.2]), "iron"],
  ],
  reach: 0.45,
};

export const heathScenes = (): readonly Scene[] => [
  [
    [burntTree(5, 2.9), 0.5, -0.6],
    [burntTree(8, 1.8), -0.9, 0],
    [rock(51, 0.45, 0.3), 0.3, 0.9],
  ],
  [
    [pilgrimsPole, 0.2, -0.3],
    [rock(53, 0.6, 0.45), -0.8, 0.3],
    [rock(55, 0.3, 0.2), 0.7, 0.7],
  ],
  [[burntCart, 0, -0.2]],
  [
    [chimney, 0.4, -0.6],
    [beam, -0.7, 0.5],
  ],
  [
    [dragonRibs, 0, -0.2, 1, 0.25],
    [rock(57, 0.5, 0.36), -1.6, 0.8],
  ],
  [
    [glass, 0.2, -0.2],
    [rock(59, 0.45, 0.3), -1.1, 0.6],
  ],
  [
    [anvil, 0.2, -0.2],
    [rock(61, 0.55, 0.4), -0.9, 0.3],
  ],
];
