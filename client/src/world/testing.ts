/** What the tests of areas share. They run without a page. */
import { Scene } from "three";
import { LightPool } from "../render/light-pool";
import { makeMaterials } from "../render/materials/material-set";
import { cityLod } from "../render/perf-state";
import { bareTextures } from "../render/testing";
import type { Quality } from "../render/types";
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
  const makeTerrain: MakeTerrain = (cx, cz, half, segments, chunks = 5) =>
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

/** Metres from a point to an obstacle's edge. */
export const gap = ({ x, z, r }: Collider, to: GroundPoint): number => Math.hypot(x - to.x, z - to.z) - r;

/** Towns are listed for the whole page: a test that built one forgets it at its end. */
export function forgetTowns(): void {
  cityLod.proxies.clear();
  cityLod.lods = [];
}
