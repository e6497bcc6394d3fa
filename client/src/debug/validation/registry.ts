import type { ValidationCheck } from "../types";

/** Every check, in the order in which they run. */
export const validations: ValidationCheck[] = [];

export function addValidation(
  group: string,
  name: string,
  f: ValidationCheck["f"],
  options: Record<string, unknown> = {},
): void {
  validations.push({ group, name, f, ...options });
}

interface Numbered extends ValidationCheck {
  number: number;
}

const waiting: Numbered[] = [];

/** For a file of checks: names its group once. Numbers give the order of the whole suite. */
export const checksOf =
  (group: string) =>
  (number: number, name: string, f: ValidationCheck["f"]): void => {
    if (waiting.some((other) => other.number === number && other.name === name))
      throw new Error(`check ${number} "${name}" is registered twice`);
    waiting.push({ number, group, name, f });
  };

/** Called once, when all files of checks are loaded. Checks of one number keep their order. */
export function registerChecks(): void {
  for (const { group, name, f } of waiting.sort((a, b) => a.number - b.number)) addValidation(group, name, f);
  waiting.length = 0;
}
