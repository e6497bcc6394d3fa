/**
 * Where the steppe's wheat, stones, trees, herbs and grass stand. Plain records, without a mesh, in world metres.
 *
 * Wheat, stones, trees and herbs have sources of chance of their own, so they are the same in every game.
 */
import { Color } from "three";
import { fbm, richVeinAt } from "../../../base/noise";
import { smoothstep } from "../../../base/numbers";
import { makeRng, type Rng } from "../../../base/random";
import type { Quality } from "../../../render/types";
import { fewer, herbNode, oreNode, within } from "../../gathering-spots";
import { distTo, makeTrack, pointIn, trackDist } from "../../terrain/regions/shared";
import { inVargaCity, VARGA, VARGA_PLACES, vargaHeight, vargaRoadDist } from "../../terrain/regions/varga";
import type { BoulderRecord, GroundPoint, ResourceNode, TreeRecord } from "../../types";
import type { CoverRecord } from "../../vegetation/place-cover";

/** Source of the wheat; the sheaves' turns, stones, trees, herbs and the herbs' turns follow with the next numbers. */
const WHEAT_SEED = 31377;
export const SHEAF_TURNS = 31378;
const STONE_SEED = 31379;
const TREE_SEED = 31380;
const HERB_SEED = 31381;
export const HERB_TURNS = 31382;
const BUSH_SEED = 31383;
const GRASS_SEED = 31384;

const { gate, camp, atama, trigal, kurgan, lago, pedras, capao } = VARGA_PLACES;

const KEPT: readonly (readonly [GroundPoint, number])[] = [
  [gate, 16],
  [camp, camp.r + 3],
  [atama, atama.r],
  [trigal, trigal.r + 2],
  [kurgan, 1.2 * kurgan.r],
  [lago, 1.25 * lago.r],
];

/** Whether a local point belongs to a place or a road, or lies within `pad` metres of one. The lake's banks may not count. */
export const vargaKeepOut = (x: number, z: number, pad = 0, banks = true): boolean =>
  inVargaCity(x, z, 8 + pad) ||
  KEPT.some(([place, r]) => (banks || place !== lago) && distTo(x, z, place) < r + pad) ||
  vargaRoadDist(x, z) < 3.5 + pad;

/** Whether one of the points lies within `reach` metres. */
const near = (points: readonly GroundPoint[], x: number, z: number, reach: number): boolean =>
  points.some((p) => (p.x - x) ** 2 + (p.z - z) ** 2 < reach * reach);

const world = pointIn(VARGA);

// ---------------------------------------------------------------- wheat

/** A ploughed field: middle from the place's middle, width, depth, and turn. */
export interface Plot {
  readonly dx: number;
  readonly dz: number;
  readonly w: number;
  readonly d: number;
  readonly turn: number;
}

export const PLOTS: readonly Plot[] = [
  { dx: -14, dz: -8, w: 26, d: 16, turn: 0.12 },
  { dx: 16, dz: 10, w: 22, d: 18, turn: -0.08 },
  { dx: -10, dz: 18, w: 18, d: 12, turn: 0.3 },
];

/** A point of a plot, in local metres. */
export function inPlot({ dx, dz, turn }: Plot, u: number, v: number): GroundPoint {
  const [c, s] = [Math.cos(turn), Math.sin(turn)];
  return { x: trigal.x + dx + u * c + v * s, z: trigal.z + dz - u * s + v * c };
}

/** Standing wheat, which one only sees, and the sheaves that one cuts. */
export function scatterWheat(): { tufts: CoverRecord[]; sheaves: ResourceNode[] } {
  const rng = makeRng(WHEAT_SEED);
  const tufts: CoverRecord[] = [];
  const sheaves: ResourceNode[] = [];
  for (const plot of PLOTS) {
    const { w, d } = plot;
    for (let u = -w / 2 + 1; u < w / 2 - 0.6; u += 1.15)
      for (let v = -d / 2 + 1; v < d / 2 - 0.6; v += 1.5) {
        const { x, z } = inPlot(plot, u + 0.4 * (rng() - 0.5), v + 0.2 * (rng() - 0.5));
        const s = 1.05 + 0.25 * rng();
        // It stands in rows, and between them one sees the earth.
        const r = plot.turn + (rng() < 0.5 ? 0.15 : -0.15) + 0.2 * (x - Math.floor(x) - 0.5);
        const light = 0.85 + 0.2 * rng();
        const color = new Color().setRGB(0.56 * light, 0.38 * light, 0.16 * light);
        tufts.push({ type: "wheat", ...world(x, vargaHeight(x, z), z), s, r, color });
      }
    for (let k = 0; k < 9; k++) {
      const u = ((k % 3) - 1) * 0.3 * w + 2 * (rng() - 0.5);
      const v = (Math.floor(k / 3) - 1) * 0.28 * d + 1.5 * (rng() - 0.5);
      const { x, z } = inPlot(plot, u, v);
      const at = world(x, vargaHeight(x, z), z);
      sheaves.push({ kind: "wheat", ...at, charges: 3, max: 3, respawn: 0, poi: "trigal" });
    }
  }
  return { tufts, sheaves };
}

// ---------------------------------------------------------------- stones

/** The rich bronze of the Pedras do Vento, then what lies about the steppe. */
export function scatterVargaOres(): ResourceNode[] {
  const rng = makeRng(STONE_SEED);
  const rocks: ResourceNode[] = [];
  for (let tries = 0; tries < 400 && rocks.length < 6; tries++) {
    const a = 6.28 * rng();
    const d = 4 + 14 * rng();
    const [x, z] = [pedras.x + d * Math.cos(a), pedras.z + d * Math.sin(a)];
    const at = world(x, vargaHeight(x, z) + 0.15, z);
    if (!near(rocks, at.x, at.z, 4.5)) rocks.push({ ...oreNode("bronze", at, true), poi: "pedras" });
  }
  for (let tries = 0; tries < 4000 && rocks.length < 30; tries++) {
    const x = within(rng, 190);
    const z = within(rng, 190);
    const metal = rng() < 0.7 ? "bronze" : "cobre";
    const at = world(x, 0, z);
    if (vargaKeepOut(x, z, 2) || distTo(x, z, pedras) < 22 || near(rocks, at.x, at.z, 8)) continue;
    const h = vargaHeight(x, z);
    if (h < 0.5 || h > 20 || fbm(0.02 * x - 4, 0.02 * z + 8, 2) < 0.5) continue;
    rocks.push(oreNode(metal, { ...at, y: h + 0.15 }, richVeinAt(at.x, at.z)));
  }
  return rocks;
}

export function scatterVargaBoulders(
  rng: Rng,
  rocks: readonly GroundPoint[],
  quality: Quality,
): readonly BoulderRecord[] {
  const boulders: BoulderRecord[] = [];
  for (let k = 0; k < 60; k++) {
    const a = 6.28 * rng();
    const d = (pedras.r + 6) * rng();
    const [x, z] = [pedras.x + d * Math.cos(a), pedras.z + d * Math.sin(a)];
    if (near(rocks, VARGA.cx + x, z, 2.2)) continue;
    const s = 1 + 2 * rng() * rng();
    boulders.push({ ...world(x, vargaHeight(x, z) - 0.3, z), s, r: 6 * rng() });
  }
  for (let tries = 0; tries < 2000 && boulders.length < 150; tries++) {
    const x = within(rng, 200);
    const z = within(rng, 200);
    if (vargaKeepOut(x, z)) continue;
    const h = vargaHeight(x, z);
    if (h < 0.4 || (fbm(0.02 * x - 4, 0.02 * z + 8, 2) < 0.55 && rng() < 0.85)) continue;
    const s = 0.4 + 1.5 * rng() * rng();
    boulders.push({ ...world(x, h - 0.2, z), s, r: 6 * rng() });
  }
  return fewer(boulders, quality, 100);
}

// ---------------------------------------------------------------- trees and herbs

export interface SteppeTree {
  tree: TreeRecord;
  wood: string;
  poi?: string;
}

export function scatterVargaTrees(rocks: readonly GroundPoint[]): SteppeTree[] {
  const rng = makeRng(TREE_SEED);
  const trees: SteppeTree[] = [];
  const places: GroundPoint[] = [];
  const plant = (
    x: number,
    h: number,
    z: number,
    rest: Omit<SteppeTree, "tree"> & Pick<TreeRecord, "v" | "s" | "r">,
  ) => {
    const { v, s, r, ...more } = rest;
    places.push({ x: VARGA.cx + x, z });
    trees.push({ tree: { type: "oak", v, ...world(x, h - 0.15, z), s, r }, ...more });
  };
  for (let tries = 0; tries < 600 && trees.length < 14; tries++) {
    const a = 6.28 * rng();
    const d = capao.r * Math.sqrt(rng());
    const s = 1.15 + 0.4 * rng();
    const r = 6.28 * rng();
    const [x, z] = [capao.x + d * Math.cos(a), capao.z + d * Math.sin(a)];
    const h = vargaHeight(x, z);
    if (h < 0.5 || h > 24 || near(places, VARGA.cx + x, z, 4.8)) continue;
    plant(x, h, z, { v: tries % 3, s, r, wood: "freixo", poi: "capao" });
  }
  for (let tries = 0; tries < 6000 && trees.length < 60; tries++) {
    const x = within(rng, 192);
    const z = within(rng, 192);
    const wood = rng() < 0.55 ? "carvalho" : "freixo";
    const s = 0.95 + 0.5 * rng();
    const r = 6.28 * rng();
    const wx = VARGA.cx + x;
    if (vargaKeepOut(x, z, 4) || distTo(x, z, pedras) < 24 || distTo(x, z, capao) < 28) continue;
    if (near(places, wx, z, 14) || near(rocks, wx, z, 4)) continue;
    const h = vargaHeight(x, z);
    if (h < 0.6 || h > 20 || fbm(0.015 * x + 9, 0.015 * z - 3, 2) < 0.52) continue;
    plant(x, h, z, { v: tries % 3, s, r, wood });
  }
  return trees;
}

const HERB_FIELDS: readonly (readonly [number, number])[] = [
  [-40, 60],
  [70, -40],
  [-120, 80],
  [140, -140],
  [20, 130],
];

export function scatterVargaHerbs(trees: readonly GroundPoint[], rocks: readonly GroundPoint[]): ResourceNode[] {
  const rng = makeRng(HERB_SEED);
  const herbs: ResourceNode[] = [];
  for (let tries = 0; tries < 3000 && herbs.length < 14; tries++) {
    const [cx, cz] = HERB_FIELDS[tries % HERB_FIELDS.length]!;
    const a = 6.28 * rng();
    const d = 14 * Math.sqrt(rng());
    const kind = rng() < 0.55 ? "herb_blue" : "herb_red";
    const [x, z] = [cx + d * Math.cos(a), cz + d * Math.sin(a)];
    const h = vargaHeight(x, z);
    const at = world(x, h, z);
    if (h < 0.6 || h > 18 || vargaKeepOut(x, z, 1)) continue;
    if (near(trees, at.x, at.z, 2) || near(rocks, at.x, at.z, 2.5)) continue;
    herbs.push(herbNode(kind, at));
  }
  return herbs;
}

// ---------------------------------------------------------------- grass

/** Tufts on the whole steppe. */
const GRASS: Record<Quality, number> = { alto: 60000, medio: 33000, baixo: 0 };

/** Numbers of a tuft: x, y, z, size, height factor, turn, leaning to gold (−0.5 to 0.5), light. World metres. */
export const TUFT = 8;

/** Half side of the square in which grass grows, metres. */
export const MEADOW = 205;
/** Nothing grows so near the middle of a road. */
const BARE = 2.4;
/** How often one has to look for a place, for each tuft that finds one. */
const TRIES = 3.62;

/** The side of a piece of the steppe, metres: each has a source of chance of its own. */
export interface GrassPatch extends GroundPoint {
  readonly side: number;
}

/**
 * The grass on one piece of the steppe, whose north-western corner is given, as rows of plain numbers: there are too many
 * tufts for records. `heightAt` takes world metres, as the corner does.
 */
export function scatterSteppeGrass(
  { x: west, z: north, side }: GrassPatch,
  quality: Quality,
  heightAt: (x: number, z: number) => number,
): Float32Array {
  const rng = makeRng(GRASS_SEED + 1009 * Math.round(west / side) + Math.round(north / side));
  const tries = Math.round((TRIES * GRASS[quality] * side ** 2) / (2 * MEADOW) ** 2);
  const out = new Float32Array(TUFT * tries);
  const half = side / 2;
  const [midX, midZ] = [west + half - VARGA.cx, north + half];
  // Where no road comes near, nobody has to measure.
  const road = vargaRoadDist(midX, midZ) < BARE + 0.71 * side;
  let n = 0;
  for (let i = 0; i < tries; i++) {
    const x = midX + within(rng, half);
    const z = midZ + within(rng, half);
    if (Math.abs(x) > MEADOW || Math.abs(z) > MEADOW || inVargaCity(x, z, 14)) continue;
    if (distTo(x, z, trigal) < 30 || distTo(x, z, camp) < 9 || distTo(x, z, atama) < 8) continue;
    if (road && vargaRoadDist(x, z) < BARE) continue;
    const wx = VARGA.cx + x;
    const h = heightAt(wx, z);
    if (h < 0.3 || h > 24) continue;
    // They stand in long swathes, thick and tall in the middle, thin and low at the rim, with quiet ground between them.
    const drift = smoothstep(0.5, 0.68, fbm(0.05 * x + 0.03 * z + 5, 0.12 * z - 0.05 * x, 2));
    if (rng() > 1.6 * drift) continue;
    const thick = fbm(0.04 * x + 2, 0.04 * z - 9, 2);
    if (thick < 0.3 && rng() < 0.75) continue;
    const tint = rng() - 0.5;
    const light = 0.82 + 0.28 * rng();
    const row = TUFT * n++;
    out[row] = wx;
    out[row + 1] = h;
    out[row + 2] = z;
    out[row + 3] = 0.35 + 0.4 * rng() + 0.3 * thick + 0.45 * drift;
    out[row + 4] = 0.65 + 0.75 * rng();
    // Half of them show their other side.
    const turn = 2 * rng() - 1;
    out[row + 5] = 0.6 * turn + (turn < 0 ? Math.PI : 0);
    out[row + 6] = tint;
    out[row + 7] = light;
  }
  return out.subarray(0, TUFT * n);
}

/** Ways on which one runs straight on: x0, z0, x1, z1, local metres. No bush grows there. */
const FREE_WAYS = makeTrack([
  [-60, -175, -60, -205],
  [82, -96, 92, -96],
  [2, 58, 6, 60],
]);

/** They stand in the way, at every quality at the same places. */
export function scatterBushes(trees: readonly GroundPoint[]): CoverRecord[] {
  const rng = makeRng(BUSH_SEED);
  const bushes: CoverRecord[] = [];
  for (let tries = 0; tries < 2000 && bushes.length < 140; tries++) {
    const x = within(rng, 200);
    const z = within(rng, 200);
    if (vargaKeepOut(x, z, 1) || trackDist(FREE_WAYS, x, z) < 1.5 || near(trees, VARGA.cx + x, z, 3)) continue;
    const h = vargaHeight(x, z);
    if (h < 0.5 || h > 20) continue;
    const s = 0.6 + 0.6 * rng();
    const r = 6 * rng();
    // The steppe's leaves are red with autumn, and a bush keeps its olive.
    const color = new Color().setRGB(0.5, 0.95, 0.36).multiplyScalar(0.85 + 0.35 * rng());
    bushes.push({ type: "bush", ...world(x, h, z), s, r, color });
  }
  return bushes;
}

/** Reeds round the Bebedouro. */
export function scatterReeds(rng: Rng): CoverRecord[] {
  const reeds: CoverRecord[] = [];
  for (let tries = 0; tries < 1600 && reeds.length < 170; tries++) {
    const a = 6.28 * rng();
    const d = lago.r * (0.95 + 0.45 * rng());
    const [x, z] = [lago.x + d * Math.cos(a), lago.z + d * Math.sin(a)];
    const h = vargaHeight(x, z);
    // Beasts have trodden gaps, where they drink.
    const thick = fbm(0.16 * x + 3, 0.16 * z, 2);
    if (h < -0.15 || h > 0.9 || thick < 0.47) continue;
    const s = 0.7 + 0.5 * rng() + 2.2 * (thick - 0.47);
    const r = 0.7 * (rng() - 0.5);
    const light = 0.19 + 0.07 * rng();
    const color = new Color().setRGB(1.1 * light, 1.4 * light, 0.6 * light);
    reeds.push({ type: "marram", ...world(x, h, z), s, r, color });
  }
  return reeds;
}
