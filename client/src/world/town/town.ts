import { type Mesh, MeshStandardMaterial, type Object3D, RepeatWrapping } from "three";
import type { Steps } from "../../base/steps";
import { lightModels } from "../../render/asset-package";
import { CityBatcher } from "../../render/city/city-batcher";
import { joinDistrict } from "../../render/city/join-district";
import { flagsOf } from "../../render/flags";
import type { MaterialSet, TextureSet, TownProps } from "../../render/types";
import { glowDecalMaterial } from "../fire-light";
import { glowGreenMaterial } from "../stations/station-models";
import { graveyard } from "./graveyard";
import { honorBoard } from "./honor-board";
import { frontShapes, TOWN_HOUSES, townHouse } from "./houses";
import { orcCamp } from "./orc-camp";
import { FLAGSTONES, paving } from "./paving";
import { townBarrel, townCrates } from "./props";
import { type TownOptions, TownSite, type TownWorld } from "./site";
import { bank, corral, lamps, stations, well } from "./square";
import { townWall } from "./wall";

export type { TownOptions, TownWorld };

/** Yards with two barrels and a stack of crates. */
const YARDS = [
  [-4, 14],
  [3, -14],
  [18, -4],
  [-18, -8],
] as const;

/** Dark water that mirrors the sky, drawn with the town's glass and lights. */
function stillWater(): MeshStandardMaterial {
  const water = new MeshStandardMaterial({ name: "stillWater", color: 0x263230, metalness: 0.6, roughness: 0.12 });
  water.normalScale.set(1, -1);
  flagsOf(water).noShadow = true;
  return water;
}

/** The valley's own materials, and light that lies on the ground. */
const withPools = (base: MaterialSet, textures: TextureSet): MaterialSet => ({
  ...base,
  pool: glowDecalMaterial(textures.pool),
  poolWarm: glowDecalMaterial(textures.glow, 0xffaa3c),
  // On the warm picture these two would turn red and brown.
  poolPurple: glowDecalMaterial(textures.glow, 0x8a6aff),
  poolGreen: glowDecalMaterial(textures.glow, 0x4dff7a),
});

function withProps(set: MaterialSet, props: TownProps): MaterialSet {
  for (const [key, prop] of Object.entries({ propBarrel: props.wine_barrel_01, propCrate: props.wooden_crate_01 })) {
    if (!prop) continue;
    set[key] = prop.mat;
    if (lightModels.on) flagsOf(prop.mat).noShadow = true;
  }
  return set;
}

function townMaterials(base: MaterialSet, textures: TextureSet, { P }: TownOptions): MaterialSet {
  const set = withPools(base, textures);
  set["glowGreen"] = glowGreenMaterial();
  set["stillWater"] = stillWater();
  for (const [key, light] of Object.entries(FLAGSTONES)) {
    const flagstone = base.stone.clone();
    flagstone.name = "flagstone";
    // Feet have smoothed it.
    flagstone.map = textures.sand.map;
    if (flagstone.normalMap) flagstone.normalMap = textures.sand.normalMap;
    flagstone.color.setRGB(0.74, 0.79, 0.88).multiplyScalar(light);
    set[key] = flagstone;
  }
  return withProps(set, P ?? {});
}

/**
 * Builds Vila de Aurora, once per page. Fills the world's lists of houses, chimneys, fires, lights and stations, and its
 * obstacles.
 *
 * The order of the steps binds: `buildOutskirts` and then the valley's forest draw from the same random source after
 * them.
 */
export function buildTown(
  scene: Object3D,
  materials: MaterialSet,
  textures: TextureSet,
  world: TownWorld,
  options: TownOptions,
): Record<string, Mesh> {
  const site = new TownSite(scene, world, options);
  site.batcher.zone("vila");
  const fronts = frontShapes();
  for (let i = 0; i < TOWN_HOUSES.length; i++) townHouse(site, i, fronts);
  world.houses = TOWN_HOUSES;
  townWall(site);
  well(site);
  lamps(site);
  stations(site, materials);
  bank(site);
  corral(site);
  honorBoard(site);
  for (const [x, z] of YARDS) {
    townBarrel(site, x, z);
    townBarrel(site, x + 0.9, z + 0.3);
    townCrates(site, x - 0.6, z + 1, 2);
  }
  paving(site);

  // The world's update makes it flow; every lava of the areas glows with it.
  const lava = textures.dirt.map.clone();
  lava.wrapS = RepeatWrapping;
  lava.wrapT = RepeatWrapping;
  lava.repeat.set(2, 2);
  world.lavaTex = lava;
  world.lava = [];

  const { meshes, zones } = site.batcher.flush(scene, townMaterials(materials, textures, options), {
    shadows: options.quality !== "baixo",
    name: "vila",
    later: options.later,
  });
  world.cidade = zones;
  return meshes;
}

/** Puts the barrels and crates down whose models came after the town stood. They belong to its district. */
export function furnishTown(
  scene: Object3D,
  materials: MaterialSet,
  { cidade }: Pick<TownWorld, "cidade">,
  { lateProps = [], quality }: Pick<TownOptions, "lateProps" | "quality">,
  props: TownProps,
): void {
  const batcher = new CityBatcher({ lod: false }).zone("vila");
  for (const put of lateProps.splice(0)) put(batcher, props);
  const set = withProps({ ...materials }, props);
  const { zones } = batcher.flush(scene, set, { shadows: quality !== "baixo", name: "vila" });
  if (cidade?.[0] && zones[0]) joinDistrict(cidade[0], zones[0]);
}

/** Builds the forgotten graveyard and the orc camp, which nobody sees from the town. */
export function* buildOutskirts(
  scene: Object3D,
  materials: MaterialSet,
  textures: TextureSet,
  world: TownWorld,
  options: TownOptions,
): Steps {
  for (const work of options.later.splice(0)) work();
  yield;
  const set = withPools(materials, textures);
  for (const [name, build] of [
    ["cemiterio", graveyard],
    ["acampamento", orcCamp],
  ] as const) {
    const site = new TownSite(scene, world, options);
    site.batcher.zone(name);
    build(site);
    yield;
    const { zones } = site.batcher.flush(scene, set, { shadows: options.quality !== "baixo", name: "vila" });
    world.cidade = [...(world.cidade ?? []), ...zones];
    yield;
  }
}
