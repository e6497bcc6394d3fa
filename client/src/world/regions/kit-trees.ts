import { placeClone, placeSoloTree, soloTreeLimit } from "../areas/kits";
import { treeNode } from "../gathering-spots";
import type { TreeRecord } from "../types";
import type { Site } from "./site";

interface Wood {
  /** The kit, and its models without their last letter. */
  kit: string;
  model: string;
  /** Metres round the stem that stop a walker. */
  girth(tree: TreeRecord): number;
  /** Whether such a tree may be felled at all. */
  falls?(tree: TreeRecord): boolean;
}

/**
 * Places trees as models of the region's kit. The first of them can be felled, each alone; the others adorn, and are
 * merged. Without the kit whoever calls draws plain ones: the answer is false.
 */
export function placeKitTrees(
  { world, grp, quality, kits, copies }: Site,
  trees: readonly { tree: TreeRecord; wood: string }[],
  { kit, model, girth, falls = () => true }: Wood,
): boolean {
  const models = ["a", "b", "c"].map((variant) => kits[kit]?.[`${model}_${variant}`]);
  const [plain] = models;
  const most = soloTreeLimit(quality !== "baixo");
  let solo = 0;
  for (const { tree, wood } of trees) {
    const { x, y, z, s, r } = tree;
    if (plain) {
      const shape = models[tree.v] ?? plain;
      if (!tree.decor && falls(tree) && solo < most) {
        solo++;
        placeSoloTree(grp, shape, tree);
      } else {
        tree.decor = true;
        copies.push(placeClone(shape, x, y, z, r, s));
      }
    }
    world.grid.add(x, z, girth(tree), "tree");
    if (!tree.decor) world.nodes.push(treeNode(tree, wood));
  }
  return !!plain;
}
