/*
 * Runs the sound engine's checks in a headless browser and counts how many passed. Each check is
 * carried into the page, works through what the page put on its window, and answers a list of
 * faults, empty when all is well. The first page runs the engine and theme checks in turn; a
 * second one, with the worker's file blocked, runs the fallback check. What the watcher reports on
 * each page counts as one more result.
 */
import type { Page } from "playwright-core";
import { openPage, watchForTrouble, withBrowser } from "../../tools/lib/browser";
import { serveSources } from "../../tools/lib/serve";
import type {} from "./page";

/** What the engine must hold in a real browser. Runs on the listening page; answers what is wrong. */
const checkEngine = (page: Page): Promise<string[]> =>
  page.evaluate(async () => {
    // Faults are gathered instead of thrown, so one run reports them all. The helper is defined in
    // here because the function runs inside the page, where this module's own names do not exist.
    const faults: string[] = [];
    const expect = (ok: boolean, fault: string): void => {
      if (!ok) faults.push(fault);
    };
    const desk = window.desk!;
    desk.open();
    const { sound } = desk;
    expect(await sound.ready, "the bank did not come from the worker");
    // The order of the keys is taken as the order of arrival. Counting starts at 0, so index 24 is
    // the 25th sound.
    const order = [...sound.bank.keys()];
    expect(order.length === 73, `the bank holds ${order.length} sounds`);
    expect(order[0] === "swing" && order[24] === "gear" && order[25] === "hit_magic", `sounds came as ${order}`);

    sound.listen({ x: 0, z: 0 });
    // These are copies of the counts before any request, and the later comparisons start from
    // them.
    const { played, dropped } = sound.stats;
    // The wider type lets through names that the compiler would refuse.
    const play = sound.play.bind(sound) as (name: string, options?: object) => object | null;
    // Every plain object inherits a constructor, so a careless lookup in a table would find that
    // name. The last one is a loop, which play must refuse.
    for (const name of ["voar", "constructor", "loop_wind"]) expect(!play(name), `${name} was played`);
    expect(sound.stats.dropped === dropped, "a name that is no sound counts as dropped");
    for (const options of [{ at: { x: Number.NaN, z: 0 } }, { vol: Number.NaN }, { vol: Infinity }])
      expect(!play("coin", options), `coin was played with ${Object.values(options)}`);
    expect(sound.stats.dropped === dropped + 3, "a request without a volume does not count as dropped");
    // Unlike a bad place or volume, these three faults must not silence the sound.
    expect(!!play("coin", { rate: Number.NaN, pan: Infinity, delay: -9 }), "a bad rate, pan or delay stops a sound");
    expect(!play("coin"), "the same sound was played twice at once");
    expect(!!play("fire") && sound.log.at(-1) === "cast", "another name of a sound is not played");
    // Only two requests got through: the coin with the bad rate and the fire.
    expect(sound.stats.played === played + 2, "played sounds are miscounted");

    const show = async (hidden: boolean, ms = 500): Promise<string> => {
      // An own property hides the browser's real value, and being configurable it can be defined
      // again on the next call. The event has to be sent by hand, since nothing was really hidden.
      Object.defineProperty(document, "hidden", { value: hidden, configurable: true });
      document.dispatchEvent(new Event("visibilitychange"));
      await new Promise((resolve) => setTimeout(resolve, ms));
      return sound.ctx!.state;
    };
    expect((await show(true)) === "suspended", "a hidden page goes on sounding");
    expect((await show(false)) === "running", "a page that is shown again stays silent");
    await show(true, 160); // shown again while it is just falling asleep
    expect((await show(false)) === "running", "a page that was hidden for a moment stays silent");
    expect(sound.mix!.gain.value > 0.9, "a page that is shown again stays quiet");
    // Put to sleep by hand first: showing the page again must bring back the state from before,
    // not wake the sound regardless.
    await sound.ctx!.suspend();
    await show(true);
    expect((await show(false)) === "suspended", "a page that was silent before sounds after it was hidden");
    return faults;
  });

/** One bar of every theme, with the fight above it, as it leaves the limiter. */
const checkThemes = (page: Page): Promise<string[]> =>
  page.evaluate(async () => {
    const faults: string[] = [];
    for (const area of window.areas!) {
      const { figures } = await window.recordArea!(area, { night: false, fight: true, light: true }, 1);
      // Written as a negation so that a figure that is not a number also counts as silent.
      if (!(Number(figures.peak) > 0.05)) faults.push(`${area} is silent`);
      if (figures["beyond 1"] !== "0") faults.push(`${area} is clipped`);
    }
    return faults;
  });

/** Without the worker's file every sound is made when it is first asked for. */
const checkFallback = (page: Page): Promise<string[]> =>
  page.evaluate(async () => {
    window.desk!.open();
    const { sound } = window.desk!;
    if (await sound.ready) return ["the worker runs without its file"];
    // The bank must hold just the one sound asked for, which shows that it was made on demand.
    return sound.play("swing") && sound.bank.size === 1 ? [] : ["nothing is heard without the worker"];
  });

/** The sound engine in a headless browser. */
export async function soundRun(): Promise<{ passed: number; failed: number }> {
  const results: string[][] = [];
  await withBrowser(serveSources("listen/index.html"), async (browser, site) => {
    for (const checks of [[checkEngine, checkThemes], [checkFallback]]) {
      const page = await openPage(browser);
      const trouble: string[] = [];
      watchForTrouble(page, (line) => trouble.push(line), "sfx-worker.ts");
      // The block must be in place before the page loads, or the worker's file could already have
      // been fetched.
      if (checks[0] === checkFallback) await page.route(/sfx-worker/, (route) => route.abort());
      await page.goto(site.url);
      await page.waitForFunction(() => window.desk);
      // The checks of one page share its desk and run one after another. The themes do not mind
      // the state the engine check leaves behind, as each is rendered on an engine of its own.
      for (const check of checks) results.push(await check(page));
      results.push(trouble);
      await page.context().close();
    }
  });
  for (const fault of results.flat()) console.error(fault);
  // Lists are counted, not lines: three faults in one check make one failure. The total is five,
  // from three checks and two pages.
  const failed = results.filter((faults) => faults.length).length;
  return { passed: results.length - failed, failed };
}
