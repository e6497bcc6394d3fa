import { ITEMS } from "../../data/index";
import type { IslandRecord } from "../types";
import { ISLAND, ISLAND_DEEDS } from "./layout";

/**
 * What the architect pays for a spare deed: its full price, for a while. Null for what she does not buy back: a deed
 * that would still raise the island's level, for one. `now` is the wall clock in milliseconds.
 */
export function deedBuyBack(
  deed: string,
  island: Pick<IslandRecord, "nivel"> | null | undefined,
  now: number,
  items: { readonly [id: string]: { readonly price: number } | undefined } = ITEMS,
): number | null {
  const level = ISLAND_DEEDS[deed];
  if (!level || !island || now > ISLAND.recompraAte) return null;
  return deed === "escritura_cabana" || island.nivel >= level ? (items[deed]?.price ?? null) : null;
}
