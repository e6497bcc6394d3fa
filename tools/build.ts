/*
 * Builds the game, then tells where it lies; a failed build rejects before that.
 */
import { buildGame } from "./lib/serve";

export const HELP = "npm run build    makes dist/, which any web server can serve, from a sub-folder too";

export default async function main(): Promise<void> {
  await buildGame();
  console.log("The game is in dist/.");
}
