/*
 * Builds an outpost and an arch gate on flat ground at height 2, then checks what they leave in
 * the world's lists, the collision grid and the batcher. One test passes no kit and the other a
 * kit with two models, so both the plain forms and the copies are covered. Each build gets a fresh
 * world.
 */
import { Group, Object3D } from "three";
import { expect, it, vi } from "vitest";
import { MeshBatcher } from "../render/geometry/mesh-batcher";
import type { Kit } from "./areas/types";
import { buildArchGate, buildOutpost } from "./post-pieces";
import { CollisionGrid } from "./rules/collision";
import { REGIONS } from "./terrain/frames";
import type { World } from "./types";

const frame = REGIONS["swamp"]!;
const place = { x: -118, z: 0, r: 20 };

function build(kit: Kit | null) {
  const grid = new CollisionGrid();
  const world = { grid, stations: [], fires: [], interactables: [], posts: [] } as unknown as World;
  const copies: Object3D[] = [];
  const batcher = new MeshBatcher();
  const options = { fence: "cerca", step: 3.5, house: "cabana", houseCol: 2.6, lantern: "lanterna" };
  buildOutpost(world, new Group(), batcher, copies, frame, place, () => 2, kit, options);
  buildArchGate(world, batcher, copies, frame, { x: -152, z: 0 }, () => 2, "Voltar", "ash_east", 1, null);
  return { world, grid, copies, batcher };
}

/** Whether a walker gets from inside the ring to outside it, in this direction. */
const passes = (grid: CollisionGrid, angle: number): boolean =>
  Array.from({ length: 20 }, (_, k) => 15 + k * 0.5).every(
    (d) => !grid.any(frame.cx + place.x + d * Math.cos(angle), place.z + d * Math.sin(angle), 0.35),
  );

it("builds a whole outpost without any kit: closed but for its gates, with one shrine and one way home", () => {
  const { world, grid, copies } = build(null);
  expect(copies).toEqual([]);
  expect([0, Math.PI].map((a) => passes(grid, a))).toEqual([true, true]);
  // The 40 segments stand 0.157 rad apart. The sine of that, 0.156, exceeds the gap of 0.12, so a
  // gate's nearest neighbours, at 0.157 and 2.98, must still block.
  expect([0.157, Math.PI / 2, 2.98, 4].map((a) => passes(grid, a))).toEqual([false, false, false, false]);
  expect(world.stations.map(({ id, r }) => `${id} ${r.toFixed(1)}`)).toEqual([
    "forja 3.3",
    "bigorna 2.9",
    "fogueira 2.9",
    "santuario 3.0",
  ]);
  expect(world.posts).toEqual([{ region: "swamp", x: frame.cx - 118, y: 2, z: 0, r: 22 }]);
  // The order is that of building: the outpost adds its portal before the arch gate is built.
  const [portal, arch] = world.interactables;
  expect([portal!.gate, portal!.portal, arch!.gate, arch!.x - frame.cx]).toEqual(["vale", true, "ash", -156]);
  const travel = vi.fn();
  arch!.act({ travel } as never);
  expect(travel).toHaveBeenCalledWith("ash_east", null);
});

it("takes what a kit has and shapes the rest", () => {
  const house = new Object3D();
  const chimney = new Object3D();
  chimney.name = "fumaca";
  chimney.position.set(0, 5, 1);
  house.add(chimney);
  const { world, copies, batcher } = build({ cabana: house, forja: new Object3D() });
  expect(copies).toHaveLength(2);
  // The house comes first: 2 - 0.05 + 5 = 6.95 at its chimney. The forge model has no "fogo", so
  // its smoke falls back to 2 + 1.3.
  expect(world.fires.filter((fire) => fire.smoke).map((fire) => Number(fire.y.toFixed(2)))).toEqual([6.95, 3.3]);
  // Two of the 40 segments fall in the gates; the other 38 have five stakes, each a shaft and a
  // tip.
  expect(batcher.groups.get("darkwood")).toHaveLength(2 * 5 * 38);
});
