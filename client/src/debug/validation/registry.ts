import type { CheckNeeds, ValidationCheck } from "../types";

/** Every check, in the order in which they run. */
export const validations: ValidationCheck[] = [];

export function addValidation(group: string, name: string, f: ValidationCheck["f"], options: CheckNeeds = {}): void {
  validations.push({ group, name, f, ...options });
}

interface Numbered extends ValidationCheck {
  number: number;
}

const waiting: Numbered[] = [];

/**
 * For a file of checks: names its group once, and what all of them need of their page. Numbers give the order of the
 * whole suite. A single check tells needs of its own last.
 */
export const checksOf =
  (group: string, needs?: CheckNeeds) =>
  (number: number, name: string, f: ValidationCheck["f"], ownNeeds?: CheckNeeds): void => {
    if (waiting.some((other) => other.number === number && other.name === name))
      throw new Error(`check ${number} "${name}" is registered twice`);
    waiting.push({ number, group, name, f, ...needs, ...ownNeeds });
  };

/** Called once, when all files of checks are loaded. Checks of one number keep their order. */
export function registerChecks(): void {
  for (const { number, group, name, f, ...needs } of waiting.sort((a, b) => a.number - b.number))
    addValidation(group, name, f, needs);
  waiting.length = 0;
}
