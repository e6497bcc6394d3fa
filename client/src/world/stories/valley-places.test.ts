/*
 * Builds the story places into a bare scene and adds up, per district, the draw calls its meshes
 * cost.
 */
import { type Mesh, Scene } from "three";
import { afterAll, expect, test } from "vitest";
import { flagsOf } from "../../render/flags";
import { makeMaterials } from "../../render/materials/material-set";
import { bareTextures } from "../../render/testing";
import { CollisionGrid } from "../rules/collision";
import { heightAt } from "../terrain/space";
import { forgetTowns } from "../testing";
import type { World } from "../types";
import { buildStoryPlaces } from "./valley-places";

afterAll(forgetTowns);

test("the places of a story add at most four draw calls to a view", () => {
  const scene = new Scene();
  // Only the three members that buildStoryPlaces reads are supplied.
  const world = { M: makeMaterials(bareTextures(), "medio"), grid: new CollisionGrid(), heightAt } as unknown as World;
  buildStoryPlaces(scene, world, "medio");
  const calls: { [district: string]: number } = {};
  for (const mesh of scene.children as Mesh[]) {
    // A mesh marked lod counts nothing here and an aoProxy counts 2; an ordinary one that casts a
    // shadow without aoSkip counts 1 + 1 + 1 = 3.
    const { lod, aoProxy, aoSkip } = flagsOf(mesh);
    // What stands in for the others is drawn into the shadow and into the hollows.
    const passes = lod ? 0 : aoProxy ? 2 : 1 + Number(mesh.castShadow) + Number(!aoSkip);
    // A mesh without a second name part lands under the empty key, which fails the comparison
    // below.
    const district = mesh.name.split(":")[1] ?? "";
    calls[district] = (calls[district] ?? 0) + passes;
  }
  expect(calls).toEqual({ colheita: 4, quebra_ossos: 4 });
});
