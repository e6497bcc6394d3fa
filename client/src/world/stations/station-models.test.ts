/*
 * Builds station models against a stub that records placements and counts fires and lights, so no
 * scene or renderer is needed. The table pins those counts; a separate case checks a point under a
 * turned frame.
 */
import { Matrix4 } from "three";
import { expect, it } from "vitest";
import { makeRng } from "../../base/random";
import { STATIONS } from "../../data/index";
import type { WorldPoint } from "../types";
import type { StationBuildApi } from "./station-models";
import { STATION_MODELS } from "./station-models";

/**
 * Geometry and frame are dropped from the record, leaving material key and placement. Extras are
 * spread last, so they can replace a stub.
 */
function build(id: string, frame = new Matrix4(), extra: Partial<StationBuildApi> = {}) {
  const added: (readonly unknown[])[] = [];
  let fires = 0;
  let lights = 0;
  STATION_MODELS[id]!.build(frame, 0, 0, 0, {
    add: (_frame, _geometry, ...place) => void added.push(place),
    addFire: () => void fires++,
    addPool: () => {},
    addLight: () => void lights++,
    rng: makeRng(7),
    ...extra,
  });
  return { added, fires, lights };
}

it.each([
  ["forja", 5, 1],
  ["bigorna", 6, 0],
  ["bancada", 12, 0],
  ["fogueira", 19, 1],
  ["alquimia", 11, 0],
  ["tear", 8, 0],
  ["escriba", 7, 0],
])("%s has %i shapes and %i fires", (id, shapes, flames) => {
  const { added, fires, lights } = build(id);
  expect([added.length, fires, lights]).toEqual([shapes, flames, flames]);
  expect(STATIONS[id]).toBeDefined();
  // Each build starts a new generator with seed 7, so even the campfire's random turns must
  // repeat.
  expect(build(id).added).toEqual(added);
});

it("reports the chimney's top where the turned forge has it", () => {
  let top: WorldPoint | undefined;
  build("forja", new Matrix4().makeRotationY(Math.PI / 2), { onChimney: (point) => (top = point) });
  // Adding 0 turns a rounded -0 into 0, which toEqual tells apart.
  expect([top!.x, top!.y, top!.z].map((v) => Number(v.toFixed(3)) + 0)).toEqual([-0.2, 5.2, 0]);
});
