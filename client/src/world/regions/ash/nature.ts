/** What grew on the heath, and the rock that lies on it. */
import { Color } from "three";
import { makeRng } from "../../../base/random";
import type { MaterialSet } from "../../../render/types";
import { placeClone, placeSoloTree } from "../../areas/kits";
import { mergeLow } from "../../areas/merge";
import { shaded } from "../../areas/twins";
import { addOres, treeNode } from "../../gathering-spots";
import { outdoors } from "../../vegetation/outdoors";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import type { Site } from "../site";
import { dropBoulders } from "./boulders";
import { scatterAshBoulders, scatterAshHerbs, scatterAshOres, scatterCharred, scatterHeather } from "./scatter";

/** Sources of the herbs' turns, and of the shapes that trees have without models. */
const HERB_TURNS = 42404;
const TREE_SHAPES = 42405;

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
  return own;
}

/**
 * Whatever draws from the area's source of chance keeps its order, with the model kit and without: the heath is the same
 * on every device, and only its shapes differ.
 */
export function buildAshNature(heath: Site): void {
  const { world, grp, M, rng } = heath;
  trees(heath);

  const ores = scatterAshOres();
  const boulders = scatterAshBoulders(rng);
  placeOreRocks(grp, M, ores, [], rng);
  dropBoulders(heath, boulders);
  heather(heath);
  addOres(world, ores);

  const herbs = scatterAshHerbs(ores);
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...herbs);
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

/** Metres round a tuft's middle that its plants reach, and that the ground may rise there: all of them have one height. */
const [TUFT, LEVEL] = [0.9, 0.07];

/** Only the kit has it. */
function heather({ grp, kits, rng, quality, drawn }: Site): void {
  const scattered = scatterHeather(rng, quality);
  const kit = kits["ash"] ?? {};
  if (!kit["urze_a"]) return;
  const tufts = scattered
    .filter(({ x, z }) =>
      [0, 1, 2, 3].every((k) => {
        const [dx, dz] = [TUFT * Math.cos(1.6 * k), TUFT * Math.sin(1.6 * k)];
        return Math.abs(drawn(x + dx, z + dz) - drawn(x, z)) < LEVEL;
      }),
    )
    .map(({ model, x, z, r, s }) => placeClone(kit[model] ?? kit["urze_a"]!, x, drawn(x, z), z, r, s));
  mergeLow(grp, tufts, 72);
}
