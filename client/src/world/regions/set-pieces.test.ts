/** Two players who meet must agree where a cart or a cairn stands. */
import { Scene } from "three";
import { afterAll, expect, it, vi } from "vitest";
import { makeRng } from "../../base/random";
import { runThrough } from "../../base/steps";
import { makeMaterials } from "../../render/materials/material-set";
import { bareTextures } from "../../render/testing";
import type { Quality } from "../../render/types";
import { CollisionGrid } from "../rules/collision";
import { heightAt } from "../terrain/space";
import { AREAS, ROAD_ANGLES } from "../terrain/valley";
import { forgetTowns, mountArea } from "../testing";
import { buildOutskirts, buildTown } from "../town/town";
import type { World } from "../types";
import { growNature } from "../valley/nature";
import { VALLEY_SEED } from "../valley/scatter";
import { buildSetPieces } from "../valley/set-pieces";
import type { Placed } from "./near-things";

const laid = vi.hoisted(() => ({ placed: [] as Placed[] }));
vi.mock("./set-pieces", async (original) => {
  const real = await original<typeof import("./set-pieces")>();
  const laySetPieces: typeof real.laySetPieces = (plan) => {
    laid.placed = real.laySetPieces(plan);
    return laid.placed;
  };
  return { ...real, laySetPieces };
});
afterAll(forgetTowns);

function furnishValley(quality: Quality): void {
  const T = bareTextures();
  const M = makeMaterials(T, quality);
  const scene = new Scene();
  const world = {
    ...{ M, T, P: null, grid: new CollisionGrid(), heightAt },
    ...{ nodes: [], stations: [], lights: [], fires: [], chimneys: [], interactables: [] },
  } as unknown as World;
  const rng = makeRng(VALLEY_SEED);
  const options = { heightAt, AREAS, ROAD_ANGLES, quality, rng, P: null, later: [] };
  buildTown(scene, M, T, world, options);
  runThrough(buildOutskirts(scene, M, T, world, options));
  buildSetPieces(scene, world, quality, runThrough(growNature(scene, world, quality, rng)), heightAt);
}

function places(area: string, quality: Quality): string[] {
  laid.placed = [];
  if (area === "valley") furnishValley(quality);
  else mountArea(area, quality);
  return laid.placed.map(({ x, z, s, r }) => [x, z, s, r].map((value) => value.toFixed(3)).join(" "));
}

it.each(["valley", "ash", "swamp", "ice", "varga", "coast", "desfiladeiro", "ermo"])(
  "%s is furnished alike on all devices",
  (area) => {
    const all = places(area, "alto");
    expect(all.length).toBeGreaterThan(500);
    expect(places(area, "medio")).toEqual(all);
    expect(places(area, "baixo")).toEqual(all);
  },
  60_000,
);
