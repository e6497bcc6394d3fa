import { clamp } from "../../base/numbers";
import { CRAFT_TOOL, GEAR_TYPES, ITEMS, MATS, recipeFor } from "../../data/index";
import type { GearSlot, ItemStack, RecipeDef } from "../../data/types";
import { type ItemMarks, putInto, takeFrom } from "./bag";

/** What making things asks and gives. The cards of a station and the game's refusals read the same answers. */

/** Whoever wants to make something. */
export interface Crafter {
  skill(id: string): number;
  countItem(id: string): number;
  /** Best tool of a kind at hand, 0 for none. */
  toolTier(kind: string): number;
  knows(spell: string): boolean;
  readonly state: { readonly mana: number };
}

/** One thing that is missing: units of an item, a tool of a tier, a spell in the book, or mana. */
export type Lack =
  | { what: "item"; id: string; n: number }
  | { what: "tool"; tool: string; tier: number }
  | { what: "spell"; id: string }
  | { what: "mana"; n: number };

/** The tool that a recipe asks for in a material. Plain work and raw materials need none. */
export function craftTool(recipe: RecipeDef, material?: string): { tool: string; tier: number } | null {
  const tool = CRAFT_TOOL[recipe.skill];
  const { tier } = recipeFor(recipe, material);
  return tool && tier >= 2 && recipe.station !== "forja" && !recipe.conv ? { tool, tier } : null;
}

/** Everything that keeps the player from making a recipe so many times. Mana is asked for one craft only. */
export function lacking(recipe: RecipeDef, material: string | undefined, times: number, who: Crafter): Lack[] {
  const lacks: Lack[] = [];
  for (const [id, count] of Object.entries(recipeFor(recipe, material).ins)) {
    const n = count * times - who.countItem(id);
    if (n > 0) lacks.push({ what: "item", id, n });
  }
  const need = craftTool(recipe, material);
  if (need && who.toolTier(need.tool) < need.tier) lacks.push({ what: "tool", ...need });
  if (recipe.needSpell && !who.knows(recipe.needSpell)) lacks.push({ what: "spell", id: recipe.needSpell });
  if (recipe.mana && who.state.mana < recipe.mana) lacks.push({ what: "mana", n: recipe.mana });
  return lacks;
}

export const craftOdds = (skill: number, diff: number): number => clamp(0.5 + (skill - diff) / 100, 0.05, 0.98);

/** Chance that a piece of gear turns out exceptional, for whoever is up to its difficulty. */
export const exceptionalOdds = (skill: number, diff: number): number => Math.min(0.25, 0.05 + (skill - diff) * 0.007);

export const isGear = (id: string): boolean => GEAR_TYPES.includes(ITEMS[id]?.type as GearSlot);

/** The material that a product shows: the chosen one, when the recipe takes it and it is better than the plain one. */
export function shownMaterial(recipe: RecipeDef, material?: string): string | undefined {
  const mat = MATS[material ?? ""];
  return recipe.fam && mat?.fam === recipe.fam && (mat.tier > 1 || mat.legacy) ? material : undefined;
}

/** The marks of new gear; other products have none. */
export function craftMarks(recipe: RecipeDef, material: string, maker: string, exceptional: boolean): ItemMarks | null {
  if (!isGear(recipe.out[0])) return null;
  const mat = shownMaterial(recipe, material);
  return { by: maker, ...(exceptional && { exc: true }), ...(mat && { mat }) };
}

/** Whether the product finds a place once its inputs have left the bag. */
export function hasRoomFor(recipe: RecipeDef, material: string, inv: readonly ItemStack[]): boolean {
  const bag = inv.map((stack) => ({ ...stack }));
  for (const [id, count] of Object.entries(recipeFor(recipe, material).ins)) takeFrom(bag, id, count);
  return putInto(bag, ...recipe.out, craftMarks(recipe, material, "", false));
}

/** What a failure takes: half of each input, rounded down; of a single one, all or nothing. */
export const spoiled = (count: number): number => (count > 1 ? Math.floor(count / 2) : Math.random() < 0.5 ? 1 : 0);
