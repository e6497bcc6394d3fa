/** The heath's own shape: cracked slabs, in whose clefts it still glows. */
import type { BufferGeometry } from "three";
import { MASMORRA_ENTRANCES } from "../../terrain/dungeons/levels";
import { ASH, ASH_LAYOUT, ashHeight } from "../../terrain/regions/ash";
import { distTo, makeTrack, type Segment, trackDist } from "../../terrain/regions/shared";
import type { ThreesPlan, Upright } from "../threes";
import { slab } from "../uprights";
import { snappedTrunk } from "../wood-shapes";
import { scatterCharred } from "./scatter";

const { post, gate, east, south, caldera, pools } = ASH_LAYOUT;

const WAYS: readonly Segment[] = [
  [gate.x, gate.z, post.x - post.r, post.z],
  [post.x + post.r, post.z, caldera.x - 30, caldera.z],
  [caldera.x - 30, caldera.z, east.x, east.z],
  [caldera.x - 30, caldera.z, south.x, south.z],
];
const ways = makeTrack(WAYS);
const stair = { x: MASMORRA_ENTRANCES.forja.x - ASH.cx, z: MASMORRA_ENTRANCES.forja.z };
const KEPT = [
  [post, post.r + 4],
  [gate, 14],
  [east, 14],
  [south, 16],
  [stair, 13],
] as const;

const LEFT = [
  [-1.05, -0.5],
  [-0.05, -0.5],
  [-0.16, 0.8],
  [0.03, 1.5],
  [-0.14, 2.5],
  [-0.7, 2.2],
  [-1.1, 0.9],
] as const;
const RIGHT = [
  [0.09, -0.5],
  [1, -0.5],
  [1.08, 1],
  [0.7, 1.75],
  [0.18, 1.6],
  [-0.02, 0.8],
] as const;
const CLEFT = [
  [-0.14, -0.4],
  [0.14, -0.4],
  [0.12, 1.35],
  [-0.1, 1.3],
] as const;

function split(size: number, reach: number, lean: number, place = (shape: BufferGeometry) => shape): Upright {
  const part = (outline: Parameters<typeof slab>[0], thick: number): BufferGeometry =>
    place(slab(outline, thick, 0.75 * thick).scale(size, size, size));
  return {
    pieces: [
      [part(LEFT, 0.62), "stone"],
      [part(RIGHT, 0.56), "stone"],
      [part(CLEFT, 0.4), "ember"],
    ],
    ...{ reach, lean },
  };
}

export const CRACKED: ThreesPlan = {
  ...{ name: "heath slabs", seed: 42407, ways: WAYS, half: 135, open: [17, 13] },
  kinds: () => [
    {
      share: 0.7,
      tall: [split(1.2, 0.9, 0.07), split(1.05, 0.8, 0.12)],
      leaning: [split(0.75, 0.6, 0.36)],
      fallen: [split(0.85, 0, 0, (shape) => shape.rotateX(-1.32).translate(0, 0.24, 0.7))],
    },
    {
      share: 0.3,
      tall: [{ pieces: [[snappedTrunk(3.6, 0.3, 23), "coal"]], reach: 0.45, lean: 0.1 }],
      leaning: [{ pieces: [[snappedTrunk(2.3, 0.24, 29), "coal"]], reach: 0.4, lean: 0.5 }],
      fallen: [split(0.6, 0.5, 0.2)],
    },
  ],
  tones: {
    stone: { side: [0.27, 0.24, 0.25], top: [0.78, 0.7, 0.65] },
    ember: { side: [3.6, 0.95, 0.22], top: [3.6, 0.95, 0.22] },
    coal: { side: [0.14, 0.125, 0.125], top: [0.36, 0.33, 0.32] },
  },
  taken: ({ world }) => [...scatterCharred("medio"), ...world.nodes],
  free: (x, z, pad) =>
    ashHeight(x, z) < 17 &&
    trackDist(ways, x, z) > 3 + pad &&
    KEPT.every(([place, r]) => distTo(x, z, place) > r + pad) &&
    pools.every(([px, pz, r]) => distTo(x, z, { x: px, z: pz }) > 1.5 * r + 1.5 + pad),
};
