/*
 * Turns characters into flat entries of numbers, then ranks those entries once per category. The
 * category table drives both the types and the ranking, so a new key there also needs a value in
 * `honorEntry`.
 */
import type { CharacterState } from "../../../game/rules/types";

/** The honour board's lists. */

export const HONOR_BOARD = { x: 8, z: -6, r: 3 } as const;
export const HONOR_TOP = 10;

export const HONOR_CATEGORIES = [
  ["fame", "Fama"],
  ["karma", "Karma"],
  ["bosses", "Chefes abatidos"],
  ["gms", "Grão-Mestres"],
  ["champs", "Campeões"],
] as const;

export type HonorCategory = (typeof HONOR_CATEGORIES)[number][0];

export type HonorEntry = { name: string } & Record<HonorCategory, number>;

/** Name and value, the best first. */
export type HonorLists = Record<HonorCategory, { name: string; v: number }[]>;

export function honorEntry(
  character: Pick<CharacterState, "name" | "skills"> & Partial<Pick<CharacterState, "fame" | "karma" | "honor">>,
): HonorEntry {
  const { name, fame, karma, honor, skills } = character;
  return {
    name: (name || "Viajante").slice(0, 16),
    fame: Math.round(fame ?? 0),
    karma: Math.round(karma ?? 0),
    bosses: honor?.bosses ?? 0,
    gms: Object.values(skills ?? {}).filter((value) => value >= 100).length,
    champs: honor?.champs ?? 0,
  };
}

export function honorRanking(entries: readonly HonorEntry[], n = HONOR_TOP): HonorLists {
  // Filtering comes before the cut to `n`, so zeros take no places. `map` makes a new array, so
  // sorting leaves the caller's entries in order. Karma of 5, 0 and -20 gives 5, then -20.
  const listOf = (category: HonorCategory) =>
    entries
      .map((entry) => ({ name: entry.name, v: entry[category] }))
      // A bad name is a name, too.
      .filter(({ v }) => (category === "karma" ? v !== 0 : v > 0))
      .sort((a, b) => b.v - a.v || a.name.localeCompare(b.name))
      .slice(0, n);
  return Object.fromEntries(HONOR_CATEGORIES.map(([category]) => [category, listOf(category)])) as HonorLists;
}
