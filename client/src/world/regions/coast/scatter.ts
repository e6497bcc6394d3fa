/**
 * Where the coast's trees, ores, herbs, stones and grass stand. Plain records, without a mesh, in world metres.
 *
 * Trees, ores and herbs have a source of chance of their own, so they are the same in every game.
 */
import { Color } from "three";
import { fbm, richVeinAt } from "../../../base/noise";
import { makeRng, type Rng } from "../../../base/random";
import type { Quality } from "../../../render/types";
import { crowded, herbNode, oreNode, within } from "../../gathering-spots";
import { COAST, COAST_PLACES, coastHeight, coastlineX, coastRoadDist } from "../../terrain/regions/coast";
import { distTo, pointIn } from "../../terrain/regions/shared";
import type { GroundPoint, ResourceNode, TreeRecord } from "../../types";
import { duneGrass } from "../../vegetation/growth";
import type { CoverRecord } from "../../vegetation/place-cover";

/** Source of the trees; ores, herbs and the herbs' turns follow with the next numbers. */
const TREE_SEED = 12605345;
const ORE_SEED = 12605346;
const HERB_SEED = 12605347;
export const HERB_TURNS = 12605348;

const { post, gate, north, camp, farol, nest, cave, wreck, vein } = COAST_PLACES;

/** Places that nature leaves free, and how far round them. */
const KEPT: readonly (readonly [GroundPoint, number])[] = [
  [post, post.r + 6],
  [gate, 16],
  [north, 14],
  [camp, camp.r + 4],
  [farol, farol.r + 3],
  [nest, nest.r],
  [{ x: cave.x, z: cave.z + 4 }, 12],
  [wreck, 9],
];

/** Whether a local point belongs to a place or a road, or lies within `pad` metres of one. */
export const reserved = (x: number, z: number, pad = 0): boolean =>
  coastRoadDist(x, z) < 3.5 + pad || KEPT.some(([place, r]) => distTo(x, z, place) < r + pad);

/** Metres from the waterline, landward. */
export const inland = (x: number, z: number): number => x - coastlineX(z);

const world = pointIn(COAST);

/** Bleached trunks near the water, pines under the cliff, oaks in the south. Answers each with its wood. */
export function scatterCoastTrees(quality: Quality): { tree: TreeRecord; wood: string }[] {
  const rng = makeRng(TREE_SEED);
  const wanted = quality === "baixo" ? 90 : 140;
  const trees: { tree: TreeRecord; wood: string }[] = [];
  const places: GroundPoint[] = [];
  for (let tries = 0; tries < 5000 && trees.length < wanted; tries++) {
    const x = within(rng, 190);
    const z = within(rng, 175);
    const [t, l] = [rng(), rng()];
    const shore = inland(x, z);
    if (shore < 14 || reserved(x, z, 10) || crowded(places, x, z, 3.5)) continue;
    const h = coastHeight(x, z);
    if (h < 1.6 || h > 22 || fbm(0.025 * x + 9, 0.025 * z - 4, 2) < 0.52) continue;
    const type = shore < 30 && t < 0.6 ? "dead" : z < -40 || t < 0.45 ? "pine" : "oak";
    const tree: TreeRecord = { type, v: 0, ...world(x, h - 0.15, z), s: 0.75 + 0.5 * l, r: 6.28 * rng() };
    if (type === "dead") tree.decor = true;
    places.push({ x, z });
    trees.push({ tree, wood: type === "pine" && l < 0.5 ? "pinho" : "carvalho" });
  }
  return trees;
}

/** The rich rocks of the Veio da Falésia, from its middle. */
const VEIN: readonly (readonly [number, number])[] = [
  [-4, -3],
  [3, -5],
  [5, 3],
  [-3, 4],
];

const ORE_FIELDS: readonly (readonly [number, number])[] = [
  [150, -60],
  [60, -120],
  [-10, -95],
  [165, 20],
  [40, 95],
  [160, 150],
];

/** A point of a disc round one of several centres, taken in turn. */
function inField(fields: readonly (readonly [number, number])[], turn: number, r: number, rng: Rng): GroundPoint {
  const [cx, cz] = fields[turn % fields.length]!;
  const a = 6.28 * rng();
  const d = r * Math.sqrt(rng());
  return { x: cx + Math.cos(a) * d, z: cz + Math.sin(a) * d };
}

export function scatterCoastOres(): ResourceNode[] {
  const rng = makeRng(ORE_SEED);
  const rocks: ResourceNode[] = VEIN.map(([dx, dz]) => {
    const [x, z] = [vein.x + dx, vein.z + dz];
    return { ...oreNode("cobre", world(x, coastHeight(x, z) + 0.15, z), true), poi: "veio" };
  });
  for (let tries = 0; tries < 6000 && rocks.length < 48; tries++) {
    const { x, z } = inField(ORE_FIELDS, tries, 20, rng);
    const metal = rng() < 0.6 ? "cobre" : "ferro";
    if (inland(x, z) < 10 || reserved(x, z, 1)) continue;
    const h = coastHeight(x, z);
    const at = world(x, h + 0.15, z);
    if (h < 1.4 || h > 24 || crowded(rocks, at.x, at.z, 6)) continue;
    rocks.push(oreNode(metal, at, richVeinAt(at.x, at.z)));
  }
  return rocks;
}

const HERB_FIELDS: readonly (readonly [number, number])[] = [
  [60, 40],
  [110, -20],
  [20, -60],
  [140, 100],
  [-15, 120],
];

export function scatterCoastHerbs(rocks: readonly ResourceNode[]): ResourceNode[] {
  const rng = makeRng(HERB_SEED);
  const herbs: ResourceNode[] = [];
  for (let tries = 0; tries < 4000 && herbs.length < 28; tries++) {
    const { x, z } = inField(HERB_FIELDS, tries, 16, rng);
    const kind = rng() < 0.55 ? "herb_blue" : "herb_red";
    if (inland(x, z) < 12 || reserved(x, z, 1)) continue;
    const h = coastHeight(x, z);
    const at = world(x, h, z);
    if (h < 1.6 || h > 18 || crowded(rocks, at.x, at.z, 3)) continue;
    herbs.push(herbNode(kind, at));
  }
  return herbs;
}

const GRASS: Record<Quality, number> = { alto: 2400, medio: 1300, baixo: 0 };

/** Marram on the dunes behind the beach. */
export function scatterDuneGrass(rng: Rng, quality: Quality): CoverRecord[] {
  const tufts: CoverRecord[] = [];
  const wanted = GRASS[quality];
  for (let tries = 0; tries < 4 * wanted && tufts.length < wanted; tries++) {
    const x = within(rng, 195);
    const z = within(rng, 180);
    const shore = inland(x, z);
    if (shore < 6 || shore > 46 || z < -70 || distTo(x, z, post) < post.r + 2 || coastRoadDist(x, z) < 2.5) continue;
    const h = coastHeight(x, z);
    const thick = fbm(0.06 * x + 2, 0.06 * z - 9, 2);
    if (h < 0.9 || h > 16 || thick < 0.42) continue;
    // Tall in the middle of a drift, low at its rim.
    const s = (0.3 + 5 * (thick - 0.42)) * (0.8 + 0.4 * rng());
    const r = 0.7 * (rng() - 0.5);
    const color = new Color();
    duneGrass(color, COAST.cx + x, z, 0.5 * (rng() + rng()));
    // The land's shade, which the grass at the hero's feet takes from the ground.
    color.multiplyScalar(0.6);
    tufts.push({ type: "marram", ...world(x, h, z), s: Math.min(1.6, s), r, color });
  }
  return tufts.filter(({ s }) => s > 0.45);
}
