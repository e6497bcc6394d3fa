import { clamp } from "../../base/numbers";
import type { Rng } from "../../base/random";

/** How practice turns into skill. */

/** The highest chance that a training rate can lift a roll to; the rest is paid out as a bigger gain. */
const RATE_CHANCE_CAP = 0.9;

export function rateChance(chance: number, rate = 1): { chance: number; extra: number } {
  if (rate === 1) return { chance, extra: 1 };
  const boosted = chance * rate;
  const capped = Math.min(RATE_CHANCE_CAP, boosted);
  return { chance: capped, extra: capped > 0 ? Math.max(1, boosted / capped) : 1 };
}

/** A step times a factor, in whole tenths; a fraction of a tenth is a chance of one more. */
export function rateGain(step: number, factor: number, rnd: Rng = Math.random): number {
  const tenths = Number((step * factor).toFixed(6)) * 10;
  const whole = Math.floor(tenths + 1e-9);
  const more = tenths - whole > 1e-9 && rnd() < tenths - whole ? 1 : 0;
  return Math.max(step, (whole + more) / 10);
}

/** Chance of a gain: best near one's own level, ever smaller toward the cap. */
export function gainChance(value: number, cap: number, difficulty: number, factor: number): number {
  const off = difficulty - value;
  const window = off < -25 ? 0.25 : off > 25 ? 0.1 : 1;
  const room = 1 - value / (cap + 10);
  return clamp(0.5 * room * room * (value < 50 ? 1 : 0.5) * window * factor, 0.004, 0.6);
}

export const tenth = (v: number): number => Math.round(v * 10) / 10;
