/** Where the peaks' pines, ores, herbs and snowy rocks stand. Plain records in world metres. */
import { fbm, richVeinAt } from "../../../base/noise";
import { makeRng, type Rng } from "../../../base/random";
import { RED_RICH } from "../../../data";
import type { Quality } from "../../../render/types";
import { crowded, herbNode, oreNode, within } from "../../gathering-spots";
import { ICE, ICE_PLACES, iceHeight } from "../../terrain/regions/ice";
import { distTo, pointIn } from "../../terrain/regions/shared";
import type { BoulderRecord, GroundPoint, ResourceNode, TreeRecord } from "../../types";

/**
 * Picks spots for pines, ores, herbs and rocks by drawing random points and dropping those that
 * are too high, too near a place or, for ores, too close together. Candidates are tested in the
 * region's local metres and turned into world metres only when they are kept. Pines, ores and
 * herbs each start their own generator from a fixed seed, so they come out the same on every call
 * and in whatever order they are called. The rocks draw from the caller's generator instead. Each
 * loop has a cap on its tries, so a list may come back shorter than wanted.
 */
const TREE_SEED = 7393;
const ORE_SEED = 7394;
const HERB_SEED = 7395;

const { post, gate, lair } = ICE_PLACES;

const world = pointIn(ICE);

export interface PeakTree {
  tree: TreeRecord;
  wood: string;
}

/**
 * Quality only decides where the loop stops, so the 90 pines of "baixo" are the first 90 of the
 * longer list. Other code can ask for the longer list and know that it covers both.
 */
export function scatterPines(quality: Quality): PeakTree[] {
  const rng = makeRng(TREE_SEED);
  const trees: PeakTree[] = [];
  const wanted = quality === "baixo" ? 90 : 160;
  for (let tries = 0; tries < 4000 && trees.length < wanted; tries++) {
    const [x, z] = [within(rng, 150), within(rng, 150)];
    const h = iceHeight(x, z);
    if (h > 20 || distTo(x, z, post) < post.r + 4 || distTo(x, z, lair) < lair.r + 4 || distTo(x, z, gate) < 12)
      continue;
    // Slowly changing noise gathers the pines into woods with clearings between them.
    if (fbm(0.03 * x - 11, 0.03 * z + 4, 2) < 0.48) continue;
    // About four in ten are not mere decoration. The wood is drawn for decorative pines too, so
    // that the sequence does not depend on this choice.
    const decor = rng() >= 0.4;
    const [s, r] = [0.8 + 0.5 * rng(), 6.28 * rng()];
    const wood = rng() < 0.6 ? "ebano" : "teixo";
    trees.push({ tree: { type: "pine", v: tries % 3, ...world(x, h - 0.1, z), s, r, decor }, wood });
  }
  return trees;
}

export function scatterPeakOres(): ResourceNode[] {
  const rng = makeRng(ORE_SEED);
  const ores: ResourceNode[] = [];
  // Holds local points, because `crowded` is asked with local ones; world points here would break
  // the spacing of 5.
  const taken: GroundPoint[] = [];
  for (let tries = 0; tries < 4000 && ores.length < 55; tries++) {
    const [x, z] = [within(rng, 145), within(rng, 145)];
    const h = iceHeight(x, z);
    if (h > 22 || distTo(x, z, post) < post.r + 4 || distTo(x, z, lair) < lair.r || crowded(taken, x, z, 5)) continue;
    taken.push({ x, z });
    const at = world(x, h + 0.15, z);
    // Whether a vein is rich hangs on its place in the world, not on another draw.
    ores.push(oreNode(rng() < 0.6 ? "valorita" : "verita", at, richVeinAt(at.x, at.z, RED_RICH)));
  }
  return ores;
}

export function scatterPeakHerbs(): ResourceNode[] {
  const rng = makeRng(HERB_SEED);
  const herbs: ResourceNode[] = [];
  for (let tries = 0; tries < 3000 && herbs.length < 25; tries++) {
    const [x, z] = [within(rng, 145), within(rng, 145)];
    const h = iceHeight(x, z);
    if (h > 18 || distTo(x, z, post) < post.r + 3 || distTo(x, z, lair) < lair.r) continue;
    herbs.push(herbNode("herb_ice", world(x, h, z)));
  }
  return herbs;
}

export function scatterSnowRocks(rng: Rng): BoulderRecord[] {
  const rocks: BoulderRecord[] = [];
  for (let tries = 0; tries < 3000 && rocks.length < 200; tries++) {
    const [x, z] = [within(rng, 160), within(rng, 160)];
    if (distTo(x, z, post) < post.r + 2 || distTo(x, z, gate) < 10) continue;
    // Squaring favours small rocks: sizes run from 0.5 to 3.9, but a draw of 0.5 gives only 1.35.
    const s = 0.5 + 3.4 * rng() ** 2;
    rocks.push({ ...world(x, iceHeight(x, z) - 0.2, z), s, r: 6 * rng() });
  }
  // Four lie together, and leave open snow between them and the next.
  return rocks.map((rock, k) => {
    // The first of each four stays where it was and the next three gather round it. Rock 6 goes to
    // rock 4; with sizes 1 and 2 they end up 1.8 apart.
    const first = rocks[k - (k % 4)]!;
    const far = k % 4 ? 0.5 * (first.s + rock.s) + 0.3 : 0;
    return { ...rock, x: first.x + far * Math.cos(1.9 * k), z: first.z + far * Math.sin(1.9 * k) };
  });
}
