import { expect, test } from "vitest";
import { makeRng } from "../client/src/base/random";
import { Pal, playing, quickSecrets } from "./fixtures";
import { GameServer } from "./world";

test("an invasion marches in the shared world, and pays whoever defended the town", async () => {
  const clock = { t: 1_800_000_000 };
  const server = new GameServer({ secrets: quickSecrets, now: () => clock.t, zones: [], rnd: makeRng(2) });
  const pal = new Pal("Ana", [], 10);
  pal.x = 100;
  pal.connect(server);
  const play = playing(server, clock, pal);
  await play(1);
  await play(1);
  server.events.startInvasion(clock.t);
  await play(1);
  expect([pal.last("evstart"), pal.last("evstate")]).toMatchObject([{ k: "inv" }, { v: { inv: { st: "on" } } }]);
  for (let i = 0; i < 20 && !pal.last("evend"); i++) {
    for (const mob of server.creatures.mobs.values()) {
      if (mob.st === "dead") continue;
      mob.hits.set(pal.id, mob.hp);
      server.creatures.kill(mob, { id: pal.id });
    }
    await play(2);
  }
  expect(pal.last("evend")).toMatchObject({ win: true });
  expect(pal.last("evreward")).toMatchObject({ why: "defesa da vila", gold: expect.any(Number) });
  pal.heard = [];
  pal.send({ t: "honor" });
  pal.pump();
  expect(pal.last("honor")).toMatchObject({ lists: { fame: [] } });
});
