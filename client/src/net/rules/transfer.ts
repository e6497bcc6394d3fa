import { isRecord } from "../../base/loose";
import { finite } from "../../base/numbers";
import type { Equipment, ItemPiece, ItemStack } from "../../data/types";
import { countOf, likeness, mergeIntoBank, receive, takeOut } from "./goods";

/**
 * What the server decided about a character's goods. Client and server apply the same functions to the same record, so
 * both arrive at the same bag. A result carries a number, and one that was applied before moves nothing: lines break
 * between a decision and its message, and the server says again what no save has confirmed.
 */

/** The parts of a character that change hands. A record from outside may lack any of them. */
export interface Belongings {
  inv: ItemStack[];
  equip?: Equipment;
  gold: number;
  bank?: { items: ItemStack[]; gold: number };
  /** The body in a lawless place. */
  corpse?: { items: ItemStack[]; gold: number };
  consign?: unknown;
  /** The last number that was applied, of the server whose memory has the id `srvDe`. */
  srvRev?: number;
  srvDe?: string;
}

/** A transfer of goods. Trades, gifts, consignment, mail, company chest and looted bodies share it. */
export interface TradeResult {
  give?: ItemStack[];
  get?: ItemStack[];
  goldGive?: number;
  goldGet?: number;
  rev?: number;
}

/** The id of a server that tells none. It says nothing twice, so all that it says counts, whatever its number. */
export const NAMELESS = "";

/** Notes the number of a result; false when the record has it already. A result without one is always news. */
export function isNews(record: Belongings, rev: number | undefined): boolean {
  if (rev === undefined) return true;
  if (record.srvDe !== NAMELESS && rev <= finite(record.srvRev, 0)) return false;
  record.srvRev = rev;
  return true;
}

/** Moves the goods; false when they were moved before. What lay in the own body is looked for there first. */
export function applyTransfer(record: Belongings, result: TradeResult, fromBody = false): boolean {
  if (!isNews(record, result.rev)) return false;
  if (!Array.isArray(record.inv)) record.inv = [];
  for (const stack of result.give ?? []) handOver(record, stack, fromBody);
  receive(record.inv, result.get ?? []);
  record.gold = Math.max(0, finite(record.gold, 0)) + finite(result.goldGet, 0);
  pay(record, finite(result.goldGive, 0), fromBody);
  return true;
}

const inOrder = <T>(places: T[], fromBody: boolean): T[] => (fromBody ? places.reverse() : places);
const listOf = (value: unknown): ItemPiece[] => (Array.isArray(value) ? value : []);

/** Goods may have gone elsewhere since they were promised: they are taken wherever the record has them. */
function handOver(record: Belongings, stack: ItemStack, fromBody: boolean): void {
  const { inv, bank, corpse } = record;
  const worn = (isRecord(record.equip) ? record.equip : {}) as Equipment;
  const bags = [listOf(inv), listOf(bank?.items), listOf(corpse?.items)];
  const [bag, ...stores] = bags;
  const places = inOrder([bag!, Object.values(worn) as ItemPiece[], ...stores], fromBody);
  let missing = countOf(stack);
  for (const like of likeness(stack)) for (const place of places) missing = takeOut(place, missing, like);
  // In place: the body that lies in the world shares its list with the record.
  for (const list of bags) for (let i = list.length - 1; i >= 0; i--) if (list[i]?.qty === 0) list.splice(i, 1);
  for (const slot of Object.keys(worn) as (keyof Equipment)[]) if (worn[slot]?.qty === 0) worn[slot] = null;
}

function pay(record: Belongings, owed: number, fromBody: boolean): void {
  for (const purse of inOrder([record, record.bank, record.corpse], fromBody)) {
    if (!isRecord(purse)) continue;
    const held = Math.max(0, finite(purse.gold, 0));
    const paid = Math.min(held, owed);
    if (paid > 0) purse.gold = held - paid;
    owed -= paid;
  }
}

function bankOf(record: Belongings): { items: ItemStack[]; gold: number } {
  record.bank ??= { items: [], gold: 0 };
  return record.bank;
}

/** A letter's goods go into the bank; false when they lie there already. */
export function applyLetter(record: Belongings, letter: { items?: ItemStack[]; gold?: number; rev?: number }): boolean {
  if (!isNews(record, letter.rev)) return false;
  const bank = bankOf(record);
  // One by one: a letter with a thing that this client does not know still brings the rest.
  for (const stack of letter.items ?? [])
    bank.items = mergeIntoBank(bank.items, [stack], Number.POSITIVE_INFINITY) ?? bank.items;
  bank.gold = finite(bank.gold, 0) + Math.max(0, finite(letter.gold, 0));
  return true;
}

/** The price of a sold offer goes into the bank, and the offer off the record. */
export function applySale(record: Belongings, sale: { id?: unknown; net?: number; rev?: number }): boolean {
  if (!isNews(record, sale.rev)) return false;
  const bank = bankOf(record);
  bank.gold = finite(bank.gold, 0) + Math.max(0, finite(sale.net, 0));
  if (Array.isArray(record.consign)) record.consign = record.consign.filter((offer) => offer?.id !== sale.id);
  return true;
}

/** Messages about what somebody finds, wins or tames. Their handlers hand it out; here it is only goods for the bag. */
export const FINDS: ReadonlySet<string> = new Set(["plooted", "mlooted", "mtamed", "evreward", "okey"]);

interface Found {
  items?: ItemStack[];
  gold?: number;
}

/** Any numbered message of a server, applied to a record. */
export function applyResult(record: Belongings, t: string, result: TradeResult & Found): boolean {
  if (t === "mail") return applyLetter(record, result);
  if (t === "csold") return applySale(record, result);
  if (!FINDS.has(t)) return applyTransfer(record, result, t === "mycorpse");
  const { items, gold, give, goldGive, rev } = result;
  return applyTransfer(record, { give, goldGive, get: items, goldGet: gold, rev }, true);
}
