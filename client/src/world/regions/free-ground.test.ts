/** Ground that must stay free in the regions: where people stand, where one arrives, and ways that the map promises. */
import { afterAll, expect, it } from "vitest";
import { travelSpot } from "../../data/caravan-posts";
import { destination } from "../../game/rules/destinations";
import { areaPeople } from "../../game/rules/npc-table";
import { canStand } from "../rules/standing-room";
import { forgetTowns, gap, mountArea } from "../testing";

afterAll(forgetTowns);

/**
 * The direction need not have length 1, as the walk divides by it: (2, 1) is shortened by 2.24.
 * The metres are therefore true distance on the ground, whatever the slant.
 */
type Way = readonly [x: number, z: number, dx: number, dz: number, metres: number];

/** Area, travel destinations in it, and ways: from a point in a direction until water or a slope holds one. */
const REGIONS: readonly (readonly [area: string, arrivals: readonly string[], ways: readonly Way[]])[] = [
  [
    "coast",
    ["coast", "grutas_exit", "costa_norte"],
    [
      [-6054, 100, -1, 0, 12],
      [-6030, 100, 2, 1, 4.5],
      [-6064, -125, 1, 0, 6],
    ],
  ],
  [
    "brenhas",
    ["brenhas"],
    [
      [-4175, 40, -1, 0, 30],
      [-3884, 40, 1, 0, 10],
      [-4040, 60, 2, 1, 4.5],
    ],
  ],
  [
    "varga",
    ["varga"],
    [
      [-2560, -175, 0, -1, 30],
      [-2418, -96, 1, 0, 10],
      [-2498, 58, 2, 1, 4.5],
    ],
  ],
  [
    "swamp",
    ["swamp", "swamp_exit", "swamp_cripta", "swamp_desf"],
    [
      [2010, 40, 1, 0, 20],
      [2020, 30, 0, 1, 20],
      [1984, 107, 1, 1, 3],
    ],
  ],
  [
    "ice",
    ["ice", "ice_east"],
    [
      [2902, -26, 0, 1, 20],
      [2892, -16, 1, 0, 20],
    ],
  ],
  [
    "desfiladeiro",
    ["desfiladeiro"],
    [
      [5480, 10, 0, 1, 12],
      [5480, 10, 0, -1, 12],
      [5440, 22, 1, 0, 4],
    ],
  ],
  [
    "ermo",
    ["ermo", "sepOut"],
    [
      [6650, 60, 1, 0, 65],
      [6540, -78, -1, 0, 30],
      [6322, 0, 1, 0, 4],
      [6322, 0, 0, 1, 2],
    ],
  ],
];

it.each(REGIONS)("%s keeps its arrivals, its people and its ways free", (area, arrivals, ways) => {
  // The area is mounted anew for each quality, so a thing that stands at only one of them is found
  // too.
  for (const quality of ["baixo", "medio"] as const) {
    const { world, areas, colliders } = mountArea(area, quality);
    // Gives tag and place of whatever comes closer than r, not just a yes or no, so a failed test
    // shows what is in the way.
    const near = (point: { x: number; z: number }, r: number) =>
      colliders.filter((c) => gap(c, point) < r).map(({ tag, x, z }) => ({ tag, x, z }));
    // The key stands on both sides only so that a failure names the arrival. Arrivals need half a
    // metre of room, people below only 0.35.
    for (const key of arrivals) expect([key, near(destination(key), 0.5)]).toEqual([key, []]);
    expect(near(travelSpot(area)!, 0.5)).toEqual([]);
    for (const { name, x, z } of areaPeople(area)) expect([name, near({ x, z }, 0.35)]).toEqual([name, []]);
    for (const [x, z, dx, dz, metres] of ways) {
      const length = Math.hypot(dx, dz);
      // Quarter-metre steps leave no room for a thing to hide between two points. The end itself
      // is not asked: 4.5 metres give 18 points, the last at 4.25.
      for (let d = 0; d < metres; d += 0.25) {
        const point = { x: x + (dx / length) * d, z: z + (dz / length) * d };
        // Ground this low ends the way without failing it, so the metres may reach beyond the
        // shore.
        if (world.heightAt(point.x, point.z) < -1.2) break;
        // The point is compared along with the answer, so that a failure tells where the way is
        // blocked.
        expect([point, canStand(world.grid, point)]).toEqual([point, true]);
      }
    }
    // The next round mounts the same area again, so this one has to go first.
    areas.unmount(area);
  }
});
