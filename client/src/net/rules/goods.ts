import { isRecord } from "../../base/loose";
import { finite } from "../../base/numbers";
import { BANK_SLOTS, ITEMS, itemName } from "../../data/index";
import { readPiece } from "../../data/pieces";
import type { ItemPiece, ItemStack } from "../../data/types";

/** How goods lie in a bag or a bank, and how one speaks of them. The server counts by the same functions. */

export const countOf = (stack: ItemPiece): number => Math.max(1, Math.trunc(finite(stack.qty, 1)));

const inOrder = (_: string, value: unknown): unknown =>
  isRecord(value) ? Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1))) : value;

/** Equal texts mean equal goods: all known marks but the quantity count, in any order. */
export function goodsKey(piece: ItemPiece): string {
  const { qty: _, ...marks } = readPiece(piece) ?? piece;
  return JSON.stringify(marks, inOrder);
}

const hasOnly = (stack: ItemPiece, ...fields: readonly string[]): boolean =>
  Object.entries(stack).every(([field, value]) => value === undefined || fields.includes(field));

/** "4× Tora", "Espada Longa". */
export const itemLine = (stack: ItemPiece): string => {
  const name = ITEMS[stack.id] ? itemName(stack) : "item";
  return countOf(stack) > 1 ? `${countOf(stack)}× ${name}` : name;
};

/** All goods in one line, the gold last; "" for nothing. */
export const goodsText = (items: readonly ItemPiece[] = [], gold = 0, unit = "de ouro"): string =>
  [...items.map(itemLine), ...(gold > 0 ? [`${gold} ${unit}`] : [])].join(", ");

/** What is handed over loses its blessing. */
export const unblessed = <T extends ItemPiece>({ bl: _bl, ...stack }: T): Omit<T, "bl"> => stack;

/** Adds goods that the server has moved already: they are never refused. */
export function receive(bag: ItemStack[], received: readonly ItemStack[]): void {
  for (const given of received) {
    const item = ITEMS[given.id];
    if (!item) continue;
    const stack = unblessed(given) as ItemStack;
    const qty = countOf(stack);
    if (!item.stack) for (let i = 0; i < qty; i++) bag.push({ ...stack, qty: 1 });
    else {
      const plain = hasOnly(stack, "id", "qty");
      const like = plain && bag.find((entry) => entry?.id === stack.id && hasOnly(entry, "id", "qty"));
      if (like) like.qty = countOf(like) + qty;
      else bag.push({ ...stack, qty });
    }
  }
}

/** A bank with the received goods in it; null when it has no room, or when something is no item. */
export function mergeIntoBank(
  bankItems: unknown,
  received: readonly ItemStack[],
  limit: number = BANK_SLOTS,
): ItemStack[] | null {
  const bank: ItemStack[] = Array.isArray(bankItems) ? [...bankItems] : [];
  for (const given of received) {
    const item = ITEMS[given.id];
    if (!item) return null;
    const stack = unblessed(given) as ItemStack;
    if (!item.stack) {
      for (let i = 0; i < countOf(stack); i++) bank.push({ ...stack, qty: 1 });
      continue;
    }
    const plain = hasOnly(stack, "id", "qty", "loja");
    const at = plain
      ? bank.findIndex(
          (entry) => entry?.id === stack.id && hasOnly(entry, "id", "qty", "loja") && !entry.loja === !stack.loja,
        )
      : -1;
    const like = bank[at];
    if (like) bank[at] = { ...like, qty: countOf(like) + countOf(stack) };
    else bank.push(stack);
  }
  return bank.length > limit ? null : bank;
}

/** First exactly these goods count, then the nearest of their kind: a sword gets blunt. */
export function likeness(stack: ItemPiece): ((entry: ItemPiece) => boolean)[] {
  const key = goodsKey(stack);
  return [(entry) => goodsKey(entry) === key, ({ id, mat }) => id === stack.id && mat === stack.mat];
}

/**
 * Takes goods out of a list, as far as they match; answers how many are still missing. A stack that is used up stays
 * with a quantity of 0.
 */
export function takeOut(
  list: readonly (ItemPiece | null | undefined)[],
  missing: number,
  matches: (entry: ItemPiece) => boolean,
): number {
  for (const entry of list) {
    if (missing <= 0) break;
    if (!isRecord(entry) || entry.qty === 0 || !matches(entry)) continue;
    const taken = Math.min(countOf(entry), missing);
    entry.qty = countOf(entry) - taken;
    missing -= taken;
  }
  return missing;
}

/** What is left of a list when another one says what is left at most. */
export function atMost(list: readonly ItemStack[], most: readonly ItemStack[]): ItemStack[] {
  const pool = most.map((stack) => ({ ...stack }));
  const rows = list.map((stack) => ({ stack, gone: countOf(stack), like: likeness(stack) }));
  for (const pass of [0, 1]) for (const row of rows) row.gone = takeOut(pool, row.gone, row.like[pass]!);
  return rows.flatMap(({ stack, gone }) => (countOf(stack) > gone ? [{ ...stack, qty: countOf(stack) - gone }] : []));
}
