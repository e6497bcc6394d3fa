/** The waste's own shape: broken uprights. Nothing lies flat here that could stand broken. */
import type { BufferGeometry } from "three";
import { makeRng } from "../../../base/random";
import { type Cut, hewn, skirt } from "../../../render/geometry/hewn";
import { ermoHeight } from "../../terrain/regions/ermo";
import { makeEven, makeTrack, trackDist } from "../../terrain/regions/shared";
import { snowRockPlaces } from "../snow-rocks";
import type { ThreesPlan, Upright, UprightKind } from "../threes";
import { slab as sheet } from "../uprights";
import { snappedTrunk } from "../wood-shapes";
import { nearErmoPlace, scatterDeadWood } from "./scatter";
import { WASTE_TONES, wasteScenes } from "./scenes";

const even = makeEven(ermoHeight, 190);

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [150, 60, 216, 60],
  [40, -78, 8, -78],
  [-178, 0, -172, 2],
]);

const laid = (shape: BufferGeometry): BufferGeometry => shape.rotateZ(1.62).translate(1.4, 0.2, 0);

/** Black slate that somebody set upright: the cold has left no head whole. */
interface Slate {
  seed: number;
  wide: number;
  high: number;
  thick: number;
  /** How steep its break is, and to which side it falls. */
  slant: number;
}

function slate({ seed, wide, high, thick, slant }: Slate): Cut[] {
  const rng = makeRng(seed);
  const some = (least: number, more: number): number => least + more * rng();
  const [x, z] = [0.5 * wide, 0.5 * thick];
  return [
    [1, some(0.03, 0.06), some(-0.1, 0.2), x],
    [-1, some(0.03, 0.06), some(-0.1, 0.2), x],
    [some(-0.08, 0.16), 0.05, 1, z],
    [some(-0.08, 0.16), 0.05, -1, z],
    [0, -1, 0, 0.5],
    [slant, 1, some(-0.2, 0.4), high],
    [-0.45 * slant, 1, some(-0.4, 0.6), 0.97 * high],
    // Flakes that the frost has taken off its edges.
    [1, some(0.2, 0.4), 1, x + 0.42 * z + 0.16 * high],
    [-1, some(0.1, 0.3), 1, x + 0.5 * z + 0.1 * high],
    [-1.2, 1, some(-0.3, 0.6), 0.6 * x + 0.84 * high],
    [1, some(0.3, 0.4), -0.9, x + 0.45 * z + 0.2 * high],
  ];
}

/** Frost lies along its edges, and snow round its foot. */
function slab(made: Slate, reach: number, lean: number): Upright {
  const [x, z] = [0.5 * made.wide, 0.5 * made.thick];
  const bank = skirt({ x, z, wide: 0.8, high: 0.17, seed: made.seed, shade: 0.45, snow: true });
  const stone = (plain: boolean): BufferGeometry =>
    hewn(slate(made), { seed: made.seed, worn: 0.9, plain, buried: -0.3 });
  return {
    pieces: [
      [stone(false), "stone"],
      [bank, "bank"],
    ],
    far: [[stone(true), "stone"]],
    ...{ reach, lean },
  };
}

/** One that has fallen, and sticks out of the snow with one end. */
function sunk(made: Slate): Upright {
  const lie = (plain: boolean): BufferGeometry =>
    hewn(slate(made), { seed: made.seed, worn: 0.9, plain })
      .rotateX(-0.5 * Math.PI + 0.2)
      .rotateY(0.4)
      .translate(0, 0.08, 0.5 * made.high);
  return {
    pieces: [[lie(false), "fallen"]],
    far: [[lie(true), "fallen"]],
    reach: 0,
  };
}

/** A trunk that the storm snapped. Snow has buried its foot. */
const trunk = (high: number, r: number, seed: number, lean: number): Upright => {
  const bank = skirt({ x: r, z: r, wide: 0.7, high: 0.17, seed, shade: 0.45, snow: true });
  return {
    pieces: [
      [snappedTrunk(high, r, seed, 2, true).translate(0, -0.3, 0), "wood"],
      [bank, "bank"],
    ],
    ...{ reach: 0.5, lean },
  };
};

/** What the storm has left of a wall, and a black post with a torn cloth. */
function ruin(): UprightKind {
  const wall = [
    { seed: 61, wide: 0.95, high: 2.5, thick: 0.62, slant: -0.5 },
    { seed: 67, wide: 0.9, high: 1.65, thick: 0.56, slant: 0.4 },
    { seed: 71, wide: 0.9, high: 0.8, thick: 0.6, slant: 0.6 },
  ];
  const standing = (plain: boolean): BufferGeometry[] =>
    wall.map((one, k) =>
      hewn(slate(one), { seed: one.seed, worn: 0.9, plain, buried: -0.3 }).translate(0.93 * (k - 1), 0, 0.05 * (k % 2)),
    );
  const post = hewn(
    [
      [1, 0.02, 0.3, 0.13],
      [-1, 0.02, 0.2, 0.12],
      [0.2, 0.02, 1, 0.12],
      [-0.3, 0.02, -1, 0.13],
      [0, -1, 0, 0.4],
      [0.8, 1, 0.3, 3.6],
      [-1.4, 1, 0, 3.6],
    ],
    { edge: 0.03, worn: 0.8, buried: -0.3 },
  );
  const cloth = sheet(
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
    tall: [flag],
    leaning: [
      {
        pieces: standing(false).map((shape) => [shape, "stone"] as const),
        far: standing(true).map((shape) => [shape, "stone"] as const),
        ...{ reach: 0.9, lean: 0.05 },
      },
    ],
    fallen: [sunk({ seed: 73, wide: 1.05, high: 2, thick: 0.5, slant: 0.5 })],
  };
}

const kinds = (): UprightKind[] => [
  {
    tall: [trunk(4.2, 0.3, 3, 0.08), trunk(3.5, 0.34, 8, 0.1)],
    leaning: [trunk(3.1, 0.25, 5, 0.5), trunk(2.9, 0.22, 11, 0.62)],
    fallen: [{ pieces: [[laid(snappedTrunk(2.9, 0.26, 13, 2, true)), "log"]], reach: 0 }],
  },
  {
    tall: [
      slab({ seed: 5, wide: 1.15, high: 2.7, thick: 0.6, slant: 0.9 }, 0.6, 0.08),
      slab({ seed: 13, wide: 1.3, high: 2.4, thick: 0.62, slant: -0.7 }, 0.6, 0.1),
      slab({ seed: 29, wide: 0.95, high: 3.1, thick: 0.66, slant: 1.2 }, 0.6, 0.14),
    ],
    leaning: [
      slab({ seed: 37, wide: 1, high: 2, thick: 0.5, slant: -0.8 }, 0.6, 0.42),
      slab({ seed: 43, wide: 0.85, high: 1.7, thick: 0.55, slant: 0.6 }, 0.6, 0.3),
    ],
    fallen: [
      sunk({ seed: 47, wide: 0.95, high: 2.2, thick: 0.5, slant: 0.8 }),
      sunk({ seed: 53, wide: 1.15, high: 1.7, thick: 0.6, slant: -0.6 }),
    ],
  },
  ruin(),
];

export const BROKEN: ThreesPlan = {
  large: 3.2,
  ...{ name: "waste uprights", seed: 58541, half: 178, kinds },
  scenes: wasteScenes,
  tones: {
    ...WASTE_TONES,
    "snowed stone": { side: [0.36, 0.4, 0.5], top: [0.85, 1.05, 1.45], bend: [0.45, 0.95] },
    "snow cap": { side: [0.8, 1.1, 1.7], top: [1.6, 1.9, 2.45], bend: [0.3, 0.86], snowed: true },
    stone: { side: [0.3, 0.33, 0.41], top: [1.5, 1.8, 2.35], bend: [0.55, 0.85] },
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
      even(x, z, pad, built ? 0.16 : 0.5) &&
      h < 20 &&
      !nearErmoPlace(x, z, pad) &&
      trackDist(FREE_WAYS, x, z) > 1.6 + pad
    );
  },
};
