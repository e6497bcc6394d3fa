/** The whole valley as the game builds it, without a page: what stands where, and whether people get through. */
import { Scene } from "three";
import { afterAll, describe, expect, it } from "vitest";
import { segmentDist } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { runThrough } from "../../base/steps";
import type { Game } from "../../game/game";
import { movementOps } from "../../game/places/movement";
import { ISLAND_QUAYS, type IslandQuay } from "../../island/rules/layout";
import { makeMaterials } from "../../render/materials/material-set";
import { bareTextures } from "../../render/testing";
import type { PropModels, Quality } from "../../render/types";
import { setNodeState } from "../node-state";
import { CollisionGrid } from "../rules/collision";
import { heightAt } from "../terrain/space";
import { AREAS, COAST_GATE_ARRIVAL, PASS_GATE, ROAD_ANGLES } from "../terrain/valley";
import { collidersOf, forgetTowns, gap, obstacle, pointedProps } from "../testing";
import { buildOutskirts, buildTown } from "../town/town";
import type { ResourceNode, World } from "../types";
import { inLake } from "./lake";
import { growNature } from "./nature";
import { VALLEY_SEED, wholeForest } from "./scatter";
import { buildSetPieces } from "./set-pieces";

/**
 * Everything goes into one scene, one world and one grid, in a fixed order: town, outskirts,
 * forest, set pieces. Each step works with what the earlier ones left there. Without `P` the
 * valley is built with no models.
 */
function build(quality: Quality, P: PropModels | null = null) {
  const T = bareTextures();
  const M = makeMaterials(T, quality);
  const scene = new Scene();
  const world = {
    ...{ M, T, P, grid: new CollisionGrid(), heightAt },
    ...{ nodes: [], stations: [], lights: [], fires: [], chimneys: [], interactables: [] },
  } as unknown as World;
  // One source is handed to the town, the outskirts and the forest in turn, so a draw more or less
  // in an earlier step shifts what a later one gets.
  const rng = makeRng(VALLEY_SEED);
  const options = { heightAt, AREAS, ROAD_ANGLES, quality, rng, P, later: [] };
  buildTown(scene, M, T, world, options);
  runThrough(buildOutskirts(scene, M, T, world, options));
  const trees = runThrough(growNature(scene, world, quality, rng));
  // This comes last because it keeps clear of the nodes and obstacles already in the world, clears
  // bushes and boulders out of its scenes, and plants its saplings beside `trees`.
  buildSetPieces(scene, world, quality, trees, heightAt);
  return { scene, world, trees, colliders: collidersOf(world.grid) };
}

afterAll(forgetTowns);

// The valley is built once for each quality, and the tests of the block share it; one that changed
// it would disturb those after it.
describe.each(["baixo", "medio", "alto"] as const)("the valley at quality %s", (quality) => {
  const { world, trees, colliders } = build(quality);

  it("keeps the clearing, the two ways and the arrivals open", () => {
    const open: [x: number, z: number, reach: number][] = [[-40, 60, 5]];
    for (let x = -30; x <= -19; x++) open.push([x, 40, 0.6]);
    for (let z = 86; z <= 110; z++) open.push([-40, z, 0.6]);
    for (const { x, z } of [PASS_GATE, COAST_GATE_ARRIVAL]) open.push([x, z, 1]);
    for (const [x, z, reach] of open) {
      const near = colliders.filter((c) => gap(c, { x, z }) < reach);
      // The place and the names of the obstacles are compared together, so that a failure tells
      // what stands where.
      expect({ x, z, near: near.map((c) => `${c.tag} ${c.x.toFixed(1)} ${c.z.toFixed(1)}`) }).toEqual({
        x,
        z,
        near: [],
      });
    }
  });

  // A quality may grow fewer trees than the whole forest, but none elsewhere. Places are compared
  // as text, so even a tiny shift in a coordinate counts as a stray.
  it("grows the forest that all devices reckon with", () => {
    const known = new Set(wholeForest().map(({ x, z }) => `${x} ${z}`));
    const grown = trees.filter(({ decor }) => !decor);
    expect(grown.filter(({ x, z }) => !known.has(`${x} ${z}`))).toEqual([]);
  });

  it("stands the same with models", () => {
    // Lists are compared in order, so models may change neither the obstacles nor their sequence.
    expect(build(quality, pointedProps()).colliders.map(obstacle)).toEqual(colliders.map(obstacle));
  });

  it.each([-12, 0, 2.5, 12])("lets a walker go straight south along x = %d", (x) => {
    const game = {
      ...{ pos: { x, y: 0, z: 60 }, world, mount: null, creatures: [], state: {} },
      ...movementOps,
    } as unknown as Game;
    // From 60 to 175 takes about 384 free steps of 0.3. The limit of 900 leaves room for delays,
    // and ends the loop when the walker is stuck.
    for (let step = 0; step < 900 && game.pos.z < 175; step++) game.tryMove(0, 0.3);
    expect(game.pos.z).toBeGreaterThanOrEqual(175);
  });

  it("gives every tree to cut a wood, an obstacle and its own two instances", () => {
    const nodes = world.nodes.filter((node) => node.kind === "tree");
    // At every quality exactly 22 of the trees have no node, yet the last check wants a trunk in
    // the grid for them too.
    expect(nodes).toHaveLength(trees.length - 22);
    // The mesh's id and the index within it name one instance; were two trees to share one, the
    // set would be smaller than the list.
    expect(new Set(nodes.map(({ t }) => `${t?.wood?.id} ${t?.woodI?.i}`)).size).toBe(nodes.length);
    expect(new Set(nodes.map(({ t }) => `${t?.leaves?.id} ${t?.leafI?.i}`)).size).toBe(nodes.length);
    const trunks = new Set(colliders.filter(({ tag }) => tag === "tree").map(({ x, z }) => `${x} ${z}`));
    expect(trees.filter(({ x, z }) => !trunks.has(`${x} ${z}`))).toEqual([]);
  });
});

it("shows a felled tree, a mined rock and a picked herb, and all three whole again", () => {
  const { world } = build("baixo");
  // Gathers the 16 matrix numbers of each instance that a node has. Wood comes before leaves, so
  // for a tree the first 16 are the trunk's and the last 16 the crown's.
  const drawn = ({ t, ore, oreI, flower, flowerI }: ResourceNode): number[] =>
    [
      t?.wood && [t.wood, t.woodI?.i],
      t?.leaves && [t.leaves, t.leafI?.i],
      ore && [ore, oreI],
      flower && [flower, flowerI?.i],
    ]
      .flatMap((pair) => (pair ? [pair as [NonNullable<typeof ore>, number]] : []))
      .flatMap(([mesh, i]) => [...mesh.instanceMatrix.array.slice(16 * i, 16 * i + 16)]);
  for (const kind of ["tree", "rock", "herb_red"]) {
    const node = world.nodes.find((one) => one.kind === kind)!;
    const whole = drawn(node);
    setNodeState(node, false);
    const used = drawn(node);
    expect(used.slice(-16).every((v, i) => v === 0 || i === 15)).toBe(true); // crown, crystals or blossoms are gone
    // Element 5 is the trunk's upright scale: a tree of scale 1.2 leaves a stump of 0.168.
    if (kind === "tree") expect(used[5]).toBeCloseTo(0.14 * whole[5]!, 5);
    setNodeState(node, true);
    // Compared number for number, so the way back must restore the very same matrices.
    expect(drawn(node)).toEqual(whole);
  }
});

it("leaves the pier and the ferry's way open, and puts no boat on land", () => {
  const { pier, barco } = ISLAND_QUAYS.vila as Required<IslandQuay>;
  const { solid, things } = inLake();
  expect(things.length).toBeGreaterThan(40);
  // Distances run from the circle's middle, hence the added `r`: a thing of radius 1 must lie over
  // 2.6 m from the pier's line and over 3.5 m from the ferry.
  for (const { x, z, r } of solid) {
    expect(heightAt(x, z), `on land at ${x}, ${z}`).toBeLessThan(0);
    expect(segmentDist(x, z, pier.a.x, pier.a.z, pier.b.x, pier.b.z), `on the pier: ${x}, ${z}`).toBeGreaterThan(
      r + 1.6,
    );
    expect(Math.hypot(x - barco.x, z - barco.z), `in the ferry: ${x}, ${z}`).toBeGreaterThan(r + 2.5);
  }
});
