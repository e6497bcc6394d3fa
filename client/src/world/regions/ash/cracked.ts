/** The heath's own shape: basalt that split as it cooled, in whose clefts it still glows. */
import { smoothstep } from "../../../base/numbers";
import { MASMORRA_ENTRANCES } from "../../terrain/dungeons/levels";
import { ASH, ASH_LAYOUT, ashHeight } from "../../terrain/regions/ash";
import { distTo, makeEven, makeTrack, type Segment, trackDist } from "../../terrain/regions/shared";
import { firelight } from "../on-the-ground";
import type { ThreesPlan, Upright } from "../threes";
import { bouldersIn } from "./boulders";
import { type Columns, columns } from "./columns";
import { scatterCharred } from "./scatter";
import { HEATH_TONES, heathScenes } from "./scenes";

const { post, gate, east, south, caldera, pools } = ASH_LAYOUT;

const WAYS: readonly Segment[] = [
  [gate.x, gate.z, post.x - post.r, post.z],
  [post.x + post.r, post.z, caldera.x - 30, caldera.z],
  [caldera.x - 30, caldera.z, east.x, east.z],
  [caldera.x - 30, caldera.z, south.x, south.z],
];
const ways = makeTrack(WAYS);
const even = makeEven(ashHeight, 135);
const stair = { x: MASMORRA_ENTRANCES.forja.x - ASH.cx, z: MASMORRA_ENTRANCES.forja.z };
const KEPT = [
  [post, post.r + 4],
  [gate, 14],
  [east, 14],
  [south, 16],
  [stair, 13],
] as const;

const basalt = (made: Columns, reach: number, lean = 0): Upright => ({
  pieces: [
    [columns(made), "basalt"],
    // What burns in a cleft shines out of it, onto the ground before it.
    ...(made.heat ? [[firelight(1.9, made.heat[0], made.heat[1] + 0.9), "ember light"] as const] : []),
  ],
  far: [[columns({ ...made, plain: true }), "basalt"]],
  ...{ reach, lean },
});

/** Columns that hardly rise above the ground, and follow it: one walks over them. */
const paved = (made: Columns, clear: number): Upright => ({
  pieces: [[columns(made), "paving"]],
  far: [[columns({ ...made, plain: true }), "paving"]],
  ...{ reach: 0, clear },
});

/** A ridge that falls away to all sides, most steeply toward the camera. */
const ridge =
  (tall: number, wide: number, deep: number, x0 = 0, least = 0.3) =>
  (x: number, z: number): number => {
    const away = Math.hypot((x - x0) / wide, (z + 0.45 * deep) / (z > -0.45 * deep ? 1.5 * deep : 0.8 * deep));
    return away > 1 ? 0 : least + tall * (1 - away ** 1.4);
  };

/** The same ridge, torn open from its middle toward the camera. */
const torn = (tall: number, wide: number, deep: number, cleft: number) => {
  const whole = ridge(tall, wide, deep);
  return (x: number, z: number): number => {
    const open = smoothstep(cleft + 0.12, cleft - 0.1, Math.abs(x - 0.2 * z)) * smoothstep(-0.5 * deep, -0.2 * deep, z);
    const high = whole(x, z);
    return high ? (open > 0.5 ? 0.26 : Math.max(high, z < 0.5 * deep ? 0.5 : 0)) : 0;
  };
};

const [R, GRID] = [0.3, { wide: 7, deep: 6 }];

export const CRACKED: ThreesPlan = {
  ...{ large: 2.6, boulders: true, gaps: true },
  ...{ name: "heath slabs", seed: 42407, half: 135 },
  kinds: () => [
    {
      tall: [
        basalt({ ...GRID, seed: 3, r: R, high: torn(2.7, 1.5, 1.1, 0.5), heat: [0, 0.25, 1.25] }, 1.3),
        basalt({ ...GRID, seed: 11, r: 0.33, high: ridge(3.1, 1.25, 1.1, 0.2) }, 1.2, 0.05),
        basalt({ ...GRID, seed: 19, r: 0.34, high: torn(2.1, 1.7, 1.2, 0.56), heat: [0, 0.3, 1.4] }, 1.5),
      ],
      leaning: [
        basalt({ ...GRID, seed: 23, r: 0.26, high: ridge(1.5, 0.8, 0.8) }, 0.75, 0.3),
        basalt({ ...GRID, seed: 31, r: 0.28, high: ridge(1.2, 0.9, 0.7) }, 0.8, 0.22),
      ],
      fallen: [
        paved({ ...GRID, seed: 37, r: 0.3, high: ridge(0.2, 1.4, 0.9, 0, 0.25) }, 1.1),
        paved({ ...GRID, seed: 41, r: 0.27, high: ridge(0.2, 0.9, 0.8, 0, 0.25) }, 0.8),
      ],
    },
  ],
  scenes: heathScenes,
  tones: {
    ...HEATH_TONES,
    basalt: { side: [1, 1, 1], top: [1, 1, 1] },
    paving: { side: [0.8, 0.8, 0.8], top: [1, 1, 1] },
  },
  taken: (site) => [...scatterCharred("medio"), ...site.world.nodes, ...bouldersIn(site).filter(({ s }) => s > 0.8)],
  free: (x, z, pad) =>
    ashHeight(x, z) < 17 &&
    // Out of a steep slope only the heads of a few columns would look.
    even(x, z, pad, 0.6) &&
    trackDist(ways, x, z) > 3 + pad &&
    KEPT.every(([place, r]) => distTo(x, z, place) > r + pad) &&
    pools.every(([px, pz, r]) => distTo(x, z, { x: px, z: pz }) > 1.5 * r + 1.5 + pad),
};
