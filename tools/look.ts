/*
 * Takes one picture of the running game and prints figures about it. The game is entered, the hero
 * is moved and the clock set, and only after a pause are the frame's cost and the picture taken.
 * Timings and download sizes are read last, mostly from the browser's own performance entries.
 * With "models" as the first word, the remaining words go to the drawing of sheets instead.
 */
import { openPage, watchForTrouble, withBrowser } from "./lib/browser";
import { readOnlyOptions, readQualities, readSize } from "./lib/options";
import { enterGame, frameCost, frames } from "./lib/play";
import { serveSources } from "./lib/serve";
import drawModels from "./models";

export const HELP = `npm run look -- [options]     saves a picture of the game and prints what the frame cost
  --place X,Z      where the hero stands, or a place's name   (0,6)
  --hour H         0 to 24                                    (12)
  --quality Q      baixo, medio or alto                       (medio)
  --size WxH       the window                                 (1280x720)
  --out FILE       the picture                                (look.png)
  --touch          a phone's touch screen
  --wait S         seconds to let the place come to rest      (1)
  --query Q        the page's query, such as debug            ()
npm run look -- models [...]  sheets of all bodies, weapons and motions, as "npm run models" draws them`;

const DEFAULTS = {
  place: "0,6",
  hour: 12,
  quality: "medio",
  size: "1280x720",
  out: "look.png",
  touch: false,
  wait: 1,
  query: "",
};

/** Opens a place in a headless browser, at an hour and a quality, and saves a picture of it. */
export default async function main(args: string[]): Promise<number> {
  if (args[0] === "models") return drawModels(args.slice(1));
  const options = readOnlyOptions(args, DEFAULTS);
  // Only the first of the qualities is used; it reaches the game through the page's storage.
  const [quality = ""] = readQualities(options.quality);
  const size = readSize(options.size);
  return withBrowser(serveSources(), async (browser, site) => {
    const page = await openPage(browser, { ...size, touch: options.touch, storage: { tessmar_quality: quality } });
    watchForTrouble(page, console.error);
    await enterGame(page, site.url + (options.query && `?${options.query}`));
    await page.evaluate(
      async ({ place, hour }) => {
        const { dbg } = window.__tessmar;
        // The text "0,6" gives x = 0 and z = 6. A name without a comma leaves z at NaN, and the
        // text itself then goes to tpWait.
        const [x = 0, z = Number.NaN] = place.split(",").map(Number);
        await (Number.isNaN(z) ? dbg?.tpWait(place) : dbg?.tpWait(x, z));
        // The clock takes a day as 0 to 1, so hour 12 becomes 0.5.
        dbg?.time(hour / 24);
      },
      { place: options.place, hour: options.hour },
    );
    // This pause and the frames after it come before the measuring, so that a place still settling
    // spoils neither the cost nor the picture.
    await page.waitForTimeout(options.wait * 1000);
    await frames(page, 3);
    const cost = await frameCost(page);
    await page.screenshot({ path: options.out });
    console.log(
      `${options.out}: ${Object.entries(cost)
        .map(([name, value]) => `${value} ${name}`)
        .join(", ")}`,
    );
    const stages = await page.evaluate(() => [
      ...performance.getEntriesByType("measure").map(({ name, duration }) => `${name} ${Math.round(duration)} ms`),
      ...Object.entries(window.__tessmar.game?.world.areas?.stats.lastMs ?? {}).map(
        ([area, ms]) => `mount: ${area} ${ms} ms`,
      ),
    ]);
    console.log(stages.join(", "));
    const fetched = await page.evaluate(() =>
      ["glb", "webp"].map((kind) => {
        const files = performance.getEntriesByType("resource").filter(({ name }) => name.endsWith(`.${kind}`));
        // The encoded size is that of the body as it was sent, still compressed and without
        // headers.
        const bytes = files.reduce((sum, file) => sum + (file as PerformanceResourceTiming).encodedBodySize, 0);
        return `${files.length} ${kind}, ${Math.round(bytes / 1024)} KB`;
      }),
    );
    console.log(`fetched: ${fetched.join("; ")}`);
    return 0;
  });
}
