/** The canyon's rock and what the heat left of its plants. */
import type { MeshStandardMaterial, Object3D } from "three";
import { makeRng } from "../../../base/random";
import { beamGeometry, boxGeometry } from "../../../render/geometry/shapes";
import { occlusionCutout } from "../../../render/materials/occlusion-cutout";
import type { MaterialSet } from "../../../render/types";
import { placeClone } from "../../areas/kits";
import { mergeByCell } from "../../areas/merge";
import { dulled, shaded, wearTwins } from "../../areas/twins";
import { addOres } from "../../gathering-spots";
import { DESFILADEIRO_PLACES } from "../../terrain/regions/desfiladeiro";
import type { TreeRecord } from "../../types";
import { outdoors } from "../../vegetation/outdoors";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import { rockGeometry } from "../../vegetation/rocks";
import type { Site } from "../site";
import { dropBoulders } from "./boulders";
import { passHeather, scatterCanyonBoulders, scatterCanyonOres, scatterCanyonTrees } from "./scatter";

/**
 * Seeds for shapes alone: they have generators of their own, so building a shape takes no number
 * from the region's rng, which decides where things stand.
 */
const ROCK_SHAPES = 56928;
const TREE_SHAPES = 56929;

/** Ox-blood rock, rust and bone-pale dust; no green. */
export function canyonMaterials(materials: MaterialSet): MaterialSet {
  // A shallow copy: new names and replaced entries stay in this set, but an entry that is not
  // replaced is still the shared material, and changing it would change it for others too.
  const own: MaterialSet = { ...materials };
  const twin = (name: string, source: MeshStandardMaterial, r: number, g: number, b: number): void => {
    own[name] = shaded(source, `${name} canyon`, r, g, b);
  };
  const stone = outdoors(materials, "stone");
  twin("stone outdoors", stone, 0.92, 0.5, 0.36);
  twin("darkstone", materials.darkstone, 1.5, 0.86, 0.66);
  twin("red rock", stone, 0.98, 0.52, 0.36);
  // It has to exist before the cutout is applied to it below, and being a twin it leaves the
  // common stone without one.
  twin("layered", stone, 1.1, 0.66, 0.48);
  // Some of the boulders are taller than whoever fights behind them.
  occlusionCutout(own["layered"]!, "layered");
  twin("bark outdoors", outdoors(materials, "bark"), 0.85, 0.7, 0.6);
  twin("dry", materials.grass, 1.15, 0.72, 0.4);
  twin("green vein", stone, 0.36, 0.86, 0.72);
  return own;
}

/** Kit models in the canyon's colours: what glowed in ash lies cold in the dust. The ash's own shade is half as bright. */
export function desfiladeiroKitRecolour(
  objects: readonly Object3D[],
  tint: readonly [number, number, number] = [3.3, 1.83, 1.43],
  name = "desf_arenito",
): void {
  wearTwins(objects, (source) => {
    const twin = dulled(source, name, tint);
    // Keeps the twin from shining: a roughness of 0.4 becomes 0.88, one of 0.95 stays, and a
    // source that has none gets 0.9.
    twin.roughness = Math.max(source.roughness ?? 0.9, 0.88);
    return twin;
  });
}

/**
 * Keyed by the region's group, so an entry can go when its group goes, and two regions never share
 * a list.
 */
const deadWood = new WeakMap<Object3D, readonly TreeRecord[]>();

/** The canyon's dead trees, for whoever draws their roots. */
export const deadTreesIn = ({ grp }: Site): readonly TreeRecord[] => deadWood.get(grp) ?? [];

export function buildCanyonNature(region: Site): void {
  const { world, grp, M, rng, quality, kits } = region;
  // Ores come first because the boulders are scattered with regard to them. The calls that share
  // rng keep their order: moving one would change the numbers that the others get, and with them
  // where things stand.
  const ores = scatterCanyonOres();
  placeOreRocks(grp, M, ores, [], makeRng(ROCK_SHAPES));
  addOres(world, ores);
  const boulders = scatterCanyonBoulders(rng, ores);
  const trees = scatterCanyonTrees(rng, quality);
  passHeather(rng, quality);
  dropBoulders(region, boulders);
  for (const { x, z } of trees) world.grid.add(x, z, 0.45, "tree");
  // Stored before the early return below, as are the obstacles, so roots and collisions are there
  // whether or not the kit is.
  deadWood.set(grp, trees);

  // One model stands for the whole kit: without it the trees are planted from generated shapes
  // instead.
  const kit = kits["rock"]?.["rocha_basalto_a"] ? kits["rock"] : null;
  if (!kit) {
    plantTrees(grp, M, trees, makeRng(TREE_SHAPES));
    return;
  }
  const wood: Object3D[] = [];
  trees.forEach(({ x, y, z, r, s }, k) => {
    // The three models take turns: trees 0, 1, 2 get a, b, c, and tree 3 gets a again. One that
    // the kit lacks is passed over.
    const piece = kit[`arvore_carbonizada_${"abc"[k % 3]}`];
    if (piece) wood.push(placeClone(piece, x, y, z, r, s));
  });
  // Has to come before the merge, while the pieces are still separate objects that can change
  // their material.
  desfiladeiroKitRecolour(wood, [1.7, 1.53, 1.35], "desf_lenho");
  if (wood.length) mergeByCell(grp, wood, 64, true);
}

/** The mine of the Veio Rubro: a frame of timber, rails, and stone veined in green. */
export function buildVein(region: Site): void {
  const { veio } = DESFILADEIRO_PLACES;
  const site = region.post(veio, "fort", region.sight());
  veinPieces(site);
}

function veinPieces({ batcher, heightAt, world, x, y, z }: ReturnType<Site["post"]>): void {
  for (const side of [-5, 5]) {
    batcher.put(POST, "darkwood", x + 9, y + 1.6, z + side, 0, 1, 1, 1, 0.02 * side);
    world.grid.add(x + 9, z + side, 0.4, "wall");
  }
  // A quarter turn lays its 10.6 m along z, so it reaches 0.3 m past the middle of each post at 5
  // m. Its underside, at 3.1, sits a little below the posts' tops at 3.2, and no gap shows.
  batcher.put(BEAM, "darkwood", x + 9, y + 3.3, z, Math.PI / 2);
  for (let k = 0; k < 3; k++) batcher.put(BOARD, "wood", x - 6 + 1.2 * k, y + 0.15, z + 7 + 0.3 * k, 0.6);
  for (let k = 0; k < 12; k++) {
    // The sleepers run from x + 12 to x - 0.1, under the beam at x + 9, and each takes the height
    // of the ground at its own place, so the track follows a slope.
    const [px, pz] = [x + 12 - 1.1 * k, z - 0.4 + 0.1 * Math.sin(k)];
    batcher.put(SLEEPER, "wood", px, heightAt(px, pz) + 0.04, pz, 0.05 * Math.sin(3 * k));
  }
  for (let k = 0; k < 11; k++) {
    // Steps of 2.4 radians, near the golden angle, spread eleven stones round an oval of 9 by 8 m
    // without two falling together.
    const [px, pz] = [x + 9 * Math.cos(2.4 * k), z + 8 * Math.sin(2.4 * k)];
    batcher.put(
      rockGeometry(2 + (k % 3), 1),
      k % 2 ? "green vein" : "red rock",
      px,
      heightAt(px, pz) + 0.05,
      pz,
      k,
      0.3,
      0.22,
      0.3,
    );
  }
}

/**
 * These constants are set after the functions that use them, which works because the functions are
 * called only once the module has loaded.
 */
const POST = beamGeometry(0.35, 3.2, 0.35);
const BEAM = beamGeometry(10.6, 0.4, 0.4);
const BOARD = boxGeometry(1.6, 0.25, 0.9, 1);
const SLEEPER = boxGeometry(0.2, 0.08, 1.3, 1);
