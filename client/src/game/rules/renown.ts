import { clamp } from "../../base/numbers";

/** What the world thinks of a character. */

/** Fame and karma go so far either way. */
export const RENOWN_MOST = 15_000;

/** Fame or karma after a change, as a whole number. */
export const renown = (value: number): number => Math.round(clamp(value, -RENOWN_MOST, RENOWN_MOST));

/** So many murders make a murderer. */
export const MURDERER = 5;

/** Seconds of play until one murder is forgotten. */
export const MURDER_DECAY = 1800;
