/** The coast's own shape: worn, rounded, roped. What the sea and its people have set up, and what it has thrown down again. */
import { COAST_ROADS, coastHeight } from "../../terrain/regions/coast";
import { makeTrack, trackDist } from "../../terrain/regions/shared";
import { rockGeometry } from "../../vegetation/rocks";
import type { ThreesPlan, Upright } from "../threes";
import { wornPost } from "../uprights";
import { inland, reserved, scatterCoastTrees } from "./scatter";
import { COAST_TONES, coastScenes } from "./scenes";

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [-54, 100, -68, 100],
  [-30, 100, -25, 102.4],
  [-64, -125, -57, -125],
]);

/** A mooring post: ropes round it, and perhaps a float that somebody hung there. */
function mooring(high: number, r: number, reach: number, lean: number, float = false): Upright {
  const rope = (y: number) => wornPost(0.2, 1.25 * r).translate(0.04, y, 0);
  return {
    pieces: [
      [wornPost(high, r), "wood"],
      [rope(0.62 * high), "rope"],
      [rope(0.62 * high + 0.16), "rope"],
      ...(float
        ? ([
            [
              rockGeometry(5, 0)
                .scale(0.24, 0.36, 0.24)
                .translate(0.36, 0.5 * high, 0.1),
              "float",
            ],
          ] as const)
        : []),
    ],
    ...{ reach, lean },
  };
}

const stone = (seed: number, wide: number, high: number, reach: number, lean: number): Upright => ({
  ...{ pieces: [[rockGeometry(seed, 1).scale(wide, high, 0.85 * wide), "stone"]], reach, lean },
});

const log = (): Upright => ({ pieces: [[wornPost(2.8, 0.2).rotateZ(1.5).translate(1.2, 0.2, 0), "wood"]], reach: 0 });

export const WORN: ThreesPlan = {
  ...{ name: "coast worn", seed: 41149, ways: COAST_ROADS, half: 185, open: [15, 11] },
  kinds: () => [
    {
      share: 0.5,
      tall: [mooring(3.2, 0.22, 0.3, 0.1), mooring(2.9, 0.24, 0.3, 0.08, true)],
      leaning: [mooring(2.3, 0.2, 0.3, 0.42)],
      fallen: [log()],
    },
    {
      share: 0.5,
      tall: [stone(3, 1.15, 3.1, 1, 0.08), stone(8, 1.3, 2.7, 1.1, 0.1)],
      leaning: [stone(5, 0.9, 1.9, 0.8, 0.4)],
      fallen: [stone(12, 1.3, 0.8, 0.9, 0)],
    },
  ],
  scenes: coastScenes,
  tones: {
    ...COAST_TONES,
    wood: { side: [0.62, 0.58, 0.5], top: [1, 0.96, 0.86] },
    rope: { side: [1.25, 1.08, 0.76], top: [1.4, 1.2, 0.85] },
    float: { side: [1.3, 0.3, 0.18], top: [1.5, 0.42, 0.26] },
    stone: { side: [0.3, 0.32, 0.35], top: [0.95, 0.94, 0.88] },
  },
  taken: ({ world }) => [...scatterCoastTrees("medio").map(({ tree }) => tree), ...world.nodes],
  free(x, z, pad) {
    const h = coastHeight(x, z);
    return h > 0.4 && h < 34 && inland(x, z) > 2.5 && !reserved(x, z, pad) && trackDist(FREE_WAYS, x, z) > 1.6 + pad;
  },
};
