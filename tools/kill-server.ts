/*
 * Plays two parts, chosen by the first argument: the parent drives the players, and a child
 * started from this same file with "serve" is the server that gets killed. Every child opens the
 * same data file, so each one goes on from what the killed one left. The players' records live in
 * the parent and outlast the kills, while listings and companies are read from the file at the
 * end. The sum of both is compared with the sum taken before the first start.
 */
import { type ChildProcess, spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync } from "node:fs";
import type { AddressInfo } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { fileURLToPath } from "node:url";
import { WebSocket, WebSocketServer } from "ws";
import { sleep } from "../client/src/base/clock";
import { makeRng, randInt } from "../client/src/base/random";
import { BANK_NPC } from "../client/src/data/bankers";
import type { ItemStack } from "../client/src/data/types";
import { countOf, goodsKey } from "../client/src/net/rules/goods";
import { Pal } from "../server/fixtures";
import { FileStore } from "../server/store";
import type { Company, Listing, Message } from "../server/types";
import { GameServer } from "../server/world";
import { readOnlyOptions } from "./lib/options";

export const HELP = `npm run kill:server: a real server process with a real file, killed at random moments while 14 players
exchange goods over real sockets. Then every coin and thing is counted.
  --kills 50        how often
  --seed 7          of its chance; a run repeats as far as timing allows`;

const GOODS: ItemStack[] = [
  { id: "tora", qty: 40 },
  { id: "pocao_vida", qty: 12 },
  { id: "espada_longa", qty: 1, mat: "bronze", dur: 70, durMax: 80 },
  { id: "adaga", qty: 1, mat: "cobre" },
];
const DULL = new Set(["mobs", "states", "time", "nodes", "evstate", "houses", "saved"]);

/**
 * Seeded in main before the first draw. The module's port is likewise set anew by startServer, so
 * a wire must open only after that.
 */
let rnd = Math.random;
let port = 0;
const pick = <T>(list: readonly T[]): T => list[randInt(0, list.length - 1, rnd)] as T;

/** The scripted player of the tests, over a real socket. */
class Wire {
  readonly pal: Pal;
  /**
   * Null means that no connection exists or is being made; the loop in main takes it as the sign
   * to open one.
   */
  ws: WebSocket | null = null;
  board: { id: number; price: number }[] = [];
  /**
   * Counts the messages that carry a "rev", for the closing report only.
   */
  done = 0;

  constructor(pal: Pal) {
    this.pal = pal;
  }

  open(): void {
    const { pal } = this;
    const ws = new WebSocket(`ws://127.0.0.1:${port}`);
    this.ws = ws;
    ws.on("error", () => {});
    ws.on("close", () => {
      // A close event can arrive after cut() or after a newer socket took over. Without this test
      // it would take the line away from the new connection.
      if (this.ws !== ws) return;
      this.ws = null;
      pal.line = null;
    });
    ws.on("open", () => {
      pal.line = { receive: (text) => ws.readyState === 1 && ws.send(text), gone() {} };
      pal.send({ t: "hello", nv: 2, calls: 1, name: pal.name, x: BANK_NPC.x, z: BANK_NPC.z });
      // The first connection registers. Once the player holds a token, later ones resume with it,
      // also at a server started after a kill.
      if (pal.token) pal.send({ t: "resume", token: pal.token, slot: 0 });
      else pal.send({ t: "register", user: pal.name, pass: "pavio718", slot: 0 });
      this.flush();
    });
    ws.on("message", (data) => {
      const message = JSON.parse(String(data)) as Message;
      if (this.ws !== ws || DULL.has(message.t)) return;
      if (message.l && (message.t === "cl" || message.t === "cok")) this.board = message.l as Wire["board"];
      if ("rev" in message) this.done++;
      pal.hear(message);
      this.flush();
    });
  }

  flush(): void {
    const { pal } = this;
    while (pal.up.length) pal.line?.receive(JSON.stringify(pal.up.shift()));
    // Keeps a long run from piling up messages: at 201 entries the first 120 go and 81 stay.
    if (pal.heard.length > 200) pal.heard.splice(0, 120);
  }

  cut(): void {
    const { ws, pal } = this;
    // Letting go of the socket first makes its close handler return early. What was still queued
    // is dropped, as with a real broken line.
    this.ws = null;
    pal.line = null;
    pal.up = [];
    ws?.terminate();
  }

  act(others: readonly Pal[]): void {
    const { pal, board } = this;
    const { record } = pal;
    if (!pal.token) return;
    // One turn in five empties the bank into purse and bag. The total stays the same, because
    // owned() counts both places.
    if (rnd() < 0.2 && record.bank) {
      record.gold += record.bank.gold;
      record.bank.gold = 0;
      record.inv.push(...record.bank.items.splice(0));
    }
    const other = pick(others);
    // At most one piece and 0 to 9 gold, whether or not the player has that much. The other player
    // may also be the player itself.
    const offer = {
      items: record.inv.length ? [{ i: randInt(0, record.inv.length - 1, rnd), qty: 1 }] : [],
      gold: randInt(0, 9, rnd),
    };
    const chest = pal.last("cochest") ?? (pal.last("cook")?.chest as { items?: ItemStack[] } | undefined);
    const held = (chest?.items as ItemStack[] | undefined)?.[0];
    const listing = board.length ? pick(board) : null;
    // One of 13 deeds is sent, built from the latest that was heard, which may be stale by now.
    // "tok" stands here twice, so it comes up in 2 of 13 turns.
    const deeds: Message[] = [
      { t: "tinvite", to: other.id },
      { t: "tanswer", from: pal.last("tinvited")?.from ?? -5, yes: true },
      { t: "toffer", ...offer },
      { t: "tok", v: pal.last("tstate")?.v ?? 0 },
      { t: "tok", v: pal.last("tstate")?.v ?? 0 },
      { t: "gsend", to: other.id, off: offer },
      { t: "ganswer", id: pal.last("gift")?.id ?? -5, yes: rnd() < 0.8 },
      { t: "csell", i: randInt(0, 5, rnd), qty: 1, price: randInt(1, 60, rnd) },
      listing ? { t: rnd() < 0.7 ? "cbuy" : "ctake", id: listing.id, price: listing.price } : { t: "clist" },
      { t: "mail", to: other.name, off: offer },
      { t: "cocreate", name: "Lanças", tag: "LDA" },
      { t: "codep", ...offer.items[0], gold: randInt(0, 20, rnd) },
      { t: "cotake", ...(held && { k: 0, id: held.id, qty: 1 }), gold: 1 },
    ];
    pal.ask(pick(deeds));
    this.flush();
  }
}

/** The process that is killed. */
async function serve(file: string): Promise<number> {
  const world = new GameServer({ store: new FileStore(file), zones: [] });
  // Port 0 lets the system choose a free one, which the parent learns from the first line printed
  // below.
  const sockets = new WebSocketServer({ port: 0, host: "127.0.0.1" });
  sockets.on("connection", (socket) => {
    const line = world.connect(
      (text) => socket.send(text),
      () => socket.close(),
    );
    socket.on("message", (data) => line.receive(String(data)));
    // Code 1006 means that the connection ended without a closing handshake, as after terminate();
    // the world is told which of the two it was.
    socket.on("close", (code) => line.gone(code !== 1006));
    socket.on("error", () => socket.terminate());
  });
  await once(sockets, "listening");
  setInterval(() => world.tick(0.1), 100);
  console.log((sockets.address() as AddressInfo).port);
  // Only SIGTERM comes this far and lets the world rest before the exit. SIGKILL cannot be caught,
  // so the file stays as it was at that moment.
  await once(process, "SIGTERM");
  await world.rest();
  process.exit(0);
}

async function startServer(file: string): Promise<ChildProcess> {
  // With "-e" there is no script name in argv: argv[1] is this file's path, and the rest, "serve"
  // and the data file, goes to main.
  const run = "import(process.argv[1]).then((tool) => tool.default(process.argv.slice(2)))";
  const args = ["-e", run, fileURLToPath(import.meta.url), "serve", file];
  const child = spawn(process.execPath, args, { stdio: ["ignore", "pipe", "inherit"] });
  // Whichever comes first: the printed port, where "41234\n" becomes 41234, or an exit, whose code
  // lands in the same place and is caught by the test of exitCode.
  const [first] = await Promise.race([once(child.stdout as NodeJS.ReadableStream, "data"), once(child, "exit")]);
  port = Number(String(first));
  if (child.exitCode !== null) throw new Error("The server did not start.");
  return child;
}

async function end(child: ChildProcess, signal: "SIGKILL" | "SIGTERM"): Promise<void> {
  // Listening starts before the kill so that the exit cannot be missed. Waiting for it keeps two
  // servers from sharing the file.
  const gone = once(child, "exit");
  child.kill(signal);
  await gone;
}

interface Kept {
  listings: Listing[];
  companies: Company[];
}

/**
 * Adds up bags, banks, listings and company chests by kind, and all gold under "gold". The lines
 * are sorted, so two equal texts mean equal holdings, wherever the things lie.
 */
function owned(pals: readonly Pal[], { listings, companies }: Pick<Kept, "listings" | "companies">): string {
  const records = pals.map(({ record }) => record);
  const sum = new Map<string, number>();
  const add = (kind: string, n: number) => sum.set(kind, (sum.get(kind) ?? 0) + n);
  for (const { inv, bank } of records)
    for (const stack of [...inv, ...(bank?.items ?? [])]) add(goodsKey(stack), countOf(stack));
  for (const stack of [...listings.map(({ item }) => item), ...companies.flatMap(({ items }) => items)])
    add(goodsKey(stack), countOf(stack));
  for (const { record, paid } of pals) add("gold", record.gold + (record.bank?.gold ?? 0) + paid);
  for (const { gold } of companies) add("gold", gold);
  return [...sum]
    .sort()
    .map(([kind, n]) => `${n} ${kind}`)
    .join("\n");
}

export default async function main(args: string[]): Promise<number> {
  if (args[0] === "serve") return serve(args[1] ?? "");
  const { kills, seed } = readOnlyOptions(args, { kills: 50, seed: 7 });
  rnd = makeRng(seed);
  const folder = mkdtempSync(join(tmpdir(), "tessmar-"));
  const data = join(folder, "world.json");
  // Each player gets a clone of the goods, since stacks in a shared list would change for all 14
  // at once.
  const wires = Array.from({ length: 14 }, (_, i) => new Wire(new Pal(`Pal${i}`, structuredClone(GOODS), 5000)));
  const pals = wires.map(({ pal }) => pal);
  const before = owned(pals, { listings: [], companies: [] });
  try {
    for (let n = 0; n < kills; n++) {
      const child = await startServer(data);
      // A server lives between 150 and 3600 ms, so a kill can fall among the first greetings or in
      // the midst of trade.
      const until = Date.now() + randInt(150, 3600, rnd);
      while (Date.now() < until) {
        // A turn does one thing per wire: connect, break off (3 in 1000) or act (about a third).
        // With 14 wires connected, that is a cut in about 24 turns.
        for (const wire of wires)
          if (!wire.ws) wire.open();
          else if (rnd() < 0.003) wire.cut();
          else if (wire.pal.line && rnd() < 0.35) wire.act(pals);
        await sleep(randInt(3, 25, rnd));
      }
      await end(child, "SIGKILL");
    }
    const last = await startServer(data);
    // Sockets of the killed server need a moment to report their close; until then they do not
    // count as gone and would not be opened again.
    await sleep(500);
    for (const wire of wires) if (!wire.ws) wire.open();
    await sleep(6000);
    for (const wire of wires) {
      // The players save once outstanding answers had six seconds to arrive, and the server gets
      // four more to take this in.
      wire.pal.save();
      wire.flush();
    }
    await sleep(4000);
    // The file is read only after this orderly end, when the world has come to rest.
    await end(last, "SIGTERM");
    const after = owned(pals, JSON.parse(readFileSync(data, "utf8")) as Kept);
    const done = wires.reduce((sum, wire) => sum + wire.done, 0);
    console.log(`${kills} kills, ${done} results told`);
    if (after === before) console.log("Every coin and thing is there once.");
    else console.log(`Before:\n${before}\nafter:\n${after}`);
    return after === before ? 0 : 1;
  } finally {
    for (const wire of wires) wire.cut();
    rmSync(folder, { recursive: true, force: true });
  }
}
