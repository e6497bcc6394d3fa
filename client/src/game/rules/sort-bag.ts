import { tableOf } from "../../base/table";
import { ITEMS, itemName, itemTier } from "../../data/index";
import type { ItemStack } from "../../data/types";
import { stackFor } from "./bag";

const RANK = tableOf<number>()({
  weapon: 0,
  shield: 1,
  helm: 2,
  chest: 2,
  hands: 2,
  legs: 2,
  feet: 2,
  back: 2,
  ring: 2,
  neck: 2,
  barding: 3,
  tool: 4,
  book: 4,
  potion: 5,
  bandage: 5,
  food: 6,
  throw: 7,
  ammo: 7,
  scroll: 8,
  power: 8,
  tmap: 9,
  deed: 9,
  pet: 10,
  reagent: 11,
});
const OTHERS = 12;

/** Making one is slow, comparing is not. */
let collator: Intl.Collator | null = null;

const rank = (entry: ItemStack): number => RANK[ITEMS[entry.id]?.type ?? ""] ?? OTHERS;

/** The bag with equal stacks merged, by kind, tier, name and number. Entries are copies where they merged. */
export function sorted(bag: readonly ItemStack[]): ItemStack[] {
  const merged: ItemStack[] = [];
  for (const entry of bag) {
    const like = stackFor(merged, entry);
    if (like) like.qty += entry.qty;
    else merged.push({ ...entry });
  }
  collator ??= new Intl.Collator("pt-BR");
  const { compare } = collator;
  return merged.sort(
    (a, b) =>
      rank(a) - rank(b) ||
      itemTier(b) - itemTier(a) ||
      compare(itemName(a), itemName(b)) ||
      (b.qty ?? 1) - (a.qty ?? 1),
  );
}
