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
  srvRev?: number;
}

/** A transfer of goods. Trades, gifts, consignment, mail and company chest share it. */
export interface TradeResult {
  give?: ItemStack[];
  get?: ItemStack[];
  goldGive?: number;
  goldGet?: number;
  rev?: number;
}

/** Notes the revision; false when the record has it already. A result without one is always news. */
function isNews(record: Belongings, rev: number | undefined): boolean {
  if (rev === undefined) return true;
  if (rev <= finite(record.srvRev, 0)) return false;
  record.srvRev = rev;
  return true;
}

/** Moves the goods; false when they were moved before. */
export function applyTransfer(record: Belongings, result: TradeResult): boolean {
  if (!isNews(record, result.rev)) return false;
  if (!Array.isArray(record.inv)) record.inv = [];
  for (const stack of result.give ?? []) handOver(record, stack);
  receive(record.inv, result.get ?? []);
  record.gold = Math.max(0, finite(record.gold, 0) - finite(result.goldGive, 0) + finite(result.goldGet, 0));
  return true;
}

/**
 * Goods may have been used since they were promised: a sword was struck blunt, or put on. Then the nearest of their kind
 * goes instead, from the bag and at last from the body. Nothing exists twice.
 */
function handOver(record: Belongings, stack: ItemStack): void {
  const key = goodsKey(stack);
  const alike = (entry: ItemPiece): boolean => entry.id === stack.id && entry.mat === stack.mat;
  let missing = takeOut(record.inv, countOf(stack), (entry) => goodsKey(entry) === key);
  missing = takeOut(record.inv, missing, (entry) => entry.qty !== 0 && alike(entry));
  record.inv = record.inv.filter((entry) => entry?.qty !== 0);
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
