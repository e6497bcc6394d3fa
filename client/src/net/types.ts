import type { Object3D, Vector3 } from "three";
import type { CombatTarget } from "../combat/types";
import type { CreatureDef, ItemStack } from "../data/types";
import type { CharacterState, Notoriety } from "../game/types";
import type { AnimState, Model } from "../models/types";

/** One JSON object of a WebSocket text frame. `t` names its type; the other fields depend on it. */
export interface NetMessage {
  t: string;
  // biome-ignore lint/suspicious/noExplicitAny: what a message holds is known only to the handler of its type
  [field: string]: any;
}

/** What the running game announces on each connection. */
export interface HelloPayload {
  name: string;
  color: string;
  skin: string;
  lk: CharacterState["look"];
  x: number;
  z: number;
}

export type NetStatus = "conectando" | "conectado" | "offline" | "erro";

/** What tells the copy of a character that a device and a server had in common last. */
export interface SentCopy {
  user: string;
  playT: number;
  gold: number;
}

export interface NetClient {
  connected: boolean;
  id: number | null;
  send(message: NetMessage): void;
  /** The rest is missing in the bare clients that scripts put in place. */
  url?: string;
  account?: string | null;
  connect?(url: string, hello: HelloPayload): void;
  close?(silent?: boolean): void;
  saveChar?(state: CharacterState, force?: boolean): void;
  /** With an address, a login that has to wait is for that server alone. */
  auth?(kind: "login" | "register", user: string, pass: string, url?: string): void;
  logout?(): void;
  address?(url: string): string;
  /** Remembers the copy of a character that this device and the server have in common, and answers the current one's. */
  noteCopy?(state: Pick<CharacterState, "playT" | "gold">, account: string, slot?: number): void;
  sentCopy?(): SentCopy | null;
  /** Whether a broken line, or the account on it, is about to come back by itself. */
  returning?(): boolean;
}

/** What the client streams of its player, and receives of others. Fields that did not change are left out. */
export interface PlayerNetState {
  x?: number;
  z?: number;
  /** Facing in radians. */
  r?: number;
  hp?: number;
  mhp?: number;
  /** Gathering, casting, ghost, hidden: 0 or 1. */
  g?: 0 | 1;
  c?: 0 | 1;
  gh?: 0 | 1;
  hd?: 0 | 1;
  /** Notoriety: innocent, criminal, murderer. */
  n?: Notoriety;
  rp?: 0 | 1;
  w?: string | null;
  s?: string | null;
  ti?: string;
  lv?: number;
  ar?: number;
  pr?: number;
  rs?: number;
  /** The worn pieces as "id:material", joined by "|". */
  eq?: string;
  pt?: [type: string, x: number, z: number, facing: number, flags: number][];
  mt?: string | null;
  /** Added by the server. */
  id?: number;
  name?: string;
  color?: string;
  skin?: string;
  lk?: CharacterState["look"];
  yg?: 0 | 1;
  cg?: string;
}

/** An animal that follows another player. */
export interface RemotePet {
  type: string;
  def: CreatureDef;
  model: Model;
  pos: Vector3;
  target: Vector3;
  rotY: number;
  targetRot: number;
  anim: AnimState;
  /** It strikes. */
  atk: boolean;
}

/** Another player in view: followed, drawn and targeted like any actor. */
export interface RemotePlayer extends CombatTarget {
  id: number;
  name: string;
  color: string;
  isRemote: true;
  model: Model;
  pos: Vector3;
  target: Vector3;
  rotY: number;
  targetRot: number;
  anim: AnimState;
  hp: number;
  maxHp: number;
  ghost: boolean;
  /** Out of sight: neither drawn, nor on a map, nor a target. */
  hidden: boolean;
  n: Notoriety;
  /** Protected as a newcomer. */
  yg: boolean;
  /** Tag of the company, or empty. */
  cg: string;
  title: string;
  /** Every field heard of him so far. */
  last?: PlayerNetState;
  mount: Model | null;
  mountType: string | null;
  weapon: string | null;
  pets: RemotePet[];
  bubble: string;
  bubbleT: number;
  eq?: string;
  headPos(out: Vector3): Vector3;
  apply(entry: PlayerNetState): void;
  update(dt: number): void;
  dispose(): void;
  root?: Object3D;
}

export type PlayerId = number | string;

export interface Party {
  id: PlayerId;
  leader: PlayerId;
  members: { id: PlayerId; name: string }[];
}

/** Invitations end at a game-clock second. */
export interface PartyInvite {
  from: PlayerId;
  name: string;
  exp: number;
}
export type TradeInvite = PartyInvite;
export interface GiftInvite extends PartyInvite {
  id: PlayerId;
  /** The goods, as text. */
  list: string;
}

export interface TradeSide {
  items: ItemStack[];
  gold: number;
  ok: boolean;
}

export interface TradeSession {
  id: PlayerId;
  with: PlayerId;
  name: string;
  /** Version: every change of an offer makes a new one, and clears both confirmations. */
  v: number;
  /** As the server sees them. */
  mine: TradeSide;
  theirs: TradeSide;
  /** The own offer as last sent, by bag index. */
  draft: { items: { i: number; qty: number }[]; gold: number };
}

export interface ConsignListing {
  id: PlayerId;
  item: ItemStack;
  price: number;
  seller?: string;
  mine?: 0 | 1;
}

export interface ConsignBoard {
  l: ConsignListing[];
  max: number;
  fee: number;
}

export interface Company {
  id: PlayerId;
  name: string;
  tag: string;
  leader: string;
  members: { name: string; lead?: 0 | 1; on?: 0 | 1 }[];
  max: number;
  /** This player leads. */
  me: boolean;
}

export interface CompanyInvite {
  id: PlayerId;
  name: string;
  tag: string;
  from: string;
}

export interface CompanyChest {
  items: ItemStack[];
  gold: number;
  log: { who: string; txt: string }[];
  cap: number;
}
