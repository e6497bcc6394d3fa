/** Shows gathering spots full or empty, and fills them again. */
import { type InstancedMesh, Matrix4, type Mesh, type Object3D, Vector3 } from "three";
import { nowSeconds } from "../base/clock";
import { FELLED } from "../render/materials/felled";
import type { ResourceNode, TreeRecord, World } from "./types";
import { stumpOf, wholeTree } from "./vegetation/stump-shape";

const HIDDEN = new Matrix4().makeScale(0, 0, 0);
/** What is left of a felled tree: a low, slightly thicker trunk. */
const STUMP = new Vector3(FELLED.wide, FELLED.high, FELLED.wide);
const _matrix = new Matrix4();

function place(mesh: InstancedMesh | undefined, i: number | undefined, matrix: Matrix4 | undefined): void {
  if (!mesh || i === undefined || !matrix) return;
  mesh.setMatrixAt(i, matrix);
  mesh.instanceMatrix.needsUpdate = true;
}

function showTree({ solo, wood, woodI, leaves, leafI, shadow }: TreeRecord, standing: boolean): void {
  if (solo) {
    solo.userData["sy"] ??= solo.scale.y; // its height as placed
    solo.scale.y = (solo.userData["sy"] as number) * (standing ? 1 : STUMP.y);
    // A crown lying flat would be a green umbrella a metre above the ground.
    const crown = solo.getObjectByName("copa");
    if (crown) crown.visible = standing;
    const trunk = solo as Mesh;
    // Boughs, too, would lie about.
    if (trunk.isMesh) trunk.geometry = standing ? wholeTree(trunk.geometry) : stumpOf(trunk.geometry);
    solo.updateMatrix();
    solo.updateMatrixWorld(true);
    return;
  }
  if (leafI) place(leaves, leafI.i, standing ? leafI.m : HIDDEN);
  if (woodI) place(wood, woodI.i, standing ? woodI.m : _matrix.copy(woodI.m).scale(STUMP));
  if (shadow) place(shadow.mesh, shadow.i, standing ? shadow.m : HIDDEN);
}

const showMesh = (mesh: Object3D, visible: boolean): void => {
  mesh.visible = visible;
};

/** Shows a node full or empty. Its counters are the caller's business. */
export function setNodeState(node: ResourceNode, available: boolean): void {
  if (node.t) showTree(node.t, available);
  else if (node.crys) showMesh(node.crys, available);
  else if (node.kind.startsWith("rock")) place(node.ore, node.oreI, available ? node.matrix : HIDDEN);
  else place(node.flower, node.flowerI?.i, available ? node.flowerI?.m : HIDDEN);
}

/** Refills, about once a second, the empty nodes whose time has come. */
export function makeRefill(world: Pick<World, "nodes" | "setNodeState">): (dt: number) => void {
  let waited = 0;
  return (dt) => {
    waited += dt;
    if (waited <= 1) return;
    waited = 0;
    const now = nowSeconds();
    for (const node of world.nodes) {
      if (node.charges > 0 || now < node.respawn) continue;
      node.charges = node.max;
      world.setNodeState(node, true);
    }
  };
}
