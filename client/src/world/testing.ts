/** What the tests of areas share. They run without a page. */
import { ConeGeometry, MeshStandardMaterial, Scene } from "three";
import { normaliseProp } from "../render/assets/prop-models";
import { plainPart } from "../render/geometry/merge";
import { LightPool } from "../render/light-pool";
import { makeMaterials } from "../render/materials/material-set";
import { cityLod } from "../render/perf-state";
import { bareTextures } from "../render/testing";
import type { PropModels, Quality } from "../render/types";
import { AREA_LISTS, AreaManager } from "./areas/area-manager";
import { emptySets } from "./areas/resources";
import type { Kit, MakeTerrain } from "./areas/types";
import { setNodeState } from "./node-state";
import { openRegions } from "./regions/builders";
import { CollisionGrid } from "./rules/collision";
import { heightAt } from "./terrain/space";
import { chunkTerrain, terrainGrid } from "./terrain-mesh";
import type { Collider, GroundPoint, World } from "./types";

/**
 * Mounts one area in an empty world. `kit` stands for all its model files, or gives one for each; null builds the plain
 * shapes.
 */
export function mountArea(
  id: string,
  quality: Quality,
  kit: Kit | null | ((file: string) => Kit | null) = null,
  own: Partial<World> = {},
) {
  const T = bareTextures();
  const M = makeMaterials(T, quality);
  const scene = new Scene();
  const makeTerrain: MakeTerrain = (cx, cz, half, segments, chunks = 16) =>
    chunkTerrain(terrainGrid(cx, cz, half, segments), segments, chunks, M.terrain);
  const world = { T, M, P: null, grid: new CollisionGrid(), heightAt, setNodeState } as unknown as World;
  for (const name of AREA_LISTS) Object.assign(world, { [name]: [] });
  Object.assign(world, own);
  world.lightPool = new LightPool(scene, 2);
  const areas = new AreaManager(world, scene, { M, T, P: world.P, quality, makeTerrain });
  areas.sealBase();
  openRegions();
  for (const file of areas.kitFiles(id))
    areas.kitCache.set(file, { map: typeof kit === "function" ? kit(file) : kit, res: emptySets() });
  if (!areas.mountSync(id)) throw new Error(`${id} cannot be mounted`);
  return { scene, world, areas, colliders: collidersOf(world.grid) };
}

export const collidersOf = (grid: CollisionGrid): Collider[] => [...new Set([...grid.map.values()].flat())];

/** What one feels of an obstacle. */
export const obstacle = ({ tag, x, z, r }: Collider): string =>
  `${tag} at ${x.toFixed(3)}, ${z.toFixed(3)}, radius ${r.toFixed(3)}`;

/** Props with hardly a corner in their upper half: the crystals then take many draws. */
export function pointedProps(): PropModels {
  const model = () => ({
    geo: normaliseProp(plainPart(new ConeGeometry(1, 1, 12, 8)), 1),
    mat: new MeshStandardMaterial(),
  });
  const rocks = [model(), model(), model()].map(({ geo }) => geo);
  return {
    rocks,
    rockMat: new MeshStandardMaterial(),
    tree_stump_01: model(),
    wine_barrel_01: model(),
    wooden_crate_01: model(),
    weapons: {},
  };
}

/** Metres from a point to an obstacle's edge. */
export const gap = ({ x, z, r }: Collider, to: GroundPoint): number => Math.hypot(x - to.x, z - to.z) - r;

/** Towns are listed for the whole page: a test that built one forgets it at its end. */
export function forgetTowns(): void {
  cityLod.proxies.clear();
  cityLod.lods = [];
}
