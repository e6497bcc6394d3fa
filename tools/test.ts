/*
 * Runs the project's checks one after another and prints a line for each, then a total. The steps
 * stand in a table whose order is the order of the run; each yields a tally, and main adds them
 * up. A step that throws counts as one failure, and main returns 1 if anything failed. What could
 * not be played is reported but fails nothing.
 */
import { readFileSync, rmSync } from "node:fs";
import { soundRun } from "../workshop/listen/run";
import { playBrowsers } from "./browsers";
import { runLocal, TYPES } from "./lib/local";
import { UsageError } from "./lib/options";
import { browserRun } from "./runs/browser-run";
import { runSuite } from "./suite";

interface Tally {
  passed: number;
  failed: number;
  /** What could not be played on this machine. */
  missing?: string[];
}

const oneCheck = (ok: boolean): Tally => (ok ? { passed: 1, failed: 0 } : { passed: 0, failed: 1 });

/** Runs the Node tests and reads their count from the runner's own report. */
function nodeTests(): Tally {
  // The process id keeps two runs at the same time from reading each other's report.
  const report = `node_modules/.cache/tessmar/node-tests-${process.pid}.json`;
  const code = runLocal("vitest", ["run", "--reporter=default", "--reporter=json", `--outputFile.json=${report}`]);
  try {
    const { numPassedTests, numFailedTests } = JSON.parse(readFileSync(report, "utf8"));
    // A file that cannot be loaded fails the run without a failed test.
    return { passed: numPassedTests, failed: Math.max(numFailedTests, code ? 1 : 0) };
  } finally {
    // Without force, a run that never wrote its report would fail here and hide the read error.
    rmSync(report, { force: true });
  }
}

/**
 * TYPES.every stops at the first set of options that fails, so the type check counts as one check
 * however many sets there are.
 */
const STEPS: [string, (quick: boolean) => Tally | Promise<Tally>][] = [
  ["type check", () => oneCheck(TYPES.every((options) => runLocal("tsc", options) === 0))],
  ["lint", () => oneCheck(runLocal("biome", ["ci"]) === 0)],
  ["Node tests", nodeTests],
  ["browser run", browserRun],
  ["WebKit", (quick) => (quick ? { passed: 0, failed: 0, missing: ["a quick run"] } : playBrowsers(["webkit"]))],
  ["sound run", soundRun],
  ["validation suite", (quick) => runSuite({ quick })],
];

export const HELP = `npm test             everything that says whether the project is sound
npm test -- quick    the same without the checks that look at drawn frames`;

/** A failed step does not stop the others. */
export default async function main(args: string[]): Promise<number> {
  const unknown = args.find((arg) => arg !== "quick");
  if (unknown) throw new UsageError(`"${unknown}" means nothing here. There is only "quick".`);
  const quick = args.includes("quick");
  const total: Tally = { passed: 0, failed: 0 };
  const lines: string[] = [];
  for (const [name, run] of STEPS) {
    console.log(`\n== ${name}`);
    const start = performance.now();
    let tally: Tally;
    try {
      // Awaiting takes plain tallies and promises alike, and keeps the steps from overlapping.
      tally = await run(quick);
    } catch (error) {
      console.error(error instanceof Error ? error.message : error);
      tally = oneCheck(false);
    }
    const seconds = ((performance.now() - start) / 1000).toFixed(1);
    // Shown only when nothing failed: a tally with 2 failures and something missing reads "2
    // failed".
    const sound = tally.missing?.length ? `NOT PLAYED (${tally.missing.join("; ")})` : "fine";
    lines.push(`${name}: ${tally.failed ? `${tally.failed} failed` : sound}, ${seconds} s`);
    total.passed += tally.passed;
    total.failed += tally.failed;
  }
  console.log(`\n${lines.join("\n")}\n\n${total.passed} passed, ${total.failed} failed`);
  return total.failed ? 1 : 0;
}
