/** The stone arch that marks every way out of an area, and the valley's own two. */
import type { Material, Object3D } from "three";
import { flagsOf } from "../render/flags";
import { MeshBatcher } from "../render/geometry/mesh-batcher";
import { boxGeometry } from "../render/geometry/shapes";
import { occlusionCutout } from "../render/materials/occlusion-cutout";
import type { MaterialSet } from "../render/types";
import { COAST_TEXTS } from "./terrain/regions/coast";
import { ASH_GATE, COAST_GATE } from "./terrain/valley";
import type { GroundPoint, World, WorldPoint } from "./types";

/** Metres. Heights are those of a stone's middle above the ground. */
interface ArchShape {
  /** From the arch's middle to each pillar. */
  apart: number;
  pillar: readonly [width: number, high: number, y: number];
  lintel: readonly [length: number, high: number, width: number, y: number];
}

const ARCH: ArchShape = { apart: 3.2, pillar: [1.4, 6, 3], lintel: [8, 1.2, 1.6, 6.4] };

/** Two pillars under a lintel. One passes through along x, or along z. Answers where the pillars stand. */
export function stoneArch(
  batcher: Pick<MeshBatcher, "put">,
  { x, y, z }: WorldPoint,
  through: "x" | "z",
  stone: string,
  { apart, pillar, lintel }: ArchShape = ARCH,
): GroundPoint[] {
  const [wide, high, middle] = pillar;
  const [length, thick, deep, top] = lintel;
  batcher.put(boxGeometry(length, thick, deep), stone, x, y + top, z, through === "x" ? Math.PI / 2 : 0);
  return [-apart, apart].map((side) => {
    const [px, pz] = through === "x" ? [x, z + side] : [x + side, z];
    batcher.put(boxGeometry(wide, high, wide), stone, px, y + middle, pz);
    batcher.put(boxGeometry(wide + 0.5, 0.85, wide + 0.5), stone, px, y + 0.2, pz);
    batcher.put(boxGeometry(wide + 0.35, 0.35, wide + 0.35), stone, px, y + top - thick / 2 - 0.15, pz);
    return { x: px, z: pz };
  });
}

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
  const y = world.heightAt(x, z);
  gateStone(world.M);
  const stones = new MeshBatcher();
  const shape: ArchShape = { apart: 3.6, pillar: [1.5, 7, 3.4], lintel: [9, 1.3, 1.8, 7.4] };
  for (const at of stoneArch(stones, { x, y, z }, "z", "gatestone", shape)) world.grid.add(at.x, at.z, 1, "wall");
  stones.flush(parent, world.M);
  world.fires.push({ x, y: y + 1, z: z + 3, flame: null, smoke: true });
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
  const y = world.heightAt(x, z);
  const stones = new MeshBatcher();
  const shape: ArchShape = { apart: 3.6, pillar: [1.5, 6.4, 3.1], lintel: [9, 1.2, 1.8, 6.8] };
  for (const at of stoneArch(stones, { x, y, z }, "x", "darkstone", shape)) world.grid.add(at.x, at.z, 1, "wall");
  stones.put(boxGeometry(0.3, 1.6, 2.4), "darkwood", x + 0.95, y + 5.2, z);
  stones.flush(parent, world.M);
  world.interactables.push({
    x: x + 1,
    z,
    r: 3.8,
    gate: "coast",
    label: "Costa de Salmoura (T2)",
    act(game) {
      game.ui.log(COAST_TEXTS.gate, "#ffd27a");
      return game.travel("coast");
    },
  });
}
