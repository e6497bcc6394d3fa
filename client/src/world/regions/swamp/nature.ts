/** What grows and rots in the swamp: yews, drowned trunks and lily pads on black water. */
import type { BufferGeometry, MeshStandardMaterial } from "three";
import { makeRng } from "../../../base/random";
import { mergeGeos } from "../../../render/geometry/merge";
import { overgrown } from "../../../render/geometry/overgrown";
import { cylinder } from "../../../render/geometry/round-shapes";
import type { MaterialSet } from "../../../render/types";
import { placeClone } from "../../areas/kits";
import { shaded } from "../../areas/twins";
import { addOres, treeNode } from "../../gathering-spots";
import { CollisionGrid } from "../../rules/collision";
import type { BoulderRecord } from "../../types";
import { repeatShape } from "../../vegetation/instancing";
import { outdoors } from "../../vegetation/outdoors";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import type { Upright } from "../near-things";
import { boulder } from "../set-shapes";
import type { Site } from "../site";
import {
  type SwampGrowth,
  scatterSwampBoulders,
  scatterSwampGrowth,
  scatterSwampHerbs,
  scatterSwampOres,
  scatterSwampTrees,
} from "./scatter";
import { drowned, fallenTrunks } from "./scenes";

/**
 * Each of these three seeds starts a generator of its own, so the turns and shapes drawn from it
 * do not hang on how many numbers the site's generator has given out before.
 */
const HERB_TURNS = 23044;
const TREE_SHAPES = 23045;
const BOULDER_SHAPES = 23046;

/** Peat, moss and rotten wood: no blue, and no clean green. */
export function swampMaterials(materials: MaterialSet): MaterialSet {
  // A copy, so that the set handed in keeps its own entries when names are replaced here.
  const own: MaterialSet = { ...materials };
  const twin = (name: string, source: MeshStandardMaterial, r: number, g: number, b: number): void => {
    own[name] = shaded(source, name, r, g, b);
  };
  for (const [key, r, g, b] of [
    ["bark", 0.46, 0.55, 0.5],
    ["leaf", 0.62, 0.66, 0.42],
    ["stone", 0.45, 0.5, 0.36],
    ["fern", 0.75, 0.8, 0.5],
  ] as const)
    own[`${key} outdoors`] = shaded(outdoors(materials, key), `${key} swamp`, r, g, b);
  // Made from the fern of the set handed in, not from the swamp's fern just stored.
  twin("reed", outdoors(materials, "fern"), 1.15, 1.05, 0.6);
  twin("pad", materials.leather, 0.55, 0.85, 0.34);
  twin("rot", materials.darkwood, 0.85, 0.9, 0.65);
  // Elsewhere it is blue.
  twin("darkstone", materials.darkstone, 0.85, 0.82, 0.5);
  return own;
}

/**
 * The growths, the boulders and the rocks draw from the site's one generator in that order.
 * Changing the order, or how many numbers one of them draws, moves what comes after it.
 */
export function buildSwampNature(site: Site): void {
  const { world, grp, M, rng } = site;
  const ores = scatterSwampOres();
  trees(site);
  growths(site);
  const boulders = scatterSwampBoulders(rng);
  placeOreRocks(grp, M, ores, [], makeRng(BOULDER_SHAPES));
  rocks(site, boulders);
  addOres(world, ores);
  const herbs = scatterSwampHerbs();
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...herbs);
}

/** Few trees stand on much ground: larger pieces than elsewhere save calls. */
const TREE_PIECE = 72;

/** The dead ones stand on stilts, and nobody fells them. */
const DEAD: readonly Upright[] = [drowned(3.6, 0.25, 21, 0, 0.06), drowned(2.8, 0.21, 34, 0, 0.12), fallenTrunks[1]!];

function trees({ world, grp, M, near, quality }: Site): void {
  const all = scatterSwampTrees(quality);
  const living = all.flatMap(({ tree }) => (tree.decor ? [] : [tree]));
  plantTrees(grp, M, living, makeRng(TREE_SHAPES), TREE_PIECE);
  for (const { tree, wood } of all) {
    const { x, z, s, r, v } = tree;
    // Living and dead trees both stand in the way. At size 1.5 the radius is 0.9, or 0.6 for those
    // whose v is 2.
    world.grid.add(x, z, (v === 2 ? 0.4 : 0.6) * s, "tree");
    // Here v picks the form, so a tree that is mere decor must have a v from 0 to 2. It never
    // becomes a node.
    if (tree.decor) near.push({ x, z, s, r, form: DEAD[v]! });
    else world.nodes.push(treeNode(tree, wood));
  }
}

/** A few round leaves side by side on the water. */
function pads(count: number): BufferGeometry {
  // The count is also the seed, so the same count gives the same leaves each time.
  const rng = makeRng(count);
  const parts = Array.from({ length: count }, (_, k) => {
    const size = 0.24 + 0.24 * rng();
    const a = 2.4 * k;
    // The first leaf lies in the middle and the others wind outward, the second at 0.48 and the
    // fifth at 0.66. Each lies 0.004 higher than the one before, so that overlapping leaves do not
    // share a plane.
    const far = k ? 0.3 + 0.18 * Math.sqrt(k) : 0;
    return cylinder(size, 0.94 * size, 0.025, 9).translate(far * Math.cos(a), 0.02 + 0.004 * k, far * Math.sin(a));
  });
  return mergeGeos(parts)!;
}

/**
 * Shapes are given as functions, so one is built only when the kit lacks that model. A model that
 * the kit may lack needs an entry here.
 */
const PLAIN: { readonly [model: string]: readonly [shape: () => BufferGeometry, material: string] } = {
  nenufar_a: [() => pads(5), "pad"],
  nenufar_b: [() => pads(3), "pad"],
};

/** Lily pads: the kit's, or shapes of our own at the same places. */
function growths({ grp, M, kits, copies, rng, quality }: Site): void {
  const kit = kits["swamp"];
  const alike = new Map<string, SwampGrowth[]>();
  for (const one of scatterSwampGrowth(rng, quality)) {
    const { model, x, y, z, r, s } = one;
    const piece = kit?.[model];
    if (piece) copies.push(placeClone(piece, x, y, z, r, s));
    else alike.set(model, [...(alike.get(model) ?? []), one]);
  }
  for (const [model, all] of alike) {
    const [shape, material] = PLAIN[model]!;
    // From 0.8 up to 1.1, by place. Squaring also keeps it in that range for negative x: 10 and
    // -10 both give about 0.803.
    const shade = (x: number): number => 0.8 + 0.3 * ((x * 0.61) % 1) ** 2;
    repeatShape(grp, shape(), M[material]!, all, { cell: 64, shade });
  }
}

/**
 * Three heights: 0.6, 0.72 and 0.84. The tread repeats the boulder's width and height, so change
 * them together. The reach is 0, and rocks() enters the obstacles of the large ones itself.
 */
const ROCKS: readonly Upright[] = [5, 12, 21].map((seed, k) => ({
  pieces: [[overgrown(boulder(seed, 0.95, 0.6 + 0.12 * k, 0.8, 8), seed), "stone"]],
  far: [[boulder(seed, 0.95, 0.6 + 0.12 * k, 0.8, 6, true), "stone"]],
  reach: 0,
  tread: { wide: 0.95, high: 0.6 + 0.12 * k },
  faceless: true,
}));

/** A larger one would be all that one sees. */
const LARGEST = 1.35;

/** None lies in another: the first of them stays. */
function rocks({ world, near, rng }: Site, boulders: readonly BoulderRecord[]): void {
  // A grid for this call alone: small rocks must keep others off too, though they never enter the
  // world's grid.
  const lying = new CollisionGrid();
  boulders.forEach(({ x, z, s: drawn, r }, k) => {
    // About two in five of those below 1 are enlarged: 0.9 becomes 1.26, and 0.98 would be 1.372
    // but stops at 1.35. Only for those below 1 is a number drawn.
    const s = Math.min(LARGEST, drawn < 1 && rng() < 0.4 ? 1.4 * drawn : drawn);
    if (lying.any(x, z, s)) return;
    lying.add(x, z, s, "rock");
    near.push({ x, z, r, s, form: ROCKS[k % ROCKS.length]! });
    // Goes by the size before enlarging, so a rock grown from 0.9 to 1.26 is still no obstacle.
    // One drawn at 1.5 lies at 1.35 and gets a radius of 1.08.
    if (drawn > 1.2) world.grid.add(x, z, 0.8 * s, "rock");
  });
}
