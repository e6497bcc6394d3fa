/** The whole coast as the area manager builds it, without a page. */
import { afterAll, describe, expect, it } from "vitest";
import { destination } from "../../../game/rules/destinations";
import { AREA_LISTS } from "../../areas/area-manager";
import { GATES } from "../../rules/gate-table";
import { MAX_SLOPE } from "../../terrain/bands";
import { COAST, COAST_PLACES, coastHeight, REEF_ROCKS } from "../../terrain/regions/coast";
import { forgetTowns, gap, mountArea } from "../../testing";
import type { GroundPoint } from "../../types";

afterAll(forgetTowns);

describe.each(["baixo", "medio", "alto"] as const)("Costa de Salmoura at quality %s", (quality) => {
  // Mounted once for each quality and shared by the tests below, so they depend on their order.
  const { world, areas, colliders } = mountArea("coast", quality);

  it.each(["coast", "grutas_exit", "costa_norte"])("keeps the arrival %s open", (key) => {
    const at = destination(key);
    expect(colliders.filter((c) => gap(c, at) < 0.5).map(({ tag, x, z }) => ({ tag, x, z }))).toEqual([]);
  });

  it("has its places, and nothing outside its square", () => {
    // Distance to a square, not a circle: the larger of the two offsets counts. The square's
    // middle has z = 0, so only x is shifted.
    const inside = ({ x, z }: { x: number; z: number }): boolean =>
      Math.max(Math.abs(x - COAST.cx), Math.abs(z)) <= COAST.half;
    expect(world.nodes.filter((node) => !inside(node))).toEqual([]);
    expect(world.stations.map(({ id }) => id).sort()).toEqual(["bigorna", "fogueira", "forja", "santuario"]);
    expect(world.posts).toMatchObject([{ region: "coast", x: -6010, z: 40, r: 24 }]);
    const gates = world.interactables.filter(({ gate }) => gate && gate !== "brenhas");
    expect(gates.map(({ gate }) => gate).sort()).toEqual(["grutas", "vale"]);
    for (const { gate, x, z } of gates) {
      // The gate table holds local x, hence COAST.cx below; z is the same in both.
      const spot = GATES.coast!.find(({ to }) => to === gate)!;
      expect(Math.hypot(x - COAST.cx - spot.x, z - spot.z)).toBeLessThan(8);
    }
    expect(world.interactables.filter(({ poi }) => poi === "bau")).toHaveLength(1);
  });

  // Has to stay last, since it unmounts the area that the tests above read.
  it("goes without a trace", () => {
    areas.unmount("coast");
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
    expect([...world.grid.map.values()].flat()).toEqual([]);
    expect(world.lightPool?.sources).toEqual([]);
  });
});

it("whoever wades off the reef's spit or its rocks can climb back", () => {
  const { reef } = COAST_PLACES;
  const from: GroundPoint[] = REEF_ROCKS.map(({ x, z }) => ({ x: reef.x + x, z: reef.z + z }));
  // Sixteen starts along the spit, from 10 to 47.5 m east of the reef's middle, in local metres as
  // coastHeight wants them.
  for (let x = reef.x + 10; x < reef.x + 50; x += 2.5) from.push({ x, z: reef.z });
  const STEP = 0.2;
  let steepest = 0;
  for (const { x, z } of from)
    for (const side of [-1, 1])
      for (let far = 0; far < 12; far += STEP) {
        const outer = coastHeight(x, z + side * (far + STEP));
        // Below wading depth nobody has to climb, so the walk outward ends there.
        if (outer < -1.2) break;
        // Only ground that falls away from the start counts, as that is what one climbs coming
        // back: a drop of 0.1 m over a step of 0.2 gives 0.5. Ground that rises outward gives a
        // negative value, which never replaces the 0 it began with.
        steepest = Math.max(steepest, (coastHeight(x, z + side * far) - outer) / STEP);
      }
  expect(steepest).toBeLessThan(MAX_SLOPE);
});
