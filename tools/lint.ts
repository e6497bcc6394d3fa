/*
 * Passes its arguments on to Biome's check command and returns the resulting number.
 */
import { runLocal } from "./lib/local";

export const HELP = `npm run lint               lint and format of the whole tree
npm run lint -- --write    mends what it can`;

export default (args: string[]): number => runLocal("biome", ["check", ...args]);
