/*
 * Runs type checks, lint and tests in turn, over everything or over the given paths, and folds
 * their exit codes into one.
 */
import { existsSync, statSync } from "node:fs";
import { dirname } from "node:path";
import { runLocal, TYPES } from "./lib/local";
import { UsageError } from "./lib/options";

export const HELP = `npm run check            types, lint, Node tests, and the game's own checks that need no page: no browser
npm run check PATH       the same for one folder, or for a file and the tests beside it`;

const HEADLESS_CHECKS = "client/src/debug/validation/headless.test.ts";

/** A failed step does not stop the others. */
export default function main(args: string[]): number {
  const missing = args.find((path) => !existsSync(path));
  if (missing) throw new UsageError(`There is no "${missing}".`);
  // A file becomes its folder here, so that the tests beside it run; biome still gets the file
  // alone.
  const folders = args.map((path) => (statSync(path).isFile() ? dirname(path) : path));
  // Vitest runs only what its filters match, so the headless checks must be named once folders
  // are.
  const codes = [
    ...TYPES.map((options) => runLocal("tsc", options)),
    runLocal("biome", ["check", ...args]),
    runLocal("vitest", ["run", "--reporter=dot", ...folders, ...(folders.length ? [HEADLESS_CHECKS] : [])]),
  ];
  return codes.some((code) => code !== 0) ? 1 : 0;
}
