/** The whole forest as the area manager builds it, without a page. */
import { afterAll, describe, expect, it } from "vitest";
import { segmentDist } from "../../../base/numbers";
import { destination } from "../../../game/rules/destinations";
import { AREA_LISTS } from "../../areas/area-manager";
import { GATES } from "../../rules/gate-table";
import { BRENHAS, BRENHAS_PLACES, BRENHAS_ROADS } from "../../terrain/regions/brenhas";
import { forgetTowns, gap, mountArea } from "../../testing";

afterAll(forgetTowns);

describe.each(["baixo", "medio"] as const)("Brenhas Escuras at quality %s", (quality) => {
  // The area is mounted once per quality, while the tests are being collected, and all tests below
  // share it. The one that unmounts it therefore has to stay last.
  const { world, areas, colliders } = mountArea("brenhas", quality);

  it("keeps arrivals and roads open", () => {
    expect(colliders.filter((c) => gap(c, destination("brenhas")) < 0.5)).toEqual([]);
    // Colliders are in world coordinates and roads in the region's own, so `cx` comes off x; z is
    // the same in both. A collider may come no nearer to a road's middle line than its radius plus
    // 0.9.
    const inTheWay = colliders.filter(({ x, z, r }) =>
      BRENHAS_ROADS.some(([x0, z0, x1, z1]) => segmentDist(x - BRENHAS.cx, z, x0, z0, x1, z1) < r + 0.9),
    );
    // Reduced to tag and place, so that a failure prints which colliders stand in the way.
    expect(inTheWay.map(({ tag, x, z }) => ({ tag, x, z }))).toEqual([]);
  });

  it("has what gatherers and travellers look for", () => {
    const count = (test: (node: (typeof world.nodes)[number]) => boolean): number => world.nodes.filter(test).length;
    expect(count(({ wood }) => wood === "carvalho")).toBeGreaterThan(60);
    expect(count(({ poi }) => poi === "freixal")).toBeGreaterThan(8);
    expect(world.stations.map(({ id }) => id).sort()).toEqual(["bigorna", "fogueira", "forja", "santuario"]);
    expect(world.posts).toMatchObject([{ region: "brenhas", r: 24 }]);
    const gates = world.interactables.filter(({ gate }) => gate);
    expect(gates.map(({ gate }) => gate)).toEqual(["coast"]);
    expect(
      Math.hypot(gates[0]!.x - BRENHAS.cx - GATES.brenhas![0]!.x, gates[0]!.z - GATES.brenhas![0]!.z),
    ).toBeLessThan(8);
  });

  it("blocks where the map says so", () => {
    const { circle, post } = BRENHAS_PLACES;
    const hit = (x: number, z: number, r: number): boolean => world.grid.any(BRENHAS.cx + x, z, r);
    // A point on the stone circle's ring, 9 from its middle at angle 0.2.
    expect(hit(circle.x + 9 * Math.cos(0.2), circle.z + 9 * Math.sin(0.2), 0.1)).toBe(true);
    // The post is closed 22 to the east, but open as far to the south and north.
    expect([hit(post.x + 22, post.z, 0.5), hit(post.x, post.z + 22, 0.5), hit(post.x, post.z - 22, 0.5)]).toEqual([
      true,
      false,
      false,
    ]);
  });

  it("goes without a trace", () => {
    areas.unmount("brenhas");
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
    expect(world.lightPool?.sources).toEqual([]);
  });
});
