import {
  FAM_TIER,
  ITEMS,
  itemName,
  itemTier,
  MATS,
  pieceArmor,
  RECIPES,
  recipeFor,
  SKILLS,
  SPELLS,
  spellTier,
} from "../../../data";
import { nameOfItem } from "../../../data/names";
import { CRAFT_TOOL_NAMES, STATION_FAMILY } from "../../../data/trade/stations";
import type { Amounts, ItemPiece, RecipeDef } from "../../../data/types";
import { type Crafter, craftOdds, craftTool, type Lack, lacking, shownMaterial } from "../../../game/rules/crafting";
import { itemStatLines } from "../../help/item-texts";
import type { IconKey } from "../../icons/icon-set";

/** What a station's panel shows, as plain records: recipes by category, and all that a card says of one. */

/** The material of every station that works no family. */
export const PLAIN = "ferro";

/** The materials that a station offers: its family's by tier, and gold while there is some to work. */
export function stationMaterials(station: string, countItem: (id: string) => number): string[] {
  const family = STATION_FAMILY[station];
  if (!family) return [];
  const list = FAM_TIER[family].slice(1);
  return family === "metal" && countItem("lingote_ouro") > 0 ? [...list, "ouro"] : list;
}

/** Recipes of a station in a material. Tools and finery of other tiers are made of other materials. */
export function stationRecipes(station: string, material: string): RecipeDef[] {
  const tier = MATS[material]?.tier ?? 1;
  const family = station in STATION_FAMILY;
  return RECIPES.filter(
    (recipe) => recipe.station === station && (!family || !recipe.matTier || recipe.matTier === tier),
  );
}

type Tab = readonly [label: string, icon: IconKey];

/** Categories by key. What has no label of its own shares the last one. */
export const CRAFT_TABS: { readonly [key: string]: Tab | undefined } = {
  espadas: ["Espadas", "sword"],
  esgrima: ["Esgrima", "dagger"],
  macas: ["Maças", "mace"],
  bow: ["Arcos", "bow"],
  wpn: ["Armas", "sword"],
  armor: ["Armaduras", "chestI"],
  tool: ["Ferramentas", "hammer"],
  res: ["Materiais", "bag"],
  hands: ["Luvas", "chestI"],
  legs: ["Perneiras", "chestI"],
  feet: ["Botas", "chestI"],
  back: ["Mantos", "chestI"],
  ring: ["Anéis", "star"],
  neck: ["Colares", "star"],
  ammo: ["Munição", "bow"],
  peixe: ["Peixes", "rod"],
  carne: ["Carnes", "fire"],
  pao: ["Pães", "pot"],
  food: ["Comidas", "pot"],
  potion: ["Poções", "potion"],
  bandage: ["Bandagens", "heal"],
  chart: ["Mapas", "map"],
  s1: ["1º–2º", "scroll"],
  s2: ["3º–4º", "scroll"],
  s3: ["5º–6º", "scroll"],
  s4: ["7º", "scroll"],
  s5: ["8º", "scroll"],
  out: ["Outros", "star"],
};

/** A feast for all feeds like meat. */
const MAIN_DISH = "carne";
const ARMOR = new Set(["shield", "helm", "chest"]);

/** The category of a recipe, a key of `CRAFT_TABS`. */
export function craftTab({ conv, out }: RecipeDef): string {
  const item = ITEMS[out[0]];
  let key: string = item?.type ?? "";
  if (conv || key === "resource") key = "res";
  else if (item?.tool) key = "tool";
  else if (key === "weapon") key = item?.skill === "arquearia" ? "bow" : (item?.skill ?? "wpn");
  else if (ARMOR.has(key)) key = "armor";
  else if (key === "food") key = item?.meal?.fam ?? MAIN_DISH;
  else if (key === "scroll") key = `s${spellTier(SPELLS[item?.spell ?? ""]?.c ?? 1)}`;
  return Object.hasOwn(CRAFT_TABS, key) ? key : "out";
}

export interface RecipeCard {
  recipe: RecipeDef;
  product: ItemPiece;
  name: string;
  tier: number;
  count: number;
  /** The first values of the product: "Dano 4–9". */
  stats: string[];
  ins: Amounts;
  diff: number;
  skill: number;
  /** Whole percent. */
  chance: number;
  /** What the material adds: "+8% dano". */
  gain: string | null;
  tool: { tool: string; tier: number; has: boolean } | null;
  lacks: Lack[];
  /** Whether it can be made twice. */
  twice: boolean;
}

export function recipeCard(recipe: RecipeDef, material: string, who: Crafter): RecipeCard {
  const { ins, diff, tier } = recipeFor(recipe, material);
  const [id, count] = recipe.out;
  const mat = shownMaterial(recipe, material);
  const product: ItemPiece = { id, ...(mat && { mat }) };
  const skill = who.skill(recipe.skill);
  const need = craftTool(recipe, material);
  const lacks = lacking(recipe, material, 1, who);
  return {
    recipe,
    product,
    name: recipe.fam ? itemName(product) : nameOfItem(id),
    tier: recipe.fam ? tier : itemTier({ id }),
    count,
    stats: itemStatLines(id, mat)
      .filter((line) => !line.startsWith("Peso"))
      .slice(0, 4),
    ins,
    diff,
    skill,
    chance: Math.round(craftOdds(skill, diff) * 100),
    gain: recipe.fam && tier > 1 && mat ? gainOf(product, mat) : null,
    tool: need && { ...need, has: who.toolTier(need.tool) >= need.tier },
    lacks,
    twice: !lacks.length && !lacking(recipe, material, 2, who).length,
  };
}

/** First what can be made now; in both parts the ways to the same product side by side. */
export function workOrder(cards: readonly RecipeCard[]): RecipeCard[] {
  const products = [...new Set(cards.map(({ product }) => product.id))];
  const rank = ({ lacks, product }: RecipeCard): number =>
    (lacks.length ? products.length : 0) + products.indexOf(product.id);
  return [...cards].sort((a, b) => rank(a) - rank(b));
}

function gainOf(product: ItemPiece, mat: string): string {
  if (ITEMS[product.id]?.type === "weapon") return `+${Math.round((MATS[mat]?.dmg ?? 0) * 100)}% dano`;
  return `+${Math.round(pieceArmor(product) - pieceArmor({ id: product.id }))} arm.`;
}

/** "3 Couro", "Martelo de Ferreiro T2", "saber Cura", "9 de mana". */
export function lackText(lack: Lack): string {
  if (lack.what === "item") return `${lack.n} ${nameOfItem(lack.id)}`;
  if (lack.what === "tool") return `${CRAFT_TOOL_NAMES[lack.tool]} T${lack.tier}`;
  if (lack.what === "spell") return `saber ${SPELLS[lack.id]?.name ?? lack.id}`;
  return `${lack.n} de mana`;
}

/** The skills of some recipes, each once: "Ferraria". */
export const recipeSkills = (recipes: readonly RecipeDef[]): { id: string; name: string }[] =>
  [...new Set(recipes.map(({ skill }) => skill))].map((id) => ({ id, name: SKILLS[id]?.name ?? id }));
