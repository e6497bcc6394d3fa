import { runLocal } from "./local";

/** Lint and format of the whole tree; "npm run lint -- --write" mends what it can. */
export default (args: string[]): number => runLocal("biome", ["check", ...args]);
