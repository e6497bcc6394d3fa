import { isRecord } from "../../base/loose";
import { readPiece } from "../../data/pieces";
import type { ItemStack } from "../../data/types";
import {
  anything,
  type Fields,
  flag,
  id,
  type Kind,
  list,
  need,
  num,
  oneOf,
  orNull,
  type RecordOf,
  readFields,
  rec,
  text,
  whole,
  yes,
} from "./schema";

/**
 * Every message between client and server, in both directions. Both ends read by these tables, so that no number that is
 * none and no endless text gets any farther; whatever a receiver does not know, it ignores.
 *
 * Positions in metres of the world, angles in radians, times in seconds. `need` marks what a message cannot do without.
 */

export const NAME_MAX = 16;
export const CHAT_MAX = 140;
export const PROTOCOL = 2;
/** With this code a client closes a line that has fallen silent. It comes back on another one. */
export const DEAD_LINE = 4001;

const name = text(NAME_MAX);
const said = text();
/** Creatures, chests, companies. */
const title = text(40);
const colour = text(9);
const KEYS = "lobo coelho lich grul goblin espada_longa tora raio bola_de_fogo golpe_mortal desarmar all melee ?".split(
  " ",
);
/** An id of the catalogues. */
const key: Kind<string> = { ...text(40), sample: (rnd) => KEYS[Math.floor(rnd() * KEYS.length)] ?? "" };
const pos = num(-1e5, 1e5);
const gold = whole(0, 1e12);
const health = num(-1e6, 1e6);

/** Whatever else a value holds, its numbers are finite. */
const sound = (value: unknown, depth = 3): boolean =>
  typeof value === "object" && value !== null
    ? depth > 0 && Object.values(value).every((inner) => sound(inner, depth - 1))
    : typeof value !== "number" || Number.isFinite(value);

export const stack: Kind<ItemStack> = {
  read(value) {
    const piece = readPiece(value);
    // Nobody guesses how many of something were meant.
    if (!piece || (piece.qty === undefined && (value as ItemStack).qty !== undefined)) return undefined;
    return piece as ItemStack;
  },
  sample: (rnd) => ({ id: rnd() < 0.5 ? "tora" : "pocao_vida", qty: 1 + Math.floor(rnd() * 9) }),
};
const goods = list(stack, 200);

/** The looks of a person, exactly as his client sent them. */
const look = rec({ sex: text(8), hair: name, hairColor: colour, beard: anything });

/** What a client tells of its player, and hears of others. Absent fields keep their last value. */
const playerState = {
  x: pos,
  z: pos,
  r: num(-1e3, 1e3),
  hp: health,
  mhp: health,
  g: flag,
  c: flag,
  gh: flag,
  hd: flag,
  n: oneOf("b", "g", "r"),
  rp: flag,
  w: orNull(key),
  s: orNull(key),
  ti: title,
  lv: num(0, 1e3),
  ar: num(0, 1e3),
  pr: num(0, 1),
  rs: num(0, 1e3),
  eq: text(400),
  pt: list(anything, 6),
  mt: orNull(key),
};

const otherPlayer = rec({
  id: need(id),
  ...playerState,
  name,
  color: colour,
  skin: colour,
  lk: orNull(look),
  yg: flag,
  cg: text(8),
});

const snapshot = rec({
  id: need(id),
  ty: key,
  x: pos,
  z: pos,
  r: num(-1e3, 1e3),
  hp: health,
  mh: orNull(health),
  st: oneOf("d", "m", "i"),
  k: num(0),
  sp: num(0, 100),
  tg: orNull(id),
  ev: orNull(key),
  mk: orNull(flag),
});

const corpse = rec({
  id: need(id),
  mob: orNull(id),
  ty: key,
  nm: title,
  x: need(pos),
  z: need(pos),
  items: goods,
  gold,
  mine: yes,
  sk: yes,
});

const playerCorpse = rec({
  id: need(id),
  x: need(pos),
  z: need(pos),
  r: num(),
  nm: name,
  cl: colour,
  sk: colour,
  lk: orNull(look),
  items: goods,
  gold,
  crim: flag,
  sem: flag,
});

/** A transfer that the server decided. */
const transfer = { give: goods, get: goods, goldGive: gold, goldGet: gold, rev: whole() };

const side = rec({ items: goods, gold, ok: yes });
const listing = rec({ id: need(id), item: need(stack), price: need(gold), seller: name, mine: flag });
const board = { l: list(listing), max: whole(0, 1e4), fee: num(0, 100) };
const sale = { id, buyer: name, item: stack, price: gold, net: gold, fee: gold };
const letter = { from: name, items: goods, gold };
const company = rec({
  id: need(id),
  name: text(24),
  tag: text(4),
  leader: name,
  members: list(rec({ name: need(name), lead: flag, on: flag }), 100),
  max: whole(0, 1e4),
  me: flag,
});
const chest = { items: goods, gold, log: list(rec({ who: name, txt: said }), 100), cap: whole(0, 1e4) };

const account = { user: need(text(200)), pass: need(text(200)), slot: whole(0, 2), del: list(whole(0, 2), 3) };
/** Goods from the own bag. Whoever receives it reads it against the bag. */
const offer = { items: anything, gold: anything };
const shownFx = { k: need(oneOf("atk", "g", "sp", "spx")), s: key, x: pos, z: pos, tx: pos, tz: pos, y: flag };
const to = { to: need(id) };
const from = { from: need(id) };
const refusal = { err: said };
const nothing = {};

export const TO_SERVER = {
  hello: { nv: num(), name, color: colour, skin: colour, lk: orNull(look), x: pos, z: pos, back: flag, calls: flag },
  resume: { token: need(text(200)), slot: whole(0, 2), del: list(whole(0, 2), 3) },
  login: account,
  register: account,
  logout: nothing,
  save: { state: anything, now: yes },
  called: { n: need(whole()) },

  state: playerState,
  chat: { text: need(text(CHAT_MAX)) },
  fx: shownFx,
  hit: { ...to, dmg: need(num(1, 1e6)), crit: yes, sp: key, lt: flag },
  died: { by: need(id), n: oneOf("b", "g", "r") },
  pheal: { ...to, amt: need(num(1, 1e6)), s: key },

  matk: { id: need(id), dmg: need(num(1, 1e6)), k: key, crit: yes, fx: anything },
  mtame: { id: need(id) },
  mloot: { c: need(id), w: anything },
  mskin: { c: need(id) },
  ploot: { c: need(id), w: anything },
  pkill: { m: need(key) },
  gather: { x: need(pos), z: need(pos), m: need(whole(1, 100)) },
  door: { x: need(pos), z: need(pos) },

  pinvite: to,
  paccept: from,
  pdecline: from,
  pleave: nothing,
  pkick: { id: need(id) },
  pchat: { text: need(text(CHAT_MAX)) },
  pm: { to: id, toName: name, text: need(said) },

  tinvite: to,
  tanswer: { ...from, yes },
  toffer: offer,
  tok: { v: need(whole()) },
  tcancel: nothing,
  gsend: { to: id, toName: name, off: rec(offer) },
  ganswer: { id: need(id), yes },
  young_off: { why: oneOf("red", "opt") },

  clist: nothing,
  csell: { i: anything, qty: anything, price: anything },
  ctake: { id: need(id) },
  cbuy: { id: need(id), price: anything },
  mail: { to: need(name), off: rec(offer) },
  cocreate: { name: need(text(60)), tag: need(text(10)) },
  coinvite: { to: id, toName: name },
  coanswer: { id: need(id), yes },
  coleave: nothing,
  cokick: { name: need(name) },
  colead: { name: need(name) },
  cochat: { text: need(text(CHAT_MAX)) },
  cochest: nothing,
  codep: { i: anything, qty: anything, gold: anything },
  cotake: { k: anything, id: key, qty: anything, gold: anything },

  viajar: { to: need(key) },
  ossario: nothing,
  ritual: nothing,
  honor: nothing,
} as const satisfies { [type: string]: Fields };

export const TO_CLIENT = {
  welcome: { id: need(id), count: whole(), now: num(0, 1e15), feat: list(key, 50), day: num(0, 1), log: text(40) },
  call: { n: need(whole()) },
  auth: {
    ok: yes,
    user: name,
    token: text(),
    fresh: yes,
    char: anything,
    others: list(rec({ slot: need(whole(0, 2)), char: anything }), 3),
    del: list(whole(0, 2), 3),
    err: said,
    expired: yes,
    out: yes,
    blocked: yes,
  },
  saved: { ok: yes, err: said },
  kicked: { reason: said },
  cfg: { skillRate: anything, statRate: anything },

  states: { list: need(list(otherPlayer)), on: whole() },
  chat: { id, name, text: need(said) },
  join: { name: need(name) },
  leave: { name: need(name) },
  hit: { from: need(id), name, dmg: need(num(0, 1e6)), mg: flag, rs: flag, sp: key, lt: flag },
  kill: { victim: name, innocent: yes },
  fx: { id: need(id), ...shownFx },
  pheal: { from: need(id), amt: need(num(0, 1e6)), name },
  pvp_err: { ...refusal, to: id },

  party: {
    id: orNull(id),
    leader: orNull(id),
    members: list(rec({ id: need(id), name: need(name) }), 20),
    why: said,
  },
  pinvited: { ...from, name },
  party_err: refusal,
  party_info: { msg: said },
  pchat: { name, text: need(said) },
  pkill: { m: need(key), name },
  pm: { from: id, name, text: need(said), echo: yes },
  pm_err: refusal,

  tinvited: { ...from, name },
  topen: { id, with: need(id), name },
  tstate: { v: need(whole()), mine: need(side), theirs: need(side) },
  gift: { id: need(id), from: id, name, items: goods, gold },
  tdone: { gift: oneOf("got", "sent"), name, ...transfer },
  tclosed: { why: said },
  trade_err: refusal,

  mobs: { l: need(list(snapshot, 1000)), c: list(corpse) },
  mdmg: {
    id: need(id),
    hp: need(health),
    dmg: need(health),
    crit: yes,
    dot: oneOf("poison", "bleed"),
    by: orNull(id),
  },
  mstrike: { id: need(id), res: need(oneOf("miss", "riposte", "parry", "hit")), dmg: need(num(0, 1e6)), pz: flag },
  hpfix: { hp: need(health) },
  mslam: { id: need(id), x: need(pos), z: need(pos) },
  mbreath: { id: need(id), tx: need(pos), tz: need(pos) },
  mcast: { id: need(id), s: need(key), to: need(id) },
  time: { d: need(num(0, 1)) },
  mdead: { id: need(id) },
  mkill: { id, ty: need(key) },
  mtamed: { id: need(id), by: id, ty: key, x: need(pos), z: need(pos), hp: need(health), rev: whole() },
  mskinned: { c: need(id), items: goods },
  mchest: { name: title, x: need(pos), z: need(pos) },
  mlooted: { c: need(id), gone: yes, gold, items: goods, rev: whole() },
  mob_err: refusal,

  pcorpses: { l: need(list(playerCorpse)) },
  plooted: { ...transfer, c: need(id), gold, items: goods, crime: yes, name, rest: rec({ items: goods, gold }) },
  mycorpse: { ...transfer, id: need(id), exp: num(0, 1e15), items: goods, gold, by: name },
  ploot_err: refusal,

  houses: { l: need(list(rec({ id: need(id), type: key, x: pos, z: pos, ry: num(-1e3, 1e3), owner: name }))) },
  herr: refusal,
  hconflict: { owner: name },
  node: { k: need(key), c: need(num()) },
  nodes: { l: need(list(anything, 5000)) },
  young: { on: yes, why: key },
  cl: board,
  cok: { op: oneOf("sell", "take", "buy"), price: gold, ...board, ...transfer },
  cerr: refusal,
  csold: { ...sale, id: need(id), net: need(gold), rev: whole(), away: yes },
  cnews: { l: list(rec(sale)) },
  mok: { to: name, cost: gold, ...transfer },
  merr: refusal,
  mail: { ...letter, rev: whole(), away: yes },
  mnews: { l: list(rec(letter)) },
  co: { c: orNull(company), why: said },
  coinvited: { id: need(id), name: text(24), tag: text(4), from: name },
  coerr: refusal,
  cochat: { tag: text(4), name, text: need(said) },
  cochest: chest,
  cook: { op: oneOf("create", "dep", "take"), chest: rec(chest), ...transfer },

  vok: { to: need(key), cost: gold, gold, rev: whole(), kg: anything },
  verr: refusal,
  vvis: { l: list(key) },
  odoor: { left: num(0) },
  ook: { key: yes, rev: whole() },
  oerr: refusal,
  okey: { from: title, rev: whole() },
} as const satisfies { [type: string]: Fields };

/** Messages of the world events go on as they are, as long as their numbers are numbers. */
export const EVENT_TYPES: ReadonlySet<string> = new Set(
  "evstate evwarn evcancel evstart evwave evend evreward evhonor ritual_ok ev_err honor".split(" "),
);

export type ToServer = { [T in keyof typeof TO_SERVER]: RecordOf<(typeof TO_SERVER)[T]> };
export type ToClient = { [T in keyof typeof TO_CLIENT]: RecordOf<(typeof TO_CLIENT)[T]> };

/** What was read, with its type; null for what no receiver should see. */
function read<T extends { readonly [type: string]: Fields }>(
  table: T,
  message: unknown,
): { t: keyof T & string } | null {
  if (!isRecord(message) || typeof message.t !== "string" || !Object.hasOwn(table, message.t)) return null;
  const fields = readFields(table[message.t] as Fields, message);
  return fields ? { t: message.t, ...fields } : null;
}

export const readFromClient = (message: unknown) => read(TO_SERVER, message);

export function readFromServer(message: unknown): { t: string } | null {
  if (isRecord(message) && EVENT_TYPES.has(String(message.t)))
    return sound(message, 5) ? (message as { t: string }) : null;
  return read(TO_CLIENT, message);
}
