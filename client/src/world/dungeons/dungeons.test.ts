/** Every dungeon as the area manager builds it, without a page. */
import { describe, expect, it } from "vitest";
import { AREA_LISTS } from "../areas/area-manager";
import { randomSpawnPoint, worldSpawnZones } from "../rules/spawn";
import { CRYPT_POINTS } from "../terrain/dungeons/crypt";
import { MASMORRA_POINTS } from "../terrain/dungeons/levels";
import { gap, mountArea } from "../testing";

const ENTRIES = {
  dungeon: CRYPT_POINTS.entry,
  covas: MASMORRA_POINTS.covas.entry,
  forja: MASMORRA_POINTS.forja.entry,
  sepulcro: MASMORRA_POINTS.sepulcro.entry,
};

describe.each(["dungeon", "covas", "forja", "sepulcro"] as const)("%s", (id) => {
  const { world, areas, colliders } = mountArea(id, "medio");

  it("has a shrine, a way up and a free place to arrive", () => {
    expect(world.stations.map((station) => station.id)).toEqual(["santuario"]);
    expect(world.interactables.filter(({ gate }) => gate)).toHaveLength(1);
    expect(colliders.filter((c) => gap(c, ENTRIES[id]) < 0.4)).toEqual([]);
  });

  it("bears no creature inside its anvils, altars and walls", () => {
    const free = (x: number, z: number) => !world.grid.any(x, z, 0.6);
    const zones = worldSpawnZones(free).filter(({ region }) => region === id);
    const born = zones.flatMap((zone) => Array.from({ length: 40 }, () => randomSpawnPoint(zone, free)));
    expect(born.filter(({ x, z }) => !free(x, z))).toEqual([]);
  });

  it("is fitted as its plan says, and goes without a trace", () => {
    const count = (kind: string) => world.masmLights?.filter(({ userData }) => userData.kind === kind).length;
    const facts = {
      dungeon: () => [world.doors?.length, world.traps?.length, world.torches?.length, world.ossDoor?.z],
      covas: () => [world.masmTorches?.length ?? 0, count("tocha")],
      forja: () => [world.masmTorches?.length ?? 0, world.lava?.length, count("lava")],
      sepulcro: () => [world.masmTorches?.length ?? 0, count("poco")],
    };
    const wanted = { dungeon: [5, 5, 34, 30], covas: [32, 32], forja: [0, 36, 12], sepulcro: [0, 2] };
    expect(facts[id]()).toEqual(wanted[id]);
    areas.unmount(id);
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
  });
});
