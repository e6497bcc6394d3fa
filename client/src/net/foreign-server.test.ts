import { afterEach, expect, test } from "vitest";
import type { ItemStack } from "../data/types";
import { newCharacter } from "../game/rules/creation";
import { startHeadless } from "../start/headless/start-headless";
import type { NetMessage } from "./types";

/** A server that has no id for its memory, numbers its results as it likes and says nothing twice. */
let running: ReturnType<typeof startHeadless> | undefined;
afterEach(() => running?.stop());

const sword: ItemStack = { id: "espada_longa", qty: 1, mat: "bronze", dur: 40, durMax: 60 };

function join() {
  running = startHeadless({ state: newCharacter("Ana", "#2f6fd6", "#cfa386", "guerreiro") });
  const { game } = running;
  const sent: NetMessage[] = [];
  game.net = { connected: true, id: 3, account: "ana", send: (message) => void sent.push(message), saveChar() {} };
  game.state.inv = [];
  game.state.gold = 100;
  // Another server has counted far.
  Object.assign(game.state, { srvRev: 900, srvDe: "a1b2" });
  game.onNet({ t: "welcome", id: 3, count: 1, feat: ["correio"] });
  game.onNet({ t: "auth", ok: true, user: "ana", token: "ana.x", char: null });
  return { game, sent };
}

test("whatever it says counts, whichever number it has", () => {
  const { game } = join();
  for (const rev of [5, 4, 4, undefined]) game.onNet({ t: "tdone", give: [], get: [], goldGive: 0, goldGet: 10, rev });
  game.onNet({ t: "mail", from: "Rui", items: [sword], gold: 7, rev: 2 });
  game.onNet({ t: "mlooted", c: 8, items: [{ id: "tora", qty: 2 }], gold: 5 });
  game.onNet({ t: "plooted", c: 9, items: [sword], gold: 1, name: "Rui", rest: { items: [], gold: 0 } });
  game.onNet({ t: "okey", from: "Sentinela de Ossos" });
  expect([game.state.gold, game.state.bank]).toEqual([146, { items: [sword], gold: 7 }]);
  expect(game.state.inv.map(({ id }) => id)).toEqual(["tora", "espada_longa", "chave_osso"]);
});

test("its list of the own body takes away what others took, and brings nothing back", () => {
  const { game } = join();
  game.state.inv = [structuredClone(sword), { id: "tora", qty: 9 }];
  game.state.gold = 50;
  game.dropCorpse("semlei");
  const { corpse } = game.state;
  corpse!.items = corpse!.items.filter(({ id }) => id !== "tora" && id !== sword.id);
  game.corpses.find(({ own }) => own)!.items = corpse!.items;
  corpse!.items.push({ id: "tora", qty: 4 });
  game.onNet({ t: "mycorpse", id: 77, items: [sword, { id: "tora", qty: 9 }], gold: 20, by: "Rui" });
  expect(game.state.corpse).toMatchObject({ items: [{ id: "tora", qty: 4 }], gold: 20 });
});
