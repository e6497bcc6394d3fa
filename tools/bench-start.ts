import type { Page } from "playwright-core";
import { openPage, withBrowser } from "./lib/browser";
import { readOnlyOptions } from "./lib/options";
import { serveBuilt } from "./lib/serve";
import { CAN_SLOW_DOWN, slowDown } from "./lib/slow-down";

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

/**
 * Waits for the page's last mark without asking for it again and again: each question would cost the page a fraction of
 * a millisecond, and a slow one is asked for minutes.
 */
async function titleStands(page: Page, url: string): Promise<void> {
  await page.goto(url, { waitUntil: "commit" });
  const stands = await page.evaluate(
    (title) =>
      new Promise<boolean>((resolve) => {
        const seen = new PerformanceObserver((list) => {
          if (list.getEntriesByName(title).length) resolve(true);
        });
        seen.observe({ type: "mark", buffered: true });
        setInterval(() => document.querySelector("#loading.fail") && resolve(false), 3000);
      }),
    `${MARK}title`,
  );
  if (!stands) throw new Error("The game did not start: see its console.");
}

async function visit(page: Page, url: string, slower: number): Promise<Visit> {
  const browser = page.context().browser();
  await browser?.startTracing(page, {
    categories: ["toplevel", "devtools.timeline", "disabled-by-default-devtools.timeline", "v8", "blink.user_timing"],
  });
  const release = browser && slower > 1 ? await slowDown(browser, slower) : null;
  try {
    await titleStands(page, url);
  } finally {
    await release?.();
  }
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
  return { busy: busyUntil(trace.traceEvents, title), stages };
}

const median = (values: number[]): number => values.slice().sort((a, b) => a - b)[values.length >> 1] ?? 0;

function print(name: string, rate: number, visits: Visit[]): void {
  const busy = median(visits.map((visit) => visit.busy));
  const there = rate > 1 ? `; that processor takes ${(busy * rate).toFixed(1)} s for it` : "";
  console.log(`${rate}×, ${name} visit: ${busy.toFixed(2)} s of processor time${there}`);
  const names = [...new Set(visits.flatMap(({ stages }) => [...stages.keys()]))];
  const parts = names.map((stage) => [stage, median(visits.map(({ stages }) => stages.get(stage) ?? 0))] as const);
  console.log(`  ${parts.map(([stage, ms]) => `${stage} ${Math.round(ms)} ms`).join(", ")}`);
}

export default async function main(args: string[]): Promise<number> {
  const { rounds, slower, touch } = readOnlyOptions(args, { rounds: 3, slower: 6, touch: false });
  await withBrowser(serveBuilt(), async (browser, site) => {
    if (!CAN_SLOW_DOWN) console.log("This system cannot slow a page down: only 1× is measured.");
    for (const rate of new Set(CAN_SLOW_DOWN ? [1, slower] : [1])) {
      const first: Visit[] = [];
      const second: Visit[] = [];
      for (let round = 0; round < rounds; round++) {
        const page = await openPage(browser, touch ? { width: 800, height: 360, touch } : {});
        first.push(await visit(page, site.url, rate));
        await page.goto("about:blank");
        second.push(await visit(page, site.url, rate));
        await page.context().close();
      }
      print("first", rate, first);
      print("second", rate, second);
    }
  });
  return 0;
}
