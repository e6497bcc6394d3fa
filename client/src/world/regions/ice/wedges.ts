/** The peaks' own shape: beds of rock and ice that the frost has broken and pushed up, all the same way. */
import { type BufferGeometry, Matrix4 } from "three";
import { ICE_PLACES, iceHeight } from "../../terrain/regions/ice";
import { distTo, makeTrack, type Segment, trackDist } from "../../terrain/regions/shared";
import type { ThreesPlan, Upright, UprightKind } from "../threes";
import { cracks, cushion, layer } from "../uprights";
import { scatterPines } from "./scatter";
import { PEAK_TONES, peakScenes } from "./scenes";

const { post, gate, lair, east } = ICE_PLACES;

const WAYS: readonly Segment[] = [
  [gate.x, gate.z, post.x - post.r, post.z],
  [post.x + post.r, post.z, lair.x - lair.r - 6, lair.z],
  [post.x + post.r, post.z, east.x, east.z],
];
const ways = makeTrack(WAYS);
/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [-98, -26, -98, -4],
  [-108, -16, -86, -16],
]);

/** From the south one sees their broken ends, and the snow on their backs. */
const HEADING = 0.45;

/** All beds rise toward their broken end. */
const RISE = new Matrix4().set(1, 0, 0, 0, 0, 1, 0.5, 0, 0, 0, 1, 0, 0, 0, 0, 1);

/** Heaps below this size have neither cracks nor a drift round them. */
const SMALL = 0.5;

type Bed = readonly [r: number, high: number, x: number, z: number, seed: number];

/** From below; each begins where the last one ends. */
const HEAPS: readonly (readonly Bed[])[] = [
  [
    [1.2, 1.7, 0, 0, 11],
    [1.08, 0.75, -0.14, -0.08, 23],
    [0.84, 0.7, -0.2, 0.1, 5],
  ],
  [
    [1.22, 1.6, 0, 0, 31],
    [1, 0.95, 0.16, 0, 8],
    [0.8, 0.5, 0.3, -0.1, 17],
  ],
];

/** The stone's picture, drawn out along the bed, shows its thin layers. */
function grained(bed: BufferGeometry): BufferGeometry {
  const uv = bed.getAttribute("uv");
  for (let i = 0; i < uv.count; i++) uv.setXY(i, 0.8 * uv.getX(i), 1.4 * uv.getY(i));
  return bed;
}

function heap(beds: readonly Bed[], tones: readonly string[], size: number): Upright["pieces"] {
  let y = -1.2;
  const pieces = beds.flatMap(([r, high, x, z, seed], k): [BufferGeometry, string][] => {
    const bed = grained(layer(r, high, seed, 0.97));
    const split = cracks(r, high, seed, 0.97);
    for (const shape of [bed, split]) shape.rotateZ(k === 1 ? 0.09 : 0).translate(x, y, z);
    y += 0.96 * high;
    const piece: [BufferGeometry, string] = [bed, tones[k]!];
    return size < SMALL ? [piece] : [piece, [split, "crack"]];
  });
  const [r, , x, z, seed] = beds.at(-1)!;
  pieces.push([cushion(1.03 * r, 0.42, seed, 0.85).translate(x, y - 0.12, z), "snow"]);
  for (const [piece] of pieces) piece.applyMatrix4(RISE);
  if (size >= SMALL) pieces.push([cushion(1.7, 0.55, beds[0]![4], 0.72).translate(0, 0.08, 0.08), "drift"]);
  for (const [piece] of pieces) piece.scale(size, size, size);
  return pieces;
}

const kind = (share: number, tones: readonly string[]): UprightKind => {
  const up = (size: number, reach: number, lean: number): Upright[] =>
    HEAPS.map((beds) => ({ pieces: heap(beds, tones, size), reach: reach * size, lean, toward: HEADING }));
  return { share, tall: up(1.15, 0.85, 0.08), leaning: up(0.72, 0.8, 0.16), fallen: up(0.42, 0, 0.2) };
};

/** Snow on the ledges lies in the shade of the bed above. */
const LEDGE = [1.35, 1.8, 2.65] as const;

export const WEDGES: ThreesPlan = {
  ...{ name: "peak wedges", seed: 7401, ways: WAYS, half: 140, open: [15, 11] },
  kinds: () => [kind(0.6, ["ice", "rock", "dark rock"]), kind(0.4, ["deep ice", "ice", "rock"])],
  scenes: peakScenes,
  tones: {
    ...PEAK_TONES,
    rock: { side: [0.5, 0.62, 0.88], top: LEDGE, snowed: true },
    "dark rock": { side: [0.34, 0.43, 0.64], top: LEDGE, snowed: true },
    ice: { side: [0.5, 1.05, 1.6], top: LEDGE, snowed: true },
    "deep ice": { side: [0.3, 0.8, 1.4], top: LEDGE, snowed: true },
    crack: { side: [0.1, 0.15, 0.26], top: [0.1, 0.15, 0.26] },
    snow: { side: [0.8, 1.3, 2.3], top: [2.5, 3, 3.9], bend: [0.45, 0.86] },
    drift: { side: [1.2, 1.65, 2.4], top: [1.44, 1.88, 2.44], drift: true },
  },
  taken: ({ world }) => [...scatterPines("medio").map(({ tree }) => tree), ...world.nodes],
  free: (x, z, pad) =>
    iceHeight(x, z) < 32 &&
    trackDist(ways, x, z) > 2.6 + pad &&
    trackDist(FREE_WAYS, x, z) > 1.6 + pad &&
    distTo(x, z, post) > post.r + 3 + pad &&
    distTo(x, z, lair) > lair.r + 3 + pad &&
    distTo(x, z, gate) > 11 + pad &&
    distTo(x, z, east) > 13 + pad,
};
