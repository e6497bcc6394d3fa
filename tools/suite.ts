import { availableParallelism, totalmem } from "node:os";
import type { Page } from "playwright-core";
import type { DebugApi, ValidationReport, ValidationResult } from "../client/src/debug/types";
import type { SpawnZone } from "../client/src/world/types";
import { serveWorld } from "../server/lines";
import { GameServer } from "../server/world";
import { launchBrowser, openPage, PATIENCE_MS } from "./lib/browser";
import { readOptions, readQualities, UsageError } from "./lib/options";
import { enterGame } from "./lib/play";

/**
 * Pages side by side, each in a browser of its own: pages of one browser wait for each other's drawing. They draw in
 * software. Two cores and two gigabytes are the least that each takes, and others want memory, too.
 */
const PAGES = Math.max(1, Math.min(4, availableParallelism() >> 1, Math.round(totalmem() / 4e9)));
/** A page takes so many checks of one group at a time: few enough that no page has long to do when the others are done. */
const SHARE = 8;

/** How long one check may go on, however busy it is. */
const LONGEST_MS = 3_600_000;

/** Some checks of one group, for one page. */
interface Job {
  group: string;
  names: string[];
  direct: boolean;
}

interface Outcome extends Job {
  results: ValidationResult[];
  seconds: number;
  /** Why the checks did not all finish. */
  broken?: string;
}

const nameOf = ({ group, direct }: Job): string => (direct ? `${group} (desenho direto)` : group);

type Check = Awaited<ReturnType<DebugApi["checks"]>>[number];

/** Shares the checks out. What is drawn takes longest and comes first. */
function makeJobs(checks: readonly Check[]): Job[] {
  const jobs: Job[] = [];
  for (const direct of [false, true]) {
    const asked = direct ? checks.filter((check) => check.bothWays) : checks;
    for (const group of new Set(asked.map((check) => check.group))) {
      const names = asked.filter((check) => check.group === group).map((check) => check.name);
      for (let i = 0; i < names.length; i += SHARE) jobs.push({ group, direct, names: names.slice(i, i + SHARE) });
    }
  }
  const drawn = new Set(checks.filter((check) => check.draws).map((check) => check.name));
  const heavy = ({ names }: Job) => names.filter((name) => drawn.has(name)).length;
  return jobs.sort((one, other) => Number(one.direct) - Number(other.direct) || heavy(other) - heavy(one));
}

/** What the live checks hunt. It comes before all other creatures. */
const GAME_RESERVE: SpawnZone[] = [
  { type: "lobo", x: 124, z: -20, r: 9, count: 1 },
  { type: "lich", x: 108, z: 60, r: 2, count: 1 },
];

/** A running game that plays one job after the other, with a browser and a server of its own. */
interface Table {
  page: Page;
  direct: boolean;
  /** Hears each result, and what checks are doing, once a second. */
  onResult: (result: ValidationResult) => void;
  onUse: (what: string) => void;
  close(): Promise<void>;
}

async function openTable(quality: string, direct: boolean): Promise<Table> {
  const site = await serveWorld(new GameServer({ extra: GAME_RESERVE }), { port: 0 });
  const browser = await launchBrowser();
  const close = async () => {
    await browser.close();
    await site.close();
  };
  try {
    const storage: Record<string, string> = { tessmar_quality: quality };
    if (direct) storage.tessmar_direto = "1";
    const page = await openPage(browser, { width: 1100, height: 620, storage });
    // No live check may pass because it found no server.
    await page.addInitScript(() => Object.assign(window, { tessmarLive: true }));
    const table: Table = { page, direct, onResult: () => {}, onUse: () => {}, close };
    await page.exposeFunction("tessmarResult", (result: ValidationResult) => table.onResult(result));
    await page.exposeFunction("tessmarUse", (what: string) => table.onUse(what));
    await enterGame(page, site.url);
    await page.evaluate(() => void window.__tessmar.skipRender(true)); // a check that looks at frames says so
    return table;
  } catch (error) {
    await close();
    throw error;
  }
}

/** Plays some checks. Rejects when one hangs or never ends, and when the page breaks. */
async function playJob(table: Table, { group, names }: Job, results: ValidationResult[]): Promise<void> {
  let watch: NodeJS.Timeout | undefined;
  const hanging = new Promise<never>((_, reject) => {
    let began = performance.now();
    const alarm = (last: string) => {
      clearTimeout(watch);
      const left = began + LONGEST_MS - performance.now();
      const give = () => {
        const minutes = Math.round((performance.now() - began) / 60_000);
        const what = names[results.length] ?? "the end";
        reject(new Error(`"${what}" hangs after ${minutes} minutes; among the last that it used: ${last}`));
      };
      watch = setTimeout(give, Math.min(PATIENCE_MS, left));
    };
    table.onResult = (result) => {
      results.push(result);
      began = performance.now();
      alarm("nothing");
    };
    table.onUse = alarm;
    alarm("nothing");
  });
  const run = table.page.evaluate(
    ({ group, names }) => {
      const { dbg } = window.__tessmar;
      if (!dbg) throw new Error("the game has no debug interface");
      const { tessmarResult: onResult, tessmarUse: tell } = window as unknown as {
        tessmarResult(result: unknown): void;
        tessmarUse(what: string): void;
      };
      let told = 0;
      const onUse = (what: string) => {
        const now = performance.now();
        if (now - told < 1000) return;
        told = now;
        tell(what);
      };
      return dbg.validate({ grupos: [group] }, { names, onResult, onUse });
    },
    { group, names },
  ) as Promise<ValidationReport>;
  try {
    const { total } = await Promise.race([run, hanging]);
    if (total !== names.length) throw new Error(`${total} of ${names.length} checks were played`);
  } finally {
    clearTimeout(watch);
  }
}

/** Takes one job after the other, in the same page as long as that works. Never rejects: outcomes say what broke. */
async function playJobs(
  open: (direct: boolean) => Promise<Table>,
  table: Table | null,
  jobs: Job[],
  outcomes: Outcome[],
): Promise<void> {
  for (let job = jobs.shift(); job; job = jobs.shift()) {
    const start = performance.now();
    const results: ValidationResult[] = [];
    let broken: string | undefined;
    try {
      if (table?.direct !== job.direct) {
        await table?.close();
        table = null;
        table = await open(job.direct);
      }
      await playJob(table, job, results);
    } catch (error) {
      broken = error instanceof Error ? (error.message.split("\n")[0] ?? "") : String(error);
      await table?.close();
      table = null;
    }
    outcomes.push({ ...job, results, seconds: (performance.now() - start) / 1000, ...(broken && { broken }) });
  }
  await table?.close();
}

function print(outcomes: Outcome[]): { passed: number; failed: number } {
  const results = outcomes.flatMap((outcome) => outcome.results);
  const passed = results.filter((result) => result.ok).length;
  const broken = outcomes.filter((outcome) => outcome.broken);
  for (const outcome of outcomes) {
    for (const { ok, name, error } of outcome.results)
      if (!ok) console.error(`✗ ${nameOf(outcome)} › ${name}: ${error}`);
    if (outcome.broken) console.error(`✗ ${nameOf(outcome)} did not finish: ${outcome.broken}`);
  }
  console.log(
    `${passed} / ${results.length} checks, ${results.reduce((sum, each) => sum + each.checks, 0)} assertions`,
  );
  const seconds = new Map<string, number>();
  for (const one of outcomes) seconds.set(nameOf(one), (seconds.get(nameOf(one)) ?? 0) + one.seconds);
  console.log([...seconds].map(([name, time]) => `${name} ${time.toFixed(0)} s`).join(", "));
  return { passed, failed: results.length - passed + broken.length };
}

interface SuiteOptions {
  /** None: all of them. */
  groups?: readonly string[];
  /** Leaves out the checks that look at drawn frames. */
  quick?: boolean;
  quality?: string;
}

/** The game's own validation suite, played in headless pages side by side. */
export async function runSuite({ groups = [], quick = false, quality = "medio" }: SuiteOptions = {}): Promise<{
  passed: number;
  failed: number;
}> {
  const outcomes: Outcome[] = [];
  const open = (direct: boolean) => openTable(quality, direct);
  const first = await open(false);
  const all = (await first.page.evaluate(() => window.__tessmar.dbg?.checks())) ?? [];
  const known = new Set(all.map((check) => check.group));
  const unknown = groups.filter((group) => !known.has(group));
  if (unknown.length) {
    await first.close();
    throw new UsageError(`No such group: ${unknown.join(", ")}. There are: ${[...known].sort().join(", ")}`);
  }
  const jobs = makeJobs(
    all.filter((check) => (!groups.length || groups.includes(check.group)) && !(quick && check.draws)),
  );
  const tables = Array.from({ length: Math.min(PAGES, jobs.length) }, (_, i) => (i === 0 ? first : null));
  await Promise.all(tables.map((table) => playJobs(open, table, jobs, outcomes)));
  return print(outcomes);
}

export const HELP = `npm run suite -- [group …] [--quality Q] [--quick]
                     plays the game's own checks, at "medio" or another quality; "--quick" leaves out those that
                     look at drawn frames`;

export default async function main(args: string[]): Promise<number> {
  const { options, words } = readOptions(args, { quick: false, quality: "medio" });
  const [quality] = readQualities(options.quality);
  return (await runSuite({ ...options, quality, groups: words })).failed ? 1 : 0;
}
