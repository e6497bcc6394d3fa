/*
 * Lists shields and worn armour as item definitions, built by two helpers that turn positional
 * values into the shared fields. Both spread their extra fields last, so an entry can add to or
 * override what the helper sets.
 */
import type { GearSlot, ItemDef } from "../types";

/**
 * Takes no armour value of its own: `armor` and `block` come through `more`. The torch is built
 * here too, with 0 for both.
 */
const shield = (name: string, price: number, w: number, more: Partial<ItemDef>): ItemDef => ({
  name,
  type: "shield",
  price,
  w,
  ...more,
});

/** A piece of armour: slot, name, price, weight, armour and how the body shows it. */
const worn = (
  type: GearSlot,
  name: string,
  price: number,
  w: number,
  armor: number,
  look: "leather" | "chain" | "metal",
  more: Partial<ItemDef> = {},
): ItemDef => ({ name, type, price, w, armor, look, ...(look === "leather" ? {} : { metal: true }), ...more });

/**
 * `metal` is set for every look but leather, so the chain cota_malha has it, while capuz_couro
 * lacks the field altogether. `iconOf` must name an existing item, as luvas_couro names
 * gibao_couro.
 */
export const ARMOUR = {
  escudo_redondo: shield("Escudo Redondo", 40, 6, { armor: 4, block: 1, model: "woodshield" }),
  escudo_metal: shield("Escudo de Metal", 150, 12, { armor: 8, block: 1.15, model: "metalshield" }),
  tocha: shield("Tocha", 6, 1, { armor: 0, block: 0, torch: true, burn: 1200, model: "torch" }),
  capuz_couro: worn("helm", "Capuz de Couro", 30, 2, 3, "leather"),
  elmo: worn("helm", "Elmo de Ferro", 120, 5, 5, "metal"),
  elmo_grakk: worn("helm", "Elmo do Chefe Goblin", 300, 5, 5, "metal", { rare: true, tier: 1, iconOf: "elmo" }),
  gibao_couro: worn("chest", "Gibão de Couro", 80, 6, 6, "leather"),
  cota_malha: worn("chest", "Cota de Malha", 180, 7, 9, "chain", { dexPen: 1 }),
  peitoral: worn("chest", "Peitoral de Placas", 300, 8, 12, "metal", { dexPen: 4 }),
  luvas_couro: worn("hands", "Luvas de Couro", 25, 1, 1, "leather", { iconOf: "gibao_couro" }),
  perneiras_couro: worn("legs", "Perneiras de Couro", 60, 3, 3, "leather", { iconOf: "gibao_couro" }),
  botas_couro: worn("feet", "Botas de Couro", 30, 2, 1, "leather", { iconOf: "gibao_couro" }),
  perneiras_malha: worn("legs", "Perneiras de Malha", 130, 5, 4, "chain", { dexPen: 1, iconOf: "cota_malha" }),
  luvas_placas: worn("hands", "Manoplas de Placas", 80, 2, 2, "metal", { dexPen: 1, iconOf: "peitoral" }),
  perneiras_placas: worn("legs", "Perneiras de Placas", 200, 6, 5, "metal", { dexPen: 2, iconOf: "peitoral" }),
  botas_placas: worn("feet", "Botas de Placas", 90, 3, 2, "metal", { iconOf: "peitoral" }),
};
