import { BAG_SLOTS, ITEMS } from "../../data/index";
import type { ItemPiece, ItemStack } from "../../data/types";

/** How goods find their place in a bag. One merge rule serves adding and asking for room. */

export type ItemMarks = Partial<Omit<ItemPiece, "id" | "qty">>;

/** The marks of a stack besides what it is and how many; null for a plain one. */
export function marksOf(stack: ItemPiece): ItemMarks | null {
  const { id: _id, qty: _qty, ...marks } = stack;
  return Object.keys(marks).length ? marks : null;
}

/** "plain" and "shop" stacks merge with their like; a stack with other marks stays by itself. */
function kindOf(id: string, marks?: ItemMarks | null): "plain" | "shop" | null {
  if (!ITEMS[id]?.stack) return null;
  if (!marks) return "plain";
  const keys = Object.keys(marks);
  if (!keys.length) return "plain";
  return keys.length === 1 && marks.loja ? "shop" : null;
}

const takes = (entry: ItemStack, id: string, kind: "plain" | "shop"): boolean =>
  entry.id === id && kindOf(id, marksOf(entry)) === kind;

/** Puts units into a bag of `limit` entries; false when some found no place. What was placed stays. */
export function putInto(
  bag: ItemStack[],
  id: string,
  qty: number,
  marks?: ItemMarks | null,
  limit: number = BAG_SLOTS,
): boolean {
  const kind = kindOf(id, marks);
  const stack = kind && bag.find((entry) => takes(entry, id, kind));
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
  const opened = new Set<string>();
  for (const item of items) {
    if (!ITEMS[item.id]) continue;
    const kind = kindOf(item.id, marksOf(item));
    if (!kind) {
      places += ITEMS[item.id]?.stack ? 1 : (item.qty ?? 1);
      continue;
    }
    const key = `${kind}|${item.id}`;
    if (opened.has(key) || bag.some((entry) => takes(entry, item.id, kind))) continue;
    opened.add(key);
    places++;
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
