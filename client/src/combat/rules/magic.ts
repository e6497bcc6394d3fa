import { clamp01 } from "../../base/numbers";
import { type Rng, randBetween } from "../../base/random";
import { CIRCLE_MIN } from "../../data/index";
import type { Range, SpellDef } from "../../data/types";

/** The arithmetic of spells. Seconds, and skill points. */

/** What a scroll makes easier, and what a staff's magic is worth. */
const SCROLL_EASE = 25;
const STAFF_SKILL = 0.4;
/** What runs through the ground from the caster's feet loses this much of its strength on the way. */
export const QUAKE = 0.8;
/** From failure that is certain to success that is. */
const SPAN = 40;

export const difficultyOf = (circle: number): number => CIRCLE_MIN[circle] ?? 0;

export const castChanceOf = (circle: number, magic: number, staff: number, fromScroll: boolean): number =>
  clamp01((magic + STAFF_SKILL * staff - difficultyOf(circle) + (fromScroll ? SCROLL_EASE : 0)) / SPAN);

/** A master is a little quicker. */
export const castSeconds = (circle: number, magic: number): number => 0.25 + 0.25 * circle - (magic >= 100 ? 0.1 : 0);

export interface Caster {
  magic: number;
  /** Skill in judging minds. */
  evaluate: number;
  int: number;
  /** Magic of the weapon. */
  staff: number;
  /** Fraction that the mount adds. */
  ride: number;
}

export const powerOf = ({ evaluate, int, staff, ride }: Caster): number =>
  (1 + evaluate / 160 + int / 400 + staff / 100) * (1 + ride);

/** The numbers of damage and healing spells; nothing for all others. */
export const amountOf = ({ amt }: SpellDef): Range => (Array.isArray(amt) ? (amt as unknown as Range) : [0, 0]);

/** Damage of a spell before the target's resistance. */
export function spellStrength(
  spell: SpellDef,
  { magic, int }: Pick<Caster, "magic" | "int">,
  power: number,
  level: number,
  rnd: Rng = Math.random,
): number {
  const d = randBetween(...amountOf(spell), rnd) * power * (1 + magic / 300);
  return spell.int ? Math.min(1.4 * d, 0.6 * (int - 0.5 * level) + 0.6 * d) : d;
}

/** Chance that a creature shakes a spell off: curses wholly, damage by half. */
export const resistChance = (resist: number | undefined): number => (0.6 * (resist ?? 0)) / 100;

export const healingOf = (spell: SpellDef, magic: number, evaluate: number, rnd: Rng = Math.random): number =>
  Math.round(randBetween(...amountOf(spell), rnd) * (1 + magic / 200 + evaluate / 300));

/** The first circle that still teaches somebody with this much magic. */
export function recommendedCircle(magic: number): number {
  for (let circle = 1; circle < 8; circle++) if (CIRCLE_MIN[circle]! + 20 >= magic - 25) return circle;
  return 8;
}
