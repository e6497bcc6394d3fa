import { expect, test } from "vitest";
import { travelSpot } from "../client/src/data/caravan-posts";
import { CRYPT_GRATE } from "../client/src/world/terrain/dungeons/crypt";
import { Pal, playing, quickSecrets, settle } from "./fixtures";
import { GameServer } from "./world";

async function start(x: number, z: number) {
  const clock = { t: 1_800_000_000 };
  const server = new GameServer({ secrets: quickSecrets, now: () => clock.t, zones: [] });
  const pal = new Pal("Ana", [{ id: "chave_osso", qty: 1 }], 100);
  Object.assign(pal.record, { viagem: ["vila", "ash"] });
  Object.assign(pal, { x, z });
  pal.connect(server);
  const play = playing(server, clock, pal);
  await play(1);
  await play(1);
  const ask = async (message: { t: string; [field: string]: unknown }) => {
    pal.heard = [];
    pal.ask(message);
    pal.pump();
    await settle();
    pal.pump();
  };
  return { pal, play, ask };
}

test("the server grants a trip by the client's own rule", async () => {
  const { pal, ask } = await start(travelSpot("vila")!.x, travelSpot("vila")!.z);
  await ask({ t: "viajar", to: "ash" });
  expect(pal.last("vok")).toMatchObject({ to: "ash", cost: 22, gold: 78 });
  await ask({ t: "viajar", to: "ice" });
  expect([pal.last("vok"), pal.last("verr")?.err]).toEqual([undefined, expect.stringContaining("ainda não conhece")]);
});

test("the grate rises for everybody and falls on nobody", async () => {
  const { pal, play, ask } = await start(CRYPT_GRATE.x, CRYPT_GRATE.z - 2);
  await ask({ t: "ossario" });
  expect([pal.last("ook")?.key, pal.last("odoor")?.left]).toEqual([1, 60]);
  await play(61);
  expect(pal.last("odoor")?.left).toBe(60);
  pal.send({ t: "state", x: CRYPT_GRATE.x, z: CRYPT_GRATE.z + 8 });
  await play(1);
  expect(pal.last("odoor")?.left).toBe(0);
});
