/** The chest that each region's raiders fill again and again. */
import { randInt } from "../../base/random";
import type { ItemStack, Range } from "../../data/types";

export interface ChestLoot {
  gold: number;
  items: ItemStack[];
}

/** Character fields that hold the wall-clock time of the last looting, in milliseconds. */
export type ChestField = "bauCosta" | "bauBrenhas" | "bauDesf" | "bauVarga" | "bauErmo";

export interface RegionChest {
  /** Seconds until it is full again. */
  readonly cd: number;
  readonly field: ChestField;
  /** Why it is empty. */
  readonly phrase: string;
  readonly label: string;
  roll(random?: () => number): ChestLoot;
}

/** What a chest may hold: item, least and most, and the chance of finding it (always, when absent). */
type LootRow = readonly [id: string, min: number, max: number, chance?: number];

/** Draws in the order of the rows: for each the chance, then the count; what is certain or single draws nothing. */
const chest = (
  field: ChestField,
  label: string,
  phrase: string,
  goldRange: Range,
  rows: readonly LootRow[],
): RegionChest => ({
  cd: 600,
  field,
  phrase,
  label,
  roll(random = Math.random) {
    const gold = randInt(...goldRange, random);
    const items: ItemStack[] = [];
    for (const [id, min, max, chance] of rows) {
      if (chance !== undefined && random() >= chance) continue;
      items.push({ id, qty: min === max ? min : randInt(min, max, random) });
    }
    return { gold, items };
  },
});

const RAIDERS = "Baú dos saqueadores";
const RAIDERS_AWAY = "os saqueadores ainda não trouxeram nada novo";

export const REGION_CHESTS = {
  coast: chest(
    "bauCosta",
    RAIDERS,
    RAIDERS_AWAY,
    [40, 90],
    [
      ["bandagem", 2, 4],
      ["pocao_vida", 1, 1, 0.3],
      ["perola", 1, 1, 0.25],
      ["mapa_2", 1, 1, 0.15],
    ],
  ),
  brenhas: chest(
    "bauBrenhas",
    "Baú dos bandidos",
    "os bandidos ainda não trouxeram nada novo",
    [60, 130],
    [
      ["bandagem", 2, 4],
      ["pocao_vida", 1, 1, 0.35],
      ["mapa_2", 1, 1, 0.2],
      ["mapa_3", 1, 1, 0.08],
    ],
  ),
  desfiladeiro: chest(
    "bauDesf",
    "Baú dos salteadores",
    "os salteadores ainda não trouxeram nada novo",
    [180, 350],
    [
      ["bandagem", 3, 6],
      ["pocao_vida_maior", 1, 1, 0.35],
      ["minerio_verita", 2, 4, 0.4],
      ["mapa_4", 1, 1, 0.15],
    ],
  ),
  varga: chest(
    "bauVarga",
    RAIDERS,
    RAIDERS_AWAY,
    [80, 160],
    [
      ["bandagem", 2, 4],
      ["trigo", 2, 5],
      ["pocao_vida", 1, 1, 0.35],
      ["mapa_3", 1, 1, 0.18],
    ],
  ),
  ermo: chest(
    "bauErmo",
    "Baú dos caçadores",
    "o vento ainda não trouxe nada de volta",
    [180, 350],
    [
      ["flecha", 10, 30],
      ["couro_draconico", 1, 2, 0.4],
      ["pocao_vida_maior", 1, 1, 0.3],
      ["mapa_5", 1, 1, 0.12],
    ],
  ),
} as const satisfies { [region: string]: RegionChest };
