/*
 * Plants trees as instanced meshes, one for each shape and grid cell, so that many trees share few
 * draw calls. The records are first sorted by shape, then wood and leaves are laid out in separate
 * passes, and each record receives the meshes and instance indices that belong to it.
 * `plantBeside` reads those meshes back as models for further oaks, so it must run after
 * `plantTrees` on the same records; its own oaks get no handles.
 */
import { type BufferGeometry, Color, type Material, type Object3D } from "three";
import type { Rng } from "../../base/random";
import { flagsOf } from "../../render/flags";
import { cityLod } from "../../render/perf-state";
import type { MaterialSet } from "../../render/types";
import type { TreeRecord, WorldPoint } from "../types";
import { finishInstanced, groupByCell, LEAFY_CELL, makeInstanced, setInstance } from "./instancing";
import { outdoors } from "./outdoors";
import { shareTreeShadows } from "./tree-shadows";
import { facing, makeDeadTree, makeOakTree, makePineTree, type TreeShape } from "./trees";

/** All wood has a colour, or its one material would need two programs in turn. */
const LIVING_WOOD = new Color(1, 1, 1);
const DEAD_WOOD = new Color(0.55, 0.5, 0.5);

/** Leaves of one wood: fresh, dry and dark. */
const FOLIAGE = [new Color(1, 1, 1), new Color(1.04, 0.92, 0.74), new Color(0.74, 0.8, 0.86)] as const;
/**
 * Scratch colour, overwritten for each leafy tree.
 */
const _foliage = new Color();

/**
 * The forest's trees, and the handles by which each can be felled and grow again. Where they stand close, they may
 * share their shadows.
 */
export function plantTrees(
  parent: Object3D,
  materials: MaterialSet,
  trees: readonly TreeRecord[],
  rng: Rng,
  cell = LEAFY_CELL,
  sharedShadows = false,
): void {
  // These draw from the same `rng` as the leaf tints below: another order or number of shapes can
  // change the look of everything after it.
  const shapes = {
    oak: [makeOakTree(rng, 0), makeOakTree(rng, 1), makeOakTree(rng, 2)],
    pine: [makePineTree(rng), makePineTree(rng)],
    dead: [makeDeadTree(rng), makeDeadTree(rng)],
  } satisfies { [kind: string]: TreeShape[] };

  const kinds = new Map<string, { shape: TreeShape; crown: "leaf" | "leafAutumn" | "needle"; trees: TreeRecord[] }>();
  // Keyed by geometry, not by kind: "oak1" and "oak1a" need different leaf materials, but their
  // trunks go into one list.
  const timber = new Map<BufferGeometry, TreeRecord[]>();
  for (const tree of trees) {
    const autumn = tree.type === "autumn";
    const base = tree.type === "autumn" ? "oak" : tree.type;
    const variants = shapes[base];
    // Wraps round the variants at hand: a `v` of 4 gives oak 1 and pine 0.
    const v = tree.v % variants.length;
    const key = `${base}${v}${autumn ? "a" : ""}`;
    let kind = kinds.get(key);
    if (!kind) {
      const crown = base === "pine" ? "needle" : autumn ? "leafAutumn" : "leaf";
      kind = { shape: variants[v]!, crown, trees: [] };
      kinds.set(key, kind);
    }
    kind.trees.push(tree);
    const { wood } = kind.shape;
    const standing = timber.get(wood);
    if (standing) standing.push(tree);
    else timber.set(wood, [tree]);
  }

  // An oak's wood is the same in autumn.
  const bark = outdoors(materials, "bark");
  for (const [shape, standing] of timber) {
    for (const group of groupByCell(standing, cell)) {
      const wood = makeInstanced(shape, bark, group.length);
      for (const tree of group) {
        const { x, y, z, s } = tree;
        const r = facing(tree);
        tree.wood = wood;
        tree.woodI = setInstance(wood, x, y, z, r, s, s, tree.type === "dead" ? DEAD_WOOD : LIVING_WOOD);
      }
      finishInstanced(parent, wood);
    }
  }
  for (const { shape, crown, trees: alike } of kinds.values()) {
    // Trees of a shape without leaves get no `leaves` or `leafI`, and use up no chance.
    if (!shape.leaves) continue;
    for (const group of groupByCell(alike, cell)) {
      const leaves = makeInstanced(shape.leaves, outdoors(materials, crown), group.length);
      for (const tree of group) {
        const { x, y, z, s } = tree;
        const r = facing(tree);
        // One draw sets both hue and brightness. Multiplying by 97 makes the hue change in fine
        // steps, so it hardly follows the brightness: 0.5 gives 48 % 3 = 0, fresh at 0.875, while
        // 0.51 gives 49 % 3 = 1, dry at about 0.88.
        const chance = rng();
        _foliage.copy(FOLIAGE[Math.floor(97 * chance) % FOLIAGE.length]!).multiplyScalar(0.75 + 0.25 * chance);
        tree.leaves = leaves;
        tree.leafI = setInstance(leaves, x, y, z, r, s, s, _foliage);
      }
      finishInstanced(parent, leaves);
    }
  }
  if (!sharedShadows) return;
  // The first variant's leaves stand for the whole kind, but the heights are kept for each
  // variant, in the order of `shapes`.
  const crown = (alike: readonly TreeShape[], key: "leaf" | "needle") => ({
    leaves: alike[0]!.leaves!,
    material: outdoors(materials, key),
    heights: alike.map(({ height }) => height),
  });
  shareTreeShadows(parent, trees, { oak: crown(shapes.oak, "leaf"), pine: crown(shapes.pine, "needle") }, cell);
}

/**
 * More oaks beside those that `plantTrees` has planted. They are copies of some of them in all that is drawn, shadows
 * too: so they join its calls. They only adorn.
 */
export function plantBeside(
  parent: Object3D,
  trees: readonly TreeRecord[],
  more: readonly (WorldPoint & { r: number; s: number })[],
): void {
  // The first green oak of each form serves as model; a form that no tree has is dropped, so one
  // to three remain, or none.
  const forms = [0, 1, 2].flatMap((form) => trees.find(({ type, v }) => type === "oak" && v === form) ?? []);
  if (!forms.length) return;
  for (const [i, group] of groupByCell(more, LEAFY_CELL).entries()) {
    // A whole cell takes one form, in turn, which keeps it to one mesh for each part.
    const { wood, leaves, shadow } = forms[i % forms.length]!;
    for (const theirs of [wood!, leaves!, ...(shadow ? [shadow.mesh] : [])]) {
      const mesh = makeInstanced(theirs.geometry, theirs.material as Material, group.length);
      // White leaves the colour as it is. It is given only where the model has instance colours,
      // since their presence alone decides which shader program is used.
      for (const { x, y, z, r, s } of group)
        setInstance(mesh, x, y, z, facing({ r }), s, s, theirs.instanceColor ? LIVING_WOOD : undefined);
      finishInstanced(parent, mesh);
      // Copied after `finishInstanced`, so that the model's values win over any set there.
      const { castShadow, receiveShadow, visible } = theirs;
      Object.assign(mesh, { castShadow, receiveShadow, visible });
      Object.assign(flagsOf(mesh), flagsOf(theirs));
      // The set holds meshes by identity, so the copy must be entered itself.
      if (cityLod.proxies.has(theirs)) cityLod.proxies.add(mesh);
    }
  }
}
