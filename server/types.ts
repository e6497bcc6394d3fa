import type { MobPlayer } from "../client/src/combat/rules/mobs/types";
import type { ItemStack } from "../client/src/data/types";
import type { ToServer } from "../client/src/net/rules/messages";
import type { Belongings } from "../client/src/net/rules/transfer";
import type { GameServer } from "./world";

/** The records of the development server. Times are seconds of its clock; the clock is the world's, so they outlive it. */

export interface Message {
  t: string;
  [field: string]: unknown;
}

/** One connection. Without sockets it is two functions and what they carry. */
export interface Line {
  /** Sends one text frame. */
  write(text: string): void;
  /** Ends the connection. */
  close(): void;
  /** Bytes that the other end has not taken yet. */
  backlog(): number;

  account: Account | null;
  slot: number;
  /** The tokens with which this device comes back. */
  device: Device | null;
  /** It knows its account's character: results may come. */
  told: boolean;
  /** Its client answers when it is asked for its record. */
  calls: boolean;
  /** Its last save was not taken in. */
  refused: boolean;
  /** Its person in the world, from "hello" on. */
  player: Player | null;
  /** A "hello" that still waits for its "welcome": the next message may bring an old id back. */
  hello: { message: ToServer["hello"]; until: number } | null;
  /** Messages that wait while a password is being checked; null while nothing is. */
  waiting: Message[] | null;
  /** Another device took the account over: the line ends at this time. */
  endsAt: number | null;
  /** Messages in the running second. */
  heard: number;
  heardSince: number;
  /** Set when the connection is over. */
  gone: boolean;
}

/** The fields of a player that others see, by their names on the line. */
export interface Shown {
  [field: string]: unknown;
}

/** Somebody in the world. */
export interface Player {
  id: number;
  /** Null while he sleeps: his line broke, and he may come back to the same place. */
  line: Line | null;
  sleepsSince: number;
  account: Account | null;
  slot: number;
  name: string;
  /** Everything that others are told, by field. */
  shown: Shown;
  /** The same as text, and what changed since the last step. */
  whole: string | null;
  changes: string;
  dirty: Set<string>;
  /** Last word of his client. */
  stateAt: number;
  /** As the creatures know him. */
  mob: MobPlayer & { animals: { x: number; z: number }[] };
  /** Whose entries he has whole: players, and creatures. */
  knows: Set<number>;
  knowsMobs: Set<number>;
  corpses: string;
  bodies: string;
  party: Party | null;
  /** Player id to the time of his last blow. */
  struckBy: Map<number, number>;
  /** Protected as a newcomer. */
  young: boolean;
}

export interface Party {
  id: number;
  leader: number;
  members: Player[];
}

/**
 * SHA-256 of the tokens that bring a device back: the one it used last, for its answer may have been lost, and the one
 * of that answer.
 */
export type Device = string[];

export interface Account {
  name: string;
  /** Salt and hash of the password. */
  salt: string;
  hash: string;
  /** Where it is logged in, the newest last. */
  devices: Device[];
  heroes: (Hero | null)[];
  /** Wrong passwords in a row, and until when nobody may try. */
  wrong: number;
  blockedUntil: number;
}

/** A character that an account keeps here. */
export interface Hero {
  uid: number;
  /** Of its first save. It keeps it. */
  name: string;
  /** The last accepted record, as text. */
  text: string;
  /** Number of the last result, and of the last that the record knows. */
  rev: number;
  saved: number;
  /** Results that no save has confirmed. */
  open: Result[];
  /** When it was saved last. */
  at?: number;
  /** Seconds of connected play, and whether it is no newcomer any more. */
  play: number;
  grown: boolean;
  /** The body that it left in a lawless place, as it was looted here. */
  body: Body | null;
  /** `text` with the open results applied. Made when somebody asks. */
  known?: Belongings & { [field: string]: unknown };
}

/** What the server decided about a character's goods, as its client is told. */
export interface Result extends Message {
  rev: number;
  /** Its client was told while it played. */
  told?: boolean;
}

export interface Body {
  /** The owner's own mark of it: its end in wall-clock milliseconds. */
  exp: number;
  id: number;
  x: number;
  z: number;
  rot: number;
  items: ItemStack[];
  gold: number;
  /** The owner was innocent, and it lies where there is no law. */
  crim: boolean;
  sem: boolean;
}

export interface Listing {
  id: number;
  seller: number;
  item: ItemStack;
  price: number;
}

export interface Company {
  id: string;
  name: string;
  tag: string;
  leader: number;
  members: number[];
  items: ItemStack[];
  gold: number;
  /** Newest last. */
  log: { who: string; txt: string }[];
}

/** Everything that outlives the server. */
export interface ServerData {
  next: number;
  /** Whose numbers its results have. */
  log: string;
  day: number;
  accounts: Map<string, Account>;
  listings: Listing[];
  companies: Company[];
}

export type Handler<T extends keyof ToServer> = (
  world: GameServer,
  line: Line,
  message: ToServer[T],
) => void | Promise<void>;
export type Handlers = { [T in keyof ToServer]?: Handler<T> };
