/** The peaks' own shape: beds of rock and ice that the frost has broken and pushed up, all the same way. */
import { type BufferGeometry, Matrix4 } from "three";
import { skirt } from "../../../render/geometry/hewn";
import { type Bed, snowOn, strata } from "../../../render/geometry/strata";
import { ICE_PLACES, iceHeight } from "../../terrain/regions/ice";
import { distTo, makeEven, makeTrack, type Segment, trackDist } from "../../terrain/regions/shared";
import { snowRockPlaces } from "../snow-rocks";
import type { ThreesPlan, Upright } from "../threes";
import { scatterPines } from "./scatter";
import { PEAK_TONES, peakScenes } from "./scenes";

const { post, gate, lair, east } = ICE_PLACES;

const WAYS: readonly Segment[] = [
  [gate.x, gate.z, post.x - post.r, post.z],
  [post.x + post.r, post.z, lair.x - lair.r - 6, lair.z],
  [post.x + post.r, post.z, east.x, east.z],
];
const ways = makeTrack(WAYS);
const even = makeEven(iceHeight, 150);
/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [-98, -26, -98, -4],
  [-108, -16, -86, -16],
  [-104, -9, -102, -9],
]);

/** From the south one sees their broken ends, and the snow on their backs. */
const HEADING = 0.45;

/** The side that then looks at the camera. */
const FACING = 0.5 * Math.PI + HEADING;

/** All beds rise toward their broken end. */
const RISE = new Matrix4().set(1, 0, 0, 0, 0, 1, 0.62, 0, 0, 0, 1, 0, 0, 0, 0, 1);

/** What the frost has pushed up, from the darkest rock to the bluest ice. */
const BEDS = {
  dark: [0.62, 0.68, 0.74],
  rock: [0.95, 1, 1.05],
  ice: [0.92, 1.62, 1.95],
  deep: [0.55, 1.2, 1.7],
} as const;

type Row = readonly [bed: keyof typeof BEDS, high: number, r: number, x?: number, z?: number];

/** From below. All but the lowest have slid a little. */
const HEAPS: readonly (readonly [seed: number, rows: readonly Row[]])[] = [
  [
    11,
    [
      ["ice", 1.7, 1.2],
      ["rock", 0.55, 1.1, -0.12, -0.06],
      ["deep", 0.3, 1.02, 0.02],
      ["dark", 0.62, 0.84, -0.08, 0.1],
    ],
  ],
  [
    31,
    [
      ["deep", 1.5, 1.22],
      ["ice", 0.7, 1.04, 0.14],
      ["dark", 0.3, 1, 0.02],
      ["rock", 0.5, 0.8, 0.14, -0.1],
    ],
  ],
  [
    47,
    [
      ["dark", 1.45, 1.3],
      ["ice", 0.85, 1.08, -0.1, -0.05],
      ["deep", 0.26, 0.96, -0.06],
    ],
  ],
  [
    59,
    [
      ["ice", 2.1, 1.02],
      ["dark", 0.36, 0.98, 0.05],
      ["ice", 0.8, 0.74, 0.1, 0.05],
    ],
  ],
  [
    73,
    [
      ["rock", 1.35, 1.25],
      ["dark", 0.4, 1.14, 0.1],
      ["ice", 0.55, 0.98, 0.05, 0.05],
      ["rock", 0.28, 0.9, 0.06],
    ],
  ],
];

function heap([seed, rows]: (typeof HEAPS)[number], size: number, plain: boolean): Upright["pieces"] {
  // A splinter is of one bed, or two.
  const left = size < 0.5 ? rows.slice(0, 2) : rows;
  const beds = left.map(([bed, high, r, x = 0, z = 0]): Bed => ({ high, r, color: BEDS[bed], slid: [x, z] }));
  const how = { seed, plain, from: -1.2, dusted: true, sides: 5, worn: 0.25, facing: FACING + 0.2 * Math.sin(seed) };
  const rising = [strata(beds, how), snowOn(beds, how, 0.34)].map((shape) => shape.applyMatrix4(RISE));
  const pieces: [BufferGeometry, string][] = [
    [rising[0]!, "bed"],
    [rising[1]!, "snow"],
  ];
  for (const [shape] of pieces) shape.scale(size, size, size);
  // The wind has heaped snow against it.
  const r = 1.12 * size * rows[0]![2];
  const bank = { x: r, z: r, wide: 0.35 + 0.25 * size, high: 0.25 * size, seed, shade: 0.45, snow: true } as const;
  if (!plain) pieces.push([skirt(bank), "bank"]);
  return pieces;
}

const up = (first: number, size: number, reach: number, lean: number): Upright[] =>
  [0, 1, 2].map((k): Upright => {
    const one = HEAPS[(first + k) % HEAPS.length]!;
    return {
      ...{ pieces: heap(one, size, false), far: heap(one, size, true) },
      ...{ reach: reach * size, lean, toward: HEADING },
    };
  });

/** Snow on the ledges lies in the shade of the bed above. */
const LEDGE = [1.35, 1.8, 2.65] as const;

export const WEDGES: ThreesPlan = {
  large: 2.6,
  ...{ name: "peak wedges", seed: 7401, half: 140 },
  kinds: () => [
    { tall: up(0, 1.15, 0.85, 0.08), leaning: up(2, 0.72, 0.8, 0.16), fallen: up(1, 0.42, 0, 0.2) },
    { tall: up(2, 1.05, 0.85, 0.05), leaning: up(4, 0.66, 0.8, 0.2), fallen: up(3, 0.46, 0, 0.16) },
  ],
  scenes: peakScenes,
  tones: {
    ...PEAK_TONES,
    bed: { side: [0.5, 0.62, 0.86], top: LEDGE, bend: [0.35, 0.75] },
    "snowed stone": { side: [0.52, 0.6, 0.78], top: [1.05, 1.35, 1.95], bend: [0.45, 0.95] },
    "snow cap": { side: [0.9, 1.35, 2.2], top: [1.8, 2.2, 2.95], bend: [0.3, 0.9] },
    snow: { side: [0.72, 1.15, 2], top: [2.05, 2.5, 3.3], bend: [0.4, 0.9] },
    bank: { side: [0.82, 1.28, 2.2], top: [0.82, 1.28, 2.2], drift: true, snowed: true },
  },
  taken: (site) => [...scatterPines("medio").map(({ tree }) => tree), ...site.world.nodes, ...snowRockPlaces(site)],
  free: (x, z, pad, built) =>
    iceHeight(x, z) < 32 &&
    even(x, z, pad, built ? 0.16 : 0.65) &&
    trackDist(ways, x, z) > 2.6 + pad &&
    trackDist(FREE_WAYS, x, z) > 2.4 + pad &&
    distTo(x, z, post) > post.r + 3 + pad &&
    distTo(x, z, lair) > lair.r + 3 + pad &&
    distTo(x, z, gate) > 11 + pad &&
    distTo(x, z, east) > 13 + pad,
};
