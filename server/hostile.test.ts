import { afterAll, expect, test, vi } from "vitest";
import { makeRng, randInt } from "../client/src/base/random";
import { newCharacter } from "../client/src/game/rules/creation";
import { TO_CLIENT, TO_SERVER } from "../client/src/net/rules/messages";
import { type Fields, sampleFields } from "../client/src/net/rules/schema";
import { startHeadless } from "../client/src/start/headless/start-headless";
import { Pal, quickSecrets, settle } from "./fixtures";
import { MemoryStore } from "./store";
import type { Message } from "./types";
import { GameServer } from "./world";

/** Messages of every type, with fields missing, exchanged or extreme. */
function* hostile(table: { readonly [type: string]: Fields }, count: number, seed: number): Generator<Message> {
  const rnd = makeRng(seed);
  const pick = <T>(list: readonly T[]): T => list[randInt(0, list.length - 1, rnd)] as T;
  const extremes = [Number.NaN, 1e308, -1e308, Number.POSITIVE_INFINITY, -0.5, null, "", "x".repeat(10_000), [], {}];
  const strange = [...extremes, "__proto__", "constructor", true, [[[[1]]]], { id: "tora", qty: -5 }, [null, 5, "a"]];
  const types = Object.keys(table);
  for (let i = 0; i < count; i++) {
    const t = pick(types);
    const message: Message = { t, ...sampleFields(table[t] as Fields, rnd) };
    const fields = Object.keys(message).filter((field) => field !== "t");
    for (const field of fields) {
      const dice = rnd();
      if (dice < 0.08) delete message[field];
      else if (dice < 0.16) message[field] = message[pick(fields)];
      else if (dice < 0.3) message[field] = pick(strange);
    }
    yield message;
  }
}

/** Where a value holds a number that is none. */
function unsound(value: unknown, path = "", seen = new Set<unknown>()): string | null {
  if (typeof value === "number") return Number.isFinite(value) ? null : path;
  if (typeof value !== "object" || value === null || seen.has(value)) return null;
  seen.add(value);
  for (const [key, inner] of value instanceof Map ? value : Object.entries(value)) {
    const found = unsound(inner, `${path}.${key}`, seen);
    if (found) return found;
  }
  return null;
}

afterAll(() => {
  vi.restoreAllMocks();
});

test("the server bears 10,000 messages of any kind", async () => {
  const clock = { t: 1_800_000_000 };
  const store = new MemoryStore();
  const error = vi.spyOn(console, "error");
  const server = new GameServer({ store, secrets: quickSecrets, now: () => clock.t, rnd: makeRng(1) });
  const pals = ["Ana", "Rui", "Lia"].map((name) => new Pal(name, [{ id: "tora", qty: 20 }], 500));
  for (const pal of pals) pal.connect(server);
  let n = 0;
  for (const message of hostile(TO_SERVER, 10_000, 5)) {
    const pal = pals[n % pals.length] as Pal;
    if (!pal.line) pal.connect(server);
    pal.line?.receive(JSON.stringify(message));
    if (n % 7 === 0) pal.pump(20);
    if (++n % 40) continue;
    clock.t += 0.5;
    server.tick(0.1);
    await settle();
  }
  for (const text of ["5", "[]", "{", '{"t":"constructor"}', '{"t":5}', "null"]) pals[0]?.line?.receive(text);
  expect(error).not.toHaveBeenCalled();
  server.touch();
  await server.rest();
  expect(unsound(server.store.load())).toBeNull();
  for (const { mob, shown } of server.players.values()) expect([unsound(mob), unsound(shown)]).toEqual([null, null]);
  for (const mob of server.creatures.mobs.values()) expect(unsound([mob.x, mob.z, mob.hp, mob.status])).toBeNull();
  const lists = [server.trades, server.gifts, server.data.listings, server.data.companies, [...server.invites]];
  expect(Math.max(...lists.map((list) => list.length))).toBeLessThan(500);
});

test("a character that nobody can write down does not end the game of the others", async () => {
  const error = vi.spyOn(console, "error").mockImplementation(() => {});
  const server = new GameServer({ secrets: quickSecrets });
  const ana = new Pal("Ana");
  ana.connect(server);
  for (let i = 0; i < 5; i++) {
    ana.pump();
    server.tick(0.1);
    await settle();
  }
  const deep = "[".repeat(90_000) + "]".repeat(90_000);
  ana.line?.receive(`{"t":"save","state":{"name":"Ana","inv":${deep}}}`);
  expect(error).toHaveBeenCalledOnce();
  ana.line?.receive('{"t":"save","state":{"name":"Ana","inv":[]}}');
  ana.pump();
  expect(ana.last("saved")?.ok).toBe(true);
  error.mockRestore();
});

test("a game bears 10,000 messages of any kind from its server", () => {
  const { game, play } = startHeadless({
    state: newCharacter("Ana", "#2f6fd6", "#cfa386", "guerreiro"),
    zones: "valley",
  });
  const sent: unknown[] = [];
  game.net = { connected: true, id: 1, account: "ana", send: (message) => void sent.push(message), saveChar() {} };
  let n = 0;
  let most = 0;
  for (const message of hostile(TO_CLIENT, 10_000, 9)) {
    most = Math.max(most, game.netMobs.size + game.remotes.size);
    // As it comes off the line: what JSON cannot say becomes null.
    game.onNet(JSON.parse(JSON.stringify(message)));
    if (++n % 25 === 0) play(0.05);
  }
  for (const odd of [5, [], null, { t: "constructor" }, { t: "__proto__" }]) game.onNet(odd as never);
  play(1);
  expect([most, sent.length].every((count) => count > 1)).toBe(true);
  expect(unsound({ ...game.state, corpse: null })).toBeNull();
  expect(Number.isFinite(game.pos.x + game.pos.y + game.pos.z)).toBe(true);
  for (const remote of game.remotes.values()) expect(unsound([remote.pos, remote.hp, remote.anim.t])).toBeNull();
  for (const { pos, hp, anim } of game.creatures) expect(unsound([pos, hp, anim.t])).toBeNull();
  expect([game.remotes.size, game.netMobs.size, game.corpses.length].every((size) => size < 100)).toBe(true);
});
