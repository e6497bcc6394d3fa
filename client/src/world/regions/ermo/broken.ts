/** The waste's own shape: broken uprights. Nothing lies flat here that could stand broken. */
import { ermoHeight } from "../../terrain/regions/ermo";
import { makeEven, makeTrack, trackDist } from "../../terrain/regions/shared";
import { crag, type Ledge } from "../crag";
import { bareTree, thorn } from "../set-shapes";
import { snowRockPlaces } from "../snow-rocks";
import type { ThreesPlan, Upright, UprightKind } from "../threes";
import { snappedTrunk } from "../wood-shapes";
import { nearErmoPlace, scatterDeadWood } from "./scatter";
import { drifted, WASTE_TONES, wasteScenes } from "./scenes";

const even = makeEven(ermoHeight, 190);

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [150, 60, 216, 60],
  [40, -78, 8, -78],
  [-178, 0, -172, 2],
]);

/** Black slate that the cold has split: slim and steep, each piece broken off at its own height. */
const SLATES: readonly (readonly Ledge[])[] = [
  [
    [-0.3, -0.2, 0.62, 2.7],
    [0.55, 0.1, 0.55, 1.55],
    [-0.15, 0.75, 0.5, 0.6],
  ],
  [
    [0.25, -0.2, 0.7, 2.2],
    [-0.6, 0.15, 0.5, 1.2],
  ],
  [
    [0, -0.35, 0.58, 3.1],
    [-0.75, 0, 0.5, 1.9],
    [0.7, 0.2, 0.6, 1.1],
    [0, 0.75, 0.45, 0.45],
  ],
  [
    [-0.35, 0, 0.55, 1.5],
    [0.45, 0.3, 0.5, 0.75],
  ],
  [
    [0.1, -0.1, 0.6, 1.15],
    [-0.65, 0.35, 0.45, 0.5],
  ],
];

const slate = (k: number, reach: number): Upright =>
  crag({ seed: 5 + 8 * k, ledges: SLATES[k]!, snow: 0.13, stone: "stone", cap: "snow cap", reach });

/** A tree that died standing: the wind has bent it. */
const deadTree = (high: number, seed: number, wind: number): Upright => ({
  ...bareTree(thorn(seed, high, wind), "wood"),
  reach: 0.5,
});

/** One that the storm snapped. */
const snapped: Upright = { pieces: [[snappedTrunk(2.4, 0.27, 11), "wood"]], reach: 0.5, lean: 0.16 };

const kinds = (): UprightKind[] => [
  {
    tall: [deadTree(4.6, 53, -0.15), deadTree(4, 5, 0.2)],
    leaning: [snapped, deadTree(2.6, 34, 0.3)],
    fallen: [drifted(15, 0.6, 0.4)],
  },
  {
    tall: [slate(0, 0.85), slate(1, 0.8), slate(2, 0.95)],
    leaning: [slate(3, 0.75), slate(4, 0.7)],
    fallen: [drifted(19, 0.75, 0.45), drifted(27, 0.5, 0.3)],
  },
];

export const BROKEN: ThreesPlan = {
  ...{ large: 4.2, gaps: true },
  ...{ name: "waste uprights", seed: 58541, half: 178, kinds },
  scenes: wasteScenes,
  tones: {
    ...WASTE_TONES,
    "snowed stone": { side: [0.36, 0.4, 0.5], top: [0.85, 1.05, 1.45], bend: [0.45, 0.95] },
    "snow cap": { side: [0.8, 1.1, 1.7], top: [1.6, 1.9, 2.45], bend: [0.3, 0.86], snowed: true },
    stone: { side: [0.3, 0.33, 0.41], top: [0.62, 0.72, 0.94], bend: [0.55, 0.85] },
    bank: { side: [0.88, 1.27, 2.1], top: [0.88, 1.27, 2.1], drift: true, snowed: true },
    fallen: { side: [0.3, 0.33, 0.41], top: [1.45, 1.75, 2.3], bend: [0.5, 0.92] },
    wood: { side: [0.15, 0.14, 0.145], top: [0.66, 0.78, 1.08], bend: [0.6, 0.95] },
    log: { side: [0.15, 0.14, 0.145], top: [1.6, 1.9, 2.45], bend: [0.4, 0.8] },
    cloth: { side: [0.3, 0.05, 0.06], top: [0.3, 0.05, 0.06] },
  },
  taken: (site) => [...scatterDeadWood("medio"), ...site.world.nodes, ...snowRockPlaces(site)],
  // What nobody built may have frozen in at the lake's rim.
  free(x, z, pad, built) {
    const h = ermoHeight(x, z);
    return (
      h > (built ? 0.5 : -1.1) &&
      even(x, z, pad, built ? 0.16 : 0.9) &&
      h < 20 &&
      !nearErmoPlace(x, z, pad) &&
      trackDist(FREE_WAYS, x, z) > 1.6 + pad
    );
  },
};
