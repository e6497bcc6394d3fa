import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { makeRng, randInt } from "../../client/src/base/random";
import { BANK_NPC } from "../../client/src/data/bankers";
import type { ItemPiece } from "../../client/src/data/types";
import { countOf } from "../../client/src/net/rules/goods";
import { COMPANY } from "../../client/src/net/rules/refusals";
import { quickSecrets } from "../fixtures";
import { MemoryStore } from "../store";
import { GameServer } from "../world";
import { live, Seat } from "./seat";

/**
 * Real games at a real server: everything that moves goods, in any order, while lines break at any frame, players leave,
 * log in anew and play on without a server, and the server itself ends. Every coin and thing is counted.
 * EVENINGS=200 plays longer; SEED=17 plays one evening again and tells its steps.
 */

const EVENINGS = Number(process.env["EVENINGS"] ?? 30);
const ONE = process.env["SEED"];

beforeAll(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] }));
afterAll(() => void vi.useRealTimers());

const THINGS = ["tora", "pocao_vida", "espada_longa"];

async function evening(seed: number): Promise<{ before: string; after: string; steps: string[] }> {
  const rnd = makeRng(seed);
  const clock = { t: Date.now() / 1000 };
  const store = new MemoryStore();
  let fees = 0;
  const open = (): GameServer => {
    const server = new GameServer({ store, secrets: quickSecrets, now: () => clock.t, zones: [], rnd });
    const { decide } = server;
    server.decide = (hero, message) => {
      const { t, op, cost, fee } = message;
      fees +=
        t === "mok" ? Number(cost) : t === "csold" ? Number(fee) : t === "cook" && op === "create" ? COMPANY.create : 0;
      decide.call(server, hero, message);
    };
    return server;
  };
  let server = open();
  const seats = ["Ana", "Rui", "Lia"].map((name) => new Seat(server, name));
  const play = (seconds: number) => live(clock, seats, seconds);

  const count = (): string => {
    const records = seats.map(({ game }) => game.state);
    const goods: (ItemPiece | null | undefined)[] = [
      ...records.flatMap(({ inv, bank, corpse, equip }) => [
        ...inv,
        ...bank.items,
        ...(corpse?.items ?? []),
        ...Object.values(equip),
      ]),
      ...server.data.listings.map(({ item }) => item),
      ...server.data.companies.flatMap(({ items }) => items),
    ];
    const gold =
      records.reduce((sum, { gold, bank, corpse }) => sum + gold + bank.gold + (corpse?.gold ?? 0), fees) +
      server.data.companies.reduce((sum, company) => sum + company.gold, 0);
    const sum = (id: string) => goods.reduce((all, piece) => all + (piece?.id === id ? countOf(piece) : 0), 0);
    return `${gold} gold, ${THINGS.map((id) => `${sum(id)} ${id}`).join(", ")}`;
  };

  for (const seat of seats) {
    seat.game.state.inv = [
      { id: "tora", qty: 30 },
      { id: "pocao_vida", qty: 9 },
      { id: "espada_longa", qty: 1, mat: "bronze", dur: 40, durMax: 60 },
    ];
    seat.game.state.equip = { weapon: null, shield: null, helm: null, chest: null };
    seat.game.state.gold = 4000;
    seat.game.placePlayer(BANK_NPC.x, BANK_NPC.z);
    seat.join("servidor", `conta_${seat.name}`);
  }
  await play(1);
  const before = count();

  const pick = <T>(list: readonly T[]): T => list[randInt(0, list.length - 1, rnd)] as T;
  const steps: string[] = [];
  const DEEDS: { readonly [name: string]: (seat: Seat, other: Seat, i: number, gold: number) => unknown } = {
    gift: ({ game }, other, i, gold) => game.giftSendTo(other.name, [{ i }], gold),
    answer: ({ game }) => game.giftInvite && game.giftAnswer(rnd() < 0.8),
    invite: ({ game }, other) => !game.trade && game.tradeInviteTo(other.name),
    accept: ({ game }) => game.tradeInvite && game.tradeAnswer(true),
    offer: ({ game }, _, i, gold) => game.tradeOffer([{ i }], gold),
    confirm: ({ game }) => game.tradeConfirm(),
    confirmToo: ({ game }) => game.tradeConfirm(),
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
      // Without an account there is no record to count by.
      if (!client.account) return;
      const corpse = game.corpses.find(({ pnet }) => pnet != null);
      if (corpse) game.takeLoot(corpse, rnd() < 0.5 ? "all" : 0);
    },
    cut: (seat) => {
      for (let frames = randInt(0, 6, rnd); frames > 0; frames--) seat.pump();
      seat.breakLine();
    },
    leave: ({ client }) => client.close(),
    logout: ({ client }) => client.logout(),
    login: (seat) => {
      if (!seat.client.connected) seat.join();
      else if (!seat.client.account) seat.client.auth("login", `conta_${seat.name}`, "pavio718");
    },
    kill() {
      server = open();
      for (const seat of seats) {
        seat.server = server;
        seat.breakLine();
      }
    },
  };
  for (let n = 0; n < 80; n++) {
    const name = pick(Object.keys(DEEDS));
    if (name === "kill" && rnd() < 0.7) continue;
    const seat = pick(seats);
    const other = pick(seats.filter((each) => each !== seat));
    const { game } = seat;
    DEEDS[name]?.(
      seat,
      other,
      randInt(0, Math.max(0, game.state.inv.length - 1), rnd),
      randInt(0, Math.min(300, game.state.gold), rnd),
    );
    steps.push(`${seat.name} ${name}`);
    if (rnd() < 0.7) await play(pick([0.1, 0.4, 2.5]));
    if (ONE) steps.push(count());
  }

  // Everybody comes home, and hears what he has missed.
  for (const seat of seats) {
    if (!seat.client.connected) seat.join();
    await play(1);
    if (!seat.client.account) seat.client.auth("login", `conta_${seat.name}`, "pavio718");
  }
  await play(40);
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
}, 600_000);
