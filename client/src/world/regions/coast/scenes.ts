/** What the sea has thrown on the coast, and what its people have hung up, turned over and forgotten there. */
import type { Tone, Upright } from "../near-things";
import type { Scene } from "../set-pieces";
import { bough, cloth, loose, planks, post, put, ribs, ropeRing, thatch, together } from "../set-shapes";

export const COAST_TONES: { readonly [name: string]: Tone } = {
  bleached: { side: [0.85, 0.79, 0.68], top: [1.4, 1.32, 1.16] },
  bone: { side: [1.25, 1.2, 1.05], top: [1.75, 1.7, 1.55] },
  hemp: { side: [1.1, 0.92, 0.62], top: [1.4, 1.18, 0.82] },
  signal: { side: [1.3, 0.3, 0.18], top: [1.6, 0.44, 0.28] },
  rust: { side: [0.36, 0.26, 0.22], top: [0.62, 0.44, 0.36] },
  basalt: { side: [0.3, 0.32, 0.36], top: [0.74, 0.76, 0.76] },
  tar: { side: [0.2, 0.19, 0.19], top: [0.42, 0.4, 0.4] },
  sail: { side: [1.2, 1.1, 0.92], top: [1.5, 1.4, 1.2] },
};

const black = (seed: number, wide: number, high: number): Upright => loose("basalt", seed, wide, high);

const float = (x: number, y: number, z: number, r = 0.2) =>
  put(thatch(8, [0.02, -r], [0.8 * r, -0.6 * r], [r, 0.1 * r], [0.7 * r, 0.8 * r], [0.01, r]), x, y, z);

const hull: Upright = {
  pieces: [
    [ribs(5, 3, 1.75, 0.85, 0.075), "bleached"],
    [
      together(
        bough(
          [
            [-2, 0.05, 0],
            [0, 0.08, 0],
            [1.7, 0.15, 0],
            [2.3, 0.9, 0],
            [2.45, 2, 0],
          ],
          0.12,
          0.09,
          5,
        ),
        put(planks([2.3, 0.2, 0.05, 0, 0, 0]), -0.35, 0.5, 0.83, [0.2, 0.04, 0.03]),
        put(planks([1.5, 0.2, 0.05, 0, 0, 0]), -0.65, 0.85, 0.92, [0.1, 0.05, -0.04]),
      ),
      "bleached",
    ],
  ],
  reach: 1.05,
};

const whale: Upright = {
  pieces: [
    [ribs(4, 2.6, 2.5, 1, 0.11), "bone"],
    [
      together(
        ...[-1.9, -1.25, -0.6, 0.05, 0.7, 1.35].map((x, k) =>
          put(thatch(6, [0.02, -0.2], [0.24, -0.12], [0.2, 0.16], [0.01, 0.22]), x, 0.12, 0.03 * (k % 3), [0, 0, 1.5]),
        ),
      ),
      "bone",
    ],
  ],
  reach: 1,
};

const strands = (wide: number, top: number, fall: number) =>
  together(
    ...Array.from({ length: 9 }, (_, k) => {
      const x = wide * (k / 8 - 0.5);
      return bough(
        [
          [x, top, 0.05],
          [x + 0.06, top - 0.5 * fall, 0.16],
          [x + 0.02, top - fall, 0.3],
        ],
        0.016,
        0.016,
        3,
      );
    }),
    ...[0.25, 0.5, 0.75, 1].map((t) =>
      bough(
        [-0.5, -0.17, 0.17, 0.5].map(
          (u) => [wide * u, top - fall * t - 0.12 * (0.25 - u * u), 0.06 + 0.25 * t] as const,
        ),
        0.016,
        0.016,
        3,
      ),
    ),
  );

const netRack: Upright = {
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
    [strands(2.2, 1.82, 1.15), "hemp"],
    [together(float(-0.7, 0.72, 0.36, 0.13), float(0.05, 0.64, 0.38, 0.13), float(0.75, 0.7, 0.36, 0.13)), "signal"],
  ],
  reach: 1.1,
};

const anchor: Upright = {
  pieces: [
    [
      together(
        bough(
          [
            [-0.55, 0.2, 0.1],
            [0, 1, 0],
            [0.5, 1.85, -0.1],
          ],
          0.09,
          0.07,
          6,
        ),
        bough(
          [
            [-1.2, 0.75, 0.2],
            [-1.05, 0.25, 0.16],
            [-0.55, 0.12, 0.1],
            [0, 0.02, 0.1],
            [0.3, 0.2, 0.1],
          ],
          0.05,
          0.09,
          5,
        ),
        bough(
          [
            [-0.05, 1.95, 0.1],
            [0.46, 1.7, -0.05],
            [0.95, 1.4, -0.2],
          ],
          0.055,
          0.055,
          5,
        ),
        put(ropeRing(0.17, 0.035), 0.6, 2.02, -0.12, [1.4, 0, 0]),
      ),
      "rust",
    ],
    [
      together(ropeRing(0.42, 0.05, 0.05, 0.9), ropeRing(0.34, 0.05, 0.12, 0.9), ropeRing(0.4, 0.05, 0.19, 0.9)),
      "hemp",
    ],
  ],
  reach: 0.55,
};

const mooringPiles: Upright = {
  pieces: [
    [
      together(
        put(post(2.5, 0.17, -0.08, 7), 0.24, 0, 0),
        put(post(2.15, 0.16, 0.1, 7), -0.28, 0, 0.1),
        put(post(1.8, 0.15, 0.02, 7), 0, 0, 0.32),
      ),
      "bleached",
    ],
    [together(...[1.2, 1.3, 1.4].map((y) => ropeRing(0.38, 0.055, y, 0.1))), "hemp"],
    [float(0.45, 0.95, 0.4, 0.22), "signal"],
  ],
  reach: 0.5,
};

const driftwood: Upright = {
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

const dinghy: Upright = {
  pieces: [
    [
      put(
        thatch(12, [1, 0], [0.94, 0.3], [0.72, 0.62], [0.38, 0.84], [0.02, 0.9]).scale(1.65, 0.9, 0.78),
        ...([0, 0.12, 0] as const),
        [0.1, 0, 0.05],
      ),
      "bleached",
    ],
    [
      together(
        bough(
          [
            [-1.75, 0.75, 0],
            [-0.8, 0.9, 0.03],
            [0, 0.98, 0.03],
            [0.8, 0.86, 0.03],
            [1.72, 0.3, 0],
          ],
          0.06,
          0.06,
          4,
        ),
      ),
      "tar",
    ],
    [
      together(
        bough(
          [
            [1.55, 0, 0.5],
            [1.2, 1.4, -0.1],
            [1.08, 1.95, -0.3],
          ],
          0.04,
          0.04,
          5,
        ),
      ),
      "bleached",
    ],
    [put(planks([0.22, 0.6, 0.04, 0, 0, 0]), 1.02, 2.15, -0.38, [-0.35, 0, 0.2]), "signal"],
  ],
  reach: 1.15,
};

const pots = (x: number, y: number, z: number, turn: number) =>
  put(
    together(
      planks([0.8, 0.06, 0.5, 0, 0.03, 0]),
      ...[-0.36, -0.12, 0.12, 0.36].map((u) =>
        bough(
          [
            [u, 0.05, -0.24],
            [u, 0.36, -0.16],
            [u, 0.42, 0],
            [u, 0.36, 0.16],
            [u, 0.05, 0.24],
          ],
          0.025,
          0.025,
          3,
        ),
      ),
      ...[-0.17, 0, 0.17].map((w) => planks([0.8, 0.03, 0.04, 0, 0.41 - 1.6 * w * w, w])),
    ),
    ...([x, y, z] as const),
    [0, turn, 0],
  );
const lobsterPots: Upright = {
  pieces: [
    [together(pots(-0.45, 0, 0, 0.1), pots(0.5, 0, 0.05, -0.2), pots(0, 0.44, 0, 0.25)), "bleached"],
    [put(post(2.3, 0.05, 0.05), 0.75, 0, -0.35), "tar"],
    [
      cloth(
        [
          [0.88, 2.25, -0.33],
          [1.25, 2.2, -0.25],
          [1.6, 2.26, -0.3],
        ],
        [
          [0.86, 1.85, -0.33],
          [1.22, 1.82, -0.22],
          [1.5, 2.02, -0.3],
        ],
      ),
      "signal",
    ],
  ],
  reach: 0.75,
};

export const coastScenes = (): readonly Scene[] => [
  [
    [hull, 0.3, -0.5, 1, 0.2],
    [black(3, 0.6, 0.45), -1.8, 0.8],
  ],
  [
    [whale, 0.2, -0.5, 1, -0.25],
    [black(5, 0.45, 0.3), 1.6, 1],
  ],
  [
    [netRack, 0.2, -0.5],
    [black(7, 0.5, 0.4), -1.5, 0.9],
  ],
  [
    [anchor, 0.3, -0.3],
    [black(9, 0.75, 0.7), 1.2, -0.5],
  ],
  [
    [mooringPiles, 0.4, -0.5],
    [black(11, 0.8, 0.6), -1, 0.2],
    [black(13, 0.4, 0.25), 0.5, 1],
  ],
  [[driftwood, 0, 0, 1, 0.15]],
  [
    [dinghy, 0, -0.2, 1, -0.2],
    [black(15, 0.4, 0.26), -1.7, 0.9],
  ],
  [
    [lobsterPots, 0.2, -0.2],
    [black(17, 0.5, 0.32), -1.3, 0.6],
  ],
];
