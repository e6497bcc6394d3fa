import { isRecord } from "../../base/loose";
import type { ItemStack } from "../../data/types";
import { countOf } from "./goods";
import { stack } from "./messages";

/** Goods offered from a bag: its entries by index, with quantities, and gold. Read by whoever must believe it. */

export interface OfferedGoods {
  items: { i: number; qty: number }[];
  gold: number;
}

const isCount = (value: unknown, max: number): value is number =>
  Number.isSafeInteger(value) && Number(value) >= 1 && Number(value) <= max;

/** One entry of a bag, and how many of it; null when the bag doesn't hold them. A missing quantity is all. */
export function pickFrom(bag: readonly ItemStack[], index: unknown, qty: unknown): ItemStack | null {
  const entry = Number.isInteger(index) ? stack.read(bag[index as number]) : undefined;
  if (!entry) return null;
  const held = countOf(entry);
  const wanted = qty ?? held;
  return isCount(wanted, held) ? { ...entry, qty: wanted } : null;
}

/** The stacks and the gold of an offer. Null when any of it is not there: then nothing of it counts. */
export function readOffer(
  offer: { items?: unknown; gold?: unknown } | undefined,
  bag: readonly ItemStack[],
  gold: number,
  most: number,
): { items: ItemStack[]; gold: number } | null {
  const list = offer?.items ?? [];
  const sum = offer?.gold ?? 0;
  if (!Array.isArray(list) || list.length > most) return null;
  if (!Number.isSafeInteger(sum) || Number(sum) < 0 || Number(sum) > gold) return null;
  const used = new Set<unknown>();
  const items: ItemStack[] = [];
  for (const entry of list) {
    const stack = isRecord(entry) && !used.has(entry.i) ? pickFrom(bag, entry.i, entry.qty ?? 1) : null;
    if (!stack) return null;
    used.add((entry as { i: number }).i);
    items.push(stack);
  }
  return { items, gold: Number(sum) };
}
