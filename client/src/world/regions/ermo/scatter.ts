/** Where the waste's dead wood, ores, herbs, rocks and bones lie. Plain records in world metres. */
import { fbm, richVeinAt } from "../../../base/noise";
import { TAU } from "../../../base/numbers";
import { makeRng, type Rng } from "../../../base/random";
import { RED_RICH } from "../../../data";
import type { Quality } from "../../../render/types";
import { crowded, fewer, herbNode, oreNode, within } from "../../gathering-spots";
import { ERMO, ERMO_PLACES, ermoHeight, ermoRoadDist, SEPULCRO_APRON } from "../../terrain/regions/ermo";
import { distTo } from "../../terrain/regions/shared";
import type { BoulderRecord, GroundPoint, ResourceNode, TreeRecord, WorldPoint } from "../../types";

/**
 * Draws random local points for dead wood, ores, herbs, rocks and bones, drops those at an
 * unsuitable height, near a landmark or too close to something already placed, and turns the rest
 * into world records. The loops end at a wanted count or a cap on tries, so poor ground yields
 * fewer records rather than an endless search. Wood, ores and herbs run on fixed seeds of their
 * own; rocks and bones draw from the caller's generator, so their call order matters if they share
 * one. Herbs need the finished ores.
 */
const TREE_SEED = 58529;
const ORE_SEED = 58530;
const HERB_SEED = 58531;

const { gate, post, camp, chapel, throne, vein, lake, wood, sep } = ERMO_PLACES;

/** Metres that each place keeps for itself. */
const KEPT: readonly (readonly [GroundPoint, number])[] = [
  [post, post.r + 6],
  [gate, 16],
  [camp, camp.r + 4],
  [chapel, chapel.r + 4],
  [throne, throne.r + 4],
  [sep, 16],
  [SEPULCRO_APRON, 10],
];

/** Whether a local point belongs to a place on land or the trail, or lies within `pad` metres of one. */
export const nearErmoPlace = (x: number, z: number, pad: number): boolean =>
  KEPT.some(([place, r]) => distTo(x, z, place) < r + pad) || ermoRoadDist(x, z) < 3.5 + pad;

/** The same, or to the lake. */
export const nearErmoLandmark = (x: number, z: number, pad: number): boolean =>
  distTo(x, z, lake) < 1.15 * lake.r + pad || nearErmoPlace(x, z, pad);

/**
 * Shifts x by ERMO.cx and leaves z alone, so local and world points differ in x only. The height
 * is looked up with the local pair.
 */
const world = (x: number, z: number, up = 0): WorldPoint => ({ x: ERMO.cx + x, y: ermoHeight(x, z) + up, z });

export function scatterDeadWood(quality: Quality): TreeRecord[] {
  const rng = makeRng(TREE_SEED);
  const trees: TreeRecord[] = [];
  const wanted = quality === "baixo" ? 40 : 64;
  for (let tries = 0; tries < 4000 && trees.length < wanted; tries++) {
    // Every sixth try aims at the wood and skips the noise test below. Those tries are even
    // numbers, so trees placed by them get v 0.
    const inWood = tries % 6 === 0;
    const x = inWood ? wood.x + within(rng, wood.r) : within(rng, 185);
    const z = inWood ? wood.z + within(rng, wood.r) : within(rng, 185);
    // Drawn before the tests, so a rejected point uses as many numbers as an accepted one. The
    // trees for "baixo" are thus the first 40 of the larger set.
    const [size, r] = [rng(), 6.28 * rng()];
    const h = ermoHeight(x, z);
    if (h < 0.6 || h > 18 || nearErmoLandmark(x, z, 4)) continue;
    if (!inWood && fbm(0.03 * x + 5, 0.03 * z - 9, 2) < 0.55) continue;
    // The stored trees hold world x, hence the ERMO.cx here and not in the landmark test.
    if (crowded(trees, ERMO.cx + x, z, 3)) continue;
    trees.push({ type: "dead", v: tries % 2, ...world(x, z, -0.2), s: 0.8 + 0.6 * size, r, decor: true });
  }
  return trees;
}

const RIFT = [
  [-4, -2],
  [3, -5],
  [5, 3],
  [-2, 5],
] as const;

const ORE_FIELDS = [
  [-150, -150],
  [40, -140],
  [-20, 60],
  [120, -110],
  [-120, 120],
  [160, 90],
  [-60, -40],
] as const;

export function scatterErmoOres(): ResourceNode[] {
  const rng = makeRng(ORE_SEED);
  // Kept in local metres beside the world records in `ores`. The four vein points go in untested,
  // count towards the 40, and hold later ores 5 m off.
  const places: GroundPoint[] = RIFT.map(([dx, dz]) => ({ x: vein.x + dx, z: vein.z + dz }));
  const ores: ResourceNode[] = places.map(({ x, z }) => ({
    ...oreNode("valorita", world(x, z, 0.15), true),
    poi: "veio",
  }));
  for (let tries = 0; tries < 6000 && ores.length < 40; tries++) {
    const [cx, cz] = ORE_FIELDS[tries % ORE_FIELDS.length]!;
    // The square root spreads points evenly over the disc: a draw of 0.25 gives 11 m, and the
    // inner half of the radius holds a quarter of the area.
    const [a, far, kind] = [TAU * rng(), 22 * Math.sqrt(rng()), rng()];
    const [x, z] = [cx + far * Math.cos(a), cz + far * Math.sin(a)];
    const h = ermoHeight(x, z);
    if (h < 0.8 || h > 22 || Math.max(Math.abs(x), Math.abs(z)) > 180) continue;
    if (nearErmoLandmark(x, z, 1) || crowded(places, x, z, 5)) continue;
    places.push({ x, z });
    const at = world(x, z, 0.15);
    ores.push(oreNode(kind < 0.65 ? "valorita" : "verita", at, richVeinAt(at.x, at.z, RED_RICH)));
  }
  return ores;
}

const HERB_FIELDS = [
  [-90, 40],
  [30, 120],
  [100, -20],
  [-30, -120],
  [130, 120],
  [-150, -40],
] as const;

export function scatterErmoHerbs(ores: readonly GroundPoint[]): ResourceNode[] {
  const rng = makeRng(HERB_SEED);
  const herbs: ResourceNode[] = [];
  for (let tries = 0; tries < 4000 && herbs.length < 28; tries++) {
    const [cx, cz] = HERB_FIELDS[tries % HERB_FIELDS.length]!;
    const [a, far] = [TAU * rng(), 16 * Math.sqrt(rng())];
    const [x, z] = [cx + far * Math.cos(a), cz + far * Math.sin(a)];
    const h = ermoHeight(x, z);
    // `ores` must be in world metres. Herbs are not measured against each other, so two may grow
    // side by side.
    if (h < 0.8 || h > 18 || nearErmoLandmark(x, z, 1) || crowded(ores, ERMO.cx + x, z, 3)) continue;
    herbs.push(herbNode("herb_ice", world(x, z)));
  }
  return herbs;
}

export function scatterErmoRocks(rng: Rng): BoulderRecord[] {
  const rocks: BoulderRecord[] = [];
  for (let tries = 0; tries < 4000 && rocks.length < 170; tries++) {
    const [x, z] = [within(rng, 200), within(rng, 200)];
    if (ermoHeight(x, z) < 0.4 || nearErmoLandmark(x, z, 0)) continue;
    // Multiplying two draws favours small rocks: sizes run from 0.5 towards 3.7 but average 1.3.
    const s = 0.5 + 3.2 * rng() * rng();
    rocks.push({ ...world(x, z, -0.05), s, r: 6 * rng() });
  }
  return rocks;
}

/** Those whom nobody buried. */
export function scatterErmoBones(rng: Rng, quality: Quality): readonly BoulderRecord[] {
  const bones: BoulderRecord[] = [];
  for (let tries = 0; tries < 2000 && bones.length < 40; tries++) {
    const [x, z] = [within(rng, 170), within(rng, 170)];
    const h = ermoHeight(x, z);
    if (h < 0.6 || h > 14 || nearErmoLandmark(x, z, 0)) continue;
    bones.push({ ...world(x, z, -0.05), s: 0.9, r: 6.28 * rng() });
  }
  // Thinned after the loop, so quality does not change how many numbers are taken from `rng`.
  return fewer(bones, quality, 22);
}
