/** The two gates that lead out of the valley. */
import type { Material, Object3D } from "three";
import { flagsOf } from "../render/flags";
import { MeshBatcher } from "../render/geometry/mesh-batcher";
import { boxGeometry } from "../render/geometry/shapes";
import { occlusionCutout } from "../render/materials/occlusion-cutout";
import type { MaterialSet } from "../render/types";
import { COAST_TEXTS } from "./terrain/regions/coast";
import { ASH_GATE, COAST_GATE } from "./terrain/valley";
import type { Interactable, World } from "./types";

/**
 * The stone of gates whose lintel hangs between the camera and whoever arrives. It opens along the whole line of
 * sight, where walls and roofs keep what is near the camera.
 */
export function gateStone(materials: MaterialSet): Material {
  let stone = materials["gatestone"];
  if (!stone) {
    stone = occlusionCutout(materials.darkstone.clone(), "gate", 0);
    flagsOf(stone).noMerge = true; // among a town's stones it would get their narrower hole
    materials["gatestone"] = stone;
  }
  return stone;
}

export function buildAshGate(parent: Object3D, world: World): void {
  const { x, z } = ASH_GATE;
  const h = world.heightAt(x, z);
  gateStone(world.M);
  const stones = new MeshBatcher();
  for (const side of [-3.6, 3.6]) {
    stones.put(boxGeometry(1.5, 7, 1.5), "gatestone", x + side, h + 3.4, z);
    stones.put(boxGeometry(2, 0.9, 2), "gatestone", x + side, h + 0.2, z);
    stones.put(boxGeometry(1.9, 0.35, 1.9), "gatestone", x + side, h + 6.6, z);
    world.grid.add(x + side, z, 1, "wall");
  }
  stones.put(boxGeometry(9, 1.3, 1.8), "gatestone", x, h + 7.4, z);
  stones.flush(parent, world.M);
  world.fires.push({ x, y: h + 1, z: z + 3, flame: null, smoke: true });
  world.interactables.push({
    x,
    z: z - 1,
    r: 3.8,
    gate: "ash",
    label: "Atravessar para Cinzaterra",
    act: (game) => game.travel("ash"),
  });
}

export function buildCoastGate(parent: Object3D, world: World): void {
  const { x, z } = COAST_GATE;
  const h = world.heightAt(x, z);
  const stones = new MeshBatcher();
  for (const side of [-3.6, 3.6]) {
    stones.put(boxGeometry(1.5, 6.4, 1.5), "darkstone", x, h + 3.1, z + side);
    stones.put(boxGeometry(2, 0.9, 2), "darkstone", x, h + 0.2, z + side);
    stones.put(boxGeometry(1.9, 0.35, 1.9), "darkstone", x, h + 6, z + side);
    world.grid.add(x, z + side, 1, "wall");
  }
  stones.put(boxGeometry(1.8, 1.2, 9), "darkstone", x, h + 6.8, z);
  stones.put(boxGeometry(0.3, 1.6, 2.4), "darkwood", x + 0.95, h + 5.2, z);
  stones.flush(parent, world.M);
  const gate: Interactable = {
    x: x + 1,
    z,
    r: 3.8,
    gate: "coast",
    label: "Costa de Salmoura (T2)",
    act(game) {
      game.ui.log(COAST_TEXTS.gate, "#ffd27a");
      return game.travel("coast");
    },
  };
  world.interactables.push(gate);
}
