/** The steppe's own shape: low, wide, with flags. The clans mark their pastures by them. */
import { distTo, makeTrack, trackDist } from "../../terrain/regions/shared";
import { VARGA_PLACES, vargaHeight, vargaRoadDist } from "../../terrain/regions/varga";
import { rockGeometry } from "../../vegetation/rocks";
import type { ThreesPlan, Upright } from "../threes";
import { slab } from "../uprights";
import { scatterBushes, vargaKeepOut } from "./scatter";
import { STEPPE_TONES, steppeScenes } from "./scenes";

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [-60, -175, -60, -206],
  [82, -96, 93, -96],
  [2, 58, 7, 61],
]);

/** Whoever ploughs there ploughs round what stands in the field. */
const inWheat = (x: number, z: number): boolean => distTo(x, z, VARGA_PLACES.trigal) < VARGA_PLACES.trigal.r - 1;

/** A pole with a long pennant that has flown in every storm. */
function standard(high: number, reach: number, lean: number): Upright {
  const pole = slab(
    [
      [-0.06, -0.5],
      [0.06, -0.5],
      [0.045, high],
      [-0.045, high],
    ],
    0.12,
    0.08,
  );
  const y = high - 0.12;
  const pennant = slab(
    [
      [0.03, y - 0.75],
      [0.8, y - 0.62],
      [1.25, y - 0.72],
      [1.9, y - 0.5],
      [1.35, y - 0.42],
      [1.75, y - 0.16],
      [1, y - 0.06],
      [0.03, y],
    ],
    0.03,
    0.03,
  );
  return {
    pieces: [
      [pole, "wood"],
      [pennant, "cloth"],
    ],
    reach,
    lean,
  };
}

const stone = (size: number, reach: number, lean: number): Upright => ({
  ...{ pieces: [[rockGeometry(6, 1).scale(1.7 * size, 1.1 * size, 1.2 * size), "stone"]], reach, lean },
});

export const STANDARDS: ThreesPlan = {
  ...{ name: "steppe standards", seed: 31391, half: 185 },
  kinds: () => [
    {
      tall: [standard(3, 0.25, 0.06), standard(2.7, 0.25, 0.14)],
      leaning: [stone(0.95, 0.8, 0.1)],
      fallen: [stone(0.55, 0, 0.2)],
    },
  ],
  scenes: steppeScenes,
  tones: {
    ...STEPPE_TONES,
    wood: { side: [0.36, 0.28, 0.2], top: [0.6, 0.5, 0.36] },
    cloth: { side: [0.95, 0.16, 0.12], top: [0.95, 0.16, 0.12] },
    stone: { side: [0.62, 0.56, 0.44], top: [1.05, 0.98, 0.78] },
  },
  taken: ({ world: { nodes } }) => [...nodes, ...scatterBushes(nodes.filter(({ kind }) => kind === "tree"))],
  free: (x, z, pad) =>
    vargaHeight(x, z) > 0.6 &&
    (inWheat(x, z) ? vargaRoadDist(x, z) > 3.5 + pad : !vargaKeepOut(x, z, pad)) &&
    trackDist(FREE_WAYS, x, z) > 1.6 + pad,
};
