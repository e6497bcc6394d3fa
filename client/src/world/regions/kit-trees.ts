import {
  type BufferAttribute,
  type BufferGeometry,
  type Material,
  Matrix4,
  type Mesh,
  type Object3D,
  Vector3,
} from "three";
import { placeClone, placeSoloTree, soloTreeLimit } from "../areas/kits";
import { treeNode } from "../gathering-spots";
import type { TreeRecord } from "../types";
import type { Placed, Upright } from "./near-things";
import type { Site } from "./site";
import { type Rgb, rootCollar } from "./wood-shapes";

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

/** Sets down what the land's kit has a model of, and answers what is left to draw. */
export const placeFromKit = ({ kits, copies, drawn }: Site, placed: readonly Placed[]): Placed[] =>
  placed.flatMap((one) => {
    const { x, z, r, s, form } = one;
    const { kit } = form;
    const model = kit && kits[kit.name]?.[kit.model];
    if (!model) return one;
    copies.push(placeClone(model, x, drawn(x, z) - 0.08, z, r, s * kit.size));
    return kit.foot ? { x, z, r, s: s * kit.size, form: kit.foot } : [];
  });

const _ends = [new Vector3(), new Vector3(), new Vector3()];

/** Where a model's trunk stands at `high` metres above its ground: the middle of its bark, and how far that is away. */
function trunkOf(model: Object3D, high: number): { x: number; z: number; r: number } {
  const cuts: Vector3[] = [];
  const own = new Matrix4().copy(model.matrixWorld).invert();
  model.traverse((object) => {
    const { geometry, material, matrixWorld } = object as Mesh<BufferGeometry, Material>;
    if (!geometry || material.alphaTest > 0) return;
    const { index, attributes } = geometry;
    const points = attributes["position"] as BufferAttribute;
    for (let i = 0; i + 2 < (index ?? points).count; i += 3) {
      _ends.forEach((end, k) => {
        end.fromBufferAttribute(points, index ? index.getX(i + k) : i + k);
        end.applyMatrix4(matrixWorld).applyMatrix4(own);
      });
      _ends.forEach((a, k) => {
        const b = _ends[(k + 1) % 3]!;
        if (a.y > high !== b.y > high) cuts.push(a.clone().lerp(b, (high - a.y) / (b.y - a.y)));
      });
    }
  });
  const middle = cuts.reduce((sum, cut) => sum.addScaledVector(cut, 1 / cuts.length), new Vector3());
  const away = cuts.map((cut) => Math.hypot(cut.x - middle.x, cut.z - middle.z)).sort((a, b) => a - b);
  return { x: middle.x, z: middle.z, r: away[away.length >> 1] ?? 0 };
}

/**
 * Roots for a kit's trees, whose trunks end where the ground begins; `size` is theirs for a tree of size 1, `sunk` how deep they lie. Trees that we
 * draw ourselves have some.
 */
export function rootsOf(
  { kits }: Site,
  trees: readonly TreeRecord[],
  { kit, model }: Pick<Wood, "kit" | "model">,
  { tone, moss = 0, size = 1, sunk, heart }: { tone: string; moss?: number; size?: number; sunk?: number; heart?: Rgb },
): Placed[] {
  const forms = ["a", "b", "c"].map((variant, k): Upright | null => {
    const shape = kits[kit]?.[`${model}_${variant}`];
    if (!shape) return null;
    const { x, z, r } = trunkOf(shape, 0.7);
    // A wide one is as low as the others, so that it hides nobody, and stays when its trunk gives way.
    const low = Math.min(1, 0.36 / r);
    const collar = (fine: boolean) =>
      rootCollar(1.08 * r, 3 + 4 * k, moss, fine, heart)
        .scale(1, low, 1)
        .translate(x, 0, z);
    const bulk = { wide: 0, high: 0, middle: 0, rest: 1 };
    return { pieces: [[collar(true), tone]], far: [[collar(false), tone]], reach: 0, bulk, sunk };
  });
  return trees.flatMap(({ x, z, s, r, v }) => {
    const form = forms[v] ?? forms[0];
    return form ? [{ x, z, s: size * s, r, form }] : [];
  });
}
