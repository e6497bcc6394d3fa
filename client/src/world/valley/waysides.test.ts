/*
 * Builds the roadside things and the ruts on an empty grid, then judges them by their finished
 * geometry. Every vertex of the merged meshes is checked against the town and the roads, and the
 * same pass counts triangles and the squares reached.
 */
import { Group, InstancedMesh, type Mesh } from "three";
import { expect, it } from "vitest";
import { makeMaterials } from "../../render/materials/material-set";
import { bareTextures } from "../../render/testing";
import { CollisionGrid } from "../rules/collision";
import { heightAt } from "../terrain/space";
import { AREAS, roadDist, zoneDist } from "../terrain/valley";
import { forgetTowns } from "../testing";
import type { World } from "../types";
import { buildRuts, buildWaysides } from "./waysides";

it("lines the roads outside the town without standing on them", () => {
  const grid = new CollisionGrid();
  const world = { M: makeMaterials(bareTextures(), "medio"), heightAt, grid } as unknown as World;
  const [things, ruts] = [new Group(), new Group()];
  buildWaysides(things, world, "medio");
  buildRuts(ruts, heightAt);
  forgetTowns();

  let triangles = 0;
  let onRoad = 0;
  const near = new Set<string>();
  for (const mesh of things.children as Mesh[]) {
    // The vertices of an instanced mesh lie in its own frame, so they tell nothing of where it
    // stands.
    if (mesh instanceof InstancedMesh) continue;
    const { position } = mesh.geometry.attributes;
    triangles += (mesh.geometry.index?.count ?? position!.count) / 3;
    for (let i = 0; i < position!.count; i++) {
      const [x, z] = [position!.getX(i), position!.getZ(i)];
      if (zoneDist(x, z, AREAS.town) < AREAS.town.r + 1) expect.fail(`something stands in the town: ${x}, ${z}`);
      // Roads meet near the town: there one road's kerb lies in the next.
      if (zoneDist(x, z, AREAS.town) > 60 && roadDist(x, z) < 1.2) onRoad++;
      // Squares of 40 m: a vertex at 130, −50 falls into "3,-1". Many different squares mean the
      // things are spread out.
      near.add(`${Math.round(x / 40)},${Math.round(z / 40)}`);
    }
  }
  expect(onRoad).toBe(0);
  expect(near.size).toBeGreaterThan(20);
  expect(triangles).toBeLessThan(60_000);
  // Faces wound the other way would have normals pointing down and be invisible from above.
  for (const mesh of ruts.children as Mesh[]) expect(mesh.geometry.getAttribute("normal").getY(0)).toBeGreaterThan(0.5);
  expect(grid.map.size).toBe(0);
});
