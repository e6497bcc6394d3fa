import { clamp } from "../../base/numbers";
import { CROP_RULE, CROPS } from "../../data/index";
import { nameOfItem } from "../../data/names";
import { FARM_CYCLE, PLOT_SPACING } from "./farm-numbers";
import type { IslandPlot } from "./types";

/** How plots lie, how crops grow, and what they give. Only the clock makes them grow: no water, no care. */

interface Point {
  x: number;
  z: number;
}

/** Middle of a plot, from the north-west one eastward in three rows. */
export const plotPos = ({ x, z }: Point, index: number): Point => ({
  x: x + ((index % 3) - 1) * PLOT_SPACING,
  z: z + (Math.floor(index / 3) - 1) * PLOT_SPACING,
});

/** 0 to 3, as `PLANT_STAGES` names them; −1 for an empty plot. */
export function plantStage(plot: IslandPlot | null | undefined, now: number): number {
  if (!plot) return -1;
  const grown = (now - plot.t) / FARM_CYCLE;
  return grown >= 1 ? 3 : grown >= 0.66 ? 2 : grown >= 0.33 ? 1 : 0;
}

/** Milliseconds until a crop is ready. */
export const plantTimeLeft = (plot: IslandPlot | null | undefined, now: number): number =>
  plot ? Math.max(0, plot.t + FARM_CYCLE - now) : 0;

/** Units that the skill adds to each harvest. */
export const skillBonus = (skill: number): number => Math.floor(clamp(skill, 0, 100) / CROP_RULE.porSkill);

export function harvestYield(crop: string, skill: number, fertilised: boolean, rng: () => number): number {
  const [least, most] = CROPS[crop]?.q ?? [0, 0];
  const extra = fertilised ? CROP_RULE.adubo.q : 0;
  return least + Math.floor(rng() * (most - least + 1)) + skillBonus(skill) + extra;
}

export const seedBackChance = (skill: number, fertilised: boolean): number =>
  Math.min(
    1,
    CROP_RULE.seedBase + CROP_RULE.seedSkill * clamp(skill, 0, 100) + (fertilised ? CROP_RULE.adubo.seed : 0),
  );

export interface Harvest {
  item: string;
  q: number;
  /** Seed that came back. */
  seed: string | null;
}

export function harvestRoll({ c, a }: IslandPlot, skill: number, rng: () => number = Math.random): Harvest {
  const { item = "", seed = null } = CROPS[c] ?? {};
  const q = harvestYield(c, skill, !!a, rng);
  return { item, q, seed: rng() < seedBackChance(skill, !!a) ? seed : null };
}

export const cropSkillName = (skill: string): string => (skill === "alquimia" ? "Alquimia" : "Culinária");

/** Why a crop cannot be planted; null when it can. */
export function checkSeed(crop: string, level: number, skill: number): string | null {
  const def = CROPS[crop];
  if (!def) return "Essa semente não existe.";
  const name = nameOfItem(def.item);
  if (def.nivel > level)
    return `${name} é reagente: só cresce numa ilha de nível ${def.nivel} (Casa de Pedra) ou maior.`;
  if (skill < def.diff)
    return `Você precisa de ${def.diff} em ${cropSkillName(def.skill)} para cultivar ${name.toLowerCase()} (você tem ${Math.floor(skill)}).`;
  return null;
}
