/** What the builders of all areas share when they scatter things over the ground, and make them worth gathering. */
import { makeRng, type Rng } from "../base/random";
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

/** Something that nobody gathers. It stands with two others: one is tall, one lower and leaning, one has fallen. */
export interface Standing extends GroundPoint {
  part: "tall" | "leaning" | "fallen";
  /** A number from 0 to 1 that the three have in common: what they are. */
  kind: number;
  /** The direction in which the way lies; any direction in the open. */
  r: number;
  s: number;
}

export interface Threes {
  seed: number;
  /** Where people walk, in local metres: x0, z0, x1, z1. */
  ways: readonly (readonly [number, number, number, number])[];
  /** Metres from the middle to the edge of what stands in the open. */
  half: number;
  /** Metres between two groups in the open. Without it all stand beside the ways. */
  open?: readonly [east: number, south: number];
  /** How far from the middle of a way the tall one stands. */
  aside?: readonly [least: number, more: number];
  /** Whether nothing else needs the ground within `pad` metres of a local point. */
  free(x: number, z: number, pad: number): boolean;
}

/** Metres of way for each group, and the least between two groups: one picture shows 26 by 16 m. */
const WAY_STEP = 12;
const APART = 5.5;

/**
 * What nobody gathers stands in threes, beside the ways and in sight of them; what is left over stands in the open, in
 * threes too. Evenly strewn it would be thin everywhere, and most pictures would show nothing taller than a tuft.
 */
export function inThrees({ seed, ways, half, open, aside = [4.8, 3], free }: Threes): Standing[] {
  const rng = makeRng(seed);
  const found: Standing[] = [];
  const middles: GroundPoint[] = [];
  const stand = (x: number, z: number, r: number): boolean => {
    const [kind, size, side, far] = [rng(), rng(), rng() < 0.5 ? 1 : -1, rng()];
    if (crowded(middles, x, z, APART) || !free(x, z, 1.2)) return false;
    middles.push({ x, z });
    found.push({ part: "tall", kind, x, z, r, s: 0.95 + 0.4 * size });
    // The others stand at its sides, seen from the way, and a little behind.
    for (const [part, turn, reach] of [
      ["leaning", 1.2 * side, 1.5 + 0.5 * far],
      ["fallen", -1.5 * side, 1.9 + 0.7 * size],
    ] as const) {
      const [px, pz] = [x + reach * Math.sin(r + turn), z + reach * Math.cos(r + turn)];
      if (free(px, pz, 0.9)) found.push({ part, kind, x: px, z: pz, r: r + 0.7 * turn, s: 0.95 + 0.4 * far });
    }
    return true;
  };
  for (const [x0, z0, x1, z1] of ways) {
    const long = Math.hypot(x1 - x0, z1 - z0);
    const [dx, dz] = [(x1 - x0) / long, (z1 - z0) / long];
    let side = rng() < 0.5 ? 1 : -1;
    for (let d = 0.5 * WAY_STEP; d < long; d += WAY_STEP) {
      for (let tries = 0; tries < 8; tries++) {
        const along = d + (tries / 2) * (rng() - 0.5) * 3;
        const off = aside[0] + aside[1] * rng() + 0.5 * tries;
        side = -side;
        const [x, z] = [x0 + along * dx - side * off * dz, z0 + along * dz + side * off * dx];
        if (stand(x, z, Math.atan2(side * dz, -side * dx))) break;
      }
    }
  }
  if (!open) return found;
  const [east, south] = open;
  for (let z = -half; z < half; z += south)
    for (let x = -half; x < half; x += east)
      for (let tries = 0; tries < 5; tries++)
        if (stand(x + east * (0.2 + 0.6 * rng()), z + south * (0.2 + 0.6 * rng()), 6.28 * rng())) break;
  return found;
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

export function blockBoulders({ grid }: Pick<World, "grid">, boulders: readonly BoulderRecord[]): void {
  for (const { x, z, s } of boulders) if (s > LOW_BOULDER) grid.add(x, z, 0.8 * s, "rock");
}
