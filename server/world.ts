import { groundDist } from "../client/src/base/distance";
import { isRecord } from "../client/src/base/loose";
import type { GroundPoint } from "../client/src/base/points";
import type { EventCore } from "../client/src/combat/rules/events/core";
import type { HonorLists } from "../client/src/combat/rules/events/honor";
import type { MobWorld } from "../client/src/combat/rules/mobs/world";
import type { HonorRecord } from "../client/src/combat/rules/types";
import { readFromClient } from "../client/src/net/rules/messages";
import { accountHandlers } from "./accounts";
import { bodyHandlers, tellBodies } from "./bodies";
import { type Call, callHandlers, endCalls } from "./calls";
import { companyHandlers } from "./company";
import {
  type CreatureOptions,
  creatureHandlers,
  makeCreatures,
  stepCreatures,
  tellCreatures,
  type Written,
} from "./creatures";
import { eventHandlers, makeEvents, tellEvents } from "./events";
import { fightHandlers } from "./fights";
import { heroes, heroOf } from "./lookups";
import { mailHandlers } from "./mail";
import { marketHandlers } from "./market";
import { growNodes, type Node, nodeHandlers, tellNodes } from "./nodes";
import { partyHandlers } from "./party";
import { type Secrets, scryptSecrets } from "./passwords";
import { lineEnded, presenceHandlers, tellStates, watchSleepers, welcome } from "./players";
import { decide } from "./records";
import { roadHandlers, stepGrate } from "./roads";
import { emptyData, MemoryStore, type Store } from "./store";
import { announce, CANNOT_WRITE, talkHandlers } from "./talk";
import { finish, type Gift, type Trade, tradeHandlers } from "./trade";
import type { Handler, Handlers, Hero, Line, Message, Player, Result, ServerData } from "./types";
import { doorHandlers, makeWays, tendDoors } from "./ways";
import { checkYoung, youngHandlers } from "./young";

/** Longest message but a save, in characters. */
const MESSAGE_MAX = 4096;
/** Messages of one line in a second: more are dropped, many more end the line. */
const HEARD_MAX = 100;
const FLOOD = 1000;
/** Messages that wait for a password. */
const WAITING_MAX = 50;
/** Unsent bytes above which a line is told nothing new, and above which it ends. */
const BEHIND = 64 * 1024;
const LOST = 1024 * 1024;

/** Seconds. */
const DAY = 720;
const SAVES = 2;
/** Between two tries to write when the disk is full. */
const TRIES = 5;
const TIMES = 10;
const LISTS = 5;

const HANDLERS: Handlers = {
  ...accountHandlers,
  ...callHandlers,
  ...presenceHandlers,
  ...talkHandlers,
  ...fightHandlers,
  ...partyHandlers,
  ...creatureHandlers,
  ...nodeHandlers,
  ...bodyHandlers,
  ...tradeHandlers,
  ...marketHandlers,
  ...mailHandlers,
  ...companyHandlers,
  ...youngHandlers,
  ...roadHandlers,
  ...eventHandlers,
  ...doorHandlers,
};

export interface ServerOptions extends CreatureOptions {
  /** Seconds since 1970. */
  now?: () => number;
  rnd?: () => number;
  store?: Store;
  secrets?: Secrets;
  /** Factor on how fast skills rise. */
  rate?: number;
}

/** The other end of a line: what arrives, and that it is over. */
export interface Connection {
  receive(text: string): void;
  /** `closed`: the client ended it himself. */
  gone(closed: boolean): void;
}

/**
 * The shared world, without sockets: whoever runs it hands in lines and calls `tick` ten times a second. It owns its
 * players and what is remembered of them.
 */
export class GameServer {
  readonly now: () => number;
  readonly rnd: () => number;
  readonly store: Store;
  readonly secrets: Secrets;
  readonly rate: number;
  readonly features = ["veios", "protegido", "consignacao", "correio", "companhia", "viagem", "ossario"];
  readonly data: ServerData;
  readonly ways = makeWays();
  readonly creatures: MobWorld;
  readonly events: EventCore;

  lines = new Set<Line>();
  players = new Map<number, Player>();
  /** Invitations of all kinds, each with the time of its end. */
  invites = new Map<string, number>();
  nodes = new Map<string, Node>();
  trades: Trade[] = [];
  gifts: Gift[] = [];
  calls: Call[] = [];
  /** Characters whose body lies somewhere. */
  fallen = new Set<Hero>();
  /** Deeds that no save has told of yet, the lists as they were read last, and the events as they were told last. */
  honours = new Map<Hero, HonorRecord>();
  honourLists: { at: number; lists: HonorLists } | null = null;
  eventMark = "";
  /** Creatures as text, and how often they were written. */
  written = new Map<number, Written>();
  /** When the grate of the crypts falls; 0 while it is down. */
  grateUntil = 0;
  steps = 0;
  nextPlayer = 1;
  nextParty = 1;
  nextTrade = 1;
  nextCall = 1;

  /** The last password that is to be checked. */
  hashing: Promise<unknown> = Promise.resolve();
  /** What waits until everything decided so far is safe. */
  outbox: (() => void)[] = [];
  /** Results that no client may hear of yet. */
  unsafe = new Set<Result>();
  changed = false;
  writing = false;
  /** The last try to write, when it failed. */
  failedAt = Number.NEGATIVE_INFINITY;
  savedAt = 0;
  ticks = 0;

  constructor(options: ServerOptions = {}) {
    this.now = options.now ?? (() => Date.now() / 1000);
    this.rnd = options.rnd ?? Math.random;
    this.store = options.store ?? new MemoryStore();
    this.secrets = options.secrets ?? scryptSecrets;
    this.rate = options.rate ?? 1;
    this.data = this.store.load() ?? emptyData();
    for (const hero of heroes(this)) if (hero.body) this.fallen.add(hero);
    this.creatures = makeCreatures(this, options);
    this.events = makeEvents(this);
  }

  connect(write: (text: string) => void, close: () => void, backlog: () => number = () => 0): Connection {
    const line: Line = {
      write,
      close,
      backlog,
      account: null,
      slot: 0,
      device: null,
      told: false,
      calls: false,
      refused: false,
      player: null,
      hello: null,
      waiting: null,
      endsAt: null,
      heard: 0,
      heardSince: 0,
      gone: false,
    };
    this.lines.add(line);
    return {
      receive: (text) => this.receive(line, text),
      gone: (closed) => {
        if (line.gone) return;
        line.gone = true;
        this.lines.delete(line);
        lineEnded(this, line, closed);
      },
    };
  }

  receive(line: Line, text: string): void {
    if (line.gone) return;
    const now = this.now();
    if (now - line.heardSince >= 1) {
      line.heardSince = now;
      line.heard = 0;
    }
    if (++line.heard > HEARD_MAX) {
      if (line.heard > FLOOD) line.close();
      return;
    }
    let message: unknown;
    try {
      message = JSON.parse(text);
    } catch {
      return;
    }
    if (text.length > MESSAGE_MAX && !(isRecord(message) && message.t === "save")) return;
    const read = readFromClient(message);
    if (read) this.handle(line, read);
  }

  /** One after the other, also while a password is being checked. */
  handle(line: Line, message: Message): void {
    if (line.waiting) {
      if (line.waiting.length < WAITING_MAX) line.waiting.push(message);
      return;
    }
    if (line.hello && message.t !== "resume") welcome(this, line);
    const handler = HANDLERS[message.t as keyof Handlers] as Handler<never> | undefined;
    // One player's message never ends the game of all others.
    const fail = (error: unknown): void => console.error(`${message.t}:`, error);
    let done: ReturnType<Handler<never>>;
    try {
      done = handler?.(this, line, message as never);
    } catch (error) {
      fail(error);
    }
    if (!done) {
      this.commit();
      return;
    }
    line.waiting = [];
    void done.catch(fail).then(() => {
      const { waiting } = line;
      line.waiting = null;
      this.commit();
      for (const next of waiting ?? []) if (!line.gone) this.handle(line, next);
    });
  }

  say(line: Line, message: Message): void {
    if (!line.gone) line.write(JSON.stringify(message));
  }

  tell(player: Player, message: Message): void {
    if (player.line) this.say(player.line, message);
  }

  near(player: Player, point: GroundPoint, reach: number): boolean {
    return groundDist(player.mob, point) <= reach;
  }

  tellNear(point: GroundPoint, reach: number, message: Message, but?: Player): void {
    let text: string | null = null;
    for (const player of this.players.values()) {
      if (player === but || !player.line || !this.near(player, point, reach)) continue;
      text ??= JSON.stringify(message);
      player.line.write(text);
    }
  }

  /** Whether an invitation still stands. It is used up by this. */
  takeInvite(key: string): boolean {
    const until = this.invites.get(key) ?? 0;
    this.invites.delete(key);
    return until > this.now();
  }

  isBehind(line: Line): boolean {
    const left = line.backlog();
    if (left > LOST) line.close();
    return left > BEHIND;
  }

  /** Nothing that is decided now would outlive the server. */
  get fails(): boolean {
    return this.failedAt > Number.NEGATIVE_INFINITY;
  }

  /** Something is to be remembered. */
  touch(): void {
    this.changed = true;
  }

  /** Runs something once all that has been decided so far would outlive a crash. */
  whenSafe(run: () => void): void {
    this.outbox.push(run);
    this.changed = true;
  }

  /** Moves goods. The client learns of it when it is safe: a number that a crash forgets would be given out again. */
  decide(hero: Hero, message: Message): void {
    const result = decide(hero, message);
    this.unsafe.add(result);
    this.whenSafe(() => {
      this.unsafe.delete(result);
      this.deliver(hero, result);
    });
  }

  /** Hands over what somebody found or won: numbered, when there is a record to count by. */
  hand(player: Player, message: Message): void {
    const hero = heroOf(player);
    if (hero) this.decide(hero, message);
    else this.tell(player, message);
  }

  /** Writes at once when a result waits, otherwise now and then. */
  commit(): void {
    if (!this.changed || this.writing || this.now() < this.failedAt + TRIES) return;
    if (!this.outbox.length && this.now() - this.savedAt < SAVES) return;
    const ready = this.outbox;
    this.outbox = [];
    this.changed = false;
    this.savedAt = this.now();
    const written = this.store.write(this.data);
    const done = (): void => {
      if (this.fails) announce(this, "O servidor voltou a gravar.");
      this.failedAt = Number.NEGATIVE_INFINITY;
      for (const run of ready) run();
    };
    if (!written) {
      done();
      return;
    }
    this.writing = true;
    written.then(
      () => {
        this.writing = false;
        done();
        this.commit();
      },
      (error) => {
        this.writing = false;
        this.changed = true;
        this.outbox = [...ready, ...this.outbox];
        if (!this.fails) {
          console.error(`The server's memory cannot be written, and is tried again every ${TRIES} s. ${error}`);
          announce(this, CANNOT_WRITE);
        }
        this.failedAt = this.now();
      },
    );
  }

  /** Writes everything down, for a server that ends. */
  async rest(): Promise<void> {
    while (this.writing) await new Promise((resolve) => setTimeout(resolve, 20));
    await this.store.write(this.data);
  }

  deliver(hero: Hero, result: Result): void {
    if (!hero.open.includes(result)) return;
    for (const line of this.lines) if (line.told && heroOf(line) === hero) this.sayResult(line, result);
  }

  /** `away`: whatever is news now came while its owner was away. */
  sayResult(line: Line, result: Result, away = false): void {
    const { told, ...message } = result;
    this.say(line, { ...message, ...(away && !told && { away }) });
    result.told = true;
  }

  /** Ten times a second. */
  tick(dt: number): void {
    const now = this.now();
    this.ticks++;
    this.data.day = (this.data.day + dt / DAY) % 1;
    for (const line of this.lines) {
      if (line.hello && !line.waiting && now >= line.hello.until) welcome(this, line);
      if (line.endsAt !== null && now >= line.endsAt) {
        line.endsAt = null;
        line.close();
      }
    }
    watchSleepers(this);
    endCalls(this);
    for (const trade of this.trades) finish(this, trade);
    stepCreatures(this, dt);
    stepGrate(this);
    tendDoors(this);
    tellStates(this);
    if (this.ticks % 2 === 0) tellCreatures(this);
    const each = (seconds: number): boolean => this.ticks % (seconds * 10) === 0;
    if (each(LISTS)) {
      growNodes(this);
      for (const player of this.players.values()) tellNodes(this, player);
    }
    if (this.ticks % 5 === 0) {
      tellBodies(this);
      this.events.tick();
      tellEvents(this, each(LISTS));
    }
    if (each(TIMES)) this.everyTenSeconds();
    this.commit();
  }

  everyTenSeconds(): void {
    const now = this.now();
    for (const [key, until] of this.invites) if (until <= now) this.invites.delete(key);
    for (const line of this.lines) {
      this.say(line, { t: "time", d: this.data.day });
      const hero = heroOf(line);
      if (!hero || !line.player) continue;
      hero.play += TIMES;
      checkYoung(this, line);
    }
  }
}
