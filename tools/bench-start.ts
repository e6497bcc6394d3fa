import type { Page } from "playwright-core";
import { openPage, withBrowser } from "./browser";
import { readOnlyOptions } from "./options";
import { openTitle } from "./play";
import { serveBuilt } from "./serve";

export const HELP = `npm run bench:start -- [options]    what the way to the title costs the page's own thread
  --rounds N     fresh browsers to take the median of            (3)
  --slower N     also with a processor that many times slower    (6)
  --touch        as on a phone`;

/** Processor seconds of the page's main thread: other work on the machine does not count, nor do workers. */
interface Visit {
  script: number;
  all: number;
  /** Milliseconds between the lines of the loading screen, as the clock ran. */
  stages: Map<string, number>;
}

async function visit(page: Page, url: string, slower: number): Promise<Visit> {
  const session = await page.context().newCDPSession(page);
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  await session.send("Emulation.setCPUThrottlingRate", { rate: slower });
  await openTitle(page, url);
  const { metrics } = await session.send("Performance.getMetrics");
  const metric = (name: string) => metrics.find((each) => each.name === name)?.value ?? 0;
  const marks = await page.evaluate(() => [
    ...performance.getEntriesByType("mark").map(({ name, startTime }) => [name, startTime] as const),
    ["title", performance.now()] as const,
  ]);
  const stages = new Map<string, number>();
  let last = 0;
  let stage = "program";
  for (const [name, at] of marks) {
    stages.set(stage, (stages.get(stage) ?? 0) + at - last);
    last = at;
    stage = name.replace(/^start: /, "").replace(/… \d+%$/, "…");
  }
  await session.detach();
  return { script: metric("ScriptDuration"), all: metric("TaskDuration"), stages };
}

const median = (values: number[]): number => values.slice().sort((a, b) => a - b)[values.length >> 1] ?? 0;

function print(name: string, visits: Visit[]): void {
  const seconds = (pick: (one: Visit) => number) => median(visits.map(pick)).toFixed(2);
  console.log(`${name}: ${seconds(({ script }) => script)} s of script, ${seconds(({ all }) => all)} s in all`);
  const names = [...new Set(visits.flatMap(({ stages }) => [...stages.keys()]))];
  const parts = names.map((stage) => [stage, median(visits.map(({ stages }) => stages.get(stage) ?? 0))] as const);
  console.log(`  ${parts.map(([stage, ms]) => `${stage} ${Math.round(ms)} ms`).join(", ")}`);
}

export default async function main(args: string[]): Promise<number> {
  const { rounds, slower, touch } = readOnlyOptions(args, { rounds: 3, slower: 6, touch: false });
  await withBrowser(serveBuilt(), async (browser, site) => {
    for (const rate of new Set([1, slower])) {
      const first: Visit[] = [];
      const second: Visit[] = [];
      for (let round = 0; round < rounds; round++) {
        const page = await openPage(browser, touch ? { width: 800, height: 360, touch } : {});
        first.push(await visit(page, site.url, rate));
        await page.goto("about:blank");
        second.push(await visit(page, site.url, rate));
        await page.context().close();
      }
      print(`${rate}×, first visit`, first);
      print(`${rate}×, second visit`, second);
    }
  });
  return 0;
}
