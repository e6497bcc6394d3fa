/*
 * Takes one browser after another through the same journey in the built game, against a single
 * server that stays up for the whole run. A name ends as passed, failed or missing in one shared
 * outcome, which is printed as it grows and then turned into the exit code. The server is closed
 * even when a browser throws on opening.
 */
import { readOptions, UsageError } from "./lib/options";
import { type Served, serveBuilt } from "./lib/serve";
import { BROWSERS, type BrowserName, openBrowser } from "./lib/visitors/browsers";
import { journey } from "./runs/journey-run";

export const HELP = `npm run browsers -- [${BROWSERS.join(" | ")} …] [--starts N]
                     plays the built game in every browser that the machine has or can install: from the title to
                     another land, and on the next morning
  --starts N         so many titles in a row before a hero is made    (10)`;

interface Outcome {
  passed: number;
  failed: number;
  /** Browsers that are not to be had here, and why. */
  missing: string[];
}

/** A small window: all of them draw in software. */
const SIZE = { width: 900, height: 480 };

async function playIn(name: BrowserName, site: Served, starts: number, outcome: Outcome): Promise<void> {
  const visitor = await openBrowser(name, SIZE);
  // A string in place of a visitor is the reason why this browser cannot be had. It counts neither
  // as passed nor as failed.
  if (typeof visitor === "string") {
    outcome.missing.push(`${name} is ${visitor}`);
    return;
  }
  const start = performance.now();
  // A journey that breaks off becomes a single fault, so the next browser still gets its turn, and
  // the visitor is closed either way.
  const faults = await journey(visitor, site.url, starts)
    .catch((error: unknown) => [String(error)])
    .finally(visitor.close);
  if (faults.length) outcome.failed++;
  else outcome.passed++;
  const seconds = Math.round((performance.now() - start) / 1000);
  console.log(`${faults.length ? "✗" : "✓"} ${visitor.name}, ${seconds} s`);
  for (const fault of faults) console.error(`  ${fault}`);
}

/** Plays the game in browsers of several makes, one after the other. */
export async function playBrowsers(names: readonly BrowserName[], starts = 10): Promise<Outcome> {
  const outcome: Outcome = { passed: 0, failed: 0, missing: [] };
  const site = await serveBuilt();
  try {
    for (const name of names) await playIn(name, site, starts, outcome);
  } finally {
    await site.close();
  }
  for (const line of outcome.missing) console.log(`– ${line}`);
  return outcome;
}

export default async function main(args: string[]): Promise<number> {
  const { options, words } = readOptions(args, { starts: 10 });
  const unknown = words.find((word) => !(BROWSERS as string[]).includes(word));
  if (unknown) throw new UsageError(`No browser "${unknown}" is known here, only ${BROWSERS.join(", ")}.`);
  const { failed, passed } = await playBrowsers(words.length ? (words as BrowserName[]) : BROWSERS, options.starts);
  // When every browser is missing, nothing was proved: 0 failed and 0 passed still give 1.
  return failed || !passed ? 1 : 0;
}
