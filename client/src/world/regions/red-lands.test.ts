/** The four lands without law: what they offer, what stops one there, and that nothing of them stays behind. */
import { afterAll, describe, expect, it } from "vitest";
import { AREA_LISTS } from "../areas/area-manager";
import { GATES } from "../rules/gate-table";
import { MAX_SLOPE } from "../terrain/bands";
import { REGIONS, regionAt } from "../terrain/frames";
import { heightAt } from "../terrain/space";
import { forgetTowns, gap, mountArea } from "../testing";
import { makeWorldUpdate } from "../update";

afterAll(forgetTowns);

type Spot = readonly [x: number, z: number];

interface Land {
  area: string;
  /** Nodes by kind and what they give; what is rich counts once more. */
  gives: { readonly [what: string]: number };
  /**
   * World metres, not metres from the land's centre. A spot here must have a collider less than
   * half a metre away, and one in `open` must have none.
   */
  blocked: readonly Spot[];
  open: readonly Spot[];
  chest: number;
}

const LANDS: readonly Land[] = [
  {
    area: "swamp",
    gives: { teixo: 27, freixo: 5, verita: 23, bronze: 27, rich: 4, herb_swamp: 30 },
    blocked: [[1888, 6]],
    open: [],
    chest: 0,
  },
  {
    area: "ice",
    gives: { ebano: 32, teixo: 28, valorita: 36, verita: 19, rich: 6, herb_ice: 25 },
    blocked: [],
    // Where the trail leaves the fort.
    open: [
      [2893.5, -7.5],
      [2897, -9],
    ],
    chest: 0,
  },
  {
    area: "desfiladeiro",
    gives: { verita: 34, bronze: 16, rich: 8, veio: 5 },
    blocked: [
      [5350, -14],
      [5387, -120],
    ],
    open: [
      [5370, 6],
      [5330, 6],
      [5368.8, 12.9],
    ],
    chest: 1,
  },
  {
    area: "ermo",
    gives: { valorita: 27, verita: 13, rich: 11, veio: 4, herb_ice: 28 },
    blocked: [
      [6360, 4],
      [6562, 94],
      [6570, 94],
    ],
    open: [
      [6380, 24],
      [6340, 24],
    ],
    chest: 1,
  },
];

describe.each(LANDS)("$area", ({ area, gives, blocked, open, chest }) => {
  // Mounted once per land while the tests are being collected, and shared by all the tests below.
  // The one that unmounts it must therefore stay last.
  const { world, areas, colliders } = mountArea(area, "medio");
  // Counts the colliders nearer than `r`. With `r` at 0 only a negative gap counts, so the point
  // has to lie inside one.
  const near = ([x, z]: Spot, r: number) => colliders.filter((c) => gap(c, { x, z }) < r).length;

  it("gives what people come for, each behind its own obstacle", () => {
    const found: { [what: string]: number } = {};
    // A node counts under the first of `mat`, `wood` and `kind` that it has, then again if rich
    // and again under its `poi`. A rich node of verita adds one to `verita` and one to `rich`, so
    // the sums exceed the number of nodes.
    for (const { kind, mat, wood, rich, poi } of world.nodes)
      for (const what of [mat ?? wood ?? kind, rich && "rich", poi]) if (what) found[what] = (found[what] ?? 0) + 1;
    expect(found).toEqual(gives);
    for (const { kind, x, z } of world.nodes) if (kind === "rock") expect(near([x, z], 0)).toBeGreaterThan(0);
  });

  it("has one safe post, its gates where the map shows them, and its chest", () => {
    expect(world.stations.map(({ id }) => id).sort()).toEqual(["bigorna", "fogueira", "forja", "santuario"]);
    expect(world.posts).toHaveLength(1);
    expect(world.interactables.filter(({ label }) => label === "Portal para o Vale")).toHaveLength(1);
    expect(world.interactables.filter(({ poi }) => poi === "bau")).toHaveLength(chest);
    const gates = world.interactables.filter(({ gate }) => gate);
    expect(gates.map(({ gate }) => gate).sort()).toEqual(GATES[area]!.map(({ to }) => to).sort());
    // Gates stand in world metres, but the table counts from the region's centre, so the centre is
    // subtracted before the two are compared.
    const { cx, cz } = regionAt(gates[0]!.x)!;
    for (const { gate, x, z } of gates) {
      const spot = GATES[area]!.find(({ to }) => to === gate)!;
      // The gate's name is in the pair so that a failure tells which one is out of place.
      expect([gate, Math.hypot(x - cx - spot.x, z - cz - spot.z) < 8]).toEqual([gate, true]);
    }
  });

  it("stops a walker where it must, and nowhere else", () => {
    expect(blocked.filter((spot) => !near(spot, 0.5))).toEqual([]);
    expect(open.filter((spot) => near(spot, 0.5))).toEqual([]);
  });

  it("lets whoever flees run straight into its post", () => {
    const { cx, cz, post } = REGIONS[area]!;
    const height = (metres: number) => heightAt(cx + post!.x + metres, cz + post!.z);
    // Distances from the post's centre, walking inward: from 11.5 m outside its radius to 9.15 m
    // within it, as 11.5 - 0.35 * 59 = -9.15.
    const steps = Array.from({ length: 60 }, (_, i) => post!.r + 11.5 - 0.35 * i);
    // Looks along x only, from both sides. A step fails if the ground rises towards the post more
    // steeply than `MAX_SLOPE`; a drop passes.
    const banks = [1, -1].flatMap((side) =>
      steps.filter((d) => height(side * (d - 0.35)) - height(side * d) > 0.35 * MAX_SLOPE),
    );
    expect(banks).toEqual([]);
  });

  it("goes without a trace", () => {
    areas.unmount(area);
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
    // Emptied cells may stay in the map, but nothing may be left in them.
    expect([...world.grid.map.values()].flat()).toEqual([]);
    expect(world.lightPool?.sources).toEqual([]);
  });
});

it.each([
  ["ermo", 6360, 24],
  ["sepulcro", 7457, -40],
] as const)("it snows round the player: %s", (area, x, z) => {
  const { world } = mountArea(area, "medio");
  world.game = { pos: { x, y: 3, z }, state: {} } as never;
  const update = makeWorldUpdate(world);
  // One second of play, in sixty frames.
  for (let i = 0; i < 60; i++) update(1 / 60, i / 60);
  expect([world.ermoSnow?.position.x, world.ermoSnow?.position.z]).toEqual([x, z]);
});
