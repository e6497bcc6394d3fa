/** The valley's ways out: one in the south, one in the west. */

import type { Object3D } from "three";
import { coast } from "../../data/lands/coast";
import { MeshBatcher } from "../../render/geometry/mesh-batcher";
import { boxGeometry } from "../../render/geometry/shapes";
import { type ArchShape, gateStone, gateway, stoneArch } from "../gates";
import { COAST_TEXTS } from "../terrain/regions/coast";
import { ASH_GATE, COAST_GATE } from "../terrain/valley";
import type { World } from "../types";

/**
 * Raises the two stone arches through which one leaves the valley. Each builder takes the ground
 * height, gathers its stones in a batcher of its own, enters the places that `stoneArch` returns
 * as walls in the grid, and flushes the meshes to `parent`. Last, it adds the passage to the
 * world's interactables. The world must already have its heights, materials, grid and lists.
 */
export function buildAshGate(parent: Object3D, world: World): void {
  const { x, z } = ASH_GATE;
  const y = world.heightAt(x, z);
  gateStone(world.M);
  const stones = new MeshBatcher();
  const shape: ArchShape = { apart: 3.6, pillar: [1.5, 7, 3.4], lintel: [9, 1.3, 1.8, 7.4] };
  for (const at of stoneArch(stones, { x, y, z }, "z", "gatestone", shape)) world.grid.add(at.x, at.z, 1, "wall");
  stones.flush(parent, world.M);
  // `flame` is null, so the world's flicker finds nothing to stretch here.
  world.fires.push({ x, y: y + 1, z: z + 3, flame: null, smoke: true });
  world.interactables.push(gateway("ash", { x, z: z - 1, r: 3.8 }, "Atravessar para Cinzaterra"));
}

export function buildCoastGate(parent: Object3D, world: World): void {
  const { x, z } = COAST_GATE;
  const y = world.heightAt(x, z);
  const stones = new MeshBatcher();
  const shape: ArchShape = { apart: 3.6, pillar: [1.5, 6.4, 3.1], lintel: [9, 1.2, 1.8, 6.8] };
  for (const at of stoneArch(stones, { x, y, z }, "x", "darkstone", shape)) world.grid.add(at.x, at.z, 1, "wall");
  // Must be put in before the flush, or it would miss the meshes.
  stones.put(boxGeometry(0.3, 1.6, 2.4), "darkwood", x + 0.95, y + 5.2, z);
  stones.flush(parent, world.M);
  world.interactables.push(
    gateway("coast", { x: x + 1, z, r: 3.8 }, `Costa de Salmoura (T${coast.tier})`, COAST_TEXTS.gate),
  );
}
