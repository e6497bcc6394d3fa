/** The heath's own shape: cracked slabs, in whose clefts it still glows. */
import type { BufferGeometry } from "three";
import { lerp, smoothstep } from "../../../base/numbers";
import { makeRng } from "../../../base/random";
import { type Cut, cleave, type Foot, hewn, moved, rubble, skirt } from "../../../render/geometry/hewn";
import { MASMORRA_ENTRANCES } from "../../terrain/dungeons/levels";
import { ASH, ASH_LAYOUT, ashHeight } from "../../terrain/regions/ash";
import { distTo, makeTrack, type Segment, trackDist } from "../../terrain/regions/shared";
import type { ThreesPlan, Upright } from "../threes";
import { snappedTrunk } from "../wood-shapes";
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
const stair = { x: MASMORRA_ENTRANCES.forja.x - ASH.cx, z: MASMORRA_ENTRANCES.forja.z };
const KEPT = [
  [post, post.r + 4],
  [gate, 14],
  [east, 14],
  [south, 16],
  [stair, 13],
] as const;

/** A piece of the old crust, broken and pushed up: its glow has gone, but for the clefts. */
interface Crust {
  wide: number;
  high: number;
  thick: number;
  /** Where it has broken: how far from its middle, and how much the cleft leans. */
  clefts: readonly (readonly [at: number, leans: number])[];
  seed: number;
}

/** Its pieces, each a little higher or lower than its neighbour, and the glow between. */
function crust({ wide, high, thick, clefts, seed }: Crust, plain: boolean): Upright["pieces"] {
  const rng = makeRng(seed);
  const some = (least: number, more: number): number => least + more * rng();
  const [x, z] = [0.5 * wide, 0.5 * thick];
  const whole: Cut[] = [
    [1, some(0.02, 0.12), some(-0.2, 0.4), x],
    [-1, some(0.04, 0.16), some(-0.2, 0.4), x],
    [some(-0.1, 0.2), some(0.05, 0.1), 1, z],
    [some(-0.1, 0.2), some(0.05, 0.1), -1, z],
    [some(-0.5, 0.3), 1, some(-0.1, 0.3), high],
    [some(0.4, 0.5), 1, some(-0.3, 0.5), 0.92 * high + 0.2 * x],
    [0, -1, 0, 0.5],
    // Corners that frost and heat have taken.
    [1, 0.4, 0.9, x + 0.55 * z + 0.16 * high],
    [-1, 0.5, 0.8, x + 0.5 * z + 0.2 * high],
    [-0.8, 0.9, 0.2, 0.5 * x + 0.78 * high],
  ];
  let rest: readonly Cut[] = whole;
  const pieces: BufferGeometry[] = [];
  const drop = (cuts: readonly Cut[], k: number): void => {
    const down = k ? -some(0.06, 0.3) * high : 0;
    pieces.push(hewn(moved(cuts, 0, down, some(-0.1, 0.2) * thick), { seed: seed + k, plain, buried: -0.3 }));
  };
  clefts.forEach(([at, leans], k) => {
    const [left, right] = cleave(rest, [1, leans, some(-0.25, 0.5), at * x], some(0.08, 0.05));
    drop(left, k + 1);
    rest = right;
  });
  drop(rest, 0);
  // It shows in the clefts alone.
  const core = whole.map(
    ([a, b, c, far]): Cut => [a, b, c, b > 0.5 ? Math.min(1.15, 0.62 * far) : far - (Math.abs(a) > 0.9 ? 0.34 : 0.17)],
  );
  const foot: Foot = { x: x + 0.05, z: z + 0.05, wide: 0.65, high: 0.14, seed };
  return [
    ...pieces.map((shape) => [shape, "stone"] as const),
    [heated(hewn(core, { plain: true, buried: -0.3 }), 0.6 * high), "ember"],
    ...(plain ? [] : rubble(foot, 3, 0.3).map((shape) => [shape, "stone"] as const)),
    ...(plain ? [] : [[skirt(foot), "grit"] as const]),
  ];
}

/** White and yellow below, where it is hottest; a dull red above. */
function heated(shape: BufferGeometry, high: number): BufferGeometry {
  const [position, color] = [shape.getAttribute("position"), shape.getAttribute("color")];
  for (let i = 0; i < position.count; i++) {
    const cool = smoothstep(0, high, position.getY(i));
    color.setXYZ(i, lerp(1.1, 0.8, cool), lerp(2.3, 0.6, cool), lerp(2.6, 0.4, cool));
  }
  return shape;
}

const up = (made: Crust, reach: number, lean: number): Upright => ({
  ...{ pieces: crust(made, false), far: crust(made, true) },
  ...{ reach, lean },
});

export const CRACKED: ThreesPlan = {
  ...{ name: "heath slabs", seed: 42407, half: 135 },
  kinds: () => [
    {
      tall: [
        up({ wide: 2.3, high: 2.7, thick: 0.95, clefts: [[-0.2, 0.1]], seed: 3 }, 0.9, 0.07),
        up(
          {
            wide: 2.6,
            high: 2.2,
            thick: 1.1,
            clefts: [
              [-0.45, -0.1],
              [0.3, 0.14],
            ],
            seed: 11,
          },
          0.9,
          0.05,
        ),
        up({ wide: 2, high: 3, thick: 0.85, clefts: [[0.25, -0.12]], seed: 19 }, 0.8, 0.1),
      ],
      leaning: [
        up({ wide: 1.6, high: 1.7, thick: 0.7, clefts: [[0.1, 0.2]], seed: 23 }, 0.6, 0.36),
        up({ wide: 1.8, high: 1.4, thick: 0.8, clefts: [[-0.3, 0.1]], seed: 31 }, 0.6, 0.28),
      ],
      fallen: [
        up(
          {
            wide: 2.4,
            high: 0.34,
            thick: 1.9,
            clefts: [
              [-0.4, 0.1],
              [0.2, -0.2],
            ],
            seed: 37,
          },
          0,
          0.04,
        ),
        up({ wide: 1.9, high: 1.1, thick: 1.2, clefts: [[0, 0.2]], seed: 41 }, 0, 0.06),
      ],
    },
    {
      tall: [{ pieces: [[snappedTrunk(3.6, 0.3, 23), "coal"]], reach: 0.45, lean: 0.1 }],
      leaning: [{ pieces: [[snappedTrunk(2.3, 0.24, 29), "coal"]], reach: 0.4, lean: 0.5 }],
      fallen: [up({ wide: 1.3, high: 0.9, thick: 0.8, clefts: [[0.1, 0.1]], seed: 43 }, 0.5, 0.2)],
    },
  ],
  scenes: heathScenes,
  tones: {
    ...HEATH_TONES,
    stone: { side: [0.42, 0.38, 0.39], top: [0.66, 0.6, 0.57] },
    ember: { side: [3.6, 0.95, 0.22], top: [3.6, 0.95, 0.22] },
    grit: { side: [0.5, 0.4, 0.35], top: [0.5, 0.4, 0.35], drift: true },
    coal: { side: [0.25, 0.225, 0.225], top: [0.46, 0.42, 0.4] },
  },
  taken: ({ world }) => [...scatterCharred("medio"), ...world.nodes],
  free: (x, z, pad) =>
    ashHeight(x, z) < 17 &&
    trackDist(ways, x, z) > 3 + pad &&
    KEPT.every(([place, r]) => distTo(x, z, place) > r + pad) &&
    pools.every(([px, pz, r]) => distTo(x, z, { x: px, z: pz }) > 1.5 * r + 1.5 + pad),
};
