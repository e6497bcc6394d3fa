/** Reading what comes from a save or a message, where any field may be anything. */

export type Loose = { [field: string]: unknown };

export const isRecord = (v: unknown): v is Loose => typeof v === "object" && v !== null && !Array.isArray(v);

/** A whole number of at least `least`, or that. */
export const wholeFrom = (v: unknown, least: number): number =>
  typeof v === "number" && Number.isFinite(v) ? Math.max(least, Math.trunc(v)) : least;

/** Whether a value is a finite number above 0. */
export const above0 = (v: unknown): v is number => typeof v === "number" && Number.isFinite(v) && v > 0;
