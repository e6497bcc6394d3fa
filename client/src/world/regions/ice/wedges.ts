/** The peaks' own shape: beds of rock and ice that the frost has broken and pushed up, all the same way. */
import { ICE_PLACES, iceHeight } from "../../terrain/regions/ice";
import { distTo, makeEven, makeTrack, type Segment, trackDist } from "../../terrain/regions/shared";
import { crag, type Ledge } from "../crag";
import { snowRockPlaces } from "../snow-rocks";
import type { ThreesPlan, Upright } from "../threes";
import { scatterPines } from "./scatter";
import { PEAK_TONES, peakScenes } from "./scenes";

/**
 * Describes how broken beds of rock and ice are strewn over the peaks: their shapes, their tones,
 * the scenes among them and the ground they must leave free. The plan is data and callbacks, so
 * crags are built and places tested only when the plan is used. Ways and places are in the
 * region's local metres, as is the point that `free` is given.
 */
const { post, gate, lair, east } = ICE_PLACES;

/**
 * From the gate to the fort's west edge, then from its east edge to the lair and to the east gate.
 * These are straight lines, not the bends that the signs follow.
 */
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

/** From the highest ledge to the lowest. */
const CRAGS: readonly (readonly Ledge[])[] = [
  [
    [-0.35, -0.25, 1.25, 2],
    [0.75, 0.35, 1.05, 1.05],
    [-0.5, 0.95, 0.8, 0.6],
  ],
  [
    [0, -0.3, 1.45, 1.6],
    [-0.95, 0.55, 0.9, 0.8],
  ],
  [
    [-0.5, 0, 1.05, 2.35],
    [0.55, -0.35, 1.1, 1.45],
    [0.6, 0.75, 0.85, 0.7],
  ],
  [
    [0.1, 0, 1.3, 1.35],
    [1.1, 0.5, 0.7, 0.6],
  ],
  [
    [-0.2, -0.2, 1.5, 1.75],
    [0.8, 0.75, 0.9, 0.95],
    [-1.1, 0.6, 0.75, 0.7],
  ],
];

/**
 * Makes three crags from neighbouring outlines, wrapping at the end of the list: `first` 3 takes
 * outlines 3, 4 and 0. The seeds step by 7 for each `first`, so sets with a different `first`
 * share none, while those with the same one are the same crags at another size.
 */
const up = (first: number, size: number, reach: number, stone = "bed"): Upright[] =>
  [0, 1, 2].map((k): Upright => {
    // Size scales place, radius and height alike, which keeps the proportions: at 1.15 a ledge 2
    // high becomes 2.3.
    const ledges = CRAGS[(first + k) % CRAGS.length]!.map(
      ([x, z, r, high]): Ledge => [size * x, size * z, size * r, size * high],
    );
    const seed = 11 + 7 * first + k;
    return crag({ seed, ledges, snow: 0.1 + 0.1 * size, stone, cap: "snow", reach: reach * size });
  });

export const WEDGES: ThreesPlan = {
  ...{ large: 2.6, gaps: true },
  ...{ name: "peak wedges", seed: 7401, half: 140 },
  kinds: () => [
    { tall: up(0, 1.15, 0.95), leaning: up(3, 0.72, 0.9), fallen: up(1, 0.4, 0) },
    { tall: up(2, 1.05, 0.95), leaning: up(1, 0.66, 0.9, "glacier"), fallen: up(3, 0.46, 0) },
  ],
  scenes: peakScenes,
  tones: {
    ...PEAK_TONES,
    bed: { side: [0.5, 0.62, 0.86], top: [0.86, 1.02, 1.34], bend: [0.5, 0.95] },
    // Old ice, which the frost has pushed up among the rock.
    glacier: { side: [0.36, 0.95, 1.55], top: [1.2, 1.7, 2.3], bend: [0.5, 0.95] },
    "snowed stone": { side: [0.52, 0.6, 0.78], top: [0.84, 1, 1.32], bend: [0.45, 0.95] },
    "snow cap": { side: [0.95, 1.4, 2.3], top: [1.66, 2.1, 3.1], bend: [0.2, 0.85], snowed: true },
    snow: { side: [0.95, 1.4, 2.3], top: [1.66, 2.1, 3.1], bend: [0.2, 0.85], snowed: true },
    bank: { side: [1.01, 1.46, 2.47], top: [1.01, 1.46, 2.47], drift: true, snowed: true },
  },
  // Asks for the longer list of pines whatever the quality, so the wedges stand in the same places
  // for everyone. The nodes are read when this is called, so ores and herbs must be in the world
  // before then.
  taken: (site) => [...scatterPines("medio").map(({ tree }) => tree), ...site.world.nodes, ...snowRockPlaces(site)],
  // Each distance grows with `pad`, the room the piece itself needs: with a pad of 1 it must be
  // more than 4 metres outside the fort's radius. Built things need far more even ground than the
  // rest, 0.16 against 0.8.
  free: (x, z, pad, built) =>
    iceHeight(x, z) < 32 &&
    even(x, z, pad, built ? 0.16 : 0.8) &&
    trackDist(ways, x, z) > 2.6 + pad &&
    trackDist(FREE_WAYS, x, z) > 2.4 + pad &&
    distTo(x, z, post) > post.r + 3 + pad &&
    distTo(x, z, lair) > lair.r + 3 + pad &&
    distTo(x, z, gate) > 11 + pad &&
    distTo(x, z, east) > 13 + pad,
};
