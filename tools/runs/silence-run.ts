import type { Browser, Page } from "playwright-core";
import { openPage } from "../lib/browser";
import { createHero, enterGame, openTitle } from "../lib/play";
import type { Served } from "../lib/serve";

/** What the game can do without: all its workers, bodies, pictures, lists and faces. */
const SPARE = /-worker|\.(glb|webp|jpg|png|json|woff2)$/;

const SMALL = { width: 640, height: 360, storage: { tessmar_quality: "baixo" } };

/** Requests that nobody ever answers. A file that is missing would say so. */
const hang = (page: Page, files: RegExp): Promise<unknown> => page.route(files, () => new Promise(() => {}));

/** The player gets in, though neither the browser's stores nor anything spare ever answers. */
async function withoutAnswers(browser: Browser, site: Served): Promise<string[]> {
  const page = await openPage(browser, SMALL);
  await page.addInitScript(() => {
    IDBFactory.prototype.open = () => ({}) as IDBOpenDBRequest;
  });
  await hang(page, SPARE);
  await enterGame(page, site.url);
  await page.context().close();
  return [];
}

/** Without its program there is no game; the page says so. */
async function withoutProgram(browser: Browser, site: Served): Promise<string[]> {
  const page = await openPage(browser, SMALL);
  await hang(page, /three\.core/);
  await page.goto(site.url, { waitUntil: "commit" });
  await page.getByText("O jogo demora a chegar.").waitFor();
  await page.context().close();
  return [];
}

/** A part that broke off behind the title is fetched again for whoever enters, and nobody hears of it. */
async function brokenOff(browser: Browser, site: Served): Promise<string[]> {
  const page = await openPage(browser, SMALL);
  const broken = page.waitForEvent("requestfailed", (request) => request.url().includes("whole-game"));
  await page.route(/whole-game/, (route) => route.abort(), { times: 1 });
  await openTitle(page, site.url);
  await broken;
  await createHero(page);
  const told = await page.locator(".pnotice").allTextContents();
  await page.context().close();
  return told;
}

/** They wait most of the time, and so do it together. */
export const silence = async (browser: Browser, site: Served): Promise<string[]> =>
  (await Promise.all([withoutAnswers(browser, site), withoutProgram(browser, site), brokenOff(browser, site)])).flat();
