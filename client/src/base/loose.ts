import { finite } from "./numbers";

/** Reading what comes from a save or a message, where any field may be anything. */

export type Loose = { [field: string]: unknown };

export const isRecord = (v: unknown): v is Loose => typeof v === "object" && v !== null && !Array.isArray(v);

/** A finite number, also one written as text, or the given default. */
export function numberFrom(v: unknown, otherwise: number): number {
  const n = typeof v === "object" || v === undefined || v === "" ? Number.NaN : Number(v);
  return Number.isFinite(n) ? n : otherwise;
}

/** A whole number of at least `least`, or that. */
export const wholeFrom = (v: unknown, least: number): number => Math.max(least, Math.trunc(finite(v, least)));

/** Whether a value is a finite number above 0. */
export const above0 = (v: unknown): v is number => finite(v, 0) > 0;
