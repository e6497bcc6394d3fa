/*
 * No filter takes everything; an object goes by group, other values by group or part of the name.
 */
import type { ValidationCheck, ValidationFilter } from "../types";

/** Whether a filter selects a check. */
export function selects(filter: ValidationFilter, { group, name }: Pick<ValidationCheck, "group" | "name">): boolean {
  if (!filter) return true;
  if (typeof filter === "object") {
    // `grupos` wins when both lists are given.
    if (filter.grupos) return filter.grupos.includes(group);
    if (filter.menos) return !filter.menos.includes(group);
  }
  const text = String(filter);
  return group === text || name.toLowerCase().includes(text.toLowerCase());
}
