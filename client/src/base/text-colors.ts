/** Colours of what the log and the texts over the head say, where many features share one. */

/** A refusal, or a small setback. */
export const REFUSAL = "#ffb070";
