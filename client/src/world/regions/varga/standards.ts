/** The steppe's own shape: low, wide, with flags. The clans mark their pastures by them. */
import { distTo, makeTrack, trackDist } from "../../terrain/regions/shared";
import { VARGA_PLACES, vargaHeight, vargaRoadDist } from "../../terrain/regions/varga";
import { boulder, chunk, cloth, hanging, post, put, sewnStar, together } from "../set-shapes";
import type { ThreesPlan, Upright } from "../threes";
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

/** A pole among stones, with a long pennant that has flown in every storm. The clan's sun is sewn on it. */
function standard(high: number, reach: number, lean: number): Upright {
  const y = high - 0.1;
  const edges = [
    [
      [0.05, y, 0],
      [0.7, y - 0.1, 0.08],
      [1.45, y - 0.02, 0],
    ],
    [
      [0.05, y - 0.72, 0.04],
      [0.7, y - 0.74, 0.2],
      [1.4, y - 0.6, 0.1],
    ],
  ] as const;
  return {
    pieces: [
      [put(post(high, 0.065), 0, 0, 0), "wood"],
      [cloth(...edges, { notch: 0.3 }), "cloth"],
      [sewnStar(hanging(...edges), 0.3, 0.5, 8, 0.24, 0.13), "bone"],
      [
        together(
          ...[0.4, 1.9, 3.1, 4.6].map((a, k) => put(chunk(90 + k, 0.2, 0.24), 0.2 * Math.cos(a), 0, 0.2 * Math.sin(a))),
        ),
        "stone",
      ],
    ],
    reach,
    lean,
  };
}

/** Stones that the frost has brought up. */
const stones = (wide: number, high: number, reach: number, seed: number): Upright => ({
  pieces: [
    [boulder(seed, wide, high, 0.8 * wide), "stone"],
    [put(chunk(seed + 1, 0.4 * wide, 0.5 * high), 0.95 * wide, 0, 0.45 * wide), "stone"],
  ],
  far: [[chunk(seed, wide, high), "stone"]],
  reach,
});

export const STANDARDS: ThreesPlan = {
  ...{ name: "steppe standards", seed: 31391, half: 185 },
  kinds: () => [
    {
      tall: [standard(2.2, 0.25, 0.06), standard(2, 0.25, 0.12)],
      leaning: [stones(1.25, 0.95, 1, 81), stones(1.05, 1.2, 0.85, 84)],
      fallen: [stones(0.6, 0.4, 0, 87)],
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
    (inWheat(x, z) ? vargaRoadDist(x, z) > 3.5 + pad : !vargaKeepOut(x, z, pad, false)) &&
    trackDist(FREE_WAYS, x, z) > 1.6 + pad,
};
