/** What grew on the heath, and the rock that lies on it. */
import { type BufferGeometry, Color } from "three";
import { makeRng } from "../../../base/random";
import { mergeGeos } from "../../../render/geometry/merge";
import type { MaterialSet } from "../../../render/types";
import { placeClone, placeSoloTree } from "../../areas/kits";
import { mergeLow } from "../../areas/merge";
import { shaded } from "../../areas/twins";
import { addOres, treeNode } from "../../gathering-spots";
import type { BoulderRecord } from "../../types";
import { repeatShape } from "../../vegetation/instancing";
import { grassGeometry } from "../../vegetation/leaves";
import { outdoors } from "../../vegetation/outdoors";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import { rockGeometry } from "../../vegetation/rocks";
import type { Site } from "../site";
import {
  scatterAshBoulders,
  scatterAshHerbs,
  scatterAshLitter,
  scatterAshOres,
  scatterCharred,
  scatterHeather,
} from "./scatter";

/** Sources of the herbs' turns, and of the shapes that trees and boulders have without models. */
const HERB_TURNS = 42404;
const TREE_SHAPES = 42405;
const BOULDER_SHAPES = 42406;

/** The heath's own bark, stone and fern: charcoal, basalt and parched leaves. */
export function burntMaterials(materials: MaterialSet): MaterialSet {
  const own: MaterialSet = { ...materials };
  const twin = (key: "bark" | "stone" | "fern", r: number, g: number, b: number) => {
    const material = shaded(outdoors(materials, key), `${key} ash`, r, g, b);
    own[`${key} outdoors`] = material;
    return material;
  };
  twin("bark", 0.34, 0.31, 0.3);
  twin("fern", 0.75, 0.6, 0.62);
  const cinder = twin("stone", 0.27, 0.26, 0.27).clone();
  cinder.color.multiply(new Color(0.95, 0.9, 0.92)); // boulders have their own shades of it
  own["cinder"] = cinder;
  own.grass = materials.grass.clone();
  own.grass.name = "grass ash";
  own.grass.color.setRGB(0.72, 0.4, 0.42);
  return own;
}

/**
 * Whatever draws from the area's source of chance keeps its order, with the model kit and without: the heath is the same
 * on every device, and only its shapes differ.
 */
export function buildAshNature(heath: Site): void {
  const { world, grp, M, P, quality, rng } = heath;
  trees(heath);

  const ores = scatterAshOres();
  const boulders = scatterAshBoulders(rng, quality);
  placeOreRocks(grp, M, ores, [], rng, P);
  basalt(heath, boulders);
  addOres(world, ores);

  const herbs = scatterAshHerbs(ores);
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...herbs);
  litter(heath);
}

/** Stones that broke off together. */
function scree(): BufferGeometry {
  const stones = Array.from({ length: 6 }, (_, k) => {
    const size = 0.34 / (1 + 0.7 * k) + 0.05;
    const away = 0.32 * k;
    const stone = rockGeometry(2.2 + k, 0).scale(1.3 * size, size, size);
    return stone.rotateY(2 * k).translate(away * Math.cos(2.4 * k), 0, away * Math.sin(2.4 * k));
  });
  return mergeGeos(stones)!;
}

function litter({ grp, M, quality }: Site): void {
  const { stones, grass } = scatterAshLitter(quality);
  const shade = (_: number, s: number): number => 0.6 + 0.4 * s;
  repeatShape(grp, scree().translate(0, -0.02, 0), M["cinder"]!, stones, { shade });
  repeatShape(grp, grassGeometry(0.9, 0.6).translate(0, -0.05, 0), M.grass, grass, { shade });
}

function trees({ world, grp, M, quality, kits, copies }: Site): void {
  const charred = scatterCharred(quality);
  const models = ["a", "b", "c"].map((variant) => kits["ash"]?.[`arvore_carbonizada_${variant}`]);
  const [plain] = models;
  if (!plain) plantTrees(grp, M, charred, makeRng(TREE_SHAPES));
  for (const tree of charred) {
    const { x, y, z, s, r } = tree;
    if (plain) {
      const model = models[tree.v] ?? plain;
      const place = { ...tree, y: y + 0.1, s: 0.85 * s };
      if (tree.decor) copies.push(placeClone(model, x, place.y, z, r, place.s));
      else tree.solo = placeSoloTree(grp, model, place);
    }
    world.grid.add(x, z, 0.4 * s, "tree");
    if (!tree.decor) world.nodes.push(treeNode(tree, "freixo"));
  }
}

/** Kit models for large, middle and small boulders: how a boulder's size becomes the copy's, and its footprint. */
const BASALT = {
  large: { model: "rocha_basalto_a", size: 1 / 2.6, radius: 1.6 },
  middle: { model: "rocha_basalto_b", size: 1 / 1.6, radius: 1.2 },
  small: { model: "rocha_basalto_c", size: 0.9, radius: 0.7 },
} as const;

/** Boulders, from the kit when it has them, and heather, which only the kit has. */
function basalt(heath: Site, boulders: readonly BoulderRecord[]): void {
  const { world, grp, M, P, kits, copies, rng, quality } = heath;
  const kit = kits["ash"] ?? {};
  const plain: BoulderRecord[] = [];
  for (const boulder of boulders) {
    const { x, y, z, s, r } = boulder;
    const { model, size, radius } = BASALT[s > 2.2 ? "large" : s > 1.4 && rng() < 0.35 ? "middle" : "small"];
    const rock = kit[model] ?? kit[BASALT.small.model];
    if (rock) copies.push(placeClone(rock, x, y + 0.15, z, r, s * size));
    else plain.push({ ...boulder, s: radius * s * size });
    if (radius * s * size > 0.8) world.grid.add(x, z, radius * s * size, "rock");
  }
  placeOreRocks(grp, M, [], plain, makeRng(BOULDER_SHAPES), P);
  if (!kit["urze_a"]) return;
  const heather = scatterHeather(rng, quality).map(({ model, x, y, z, r, s }) =>
    placeClone(kit[model] ?? kit["urze_a"]!, x, y, z, r, s),
  );
  mergeLow(grp, heather, 72);
}
