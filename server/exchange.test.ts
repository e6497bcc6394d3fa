import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { ItemStack } from "../client/src/data/types";
import type { Game } from "../client/src/game/types";
import { countOf } from "../client/src/net/rules/goods";
import { quickSecrets } from "./fixtures";
import { live as liveAll, Seat } from "./friends/seat";
import { GameServer } from "./world";

/** Two real games at one server, and lines that break wherever one wants. */

const clock = { t: 1_800_000_000 };
const server = new GameServer({ secrets: quickSecrets, now: () => clock.t, zones: [], rnd: () => 0.5 });

let ana: Seat;
let rui: Seat;

const live = (seconds: number) => liveAll(clock, [ana, rui], seconds);

beforeAll(async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  ana = new Seat(server, "Ana");
  rui = new Seat(server, "Rui");
  ana.join("servidor", "register");
  rui.join("servidor", "register");
  await live(1);
});

afterAll(() => {
  vi.useRealTimers();
});

const sword: ItemStack = { id: "espada_longa", qty: 1, mat: "bronze", dur: 40, durMax: 60 };

/** What one owns that matters here, in bag and bank. */
function owned({ state }: Game): string {
  const sum = (id: string) =>
    [...state.inv, ...state.bank.items].reduce((all, stack) => all + (stack.id === id ? countOf(stack) : 0), 0);
  return `${sum("tora")} toras, ${sum("espada_longa")} espadas, ${sum("pocao_vida")} poções, ${state.gold + state.bank.gold} ouro`;
}

async function reset(): Promise<void> {
  for (const { game } of [ana, rui]) {
    game.state.inv = [{ id: "tora", qty: 10 }, { ...sword }, { id: "pocao_vida", qty: 5 }];
    game.state.bank = { items: [], gold: 0 };
    game.state.gold = 3000;
    game.netSave(true);
  }
  server.data.listings = [];
  await live(0.3);
}

/** Each exchange is a list of steps; what cannot be done because a line broke is left out. */
const EXCHANGES: { readonly [name: string]: readonly (() => unknown)[] } = {
  trade: [
    () => ana.game.tradeInviteTo("Rui"),
    () => rui.game.tradeAnswer(true),
    () => ana.game.tradeOffer([{ i: 0, qty: 4 }, { i: 1 }], 20),
    () => rui.game.tradeOffer([{ i: 2, qty: 2 }], 50),
    () => live(2.1),
    () => ana.game.tradeConfirm(),
    () => rui.game.tradeConfirm(),
  ],
  gift: [() => ana.game.giftSendTo("Rui", [{ i: 0, qty: 3 }], 7), () => rui.game.giftAnswer(true)],
  purchase: [
    () => ana.game.consignSell(1, 1, 300),
    () => rui.game.consignOpen(),
    () => {
      const [offer] = rui.game.consign?.l ?? [];
      if (offer) rui.game.consignBuy(offer.id, offer.price);
    },
  ],
  letter: [() => ana.game.mailSend("Rui", [{ i: 0, qty: 10 }], 100)],
  chest: [() => ana.game.coDeposit(0, 5, 40), () => ana.game.coTake(0, 5, 40)],
};

/** All states that the world may be in: before and after each decision of the server. */
async function states(steps: readonly (() => unknown)[]): Promise<Set<string>> {
  const seen = new Set<string>();
  const look = () => seen.add(`${owned(ana.game)} | ${owned(rui.game)}`);
  look();
  for (const step of steps) {
    await step();
    await live(0.2);
    look();
  }
  return seen;
}

test.each(Object.entries(EXCHANGES))(
  "a line that breaks anywhere in a %s costs nobody anything",
  async (name, steps) => {
    await live(0.5);
    if (name === "chest") {
      ana.game.state.gold = 3000;
      ana.game.coCreate("Lanças de Aurora", "LDA");
      await live(0.5);
      ana.game.coChestOpen();
      await live(0.3);
    }
    await reset();
    const possible = await states(steps);
    expect(possible.size).toBeGreaterThan(1);
    let ended = 0;
    for (const victim of [ana, rui])
      for (let frame = 1; ; frame++) {
        await reset();
        victim.fuse = frame;
        for (const step of steps) {
          await step();
          await live(0.2);
        }
        const broke = victim.fuse <= 0;
        victim.fuse = Number.POSITIVE_INFINITY;
        await live(2.6);
        for (const { client } of [ana, rui]) expect([client.connected, client.account !== null]).toEqual([true, true]);
        expect([...possible], `${name}, broken after ${frame}`).toContain(`${owned(ana.game)} | ${owned(rui.game)}`);
        if (!broke) break;
        ended++;
        // Frames that only tell positions are not worth a try each.
        if (frame > 12) frame += 4;
      }
    expect(ended).toBeGreaterThan(4);
  },
  120_000,
);
