/** The stone arch that marks every way out of an area. */
import type { Material } from "three";
import type { MeshBatcher } from "../render/geometry/mesh-batcher";
import { boxGeometry } from "../render/geometry/shapes";
import type { MaterialSet } from "../render/types";
import type { Circle, GroundPoint, Interactable, WorldPoint } from "./types";

/** Metres. Heights are those of a stone's middle above the ground. */
export interface ArchShape {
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

/** The stone of gates, which is the same in all lands. */
export function gateStone(materials: MaterialSet): Material {
  let stone = materials["gatestone"];
  if (!stone) {
    stone = materials.darkstone.clone();
    materials["gatestone"] = stone;
  }
  return stone;
}

/**
 * What a gate offers to whoever stands in the circle. `warning` tells him what awaits him there; `arg` narrows the
 * destination, as `travel` does.
 */
export const gateway = (
  destination: string,
  { x, z, r }: Circle,
  label: string,
  warning?: string,
  arg: string | null = null,
): Interactable => ({
  ...{ x, z, r, label, gate: destination },
  act(game) {
    if (warning) game.ui.log(warning, "#ffd27a");
    return game.travel(destination, arg);
  },
});
