/*
 * Builds the whole town with bare textures and checks the result by counts, positions and limits.
 * One medium-quality town, outskirts included, is built up front and shared by the tests of the
 * first group, which only read it. Two further tests build their own: one compares props that
 * arrive late with props present from the start, the other looks at the lowest quality. The same
 * seed throughout makes exact numbers possible.
 */
import { Group, Mesh } from "three";
import { afterAll, describe, expect, it } from "vitest";
import { groundDist } from "../../base/distance";
import { makeRng } from "../../base/random";
import { runThrough } from "../../base/steps";
import { makeMaterials } from "../../render/materials/material-set";
import { bareTextures } from "../../render/testing";
import type { Quality } from "../../render/types";
import { CollisionGrid } from "../rules/collision";
import { heightAt } from "../terrain/space";
import { AREAS, ROAD_ANGLES } from "../terrain/valley";
import { collidersOf, forgetTowns, pointedProps } from "../testing";
import type { Collider } from "../types";
import { buildOutskirts, buildTown, furnishTown, type TownOptions, type TownWorld } from "./town";
import { angleBetween } from "./wall";

/**
 * Runs the two builders in their binding order on one random source, then gathers the obstacles
 * from the grid.
 */
function build(quality: Quality) {
  const textures = bareTextures();
  const grid = new CollisionGrid();
  const world: TownWorld = { grid, stations: [], lights: [], fires: [], chimneys: [] };
  const scene = new Group();
  const next = makeRng(1337);
  let draws = 0;
  // Wraps the seeded source to count its calls; the values pass through unchanged.
  const rng = () => {
    draws++;
    return next();
  };
  const materials = makeMaterials(textures, quality);
  // Both builders must get this same object: work that the first leaves in `later` is run by the
  // second before its own.
  const options = { heightAt, AREAS, ROAD_ANGLES, quality, rng, P: null, later: [] };
  const meshes = buildTown(scene, materials, textures, world, options);
  runThrough(buildOutskirts(scene, materials, textures, world, options));
  const colliders = collidersOf(grid);
  const tagged = (tag: string): Collider[] => colliders.filter((c) => c.tag === tag);
  return { scene, world, meshes, draws, tagged, materials };
}

/**
 * Three indices make a triangle. A mesh without an index would throw here.
 */
const triangles = (meshes: readonly Mesh[]): number =>
  meshes.reduce((sum, mesh) => sum + mesh.geometry.index!.count / 3, 0);

afterAll(forgetTowns);

describe("the town", () => {
  const { scene, world, meshes, draws, tagged, materials } = build("medio");

  it("takes exactly its share of the valley's random numbers", () => {
    // The valley's forest draws from the same source afterwards, so one draw more or less in the
    // town would shift everything planted later.
    expect(draws).toBe(1061);
    expect(tagged("tomb")).toHaveLength(47);
    expect(tagged("palisade")).toHaveLength(215);
  });

  it("has an obstacle on each house, and a wall that opens only at the roads", () => {
    expect(tagged("house").map(({ x, z, r }) => [x, z, Number(r.toFixed(3))])).toContainEqual([-20, -16, 4.15]);
    expect(tagged("house")).toHaveLength(9);
    // The posts of the honour board are thin.
    const wall = tagged("wall").filter(({ r }) => r > 0.2);
    // The blocks have a radius of 0.95, well above the filter's limit.
    expect(wall).toHaveLength(93);
    expect(tagged("tower")).toHaveLength(12);
    // 0.11 is the half width of a gate in `townWall`. Directions are reckoned from the world's
    // origin, so this holds for a ring centred there.
    for (const { x, z } of wall)
      for (const road of ROAD_ANGLES) expect(angleBetween(Math.atan2(z, x), road)).toBeGreaterThanOrEqual(0.11);
    for (const block of tagged("prop"))
      for (const house of tagged("house")) {
        // No barrel or crate in a wall: a house's corner lies within its circle, so only its heart is forbidden.
        expect(groundDist(block, house)).toBeGreaterThan(house.r - 0.1);
      }
  });

  it("lists its stations in order, and its smoke, fires and lights", () => {
    // Each radius is the station's own plus the common reach: the stall's 1.7 becomes 3.9.
    expect(world.stations.map(({ id, r }) => `${id} ${r.toFixed(1)}`)).toEqual([
      "forja 3.5",
      "bigorna 3.0",
      "bancada 3.5",
      "fogueira 3.3",
      "alquimia 3.4",
      "vendedor 3.9",
      "santuario 3.7",
      "tear 3.4",
      "escriba 3.2",
    ]);
    expect(world.chimneys).toHaveLength(10);
    expect(world.lights).toHaveLength(5);
    // The gates account for six: twelve towers stand in pairs, and each pair carries one torch.
    expect(world.fires).toHaveLength(6 + 2 + 14 + 1);
    expect(world.fires.filter((fire) => fire.big)).toHaveLength(1);
    expect(world.cauldron?.y).toBeGreaterThan(2);
  });

  it("is drawn as three districts, with a light far view and cloths of all colours in one mesh", () => {
    // `buildTown` sets the list and `buildOutskirts` appends to it, so the town comes first, as
    // `furnishTown` also expects.
    expect(world.cidade?.map((zone) => zone.name)).toEqual(["vila", "cemiterio", "acampamento"]);
    for (const { name, lod, near } of world.cidade!) {
      expect(lod!.length, name).toBeLessThanOrEqual(2);
      expect(triangles(lod!), name).toBeLessThan(triangles(near) / 3);
    }
    const vila = world.cidade![0]!;
    expect(triangles(vila.near)).toBeLessThan(40_000);
    expect(vila.near.length).toBeLessThanOrEqual(16);

    // Cloths that share a mesh keep their colours in its vertices, and the mesh's name lists the
    // materials that went in.
    const cloth = meshes["clothRed"]!;
    expect(cloth.name).toContain("clothRed");
    expect(cloth.name).toContain("clothBlue");
    const painted = cloth.geometry.getAttribute("color");
    for (const key of ["clothRed", "clothBlue", "clothTan"] as const) {
      const { r, g, b } = materials[key].color;
      // One vertex of the right colour is enough. The small tolerance, summed over the three
      // channels, allows for rounding in the stored colours.
      const found = Array.from({ length: painted.count }, (_, i) => i).some(
        (i) => Math.abs(painted.getX(i) - r) + Math.abs(painted.getY(i) - g) + Math.abs(painted.getZ(i) - b) < 0.0001,
      );
      expect(found, key).toBe(true);
    }
  });

  it("holds no broken shape", () => {
    scene.traverse((object) => {
      if (!(object instanceof Mesh)) return;
      // A single NaN or infinity fails; an absent attribute counts as an empty list and passes.
      const { position, normal } = object.geometry.attributes;
      for (const attribute of [position, normal])
        expect(Array.prototype.every.call(attribute?.array ?? [], Number.isFinite), object.name).toBe(true);
    });
  });
});

it("puts barrels and crates down when their models come, where they would have stood", () => {
  const textures = bareTextures();
  const materials = makeMaterials(textures, "alto");
  const { wine_barrel_01, wooden_crate_01 } = pointedProps();
  const props = { wine_barrel_01: wine_barrel_01!, wooden_crate_01: wooden_crate_01! };
  // Each call gets a fresh scene, world and random source, so the two runs differ only in when the
  // models arrive.
  const furnished = (late: boolean) => {
    const scene = new Group();
    const world: TownWorld = { grid: new CollisionGrid(), stations: [], lights: [], fires: [], chimneys: [] };
    const options: TownOptions = { heightAt, AREAS, ROAD_ANGLES, quality: "alto", rng: makeRng(1337), later: [] };
    // An empty list makes the builder put the placements off; `furnishTown` then carries them out.
    if (late) options.lateProps = [];
    else options.P = props;
    buildTown(scene, materials, textures, world, options);
    if (late) furnishTown(scene, materials, world, options, props);
    const [town] = world.cidade!;
    // Sorted, because joining may leave the meshes in another order.
    const corners = (meshes: readonly Mesh[]) =>
      meshes.map(({ name, geometry }) => `${name} ${geometry.getAttribute("position").count}`).sort();
    const barrels = town!.near.find(({ name }) => name.includes("propBarrel"))!;
    return {
      near: corners(town!.near),
      shadows: corners(town!.proxies),
      shown: scene.children.length,
      barrels: [...barrels.geometry.getAttribute("position").array],
    };
  };
  // Barrel positions are compared number by number, so even the order of placement must agree.
  expect(furnished(true)).toEqual(furnished(false));
});

it("has neither lights nor shadows on weak devices", () => {
  const { world, scene, draws } = build("baixo");
  // Quality must not change the number of draws, or the valley after the town would differ between
  // devices.
  expect(draws).toBe(1061);
  expect(world.lights).toEqual([]);
  expect(scene.children.some((child) => child.castShadow)).toBe(false);
});
