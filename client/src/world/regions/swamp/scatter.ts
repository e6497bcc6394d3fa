/**
 * Where the swamp's trees, reeds, ores and herbs stand. Plain records, without a mesh, in world metres. What one can
 * gather has sources of chance of its own.
 */
import { richVeinAt } from "../../../base/noise";
import { makeRng, type Rng } from "../../../base/random";
import { RITUAL } from "../../../combat/rules/events/settings";
import { RED_RICH } from "../../../data";
import type { Quality } from "../../../render/types";
import { crowded, fewer, herbNode, oreNode, within } from "../../gathering-spots";
import { distTo, pointIn } from "../../terrain/regions/shared";
import { nearCryptPath, SWAMP, SWAMP_PLACES, swampHeight } from "../../terrain/regions/swamp";
import type { BoulderRecord, GroundPoint, ResourceNode, TreeRecord, WorldPoint } from "../../types";

/** Metres of water over whatever lies in it, away from its shore. */
export const KNEE = 0.4;

/**
 * Trees, ores and herbs each have a generator of their own, so a changed rule for one leaves the
 * others where they stood. Boulders and growth draw from the caller's generator instead.
 */
const TREE_SEED = 23041;
const ORE_SEED = 23042;
const HERB_SEED = 23043;

const { post, gate, exit, desf } = SWAMP_PLACES;

const world = pointIn(SWAMP);

/** The drowned altar. Whatever chance sets among its stones is left out, after its draws are made. */
const ALTAR = { x: RITUAL.altar.x - SWAMP.cx, z: RITUAL.altar.z };
/**
 * Takes world points, as it is asked once the records are made: taking SWAMP.cx off x brings a
 * point back to the local frame of ALTAR. z is the same in both.
 */
const atAltar = ({ x, z }: GroundPoint, r: number): boolean => distTo(x - SWAMP.cx, z, ALTAR) < r;

export interface SwampTree {
  tree: TreeRecord;
  wood: string;
}

export function scatterSwampTrees(quality: Quality): SwampTree[] {
  const rng = makeRng(TREE_SEED);
  const trees: SwampTree[] = [];
  // Both qualities read the same sequence from its start, so before the altar is cleared the 100
  // trees are the first 100 of the 170.
  const wanted = quality === "baixo" ? 100 : 170;
  for (let tries = 0; tries < 4000 && trees.length < wanted; tries++) {
    const [x, z] = [within(rng, 145), within(rng, 145)];
    const h = swampHeight(x, z);
    if (h < -0.5 || h > 10 || distTo(x, z, post) < post.r + 4 || nearCryptPath(x, z)) continue;
    if ([gate, exit, desf].some((place) => distTo(x, z, place) < 12)) continue;
    // The draw for an oak is made above 0.6 alone; lower ground skips it. Moving that bound shifts
    // the sequence, and with it the trees that follow.
    const type = h > 0.6 && rng() < 0.4 ? "oak" : "dead";
    const [s, r] = [0.8 + 0.6 * rng(), 6.28 * rng()];
    const wood = rng() < 0.7 ? "teixo" : "freixo";
    const tree: TreeRecord = { type, v: tries % 3, ...world(x, h - 0.1, z), s, r, decor: type === "dead" };
    trees.push({ tree, wood });
  }
  // Trees dropped here have already counted towards wanted, so the list may come back shorter;
  // nothing fills the gap.
  return trees.filter(({ tree }) => !atAltar(tree, 4.5));
}

export function scatterSwampOres(): ResourceNode[] {
  const rng = makeRng(ORE_SEED);
  const ores: ResourceNode[] = [];
  const taken: GroundPoint[] = [];
  for (let tries = 0; tries < 4000 && ores.length < 50; tries++) {
    const [x, z] = [within(rng, 140), within(rng, 140)];
    const h = swampHeight(x, z);
    if (h < 0.4 || h > 14 || distTo(x, z, post) < post.r + 4 || nearCryptPath(x, z) || crowded(taken, x, z, 5))
      continue;
    taken.push({ x, z });
    const at = world(x, h + 0.15, z);
    // richVeinAt is asked in world metres and gets no generator, so a change to RED_RICH cannot
    // move an ore.
    ores.push(oreNode(rng() < 0.65 ? "verita" : "bronze", at, richVeinAt(at.x, at.z, RED_RICH)));
  }
  return ores;
}

export function scatterSwampHerbs(): ResourceNode[] {
  const rng = makeRng(HERB_SEED);
  const herbs: ResourceNode[] = [];
  for (let tries = 0; tries < 3000 && herbs.length < 30; tries++) {
    const [x, z] = [within(rng, 140), within(rng, 140)];
    const h = swampHeight(x, z);
    // Herbs, unlike ores, keep no distance from one another. Past its position a herb draws
    // nothing, so new bounds do not shift later candidates.
    if (h < 0.1 || h > 4 || distTo(x, z, post) < post.r + 3 || nearCryptPath(x, z)) continue;
    herbs.push(herbNode("herb_swamp", world(x, h, z)));
  }
  return herbs;
}

export function scatterSwampBoulders(rng: Rng): BoulderRecord[] {
  const boulders: BoulderRecord[] = [];
  for (let tries = 0; tries < 2000 && boulders.length < 120; tries++) {
    const [x, z] = [within(rng, 150), within(rng, 150)];
    const h = swampHeight(x, z);
    if (h < 0.2 || distTo(x, z, post) < post.r + 2 || nearCryptPath(x, z)) continue;
    // Squaring the draw favours small stones: 0.5 gives 0.4 + 2.2 * 0.25 = 0.95, while the upper
    // end is 2.6.
    const s = 0.4 + 2.2 * rng() ** 2;
    boulders.push({ ...world(x, h - 0.2, z), s, r: 6 * rng() });
  }
  return boulders.filter((boulder) => !atAltar(boulder, 9));
}

const GONE = "";

/** A copy of a kit's model, or of the plain shape that stands for it. */
export interface SwampGrowth extends WorldPoint {
  model: string;
  r: number;
  s: number;
}

interface GrowthRule {
  tries: number;
  wanted: readonly [usual: number, low: number];
  half: number;
  /** Whether a thing grows at a local point of this height; answers the height at which it stands. */
  place(x: number, z: number, h: number): number | null;
  models: readonly [first: string, second: string, share: number];
  /**
   * The second number is added to the first and is no maximum: [1.05, 0.35] runs from 1.05 to 1.4.
   */
  size: readonly [least: number, more: number];
}

/** Reeds stood and stumps lay here once. The boulders behind them hang on their draws. */
const GROWTHS: readonly GrowthRule[] = [
  {
    ...{ tries: 6000, wanted: [340, 140], half: 150, models: [GONE, GONE, 0.6], size: [1.05, 0.35] },
    place: (x, z, h) => (h >= -0.35 && h <= 0.5 && distTo(x, z, post) >= post.r ? h + (h < -0.05 ? 0.2 : -0.05) : null),
  },
  {
    ...{ tries: 6000, wanted: [130, 60], half: 150, models: ["nenufar_a", "nenufar_b", 0.5], size: [0.6, 0.8] },
    // A pad lies 0.45 above the bed, but not under 0.02: a bed at -0.3 puts it at 0.15, one at
    // -0.6 at 0.02.
    place: (_x, _z, h) => (h <= -0.3 ? Math.max(0.02, h + KNEE + 0.05) : null),
  },
  {
    ...{ tries: 3000, wanted: [40, 40], half: 140, models: [GONE, GONE, 0.5], size: [0.8, 0.4] },
    place: (x, z, h) =>
      h >= -0.2 && distTo(x, z, post) >= post.r + 3 && distTo(x, z, gate) >= 10 && !nearCryptPath(x, z) ? h : null,
  },
];

/** Lily pads. */
export function scatterSwampGrowth(rng: Rng, quality: Quality): SwampGrowth[] {
  // The rules run in order on one generator, so changing the bounds or tries of one moves what the
  // next ones set.
  return GROWTHS.flatMap(
    ({ tries, wanted: [most, low], half, place, models: [first, second, share], size: [least, more] }) => {
      const found: SwampGrowth[] = [];
      for (let n = 0; n < tries && found.length < most; n++) {
        const [x, z] = [within(rng, half), within(rng, half)];
        const y = place(x, z, swampHeight(x, z));
        if (y === null) continue;
        const model = rng() < share ? first : second;
        found.push({ model, ...world(x, y, z), r: 6.28 * rng(), s: least + more * rng() });
      }
      // Thinned after the search, so quality does not change how far the generator has run when
      // the caller draws from it next.
      return fewer(found, quality, low);
    },
  ).filter(({ model }) => model !== GONE);
}
