import { expect, test } from "vitest";
import { groundDist } from "../client/src/base/distance";
import type { Mob } from "../client/src/combat/rules/mobs/types";
import { cryptDoorPoints, cryptWalkable } from "../client/src/world/terrain/dungeons/crypt";
import { Pal, playing, quickSecrets } from "./fixtures";
import { GameServer } from "./world";

/** A player, and a goblin that sees far. */
async function meet(player: { x: number; z: number }, goblin: { x: number; z: number }) {
  const clock = { t: 1_800_000_000 };
  const server = new GameServer({ secrets: quickSecrets, now: () => clock.t, zones: [], rnd: () => 0.5 });
  const pal = new Pal("Ana");
  Object.assign(pal, player);
  pal.connect(server);
  const play = playing(server, clock, pal);
  await play(1);
  const mob = server.creatures.mobs.get(server.creatures.spawnEvent("goblin", goblin.x, goblin.z) ?? -1) as Mob;
  delete mob.ev;
  mob.def = { ...mob.def, aggro: 40 };
  const chase = async (seconds: number) => {
    mob.tgt = pal.id;
    mob.st = "chase";
    for (let t = 0; t < seconds; t += 1) {
      pal.send({ t: "state", ...player });
      await play(1);
    }
    return groundDist(mob, player);
  };
  return { pal, mob, play, chase };
}

test("a goblin notices nobody through the rock, and comes round the corner", async () => {
  const { mob, play, chase } = await meet({ x: 3866, z: -22 }, { x: 3878, z: -6 });
  await play(3);
  expect(mob.st).toBe("idle");
  expect(await chase(12)).toBeLessThan(3);
});

test("closed doors hide a player and keep the goblin out, until somebody opens them", async () => {
  const { x, z } = cryptDoorPoints().find((door) => cryptWalkable(door.x, door.z + 5))!;
  const { pal, mob, play, chase } = await meet({ x, z: z - 5 }, { x, z: z + 5 });
  await play(3);
  expect(mob.st).toBe("idle");
  expect(await chase(2)).toBeGreaterThan(6);
  pal.send({ t: "door", x, z });
  expect(await chase(6)).toBeLessThan(3);
});
