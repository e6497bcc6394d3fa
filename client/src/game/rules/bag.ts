import { BAG_SLOTS, ITEMS } from "../../data/index";
import type { ItemPiece, ItemStack } from "../../data/types";

/** How goods find their place in a bag. One merge rule serves adding and asking for room. */

export type ItemMarks = Partial<Omit<ItemPiece, "id" | "qty">>;

/** The marks of a stack besides what it is and how many; null for a plain one. */
export function marksOf(stack: ItemPiece): ItemMarks | null {
  const { id: _id, qty: _qty, ...marks } = stack;
  return Object.keys(marks).length ? marks : null;
}

/** Whether two pieces are alike in all but their number: blessed and bought ones stay apart from what was gathered. */
export function alike(a: ItemPiece, b: ItemPiece): boolean {
  if (a.id !== b.id || !a.loja !== !b.loja) return false;
  const keys = new Set([...Object.keys(a), ...Object.keys(b)]) as Set<keyof ItemPiece>;
  for (const key of ["qty", "loja"] as const) keys.delete(key);
  for (const key of keys) if (JSON.stringify(a[key]) !== JSON.stringify(b[key])) return false;
  return true;
}

/** The stack of a bag or a bank that takes up more of a piece. */
export const stackFor = (list: readonly ItemStack[], piece: ItemPiece): ItemStack | undefined =>
  ITEMS[piece.id]?.stack ? list.find((entry) => alike(entry, piece)) : undefined;

/** Puts units into a bag of `limit` entries; false when some found no place. What was placed stays. */
export function putInto(
  bag: ItemStack[],
  id: string,
  qty: number,
  marks?: ItemMarks | null,
  limit: number = BAG_SLOTS,
): boolean {
  const stack = stackFor(bag, { ...marks, id });
  if (stack) {
    stack.qty += qty;
    return true;
  }
  const entries = ITEMS[id]?.stack ? 1 : qty;
  for (let i = 0; i < entries; i++) {
    if (bag.length >= limit) return false;
    bag.push({ id, qty: ITEMS[id]?.stack ? qty : 1, ...marks });
  }
  return true;
}

/** Whether all these goods would go into the bag once `freed` entries have left it. */
export function fits(bag: readonly ItemStack[], items: readonly ItemStack[], freed = 0): boolean {
  let places = bag.length - freed;
  const opened: ItemStack[] = [];
  for (const item of items) {
    if (!ITEMS[item.id]) continue;
    if (stackFor(bag, item) || stackFor(opened, item)) continue;
    opened.push(item);
    places += ITEMS[item.id]?.stack ? 1 : (item.qty ?? 1);
  }
  return places <= BAG_SLOTS;
}

/** Removes up to n units, from the last entry backwards. */
export function takeFrom(
  bag: ItemStack[],
  id: string,
  n: number,
  filter?: ((entry: ItemStack) => boolean) | null,
): void {
  for (let i = bag.length - 1; i >= 0 && n > 0; i--) {
    const entry = bag[i];
    if (!entry || entry.id !== id || (filter && !filter(entry))) continue;
    const taken = Math.min(n, entry.qty);
    entry.qty -= taken;
    n -= taken;
    if (entry.qty <= 0) bag.splice(i, 1);
  }
}
