import { clamp } from "../../base/numbers";
import type { MealEffect } from "../types";
import { ITEMS } from "./items";

/** Seconds left under which any meal may take the place of the active one. */
export const MEAL_SWAP = 60;

/**
 * The effect of eating a food, for its whole duration or for the seconds that a stored record says are left.
 * Only the id and the time of a stored meal count: everything else is read anew. Null when nothing is left of it.
 */
export function mealOf(id: string, left?: unknown): MealEffect | null {
  const food = ITEMS[id];
  const meal = food?.meal;
  if (!meal) return null;
  const seconds = left === undefined ? Number.NaN : Number(left);
  const t = Number.isFinite(seconds) ? clamp(seconds, 0, meal.dur) : meal.dur;
  if (t <= 0) return null;
  const { tier, fam, hp = 0, mana = 0, carga = 0, vigor = 0 } = meal;
  return { id, name: food.name, tier, fam, hp, mana, carga, vigor, t };
}
