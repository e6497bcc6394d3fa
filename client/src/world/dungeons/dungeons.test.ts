/** Every dungeon as the area manager builds it, without a page. */
import { Box3, BoxGeometry, Group, Mesh, MeshStandardMaterial, type Object3D, Vector3 } from "three";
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
  // The area is mounted once for the block, and its three tests share that world. The last one
  // unmounts it, so a test added after it would find the lists empty.
  const { world, areas, colliders } = mountArea(id, "medio");

  it("has a shrine, a way up and a free place to arrive", () => {
    expect(world.stations.map((station) => station.id)).toEqual(["santuario"]);
    expect(world.interactables.filter(({ gate }) => gate)).toHaveLength(1);
    // Comparing with an empty list, not a length, makes a failure print the colliders that stand
    // in the way.
    expect(colliders.filter((c) => gap(c, ENTRIES[id]) < 0.4)).toEqual([]);
  });

  it("bears no creature inside its anvils, altars and walls", () => {
    // One predicate serves the zones, the draws and the final check, so all three agree on a
    // margin of 0.6.
    const free = (x: number, z: number) => !world.grid.any(x, z, 0.6);
    const zones = worldSpawnZones(free).filter(({ region }) => region === id);
    const born = zones.flatMap((zone) => Array.from({ length: 40 }, () => randomSpawnPoint(zone, free)));
    expect(born.filter(({ x, z }) => !free(x, z))).toEqual([]);
  });

  it("is fitted as its plan says, and goes without a trace", () => {
    const count = (kind: string) => world.masmLights?.filter(({ userData }) => userData.kind === kind).length;
    // These are functions so that only the mounted dungeon's facts are read.
    const facts = {
      dungeon: () => [world.doors?.length, world.traps?.length, world.torches?.length, world.ossDoor?.z],
      covas: () => [world.masmTorches?.length ?? 0, count("tocha")],
      forja: () => [world.masmTorches?.length ?? 0, world.lava?.length, count("lava")],
      sepulcro: () => [world.masmTorches?.length ?? 0, count("poco")],
    };
    // In forja the numbers hang together: 36 burning cells, with a light on the first and on each
    // third after it, give 12 lights.
    const wanted = { dungeon: [5, 5, 34, 30], covas: [32, 32], forja: [0, 36, 12], sepulcro: [0, 2] };
    expect(facts[id]()).toEqual(wanted[id]);
    areas.unmount(id);
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
  });
});

/** Models of tiles begin at a corner of their cell: a door that forgets it leaves half of its passage open. */
it("hangs the crypt's doors and blades from models in the middle of their cells", () => {
  // The box is shifted by 2 on x and z, so its middle lies off the model's origin, as in a tile
  // modelled from its corner.
  const tile = (name: string): Object3D => {
    const mesh = new Mesh(new BoxGeometry(3, 3, 1).translate(2, 1.5, 2), new MeshStandardMaterial());
    const model = new Group().add(mesh);
    model.name = name;
    return model;
  };
  const kit = Object.fromEntries(["parede_reta", "porta", "placa_pressao", "pendulo"].map((n) => [n, tile(n)]));
  const { world, areas } = mountArea("dungeon", "medio", kit);
  // Five doors and five traps make ten. A trap without `mesh` is measured by its `piv`.
  const fitted = [
    ...(world.doors ?? []),
    ...(world.traps ?? []).map((trap) => ({ ...trap, mesh: trap.mesh ?? trap.piv })),
  ];
  expect(fitted).toHaveLength(10);
  for (const { mesh, x, z } of fitted) {
    // Nothing renders here, so the world matrices are brought up to date by hand before the bounds
    // are taken.
    mesh?.updateMatrixWorld(true);
    const middle = new Box3().setFromObject(mesh!).getCenter(new Vector3());
    // Height is left out; `closeTo` allows a difference below 0.005.
    expect([middle.x, middle.z]).toEqual([expect.closeTo(x), expect.closeTo(z)]);
  }
  areas.unmount("dungeon");
});
