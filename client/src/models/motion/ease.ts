import { clamp01 } from "../../base/numbers";

/** Maps 0..1 onto 0..1, slow at both ends. */
export const easeInOutQuad = (x: number): number => (x < 0.5 ? 2 * x * x : 1 - 2 * (1 - x) * (1 - x));

/** Something that happens by degrees, from 0 to 1. */
export interface Weighted {
  weight: number;
}

/** Keeps a weight between 0 and 1, and lets it start and end slowly. */
export function ease(what: Weighted): void {
  what.weight = easeInOutQuad(clamp01(what.weight));
}
