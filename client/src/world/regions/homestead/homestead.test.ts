/** The island as its owner sees it: one wood at every level, and everything that one can use. */
import { afterAll, describe, expect, it, vi } from "vitest";
import { ISLAND, ISLAND_LAYOUT, ISLAND_QUAYS, ilhaDoor, ilhaSites, quayPoint } from "../../../island/rules/layout";
import { cleanIlha } from "../../../island/rules/record";
import { AREA_LISTS } from "../../areas/area-manager";
import { forgetTowns, gap, mountArea } from "../../testing";
import type { World } from "../../types";
import { scatterRocks, scatterWood } from "./scatter";

// The plate before the house is painted; nobody looks at it here.
vi.stubGlobal("document", { createElement: () => ({ getContext: () => null }) });
afterAll(forgetTowns);

const rounded = ({ x, z, s }: { x: number; z: number; s: number }) => [x - ISLAND.x, z, s].map((n) => +n.toFixed(3));

it("grows one wood for all levels", () => {
  const woods = [1, 2, 3].map((level) => scatterWood(level, "alto"));
  expect(woods.map(({ felled }) => felled.length)).toEqual([3, 5, 8]);
  expect(woods[0]!.felled.map(({ tree }) => +tree.s.toFixed(3))).toEqual([1.246, 1.002, 1.102]);
  const [first] = woods;
  for (const wood of woods) expect(wood.decor).toEqual(first!.decor);
  const { decor } = first!;
  expect([decor.length, decor.filter(({ type }) => type === "oak").length]).toEqual([34, 7]);
  expect(
    [rounded(decor[0]!), rounded(decor[1]!), rounded(decor.at(-1)!)].map((v) => v.map((n) => +n.toFixed(2))),
  ).toEqual([
    [33.31, -21.99, 0.99],
    [-31.02, -0.32, 0.86],
    [41.42, 7.78, 0.84],
  ]);
  const { rocks } = scatterRocks(1, "alto");
  expect([rocks.length, rounded(rocks[0]!).map((n) => +n.toFixed(2))]).toEqual([38, [-40.88, -31.52, 0.79]]);
});

describe.each([1, 2, 3])("at level %i", (nivel) => {
  const game = { state: { name: "Fulana", ilha: cleanIlha({ nivel }, 1000) }, srvNow: () => 1000 };
  const { world, areas, colliders } = mountArea("ilha", "medio", null, { game } as unknown as Partial<World>);

  it("offers its boat, its sign, its plots, pens and sites", () => {
    const kinds = world.interactables.map(({ ilha }) => ilha);
    const count = (kind: string) => kinds.filter((one) => one === kind).length;
    expect(["barco", "obra", "cova", "curral", "cocho", "lote"].map(count)).toEqual([
      1,
      1,
      9 * nivel,
      nivel,
      nivel,
      2 * nivel,
    ]);
    expect(world.interactables.some(({ gate }) => gate)).toBe(false);
    expect(world.nodes.map(({ ilha }) => ilha)).toEqual(Array(world.nodes.length).fill(true));
    expect([world.nodes.length, world.stations.length]).toEqual([[6, 11, 17][nivel - 1], 0]);
  });

  it("closes its fences but for their gates", () => {
    for (const [kind, pad, gate] of [
      ["curral", 0, 1.9],
      ["plant", 0.4, 1.3],
    ] as const)
      for (const { lado, x, z, livre } of ilhaSites(kind, nivel)) {
        if (!livre) continue;
        const half = lado / 2 + pad;
        for (let t = -half; t <= half; t += 0.2)
          for (const [dx, dz] of [[t, -half], [-half, t], [half, t], ...(Math.abs(t) > gate ? [[t, half]] : [])] as [
            number,
            number,
          ][])
            expect(world.grid.any(ISLAND.x + x + dx, z + dz, 0.35), `${kind} ${dx},${dz}`).toBe(true);
      }
  });

  it("keeps the boatmen's places, the way and the door free", () => {
    const { barqueiro, chegada, pier } = ISLAND_LAYOUT;
    const free = [
      barqueiro,
      chegada,
      ...[38, 45, 52, 56].map((z) => ({ x: pier.a.x, z })),
      { x: 0, z: -18 },
      { x: 0, z: 20 },
    ]
      .map(({ x, z }) => ({ x: ISLAND.x + x, z }))
      .concat(ilhaDoor(nivel));
    for (const at of free) expect([at, colliders.filter((c) => gap(c, at) < 0.35)]).toEqual([at, []]);
    const { barco } = ISLAND_LAYOUT;
    for (const at of [{ x: 0, z: 0 }, barco]) expect(world.grid.any(ISLAND.x + at.x, at.z, 0.2)).toBe(true);
    expect(Object.keys(ISLAND_QUAYS).map((key) => quayPoint(key).x < 0)).toEqual([true, true]);
  });

  it("goes without a trace", () => {
    areas.unmount("ilha");
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
    expect([...world.grid.map.values()].flat()).toEqual([]);
    expect([world.ilhaCasa, world.ilhaPens]).toEqual([undefined, undefined]);
  });
});
