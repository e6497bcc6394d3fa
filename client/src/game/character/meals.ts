import { feature } from "../../base/feature";
import { decimal } from "../../base/text";
import { MEAL_SWAP, mealOf } from "../../data/index";
import type { ItemDef, MealEffect } from "../../data/types";

/** "0,35": two decimals, as the player writes them. */
const decimals = (n: number): string => decimal(n, 2);

const mealGives = ({ hp, mana, carga, vigor }: MealEffect): string => {
  if (hp) return `+${decimals(hp)} de vida/s em combate`;
  if (mana) return `+${decimals(mana)} de mana/s`;
  return `+${carga} kg de carga e +${Math.round(vigor * 100)}% de vigor/s`;
};

/** The one meal that works. */
export const mealOps = feature({
  eatMeal(id: string): boolean {
    const meal = mealOf(id);
    if (!meal) return false;
    this.state.refeicao = meal;
    const minutes = Math.round(meal.t / 60);
    this.ui.log(`Refeição: ${meal.name} (T${meal.tier}), ${mealGives(meal)} por ${minutes} min.`, "#e8c88a");
    return true;
  },

  mealFx(key: "hp" | "mana" | "carga" | "vigor"): number {
    const meal = this.state.refeicao;
    return meal && meal.t > 0 ? meal[key] || 0 : 0;
  },

  mealLabel(given?: MealEffect | null): string {
    const meal = given === undefined ? this.state.refeicao : given;
    if (!meal) return "";
    const left = meal.t >= 60 ? `${Math.ceil(meal.t / 60)} min` : `${Math.ceil(meal.t)} s`;
    return `${meal.name} T${meal.tier}, ${left}`;
  },

  /** A lesser meal does not take the place of a better one that still lasts. */
  mealOk({ meal }: ItemDef): boolean {
    const active = this.state.refeicao;
    return !meal || !active || active.t < MEAL_SWAP || meal.tier >= active.tier;
  },
});
