/*
 * Mounts the cave at two qualities and checks what stands in it, then runs the ticks by hand with
 * the player first in the cave and then far away, and at last unmounts it to see that the world's
 * lists are empty again.
 */
import { afterAll, expect, it } from "vitest";
import { AREA_LISTS } from "../../areas/area-manager";
import { COAST_POINTS } from "../../terrain/regions/coast";
import { insideGrutas } from "../../terrain/regions/grutas";
import { forgetTowns, gap, mountArea } from "../../testing";

afterAll(forgetTowns);

it.each(["baixo", "medio"] as const)(
  "the cave at quality %s shines by its fungi, and goes without a trace",
  (quality) => {
    const { world, areas, colliders } = mountArea("grutas", quality);
    expect(world.grutasFungi?.count).toBeGreaterThan(60);
    expect(world.fungusLights?.length).toBeGreaterThan(6);
    expect(world.lightPool?.sources).toEqual(expect.arrayContaining(world.fungusLights ?? []));
    // The arrival point on the coast must keep half a metre free of colliders.
    expect(colliders.filter((c) => gap(c, COAST_POINTS.grutas) < 0.5)).toEqual([]);
    expect(world.stations.map(({ id, x, z }) => [id, insideGrutas(x, z)])).toEqual([["santuario", true]]);

    const { x, z } = COAST_POINTS.grutas;
    world.game = { pos: { x, y: 0, z } } as never;
    for (const tick of world.ticks ?? []) tick(0.1, 3);
    // A burning light never falls below 0.64 of its base, well above 1 for the bases used here, so
    // this limit parts lit from unlit.
    expect(world.fungusLights?.filter(({ intensity }) => intensity > 1).length).toBeGreaterThan(1);
    world.game = { pos: { x: 0, y: 0, z: 0 } } as never;
    for (const tick of world.ticks ?? []) tick(0.1, 3);
    // Far from the cave the intensity must be exactly 0, for the daylight at the entry too, as it
    // is in the same list.
    expect(world.fungusLights?.filter(({ intensity }) => intensity > 0)).toEqual([]);

    areas.unmount("grutas");
    expect(AREA_LISTS.filter((name) => world[name]?.length)).toEqual([]);
    expect([world.grutasFungi, world.fungusLights?.length, world.lightPool?.sources.length]).toEqual([undefined, 0, 0]);
  },
);
