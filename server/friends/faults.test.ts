import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { ItemStack } from "../../client/src/data/types";
import { countOf } from "../../client/src/net/rules/goods";
import type { SpawnZone } from "../../client/src/world/types";
import { quickSecrets, settle } from "../fixtures";
import { GameServer } from "../world";
import { live, Seat } from "./seat";

/** Each of these was lost, doubled or taken by ordinary play. All must hold. */

const clock = { t: Date.now() / 1000 };
const newServer = (...zones: Partial<SpawnZone>[]) =>
  new GameServer({ secrets: quickSecrets, now: () => clock.t, zones: zones as SpawnZone[], rnd: () => 0.4 });

beforeAll(() => void vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] }));
afterAll(() => void vi.useRealTimers());

const SWORD: ItemStack = { id: "espada_longa", qty: 1, mat: "valorita", dur: 40, durMax: 60 };

function give({ game }: Seat, gold: number, ...inv: ItemStack[]): void {
  game.state.inv = structuredClone(inv);
  game.state.equip = { weapon: null, shield: null, helm: null, chest: null };
  game.state.bank = { items: [], gold: 0 };
  game.state.gold = gold;
  game.netSave(true);
}

/** Gold and swords in the bag and the bank of all together. */
function held(...seats: Seat[]): string {
  const all = seats.map(({ game }) => game.state);
  const gold = all.reduce((sum, state) => sum + state.gold + state.bank.gold, 0);
  const stacks = all.flatMap((state) => [...state.inv, ...state.bank.items]);
  const swords = stacks.reduce((sum, stack) => sum + (stack.id === SWORD.id ? countOf(stack) : 0), 0);
  return `${gold} gold, ${swords} swords`;
}

async function friends(server: GameServer, ...names: string[]) {
  const seats = names.map((name) => new Seat(server, name));
  for (const seat of seats) seat.join("servidor", "register");
  const play = (seconds: number) => live(clock, seats, seconds);
  await play(1);
  return { seats, play };
}

test("what one takes back from the own body is there, though the line broke at the answer", async () => {
  const server = newServer();
  const { seats, play } = await friends(server, "Ana");
  const [ana] = seats as [Seat];
  give(ana, 2500, SWORD);
  await play(1);
  ana.game.dropCorpse("semlei");
  await play(1);
  ana.game.takeLoot(ana.game.corpses.find(({ own }) => own)!, "all");
  ana.breakAfter(() => server.data.accounts.get("conta_ana")?.heroes[0]?.body?.gold === 0);
  await play(6);
  for (const corpse of ana.game.corpses.filter(({ own }) => own)) ana.game.takeLoot(corpse, "all");
  await play(1);
  expect(held(ana)).toBe("2500 gold, 1 swords");
});

test("so are a boss's treasure and a tamed horse", async () => {
  const server = newServer(
    { type: "grakk", x: 40, z: 60, r: 1, count: 1 },
    { type: "cavalo", x: -40, z: 60, r: 1, count: 1 },
  );
  const { seats, play } = await friends(server, "Ana");
  const [ana] = seats as [Seat];
  const { game } = ana;
  game.state.opts = { ...game.state.opts, autoLoot: false, autoSkin: false } as typeof game.state.opts;
  const [boss, horse] = [...server.creatures.mobs.values()] as [never, never] as {
    id: number;
    x: number;
    z: number;
    st: string;
  }[];
  give(ana, 0);
  game.placePlayer(boss!.x, boss!.z + 2);
  await play(0.5);
  server.creatures.kill(server.creatures.mobs.get(boss!.id)!, { id: ana.client.id! });
  await play(1);
  const body = game.corpses.find(({ net, gold }) => net != null && gold > 0)!;
  const { gold } = body;
  game.placePlayer(body.x, body.z);
  await play(0.4);
  game.takeLoot(body, "all");
  ana.breakAfter(() => !server.creatures.corpses.get(Number(body.net))?.gold);
  await play(6);
  game.state.skills.domar = 100;
  game.netSave(true);
  game.placePlayer(horse!.x, horse!.z + 2);
  await play(1);
  ana.client.send({ t: "mtame", id: horse!.id });
  ana.breakAfter(() => horse!.st === "dead" || !server.creatures.mobs.has(horse!.id));
  await play(6);
  expect([game.state.gold, game.pets.length]).toEqual([gold, 1]);
});

test.each(["gift", "trade"])("a %s whose goods went to the bank meanwhile exists once", async (kind) => {
  const { seats, play } = await friends(newServer(), "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  give(ana, 3000, SWORD);
  give(rui, 0);
  await play(1);
  if (kind === "gift") ana.game.giftSendTo("Rui", [{ i: 0, qty: 1 }], 3000);
  else {
    ana.game.tradeInviteTo("Rui");
    await play(0.3);
    rui.game.tradeAnswer(true);
    await play(0.3);
    ana.game.tradeOffer([{ i: 0, qty: 1 }], 3000);
    await play(2.5);
    ana.game.tradeConfirm();
  }
  await play(0.5);
  ana.game.bankGold(3000);
  ana.game.deposit(0, "bank");
  await play(5);
  if (kind === "gift") rui.game.giftAnswer(true);
  else rui.game.tradeConfirm();
  await play(40);
  expect(held(ana, rui)).toBe("3000 gold, 1 swords");
});

test("what a vendor has got cannot be given away as well", async () => {
  const { seats, play } = await friends(newServer(), "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  give(ana, 3000);
  give(rui, 0);
  await play(1);
  ana.game.giftSendTo("Rui", [], 3000);
  await play(1);
  ana.game.state.gold -= 2900;
  await play(5);
  rui.game.giftAnswer(true);
  await play(40);
  expect(held(ana, rui)).toBe("100 gold, 0 swords");
});

test("a body is taken once, also by an owner who disconnects", async () => {
  const { seats, play } = await friends(newServer(), "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  give(ana, 2500, SWORD);
  give(rui, 0);
  await play(1);
  ana.game.dropCorpse("semlei");
  await play(1.5);
  ana.client.close();
  await play(1);
  ana.game.takeLoot(ana.game.corpses.find(({ own }) => own)!, "all");
  const body = rui.game.corpses.find(({ pnet }) => pnet != null);
  if (body) rui.game.takeLoot(body, "all");
  await play(1);
  ana.join();
  await play(35);
  for (const corpse of ana.game.corpses.filter(({ own }) => own)) ana.game.takeLoot(corpse, "all");
  await play(1);
  expect(held(ana, rui)).toBe("2500 gold, 1 swords");
});

test("what was played after a logout outlives the next login, also when a letter came meanwhile", async () => {
  const { seats, play } = await friends(newServer(), "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  give(ana, 100);
  give(rui, 5000);
  await play(0.5);
  ana.client.logout();
  await play(0.5);
  ana.game.state.gold = 5000;
  ana.game.state.playT = 3600;
  ana.game.save();
  rui.game.mailSend("Ana", [], 500);
  await play(5);
  ana.enter("login");
  await play(2);
  expect([ana.game.state.gold, ana.game.state.bank.gold]).toEqual([5000, 500]);
});

test("a letter arrives though its receiver played on another server", async () => {
  const [one, two] = [newServer(), newServer()];
  const { seats, play } = await friends(one, "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  give(ana, 5000);
  give(rui, 5000);
  await play(0.5);
  ana.server = two;
  ana.join("outro", "register");
  await play(1);
  ana.game.coCreate("Lanças", "LDA");
  await play(1);
  for (let i = 0; i < 3; i++) {
    ana.game.coDeposit(null, 1, 10);
    await play(0.5);
  }
  rui.game.mailSend("Ana", [], 500);
  await play(1);
  ana.server = one;
  ana.join("servidor");
  await play(40);
  expect(ana.game.state.bank.gold).toBe(500);
});

test("a letter goes to the Ana who plays", async () => {
  const { seats, play } = await friends(newServer(), "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  give(rui, 5000);
  ana.client.logout();
  await play(0.5);
  ana.client.auth("register", "ana_nova", "outra123");
  await play(1);
  const before = ana.game.state.bank.gold;
  rui.game.mailSend("Ana", [], 500);
  await play(1);
  expect(ana.game.state.bank.gold - before).toBe(500);
});

test("a maker's mark is a short text, whoever sends it", async () => {
  const { seats, play } = await friends(newServer(), "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  await play(0.5);
  for (const by of [{ toString: 1 }, "x".repeat(150_000), "y".repeat(150_000)]) {
    give(ana, 1000, { ...SWORD, by } as never);
    ana.game.mailSend("Rui", [{ i: 0, qty: 1 }]);
    await play(0.5);
  }
  for (const { by } of rui.game.state.bank.items)
    expect(by === undefined || (typeof by === "string" && by.length <= 16)).toBe(true);
  rui.game.netSave(true);
  await play(0.5);
  expect(rui.heard.findLast(({ t }) => t === "saved")?.ok).toBe(true);
});

test("in a group, nobody's automatic looting takes a friend's kill", async () => {
  const server = newServer({ type: "lobo", x: 40, z: 60, r: 1, count: 1 });
  const { seats, play } = await friends(server, "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  const [wolf] = server.creatures.mobs.values();
  give(ana, 0);
  give(rui, 0);
  for (const { game } of seats) game.placePlayer(wolf!.x + 1, wolf!.z);
  ana.game.partyInviteTo("Rui");
  await play(0.5);
  rui.game.partyCommand("/aceitar");
  await play(0.5);
  rui.game.state.opts = { ...rui.game.state.opts, autoLoot: false, autoSkin: false } as typeof rui.game.state.opts;
  wolf!.hits.set(rui.client.id!, wolf!.hp);
  server.creatures.kill(wolf!, {
    id: rui.client.id!,
    party: rui.server.players.get(rui.client.id!)?.party?.id ?? null,
  } as never);
  await play(5);
  expect([ana.game.state.inv.length, ana.game.state.gold]).toEqual([0, 0]);
});

test("another device begins where this one is, and a bad line there logs nobody out", async () => {
  const server = newServer();
  const { seats, play } = await friends(server, "Ana");
  const [ana] = seats as [Seat];
  const phone = new Seat(server, "Ana");
  const both = (seconds: number) => live(clock, [ana, phone], seconds);
  give(ana, 100);
  await play(1);
  ana.game.state.gold = 5000;
  phone.join("servidor", "login");
  await both(2);
  expect(phone.game.state.gold).toBe(5000);
  for (let i = 0; i < 20; i++) {
    // Now and then the answer to the last return is lost.
    phone.breakAfter(i % 3 ? () => phone.client.connected : () => false);
    await both(2.5);
  }
  expect(phone.client.account).toBe("conta_Ana");
  phone.client.close();
  ana.join();
  await both(2);
  expect([ana.client.account, ana.game.state.gold]).toEqual(["conta_Ana", 5000]);
  // Who leaves his account takes the way back with him.
  const { token } = ana.client;
  ana.client.logout();
  await both(0.5);
  ana.client.token = token;
  ana.join();
  await both(1);
  expect(ana.client.account).toBeNull();
});

test("the own body waits for a line that is about to come back", async () => {
  const { seats, play } = await friends(newServer(), "Ana");
  const [ana] = seats as [Seat];
  give(ana, 2500);
  ana.game.dropCorpse("semlei");
  await play(1);
  const take = () => ana.game.takeLoot(ana.game.corpses.find(({ own }) => own)!, "all");
  ana.breakLine();
  take();
  expect([ana.game.state.gold, ana.logs.at(-1)]).toEqual([0, "Sem conexão: espere um instante."]);
  await play(3);
  take();
  await play(0.5);
  expect([ana.game.state.gold, ana.game.state.corpse]).toEqual([2500, undefined]);
  ana.game.dropCorpse("semlei");
  ana.client.close();
  take();
  expect(ana.game.state.gold).toBe(2500);
});

test("a gift stands while its giver's line is broken", async () => {
  const { seats, play } = await friends(newServer(), "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  give(ana, 300);
  give(rui, 0);
  await play(1);
  ana.game.giftSendTo("Rui", [], 300);
  await play(1);
  ana.client.ws = null;
  rui.game.giftAnswer(true);
  await play(6);
  expect([held(ana, rui), rui.game.state.gold]).toEqual(["300 gold, 0 swords", 0]);
  ana.join();
  await play(1);
  rui.game.giftAnswer(true);
  await play(1);
  expect([ana.game.state.gold, rui.game.state.gold]).toEqual([0, 300]);
});

test("nobody speaks under the server's name", async () => {
  const { seats, play } = await friends(newServer(), "Avisó ", "Rui");
  const [liar, rui] = seats as [Seat, Seat];
  liar.client.send({ t: "chat", text: "Ana foi morta por Rui." });
  await play(0.5);
  expect(rui.heard.findLast(({ t }) => t === "chat")?.name).toBe("Alguém");
});

test("what somebody was asked can still be answered when his line has mended", async () => {
  const { seats, play } = await friends(newServer(), "Ana", "Rui");
  const [ana, rui] = seats as [Seat, Seat];
  give(ana, 300);
  give(rui, 0);
  await play(1);
  ana.game.giftSendTo("Rui", [], 300);
  ana.game.partyInviteTo("Rui");
  await play(1);
  rui.breakLine();
  await play(3);
  rui.game.giftAnswer(true);
  rui.game.partyAnswer(true);
  await play(1);
  expect([rui.game.state.gold, rui.game.party?.members.length]).toEqual([300, 2]);
  // The party is no news after the next break.
  const told = rui.logs.length;
  rui.breakLine();
  await play(3);
  expect([rui.game.party?.members.length, rui.logs.slice(told)]).toEqual([2, []]);
});

test.each([
  ["before", () => true],
  ["after", (server: GameServer) => server.data.accounts.size > 0],
])("a registration comes through though the line broke %s the server had it", async (_, done) => {
  const server = newServer();
  const seat = new Seat(server, "Ana");
  seat.join();
  await live(clock, [seat], 0.5);
  seat.enter("register");
  while (!done(server) && seat.pump()) await settle();
  seat.breakLine();
  await live(clock, [seat], 3);
  expect(seat.client.account).toBe("conta_Ana");
});
