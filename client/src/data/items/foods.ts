/*
 * Builds the edible items of the catalogue as plain data. Each row goes through one maker, which
 * fills in what foods share and, where a meal is given, adds the tier and duration that go with
 * it. The results stand in two tables, and between them the meals cover three families at five
 * tiers.
 */
import type { ItemDef, MealDef } from "../types";

/** Seconds that a meal of each tier lasts, at 1 to 5. */
const MEAL_S = [0, 600, 900, 1200, 1800, 1800] as const;

/** A food heals; as a meal it also gives the strength of its family. */
function food(
  name: string,
  tier: 1 | 2 | 3 | 4 | 5,
  heal: number,
  price: number,
  meal: Omit<MealDef, "tier" | "dur"> | null,
  more: Partial<ItemDef> = {},
): ItemDef {
  // The extras are spread last, so they win over the defaults: pao_viagem passes w 0.5 and weighs
  // that instead of 1.
  const def: ItemDef = { name, type: "food", price, w: 1, stack: true, tier, heal, ...more };
  // The tier indexes the seconds directly, which is why that list starts with an unused 0:
  // costela_cinza, of tier 3, lasts 1200.
  return meal ? { ...def, meal: { tier, ...meal, dur: MEAL_S[tier] } } : def;
}

/** Name, tier, healing, price, meal. */
export const FOODS = {
  peixe_assado: food("Peixe Assado", 1, 20, 8, { fam: "peixe", mana: 0.1 }),
  carne_assada: food("Carne Assada", 1, 25, 10, { fam: "carne", hp: 0.25 }),
  ensopado: food("Ensopado", 3, 55, 60, { fam: "peixe", mana: 0.26 }),
  pao: food("Pão", 1, 15, 6, { fam: "pao", carga: 8, vigor: 0.2 }),
  carne_ervas: food("Carne com Ervas", 2, 35, 24, { fam: "carne", hp: 0.4 }, { iconOf: "carne_assada" }),
  truta_ervas: food("Truta nas Ervas", 2, 30, 24, { fam: "peixe", mana: 0.18 }, { iconOf: "peixe_assado" }),
  costela_cinza: food("Costela Defumada na Cinza", 3, 55, 60, { fam: "carne", hp: 0.55 }, { iconOf: "carne_assada" }),
  pao_viagem: food("Pão de Viagem", 3, 35, 30, { fam: "pao", carga: 16, vigor: 0.4 }, { w: 0.5, iconOf: "pao" }),
  guisado_brejo: food("Guisado do Brejo", 4, 70, 130, { fam: "carne", hp: 0.7 }, { iconOf: "ensopado" }),
  torta_brejo: food("Torta do Brejo", 4, 60, 120, { fam: "pao", carga: 20, vigor: 0.5 }, { iconOf: "torta_carne" }),
  assado_cume: food("Assado do Cume", 5, 100, 260, { fam: "carne", hp: 0.85 }, { iconOf: "carne_assada" }),
  sopa_abissal: food("Sopa Abissal", 5, 90, 260, { fam: "peixe", mana: 0.42 }, { iconOf: "caldo_brejo" }),
  pao_cume: food("Pão do Cume", 5, 80, 240, { fam: "pao", carga: 25, vigor: 0.6 }, { w: 0.5, iconOf: "pao" }),
};

/**
 * These sit apart from the other foods because the catalogue's order puts them after filhote. Two
 * of them fill gaps in the families, pao at tier 2 and peixe at tier 4. The banquet passes null,
 * so it heals and restores stamina but starts no meal.
 */
export const FEASTS = {
  torta_carne: food("Torta de Carne", 2, 45, 22, { fam: "pao", carga: 12, vigor: 0.3 }, { iconOf: "carne_assada" }),
  caldo_brejo: food("Caldo do Brejo", 4, 70, 130, { fam: "peixe", mana: 0.34 }, { cure: true, iconOf: "ensopado" }),
  banquete_cume: food("Banquete do Cume", 5, 100, 120, null, { stam: 60, iconOf: "ensopado" }),
};
