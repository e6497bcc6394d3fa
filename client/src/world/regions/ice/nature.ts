/** Snow-laden pines, rocks under snow, and veins that glitter. */
import { MeshStandardMaterial, type Object3D } from "three";
import { makeRng } from "../../../base/random";
import { flagsOf } from "../../../render/flags";
import { mergeGeos } from "../../../render/geometry/merge";
import { cone } from "../../../render/geometry/round-shapes";
import type { MaterialSet } from "../../../render/types";
import { placeClone } from "../../areas/kits";
import { shaded } from "../../areas/twins";
import { addOres } from "../../gathering-spots";
import { ICE_PLACES } from "../../terrain/regions/ice";
import type { TreeRecord } from "../../types";
import { repeatShape } from "../../vegetation/instancing";
import { outdoors } from "../../vegetation/outdoors";
import { placeHerbs } from "../../vegetation/place-herbs";
import { placeOreRocks } from "../../vegetation/place-rocks";
import { plantTrees } from "../../vegetation/plant-trees";
import { FIR_HOLLOW } from "../frozen-things";
import { placeKitTrees } from "../kit-trees";
import type { Placed } from "../near-things";
import type { Site } from "../site";
import { dropSnowRocks, type SnowRock } from "../snow-rocks";
import { growCrystals, iceTeeth } from "./crystals";
import { scatterPeakHerbs, scatterPeakOres, scatterPines, scatterSnowRocks } from "./scatter";

/**
 * Gives the peaks their toned materials, then sets out trees, ores, crystals, rocks, ice and
 * herbs. Places come from the scatter functions; this code chooses between a kit's model and a
 * shape built here, and enters ores, herbs and blockers in the world. Pines, ores, crystals and
 * herbs take their looks from fixed seeds of their own, while snow rocks and stalagmites share the
 * region's rng, so those two must keep their order.
 */
const HERB_TURNS = 7396;
const TREE_SHAPES = 7397;
const ROCK_SHAPES = 7398;

/** White with blue shade, dark pine, and one glint of turquoise. */
export function peakMaterials(materials: MaterialSet): MaterialSet {
  // A copy, so the tones set below stay with this region and do not reach the shared set.
  const own: MaterialSet = { ...materials };
  const twin = (name: string, source: MeshStandardMaterial, r: number, g: number, b: number): void => {
    own[name] = shaded(source, `${name} peaks`, r, g, b);
  };
  twin("needle outdoors", outdoors(materials, "needle"), 0.5, 0.72, 0.78);
  twin("bark outdoors", outdoors(materials, "bark"), 0.6, 0.58, 0.6);
  twin("stone outdoors", outdoors(materials, "stone"), 0.7, 0.78, 0.92);
  // The same stone as above under a second name and a darker tone; it is the rock at the foot of
  // the crystals built without a kit.
  twin("snow rock", outdoors(materials, "stone"), 0.62, 0.7, 0.86);
  twin("bone", materials.bone, 0.62, 0.76, 1.05);
  own["snow"] = new MeshStandardMaterial({ name: "snow", color: 0xb4c2d4, roughness: 0.95 });
  const crystal = new MeshStandardMaterial({
    ...{
      name: "cristal",
      color: 0x5fa8b8,
      roughness: 0.16,
      metalness: 0.1,
      emissive: 0x2fb8c8,
      emissiveIntensity: 0.55,
    },
  });
  flagsOf(crystal).noShadow = true;
  own["crystal"] = crystal;
  return own;
}

export function buildPeakNature(region: Site): void {
  const { world, grp, M, kits } = region;
  pines(region);
  const ores = scatterPeakOres();
  // Null when the kit lacks the crystal model, which makes growCrystals build its own shapes.
  const kit = kits["ice"]?.["cristais_gelo"] ? kits["ice"] : null;
  // Valorita is split off because it grows as crystals; the other ores become plain rocks. Both
  // kinds must be left out of each other's call, or a vein would be drawn twice.
  const veins = ores.filter(({ mat }) => mat === "valorita");
  placeOreRocks(
    grp,
    M,
    ores.filter(({ mat }) => mat !== "valorita"),
    [],
    makeRng(ROCK_SHAPES),
  );
  growCrystals(region, kit, veins, makeRng(ROCK_SHAPES + 1));
  snowRocks(region);
  stalagmites(region);
  // Takes the full list again, after growCrystals has stored on each vein the part that goes dark.
  addOres(world, ores);
  const herbs = scatterPeakHerbs();
  placeHerbs(grp, M, herbs, makeRng(HERB_TURNS));
  world.nodes.push(...herbs);
}

function pines(site: Site): void {
  const { grp, M } = site;
  const wood = scatterPines(site.quality);
  const falls = ({ v }: TreeRecord): boolean => v < 2;
  // A true answer means the kit's trees are standing, so the built ones and their snow caps are
  // skipped.
  if (placeKitTrees(site, wood, { kit: "ice", model: "pinheiro_neve", girth: ({ s }) => 0.5 * s, falls })) return;
  const trees = wood.map(({ tree }) => tree);
  plantTrees(grp, M, trees, makeRng(TREE_SHAPES));
  snowOnPines(
    grp,
    M,
    trees.filter(({ decor }) => decor),
  );
}

/** For whoever draws what lies on the ground. */
export const pineHollows = ({ quality }: Site): Placed[] =>
  scatterPines(quality).map(({ tree: { x, z, r, s } }) => ({ x, z, r, s, form: FIR_HOLLOW }));

/** Caps of snow on those that nobody fells: three skirts, each a little smaller. */
function snowOnPines(grp: Object3D, M: MaterialSet, trees: readonly TreeRecord[]): void {
  // Radius, height and level of each skirt. The levels are 1.4 apart, and each skirt is also
  // turned and shifted a little so that the edges do not line up.
  const skirts = [
    [1.75, 0.55, 3.1],
    [1.25, 0.5, 4.5],
    [0.75, 0.6, 5.9],
  ].map(([r, h, y], k) =>
    cone(r!, h!, 8)
      .rotateY(k)
      .translate(0.06 * k, y!, 0),
  );
  repeatShape(grp, mergeGeos(skirts)!, M["snow"]!, trees, { cell: 60 });
}

function snowRocks(region: Site): void {
  const { rng } = region;
  const rocks = scatterSnowRocks(rng).map((rock): SnowRock => {
    // Drawn for each rock, even a large one that does not use it, so the size limits can change
    // without moving later draws. A size of 1.8 becomes monte_neve, 2.5 rocha_neve_a, and 1.3 or
    // less one of the two small ones.
    const small = rng() < 0.5 ? "rocha_neve_b" : "rocha_neve_c";
    return { ...rock, shape: rock.s > 2.2 ? "rocha_neve_a" : rock.s > 1.3 ? "monte_neve" : small };
  });
  dropSnowRocks(region, rocks, 100);
}

/** Teeth of ice round the lair, open to the west. */
function stalagmites(region: Site): void {
  const { lair } = ICE_PLACES;
  const { world, kits, copies, batcher, rng } = region;
  const model = kits["ice"]?.["estalagmites"];
  for (let k = 0; k < 14; k++) {
    const a = (k / 14) * 2 * Math.PI;
    // Leaves the gap around half a turn, which points to -x. The steps are 0.449 apart, so k = 6,
    // 7 and 8 fall out and eleven teeth remain.
    if (Math.abs(Math.abs(a) - Math.PI) < 0.45) continue;
    const { x, y, z } = region.at(lair, (lair.r - 3) * Math.cos(a), (lair.r - 3) * Math.sin(a));
    // Drawn before the choice of model, so the region's rng moves on equally with or without the
    // kit.
    const [turn, scale] = [6.28 * rng(), 0.9 + 0.5 * rng()];
    if (model) copies.push(placeClone(model, x, y - 0.1, z, turn, scale));
    else iceTeeth(batcher, { x, y, z }, turn, scale);
    // Blocks the way at the same spot and size whichever form was drawn.
    world.grid.add(x, z, 1.1, "rock");
  }
}
