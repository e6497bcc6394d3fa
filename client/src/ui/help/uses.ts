/*
 * Finds what an item goes into by scanning the recipes, once for each material of a recipe's
 * family, and then the spells that ask for it as a reagent.
 */
import { FAM_TIER, MATS, RECIPES, recipeFor, SPELLS } from "../../data";
import type { RecipeDef } from "../../data/types";

/** What an item is good for. */

export interface ItemUses {
  /** The material is named only where it is better than the plain one. */
  receitas: { r: RecipeDef; mat?: string; q: number }[];
  magias: { spell: string; q: number; c: number }[];
}

export function itemUses(id: string): ItemUses {
  const uses: ItemUses = { receitas: [], magias: [] };
  for (const r of RECIPES) {
    // Materials of tier 1 all count as the plain one, so a recipe that takes the item with two of
    // them is listed once, with the first amount.
    const seen = new Set<string | undefined>();
    for (const material of r.fam ? FAM_TIER[r.fam].filter(Boolean) : [undefined]) {
      const q = recipeFor(r, material).ins[id];
      const mat = material && (MATS[material]?.tier ?? 1) > 1 ? material : undefined;
      if (!q || seen.has(mat)) continue;
      seen.add(mat);
      uses.receitas.push({ r, q, ...(mat && { mat }) });
    }
  }
  for (const [spell, { regs, c }] of Object.entries(SPELLS)) {
    const q = regs[id];
    if (q) uses.magias.push({ spell, q, c });
  }
  return uses;
}
