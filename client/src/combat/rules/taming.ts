import { clamp } from "../../base/numbers";

/** How hard it is to win an animal's trust. */

/** Three stages, each begun with a spoken line; seconds of one. */
export const TAME_STAGE_S = 2.2;
/** So far below an animal's difficulty one may still try. */
export const TAME_MARGIN = 10;
/** An animal that was tamed so often trusts nobody any more. */
export const TAMED_TOO_OFTEN = 3;

/** Chance of an attempt; the crook's bonus comes on top of the skill. */
export const tameChance = (min: number, taming: number, bonus: number, lore: number): number =>
  clamp(0.25 + (taming + bonus + 0.1 * lore - min) / 40, 0.03, 0.95);
