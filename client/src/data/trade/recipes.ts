import { roundUp } from "../../base/numbers";
import { CIRCLE_MANA, SPELLS, spellTier } from "../hero/spells";
import { toolId } from "../items/gathering";
import { matGear, REPAIR_SKILL, sellPrice } from "../items/item-rules";
import { ITEMS } from "../items/items";
import { FAM_TIER, MAT_KEYS, MATS, TIER_MAT_MULT, TIERS } from "../items/tiers";
import type { Amounts, ItemDef, MatFamily, RecipeCost, RecipeDef } from "../types";
import { ALCHEMY, COOKING, carpenter, maker, SMITHING, smith, TAILORING, tailor, WOODWORK } from "./recipe-book";

/** The worked material of a family at a tier: ingot, plank, hide. */
const worked = (fam: MatFamily, tier: number): string => MATS[FAM_TIER[fam][tier] ?? ""]!.ref;

const smelter = maker("forja", "ferraria");
const smelting = MAT_KEYS.map((key): RecipeDef => {
  const { min, raw, ref } = MATS[key]!;
  return { ...smelter(`r_l_${key}`, min, { [raw]: 2 }, ref), conv: true };
});

const planks = FAM_TIER.madeira.slice(1).map((key): RecipeDef => {
  const { tier, min, raw, ref } = MATS[key]!;
  return { ...carpenter(tier === 1 ? "r_tab" : `r_tab_${key}`, min, { [raw]: 1 }, ref, 2), conv: true };
});

// ---- gear of a chosen material --------------------------------------------------------------------------------------

/** Station → family of its gear, and the plain input that a better material replaces. */
const FAMILIES: { readonly [station: string]: { fam: MatFamily; base: string } | undefined } = {
  bigorna: { fam: "metal", base: worked("metal", 1) },
  bancada: { fam: "madeira", base: worked("madeira", 1) },
  tear: { fam: "couro", base: worked("couro", 1) },
};
const PLAIN_TOOLS = ["picareta", "martelo_ferreiro", "vara"];

/** The two fields that only recipes can tell about an item. Nothing else writes to the items, and never later. */
function tellItem(id: string, facts: Pick<ItemDef, "fam" | "matSell">): void {
  Object.assign(ITEMS[id]!, facts);
}

function withFamily(recipe: RecipeDef): RecipeDef {
  const [item] = recipe.out;
  const family = FAMILIES[recipe.station];
  if (recipe.conv || !family || !(family.base in recipe.in)) return recipe;
  if (PLAIN_TOOLS.includes(item) || !matGear(ITEMS[item]?.type)) return recipe;
  tellItem(item, { fam: family.fam });
  return family.fam === "metal" ? { ...recipe, ...family, metal: true } : { ...recipe, ...family };
}

// ---- tools and finery, tier by tier ---------------------------------------------------------------------------------

const scribe = maker("escriba", "inscricao");
const mapmaker = maker("escriba", "cartografia");

/** Pearls in the binding of a spellbook, by its tier. */
const BOOK_PEARLS = [0, 0, 0, 0, 1, 2];

/** A tool is made of the materials one tier below it. */
function toolRecipes(tier: number): RecipeDef[] {
  const matTier = tier - 1;
  const diff = (TIERS[matTier]?.min ?? 0) + 10;
  const ingot = worked("metal", matTier);
  const plank = worked("madeira", matTier);
  const pearls = BOOK_PEARLS[tier];
  const book = { pergaminho_branco: 4 * tier, [worked("couro", matTier)]: 3, ...(pearls ? { perola: pearls } : {}) };
  return [
    smith(`r_pic_${tier}`, diff, { [ingot]: 6, [plank]: 2 }, toolId("picareta", tier)),
    smith(`r_mach_${tier}`, diff, { [ingot]: 5, [plank]: 2 }, toolId("machado", tier)),
    smith(`r_mferr_${tier}`, diff, { [ingot]: 6, [plank]: 1 }, toolId("martelo_ferreiro", tier)),
    smith(`r_serr_${tier}`, diff, { [ingot]: 4, [plank]: 2 }, toolId("serrote", tier)),
    smith(`r_tes_${tier}`, diff, { [ingot]: 3 }, toolId("tesoura", tier)),
    carpenter(`r_vara_${tier}`, diff, { [plank]: 4, tecido: 2 }, toolId("vara", tier)),
    scribe(`r_grim_${tier}`, diff, book, toolId("grimorio", tier)),
  ].map((recipe) => ({ ...recipe, matTier }));
}

/** What makes a jewel more than metal, and the hides of a cloak, by tier. */
const JEWEL_EXTRA: readonly Amounts[] = [{}, {}, {}, { perola: 1 }, { amago_verita: 1 }, { amago_valorita: 1 }];
const CLOAK_HIDES = [0, 2, 4, 4, 5, 6];

function fineryRecipes(tier: number): RecipeDef[] {
  const diff = TIERS[tier]?.min ?? 0;
  const ingot = worked("metal", tier);
  const jewel = (id: string, ingots: number): RecipeDef =>
    smith(`r_${id}_${tier}`, diff, { [ingot]: ingots, ...JEWEL_EXTRA[tier] }, `${id}_${tier}`);
  const cloak = (id: string): RecipeDef =>
    tailor(`r_${id}_${tier}`, diff, { tecido: 8, [worked("couro", tier)]: CLOAK_HIDES[tier]! }, `${id}_${tier}`);
  return [
    jewel("anel_for", 2),
    jewel("anel_des", 2),
    jewel("colar", 3),
    cloak("manto_for"),
    cloak("manto_des"),
    cloak("manto_int"),
  ].map((recipe) => {
    const worth = Object.entries(recipe.in).reduce((sum, [id, count]) => sum + sellPrice(id) * count, 0);
    tellItem(recipe.out[0], { matSell: Math.max(1, worth) });
    return { ...recipe, fixo: true, matTier: tier };
  });
}

// ---- the scribe's table ---------------------------------------------------------------------------------------------

const charts = [
  mapmaker("c_carta_local", 20, { pergaminho_branco: 1 }, "carta_local"),
  mapmaker("c_carta_regiao", 50, { pergaminho_branco: 2 }, "carta_regiao"),
  mapmaker("c_carta_nautica", 75, { pergaminho_branco: 3 }, "carta_nautica"),
  mapmaker("c_mapa_mundi", 95, { pergaminho_branco: 4 }, "mapa_mundi"),
];

/** Difficulty of a scroll by its circle, at 1 to 8. */
const SCROLL_DIFF = [0, 0, 10, 25, 40, 55, 70, 85, 95];
const scrolls = Object.entries(SPELLS).map(
  ([spell, { c, regs }]): RecipeDef => ({
    ...scribe(`i_${spell}`, SCROLL_DIFF[c]!, { pergaminho_branco: 1, ...regs }, `perg_${spell}`),
    needSpell: spell,
    mana: CIRCLE_MANA[c]!,
    matTier: spellTier(c),
  }),
);

/** All that can be made at a station. The order is that of the panels; the first recipe of an item counts for repairs. */
export const RECIPES: readonly RecipeDef[] = [
  ...[...smelting, ...SMITHING, ...planks, ...WOODWORK, ...TAILORING, ...COOKING, ...ALCHEMY].map(withFamily),
  smith("r_mach", 5, { lingote_ferro: 4, tabua: 1 }, "machado"),
  smith("r_tes", 5, { lingote_ferro: 2 }, "tesoura"),
  ...[2, 3, 4, 5].flatMap(toolRecipes),
  ...[1, 2, 3, 4, 5].flatMap(fineryRecipes),
  ...charts,
  ...scrolls,
];

/** What one craft takes in a chosen material. A material that the recipe cannot use leaves it as it is written. */
export function recipeFor(recipe: RecipeDef, material = "ferro"): RecipeCost {
  const mat = MATS[material];
  if (!recipe.fam || mat?.fam !== recipe.fam || (mat.tier <= 1 && !mat.legacy)) {
    return { ins: recipe.in, diff: recipe.diff, tier: recipe.matTier || 1 };
  }
  const ins: { [item: string]: number } = {};
  for (const [id, count] of Object.entries(recipe.in)) {
    if (id === recipe.base) ins[mat.ref] = roundUp(count * (TIER_MAT_MULT[mat.tier] ?? 1));
    else ins[id] = count;
  }
  return { ins, diff: Math.max(recipe.diff, mat.min) + 5, tier: mat.tier };
}

/** Station where an item can be repaired: where it is made. Null for what nobody makes. */
export function repairStation(id: string): keyof typeof REPAIR_SKILL | null {
  const recipe = RECIPES.find(({ out, station }) => out[0] === id && station in REPAIR_SKILL);
  return (recipe?.station as keyof typeof REPAIR_SKILL | undefined) ?? null;
}
