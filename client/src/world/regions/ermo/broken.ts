/** The waste's own shape: broken uprights. Nothing lies flat here that could stand broken. */
import type { BufferGeometry } from "three";
import { ERMO_ROAD, ermoHeight } from "../../terrain/regions/ermo";
import { makeTrack, trackDist } from "../../terrain/regions/shared";
import type { ThreesPlan, Upright, UprightKind } from "../threes";
import { slab, tail } from "../uprights";
import { snappedTrunk } from "../wood-shapes";
import { nearErmoLandmark, scatterDeadWood } from "./scatter";
import { WASTE_TONES, wasteScenes } from "./scenes";

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [150, 60, 216, 60],
  [40, -78, 8, -78],
  [-178, 0, -172, 2],
]);

const SLABS = [
  [
    [-0.55, -0.4],
    [0.6, -0.4],
    [0.5, 1.9],
    [0.12, 3],
    [-0.16, 2.5],
    [-0.46, 2.7],
  ],
  [
    [-0.7, -0.4],
    [0.62, -0.4],
    [0.56, 1.5],
    [0.3, 1.75],
    [-0.1, 2.6],
    [-0.52, 2.2],
  ],
] as const;

const laid = (shape: BufferGeometry): BufferGeometry => shape.rotateZ(1.46).translate(1.2, 0.2, 0);

const stone = (shape: BufferGeometry, reach: number, lean?: number): Upright => ({
  ...{ pieces: [[shape, "stone"]], reach },
  ...(lean !== undefined && { lean }),
});
const wood = (shape: BufferGeometry, reach: number, lean?: number): Upright => ({
  ...{ pieces: [[shape, "wood"]], reach },
  ...(lean !== undefined && { lean }),
});

/** What the storm has left of a wall, and a black post with a torn cloth. */
function ruin(): UprightKind {
  const wall = slab(
    [
      [-1.5, -0.4],
      [1.3, -0.4],
      [1.25, 0.5],
      [0.8, 0.75],
      [0.55, 1.5],
      [-0.1, 1.65],
      [-0.35, 2.3],
      [-1.1, 2.5],
      [-1.45, 1.9],
    ],
    0.6,
    0.45,
  );
  const post = slab(
    [
      [-0.1, -0.4],
      [0.1, -0.4],
      [0.08, 3.3],
      [0.02, 3.6],
      [-0.09, 3.2],
    ],
    0.2,
    0.14,
  );
  const cloth = slab(
    [
      [0.05, 3.1],
      [0.06, 2.1],
      [0.35, 2.35],
      [0.5, 1.75],
      [0.8, 2.2],
      [1.05, 1.95],
      [1, 2.85],
    ],
    0.03,
    0.03,
  );
  const flag: Upright = {
    pieces: [
      [post, "wood"],
      [cloth, "cloth"],
    ],
    reach: 0.25,
    lean: 0.12,
  };
  return {
    share: 0.2,
    tall: [flag],
    leaning: [stone(wall, 0.9, 0.06)],
    fallen: [stone(laid(slab(SLABS[1], 0.4, 0.3)), 0)],
  };
}

const kinds = (): UprightKind[] => [
  {
    share: 0.45,
    tall: [wood(snappedTrunk(4.2, 0.29, 3), 0.45, 0.08), wood(snappedTrunk(3.4, 0.33, 8), 0.5, 0.1)],
    leaning: [wood(snappedTrunk(2.8, 0.25, 5), 0.5, 0.5), wood(snappedTrunk(2.5, 0.22, 11), 0.45, 0.62)],
    fallen: [wood(laid(snappedTrunk(2.9, 0.26, 13)), 0), wood(snappedTrunk(1, 0.36, 17, 0), 0.5)],
  },
  {
    share: 0.35,
    tall: SLABS.map((outline) => stone(slab(outline, 0.62, 0.4), 0.6, 0.1)),
    leaning: [stone(slab(SLABS[1], 0.5, 0.34).scale(0.85, 0.85, 0.85), 0.6, 0.42)],
    fallen: [stone(laid(slab(SLABS[0], 0.5, 0.36).scale(0.8, 0.8, 0.8)), 0)],
  },
  ruin(),
];

export const BROKEN: ThreesPlan = {
  ...{ name: "waste uprights", seed: 58537, ways: ERMO_ROAD, half: 178, open: [15, 11], kinds },
  scenes: wasteScenes,
  tones: {
    ...WASTE_TONES,
    snow: { side: [1.12, 1.34, 1.85], top: [1.12, 1.34, 1.85], snowed: true },
    stone: { side: [0.3, 0.33, 0.4], top: [1.35, 1.6, 2.2], snowed: true },
    wood: { side: [0.13, 0.125, 0.135], top: [1.35, 1.6, 2.2], snowed: true },
    cloth: { side: [0.3, 0.05, 0.06], top: [0.3, 0.05, 0.06] },
  },
  lee: () => ({ pieces: [[tail(0.85, 0.36, 2.4), "snow"]], reach: 0, toward: 2.3 }),
  taken: ({ world }) => [...scatterDeadWood("medio"), ...world.nodes],
  free(x, z, pad) {
    const h = ermoHeight(x, z);
    return h > 0.5 && h < 20 && !nearErmoLandmark(x, z, pad) && trackDist(FREE_WAYS, x, z) > 1.6 + pad;
  },
};
