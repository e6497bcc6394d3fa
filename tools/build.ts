import { buildGame } from "./serve";

/** Makes dist/, which any web server can serve, from a sub-folder too. */
export default async function main(): Promise<void> {
  await buildGame();
  console.log("The game is in dist/.");
}
