import { SKILLS, START } from "../../data/hero/skills";
import { TEMPLATES } from "../../data/hero/templates";
import type { CharacterBuild, StatKey } from "../../game/types";

/** What a new character may be: every change of the creation form passes through here. */

/** Every button changes a value by this much; a chosen skill holds at least as much. */
export const STEP = 5;
const NEW_SKILL = 30;
export const NAME_MIN = 3;
export const NAME_MAX = 16;

export interface Allocation {
  /** The ready-made character it still equals, or null once a point was moved by hand. */
  template: string | null;
  skills: Record<string, number>;
  stats: Record<StatKey, number>;
}

export function fromTemplate(key: string): Allocation {
  const template = TEMPLATES[key];
  return {
    template: template ? key : null,
    skills: { ...template?.skills },
    stats: template ? { ...template.stats } : { str: 30, dex: 30, int: 30 },
  };
}

const sum = (values: Record<string, number>): number => Object.values(values).reduce((a, b) => a + b, 0);

export const statsLeft = (a: Allocation): number => START.statPoints - sum(a.stats);
export const skillsLeft = (a: Allocation): number => START.skillPoints - sum(a.skills);
export const skillCount = (a: Allocation): number => Object.keys(a.skills).length;

/** The changes below answer whether the rules allow them, and leave the allocation alone when not. */

export function changeStat(a: Allocation, stat: StatKey, by: number): boolean {
  const value = a.stats[stat] + by;
  if (value < START.statMin || value > START.statMax || (by > 0 && by > statsLeft(a))) return false;
  a.stats[stat] = value;
  a.template = null;
  return true;
}

export function changeSkill(a: Allocation, skill: string, by: number): boolean {
  const value = (a.skills[skill] ?? 0) + by;
  if (!(skill in a.skills) || value < STEP || value > START.skillMax || (by > 0 && by > skillsLeft(a))) return false;
  a.skills[skill] = value;
  a.template = null;
  return true;
}

export function toggleSkill(a: Allocation, skill: string): boolean {
  if (skill in a.skills) {
    delete a.skills[skill];
  } else {
    const left = skillsLeft(a);
    if (!SKILLS[skill] || skillCount(a) >= START.skillCount || left < STEP) return false;
    a.skills[skill] = Math.min(START.skillMax, left, NEW_SKILL);
  }
  a.template = null;
  return true;
}

export const cleanName = (typed: string): string => typed.trim().replace(/[<>]/g, "").trim();

export type CreationFault = "name" | "stats" | "skills";

/** What keeps the character out of the world, the first thing first. Unspent skill points do not. */
export function creationFault(name: string, a: Allocation): CreationFault | null {
  if (cleanName(name).length < NAME_MIN) return "name";
  if (statsLeft(a) !== 0) return "stats";
  if (skillCount(a) === 0 || skillsLeft(a) < 0) return "skills";
  return null;
}

export const specOf = (a: Allocation): string | CharacterBuild =>
  a.template ?? { skills: { ...a.skills }, stats: { ...a.stats } };
