import { type BufferGeometry, Color, type InstancedMesh, type Material, type Object3D } from "three";
import { flagsOf } from "../../render/flags";
import { cityLod } from "../../render/perf-state";
import type { TreeRecord } from "../types";
import { finishInstanced, groupByCell, makeInstanced, setInstance } from "./instancing";
import { facing } from "./trees";

/** What throws the shadow of all living trees of one base form. */
export interface CrownShadow {
  leaves: BufferGeometry;
  material: Material;
  /** Metres from the foot to the top of each of the form's variants, at scale 1. The leaves are the first one's. */
  heights: readonly number[];
}

type Living = "oak" | "pine";

/** Bushes of the same leaves have colours, and all that one material draws must be alike. */
const UNTINTED = new Color(1, 1, 1);

const formOf = ({ type }: TreeRecord): Living | null => (type === "dead" ? null : type === "pine" ? "pine" : "oak");

/** Drawn in the shadow pass alone, like the silhouettes of houses. */
function finishShadow(parent: Object3D, mesh: InstancedMesh): void {
  finishInstanced(parent, mesh);
  mesh.visible = false;
  mesh.receiveShadow = false;
  flagsOf(mesh).noAO = true;
  cityLod.proxies.add(mesh);
}

/**
 * A shadow on the ground tells an oak from a pine, but not one oak from another: all living trees of a cell throw
 * theirs in two calls, instead of two for each shape. Their trunks stand in the crowns' shade. Dead trees show every
 * branch, and keep their own.
 */
export function shareTreeShadows(
  parent: Object3D,
  trees: readonly TreeRecord[],
  crowns: Record<Living, CrownShadow>,
  cell: number,
): void {
  for (const group of groupByCell(
    trees.filter((tree) => formOf(tree)),
    cell,
  )) {
    for (const form of ["oak", "pine"] as const) {
      const alike = group.filter((tree) => formOf(tree) === form);
      if (!alike.length) continue;
      const { leaves, material, heights } = crowns[form];
      const mesh = makeInstanced(leaves, material, alike.length);
      for (const tree of alike) {
        // Higher than its tree, it would lay the whole crown into its shade.
        const high = (tree.s * heights[tree.v % heights.length]!) / heights[0]!;
        const { i, m } = setInstance(mesh, tree.x, tree.y, tree.z, facing(tree), tree.s, high, UNTINTED);
        tree.shadow = { mesh, i, m };
      }
      finishShadow(parent, mesh);
    }
    for (const { wood, leaves } of group) for (const mesh of [wood, leaves]) if (mesh) mesh.castShadow = false;
  }
}
