/** The canyon's own shape: stacked layers. What the river left standing beside its old bed. */
import { CANYON_BRANCHES, CANYON_PATH, canyonDistance } from "../../terrain/regions/desfiladeiro";
import { makeTrack, pathSegments, trackDist } from "../../terrain/regions/shared";
import type { ThreesPlan, Upright } from "../threes";
import { layer } from "../uprights";
import { blocked } from "./scatter";

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [-20, -4, -20, 24],
  [-62, 22, -54, 22],
]);

/** Layers of a column: radius, height, and how far each has slid. The pale one is the hardest, and juts out. */
function column(rows: readonly (readonly [r: number, high: number, slid: number])[], seed: number): Upright["pieces"] {
  let y = -0.3;
  return rows.map(([r, high, slid], k) => {
    const shape = layer(r, high, seed + k).translate(slid, y, 0.5 * slid);
    y += 0.97 * high;
    return [shape, k % 2 ? "pale" : "red"] as const;
  });
}

/** Neither against the foot of a wall, where ores lie, nor on its steps: on the bed and on the heights. */
function onFoot(x: number, z: number, pad: number): boolean {
  const toWall = canyonDistance(x, z);
  return toWall < -1.4 - pad || toWall > 4;
}

export const STACKS: ThreesPlan = {
  ...{ name: "canyon stacks", seed: 56931, half: 160, open: [15, 11], aside: [5.4, 4] },
  ways: [CANYON_PATH, ...CANYON_BRANCHES].flatMap(pathSegments),
  kinds: () => [
    {
      share: 1,
      tall: [
        {
          pieces: column(
            [
              [0.95, 0.9, 0],
              [0.72, 0.5, 0.05],
              [0.62, 0.8, 0.02],
              [0.85, 0.42, -0.08],
              [0.6, 0.6, 0.05],
              [0.78, 0.34, 0.1],
            ],
            31,
          ),
          reach: 0.8,
          lean: 0.04,
        },
        {
          pieces: column(
            [
              [1.1, 0.7, 0],
              [0.85, 0.45, 0.1],
              [0.7, 0.9, 0],
              [0.95, 0.5, 0.12],
            ],
            47,
          ),
          reach: 0.9,
          lean: 0.05,
        },
      ],
      leaning: [
        {
          pieces: column(
            [
              [0.8, 0.6, 0],
              [0.62, 0.4, 0.1],
              [0.5, 0.55, 0.16],
              [0.66, 0.3, 0.3],
            ],
            59,
          ),
          reach: 0.7,
          lean: 0.2,
        },
      ],
      fallen: [
        {
          pieces: column(
            [
              [0.9, 0.5, 0],
              [0.7, 0.34, 0.55],
            ],
            71,
          ),
          reach: 0.7,
          lean: 0.12,
        },
        {
          pieces: column(
            [
              [0.6, 0.42, 0],
              [0.95, 0.3, -0.4],
            ],
            83,
          ),
          reach: 0.6,
          lean: -0.16,
        },
      ],
    },
  ],
  tones: {
    red: { side: [0.72, 0.34, 0.22], top: [0.98, 0.54, 0.36] },
    pale: { side: [1.15, 0.78, 0.54], top: [1.4, 1, 0.72] },
  },
  taken: ({ world }) => world.nodes,
  free: (x, z, pad) => onFoot(x, z, pad) && !blocked(x, z, pad) && trackDist(FREE_WAYS, x, z) > 1.6 + pad,
};
