/** Whoever walks the lands always sees something that reaches to his chest, at least. */
import type { Mesh } from "three";
import { afterAll, expect, it } from "vitest";
import { makeRng } from "../../base/random";
import { REGIONS } from "../terrain/frames";
import { COAST_ROADS } from "../terrain/regions/coast";
import { CANYON_PATH, canyonFloor } from "../terrain/regions/desfiladeiro";
import { ERMO_ROAD } from "../terrain/regions/ermo";
import { pathSegments, type Segment } from "../terrain/regions/shared";
import { forgetTowns, mountArea } from "../testing";
import type { GroundPoint, World } from "../types";

afterAll(forgetTowns);

/** Half of a picture's ground to the east, and its reach to the north and to the south, metres. */
const [EAST, NORTH, SOUTH] = [12.5, 8, 5.5];

/** Obstacles that are as tall. */
const TALL = new Set(["tree", "wall", "house", "palisade", "tower"]);

/**
 * Ways and `half` are in local metres; the test adds the land's `cx`. `name` must be that of the
 * mesh in the scene, which is looked up by it.
 */
const LANDS: readonly (readonly [area: string, name: string, ways: readonly Segment[], half: number])[] = [
  ["ermo", "waste uprights", ERMO_ROAD, 130],
  ["ice", "peak wedges", [[-100, 0, 40, -66]], 130],
  ["desfiladeiro", "canyon stacks", pathSegments(CANYON_PATH), 130],
  ["coast", "coast worn", COAST_ROADS, 130],
];

it.each(LANDS)("%s shows something upright wherever one is", (area, name, ways, half) => {
  const { world, scene, areas, colliders } = mountArea(area, "baixo");
  const cx = REGIONS[area]!.cx;
  // Stands in for the game. The ticks find the player through `world.game`, and `inPicture` moves
  // this same `pos` object from spot to spot.
  const walker = { pos: { x: 0, z: 0 } };
  world.game = walker as unknown as World["game"];
  // These do not change as the walker moves, so `inPicture` asks them first and spares itself the
  // ticks and the search through the mesh.
  const others = colliders.filter(({ tag }) => TALL.has(tag));
  const inPicture = (x: number, z: number) => {
    // The picture reaches farther north than south: for a walker at z = 0, things between -8 and
    // 5.5 are seen.
    const seen = (thing: GroundPoint) => Math.abs(thing.x - x) < EAST && thing.z > z - NORTH && thing.z < z + SOUTH;
    if (others.some(seen)) return true;
    Object.assign(walker.pos, { x, z });
    for (const tick of world.ticks ?? []) tick(0.1, 1);
    // Read after the ticks, so that the mesh is judged as it is with the walker at this spot.
    const { geometry } = scene.getObjectByName(name) as Mesh;
    const position = geometry.getAttribute("position");
    // Only corners within the draw range count, since what lies behind it in the buffer is not
    // drawn.
    for (let k = 0; k < geometry.drawRange.count; k++) {
      const i = geometry.index!.getX(k);
      const corner = { x: position.getX(i), z: position.getZ(i) };
      // One corner more than 1.4 m above the ground beneath it is enough.
      if (seen(corner) && position.getY(i) > world.heightAt(corner.x, corner.z) + 1.4) return true;
    }
    return false;
  };
  const bare = (spots: [number, number][]) => {
    const dry = spots.filter(
      ([x, z]) => world.heightAt(cx + x, z) > 0 && (area !== "desfiladeiro" || canyonFloor(cx + x, z)),
    );
    // The share of dry spots with nothing tall in the picture. Were no spot dry, 0 / 0 would give
    // NaN, and the expectation would fail rather than pass unnoticed.
    return dry.filter(([x, z]) => !inPicture(cx + x, z)).length / dry.length;
  };

  // Twenty spots per segment, each in the middle of its twentieth: on the way in the ice the first
  // x is -100 + 140 * 0.025 = -96.5.
  const onWays = ways.flatMap(([x0, z0, x1, z1]) =>
    Array.from({ length: 20 }, (_, i): [number, number] => [
      x0 + ((x1 - x0) * (i + 0.5)) / 20,
      z0 + ((z1 - z0) * (i + 0.5)) / 20,
    ]),
  );
  // The fixed seed gives the same 400 spots on every run.
  const rng = makeRng(5);
  const anywhere = Array.from({ length: 400 }, (): [number, number] => [
    half * (2 * rng() - 1),
    half * (2 * rng() - 1),
  ]);
  // Gates and forks keep some room for themselves.
  expect(bare(onWays)).toBeLessThan(0.06);
  expect(bare(anywhere)).toBeLessThan(0.15);
  areas.unmount(area);
});
