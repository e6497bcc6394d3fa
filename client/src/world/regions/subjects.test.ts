/** Wherever one looks in the open lands, something worth looking at stands whole in the picture, beside the hero. */
import { InstancedMesh, type Mesh, type Object3D, Scene, Vector3 } from "three";
import { afterAll, expect, it } from "vitest";
import { makeRng } from "../../base/random";
import { runThrough } from "../../base/steps";
import { makeMaterials } from "../../render/materials/material-set";
import { bareTextures } from "../../render/testing";
import { inPicture } from "../gathering-spots";
import { CollisionGrid } from "../rules/collision";
import { REGIONS } from "../terrain/frames";
import { BRENHAS_ROADS } from "../terrain/regions/brenhas";
import { COAST_ROADS } from "../terrain/regions/coast";
import { CANYON_PATH, canyonFloor } from "../terrain/regions/desfiladeiro";
import { ERMO_ROAD } from "../terrain/regions/ermo";
import { pathSegments, type Segment } from "../terrain/regions/shared";
import { VARGA_ROADS } from "../terrain/regions/varga";
import { heightAt } from "../terrain/space";
import { AREAS, ROAD_ANGLES, VALLEY_ROADS } from "../terrain/valley";
import { collidersOf, forgetTowns, gap, mountArea } from "../testing";
import { buildOutskirts, buildTown } from "../town/town";
import type { GroundPoint, World } from "../types";
import { growNature } from "../valley/nature";
import { VALLEY_SEED } from "../valley/scatter";
import { buildSetPieces } from "../valley/set-pieces";

afterAll(forgetTowns);

/** How tall trees are: they are drawn in another way, metres. */
const TREE = 4.6;
/**
 * A thing counts only when it is taller than this. The rocks at 1.3 just pass, and obstacles
 * entered with a height of 0 never do.
 */
const LOW = 1.2;

/** What is drawn near the hero alone, by the name of its mesh. */
const THINGS = /uprights|wedges|stacks|worn|slabs|standards|stilts|things/;

/**
 * Sets up the valley by hand, in the order town, outskirts, nature, set pieces. One generator runs
 * through the first three, so another order would scatter things elsewhere, and the set pieces
 * need the trees that growNature returns.
 */
function valley(): { world: World; scene: Scene } {
  const T = bareTextures();
  const M = makeMaterials(T, "medio");
  const scene = new Scene();
  const world = {
    ...{ M, T, P: null, grid: new CollisionGrid(), heightAt, ticks: [] },
    ...{ nodes: [], stations: [], lights: [], fires: [], chimneys: [], interactables: [] },
  } as unknown as World;
  const rng = makeRng(VALLEY_SEED);
  const options = { heightAt, AREAS, ROAD_ANGLES, quality: "medio" as const, rng, P: null, later: [] };
  buildTown(scene, M, T, world, options);
  runThrough(buildOutskirts(scene, M, T, world, options));
  const trees = runThrough(growNature(scene, world, "medio", rng));
  buildSetPieces(scene, world, "medio", trees, heightAt);
  return { world, scene };
}

/** What stands near the hero, as it is drawn: the highest point above each square metre. */
function drawnTops(mesh: Mesh): (GroundPoint & { tall: number })[] {
  const { index, attributes, drawRange } = mesh.geometry;
  const position = attributes["position"]!;
  const tops = new Map<number, GroundPoint & { tall: number }>();
  // In three.js the draw range is endless until somebody shortens it, so the smaller of the two is
  // what is really drawn.
  const end = Math.min(index!.count, drawRange.count);
  // Reads the first corner of each triangle alone, which is enough for a sample of one point per
  // square metre.
  for (let i = 0; i < end; i += 3) {
    const v = index!.getX(i);
    const [x, y, z] = [position.getX(v), position.getY(v), position.getZ(v)];
    // One number for each square metre: x 3.4 and z -7.2 give 3 * 4096 - 7 = 12281. Two squares
    // cannot share a number while z stays within 2048 metres of 0.
    const key = Math.round(x) * 4096 + Math.round(z);
    const top = tops.get(key);
    if (top && top.tall >= y) continue;
    tops.set(key, { x, z, tall: y });
  }
  return [...tops.values()].map(({ x, z, tall }) => ({ x, z, tall: tall - heightAt(x, z) }));
}

/** The highest point above each square metre of what is built there: walls, tents, wagons, bones. */
function builtTops(scene: Object3D): (GroundPoint & { tall: number })[] {
  const tops = new Map<string, GroundPoint & { tall: number }>();
  const at = new Vector3();
  // Nothing has been rendered here, so the world matrices read below must be brought up to date
  // first.
  scene.updateMatrixWorld(true);
  scene.traverse((one) => {
    const mesh = one as Mesh;
    // An instanced mesh holds its shape once, and its places are not in matrixWorld. The things
    // near the hero change with his place, so drawnTops measures them instead.
    if (!mesh.isMesh || mesh instanceof InstancedMesh || THINGS.test(mesh.name) || mesh.name === "terrain") return;
    const position = mesh.geometry.getAttribute("position");
    for (let i = 0; i < position.count; i++) {
      const { x, y, z } = at.fromBufferAttribute(position, i).applyMatrix4(mesh.matrixWorld);
      const key = `${Math.round(x)},${Math.round(z)}`;
      if (y > (tops.get(key)?.tall ?? -99)) tops.set(key, { x, z, tall: y });
    }
  });
  // Heights become metres above the ground only here. A square whose highest point is 7 metres or
  // more falls out altogether, even if something lower stands in it too.
  return [...tops.values()]
    .map(({ x, z, tall }) => ({ x, z, tall: tall - heightAt(x, z) }))
    .filter(({ tall }) => tall > LOW && tall < 7);
}

/**
 * Ways are given as x0, z0, x1, z1 in the land's own metres. A land without ways still has its
 * thousand chance places tested.
 */
const LANDS: readonly (readonly [area: string, ways: readonly Segment[]])[] = [
  ["valley", VALLEY_ROADS],
  ["ash", []],
  ["ice", [[-100, 0, 40, -66]]],
  ["varga", VARGA_ROADS],
  ["coast", COAST_ROADS],
  ["desfiladeiro", pathSegments(CANYON_PATH)],
  ["ermo", ERMO_ROAD],
  ["brenhas", BRENHAS_ROADS],
  ["swamp", []],
];

it.each(LANDS)(
  "%s shows something wherever one is",
  (area, ways) => {
    const { world, scene, areas } = area === "valley" ? { ...valley(), areas: null } : mountArea(area, "medio");
    const cx = area === "valley" ? 0 : REGIONS[area]!.cx;
    // Bushes neither keep one from standing somewhere nor count as something to see.
    const colliders = collidersOf(world.grid).filter(({ tag }) => tag !== "bush");
    // Trees get their height from their obstacles. The other obstacles get 0 here: they only take
    // up room, and what can be seen of them must come from builtTops.
    const known = [
      ...builtTops(scene),
      ...colliders.map(({ x, z, tag }) => ({ x, z, tall: tag === "tree" ? TREE : 0 })),
    ];
    for (const { kind, x, z } of world.nodes) if (kind === "rock") known.push({ x, z, tall: 1.3 });
    // Keeps the parents, not the meshes, so that the children are looked up afresh after the ticks
    // have run for each place.
    const things: Object3D[] = [];
    scene.traverse((one) => {
      if (THINGS.test(one.name) && one.parent) things.push(one.parent);
    });
    // Asks first what stays the same from everywhere. Only if none of it is in the picture does it
    // move the hero there and run the ticks, which takes longer, and then measures what is drawn
    // around him.
    const shows = ({ x, z }: GroundPoint): boolean => {
      const seen = (thing: GroundPoint & { tall: number }) =>
        thing.tall > LOW && inPicture(thing.x - x, thing.z - z, thing.tall);
      if (known.some(seen)) return true;
      world.game = { pos: { x, y: 0, z } } as never;
      for (const tick of world.ticks ?? []) tick(0, 0);
      return things.some((parent) =>
        parent.children.some((one) => THINGS.test(one.name) && drawnTops(one as Mesh).some(seen)),
      );
    };
    /** Places where one can stand, and of them those from which nothing can be seen. */
    const bare = (places: readonly GroundPoint[]) => {
      // Leaves out places under more than 0.3 metres of water, those off the canyon's floor, and
      // those closer than 0.4 to an obstacle.
      const dry = places.filter(
        (at) =>
          heightAt(at.x, at.z) > -0.3 &&
          (area !== "desfiladeiro" || canyonFloor(at.x, at.z)) &&
          !colliders.some((c) => gap(c, at) < 0.4),
      );
      return {
        of: dry.length,
        spots: dry.filter((at) => !shows(at)).map(({ x, z }) => `${Math.round(x)},${Math.round(z)}`),
      };
    };

    const rng = makeRng(11);
    // A square of 260 metres around the land's middle. The fixed seed gives the same places on
    // each run, so a spot named in a failure can be found again.
    const anywhere = bare(
      Array.from({ length: 1000 }, () => ({ x: cx + 130 * (2 * rng() - 1), z: 130 * (2 * rng() - 1) })),
    );
    // Twenty places on each stretch, each in the middle of its twentieth: from x -100 to 40 they
    // run from -96.5 to 36.5, so the ends themselves are left out.
    const onWays = bare(
      ways.flatMap(([x0, z0, x1, z1]) =>
        Array.from({ length: 20 }, (_, i) => ({
          x: cx + x0 + ((x1 - x0) * (i + 0.5)) / 20,
          z: z0 + ((z1 - z0) * (i + 0.5)) / 20,
        })),
      ),
    );
    // The share of bare places, from 0 to 1. With no place at all it is 0 / 1, so a land without
    // ways passes; 0 / 0 would be NaN and fail.
    const nothing = ({ of, spots }: ReturnType<typeof bare>): number => spots.length / Math.max(1, of);
    expect(nothing(anywhere), `nothing at ${anywhere.spots.slice(0, 12).join(" ")}`).toBeLessThan(0.05);
    // Gates and forks keep some room for themselves, and beside a way from west to east hardly any is in the picture.
    expect(nothing(onWays), `nothing at ${onWays.spots.slice(0, 12).join(" ")}`).toBeLessThan(0.3);
    areas?.unmount(area);
  },
  120_000,
);
