/*
 * Serves the listening page from the sources, prints its address and then leaves the waiting and
 * the result to untilStopped.
 */
import { serveSources, untilStopped } from "./lib/serve";

export const HELP =
  "npm run listen    serves a page on which every sound and all music can be heard without a game, until it is stopped";

export default async function main(): Promise<number> {
  const site = await serveSources("listen/index.html");
  console.log(`\n  All sounds and music: ${site.url}\n`);
  return untilStopped(site);
}
