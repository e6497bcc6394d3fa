import { createHash } from "node:crypto";
import type { ItemStack } from "../client/src/data/types";
import { COMPANY } from "../client/src/net/rules/refusals";
import { applyResult, type Belongings, type TradeResult } from "../client/src/net/rules/transfer";
import type { Secrets } from "./passwords";
import type { Message } from "./types";
import type { Connection, GameServer } from "./world";

/** Passwords that cost nothing, for tests that make hundreds of accounts. */
export const quickSecrets: Secrets = {
  hash: async (password, salt) => createHash("sha256").update(salt).update(password).digest("hex"),
};

export interface PalRecord extends Belongings {
  name: string;
}

/** A scripted player: a record of goods, and a line that may break with messages on their way in both directions. */
export class Pal {
  readonly name: string;
  record: PalRecord;
  token = "";
  id = -1;
  x = 0;
  z = 0;
  line: Connection | null = null;
  /** On their way to the server, and from it. */
  up: Message[] = [];
  down: Message[] = [];
  /** Everything heard since somebody emptied it. */
  heard: Message[] = [];
  /** Fees and postage so far. */
  paid = 0;

  constructor(name: string, inv: ItemStack[] = [], gold = 0) {
    this.name = name;
    this.record = { name, inv, gold, bank: { items: [], gold: 0 } };
  }

  connect(server: GameServer): void {
    this.cut();
    const line = server.connect(
      (text) => {
        if (this.line === line) this.down.push(JSON.parse(text));
      },
      () => (this.line === line ? this.cut() : line.gone(false)),
    );
    this.line = line;
    this.send({ t: "hello", nv: 2, calls: 1, name: this.name, x: this.x, z: this.z });
    if (this.token) this.send({ t: "resume", token: this.token, slot: 0 });
    else this.send({ t: "register", user: this.name, pass: "pavio718", slot: 0 });
  }

  send(message: Message): void {
    if (this.line) this.up.push(message);
  }

  /** Goods are asked for on top of the newest record. */
  ask(message: Message): void {
    this.save();
    this.send(message);
  }

  save(): void {
    this.send({ t: "save", state: structuredClone(this.record), now: true });
  }

  /** The line breaks, and what was on its way is lost. */
  cut(): void {
    const { line } = this;
    this.line = null;
    this.up = [];
    this.down = [];
    line?.gone(false);
  }

  /** Hands over what waits, at most so many messages each way. */
  pump(most = Number.POSITIVE_INFINITY): void {
    for (let i = 0; i < most && this.up.length; i++) this.line?.receive(JSON.stringify(this.up.shift()));
    for (let i = 0; i < most && this.down.length; i++) this.hear(this.down.shift() as Message);
  }

  hear(message: Message): void {
    this.heard.push(message);
    if (message.t === "welcome") this.id = Number(message.id);
    if (message.t === "call") this.ask({ t: "called", n: message.n });
    if (message.t === "auth") this.entered(message);
    else if ("rev" in message && applyResult(this.record, message.t, message as TradeResult)) {
      this.paid += paidFor(message);
      this.save();
    }
  }

  entered({ ok, token, char }: Message): void {
    if (!ok) {
      // The answer to his first registration was lost.
      this.send({ t: "login", user: this.name, pass: "pavio718", slot: 0 });
      return;
    }
    // Whoever comes back by his token has the newest record himself: nobody else plays him.
    if (!this.token && char) this.record = char as PalRecord;
    this.token = String(token);
    this.save();
  }

  last(type: string): Message | undefined {
    return this.heard.findLast(({ t }) => t === type);
  }
}

/** Gold that leaves the world with a result. */
function paidFor({ t, op, cost, fee }: Message): number {
  if (t === "cook" && op === "create") return COMPANY.create;
  return t === "mok" ? Number(cost) : t === "csold" ? Number(fee) : 0;
}

/** Lets checked passwords and written files come through. */
export const settle = (): Promise<void> => new Promise((resolve) => setImmediate(resolve));

/** Lets the world run for some seconds, with a clock of the test's own, while players listen. */
export const playing =
  (server: GameServer, clock: { t: number }, ...pals: Pal[]) =>
  async (seconds: number): Promise<void> => {
    for (let t = 0; t < seconds; t += 0.1) {
      clock.t += 0.1;
      server.tick(0.1);
      for (const pal of pals) pal.pump();
      await settle();
    }
    for (const pal of pals) pal.pump();
  };
