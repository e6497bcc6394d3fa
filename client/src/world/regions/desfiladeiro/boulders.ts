/** Low stacks of the canyon's own beds, at the foot of its walls and on their steps. */
import type { Object3D } from "three";
import { makeRng } from "../../../base/random";
import { type Bed, strata } from "../../../render/geometry/strata";
import type { BoulderRecord } from "../../types";
import type { Placed, Upright } from "../near-things";
import type { Site } from "../site";

/** The canyon's sandstone, from the darkest bed to the palest, which is the hardest. */
export const BEDS = {
  dark: [0.6, 0.3, 0.23],
  red: [0.92, 0.46, 0.31],
  ochre: [1.08, 0.63, 0.4],
  pale: [1.26, 0.86, 0.6],
} as const;

/** Half the width of a boulder of size 1. */
const GIRTH = 0.66;

/** Each soft bed lies farther in than the one below, each hard one juts out. Half its width is 1. */
function boulder(seed: number): Upright {
  const rng = makeRng(seed);
  const rows = ["dark", "dark", "ochre", "red", "pale", "red"] as const;
  let r = 1;
  const beds = rows.map((row, k): Bed => {
    // The lowest is a foot for slopes: in flat ground nothing of it shows.
    if (!k) return { high: 3, r: 1.02, color: BEDS.dark };
    const hard = k % 2 === 0;
    r -= hard ? -0.05 : 0.08 + 0.12 * rng();
    const slid = [0.1 * (rng() - 0.5), 0.1 * (rng() - 0.5)] as const;
    return { high: (hard ? 0.16 : 0.36) * (0.8 + 0.5 * rng()), r, color: BEDS[row], slid };
  });
  return {
    pieces: [[strata(beds, { seed, sides: 6, from: -3, spread: 0.9, worn: 0.3, broken: 0.4 }), "stone"]],
    far: [[strata(beds, { seed, sides: 5, from: -3, spread: 0.9, worn: 0.3, broken: 0.4, plain: true }), "stone"]],
    reach: 1,
    tread: { wide: 1, high: beds.slice(1).reduce((sum, { high }) => sum + high, 0) },
  };
}

const dropped = new WeakMap<Object3D, readonly Placed[]>();

/** Sets down their obstacles. `bouldersIn` hands the boulders to whoever draws the land's things. */
export function dropBoulders({ world, grp }: Site, all: readonly BoulderRecord[]): void {
  const forms = [3, 11, 19, 27, 35].map(boulder);
  const placed = all.map(({ x, z, s, r }, k): Placed => {
    if (s > 0.8) world.grid.add(x, z, GIRTH * s, "rock");
    return { x, z, r, s: GIRTH * s, form: forms[k % forms.length]! };
  });
  dropped.set(grp, placed);
}

export const bouldersIn = ({ grp }: Site): readonly Placed[] => dropped.get(grp) ?? [];
