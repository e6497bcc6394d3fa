/** The canyon's own shape: stacked layers. What the river left standing beside its old bed. */
import { type Foot, rubble, skirt } from "../../../render/geometry/hewn";
import { type Bed, strata } from "../../../render/geometry/strata";
import { canyonDistance, DESFILADEIRO } from "../../terrain/regions/desfiladeiro";
import { makeTrack, trackDist } from "../../terrain/regions/shared";
import type { ThreesPlan, Upright } from "../threes";
import { BEDS, bouldersIn } from "./boulders";
import { blocked, even } from "./scatter";
import { CANYON_TONES, canyonScenes } from "./scenes";

/** Ways on which nothing may stand but what the map has. Local metres. */
const FREE_WAYS = makeTrack([
  [-20, -4, -20, 24],
  [-62, 22, -54, 22],
]);

type Row = readonly [bed: keyof typeof BEDS, high: number, r: number, slid?: number];

/** How deep it stands in the ground: on a slope the lower side of its foot lies bare. */
const ROOT = 2.4;

/** A column from below: what the river and the sand have left of each bed. */
function column(rows: readonly Row[], seed: number, reach: number, lean: number): Upright {
  const beds = rows.map(([bed, high, r, slid = 0], k): Bed => {
    return { high: k ? high : high + ROOT, r, color: BEDS[bed], slid: [slid, 0.5 * slid] };
  });
  const how = { seed, from: -0.4 - ROOT, spread: 0.8, worn: 0.1, broken: 0.42 };
  const foot: Foot = { x: 0.86 * rows[0]![2], z: 0.86 * rows[0]![2], wide: 0.7, high: 0.16, seed, shade: 0.66 };
  return {
    pieces: [
      [strata(beds, how), "stone"],
      ...rubble(foot, 3, 0.26).map((shape) => [shape, "broken"] as const),
      [skirt(foot), "sand"],
    ],
    far: [[strata(beds, { ...how, sides: 5, plain: true }), "stone"]],
    ...{ reach, lean },
    // What a cut would leave of its beds is a bowl: its broken stones and its sand are enough.
    needles: true,
  };
}

/** On the bed alone, and not against the foot of a wall, where ores lie: nobody climbs the heights, nor sees them. */
const onFoot = (x: number, z: number, pad: number, built = false): boolean =>
  canyonDistance(x, z) < (built ? -2.6 : -1.4) - pad;

export const STACKS: ThreesPlan = {
  ...{ large: 2.6, boulders: true },
  ...{ name: "canyon stacks", seed: 56931, half: 160 },
  kinds: () => [
    {
      tall: [
        // A cap of hard stone on a neck that the sand has thinned.
        column(
          [
            ["dark", 0.75, 1.05],
            ["red", 0.5, 0.86],
            ["ochre", 0.22, 0.94],
            ["red", 0.85, 0.6, 0.05],
            ["pale", 0.16, 0.72],
            ["red", 0.5, 0.56, 0.04],
            ["pale", 0.42, 1.02, -0.06],
            ["ochre", 0.2, 0.8],
          ],
          ...([31, 0.8, 0.04] as const),
        ),
        column(
          [
            ["dark", 0.9, 1.2],
            ["ochre", 0.24, 1.24],
            ["red", 0.6, 0.98, 0.05],
            ["pale", 0.2, 1.08],
            ["red", 0.7, 0.8, 0.06],
            ["ochre", 0.3, 0.9, 0.05],
            ["pale", 0.18, 0.66],
          ],
          ...([47, 0.9, 0.05] as const),
        ),
        column(
          [
            ["red", 0.8, 0.95],
            ["pale", 0.2, 1],
            ["dark", 0.7, 0.72, 0.04],
            ["red", 0.6, 0.62, 0.05],
            ["ochre", 0.24, 0.74],
            ["dark", 0.6, 0.56, -0.05],
            ["red", 0.5, 0.5],
            ["pale", 0.26, 0.64, 0.04],
          ],
          ...([53, 0.75, 0.07] as const),
        ),
      ],
      leaning: [
        column(
          [
            ["dark", 0.7, 0.9],
            ["ochre", 0.2, 0.92],
            ["red", 0.6, 0.66, 0.12],
            ["pale", 0.3, 0.86, 0.16],
          ],
          ...([59, 0.7, 0.14] as const),
        ),
        column(
          [
            ["red", 0.75, 1.05],
            ["pale", 0.16, 1.08],
            ["dark", 0.42, 0.8, 0.1],
            ["ochre", 0.26, 0.74, 0.06],
          ],
          ...([67, 0.8, 0.08] as const),
        ),
      ],
      fallen: [
        column(
          [
            ["dark", 0.6, 0.95],
            ["pale", 0.3, 0.9, 0.3],
          ],
          ...([71, 0.7, 0.1] as const),
        ),
        column(
          [
            ["red", 0.56, 0.72],
            ["ochre", 0.16, 0.84, -0.1],
            ["pale", 0.16, 0.7, -0.2],
          ],
          ...([83, 0.6, -0.14] as const),
        ),
      ],
    },
  ],
  scenes: canyonScenes,
  tones: {
    ...CANYON_TONES,
    stone: { side: [0.9, 0.88, 0.9], top: [0.96, 0.97, 0.98] },
    broken: { side: [0.72, 0.4, 0.3], top: [0.98, 0.6, 0.44], drift: true },
    sand: { side: [0.78, 0.42, 0.28], top: [0.78, 0.42, 0.28], drift: true },
  },
  taken: (site) => [
    ...site.world.nodes,
    ...bouldersIn(site).flatMap(({ x, z, s }) =>
      s > 0.7 ? { x, z, ...(s > 1.3 && even(x - DESFILADEIRO.cx, z, 0.7 * s, 0.32) && { tall: 1.1 * s }) } : [],
    ),
  ],
  free: (x, z, pad, built) =>
    onFoot(x, z, pad, built) &&
    !blocked(x, z, pad) &&
    even(x, z, pad + 0.5, built ? 0.16 : 0.28) &&
    trackDist(FREE_WAYS, x, z) > 1.6 + pad,
};
