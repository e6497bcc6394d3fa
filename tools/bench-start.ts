import type { Page } from "playwright-core";
import { openPage, withBrowser } from "./browser";
import { readOnlyOptions } from "./options";
import { openTitle } from "./play";
import { serveBuilt } from "./serve";

export const HELP = `npm run bench:start -- [options]    what the way to the title costs the page's own thread
  --rounds N     fresh browsers to take the median of            (3)
  --slower N     also with a processor that many times slower    (6)
  --touch        as on a phone`;

/** The page's marks: one for each line of the loading screen, and one for the title. */
const MARK = "start: ";

interface Visit {
  /** Processor seconds of the page's main thread until the title: other work on the machine does not count, nor do workers. */
  busy: number;
  /** Milliseconds between the lines of the loading screen, as the clock ran. */
  stages: Map<string, number>;
}

interface TraceEvent {
  name: string;
  ph: string;
  pid: number;
  tid: number;
  /** Microseconds by the clock, and by the thread's own. */
  ts: number;
  dur?: number;
  tdur?: number;
}

/** Processor seconds of all that a thread had begun by a moment. What runs within something else is counted with it. */
function busyUntil(events: TraceEvent[], { pid, tid, ts }: TraceEvent): number {
  let sum = 0;
  let end = 0;
  const ours = events.filter((one) => one.pid === pid && one.tid === tid && one.tdur && one.ts <= ts);
  for (const { ts: from, dur = 0, tdur = 0 } of ours.sort((a, b) => a.ts - b.ts || (b.dur ?? 0) - (a.dur ?? 0))) {
    if (from < end) continue;
    end = from + dur;
    sum += tdur;
  }
  return sum / 1e6;
}

async function visit(page: Page, url: string, slower: number): Promise<Visit> {
  const browser = page.context().browser();
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: slower });
  await browser?.startTracing(page, {
    categories: ["toplevel", "devtools.timeline", "disabled-by-default-devtools.timeline", "v8", "blink.user_timing"],
  });
  await openTitle(page, url);
  await page.waitForFunction(() => performance.getEntriesByName("start: title").length);
  const trace = JSON.parse(String(await browser?.stopTracing())) as { traceEvents: TraceEvent[] };
  const marks = trace.traceEvents.filter(({ name }) => name.startsWith(MARK)).sort((a, b) => a.ts - b.ts);
  const title = marks.find(({ name }) => name === `${MARK}title`);
  if (!title) throw new Error("the title never came");
  const stages = new Map<string, number>();
  const times = await page.evaluate(() =>
    performance.getEntriesByType("mark").map(({ name, startTime }) => [name, startTime] as const),
  );
  let last = 0;
  let stage = "program";
  for (const [name, at] of times) {
    stages.set(stage, (stages.get(stage) ?? 0) + at - last);
    last = at;
    stage = name.slice(MARK.length).replace(/… \d+%$/, "…");
    if (stage === "title") break;
  }
  await session.detach();
  return { busy: busyUntil(trace.traceEvents, title), stages };
}

const median = (values: number[]): number => values.slice().sort((a, b) => a - b)[values.length >> 1] ?? 0;

function print(name: string, visits: Visit[]): void {
  console.log(`${name}: ${median(visits.map(({ busy }) => busy)).toFixed(2)} s of processor time`);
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
