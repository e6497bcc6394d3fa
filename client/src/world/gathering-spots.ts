/** What the builders of all areas share when they scatter things over the ground, and make them worth gathering. */
import type { Rng } from "../base/random";
import type { Quality } from "../render/types";
import type { BoulderRecord, GroundPoint, ResourceNode, TreeRecord, World, WorldPoint } from "./types";

/** A coordinate between −half and half. */
export const within = (rng: Rng, half: number): number => (rng() * 2 - 1) * half;

/**
 * The first of a list on weak devices, else all of it. Whoever scatters draws all places first: then what weak devices
 * leave out moves nothing that is placed after it.
 */
export const fewer = <T>(all: readonly T[], quality: Quality, low: number): readonly T[] =>
  quality === "baixo" ? all.slice(0, low) : all;

/** Whether one of the points lies within `reach` on both axes. */
export const crowded = (points: readonly GroundPoint[], x: number, z: number, reach: number): boolean =>
  points.some((p) => Math.abs(p.x - x) < reach && Math.abs(p.z - z) < reach);

/** Half of a picture's width on the ground beside the hero, and how much more it is for each metre farther north. */
const [BESIDE, WIDENS] = [7.9, 0.41];

/**
 * Whether a thing so tall stands whole in a picture, so many metres east and south of the hero, and neither on him nor
 * between him and the camera, which looks down from the south. `spare` metres more keep it from every edge.
 */
export function inPicture(east: number, south: number, tall: number, spare = 0): boolean {
  const aside = Math.abs(east);
  return (
    (aside > 2.5 + spare || south < -2.4 - spare) &&
    south > spare - 5.5 &&
    south < 3.6 - spare &&
    tall < 5.5 + 0.58 * (south - spare) &&
    aside < Math.min(9, BESIDE - WIDENS * south) - spare
  );
}

export const treeNode = (tree: TreeRecord, wood: string): ResourceNode => {
  const { x, y, z } = tree;
  return { kind: "tree", wood, x, y, z, charges: 4, max: 4, respawn: 0, t: tree };
};

export const herbNode = (kind: string, { x, y, z }: WorldPoint): ResourceNode => {
  return { kind, x, y, z, charges: 2, max: 2, respawn: 0 };
};

export function oreNode(mat: string, { x, y, z }: WorldPoint, rich: boolean): ResourceNode {
  const max = rich ? 8 : 5;
  return { kind: "rock", mat, x, y, z, charges: max, max, respawn: 0, ...(rich && { rich }) };
}

/** Puts ores into the world, with what stops a walker. */
export function addOres({ grid, nodes }: Pick<World, "grid" | "nodes">, ores: readonly ResourceNode[]): void {
  for (const ore of ores) {
    ore.col = grid.add(ore.x, ore.z, 1.1, "rock");
    nodes.push(ore);
  }
}

/** People walk over boulders up to this size. */
export const LOW_BOULDER = 1.2;

export function blockBoulders({ grid }: Pick<World, "grid">, boulders: readonly BoulderRecord[], land: string): void {
  const covered = boulders.map(({ x, z, s }) => ({ x, z, r: 1.02 * s }));
  grid.cover(`boulders ${land}`, covered);
  for (const { x, z, s } of boulders) if (s > LOW_BOULDER) grid.add(x, z, 0.8 * s, "rock");
}
