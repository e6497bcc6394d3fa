import { existsSync, writeFileSync } from "node:fs";
import { join, parse } from "node:path";
import type { Browser, Page } from "playwright-core";
import { AREA_DEFS, areaName, BASE_AREA } from "../../../client/src/world/rules/areas";
import { openPage, watchForTrouble } from "../../../tools/lib/browser";
import { UsageError } from "../../../tools/lib/options";
import { BODY_FILES, enterGame, loadModule, ownIsland } from "../../../tools/lib/play";
import type { Spot } from "./page";
import { printSheet } from "./print";

/** The files that a sheet is about, and where they may stand. */
const SUBJECTS = {
  kits: {
    files: /\/assets\/(?:leve\/)?((?:cinzaterra|pantano|picos|dungeon)\/.*\.glb)/,
    lands: Object.keys(AREA_DEFS),
  },
  props: {
    files: /\/assets\/(?:leve\/)?(models\/(?:rock_moss|tree_stump|wine_barrel|wooden_crate).*\.glb)/,
    lands: [BASE_AREA, ...Object.keys(AREA_DEFS)],
  },
};
export type Subject = keyof typeof SUBJECTS;

export interface Wishes {
  out: string;
  /** Only what has one of these words in the names of its piece, its file or its land. */
  only: readonly string[];
  night: boolean;
  blind: boolean;
  /** Files that take the place of the game's own: light copies, or new ones. */
  folder?: string | undefined;
}

/** A piece and its place without the file, as data addresses of pictures. */
interface Pair extends Spot {
  model: string;
  plain: string;
  /** Whether something of its own stands there without the file. */
  formed: boolean;
}

/** The game with its own files, with those of a folder in their place, or with none. */
async function openGame(browser: Browser, url: string, files: RegExp, folder?: string | null): Promise<Page> {
  // As many lines as a desktop has.
  const page = await openPage(browser, { width: 1080, height: 1080, storage: { tessmar_quality: "medio" } });
  watchForTrouble(page, console.error, ".glb");
  await page.route(BODY_FILES, (route) => route.fulfill({ status: 404 }));
  if (folder !== undefined)
    await page.route(files, (route, request) => {
      if (folder === null) return route.fulfill({ status: 404 });
      const path = join(folder, files.exec(request.url())?.[1] ?? "");
      return existsSync(path) ? route.fulfill({ path }) : route.continue();
    });
  await enterGame(page, url);
  await page.evaluate(() => {
    window.__tessmar.skipRender(true);
    window.__tessmar.dbg?.god();
  });
  await page.evaluate(ownIsland, 3);
  await loadModule(page, url, "workshop/models/scenery/page.ts");
  await page.waitForFunction(() => window.scenery);
  return page;
}

/** So many corners more than with the file are a form of its own; fewer are a neighbour that stands a little otherwise. */
const FORM = 4;

/** Photographs every piece in each land that has it, with the files and without. */
async function takePairs(browser: Browser, url: string, subject: Subject, wishes: Wishes): Promise<Pair[]> {
  const { files, lands } = SUBJECTS[subject];
  const { only, night, folder } = wishes;
  const pages = await Promise.all([openGame(browser, url, files, folder), openGame(browser, url, files, null)]);
  const both = <T>(ask: (page: Page) => Promise<T>) => Promise.all([ask(pages[0]), ask(pages[1])]);
  const pairs: Pair[] = [];
  for (const land of lands) {
    const [found] = await both((page) =>
      page.evaluate(([l, s]) => window.scenery!.visit(l, s), [land, subject] as const),
    );
    const spots = found.filter(
      ({ file, piece }) => !only.length || only.some((word) => `${piece} ${file} ${land}`.includes(word)),
    );
    const [corners, plainCorners] = await both((page) =>
      page.evaluate(([l, s]) => window.scenery!.corners(l, s), [land, spots] as const),
    );
    for (const [i, spot] of spots.entries()) {
      const hour = night ? 0 : 12;
      const [model, plain] = await both((page) =>
        page.evaluate(([s, h]) => window.scenery!.take(s, h), [spot, hour] as const),
      );
      const known = new Set(corners[i]);
      const formed = plainCorners[i]!.filter((corner) => !known.has(corner)).length >= FORM;
      pairs.push({ ...spot, model, plain, formed });
    }
    if (spots.length) console.log(`${areaName(land)}: ${spots.map(({ piece }) => piece).join(", ")}`);
  }
  await Promise.all(pages.map((page) => page.context().close()));
  return pairs;
}

const STYLE = `
  h2 { margin: 12px 0 6px; font-size: 22px }
  section { display: flex; gap: 20px }
  figure { display: grid; grid-template-columns: auto auto auto; gap: 4px; margin: 0; align-self: start }
  figcaption { grid-column: 1 / 4 }
  .phone { display: flex; flex-direction: column; gap: 4px }
  .phone img { zoom: ${50 / 115} }`;

/** The model left and its plain form right, or by chance; beside them both as small as on a phone. */
function figure({ piece, land, model, plain, formed }: Pair, answers: string[] | null): string {
  const images = [model, plain].map((source) => `<img src="${source}">`);
  const name = areaName(land);
  if (answers) {
    if (Math.random() < 0.5) images.reverse();
    answers.push(`${piece}, ${name}: model ${images[0]?.includes(model) ? "left" : "right"}`);
  }
  const both = images.join("");
  const caption = formed ? name : `${name}: no plain form`;
  return `<figure>${both}<div class="phone">${both}</div><figcaption>${caption}</figcaption></figure>`;
}

/** A sheet for each model file: a row for each piece, and in it a pair for each land that has it. */
export async function drawScenery(browser: Browser, url: string, subject: Subject, wishes: Wishes): Promise<void> {
  const { folder, only } = wishes;
  if (folder && !existsSync(folder)) throw new UsageError(`There is no folder "${folder}".`);
  const pairs = await takePairs(browser, url, subject, wishes);
  if (!pairs.length) throw new UsageError(`No piece, file or land has "${only.join('" or "')}" in its name.`);
  for (const file of new Set(pairs.map((pair) => pair.file))) {
    const answers: string[] | null = wishes.blind ? [] : null;
    // Who is to choose needs two things to choose from.
    const shown = pairs.filter((pair) => pair.file === file && (pair.formed || !answers));
    const rows = [...new Set(shown.map(({ piece }) => piece))].map((piece) => {
      const own = shown.filter((pair) => pair.piece === piece).map((pair) => figure(pair, answers));
      return `<h2>${piece}</h2><section>${own.join("")}</section>`;
    });
    const name = parse(file).name;
    await printSheet(browser, wishes.out, name, STYLE, rows.join(""));
    if (answers) writeFileSync(join(wishes.out, `${name}-answers.txt`), `${answers.join("\n")}\n`);
  }
}
