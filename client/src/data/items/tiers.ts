import { table } from "../../base/table";
import type { GearSlot, ItemType, MaterialDef, MatFamily, TierDef } from "../types";

/** Placeholder at index 0 of the lists that count tiers from 1. Its skill is out of reach, so nothing picks it. */
const NO_TIER: TierDef = { name: "", color: 0, ore: "", min: Number.POSITIVE_INFINITY };

/** The five tiers, at 1 to 5. */
export const TIERS: readonly [TierDef, TierDef, TierDef, TierDef, TierDef, TierDef] = [
  NO_TIER,
  { name: "Comum", color: 0xb8bec6, ore: "ferro", min: 0 },
  { name: "Refinado", color: 0xe0773c, ore: "cobre", min: 30 },
  { name: "Superior", color: 0xd9aa45, ore: "bronze", min: 50 },
  { name: "Épico", color: 0x3fd58a, ore: "verita", min: 70 },
  { name: "Lendário", color: 0x5b8dff, ore: "valorita", min: 90 },
];

type PerTier<T = number> = readonly [T, T, T, T, T, T];

export const ROMAN: PerTier<string> = ["", "I", "II", "III", "IV", "V"];

/** Fraction that a material adds to weapon damage. */
export const TIER_DMG: PerTier = [0, 0, 0.08, 0.17, 0.27, 0.38];
/** Flat armour it adds to the big pieces. */
export const TIER_ARMOR: PerTier = [0, 0, 1, 2, 3, 4];
/** Fraction it adds to a piece's armour. */
export const TIER_ARMOR_MULT: PerTier = [0, 0, 0.08, 0.16, 0.26, 0.36];
/** Factor on the quantity of material that a recipe takes. */
export const TIER_MAT_MULT: PerTier = [1, 1, 1, 1, 1.25, 1.5];
/** Strength needed to wear armour, or dexterity for leather. */
export const ARMOR_STR: PerTier = [0, 0, 30, 45, 60, 75];

export const GEAR_TYPES: readonly GearSlot[] = [
  "weapon",
  "shield",
  "helm",
  "chest",
  "hands",
  "legs",
  "feet",
  "ring",
  "neck",
  "back",
];
/** Pieces that add armour and wear when hit. */
export const ARMOR_TYPES: readonly ItemType[] = ["shield", "helm", "chest", "hands", "legs", "feet", "back"];
/** Slots whose attribute bonuses count. */
export const BONUS_SLOTS: readonly GearSlot[] = ["ring", "neck", "back"];
/** Pieces that receive a material's flat armour. */
export const BIG_ARMOR: readonly ItemType[] = ["shield", "helm", "chest"];

/** Item ids of a material's raw and worked forms; the first of a family may name its own. */
const FORMS: { [fam in MatFamily]: (key: string) => { raw: string; ref: string } } = {
  metal: (key) => ({ raw: `minerio_${key}`, ref: `lingote_${key}` }),
  madeira: (key) => ({ raw: `tora_${key}`, ref: `tabua_${key}` }),
  couro: (key) => ({ raw: `couro_${key}`, ref: `couro_${key}` }),
};

function tierMaterial(
  key: string,
  fam: MatFamily,
  tier: 1 | 2 | 3 | 4 | 5,
  name: string,
  color: number,
  more: Partial<MaterialDef> = {},
): MaterialDef {
  return {
    fam,
    tier,
    name,
    color,
    min: TIERS[tier].min,
    dmg: TIER_DMG[tier],
    armor: TIER_ARMOR[tier],
    armorMult: TIER_ARMOR_MULT[tier],
    emis: 0,
    ...FORMS[fam](key),
    ...more,
  };
}

export const MATS = table({
  ferro: tierMaterial("ferro", "metal", 1, "Ferro", 0x9aa0a8),
  cobre: tierMaterial("cobre", "metal", 2, "Cobre", 0xc8743a, { emis: 0.05 }),
  bronze: tierMaterial("bronze", "metal", 3, "Bronze", 0xb88a3a, { emis: 0.05 }),
  verita: tierMaterial("verita", "metal", 4, "Verita", 0x2fb874, { emis: 0.25 }),
  valorita: tierMaterial("valorita", "metal", 5, "Valorita", 0x4a78ff, { emis: 0.35 }),
  ouro: tierMaterial("ouro", "metal", 3, "Ouro", 0xe8b840, { emis: 0.1, legacy: true }),
  pinho: tierMaterial("pinho", "madeira", 1, "Pinho", 0x9a7a52, { raw: "tora", ref: "tabua" }),
  carvalho: tierMaterial("carvalho", "madeira", 2, "Carvalho", 0x8a5a2e),
  freixo: tierMaterial("freixo", "madeira", 3, "Freixo", 0xc8a878),
  teixo: tierMaterial("teixo", "madeira", 4, "Teixo", 0xa04a2a, { emis: 0.05 }),
  ebano: tierMaterial("ebano", "madeira", 5, "Ébano", 0x3a2a26, { emis: 0.1 }),
  couro: tierMaterial("couro", "couro", 1, "Couro", 0x8a5a3a, { raw: "couro", ref: "couro" }),
  grosso: tierMaterial("grosso", "couro", 2, "Couro Grosso", 0x6a4a2e, { sfx: "Grosso" }),
  selvagem: tierMaterial("selvagem", "couro", 3, "Couro Selvagem", 0x9a6a3a, { sfx: "Selvagem" }),
  escamado: tierMaterial("escamado", "couro", 4, "Couro Escamado", 0x4a5a4a, { emis: 0.05, sfx: "Escamado" }),
  draconico: tierMaterial("draconico", "couro", 5, "Couro Dracônico", 0x7a2a1a, { emis: 0.15, sfx: "Dracônico" }),
});

/** Family → its material of each tier, at 1 to 5. */
export const FAM_TIER: { readonly [fam in MatFamily]: readonly string[] } = table({
  metal: [""],
  madeira: [""],
  couro: [""],
});
for (const [key, mat] of Object.entries(MATS)) {
  if (!mat.legacy) (FAM_TIER[mat.fam] as string[])[mat.tier] = key;
}

/** The metals, the legacy one included: each has its ore, its ingot and its smelting. */
export const MAT_KEYS: readonly string[] = Object.keys(MATS).filter((key) => MATS[key]?.fam === "metal");

/** Highest tier that a skill reaches. */
export function skillTier(value: number): number {
  for (let tier = 5; tier >= 2; tier--) if (value >= (TIERS[tier]?.min ?? 0)) return tier;
  return 1;
}
