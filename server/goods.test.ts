import { expect, test } from "vitest";
import { makeRng, randInt } from "../client/src/base/random";
import { BANK_NPC } from "../client/src/data/bankers";
import type { ItemStack } from "../client/src/data/types";
import { countOf, goodsKey } from "../client/src/net/rules/goods";
import { Pal, quickSecrets, settle } from "./fixtures";
import { MemoryStore } from "./store";
import { GameServer } from "./world";

function start(store = new MemoryStore(), clock = { t: 1_800_000_000 }) {
  const server = new GameServer({ store, secrets: quickSecrets, now: () => clock.t, zones: [], rnd: makeRng(3) });
  const step = () => {
    clock.t += 0.1;
    server.tick(0.1);
  };
  return { server, clock, store, step };
}

const GOODS: ItemStack[] = [
  { id: "tora", qty: 40 },
  { id: "pocao_vida", qty: 12 },
  { id: "espada_longa", qty: 1, mat: "bronze", dur: 70, durMax: 80 },
  { id: "adaga", qty: 1, mat: "cobre" },
];

/** All goods there are, by kind; the gold under "gold". */
function count(lists: ItemStack[][], gold: number): Map<string, number> {
  const sum = new Map<string, number>([["gold", gold]]);
  for (const stack of lists.flat()) sum.set(goodsKey(stack), (sum.get(goodsKey(stack)) ?? 0) + countOf(stack));
  return new Map([...sum].sort());
}

const ownedBy = (pals: readonly Pal[], server: GameServer) =>
  count(
    [
      ...pals.flatMap(({ record }) => [record.inv, record.bank?.items ?? []]),
      ...server.data.listings.map(({ item }) => [item]),
      ...server.data.companies.map(({ items }) => items),
    ],
    pals.reduce((all, { record }) => all + record.gold + (record.bank?.gold ?? 0), 0) +
      server.data.companies.reduce((all, { gold }) => all + gold, 0),
  );

test("twenty players exchange goods over bad lines and restarts, and nothing is lost or doubled", async () => {
  const rnd = makeRng(20);
  const clock = { t: 1_800_000_000 };
  let { server, store, step } = start(undefined, clock);
  const pals = Array.from({ length: 20 }, (_, i) => new Pal(`Pal${i}`, structuredClone(GOODS), 5000));
  for (const pal of pals) {
    pal.x = BANK_NPC.x;
    pal.z = BANK_NPC.z;
  }
  const before = ownedBy(pals, server);
  const pick = <T>(list: readonly T[]): T => list[randInt(0, list.length - 1, rnd)] as T;
  const offer = (pal: Pal) => ({
    items: pal.record.inv.length ? [{ i: randInt(0, pal.record.inv.length - 1, rnd), qty: 1 }] : [],
    gold: randInt(0, 9, rnd),
  });
  const hostile = [
    { t: "toffer", items: [{ i: 0, qty: -5 }], gold: 0 },
    { t: "toffer", items: [{ i: "__proto__", qty: 1 }] },
    { t: "csell", i: 0, qty: 1e308, price: 5 },
    { t: "codep", i: 0, qty: 0, gold: -9 },
    { t: "cotake", k: 0, id: "tora", qty: 99999, gold: 1e12 },
    {
      t: "mail",
      to: "Pal1",
      off: {
        items: [
          { i: 0, qty: 1 },
          { i: 0, qty: 1 },
        ],
        gold: 0,
      },
    },
    { t: "save", state: { name: "Pal1", inv: [], srvRev: -4 } },
  ];
  const act = (pal: Pal): void => {
    const other = pick(pals);
    const trade = pal.last("topen");
    const kind = randInt(0, 13, rnd);
    if (kind === 0) pal.ask({ t: "tinvite", to: other.id });
    else if (kind === 1) pal.ask({ t: "tanswer", from: pal.last("tinvited")?.from ?? -5, yes: true });
    else if (kind === 2 && trade) pal.ask({ t: "toffer", ...offer(pal) });
    else if (kind <= 4 && trade) pal.ask({ t: "tok", v: pal.last("tstate")?.v ?? 0 });
    else if (kind === 5) pal.ask({ t: "gsend", to: other.id, off: offer(pal) });
    else if (kind === 6) pal.ask({ t: "ganswer", id: pal.last("gift")?.id ?? -5, yes: rnd() < 0.8 });
    else if (kind === 7) pal.ask({ t: "csell", i: randInt(0, 5, rnd), qty: 1, price: randInt(1, 60, rnd) });
    else if (kind === 8) {
      const listing = pick(server.data.listings);
      if (listing) pal.ask({ t: rnd() < 0.7 ? "cbuy" : "ctake", id: listing.id, price: listing.price });
    } else if (kind === 9) pal.ask({ t: "mail", to: other.name, off: offer(pal) });
    else if (kind === 10) pal.ask({ t: "cocreate", name: "Lanças", tag: "LDA" });
    else if (kind === 11) pal.ask({ t: "codep", ...offer(pal).items[0], gold: randInt(0, 20, rnd) });
    else if (kind === 12) {
      const held = server.data.companies[0]?.items[0];
      pal.ask({ t: "cotake", ...(held && { k: 0, id: held.id, qty: 1 }), gold: 1 });
    } else if (kind === 13) pal.send(pick(hostile.slice(0, 6)));
  };

  const done: { [type: string]: number } = {};
  for (let n = 0; n < 20_000; n++) {
    const pal = pick(pals);
    if (!pal.line) pal.connect(server);
    else if (rnd() < 0.01) pal.cut();
    else if (rnd() < 0.6) act(pal);
    pal.pump(randInt(0, 6, rnd));
    if (n % 20 === 0) {
      step();
      await settle();
    }
    if (n % 4000 === 3999) {
      for (const each of pals) each.cut();
      ({ server, step } = start(store, clock));
    }
    for (const each of pals) {
      for (const { t, gift } of each.heard.filter((message) => "rev" in message && message.t !== "auth"))
        done[gift ? "gift" : t] = (done[gift ? "gift" : t] ?? 0) + 1;
      if (each.heard.length > 400) each.heard.splice(0, 300);
    }
  }
  // Everybody comes back, and hears what he has missed.
  for (const pal of pals) if (!pal.line) pal.connect(server);
  for (let i = 0; i < 60; i++) {
    for (const pal of pals) pal.pump();
    step();
    await settle();
  }
  for (const kind of ["tdone", "gift", "cok", "csold", "mok", "mail", "cook"])
    expect(done[kind], kind).toBeGreaterThan(0);

  const after = ownedBy(pals, server);
  const paid = pals.reduce((sum, pal) => sum + pal.paid, 0);
  after.set("gold", (after.get("gold") ?? 0) + paid);
  expect(after).toEqual(before);
  for (const pal of pals)
    expect(server.data.accounts.get(pal.name.toLowerCase())?.heroes[0]?.open, pal.name).toEqual([]);
}, 60_000);
