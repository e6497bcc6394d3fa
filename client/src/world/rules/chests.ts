/** The chest that each region's raiders fill again and again. */
import { randInt } from "../../base/random";
import { table } from "../../base/table";
import { type LandWith, type Named, ofLands } from "../../data/lands/lands";
import type { ChestFacts, ChestField } from "../../data/lands/types";
import type { ItemStack } from "../../data/types";

export interface ChestLoot {
  gold: number;
  items: ItemStack[];
}

export type { ChestField };

export interface RegionChest {
  /** Seconds until it is full again. */
  readonly cd: number;
  readonly field: ChestField;
  /** Why it is empty. */
  readonly phrase: string;
  readonly label: string;
  roll(random?: () => number): ChestLoot;
}

/** Draws in the order of the rows: for each the chance, then the count; what is certain or single draws nothing. */
const chest = ({ field, label, phrase, gold: range, rows }: ChestFacts): RegionChest => ({
  cd: 600,
  field,
  phrase,
  label,
  roll(random = Math.random) {
    const gold = randInt(...range, random);
    const items: ItemStack[] = [];
    for (const [id, min, max, chance] of rows) {
      if (chance !== undefined && random() >= chance) continue;
      items.push({ id, qty: min === max ? min : randInt(min, max, random) });
    }
    return { gold, items };
  },
});

/** By land. */
export const REGION_CHESTS = table<RegionChest>(ofLands((land) => land.chest && chest(land.chest))) as Named<
  LandWith<"chest">,
  RegionChest
>;
