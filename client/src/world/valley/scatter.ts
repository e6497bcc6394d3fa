/**
 * Where the valley's trees, stones, ores, herbs and grass stand. Plain records, without a mesh.
 *
 * Town, trees, stumps, boulders and ground cover share one source of chance: a draw more or less moves everything
 * after it. So every test that costs no draw may be reordered, and every draw stays where it is.
 */
import { Color } from "three";
import { fbm, placeHash, richVeinAt } from "../../base/noise";
import { clamp01, segmentDist } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import type { Quality } from "../../render/types";
import { crowded, herbNode, LOW_BOULDER, oreNode, within } from "../gathering-spots";
import { areaAt, heightAt, terrainAt } from "../terrain/space";
import { AREAS, roadDist, zoneDist } from "../terrain/valley";
import type { BoulderRecord, ResourceNode, TreeRecord } from "../types";
import type { CoverRecord } from "../vegetation/place-cover";

/** Source of the town, the forest and all that lies on the ground. */
export const VALLEY_SEED = 1337;
const ORE_SEED = 3610;
const HERB_SEED = 3611;

export const TREE_LIMIT: Record<Quality, number> = { alto: 640, medio: 480, baixo: 320 };
const STUMPS: Record<Quality, number> = { alto: 90, medio: 55, baixo: 55 };
const BOULDERS: Record<Quality, number> = { alto: 260, medio: 260, baixo: 150 };
const COVER: Record<Quality, { grass: number; fern: number; bush: number }> = {
  alto: { grass: 16000, fern: 2400, bush: 520 },
  medio: { grass: 8000, fern: 1200, bush: 320 },
  baixo: { grass: 0, fern: 400, bush: 160 },
};

/** Whether nature may have a point: dry enough, and away from the town, the roads, the camp and the graves. */
function free(x: number, z: number, minHeight: number): boolean {
  return (
    Math.abs(x) <= 205 &&
    Math.abs(z) <= 205 &&
    zoneDist(x, z, AREAS.town) >= 40 &&
    zoneDist(x, z, AREAS.orccamp) >= 30 &&
    zoneDist(x, z, AREAS.graveyard) >= 34 &&
    roadDist(x, z) >= 4 &&
    heightAt(x, z) >= minHeight
  );
}

export function scatterTrees(rng: Rng, quality: Quality): TreeRecord[] {
  const trees: TreeRecord[] = [];
  for (let tries = 0; tries < 12000 && trees.length < TREE_LIMIT[quality]; tries++) {
    const x = within(rng, 205);
    const z = within(rng, 205);
    if (!free(x, z, 0.8)) continue;
    const area = areaAt(x, z);
    const ground = heightAt(x, z);
    const density =
      fbm(0.02 * x + 100, 0.02 * z - 40, 3) + (area === "forest" ? 0.32 : area === "mountains" ? -0.22 : -0.1);
    if (ground > 15 || density < 0.58 || rng() > density || crowded(trees, x, z, 3)) continue;

    let type: TreeRecord["type"] = "oak";
    if (area === "mountains" || (area === "forest" && z < -60 && rng() < 0.45)) type = "pine";
    else if (x > 70 && rng() < 0.6) type = "autumn";
    if (area === "mountains" && rng() < 0.12) type = "dead";
    const v = Math.floor(3 * rng());
    const s = 0.85 + 0.5 * rng();
    trees.push({ x, y: ground - 0.15, z, type, v, s, r: 6.28 * rng() });
  }

  // Dead trees stand round the graveyard, and some among the graves.
  const { graveyard } = AREAS;
  const bare = (count: number, near: number, range: number, size: number, sizeRange: number): void => {
    for (let v = 0; v < count; v++) {
      const angle = 6.28 * rng();
      const distance = near + range * rng();
      const x = graveyard.x + Math.cos(angle) * distance;
      const z = graveyard.z + Math.sin(angle) * distance;
      const s = size + sizeRange * rng();
      trees.push({ x, y: heightAt(x, z) - 0.1, z, type: "dead", v, s, r: 6.28 * rng(), decor: true });
    }
  };
  bare(16, 33, 12, 0.9, 0.5);
  bare(6, 10, 16, 0.7, 0.3);
  return trees;
}

/** Draws from the shared source that the town takes before the forest begins. */
const TOWN_DRAWS = 1061;

/** All trees that any device shows. Weak ones show the first of them, and the graveyard's dead ones stand anew in each. */
export function wholeForest(): TreeRecord[] {
  const rng = makeRng(VALLEY_SEED);
  for (let i = 0; i < TOWN_DRAWS; i++) rng();
  return scatterTrees(rng, "alto");
}

const WOODS = ["pinho", "carvalho", "freixo", "teixo", "ebano"] as const;

/** The wood of a valley tree: chosen by its place, so that it is the same in every game. */
export function pickTreeWood({ x, z, type }: Pick<TreeRecord, "x" | "z" | "type">): string {
  const area = areaAt(x, z);
  const weights =
    type === "autumn"
      ? [0, 70, 30, 0, 0]
      : area === "mountains" || (type === "pine" && z < -60)
        ? [40, 60, 0, 0, 0]
        : area === "forest"
          ? [60, 40, 0, 0, 0]
          : [85, 15, 0, 0, 0];
  const u = placeHash(x, z);
  const total = weights.reduce((sum, weight) => sum + weight, 0);
  let reached = 0;
  for (const [i, wood] of WOODS.entries()) {
    reached += weights[i]! / total;
    if (reached > u) return wood;
  }
  return "pinho";
}

/** Stumps beside living trees. */
export function scatterStumps(rng: Rng, quality: Quality, trees: readonly TreeRecord[]): BoulderRecord[] {
  const stumps: BoulderRecord[] = [];
  for (const tree of trees) {
    if (tree.decor || tree.type === "dead") continue;
    if (stumps.length >= STUMPS[quality]) break;
    if (rng() > 0.2) continue;
    const angle = 6.28 * rng();
    const distance = 2.2 + 2.5 * rng();
    const x = tree.x + Math.cos(angle) * distance;
    const z = tree.z + Math.sin(angle) * distance;
    if (!free(x, z, 0.8)) continue;
    stumps.push({ x, y: heightAt(x, z), z, r: 6.28 * rng(), s: 0.8 + 0.6 * rng() });
  }
  return stumps;
}

/** Iron near the town, for a first pickaxe. */
const NEAR_IRON = [
  [-30, 60],
  [-36, 66],
  [26, 70],
  [34, 64],
  [-6, 78],
] as const;

/** The ores of the Montes de Ferro. They are the same at every quality. */
export function scatterOres(): ResourceNode[] {
  const rng = makeRng(ORE_SEED);
  const rocks: ResourceNode[] = [];
  const add = (x: number, z: number, mat: string, rich: boolean): void => {
    rocks.push(oreNode(mat, { x, y: heightAt(x, z) + 0.15, z }, rich));
  };
  for (let tries = 0; tries < 6000 && rocks.length < 110; tries++) {
    const x = within(rng, 200);
    const z = 70 + 135 * rng();
    if (!free(x, z, 1)) continue;
    const ground = heightAt(x, z);
    if (ground > 22 || crowded(rocks, x, z, 4)) continue;
    const copper = clamp01((z - 80) / 120) + (ground > 10 ? 0.15 : 0);
    add(x, z, rng() < 0.2 + 0.3 * copper ? "cobre" : "ferro", z > 140 && richVeinAt(x, z));
  }
  for (const [x, z] of NEAR_IRON) add(x, z, "ferro", false);
  return rocks;
}

/** Boulders that would swallow an ore stay low, so that it can be mined. */
export function scatterBoulders(rng: Rng, quality: Quality, ores: readonly ResourceNode[]): BoulderRecord[] {
  const boulders: BoulderRecord[] = [];
  for (let tries = 0; tries < 4000 && boulders.length < BOULDERS[quality]; tries++) {
    const x = within(rng, 210);
    const z = within(rng, 210);
    if (!free(x, z, 0.3)) continue;
    const rocky = areaAt(x, z) === "mountains";
    if (!rocky && rng() > 0.25) continue;
    const s = 0.4 + rng() * (rocky ? 2.4 : 1);
    const swallows = ores.some((ore) => Math.hypot(ore.x - x, ore.z - z) < 0.8 * s + 0.8);
    const size = swallows || blocksSouthWay(x, z, Math.min(0.8 * s, 0.5)) ? Math.min(s, LOW_BOULDER) : s;
    boulders.push({ x, y: heightAt(x, z) - 0.1, z, s: size, r: 6 * rng() });
  }
  return boulders;
}

const NEAR_HERBS = [
  ["herb_red", 42, -10],
  ["herb_red", 38, 30],
  ["herb_red", -44, 30],
  ["herb_blue", -40, -20],
  ["herb_blue", 10, -46],
] as const;

/** Herbs to pick. They are the same at every quality. */
export function scatterHerbs(): ResourceNode[] {
  const rng = makeRng(HERB_SEED);
  const herbs: ResourceNode[] = [];
  const add = (kind: string, x: number, z: number): void => {
    herbs.push(herbNode(kind, { x, y: heightAt(x, z), z }));
  };
  for (let tries = 0; tries < 4000 && herbs.length < 70; tries++) {
    const x = within(rng, 190);
    const z = within(rng, 190);
    if (!free(x, z, 0.6)) continue;
    const area = areaAt(x, z);
    if (area === "mountains") continue;
    add(rng() < (area === "forest" ? 0.6 : 0.25) ? "herb_blue" : "herb_red", x, z);
  }
  for (const [kind, x, z] of NEAR_HERBS) add(kind, x, z);
  return herbs;
}

export function scatterCover(rng: Rng, quality: Quality): CoverRecord[] {
  const wanted = COVER[quality];
  const left = { ...wanted };
  const covers: CoverRecord[] = [];
  const add = (type: keyof typeof left, x: number, y: number, z: number, s: number, paint: () => Color): void => {
    covers.push({ type, x, y, z, s, r: 6 * rng(), color: paint() });
    left[type]--;
  };
  const tries = 4 * (wanted.grass + wanted.fern + wanted.bush);
  for (let k = 0; k < tries && left.grass + left.fern + left.bush > 0; k++) {
    const x = within(rng, 205);
    const z = within(rng, 205);
    if (zoneDist(x, z, AREAS.town) < 36 || roadDist(x, z) < 3) continue;
    const y = heightAt(x, z);
    if (y < 0.9 || y > 11) continue;
    const area = areaAt(x, z);
    if (area === "orccamp") continue;
    const u = rng();
    if (area === "forest" && u < 0.22 && left.fern > 0) {
      add("fern", x, y, z, 0.7 + 0.7 * rng(), () => new Color().setHSL(0.25, 0.3, 0.7 + 0.2 * rng()));
    } else if (u < 0.06 && left.bush > 0 && area !== "graveyard") {
      add("bush", x, y, z, 0.7 + 0.8 * rng(), () => new Color().setHSL(0.3, 0.3, 0.45 + 0.2 * rng()));
    } else if (left.grass > 0) {
      add("grass", x, y, z, 0.8 + 0.6 * rng(), () =>
        area === "graveyard"
          ? new Color().setHSL(0.12, 0.15, 0.7)
          : new Color().setHSL(0.2 + 0.06 * rng(), 0.3, 0.72 + 0.2 * rng()),
      );
    }
  }
  return covers.filter(({ x, z }) => !terrainAt(x).planked?.(x, z));
}

const SOUTH_WAYS = [-12, 0, 2.5, 12] as const;

/** Whoever walks straight south from the clearings must not run head-on into a rock. */
export const blocksSouthWay = (x: number, z: number, r: number): boolean =>
  z > 60 && z < 175 && SOUTH_WAYS.some((way) => Math.abs(x - way) < r);

/** Open ground that people need: a clearing south-west of the town, and two ways that lead past it. */
const OPEN_WAYS = [
  [-40, 60, -40, 60],
  [-30, 40, -19, 40],
  [-40, 110, -40, 86],
] as const;

/** Whether an obstacle of radius `r` would stand within 5 m of ground that must stay open. */
export const blocksOpenWay = (x: number, z: number, r: number): boolean =>
  OPEN_WAYS.some(([ax, az, bx, bz]) =>
    ax === bx && az === bz ? Math.hypot(x - ax, z - az) < 5 + r : segmentDist(x, z, ax, az, bx, bz) < 5 + r,
  );
