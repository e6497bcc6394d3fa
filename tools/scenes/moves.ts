/*
 * Photographs moves and spells in the running game. For each quality it opens a page, loads a
 * stage module into it and writes the pictures that the stage hands back to a folder named after
 * that quality. The stage lives in the page as `window.moves`, so Node only sends names, hours and
 * a place, and receives picture data and counts. With `crowd` set, one picture and its costs take
 * the place of the single moves.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import type {} from "../../workshop/moves/page";
import { openPage, withBrowser } from "../lib/browser";
import { readOptions, readQualities, UsageError } from "../lib/options";
import { enterGame, loadModule } from "../lib/play";
import { serveSources } from "../lib/serve";

const DEFAULTS = { quality: "medio", out: "pictures/moves", hours: "12,0", place: "-40,60", crowd: false };

/** A phone held sideways: effects must read there. */
const SIZE = { width: 812, height: 375 };

/**
 * Takes a data address and writes what follows its first comma, so "data:image/png;base64,AAAA"
 * becomes three zero bytes. Without a comma `indexOf` gives -1 and the slice starts at 0, which
 * takes the whole text as base64.
 */
const save = (file: string, address: string): void =>
  writeFileSync(file, Buffer.from(address.slice(address.indexOf(",") + 1), "base64"));

async function openStage(page: Page, url: string): Promise<string[]> {
  await enterGame(page, url);
  await page.evaluate(() => window.__tessmar.skipRender(true));
  await loadModule(page, url, "workshop/moves/page.ts");
  // The names can be read only once the module has set `window.moves`; the wait is longer than
  // Playwright's usual thirty seconds.
  await page.waitForFunction(() => window.moves, undefined, { timeout: 60_000 });
  return page.evaluate(() => window.moves?.names ?? []);
}

/** `npm run pictures -- moves`: eight moments of each move and spell, and what they cost. */
export default async function drawMoves(args: string[]): Promise<number> {
  const { options, words } = readOptions(args, DEFAULTS);
  const qualities = readQualities(options.quality);
  const hours = options.hours.split(",").map(Number);
  // "-40,60" gives x = -40 and z = 60; a lone "-40" leaves z at 0.
  const [x = 0, z = 0] = options.place.split(",").map(Number);
  await withBrowser(serveSources(), async (browser, site) => {
    for (const quality of qualities) {
      const folder = join(options.out, quality);
      mkdirSync(folder, { recursive: true });
      const page = await openPage(browser, { ...SIZE, storage: { tessmar_quality: quality } });
      page.on("pageerror", (error) => console.error(error));
      const names = await openStage(page, site.url);
      // The names come from the stage, so the words can be checked only when a page is open, but
      // still before its first picture.
      const unknown = words.find((word) => !names.includes(word));
      if (unknown) throw new UsageError(`There is no move "${unknown}", only ${names.join(", ")}.`);
      if (options.crowd) {
        const { still, calls, made, picture } = (await page.evaluate(() => window.moves?.crowd()))!;
        save(join(folder, "crowd.png"), picture);
        console.log(`${quality}: forty effects cost ${calls} calls above ${still}; a second time makes ${made}`);
        await page.context().close();
        continue;
      }
      for (const name of words.length ? words : names) {
        const shown = (await page.evaluate(([n, h, at]) => window.moves?.show(n, h, at), [name, hours, [x, z]] as [
          string,
          number[],
          [number, number],
        ]))!;
        const file = join(folder, `${name}.png`);
        save(file, shown.picture);
        console.log(`${file}: ${shown.calls} calls, ${shown.particles} particles, ${shown.pieces} pieces`);
      }
      await page.context().close();
    }
  });
  return 0;
}
