/*
 * Has a browser page record sounds and music, time how long they take to make, or judge simulated
 * fights by ear. The work on audio is done by functions that the page puts on `window`; the code
 * here calls them through page.evaluate, then prints figures or writes files. Names are checked
 * against the page's own lists before a job starts.
 */
import { mkdirSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type { Page } from "playwright-core";
import type { Blow } from "../workshop/listen/ear";
import type {} from "../workshop/listen/page";
import type { Mood } from "../workshop/listen/recordings";
import { openPage, watchForTrouble, withBrowser } from "./lib/browser";
import { readOptions, UsageError } from "./lib/options";
import { serveSources } from "./lib/serve";

export const HELP = `npm run sounds -- [options] [name ...]   saves effects and music as WAV files and prints their figures
  --out DIR     where they go                       (sounds)
  --night       music as it is at night
  --fight       music with its fight layer
  --light       music as phones play it
  --speed       no files: how long the bank and the music take to make
  --blind       no files: fights in the named areas, and what a listener without eyes knows of them
Names of sounds and areas limit the run, as in "coin forest"; all music takes about 200 MB.`;

/**
 * The parsed options are later passed on whole as the Mood, so night, fight and light must keep
 * these names.
 */
const DEFAULTS = { out: "sounds", night: false, fight: false, light: false, speed: false, blind: false };

interface Saved {
  file: string;
  base64: string;
  figures: Record<string, string>;
}

/** Records on the page. Files travel as text, which is far quicker than as lists of numbers. */
const record = (page: Page, name: string, mood: Mood): Promise<Saved[]> =>
  page.evaluate(
    async ([name, mood]) => {
      // An area gives one recording, wrapped to match the list that a sound gives. The mood
      // reaches areas only, so --night, --fight and --light change nothing about sounds.
      const recordings = window.areas?.includes(name)
        ? [await window.recordArea!(name, mood)]
        : window.recordSound!(name);
      return Promise.all(
        recordings.map(async ({ file, wav, figures }) => {
          const reader = new FileReader();
          await new Promise((resolve) => {
            reader.onload = resolve;
            reader.readAsDataURL(new Blob([wav]));
          });
          const address = String(reader.result);
          // A data URL reads `data:...;base64,` and then the content, so what follows the first
          // comma is the bare base64 that main decodes.
          return { file, base64: address.slice(address.indexOf(",") + 1), figures };
        }),
      );
    },
    [name, mood] as const,
  );

/** Milliseconds that the bank takes on either thread, and the share of a core that music takes. */
async function printSpeed(page: Page): Promise<void> {
  const devtools = await page.context().newCDPSession(page);
  for (const slower of [1, 6]) {
    await devtools.send("Emulation.setCPUThrottlingRate", { rate: slower });
    const { worker, main } = await page.evaluate(() => window.timeBank!());
    const name = slower === 1 ? "this processor" : `${slower} times slower`;
    for (const [thread, { first, all }] of Object.entries({ worker, "main thread": main }))
      console.log(`bank, ${name}, ${thread}: 25 sounds in ${first.toFixed(0)} ms, all in ${all.toFixed(0)} ms`);
  }
  // The throttling outlasts the loop, which ends at 6. Without this reset the music would be
  // measured on the slowed processor.
  await devtools.send("Emulation.setCPUThrottlingRate", { rate: 1 });
  for (const light of [false, true])
    for (const fight of [false, true]) {
      // Only the figures are used here; the recording itself is dropped.
      const [saved] = await record(page, "orccamp", { night: false, fight, light });
      console.log(
        `music of orccamp${fight ? ", fight" : ""}${light ? ", light" : ""}: ${saved?.figures.core} of a core`,
      );
    }
}

const nameOf = ({ material, critical }: Blow): string => material + (critical ? "!" : "");

/** A table of what blows were taken for; the diagonal is right. Below these shares a fight cannot be followed. */
async function printBlindFight(page: Page, area: string, mood: Mood): Promise<boolean> {
  const fight = await page.evaluate(([area, mood]) => window.blindFight!(area, mood), [area, mood] as const);
  const { blows, cries, steps, sinks } = fight;
  const names = [...new Set(blows.map(({ was }) => nameOf(was)))].sort();
  // With 17 of 20 blows right this gives 0.85. Without any blows it is 0 / 0, NaN, which fails the
  // comparisons at the end, so an empty fight counts as not followed.
  const share = (right: (blow: (typeof blows)[number]) => boolean): number => blows.filter(right).length / blows.length;
  const material = share(({ was, taken }) => was.material === taken.material);
  const critical = share(({ was, taken }) => was.critical === taken.critical);
  console.log(`\n${area.padEnd(12)}${names.map((name) => name.padStart(8)).join("")}`);
  for (const row of names) {
    const taken = blows.filter(({ was }) => nameOf(was) === row).map((blow) => nameOf(blow.taken));
    // Columns come from the blows that were struck. One taken for a kind that never occurred has
    // no column, so a row can add up to less than its number of blows.
    const counts = names.map((name) => taken.filter((each) => each === name).length || "·");
    console.log(`  ${row.padEnd(10)}${counts.map((count) => `${count}`.padStart(8)).join("")}`);
  }
  const percent = (part: number): string => `${Math.round(100 * part)} %`;
  console.log(`  material ${percent(material)}, critical or not ${percent(critical)}`);
  for (const [what, { right, wrong, unsure }] of Object.entries({ cries, steps }))
    console.log(`  ${what} at 6 to 10 m: side right ${right}, wrong ${wrong}, unsure ${unsure}`);
  console.log(`  drums and blows push music down by ${sinks.music.toFixed(1)} dB, wind by ${sinks.wind.toFixed(1)} dB`);
  // A wrong side weighs four times as much as an unsure one: 9 right, 1 wrong and 4 unsure pass (9
  // > 8), but a fifth unsure fails (9 > 9). Cries and steps must each pass.
  const placed = [cries, steps].every(({ right, wrong, unsure }) => right > 4 * wrong + unsure);
  return material >= 0.85 && critical >= 0.65 && placed;
}

/** Drives the listening page without a window. */
export default async function main(args: string[]): Promise<number> {
  const { options, words } = readOptions(args, DEFAULTS);
  return withBrowser(serveSources("listen/index.html"), async (browser, site) => {
    const page = await openPage(browser);
    watchForTrouble(page, console.error);
    await page.goto(site.url);
    // The calls below use `window.desk` without checking it, so the page's script must have set it
    // first.
    await page.waitForFunction(() => window.desk);
    // With --blind only areas are known, so the name of a sound is refused there.
    const known = await page.evaluate(async (areasOnly) => {
      window.desk!.open();
      await window.desk!.sound.ready;
      return areasOnly ? window.areas! : [...window.sounds!, ...window.areas!];
    }, options.blind);
    const unknown = words.filter((word) => !known.includes(word));
    if (unknown.length)
      throw new UsageError(`No ${options.blind ? "" : "sound and no "}area is called ${unknown.join(", ")}.`);
    // Speed is looked at first and wins over --blind. Names given with it are checked but
    // otherwise unused.
    if (options.speed) {
      await printSpeed(page);
      return 0;
    }
    if (options.blind) {
      let followed = true;
      // The fight stands before `&&` so that each area still gets its table after one has failed.
      // A single failure makes the exit code 1.
      for (const area of words.length ? words : ["meadow"])
        followed = (await printBlindFight(page, area, options)) && followed;
      return followed ? 0 : 1;
    }
    mkdirSync(options.out, { recursive: true });
    for (const name of words.length ? words : known)
      for (const { file, base64, figures } of await record(page, name, options)) {
        writeFileSync(join(options.out, `${file}.wav`), Buffer.from(base64, "base64"));
        const columns = Object.entries(figures).map(([column, value]) => `${column} ${value}`);
        console.log(`${file.padEnd(16)} ${columns.join("  ")}`);
      }
    return 0;
  });
}
