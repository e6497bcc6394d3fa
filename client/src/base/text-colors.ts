/** Colours of what the log and the texts over the head say, where many features share one. */

/** What cannot be done, or is lost. */
export const DENIED = "#ff7070";
/** What went wrong. */
export const FAILURE = "#ff9f70";
/** A refusal, or a small setback. */
export const REFUSAL = "#ffb070";
/** What changes nothing. */
export const QUIET = "#aaaaaa";
/** What there is to do next, or has just come about. */
export const NEWS = "#ffe27a";
/** Gold, and what is as good as gold: pay, prizes, a rich find. */
export const GOLD = "#ffd76a";
/** What the player's own hands have got him. */
export const GAIN = "#bdf5a0";
