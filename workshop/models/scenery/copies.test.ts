/** Builds lands of the shipped kits, and looks where their pieces came to stand. */
import { Vector3 } from "three";
import { afterAll, beforeAll, expect, it } from "vitest";
import type { Kit } from "../../../client/src/world/areas/types";
import { AREA_DEFS } from "../../../client/src/world/rules/areas";
import { forgetTowns, gap, mountArea } from "../../../client/src/world/testing";
import { kitBlocks } from "../../assets/kit-blocks";
import { type Copy, watchKit } from "./copies";

let kits: Map<string, Kit>;

beforeAll(async () => {
  kits = await kitBlocks();
});
afterAll(forgetTowns);

/** Builds a land, and answers the copies of each piece by file. */
function piecesOf(land: string) {
  // Watching starts before the land is built, on the same kit objects that `mountArea` is handed,
  // so that its copies are seen.
  const watched = Object.values(AREA_DEFS[land]!.kits).map((file) => [file, watchKit(kits.get(file)!)] as const);
  const { areas, world, colliders } = mountArea(land, "medio", (file) => kits.get(file)!);
  // The copies are read while the land still stands; the lava is likewise put in an array of its
  // own before unmounting.
  const pieces = new Map<string, Map<string, Copy[]>>(watched.map(([file, copies]) => [file, copies()]));
  const lava = [...(world.lava ?? [])];
  areas.unmount(land);
  return { pieces, colliders, lava };
}

it("sets down every piece of every kit in some land: what nobody places is on no sheet, and is loaded for nothing", () => {
  const missing = new Set([...kits].flatMap(([file, kit]) => Object.keys(kit).map((piece) => `${file} ${piece}`)));
  for (const [land, def] of Object.entries(AREA_DEFS)) {
    // Building a land is skipped when none of its kits has a piece still missing.
    if (![...missing].some((piece) => Object.values(def.kits).some((file) => piece.startsWith(file)))) continue;
    for (const [file, places] of piecesOf(land).pieces)
      for (const [piece, copies] of places) if (copies.length) missing.delete(`${file} ${piece}`);
  }
  // Comparing lists instead of a count makes a failure name the pieces.
  expect([...missing]).toEqual([]);
});

it.each(["forja", "sepulcro", "covas"])("%s has its bones on the floor, not in walls or lava", (land) => {
  const { pieces, colliders, lava } = piecesOf(land);
  const bones = pieces.get("dungeon/criptas_kit.glb")!.get("ossos")!;
  // Without enough bones the check below would pass on an empty list.
  expect(bones.length).toBeGreaterThan(3);
  const solid = [...lava, ...colliders.filter(({ tag }) => tag === "wall")];
  // A bone counts as lost when the centre of its box has a negative gap to a wall or lava; a gap
  // of exactly 0 still passes.
  const lost = bones
    .map(({ box }) => box.getCenter(new Vector3()))
    .filter((at) => solid.some((one) => gap(one as (typeof colliders)[number], at) < 0));
  expect(lost).toEqual([]);
});
