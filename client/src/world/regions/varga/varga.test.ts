/** The steppe and its city as the area manager builds them, without a page. */
import type { InstancedMesh } from "three";
import { afterAll, describe, expect, it } from "vitest";
import { segmentDist } from "../../../base/numbers";
import { destination } from "../../../game/rules/destinations";
import { AREA_LISTS } from "../../areas/area-manager";
import { VARGA, VARGA_PLACES, VARGA_ROADS } from "../../terrain/regions/varga";
import { VARGA_CITY } from "../../terrain/regions/varga-city";
import { forgetTowns, gap, mountArea } from "../../testing";
import type { World } from "../../types";

afterAll(forgetTowns);

const { post } = VARGA_PLACES;

// Both rounds run the same tests on one mounted area, in order: the sheaf test changes a node, the
// grass test sets a hero, and the last one unmounts everything. A new test therefore belongs
// before the unmounting.
describe.each(["baixo", "medio"] as const)("Estepe de Varga at quality %s", (quality) => {
  const { scene, world, areas, colliders } = mountArea("varga", quality);
  /** Whether something stands at a point of the city. */
  const hit = (x: number, z: number, r = 0.5): boolean => world.grid.any(VARGA.cx + post.x + x, z, r);

  it("keeps arrivals, roads and the street open", () => {
    expect(colliders.filter((c) => gap(c, destination("varga")) < 0.5)).toEqual([]);
    // Where a road ends among rocks or stacks of hay, they may stand beside it.
    const inTheWay = colliders.filter(
      ({ x, z, r, tag }) =>
        !["post", "rock"].includes(tag) &&
        VARGA_ROADS.some(([x0, z0, x1, z1], i) => i !== 1 && segmentDist(x - VARGA.cx, z, x0, z0, x1, z1) < r + 0.9),
    );
    // Colliders carry world x and roads local x, hence the subtraction of `VARGA.cx`. Mapping the
    // list to tag and place lets a failure name the piece that stands in the way.
    expect(inTheWay.map(({ tag, x, z }) => ({ tag, x: x - VARGA.cx, z }))).toEqual([]);
    // Probes of radius 0.35 every 0.3 metres overlap, so nothing slips between two of them.
    for (let x = -54; x < 52; x += 0.3) expect([x, hit(x, 2.8, 0.35)]).toEqual([x, false]);
  });

  it("has a closed wall, houses, and everybody's place of work", () => {
    // The wall must block north and south, while the gates east and west stay open at the same
    // distance.
    expect([hit(0, 50), hit(0, -50), hit(-50, 0), hit(50, 0)]).toEqual([true, true, false, false]);
    expect([hit(VARGA_CITY.bank.x, VARGA_CITY.bank.z), hit(VARGA_CITY.mill.x, VARGA_CITY.mill.z)]).toEqual([
      true,
      true,
    ]);
    for (const { x, z, w, d } of world.vargaHouses ?? []) {
      // House and collider are matched by their centre. A house of 6 by 4 needs a radius of 6 *
      // 0.55 + 0.3 = 3.6. An empty list would pass this loop, but the count of 11 below catches
      // that.
      const own = colliders.find((c) => c.tag === "house" && Math.hypot(c.x - x, c.z - z) < 1e-6);
      expect(own?.r).toBeCloseTo(Math.max(w, d) * 0.55 + 0.3);
    }
    expect(world.stations.map(({ id }) => id).sort()).toEqual(["bigorna", "fogueira", "forja", "moinho", "santuario"]);
    expect([world.chimneys.length, world.vargaHouses?.length, !!world.vargaConsign, !!world.vargaSails]).toEqual([
      9,
      11,
      true,
      true,
    ]);
    const zones = world.vargaCidade?.map(({ name }) => name);
    expect(zones).toEqual(
      expect.arrayContaining(["praca", "noroeste", "nordeste", "oeste", "leste", "sudoeste", "sudeste"]),
    );
    // "pocas" is exempt: `Steppe.addPool` gathers the ground light of all districts in that one
    // zone.
    for (const { name, near } of world.vargaCidade ?? [])
      if (name !== "pocas") expect([name, near.length < 15]).toEqual([name, true]);
  });

  it("has what gatherers look for, and sheaves that lose their ears", () => {
    const count = (poi: string): number => world.nodes.filter((node) => node.poi === poi).length;
    expect([count("trigal"), count("capao"), count("pedras") > 3]).toEqual([27, 14, true]);
    const sheaf = world.nodes.find(({ kind }) => kind === "wheat")!;
    world.setNodeState(sheaf, false);
    // Each instance has 16 numbers in this array, so instance 2 starts at 32. The first three are
    // its x axis; zeros there mean the ears have shrunk to nothing.
    const matrix = sheaf.flower!.instanceMatrix.array;
    expect([...matrix.slice(16 * sheaf.flowerI!.i, 16 * sheaf.flowerI!.i + 3)]).toEqual([0, 0, 0]);
  });

  it("grows its grass around the hero", () => {
    const tufts = (): number => {
      let count = 0;
      scene.traverse((object) => {
        if (object.name === "varga:capim") count += (object as InstancedMesh).count;
      });
      return count;
    };
    // Without `world.game` there is no hero to grow grass around, so the count must start at zero.
    expect(tufts()).toBe(0);
    world.game = { pos: { x: VARGA.cx + 60, z: -20 } } as World["game"];
    for (const tick of world.ticks ?? []) tick(0.1, 1);
    expect(tufts() > 500).toBe(quality !== "baixo");
  });

  it("goes without a trace", () => {
    areas.unmount("varga");
    // A list that is missing passes here just as an empty one does.
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
    expect([world.vargaSails, world.vargaHouses?.length, world.lightPool?.sources.length]).toEqual([undefined, 0, 0]);
  });
});
