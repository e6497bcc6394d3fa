/** Fills the valley round the town: forest, stones, ores, herbs and ground cover, with what stands in the way. */
import type { Object3D } from "three";
import { segmentDist } from "../../base/numbers";
import type { Rng } from "../../base/random";
import type { Steps } from "../../base/steps";
import { cityLod } from "../../render/perf-state";
import type { Quality } from "../../render/types";
import { addOres, blockBoulders, treeNode } from "../gathering-spots";
import type { Placed } from "../regions/near-things";
import { MASMORRA_ENTRANCES } from "../terrain/dungeons/levels";
import type { TreeRecord, World } from "../types";
import { strewBoulders } from "../vegetation/fieldstones";
import { growGroundCover } from "../vegetation/place-cover";
import { placeHerbs } from "../vegetation/place-herbs";
import { placeOreRocks } from "../vegetation/place-rocks";
import { plantTrees } from "../vegetation/plant-trees";
import {
  blocksOpenWay,
  pickTreeWood,
  scatterBoulders,
  scatterCover,
  scatterHerbs,
  scatterOres,
  scatterTrees,
} from "./scatter";

const lying = new WeakMap<Object3D, readonly Placed[]>();

/** The valley's boulders, for whoever draws its things. */
export const bouldersIn = (scene: Object3D): readonly Placed[] => lying.get(scene) ?? [];

/** Whether a point lies on the rails before the mine's mouth, where no grass grows. */
function onMineTrack(x: number, z: number): boolean {
  const { x: x0, z: z0, ry } = MASMORRA_ENTRANCES.covas;
  return segmentDist(x, z, x0, z0, x0 + 6 * Math.sin(ry), z0 + 6 * Math.cos(ry)) < 1.6;
}

/**
 * Plants the valley and returns its trees. The steps share one source of chance with the town before them,
 * so their order is part of the map.
 */
export function* growNature(scene: Object3D, world: World, quality: Quality, rng: Rng): Steps<TreeRecord[]> {
  const { M, grid, nodes } = world;

  const trees = scatterTrees(rng, quality);
  yield;
  // Soft shadows draw what receives them, too: there the trees throw their own.
  plantTrees(scene, M, trees, rng, undefined, quality === "medio" && cityLod.on);
  yield;
  for (const tree of trees) {
    grid.add(tree.x, tree.z, 0.42 * tree.s, "tree");
    if (!tree.decor && tree.type !== "dead") nodes.push(treeNode(tree, pickTreeWood(tree)));
  }

  yield;
  const ores = scatterOres();
  const boulders = scatterBoulders(rng, quality, ores);
  placeOreRocks(scene, M, ores, [], rng);
  lying.set(scene, strewBoulders(boulders, rng));
  addOres(world, ores);
  blockBoulders(world, boulders, "valley");

  yield;
  const herbs = scatterHerbs();
  placeHerbs(scene, M, herbs, rng);
  nodes.push(...herbs);
  yield;

  // A bush in the way is left out only now, after all its draws.
  const covers = scatterCover(rng, quality).filter(({ type, x, z }) => type !== "bush" || !blocksOpenWay(x, z, 0.4));
  for (const cover of covers) if (cover.type !== "bush" && onMineTrack(cover.x, cover.z)) cover.s = 0;
  yield;
  // Grass grows round the hero, with the rest of the undergrowth.
  const lasting = covers.filter(({ type }) => type !== "grass");
  yield* growGroundCover(scene, M, lasting, rng);
  const bushes = covers.filter(({ type }) => type === "bush");
  for (const { x, z } of bushes) grid.add(x, z, 0.4, "bush");
  grid.cover(
    "bushes valley",
    bushes.map(({ x, z, s }) => ({ x, z, r: 0.8 * s })),
  );
  return trees;
}
