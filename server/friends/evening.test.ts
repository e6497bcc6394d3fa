import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { makeRng, type Rng, randInt } from "../../client/src/base/random";
import { BANK_NPC } from "../../client/src/data/bankers";
import type { ItemPiece, ItemStack } from "../../client/src/data/types";
import { countOf } from "../../client/src/net/rules/goods";
import { COMPANY } from "../../client/src/net/rules/refusals";
import { quickSecrets } from "../fixtures";
import { heroOf } from "../lookups";
import { MemoryStore } from "../store";
import type { Hero, Message } from "../types";
import { GameServer } from "../world";
import { live, Seat } from "./seat";

/**
 * Real games at real servers: everything that moves goods, in any order, while lines break at any frame, players leave,
 * log in anew, play on without a server, at another one or at another device, and servers end. Every coin and thing is
 * counted. EVENINGS=200 plays longer; SEED=17 plays one evening again and tells its steps.
 */

const EVENINGS = Number(process.env["EVENINGS"] ?? 30);
const ONE = process.env["SEED"];

beforeAll(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] }));
afterAll(() => void vi.useRealTimers());

const THINGS = ["tora", "pocao_vida", "espada_longa"];

type Goods = readonly (ItemPiece | null | undefined)[];
const sum = (goods: Goods, id: string): number =>
  goods.reduce((all, piece) => all + (piece?.id === id ? countOf(piece) : 0), 0);

/** A server that may end at any moment, and what has come into the world and left it there. */
class Place {
  readonly url: string;
  readonly store = new MemoryStore();
  readonly clock: { t: number };
  readonly rnd: Rng;
  server: GameServer;
  paid = 0;
  found: ItemStack[] = [];

  constructor(url: string, clock: { t: number }, rnd: Rng) {
    this.url = url;
    this.clock = clock;
    this.rnd = rnd;
    this.server = this.open();
  }

  open(): GameServer {
    const { store, clock, rnd } = this;
    const server = new GameServer({ store, secrets: quickSecrets, now: () => clock.t, zones: [], rnd });
    const { decide, hand } = server;
    // Without an account there is no record to count by: whoever has left his gets nothing here.
    server.hand = (player, message) => void (heroOf(player) && hand.call(server, player, message));
    server.decide = (hero, message) => {
      this.book(message);
      decide.call(server, hero, message);
    };
    return server;
  }

  book({ t, op, cost, fee, gold, items }: Message): void {
    if (t === "mok") this.paid += Number(cost);
    else if (t === "csold") this.paid += Number(fee);
    else if (t === "cook" && op === "create") this.paid += COMPANY.create;
    else if (t === "mlooted" || t === "evreward") {
      this.paid -= Number(gold);
      this.found.push(...(items as ItemStack[]));
    }
  }

  heroOf(seat: Seat): Hero | null {
    return this.server.data.accounts.get(`conta_${seat.name}`.toLowerCase())?.heroes[0] ?? null;
  }
}

async function evening(seed: number): Promise<{ before: string; after: string; steps: string[] }> {
  const rnd = makeRng(seed);
  const clock = { t: Date.now() / 1000 };
  const home = new Place("servidor", clock, rnd);
  const away = new Place("outro", clock, rnd);
  const places = [home, away];
  const [ana, rui, lia, phone] = ["Ana", "Rui", "Lia", "Ana"].map((name) => new Seat(home.server, name)) as [
    Seat,
    Seat,
    Seat,
    Seat,
  ];
  // One of them goes on at her phone and back again; the others also visit another server.
  const devices = [ana, phone];
  let active = ana;
  const friends = () => [active, rui, lia];
  const play = (seconds: number) => live(clock, [...devices, rui, lia], seconds);

  const count = (): string => {
    const records = friends().map(({ game }) => game.state);
    const companies = places.flatMap(({ server }) => server.data.companies);
    const goods: Goods = [
      ...records.flatMap(({ inv, bank, corpse, equip }) => [
        ...inv,
        ...bank.items,
        ...(corpse?.items ?? []),
        ...Object.values(equip),
      ]),
      ...places.flatMap(({ server }) => server.data.listings.map(({ item }) => item)),
      ...companies.flatMap(({ items }) => items),
    ];
    const gold =
      records.reduce((all, { gold, bank, corpse }) => all + gold + bank.gold + (corpse?.gold ?? 0), 0) +
      companies.reduce((all, company) => all + company.gold, 0) +
      places.reduce((all, { paid }) => all + paid, 0);
    const found = places.flatMap((place) => place.found);
    return `${gold} gold, ${THINGS.map((id) => `${sum(goods, id) - sum(found, id)} ${id}`).join(", ")}`;
  };

  for (const seat of friends()) {
    seat.game.state.inv = [
      { id: "tora", qty: 30 },
      { id: "pocao_vida", qty: 9 },
      { id: "espada_longa", qty: 1, mat: "bronze", dur: 40, durMax: 60 },
    ];
    seat.game.state.equip = { weapon: null, shield: null, helm: null, chest: null };
    seat.game.state.gold = 4000;
    seat.game.placePlayer(BANK_NPC.x, BANK_NPC.z);
    seat.join(home.url, "register");
  }
  await play(1);
  const before = count();

  const pick = <T>(list: readonly T[]): T => list[randInt(0, list.length - 1, rnd)] as T;
  const steps: string[] = [];
  const DEEDS: { readonly [name: string]: (seat: Seat, other: Seat, i: number, gold: number) => unknown } = {
    gift: ({ game }, other, i, gold) => game.giftSendTo(other.name, [{ i }], gold),
    invite: ({ game }, other) => !game.trade && game.tradeInviteTo(other.name),
    letter: ({ game }, other, i, gold) => game.mailSend(other.name, [{ i }], gold),
    sell: ({ game }, _, i) => game.consignSell(i, 1, randInt(1, 90, rnd)),
    look: ({ game }) => game.consignOpen(),
    buy: ({ game }) => game.consign?.l[0] && game.consignBuy(game.consign.l[0].id, game.consign.l[0].price),
    found: ({ game }) => !game.company && game.coCreate("Lanças", "LDA"),
    store: ({ game }, _, i, gold) => game.coDeposit(i, 1, gold),
    take: ({ game }, _, __, gold) =>
      game.coChest
        ? game.coTake(game.coChest.items.length ? 0 : null, 1, Math.min(gold, game.coChest.gold))
        : game.coChestOpen(),
    bank: ({ game }) => game.bankGold(game.state.gold),
    purse: ({ game }) => game.bankGold(-game.state.bank.gold),
    safe: ({ game }, _, i) => game.state.inv[i] && game.deposit(i, "bank"),
    fall: ({ game }) => !game.state.corpse && game.dropCorpse("semlei"),
    body: ({ game }) => {
      const corpse = game.corpses.find(({ own }) => own);
      if (corpse) game.takeLoot(corpse, rnd() < 0.5 ? "all" : 0);
    },
    rob: ({ game, client }) => {
      if (!client.account) return;
      const corpse = game.corpses.find(({ pnet }) => pnet != null);
      if (corpse) game.takeLoot(corpse, rnd() < 0.5 ? "all" : 0);
    },
    hunt: ({ server, client, game }) => {
      const { creatures } = server;
      const wolf = creatures.mobs.get(creatures.spawnEvent("lobo", game.pos.x + 1, game.pos.z) ?? -1);
      if (!wolf || !client.account) return;
      const corpse = creatures.kill(wolf, { id: client.id ?? -1 });
      corpse.gold = 7;
      corpse.items = [{ id: "tora", qty: 2 }];
    },
    prize: ({ server, client }) => {
      const player = server.players.get(client.id ?? -1);
      const prize = { t: "evreward", gold: 30, items: [{ id: "pocao_vida", qty: 1 }], why: "defesa da vila" };
      if (player && heroOf(player)) server.hand(player, prize);
      server.commit();
    },
    cut: (seat) => {
      for (let frames = randInt(0, 6, rnd); frames > 0; frames--) seat.pump();
      seat.breakLine();
    },
    leave: ({ client }) => client.close(),
    logout: ({ client }) => client.logout(),
    login: (seat) => {
      if (!seat.client.connected) seat.join();
      else if (!seat.client.account) seat.enter("login");
    },
    device: (seat) => {
      if (seat !== active || !seat.client.account) return;
      active = seat === ana ? phone : ana;
      active.server = home.server;
      active.join(home.url, "login");
    },
    visit: (seat) => {
      const { srvRev = 0, corpse } = seat.game.state;
      const [here, next] = seat.client.url.endsWith(home.url) ? [home, away] : [away, home];
      const hero = here.heroOf(seat);
      // What he owes to one server he may spend at the other: his record is his word. So nothing is left open here.
      if (seat === active || corpse || hero?.body || (hero && hero.rev !== srvRev)) return;
      seat.server = next.server;
      seat.join(next.url, next.heroOf(seat) ? undefined : "register");
    },
    kill: () => {
      const place = pick(places);
      const { server } = place;
      place.server = place.open();
      for (const seat of [...devices, rui, lia]) {
        if (seat.server !== server) continue;
        seat.server = place.server;
        seat.breakLine();
      }
    },
  };
  /** What one does when a friend offers something, or stands in a trade with one. */
  const answer = ({ game }: Seat): unknown => {
    if (game.giftInvite) return game.giftAnswer(rnd() < 0.8);
    if (game.tradeInvite) return game.tradeAnswer(true);
    const items = game.state.inv.length ? [{ i: 0 }] : [];
    return game.trade && rnd() < 0.3 ? game.tradeOffer(items, randInt(0, game.state.gold, rnd)) : game.tradeConfirm();
  };
  for (let n = 0; n < 90; n++) {
    const name = pick(Object.keys(DEEDS));
    if (name === "kill" && rnd() < 0.7) continue;
    const seat = pick(friends());
    const other = pick(friends().filter((each) => each !== seat));
    const { game } = seat;
    DEEDS[name]?.(
      seat,
      other,
      randInt(0, Math.max(0, game.state.inv.length - 1), rnd),
      randInt(0, Math.min(300, game.state.gold), rnd),
    );
    steps.push(`${seat === phone ? "Ana's phone" : seat.name} ${name}`);
    if (rnd() < 0.7) await play(pick([0.1, 0.4, 2.5]));
    for (const friend of friends()) if (rnd() < 0.3) answer(friend);
    if (ONE) steps.push(count());
  }

  // Everybody hears what he has missed, and comes home.
  for (const place of [away, home]) {
    for (const seat of friends()) {
      if (place === away && (seat === active || !away.heroOf(seat))) continue;
      if (seat.server !== place.server || !seat.client.connected) {
        seat.server = place.server;
        seat.join(place.url);
      }
      await play(1);
      if (!seat.client.account) seat.enter("login");
    }
    await play(40);
    if (ONE) steps.push(`at ${place.url}: ${count()}`);
  }
  return { before, after: count(), steps };
}

test("a random evening with friends neither loses nor doubles anything", async () => {
  const faults: string[] = [];
  for (let seed = ONE ? Number(ONE) : 1; seed <= (ONE ? Number(ONE) : EVENINGS); seed++) {
    const { before, after, steps } = await evening(seed);
    if (after !== before) faults.push(`SEED=${seed}: ${before} became ${after}`);
    if (ONE) console.log(steps.join("\n"));
  }
  expect(faults).toEqual([]);
}, 1_200_000);
