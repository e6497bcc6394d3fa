import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { launchBrowser, openPage, watchForTrouble } from "./browser";
import type {} from "./models/page";
import { readOptions } from "./options";
import { serveSources, untilStopped } from "./serve";

/** Names for several sheets at once. */
const GROUPS: { readonly [name: string]: readonly string[] } = {
  people: ["folk", "armour", "heads", "above", "night"],
  motion: ["moves", "phone", "poses", "work", "ride", "gaits", "falls"],
};

export const HELP = `npm run models -- [sheet ...] [--out FOLDER]     draws sheets of all bodies, weapons and motions:
  beasts, creatures, shapes, weapons
${Object.entries(GROUPS)
  .map(([group, sheets]) => `  ${group}, which is ${sheets.join(", ")}`)
  .join("\n")}
npm run models -- --costs                          prints what each body costs to draw, and what hits and armour add
npm run models -- --live                           serves a turntable on which any body moves, until it is stopped`;

/** Saves picture sheets of the game's bodies. */
export default async function main(args: string[]): Promise<number> {
  const { options, words } = readOptions(args, { out: "sheets", costs: false, live: false });
  const { out, costs } = options;
  const site = await serveSources("models/page.html");
  if (options.live) {
    console.log(`The turntable: ${site.url}`);
    return untilStopped(site);
  }
  if (!costs) mkdirSync(out, { recursive: true });
  const browser = await launchBrowser();
  try {
    const page = await openPage(browser);
    const trouble = watchForTrouble(page);
    await page.goto(`${site.url}?sheets`);
    try {
      await page.waitForFunction(() => window.drawSheet, null, { timeout: 40_000 });
    } finally {
      for (const line of trouble.splice(0)) console.error(line);
    }
    if (costs) {
      console.table(await page.evaluate(() => window.bodyCosts?.()));
      console.table(await page.evaluate(() => window.changeCosts?.()));
      return 0;
    }
    const names = words.length
      ? words.flatMap((word) => GROUPS[word] ?? word)
      : await page.evaluate(() => window.sheetNames ?? []);
    for (const name of names) {
      const picture = await page.evaluate((sheet) => window.drawSheet?.(sheet) ?? "", name);
      const file = join(out, `${name}.png`);
      writeFileSync(file, Buffer.from(picture.slice(picture.indexOf(",") + 1), "base64"));
      console.log(file);
      for (const line of trouble.splice(0)) console.error(line);
    }
    return 0;
  } finally {
    await browser.close();
    await site.close();
  }
}
