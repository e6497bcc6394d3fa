import { groundDist } from "../../base/distance";
import { feature } from "../../base/feature";
import { DENIED, FAILURE, GAIN, GOLD } from "../../base/text-colors";
import { ITEMS, itemName, MATS, RECIPES, recipeFor } from "../../data/index";
import { nameOfItem } from "../../data/names";
import { CRAFT_TOOL_NAMES, STATION_WORK } from "../../data/trade/stations";
import type { RecipeDef } from "../../data/types";
import { regionAt } from "../../world/terrain/frames";
import type { Game } from "../game";
import { putInto, takeFrom } from "../rules/bag";
import {
  craftMarks,
  craftOdds,
  craftTool,
  exceptionalOdds,
  hasRoomFor,
  isGear,
  lacking,
  shownMaterial,
  spoiled,
} from "../rules/crafting";

/** Seconds that the hero is seen at work. */
const WORK_SHOWN = 1.8;

/** Smelting goes better at home: region → tier of the metal that its forge favours. */
const FAVOURED_METAL = new Map([
  ["ash", 3],
  ["swamp", 4],
  ["ice", 5],
]);

/** Sparks over a station, where they are not those of its fire. */
const SPARKS = new Map([
  ["alquimia", 0x88ffcc],
  ["escriba", 0xc8b0ff],
]);
const FIRE = 0xffa040;
const DUST = 0xffe9a8;

/** Turning bag materials into things. All may be called anywhere: whoever opens a station's panel stands beside it. */
export const craftOps = feature({
  craftToolNeed(recipe: RecipeDef, material?: string): { tool: string; tier: number } | null {
    return craftTool(recipe, material);
  },

  craftChance(recipe: RecipeDef, material?: string): number {
    return craftOdds(this.skill(recipe.skill), recipeFor(recipe, material).diff);
  },

  canCraft(recipe: RecipeDef, times = 1, material?: string): boolean {
    return !lacking(recipe, material, times, this).length;
  },

  /** Makes a recipe once. False when it was refused or failed. */
  craft(id: string, material = "ferro"): boolean {
    const { state, ui, sound } = this;
    const recipe = RECIPES.find((one) => one.id === id);
    if (!recipe || !this.canCraft(recipe, 1, material)) {
      ui.log(refusal(this, recipe, material), DENIED);
      return false;
    }
    if (!hasRoomFor(recipe, material, state.inv)) {
      ui.log("Mochila cheia!", DENIED);
      return false;
    }
    const { ins, diff } = recipeFor(recipe, material);
    const [item, count] = recipe.out;
    const skill = this.skill(recipe.skill);
    const success = Math.random() < this.craftChance(recipe, material);
    this.anim.craftT = WORK_SHOWN;
    this.anim.craftKind = STATION_WORK[recipe.station] ?? "table";
    if (!recipe.conv) this.gainSkill(recipe.skill, diff);
    else if (skill < diff + 10) this.gainSkill(recipe.skill, diff, 0.25);
    state.mana -= recipe.mana ?? 0;

    if (!success) {
      for (const [input, n] of Object.entries(ins)) takeFrom(state.inv, input, spoiled(n));
      ui.log(`Você falhou ao criar ${nameOfItem(item)} e perdeu alguns materiais.`, FAILURE);
      sound.play("fail");
      ui.refresh();
      return false;
    }
    for (const [input, n] of Object.entries(ins)) takeFrom(state.inv, input, n);
    const exceptional = isGear(item) && skill >= diff && Math.random() < exceptionalOdds(skill, diff);
    putInto(state.inv, item, count, craftMarks(recipe, material, state.name, exceptional));
    if (recipe.conv && isFavoured(this, recipe) && Math.random() < 0.2) {
      putInto(state.inv, item, 1);
      ui.log(`Bônus do lugar: +1 ${nameOfItem(item)}.`, GOLD);
    }
    const mat = shownMaterial(recipe, material);
    const name = itemName({ id: item, ...(mat && { mat }) });
    ui.log(`Você criou ${count}x ${name}${exceptional ? " (EXCEPCIONAL!)" : ""}.`, exceptional ? GOLD : GAIN);
    sound.play("craft");
    this.tutEvent("craft", { id: item });
    sparks(this, recipe.station, material, exceptional ? 40 : 15);
    ui.refresh();
    return true;
  },
});

/** Why a recipe is refused: the first thing that no gathering would mend, else the materials. */
function refusal(game: Game, recipe: RecipeDef | undefined, material: string): string {
  const lacks = recipe ? lacking(recipe, material, 1, game) : [];
  if (lacks.some(({ what }) => what === "spell")) return "Você precisa ter essa magia no grimório.";
  for (const lack of lacks) {
    if (lack.what !== "tool") continue;
    const tool = CRAFT_TOOL_NAMES[lack.tool]?.toLowerCase();
    return `Material T${lack.tier}: precisa de ${tool} T${lack.tier} ou melhor.`;
  }
  return "Materiais ou mana insuficientes.";
}

function isFavoured(game: Game, recipe: RecipeDef): boolean {
  const tier = MATS[ITEMS[recipe.out[0]]?.mat ?? ""]?.tier ?? 1;
  if (recipe.station === "forja") return FAVOURED_METAL.get(regionAt(game.pos.x)?.key ?? "") === tier;
  return recipe.station === "bancada" && tier <= 2 && game.inTown();
}

/** Over the nearest station of its kind: each town has its own. */
function sparks({ world, fx, pos }: Game, station: string, material: string, count: number): void {
  let nearest: (typeof world.stations)[number] | null = null;
  for (const place of world.stations)
    if (place.id === station && (!nearest || groundDist(place, pos) < groundDist(nearest, pos))) nearest = place;
  if (!nearest) return;
  const { x, z } = nearest;
  const hot = station === "forja" || station === "bigorna";
  const metal = material === "ferro" ? undefined : MATS[material]?.color;
  const color = hot ? (metal ?? FIRE) : (SPARKS.get(station) ?? DUST);
  fx.emit(x, world.heightAt(x, z) + 1.2, z, count, color, { speed: 3, life: 0.6 });
}
