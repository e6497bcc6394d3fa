import { readdirSync } from "node:fs";
import { basename } from "node:path";
import type { Browser, Page } from "playwright-core";
import type { ValidationReport, ValidationResult } from "../client/src/debug/types";
import { launchBrowser, openPage } from "./browser";
import { UsageError } from "./options";
import { enterGame } from "./play";
import { buildGame, type Served, serveBuilt } from "./serve";

const CHECKS = "client/src/debug/validation/checks";
/** Pages side by side. Each draws in software, on several cores. */
const PAGES = 4;
/** A page without a result for this long is hanging. */
const PATIENCE_MS = 180_000;
/** These look at drawn frames; the others save the time. */
const DRAWN = new Set(["vila", "desempenho", "render"]);
/** Have one half for each way of drawing. */
const BOTH_WAYS = ["render", "desempenho"];
const LONG_FIRST = ["mundo", "desempenho", "vila", "som", "combate", "coleta", "render"];
/** Some checks need a date before the first weeks of 2027. */
const FIRST_DAY = Date.UTC(2026, 11, 1, 12);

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

/** Groups are named like their files. */
function allGroups(): string[] {
  const files = readdirSync(CHECKS, { recursive: true, encoding: "utf8" }).filter((file) => file.endsWith(".ts"));
  const rank = (group: string) => (LONG_FIRST.includes(group) ? LONG_FIRST.indexOf(group) : LONG_FIRST.length);
  return files.map((file) => basename(file, ".ts")).sort((a, b) => rank(a) - rank(b));
}

async function openGame(browser: Browser, site: Served, direct: boolean): Promise<Page> {
  const storage: Record<string, string> = { tessmar_quality: "medio" };
  if (direct) storage.tessmar_direto = "1";
  const page = await openPage(browser, { width: 1100, height: 620, storage });
  // The date moves, the timers do not: a faked clock would stop frames and sound.
  await page.addInitScript((firstDay) => {
    const shift = firstDay - Date.now();
    const now = Date.now.bind(Date);
    const RealDate = Date;
    const moved = function (this: unknown, ...args: []) {
      if (!new.target) return new RealDate(now() + shift).toString();
      return args.length ? new RealDate(...args) : new RealDate(now() + shift);
    };
    moved.prototype = RealDate.prototype;
    window.Date = Object.assign(moved, { UTC: RealDate.UTC, parse: RealDate.parse, now: () => now() + shift }) as never;
  }, FIRST_DAY);
  await enterGame(page, site.url);
  return page;
}

/** Runs one group in a fresh page. Never rejects: what broke is said in the outcome. */
async function runGroup(browser: Browser, site: Served, job: Job): Promise<Outcome> {
  const start = performance.now();
  const results: ValidationResult[] = [];
  let page: Page | null = null;
  let watch: NodeJS.Timeout | undefined;
  let broken: string | undefined;
  try {
    page = await openGame(browser, site, job.direct);
    let alarm = () => {};
    const hanging = new Promise<never>((_, reject) => {
      alarm = () => {
        clearTimeout(watch);
        const last = results.at(-1)?.name ?? "none";
        watch = setTimeout(
          () => reject(new Error(`no result for ${PATIENCE_MS / 1000} s; last finished: ${last}`)),
          PATIENCE_MS,
        );
      };
    });
    await page.exposeFunction("tessmarResult", (result: ValidationResult) => {
      results.push(result);
      alarm();
    });
    alarm();
    const run = page.evaluate(
      ({ group, draw }) => {
        const { dbg, skipRender } = window.__tessmar;
        if (!dbg) throw new Error("the game has no debug interface");
        skipRender(!draw);
        const onResult = (window as unknown as { tessmarResult(result: unknown): void }).tessmarResult;
        return dbg.validate({ grupos: [group] }, { onResult });
      },
      { group: job.group, draw: DRAWN.has(job.group) },
    ) as Promise<ValidationReport>;
    const { total } = await Promise.race([run, hanging]);
    if (!total) broken = "the group has no checks";
  } catch (error) {
    broken = error instanceof Error ? (error.message.split("\n")[0] ?? "") : String(error);
  } finally {
    clearTimeout(watch);
    await page?.context().close();
  }
  return { ...job, results, seconds: (performance.now() - start) / 1000, ...(broken && { broken }) };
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

  const site = await serveBuilt();
  const browser = await launchBrowser();
  const outcomes: Outcome[] = [];
  const worker = async () => {
    for (let job = jobs.shift(); job; job = jobs.shift()) outcomes.push(await runGroup(browser, site, job));
  };
  try {
    await Promise.all(Array.from({ length: PAGES }, worker));
  } finally {
    await browser.close();
    await site.close();
  }
  return print(outcomes);
}

/** npm run suite -- [group …] */
export default async function main(args: string[]): Promise<number> {
  await buildGame();
  return (await runSuite(args)).failed ? 1 : 0;
}
