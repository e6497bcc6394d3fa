/** Builds the one world of a page: the town at once, the valley round it behind the title, other areas when somebody goes there. */

import { type Object3D, PerspectiveCamera, Scene, type WebGLRenderer } from "three";
import { makeRng } from "../base/random";
import { BackgroundWork, Needed, type Steps } from "../base/steps";
import { loadPropModels, loadTownProps, townPropsCome } from "../render/assets/prop-models";
import { freezeStatics, groupIntoCells } from "../render/culling";
import { LightPool } from "../render/light-pool";
import { floorKey, makeMaterials } from "../render/materials/material-set";
import { renderSettings } from "../render/settings";
import { makeTextures } from "../render/textures/make-textures";
import { setTextureAnisotropy } from "../render/textures/texture-kinds";
import type { Progress, Quality, TownProps } from "../render/types";
import { AreaManager } from "./areas/area-manager";
import type { MakeTerrain } from "./areas/types";
import { bossKillHook } from "./dungeons/boss-chests";
import { minimapLookup, valleyMinimap } from "./minimap";
import { setNodeState } from "./node-state";
import { fetchLands } from "./regions/fetch-lands";
import { buildAuroraPier } from "./regions/homestead/pier";
import { buildMasmorraEntrance } from "./regions/masmorra-entrance";
import { CollisionGrid } from "./rules/collision";
import { randomSpawnPoint, worldSpawnZones } from "./rules/spawn";
import { buildStoryPlaces } from "./stories/valley-places";
import { VALLEY_HALF } from "./terrain/bands";
import { CRYPT_POINTS } from "./terrain/dungeons/crypt";
import { areaAt, groundKind, heightAt, isWater, surfAt, terrainAt, wallAt } from "./terrain/space";
import { AREAS, COAST_GATE_ARRIVAL, PASS_GATE, ROAD_ANGLES } from "./terrain/valley";
import { chunkTerrain, drawnGround, groundAside, groundMeshes, shadeGround, terrainGrid } from "./terrain-mesh";
import type { TownOptions } from "./town/site";
import { buildOutskirts, buildTown, furnishTown } from "./town/town";
import type { TreeRecord, World } from "./types";
import { makeWorldUpdate } from "./update";
import { buildAshGate, buildCoastGate } from "./valley/gates";
import { buildLake } from "./valley/lake";
import { growNature } from "./valley/nature";
import { VALLEY_SEED } from "./valley/scatter";
import { buildSetPieces } from "./valley/set-pieces";
import { buildRuts, buildWaysides } from "./valley/waysides";
import { Undergrowth } from "./vegetation/undergrowth";

/** Squares along each side of the valley's ground. */
const GROUND_SEGMENTS: Record<Quality, number> = { alto: 256, medio: 200, baixo: 140 };
const GROUND_CHUNKS = 6;

/** Lets the loading screen show its text. */
const repaint = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));

/** The title's camera circles the square: the answered world is the town, and `world.rest` builds what lies round it. */
export async function buildWorld(
  scene: Scene,
  quality: Quality,
  renderer: WebGLRenderer,
  progress?: Progress,
): Promise<World> {
  const { anisotropy, lightSlots } = renderSettings(quality);
  setTextureAnisotropy(Math.min(anisotropy, renderer.capabilities.getMaxAnisotropy()));
  const segments = GROUND_SEGMENTS[quality];
  const reckoning = groundAside({ square: [0, 0, VALLEY_HALF, segments], chunks: GROUND_CHUNKS });
  const T = await makeTextures(quality, progress);
  const { grid: ground, pieces } = await reckoning;

  progress?.("Esculpindo o terreno…");
  await repaint();
  const M = makeMaterials(T, quality);
  const rng = makeRng(VALLEY_SEED);
  const grid = new CollisionGrid();
  const free = (x: number, z: number): boolean => !grid.any(x, z, 0.6);
  const makeTerrain: MakeTerrain = (cx, cz, half, segments, chunks = 16) =>
    chunkTerrain(terrainGrid(cx, cz, half, segments), segments, chunks, M[floorKey(terrainAt(cx).grows)] ?? M.terrain);
  const terrain = groundMeshes(ground, pieces, M[floorKey("meadow")] ?? M.terrain);
  scene.add(terrain);
  const own: Object3D[] = [];
  const valley = { cx: 0, cz: 0, half: VALLEY_HALF, heightAt: drawnGround(terrain, 0, 0, VALLEY_HALF, segments) };

  const world: World = {
    ...{ T, M, P: null, grid, terrain, waters: [], makeTerrain, setNodeState },
    drawnAt(x, z) {
      for (const land of [valley, world.drawnLand])
        if (land && Math.abs(x - land.cx) < land.half && Math.abs(z - land.cz) < land.half) return land.heightAt(x, z);
      return heightAt(x, z);
    },
    ...{ heightAt, isWater, surfAt, areaAt, groundKind, wallAt },
    ...{ nodes: [], stations: [], spawnZones: [], interactables: [], lights: [], fires: [], chimneys: [], houses: [] },
    ...{ posts: [], torches: [], doors: [], traps: [], torchLights: [], ticks: [] },
    lightPool: new LightPool(scene, lightSlots),
    randomSpawnPoint: (zone) => randomSpawnPoint(zone, free),
    mapFor: minimapLookup((key) => (key === "ilha" ? (world.game?.state.ilha?.nivel ?? 1) : 1)),
    passGate: PASS_GATE,
    coastGate: COAST_GATE_ARRIVAL,
    dungeonEntry: CRYPT_POINTS.entry,
    dungeonBoss: CRYPT_POINTS.boss,
    dungeonChest: CRYPT_POINTS.chest,
    onKill: bossKillHook,
    update: () => {},
    mapCanvas: document.createElement("canvas"),
    rest: new BackgroundWork(() =>
      buildRest({ scene, own, world, town, free, segments, renderer, ...(progress && { progress }) }),
    ),
  };
  const town: TownOptions = { heightAt, AREAS, ROAD_ANGLES, quality, rng, later: [] };
  if (townPropsCome(quality)) town.lateProps = [];
  world.update = makeWorldUpdate(world);

  progress?.("Erguendo a vila…");
  await repaint();
  const square = new Scene();
  buildTown(square, M, T, world, town);
  show(square, scene, own);
  town.later.push(() => show(square, scene, own)); // its views from afar

  const walls = (world.houses ?? []).map(([x, z]) => ({ x, z, r: 6.5 }));
  shadeGround(terrain, VALLEY_HALF, segments, walls);
  return world;
}

/** Hangs what was built aside in the scene. `own` remembers it: others, too, hang their things there. */
function show(built: Scene, scene: Scene, own: Object3D[]): void {
  own.push(...built.children);
  for (const thing of [...built.children]) scene.add(thing);
}

interface Rest {
  scene: Scene;
  /** All that the valley's builders have hung in the scene, but for the ground. */
  own: Object3D[];
  world: World;
  town: TownOptions;
  free(x: number, z: number): boolean;
  /** Of the valley's ground. */
  segments: number;
  renderer: WebGLRenderer;
  progress?: Progress;
}

/** Brings the town's barrels and crates as soon as their files are there. */
async function furnish({ scene, own, world, town, renderer, progress }: Rest): Promise<TownProps> {
  const props = await loadTownProps(town.quality, progress);
  const unseen = new Scene();
  furnishTown(unseen, world.M, world, town, props);
  await compileAside(renderer, unseen, scene);
  show(unseen, scene, own);
  return props;
}

/** Where the browser can link programs side by side, nothing is shown before that is done. */
const compileAside = async (renderer: WebGLRenderer, unseen: Scene, scene: Scene): Promise<unknown> =>
  renderer.extensions.has("KHR_parallel_shader_compile") &&
  renderer.compileAsync(unseen, new PerspectiveCamera(), scene).catch(() => {});

/** Everything round the town. It is shown when it is whole, and its programs are compiled. */
function* buildRest(rest: Rest): Steps {
  const { scene, own, world, town, free, segments, renderer, progress } = rest;
  const { M, T, terrain, waters } = world;
  const { quality, rng } = town;
  const unseen = new Scene();
  const furnished = furnish(rest);
  const props = loadPropModels(quality, furnished).then((models) => {
    world.P = models;
  });
  yield* buildOutskirts(unseen, M, T, world, town);
  progress?.("Plantando a floresta…");
  waters.push(...buildLake(unseen, M.water));
  if (waters[0]) world.water = waters[0];
  yield;
  yield new Needed(Promise.all([props, furnished]));
  const trees = yield* growNature(unseen, world, quality, rng);
  yield;
  const crowns = trees.map(({ x, z, s, type }) => ({ x, z, r: (type === "dead" ? 1.6 : 3.4) * s }));
  shadeGround(terrain, VALLEY_HALF, segments, crowns);
  yield;
  world.spawnZones = worldSpawnZones(free);
  yield;

  progress?.("Abrindo as passagens…");
  buildStoryPlaces(unseen, world, quality);
  yield;
  buildSetPieces(unseen, world, quality, trees, drawnGround(terrain, 0, 0, VALLEY_HALF, segments));
  yield;
  buildWaysides(unseen, world, quality);
  yield;
  buildRuts(unseen, drawnGround(terrain, 0, 0, VALLEY_HALF, segments));
  yield;
  buildAshGate(unseen, world);
  buildMasmorraEntrance(unseen, world, M, "covas");
  yield;
  buildCoastGate(unseen, world);
  buildAuroraPier(unseen, world);
  yield;

  progress?.("Desenhando o mapa…");
  yield compileAside(renderer, unseen, scene);
  show(unseen, scene, own);
  finish(rest, trees);
}

/** Paints the map, stills what never moves, and seals the valley: everything that exists now stays. */
function finish({ scene, own, world, town: { quality } }: Rest, trees: readonly TreeRecord[]): void {
  const { M, T, P, makeTerrain, terrain, ankh, ankh2, fires } = world;
  paintMapLater(world, trees);
  requestAnimationFrame(() => setTimeout(() => fetchLands().catch(() => {}), 300));
  const moving = new Set<Object3D>();
  for (const object of [ankh, ankh2, ...fires.map((fire) => fire.flame)]) if (object) moving.add(object);
  world.frozen = freezeStatics(own, moving) + freezeStatics(terrain.children);
  world.celulas = groupIntoCells(scene, own, moving);
  world.undergrowth = new Undergrowth(scene, T, world.grid, quality, world.drawnAt);
  const areas = new AreaManager(world, scene, { M, T, P, quality, makeTerrain });
  areas.sealBase();
  // What grew before a land stood would stand in its lava and its walls.
  areas.on(() => world.undergrowth?.renew());
  world.areas = areas;
}

/** The title needs no map: it is painted when somebody looks at it, or while the player chooses his character. */
function paintMapLater(world: World, trees: readonly TreeRecord[]): void {
  const own = (value: HTMLCanvasElement): HTMLCanvasElement => {
    Object.defineProperty(world, "mapCanvas", { value, writable: true, enumerable: true, configurable: true });
    return value;
  };
  Object.defineProperty(world, "mapCanvas", {
    get: () => own(valleyMinimap(trees, world.houses)),
    set: own,
    enumerable: true,
    configurable: true,
  });
  // Counted from the first frame on: a slow device still links its programs long after this line.
  requestAnimationFrame(() => setTimeout(() => world.mapCanvas, 2000));
}
