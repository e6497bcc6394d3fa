import { finite } from "../../base/numbers";
import type { Equipment, ItemPiece, ItemStack } from "../../data/types";
import { countOf, goodsKey, mergeIntoBank, receive, takeOut } from "./goods";

/**
 * What the server decided about a character's goods. Client and server apply the same functions to the same record, so
 * both arrive at the same bag. A result carries a revision, and one that was applied before moves nothing: lines break
 * between a decision and its message, and the server says again what no save has confirmed.
 */

/** The parts of a character that change hands. A record from outside may lack any of them. */
export interface Belongings {
  inv: ItemStack[];
  equip?: Equipment;
  gold: number;
  bank?: { items: ItemStack[]; gold: number };
  consign?: unknown;
  /** The body in a lawless place. */
  corpse?: { items: ItemStack[]; gold: number };
  srvRev?: number;
  /** Whose numbers `srvRev` counts; "" for a server that numbers its results, but tells none twice. */
  srvDe?: string;
}

/** A transfer of goods. Trades, gifts, consignment, mail and company chest share it. */
export interface TradeResult {
  give?: ItemStack[];
  get?: ItemStack[];
  goldGive?: number;
  goldGet?: number;
  rev?: number;
  /** Somebody took it from the body. */
  by?: string;
}

/** Notes the revision; false when the record has it already. A result without one is always news. */
export function isNews(record: Belongings, rev: number | undefined): boolean {
  if (rev === undefined) return true;
  if (record.srvDe !== "" && rev <= finite(record.srvRev, 0)) return false;
  record.srvRev = rev;
  return true;
}

/** Moves the goods; false when they were moved before. */
export function applyTransfer(record: Belongings, result: TradeResult): boolean {
  if (!isNews(record, result.rev)) return false;
  if (!Array.isArray(record.inv)) record.inv = [];
  const fromBody = result.by !== undefined;
  for (const stack of result.give ?? []) handOver(record, stack, fromBody);
  receive(record.inv, result.get ?? []);
  const purses = [record, record.bank, record.corpse];
  let owed = finite(result.goldGive, 0);
  for (const purse of fromBody ? purses.reverse() : purses) {
    if (!purse) continue;
    const paid = Math.min(owed, Math.max(0, finite(purse.gold, 0)));
    purse.gold = finite(purse.gold, 0) - paid;
    owed -= paid;
  }
  record.gold = finite(record.gold, 0) + finite(result.goldGet, 0);
  return true;
}

/**
 * Goods may have been used since they were promised: a sword was struck blunt, or put on. Then the nearest of their kind
 * goes instead, from the bag and at last from the body. Nothing exists twice.
 */
function handOver(record: Belongings, stack: ItemStack, fromBody: boolean): void {
  const key = goodsKey(stack);
  const alike = (entry: ItemPiece): boolean => entry.id === stack.id && entry.mat === stack.mat;
  const lists = [record.inv, record.bank?.items ?? [], record.corpse?.items ?? []];
  if (fromBody) lists.reverse();
  let missing = countOf(stack);
  for (const list of lists) missing = takeOut(list, missing, (entry) => goodsKey(entry) === key);
  for (const list of lists) missing = takeOut(list, missing, (entry) => entry.qty !== 0 && alike(entry));
  // In place: the world's bodies share these lists.
  for (const list of lists) for (let i = list.length - 1; i >= 0; i--) if (list[i]?.qty === 0) list.splice(i, 1);
  const worn = record.equip ?? {};
  for (const slot of Object.keys(worn) as (keyof Equipment)[]) {
    const piece = worn[slot];
    if (missing <= 0) return;
    if (!piece || !alike(piece)) continue;
    worn[slot] = null;
    missing--;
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
