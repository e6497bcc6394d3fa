/** The peaks' own shape: wedges of rock and ice that the frost has pushed up, all the same way. */
import { ICE_PLACES, iceHeight } from "../../terrain/regions/ice";
import { distTo, makeTrack, type Segment, trackDist } from "../../terrain/regions/shared";
import type { ThreesPlan, Upright, UprightKind } from "../threes";
import { wedge } from "../uprights";
import { scatterPines } from "./scatter";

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

/** From the south one sees the snow on their backs, their blue ends, and the edge between. */
const HEADING = 1.1;

const FRONTS = [
  [
    [-1.1, -0.5],
    [1.2, -0.5],
    [1, 1.5],
    [0.35, 3.1],
    [-0.15, 2.3],
    [-0.9, 1.3],
  ],
  [
    [-1.3, -0.5],
    [1.1, -0.5],
    [0.95, 1.1],
    [0.5, 1.6],
    [-0.45, 2.9],
    [-1.15, 1.2],
  ],
] as const;

const up = (tone: string, outline: (typeof FRONTS)[number], size: number, reach: number, lean: number): Upright => {
  const shape = wedge(outline, 2.3).scale(size, size, size);
  return { pieces: [[shape, tone]], reach: reach * size, lean, toward: HEADING };
};
const kind = (share: number, tone: string): UprightKind => ({
  share,
  tall: FRONTS.map((front) => up(tone, front, 1.15, 0.85, 0.1)),
  leaning: FRONTS.map((front) => up(tone, front, 0.72, 0.8, 0.24)),
  fallen: FRONTS.map((front) => up(tone, front, 0.42, 0, 0.45)),
});

export const WEDGES: ThreesPlan = {
  ...{ name: "peak wedges", seed: 7401, ways: WAYS, half: 140, open: [15, 11] },
  kinds: () => [kind(0.6, "rock"), kind(0.4, "ice")],
  tones: {
    rock: { side: [0.42, 0.55, 0.82], top: [2.3, 2.8, 3.7], snowed: true },
    ice: { side: [0.5, 0.95, 1.4], top: [2.3, 2.8, 3.7], snowed: true },
  },
  taken: ({ world }) => [...scatterPines("medio").map(({ tree }) => tree), ...world.nodes],
  free: (x, z, pad) =>
    iceHeight(x, z) < 20 &&
    trackDist(ways, x, z) > 2.6 + pad &&
    trackDist(FREE_WAYS, x, z) > 1.6 + pad &&
    distTo(x, z, post) > post.r + 3 + pad &&
    distTo(x, z, lair) > lair.r + 3 + pad &&
    distTo(x, z, gate) > 11 + pad &&
    distTo(x, z, east) > 13 + pad,
};
