import { mkdirSync, writeFileSync } from "node:fs";
import { join, resolve } from "node:path";
import { launchBrowser, openPage, watchForTrouble } from "./browser";
import type {} from "./models/page";
import { readOptions, UsageError } from "./options";
import { serveSources } from "./serve";

/** Names for several sheets at once. */
const GROUPS: { readonly [name: string]: readonly string[] } = {
  people: ["folk", "armour", "heads", "above", "night"],
  motion: ["moves", "phone", "poses", "work", "ride", "gaits", "falls"],
};

const HELP = `npm run models -- [sheet ...] [--out FOLDER]     draws sheets of all bodies, weapons and motions:
  beasts, creatures, shapes, weapons
${Object.entries(GROUPS)
  .map(([group, sheets]) => `  ${group}, which is ${sheets.join(", ")}`)
  .join("\n")}
npm run models -- --costs                          prints what each body costs to draw, and what hits and armour add
npm run models -- --live                           serves a turntable on which any body moves, until it is stopped`;

/** The page stands outside the game's folder; the development server reaches it all the same. */
const PAGE = `@fs/${resolve("tools/models/page.html").replace(/^\//, "")}`;

async function serveTurntable(): Promise<number> {
  const site = await serveSources();
  console.log(`The turntable: ${site.url}${PAGE}`);
  return new Promise((done) => process.once("SIGINT", () => void site.close().then(() => done(0))));
}

/** Saves picture sheets of the game's bodies. */
export default async function main(args: string[]): Promise<number> {
  let out: string;
  let words: string[];
  let costs: boolean;
  try {
    const read = readOptions(args, { out: "sheets", help: false, costs: false, live: false });
    if (read.options.help) {
      console.log(HELP);
      return 0;
    }
    out = read.options.out;
    costs = read.options.costs;
    if (read.options.live) return serveTurntable();
    words = read.words;
  } catch (error) {
    if (!(error instanceof UsageError)) throw error;
    console.error(`${error.message}\n${HELP}`);
    return 1;
  }
  if (!costs) mkdirSync(out, { recursive: true });
  const site = await serveSources();
  const browser = await launchBrowser();
  try {
    const page = await openPage(browser);
    const trouble = watchForTrouble(page, ["favicon.ico"]);
    await page.goto(`${site.url}${PAGE}?sheets`);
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
