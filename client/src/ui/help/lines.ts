import { colorHex, decimal, escapeHtml } from "../../base/text";
import {
  FAM_TIER,
  ITEMS,
  itemName,
  itemTier,
  MATS,
  RECIPES,
  recipeFor,
  SKILLS,
  SPELLS,
  STATIONS,
  spellDesc,
  TIERS,
} from "../../data";
import { nameOfCreature, nameOfItem } from "../../data/names";
import { CRAFT_TOOL_NAMES } from "../../data/trade/stations";
import type { ItemPiece, RecipeDef, SpellDef } from "../../data/types";
import { areaName } from "../../world/rules/areas";
import { hudFeature } from "../hud/feature";
import { displayTier, tierBadge } from "../icons/item-pictures";
import { data } from "../markup";
import { itemStatLines } from "./item-texts";
import { areaNode } from "./sources";

/** What the pages of the encyclopedia, and the cards of the stations, are put together from. */

/** "ok" from the first bound on, "mid" from the second, else "no". */
export const grade = (value: number, good: number, fair: number): string =>
  value >= good ? "ok" : value >= fair ? "mid" : "no";
/** The same for a chance in whole percent: good above 60, fair above 30. */
export const gradeChance = (percent: number): string => grade(percent, 61, 31);

export const marked = (className: string, text: string): string => `<span class="${className}">${text}</span>`;

/** The style of a name in the colour of its tier; plain things keep the text's own. */
export const tierColor = (tier: number): string =>
  tier > 1 ? ` style="color:${colorHex(TIERS[tier]?.color ?? 0xffffff)}"` : "";

/** "0,5%" of a chance of .005. */
export const chanceText = (p: number): string => `${String(Math.round(p * 1000) / 10).replace(".", ",")}%`;

function areaTag(area: string): string {
  const node = areaNode(area);
  const law = node?.red ? ` · <i class="no">vermelha</i>` : "";
  return `${escapeHtml(node?.name ?? areaName(area))} <small>T${node?.tier ?? "?"}${law}</small>`;
}

export const areaTags = (areas: readonly string[]): string => areas.map(areaTag).join(", ");

export const line = (content: string): string => `<div class="ajline">${content}</div>`;

/** The material in which a recipe is shown: the wished one when the recipe takes it, else the plain one. */
export const recipeMaterial = ({ fam }: RecipeDef, wished?: string): string | undefined =>
  fam && (MATS[wished ?? ""]?.fam === fam ? wished : FAM_TIER[fam][1]);

/** The key of a recipe's page. */
export const recipeKey = (recipe: RecipeDef, mat?: string): string => `rc:${recipe.id}${mat ? `:${mat}` : ""}`;

export const recipeById = (id: string): RecipeDef | undefined => RECIPES.find((recipe) => recipe.id === id);

export const helpLineOps = hudFeature({
  /** What a spell does, with the player's own figures. */
  spellText(spell: SpellDef): string {
    const own = this.game?.spellRange(spell);
    return spellDesc(own ? { ...spell, amt: own } : spell);
  },

  /** The one fact for which somebody would buy a thing: its damage, its armour, what its spell does. */
  mainFact({ id, mat }: ItemPiece): string {
    const spell = SPELLS[ITEMS[id]?.spell ?? ""];
    if (spell) return this.spellText(spell);
    return itemStatLines(id, mat).find((line) => !/^(Peso|Requer)/.test(line)) ?? "";
  },

  /** Picture and words of a thing in a list. A tap on them opens its page. */
  thingHtml(piece: ItemPiece, words: string): string {
    const key = `it:${piece.id}${piece.mat ? `:${piece.mat}` : ""}`;
    return (
      `<button type="button" class="vwhat"${data("ajopen", key)} title="Detalhes: ${escapeHtml(itemName(piece))}">` +
      `${this.iconT(piece)}<span>${words}</span></button>`
    );
  },

  /** An ingredient: what the bag holds of it and what is needed. A tap tells where to get more. */
  chipIng(id: string, need: number, held?: number, extra = ""): string {
    const have = held ?? this.game?.countItem(id) ?? 0;
    const piece: ItemPiece = { id };
    const name = escapeHtml(nameOfItem(id));
    const tier = displayTier(piece) ? ` (T${itemTier(piece)})` : "";
    return (
      `<button type="button" class="ajchip ${have >= need ? "ok" : "no"}"${data("ajopen", `it:${id}`)} ` +
      `title="${name}${tier}: tenho ${have}, preciso de ${need}. Toque para ver onde conseguir.">` +
      `${this.iconT(piece)}<span>${name}</span><b class="ajq">${have}/${need}</b>${extra}</button>`
    );
  },

  /** A creature, what it gives, and where it lives. */
  mobLine(type: string, detail: string, tier: number, areas: readonly string[]): string {
    const where = areas.length ? areaTags(areas) : "fora das zonas comuns (chefe, evento ou invocação)";
    const name = escapeHtml(nameOfCreature(type));
    return line(`${tierBadge(tier, "inl")} <b>${name}</b>${detail && ` · ${detail}`}<small>${where}</small>`);
  },

  /** How a recipe is made, and what the player still lacks for it. */
  recipeBlock(recipe: RecipeDef, material?: string): string {
    const { game } = this;
    if (!game) return "";
    const { ins, diff } = recipeFor(recipe, material);
    const skill = game.skill(recipe.skill);
    const chance = Math.round(game.craftChance(recipe, material) * 100);
    const need = game.craftToolNeed(recipe, material);
    const facts = [
      escapeHtml(STATIONS[recipe.station]?.name ?? recipe.station),
      marked(
        grade(skill, diff, diff - 25),
        `${escapeHtml(SKILLS[recipe.skill]?.name)} ${decimal(skill)} / dif. ${diff}`,
      ),
      `chance <b class="${gradeChance(chance)}">${chance}%</b>`,
    ];
    if (need)
      facts.push(
        marked(game.toolTier(need.tool) >= need.tier ? "ok" : "no", `${CRAFT_TOOL_NAMES[need.tool]} T${need.tier}+`),
      );
    if (recipe.needSpell)
      facts.push(
        marked(
          game.knows(recipe.needSpell) ? "ok" : "no",
          `saber ${escapeHtml(SPELLS[recipe.needSpell]?.name ?? recipe.needSpell)}`,
        ),
      );
    if (recipe.mana) facts.push(`${recipe.mana} de mana`);
    const chips = Object.entries(ins).map(([id, n]) => this.chipIng(id, n));
    return `<div class="ajrec"><div class="ajline">${facts.join(" · ")}</div><div class="ajchips">${chips.join("")}</div></div>`;
  },
});
