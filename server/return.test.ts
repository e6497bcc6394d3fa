import { expect, test } from "vitest";
import { Pal, playing, quickSecrets } from "./fixtures";
import { GameServer } from "./world";

test("whoever comes back soon has his place in the party and his kill; after a minute he is gone", async () => {
  const clock = { t: 1_800_000_000 };
  const zones = [{ type: "lobo", x: 100, z: 0, r: 1, count: 1 }];
  const server = new GameServer({ secrets: quickSecrets, now: () => clock.t, zones, rnd: () => 0.5 });
  const [ana, rui] = [new Pal("Ana"), new Pal("Rui")];
  const play = playing(server, clock, ana, rui);
  for (const pal of [ana, rui]) {
    pal.x = 100;
    pal.connect(server);
    await play(1);
  }
  ana.send({ t: "pinvite", to: rui.id });
  await play(0.2);
  rui.send({ t: "paccept", from: ana.id });
  await play(0.2);
  const party = () => (rui.last("party")?.members as { id: number }[] | undefined)?.map(({ id }) => id);
  expect(party()).toEqual([ana.id, rui.id]);

  const [wolf] = server.creatures.mobs.values();
  if (!wolf) throw new Error("no wolf");
  const { id } = ana;
  wolf.hits.set(id, wolf.hp);
  server.creatures.kill(wolf, { id });
  ana.cut();
  await play(5);
  ana.connect(server);
  await play(1);
  expect(ana.id).toBe(id);
  expect(party()).toEqual([id, rui.id]);
  const corpses = ana.heard.findLast(({ t, c }) => t === "mobs" && c)?.c as { id: number; mine: unknown }[];
  expect(corpses[0]?.mine).toBeTruthy();
  ana.send({ t: "mloot", c: corpses[0]?.id, w: "all" });
  await play(0.2);
  expect(ana.last("mlooted")).toBeTruthy();

  ana.cut();
  await play(62);
  expect(party()).toEqual([]);
});

test("a player who is back before the server missed him can trade again", async () => {
  const clock = { t: 1_800_000_000 };
  const server = new GameServer({ secrets: quickSecrets, now: () => clock.t, zones: [] });
  const [ana, rui] = [new Pal("Ana"), new Pal("Rui")];
  const play = playing(server, clock, ana, rui);
  for (const pal of [ana, rui]) {
    pal.connect(server);
    await play(1);
  }
  const trade = async () => {
    ana.heard = [];
    ana.send({ t: "tinvite", to: rui.id });
    await play(0.2);
    rui.send({ t: "tanswer", from: ana.id, yes: true });
    await play(0.2);
    return [ana.last("trade_err"), ana.last("topen")?.name];
  };
  expect(await trade()).toEqual([undefined, "Rui"]);

  ana.line = null; // the network is gone without a word
  ana.connect(server);
  await play(1);
  expect(rui.last("tclosed")).toBeTruthy();
  expect(await trade()).toEqual([undefined, "Rui"]);
});
