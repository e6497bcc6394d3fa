import { Group, type InstancedMesh, type Mesh, type Object3D, type Scene, type Sphere } from "three";
import { flatLength } from "../../base/distance";
import { flagsOf } from "../flags";
import { CULL_CELL, cells, perf } from "../perf-state";
import type { DrawFlags } from "../types";
import { updateCityLod } from "./city-lod";
import { inFrustum } from "./frustum";
import { batchInstances, forgetBatches } from "./instanced-batches";
import { drawWhereSeen, roomOfEach } from "./scattered";
import { meshWorldSphere } from "./spheres";
import { addThrower, beginThrowers } from "./throwers";

/** Larger meshes (a ground piece, a lake) stay out of the cells. */
const LARGEST_MEMBER = CULL_CELL * 1.5;

type Flagged = Object3D & { isMesh?: boolean; isPoints?: boolean; isSkinnedMesh?: boolean };

/** Computes the matrices of what never moves once and for all. Returns how many were frozen. */
export function freezeStatics(things: readonly Object3D[], skip: ReadonlySet<Object3D> = new Set()): number {
  let frozen = 0;
  for (const child of things as readonly Flagged[]) {
    if (!(child.isMesh || child.isPoints) || !child.matrixAutoUpdate || skip.has(child) || flagsOf(child).moves)
      continue;
    child.updateMatrix();
    child.matrixAutoUpdate = false;
    frozen++;
  }
  return frozen;
}

/**
 * Moves frozen meshes into cells that are shown or hidden as a whole. Returns how many were moved. `things` are children of
 * `parent` that its builder made. Whatever else hangs there, effects above all, is drawn wherever it happens: in a cell it
 * would be seen only while that cell is.
 */
export function groupIntoCells(
  parent: Object3D,
  things: readonly Object3D[],
  skip: ReadonlySet<Object3D> = new Set(),
  out?: Group[],
): number {
  if (!cells.on) return 0;
  parent.updateWorldMatrix(true, true);
  const made = new Map<string, { group: Group; sphere: Sphere }>();
  let moved = 0;
  for (const child of [...things] as Flagged[]) {
    if (!child.isMesh || child.isSkinnedMesh || child.matrixAutoUpdate || skip.has(child)) continue;
    if (flagsOf(child).noCell || flagsOf(child).moves) continue;
    const sphere = meshWorldSphere(child as Mesh);
    if (sphere.radius >= LARGEST_MEMBER) {
      if ((child as InstancedMesh).isInstancedMesh) drawWhereSeen(child as Mesh, roomOfEach(child as InstancedMesh));
      continue;
    }
    const key = `${Math.floor(sphere.center.x / CULL_CELL)},${Math.floor(sphere.center.z / CULL_CELL)}`;
    let cell = made.get(key);
    if (cell) cell.sphere.union(sphere);
    else {
      const group = new Group();
      group.name = `celula ${key}`;
      group.matrixAutoUpdate = false;
      parent.add(group);
      cell = { group, sphere: sphere.clone() };
      made.set(key, cell);
    }
    cell.group.add(child);
    moved++;
  }
  for (const { group, sphere } of made.values()) {
    flagsOf(group).cell = true;
    flagsOf(group).sphere = sphere;
    cells.list.push(group);
    out?.push(group);
  }
  batchInstances(
    parent,
    Array.from(made.values(), ({ group }) => group),
  );
  return moved;
}

/** Metres from the camera to the middle of a cell, up to which its small things are drawn. The game's own camera never sees so far: the title's does. */
const SMALL_REACH = 75;

function hideSmallThings(cell: Group, { center }: Sphere): void {
  const bare = !!perf.cam && center.distanceTo(perf.cam) >= SMALL_REACH;
  if (bare === (flagsOf(cell).bare ?? false)) return;
  flagsOf(cell).bare = bare;
  for (const mesh of cell.children) if (flagsOf(mesh).small) mesh.visible = !bare;
}

/** Takes the cells of an area that went away out of the list. */
export function forgetCells(groups: readonly Group[]): void {
  const gone = new Set(groups);
  cells.list = cells.list.filter((group) => !gone.has(group));
  forgetBatches(gone);
}

/** Shows the cells that can be seen, or whose shadows can. `reach` is 0 without shadows. */
export function updateCells(x: number, z: number, reach: number): void {
  beginThrowers();
  for (const cell of cells.list) {
    const sphere = flagsOf(cell).sphere;
    if (!sphere) continue;
    const { center, radius } = sphere;
    const seen = inFrustum(sphere);
    cell.visible = seen || (reach > 0 && flatLength(center.x - x, center.z - z) < reach + radius);
    if (!cell.visible) continue;
    if (!seen) addThrower(cell);
    hideSmallThings(cell, sphere);
  }
  updateCityLod();
}

/** A body that was neither moved nor posed since its matrices were worked out. Off screen most are, between two steps. */
function isAsBefore({ position, matrixWorld: { elements } }: Object3D, { still, heldBack }: DrawFlags): boolean {
  const { x, y, z } = position;
  return still === true || (heldBack === true && elements[12] === x && elements[13] === y && elements[14] === z);
}

/** Refreshes the world matrices of what is shown and may have moved; all others keep their old ones. */
export function updateVisibleMatrices(scene: Scene): void {
  scene.matrixWorldAutoUpdate = false;
  if (scene.matrixAutoUpdate) scene.updateMatrix();
  scene.matrixWorld.copy(scene.matrix);
  for (const child of scene.children) {
    const flags = flagsOf(child);
    // What lies in a cell was frozen before it came there.
    if (child.visible && !flags.cell && !isAsBefore(child, flags)) child.updateMatrixWorld();
  }
}
