import { readdirSync, readFileSync } from "node:fs";
import { availableParallelism } from "node:os";
import { join } from "node:path";
import type { Browser, Page } from "playwright-core";
import type { ValidationReport, ValidationResult } from "../client/src/debug/types";
import type { SpawnZone } from "../client/src/world/types";
import { launchBrowser, openPage } from "./browser";
import { UsageError } from "./options";
import { enterGame } from "./play";
import type { Served } from "./serve";
import { serveWorld } from "./server/lines";
import { GameServer } from "./server/world";

const CHECKS = "client/src/debug/validation/checks";
/** Pages side by side. Each draws in software, and two cores are the least that it takes. */
const PAGES = Math.min(4, Math.max(1, availableParallelism() >> 1));
/** A page without a result for this long is hanging. */
const PATIENCE_MS = 180_000;
/** These look at drawn frames; the others save the time. */
const DRAWN = new Set(["vila", "desempenho", "render"]);
/** Have one half for each way of drawing. */
const BOTH_WAYS = ["render", "desempenho"];
const LONG_FIRST = ["monstros", "mundo", "desempenho", "vila", "som", "combate", "coleta", "render"];

interface Job {
  group: string;
  direct: boolean;
}

interface Outcome extends Job {
  results: ValidationResult[];
  seconds: number;
  /** Why the group did not finish. */
  broken?: string;
}

const nameOf = ({ group, direct }: Job): string => (direct ? `${group} (desenho direto)` : group);

/** Each file of checks says which group it belongs to. */
function allGroups(): string[] {
  const files = readdirSync(CHECKS, { recursive: true, encoding: "utf8" }).filter((file) => file.endsWith(".ts"));
  const groupOf = (file: string) => /checksOf\("(\w+)"\)/.exec(readFileSync(join(CHECKS, file), "utf8"))?.[1] ?? file;
  const rank = (group: string) => (LONG_FIRST.includes(group) ? LONG_FIRST.indexOf(group) : LONG_FIRST.length);
  return [...new Set(files.map(groupOf))].sort((a, b) => rank(a) - rank(b));
}

/** What the live checks hunt. It comes before all other creatures. */
const GAME_RESERVE: SpawnZone[] = [
  { type: "lobo", x: 124, z: -20, r: 9, count: 1 },
  { type: "coelho", x: 134, z: -12, r: 3, count: 1 },
  { type: "lich", x: 108, z: 60, r: 2, count: 1 },
];

/** A running game that plays one group after the other, with a server of its own behind the page. */
interface Table {
  site: Served;
  page: Page;
  direct: boolean;
  /** Hears each result. */
  onResult: (result: ValidationResult) => void;
}

async function openTable(browser: Browser, direct: boolean): Promise<Table> {
  const site = await serveWorld(new GameServer({ extra: GAME_RESERVE }), { port: 0 });
  const storage: Record<string, string> = { tessmar_quality: "medio" };
  if (direct) storage.tessmar_direto = "1";
  const page = await openPage(browser, { width: 1100, height: 620, storage });
  // No live check may pass because it found no server.
  await page.addInitScript(() => Object.assign(window, { tessmarLive: true }));
  const table: Table = { site, page, direct, onResult: () => {} };
  await page.exposeFunction("tessmarResult", (result: ValidationResult) => table.onResult(result));
  await enterGame(page, site.url);
  return table;
}

async function closeTable(table: Table | null): Promise<void> {
  await table?.page.context().close();
  await table?.site.close();
}

/** Plays one group. Rejects when it hangs, and when the page breaks. */
async function playGroup(table: Table, group: string, results: ValidationResult[]): Promise<void> {
  let watch: NodeJS.Timeout | undefined;
  const hanging = new Promise<never>((_, reject) => {
    const alarm = () => {
      clearTimeout(watch);
      const last = results.at(-1)?.name ?? "none";
      watch = setTimeout(
        () => reject(new Error(`no result for ${PATIENCE_MS / 1000} s; last finished: ${last}`)),
        PATIENCE_MS,
      );
    };
    table.onResult = (result) => {
      results.push(result);
      alarm();
    };
    alarm();
  });
  const run = table.page.evaluate(
    ({ group, draw }) => {
      const { dbg, skipRender } = window.__tessmar;
      if (!dbg) throw new Error("the game has no debug interface");
      skipRender(!draw);
      const onResult = (window as unknown as { tessmarResult(result: unknown): void }).tessmarResult;
      return dbg.validate({ grupos: [group] }, { onResult });
    },
    { group, draw: DRAWN.has(group) },
  ) as Promise<ValidationReport>;
  try {
    const { total } = await Promise.race([run, hanging]);
    if (!total) throw new Error("the group has no checks");
  } finally {
    clearTimeout(watch);
  }
}

/** Takes one job after the other, in the same page as long as that works. Never rejects: outcomes say what broke. */
async function playJobs(browser: Browser, jobs: Job[], outcomes: Outcome[]): Promise<void> {
  let table: Table | null = null;
  for (let job = jobs.shift(); job; job = jobs.shift()) {
    const start = performance.now();
    const results: ValidationResult[] = [];
    let broken: string | undefined;
    try {
      if (table?.direct !== job.direct) {
        await closeTable(table);
        table = null;
        table = await openTable(browser, job.direct);
      }
      await playGroup(table, job.group, results);
    } catch (error) {
      broken = error instanceof Error ? (error.message.split("\n")[0] ?? "") : String(error);
      await closeTable(table);
      table = null;
    }
    outcomes.push({ ...job, results, seconds: (performance.now() - start) / 1000, ...(broken && { broken }) });
  }
  await closeTable(table);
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
  console.log(outcomes.map((outcome) => `${nameOf(outcome)} ${outcome.seconds.toFixed(0)} s`).join(", "));
  return { passed, failed: results.length - passed + broken.length };
}

/** The game's own validation suite, played in headless pages side by side. `groups` empty: all of them. */
export async function runSuite(groups: string[] = []): Promise<{ passed: number; failed: number }> {
  const known = allGroups();
  const unknown = groups.filter((group) => !known.includes(group));
  if (unknown.length) throw new UsageError(`No such group: ${unknown.join(", ")}. There are: ${known.join(", ")}`);
  const wanted = groups.length ? known.filter((group) => groups.includes(group)) : known;
  const jobs: Job[] = wanted.map((group) => ({ group, direct: false }));
  jobs.push(...wanted.filter((group) => BOTH_WAYS.includes(group)).map((group) => ({ group, direct: true })));

  const outcomes: Outcome[] = [];
  const browser = await launchBrowser();
  try {
    await Promise.all(Array.from({ length: PAGES }, () => playJobs(browser, jobs, outcomes)));
  } finally {
    await browser.close();
  }
  return print(outcomes);
}

/** npm run suite -- [group …] */
export default async function main(args: string[]): Promise<number> {
  return (await runSuite(args)).failed ? 1 : 0;
}
