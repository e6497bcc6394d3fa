/**
 * Model files change what one sees, not where one walks: two players who meet must agree where a trunk, a rock or a fence
 * stands, whatever their devices have loaded.
 */
import { afterAll, beforeAll, expect, it, vi } from "vitest";
import { cleanIlha } from "../../client/src/island/rules/record";
import { lightModels } from "../../client/src/render/asset-package";
import type { Quality } from "../../client/src/render/types";
import type { Kit } from "../../client/src/world/areas/types";
import { AREA_DEFS } from "../../client/src/world/rules/areas";
import { forgetTowns, mountArea, obstacle, pointedProps } from "../../client/src/world/testing";
import type { World } from "../../client/src/world/types";
import { kitBlocks } from "./kit-blocks";

const kits = new Map<string, Kit>();
const props = pointedProps();

beforeAll(async () => {
  // The island's plate is painted; nobody looks at it here.
  vi.stubGlobal("document", { createElement: () => ({ getContext: () => null }) });
  for (const folder of ["", "leve/"]) for (const [file, kit] of await kitBlocks(folder)) kits.set(folder + file, kit);
});

afterAll(() => {
  lightModels.on = false;
  forgetTowns();
  vi.unstubAllGlobals();
});

/** All obstacles of an area. On weak devices the light copies are loaded. */
function obstacles(area: string, quality: Quality, models: boolean): string[] {
  lightModels.on = quality === "baixo";
  const folder = lightModels.on ? "leve/" : "";
  const game = { state: { name: "Fulana", ilha: cleanIlha({ nivel: 3 }, 1000) }, srvNow: () => 1000 };
  const { areas, colliders } = mountArea(area, quality, (file) => (models ? kits.get(folder + file)! : null), {
    P: models ? props : null,
    ...(area === "ilha" && ({ game } as unknown as Partial<World>)),
  });
  areas.unmount(area);
  return colliders.map(obstacle).sort();
}

/** The first obstacle that only one of two players has. */
function difference(mine: readonly string[], yours: readonly string[]): string | undefined {
  const [a, b] = [new Set(mine), new Set(yours)];
  return mine.find((one) => !b.has(one)) ?? yours.find((one) => !a.has(one));
}

it.each(Object.keys(AREA_DEFS))("%s stops a walker at the same places with and without model files", (area) => {
  const usual = obstacles(area, "medio", false);
  expect(usual.length).toBeGreaterThan(0);
  for (const [quality, models] of [
    ["medio", true],
    ["alto", true],
    ["alto", false],
  ] as const)
    expect([quality, difference(usual, obstacles(area, quality, models))]).toEqual([quality, undefined]);
  // On weak devices less stands there, and nothing elsewhere.
  const few = obstacles(area, "baixo", false);
  expect(["baixo", difference(few, obstacles(area, "baixo", true))]).toEqual(["baixo", undefined]);
  expect(few.filter((one) => !usual.includes(one))).toEqual([]);
});
