/**
 * Where the heath's trees, stones, ores and herbs stand. Plain records, without a mesh, in world metres.
 *
 * Trees, ores and herbs have a source of chance of their own, so they are the same in every game, whatever
 * was built before them. The boulders come from the area's source.
 */
import { fbm, richVeinAt } from "../../../base/noise";
import { makeRng, type Rng } from "../../../base/random";
import type { Quality } from "../../../render/types";
import { crowded, herbNode, oreNode, within } from "../../gathering-spots";
import { MASMORRA_ENTRANCES } from "../../terrain/dungeons/levels";
import { ASH, ASH_LAYOUT, ashHeight } from "../../terrain/regions/ash";
import { distTo } from "../../terrain/regions/shared";
import type { BoulderRecord, ResourceNode, TreeRecord } from "../../types";

/** Source of the charred trees; ores, herbs and the herbs' turns follow with the next numbers. */
const TREE_SEED = 42401;
const ORE_SEED = 42402;
const HERB_SEED = 42403;

const { post, gate, caldera, pools } = ASH_LAYOUT;

const stair = { x: MASMORRA_ENTRANCES.forja.x - ASH.cx, z: MASMORRA_ENTRANCES.forja.z };

const world = (x: number, y: number, z: number) => ({ x: ASH.cx + x, y, z: ASH.cz + z });

/** Whether a local point keeps its distance from the post and from the way in. */
const clear = (x: number, z: number, fromPost: number, fromGate: number): boolean =>
  distTo(x, z, post) >= fromPost && distTo(x, z, gate) >= fromGate;

/** The burnt wood. Every fifth tree still has a core worth cutting; the others are scenery. */
export function scatterCharred(quality: Quality): TreeRecord[] {
  const rng = makeRng(TREE_SEED);
  const wanted = quality === "baixo" ? 90 : 150;
  const trees: TreeRecord[] = [];
  for (let tries = 0; tries < 3000 && trees.length < wanted; tries++) {
    const x = within(rng, 135);
    const z = within(rng, 135);
    const h = ashHeight(x, z);
    if (h > 14 || !clear(x, z, post.r + 4, 14) || distTo(x, z, caldera) < caldera.r) continue;
    if (fbm(0.03 * x + 40, 0.03 * z, 2) < 0.52) continue;
    const s = 0.8 + 0.7 * rng();
    trees.push({ ...world(x, h - 0.15, z), type: "dead", v: tries % 3, s, r: 6.28 * rng(), decor: true });
  }
  for (const tree of trees.filter((_, i) => i % 5 === 2).slice(0, 20)) delete tree.decor;
  return trees;
}

export function scatterAshOres(): ResourceNode[] {
  const rng = makeRng(ORE_SEED);
  const rocks: ResourceNode[] = [];
  for (let tries = 0; tries < 4000 && rocks.length < 60; tries++) {
    const lx = within(rng, 135);
    const lz = within(rng, 135);
    const h = ashHeight(lx, lz);
    const at = world(lx, h + 0.15, lz);
    if (h > 18 || !clear(lx, lz, post.r + 4, 14) || crowded(rocks, at.x, at.z, 5)) continue;
    const bronze = rng() < 0.7 || distTo(lx, lz, caldera) < caldera.r + 25;
    rocks.push(oreNode(bronze ? "bronze" : "cobre", at, richVeinAt(at.x, at.z)));
  }
  return rocks;
}

export function scatterAshBoulders(rng: Rng): readonly BoulderRecord[] {
  const boulders: BoulderRecord[] = [];
  for (let tries = 0; tries < 3000 && boulders.length < 220; tries++) {
    const x = within(rng, 150);
    const z = within(rng, 150);
    if (!clear(x, z, 24, 10)) continue;
    const size = 0.5 + 3.2 * rng() * rng();
    // Nothing may hide the way down to the Forja.
    const s = distTo(x, z, stair) < 10 + size ? Math.min(size, 0.6) : size;
    boulders.push({ ...world(x, ashHeight(x, z) - 0.2, z), s, r: 6 * rng() });
  }
  return boulders;
}

export function scatterAshHerbs(rocks: readonly ResourceNode[]): ResourceNode[] {
  const rng = makeRng(HERB_SEED);
  const herbs: ResourceNode[] = [];
  for (let tries = 0; tries < 3000 && herbs.length < 25; tries++) {
    const lx = within(rng, 135);
    const lz = within(rng, 135);
    const kind = rng() < 0.5 ? "herb_blue" : "herb_red";
    const h = ashHeight(lx, lz);
    const at = world(lx, h, lz);
    if (h > 12 || !clear(lx, lz, 25, 14) || distTo(lx, lz, caldera) < caldera.r + 6) continue;
    if (pools.some(([x, z, r]) => distTo(lx, lz, { x, z }) < r + 4) || crowded(rocks, at.x, at.z, 3)) continue;
    herbs.push(herbNode(kind, at));
  }
  return herbs;
}

export interface HeatherRecord extends BoulderRecord {
  model: "urze_a" | "urze_b";
}

export function scatterHeather(rng: Rng, quality: Quality): HeatherRecord[] {
  const wanted = quality === "baixo" ? 220 : 520;
  const tufts: HeatherRecord[] = [];
  for (let tries = 0; tries < 4000 && tufts.length < wanted; tries++) {
    const x = within(rng, 140);
    const z = within(rng, 140);
    const h = ashHeight(x, z);
    if (h > 12 || distTo(x, z, caldera) < caldera.r + 6 || distTo(x, z, post) < 6) continue;
    if (fbm(0.05 * x - 7, 0.05 * z + 3, 2) < 0.48) continue;
    const model = rng() < 0.5 ? "urze_a" : "urze_b";
    const r = 6.28 * rng();
    tufts.push({ model, ...world(x, h - 0.05, z), s: 0.7 + 0.6 * rng(), r });
  }
  return tufts;
}
