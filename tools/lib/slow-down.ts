import { setTimeout as sleep } from "node:timers/promises";
import type { Browser } from "playwright-core";

/** Milliseconds that pages run at a stretch, and between two looks for new ones. */
const STRETCH = 5;
const LOOK = 50;

/** Not every system can halt a process and let it go on. */
export const CAN_SLOW_DOWN = process.platform !== "win32";

function signal(pids: readonly number[], name: "SIGSTOP" | "SIGCONT"): void {
  for (const pid of pids) {
    try {
      process.kill(pid, name);
    } catch {
      // The page is gone.
    }
  }
}

/**
 * Lets a browser's pages run for a share of the time only, as on a processor that is `rate` times slower. What they
 * spend is then counted as ever. The browser's own brake keeps a thread busy instead, even while it waits for others:
 * what was spent cannot be told from that. Call the answer to let the pages run freely again.
 */
export async function slowDown(browser: Browser, rate: number): Promise<() => Promise<void>> {
  const session = await browser.newBrowserCDPSession();
  let on = true;
  let pages: number[] = [];
  const find = async (): Promise<void> => {
    const { processInfo } = await session.send("SystemInfo.getProcessInfo");
    pages = processInfo.filter(({ type }) => type === "renderer").map(({ id }) => id);
  };
  const look = async (): Promise<void> => {
    for (; on; await sleep(LOOK)) await find();
  };
  const brake = async (): Promise<void> => {
    let ran = 0;
    let halted = 0;
    for (let from = performance.now(); on; ) {
      await sleep(STRETCH);
      const these = pages;
      signal(these, "SIGSTOP");
      const stop = performance.now();
      ran += stop - from;
      // A busy machine wakes us late: the next halts make up for it.
      while (on && halted + performance.now() - stop < ran * (rate - 1)) await sleep(2);
      signal(these, "SIGCONT");
      from = performance.now();
      halted += from - stop;
    }
  };
  await find();
  const work = Promise.all([look(), brake()]);
  return async () => {
    on = false;
    await work;
    await session.detach();
  };
}
