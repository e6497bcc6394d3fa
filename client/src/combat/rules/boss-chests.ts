/*
 * Defines what the chests of the bosses hold and how long they stay. Each entry of the table is
 * built by `chest`, whose roll turns the written goods into stacks and gold. With the same
 * generator the same order of draws gives the same contents, so reordering goods changes the
 * results.
 */
import { type Rng, randInt } from "../../base/random";
import { table } from "../../base/table";
import { ITEMS } from "../../data/index";
import type { ItemStack, Range } from "../../data/types";
import { powerScrollIds } from "./loot";

/** The chest that opens where a dungeon's boss fell. */
export interface BossChest {
  readonly name: string;
  /** Seconds that it stays. */
  readonly ttl: number;
  roll(rnd?: Rng): { items: ItemStack[]; gold: number };
}

type Goods = readonly [item: string, least: number, most?: number];

/**
 * Read once when the module loads and shared by all rolls.
 */
const powerScrolls = powerScrollIds();

/** Draws the quantities in the order written, then the power scroll, the gold last. */
const chest = (name: string, ttl: number, goods: readonly Goods[], gold: Range, power = false): BossChest => ({
  name,
  ttl,
  roll(rnd = Math.random) {
    // Goods without an upper bound have a fixed quantity and use up no draw.
    const items = goods.map(([id, least, most]) => ({ id, qty: most ? randInt(least, most, rnd) : least }));
    if (power && powerScrolls.length) {
      const scroll = powerScrolls[randInt(0, powerScrolls.length - 1, rnd)];
      if (scroll) items.push({ id: scroll, qty: 1 });
    }
    // Unknown items are dropped after their quantities were drawn, so a missing item does not
    // shift the draws for the others or for the gold.
    return { items: items.filter(({ id }) => ITEMS[id]), gold: randInt(...gold, rnd) };
  },
});

export const BOSS_CHESTS = table<string, BossChest>({
  grakk: chest(
    "Baú de Grakk",
    600,
    [
      ["lingote_cobre", 3, 6],
      ["pocao_vida", 1, 2],
    ],
    [60, 120],
  ),
  golem_anciao: chest(
    "Baú do Golem Ancião",
    900,
    [
      ["lingote_bronze", 4, 8],
      ["cinza_sulfurosa", 3, 6],
    ],
    [300, 600],
  ),
  wyrm_geada: chest(
    "Baú do Wyrm de Geada",
    900,
    [
      ["lingote_valorita", 3, 6],
      ["couro_draconico", 3, 6],
      ["flor_gelo", 2, 4],
      ["pocao_vida_maior", 2],
    ],
    [1200, 2200],
  ),
  velmorath: chest(
    "Baú de Vel'Morath",
    900,
    [
      ["pocao_vida_maior", 3],
      ["lingote_valorita", 6, 11],
      ["perola", 4, 7],
    ],
    [1500, 2999],
    true,
  ),
});
