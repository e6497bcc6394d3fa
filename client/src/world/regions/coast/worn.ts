/** The coast's own shape: worn, rounded, roped. What the sea and its people have set up, and what it has thrown down again. */
import { COAST_PLACES, coastHeight } from "../../terrain/regions/coast";
import { makeTrack, trackDist } from "../../terrain/regions/shared";
import type { ThreesPlan } from "../threes";
import { inland, reserved, scatterCoastTrees } from "./scatter";
import { COAST_TONES, coastScenes } from "./scenes";
import { boulders } from "./sea-stone";

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [-54, 100, -68, 100],
  [-30, 100, -25, 102.4],
  [-64, -125, -57, -125],
]);

/** Metres that the ground may rise within 1.5 m under what is built. */
const EVEN = 0.2;

const { reef } = COAST_PLACES;
/** Beside the way on the spit that leads to the reef. */
const onSpit = (x: number, z: number, pad: number): boolean =>
  x > reef.x + reef.r + 4 && Math.abs(z - reef.z) > 1.1 + pad && Math.abs(z - reef.z) < 5;

export const WORN: ThreesPlan = {
  ...{ name: "coast worn", seed: 41149, half: 185, boulders: true },
  kinds: () => [
    {
      tall: [
        boulders(1, 0.08, [3, 1.2, 2.5, 0, 0], [5, 0.6, 0.7, 0.95, 0.5]),
        boulders(1.4, 0, [8, 1.8, 1.75, 0, 0], [9, 0.55, 0.6, -1.45, 0.8], [16, 0.4, 0.35, -0.8, 1.3]),
      ],
      leaning: [boulders(0.8, 0.3, [5, 0.95, 1.5, 0, 0]), boulders(0.6, 0.1, [17, 0.75, 0.9, 0, 0])],
      fallen: [boulders(0.9, 0, [12, 1.3, 0.8, 0, 0]), boulders(0.5, 0, [21, 0.65, 0.45, 0, 0])],
    },
  ],
  scenes: coastScenes,
  tones: {
    ...COAST_TONES,
    wood: { side: [0.62, 0.58, 0.5], top: [1, 0.96, 0.86] },
    rope: { side: [1.25, 1.08, 0.76], top: [1.4, 1.2, 0.85] },
    float: { side: [1.3, 0.3, 0.18], top: [1.5, 0.42, 0.26] },
    stone: { side: [0.52, 0.51, 0.49], top: [0.9, 0.88, 0.82] },
  },
  taken: ({ world }) => [...scatterCoastTrees("medio").map(({ tree }) => tree), ...world.nodes],
  free(x, z, pad, built) {
    const h = coastHeight(x, z);
    if (built && Math.hypot(coastHeight(x + 1.5, z) - h, coastHeight(x, z + 1.5) - h) > EVEN) return false;
    // Rocks may lie where the waves end; what people set up stands higher.
    const dry = inland(x, z) > (built ? 5 : -1) + pad || onSpit(x, z, pad);
    return h > 0.05 && h < 34 && dry && !reserved(x, z, pad) && trackDist(FREE_WAYS, x, z) > 1.6 + pad;
  },
};
