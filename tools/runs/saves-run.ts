import type { Browser, BrowserContext, Page } from "playwright-core";
import { openPage } from "../lib/browser";
import { createHero, openTitle } from "../lib/play";
import type { Served } from "../lib/serve";

/**
 * One character, several pages: whatever the order in which they save, the newest progress is what remains. Nothing is
 * drawn: only the records matter.
 */

const STORAGE = { tessmar_quality: "baixo" };

const goldOf = (page: Page): Promise<number> => page.evaluate(() => window.__tessmar.game?.state.gold ?? -1);

/** Gives the hero gold and saves; answers whether the page was allowed to. */
const earn = (page: Page, gold: number): Promise<boolean> =>
  page.evaluate((amount) => {
    const { game } = window.__tessmar;
    if (!game) return false;
    game.state.gold = amount;
    return game.save();
  }, gold);

async function title(context: BrowserContext, url: string): Promise<Page> {
  const page = await context.newPage();
  await openTitle(page, url);
  await page.evaluate(() => window.__tessmar.skipRender(true));
  return page;
}

async function continueHero(page: Page): Promise<void> {
  await page.click("#title .tplay");
  await page.waitForFunction(() => window.__tessmar.game);
}

const told = (page: Page, text: string): Promise<void> => page.getByText(text).first().waitFor({ state: "attached" });

type Expect = (name: string, got: unknown, wanted: unknown) => void;

/** A title that stood open meanwhile continues the character as he is now, and deletes nobody whom it does not show. */
async function oldTitle(context: BrowserContext, url: string, expect: Expect): Promise<void> {
  const first = await title(context, url);
  await createHero(first);
  await earn(first, 150);
  await first.close();
  const old = await title(context, url);
  const playing = await title(context, url);
  await continueHero(playing);
  await earn(playing, 5150);
  await playing.close();
  await continueHero(old);
  expect("gold after an old title", await goldOf(old), 5150);
  await old.close();

  const stale = await title(context, url);
  const other = await title(context, url);
  await other.evaluate(() => {
    const key = "tessmar_save_v2";
    const record = JSON.parse(localStorage.getItem(key) ?? "{}");
    localStorage.setItem(key, JSON.stringify({ ...record, name: "Outra", created: 5 }));
  });
  stale.on("dialog", (dialog) => dialog.accept());
  await stale.click("#title .tdel");
  await told(stale, "mudaram em outra aba");
  expect("the other hero", await stale.textContent("#title .tplay b"), "Outra");
}

/** The page that was left behind says so, and saves no more. */
async function twoTabs(context: BrowserContext, url: string, expect: Expect): Promise<void> {
  const first = await title(context, url);
  await createHero(first);
  await earn(first, 150);
  const second = await title(context, url);
  await continueHero(second);
  expect("the second page saves", await earn(second, 5150), true);
  await told(first, "foi jogado em outra aba");
  expect("the first page saves", await earn(first, 1), false);
  await first.click(".pnotice button");
  await first.waitForSelector("#title .tplay");
  await continueHero(first);
  expect("gold in the first page", await goldOf(first), 5150);
}

/** The Back button may wake a whole page from yesterday: it starts anew. A browser short of memory loads it anyway. */
async function backButton(context: BrowserContext, url: string, expect: Expect): Promise<void> {
  const page = await title(context, url);
  await createHero(page);
  await earn(page, 150);
  await page.goto(`${url}manifest.webmanifest`);
  const other = await title(context, url);
  await continueHero(other);
  await earn(other, 5150);
  await other.close();
  await page.goBack({ waitUntil: "commit" });
  await page.waitForSelector("#title .tplay");
  await continueHero(page);
  expect("gold after the Back button", await goldOf(page), 5150);
}

/** Choosing the graphics starts the page anew: nothing that was chosen for a new hero is lost, and Enter plays on. */
async function otherGraphics(context: BrowserContext, url: string, expect: Expect): Promise<void> {
  const page = await title(context, url);
  const chosen = (): Promise<string> =>
    page.evaluate(() => {
      const marked = [...document.querySelectorAll<HTMLElement>("#title .on")].map((e) => e.textContent || e.title);
      return [document.querySelector<HTMLInputElement>("#title .tname input")?.value, ...marked].join();
    });
  await page.fill("#title .tname input", "Ana Luz");
  for (const choice of ["sex=female", "hair=afro", "template=mago", "remove=inscricao"])
    await page.click(`#title [data-${choice}]`);
  const before = await chosen();
  await page.click("#title summary");
  await Promise.all([page.waitForEvent("load"), page.selectOption("#title [data-quality]", "medio")]);
  await page.waitForSelector("#title .tgo");
  expect("what was chosen", await chosen(), before);
  await page.click("#title .tgo");
  await page.waitForFunction(() => window.__tessmar.game);
  await page.reload();
  await page.waitForSelector("#title .tplay");
  await page.keyboard.press("Enter");
  await page.waitForFunction(() => window.__tessmar.game);
}

const scene =
  (play: (context: BrowserContext, url: string, expect: Expect) => Promise<void>) =>
  async (browser: Browser, site: Served): Promise<string[]> => {
    const faults: string[] = [];
    const page = await openPage(browser, { width: 640, height: 360, storage: STORAGE });
    await play(page.context(), site.url, (name, got, wanted) => {
      if (got !== wanted) faults.push(`${name}: ${got}, not ${wanted}`);
    });
    await page.context().close();
    return faults;
  };

export const SAVE_CASES: [name: string, run: (browser: Browser, site: Served) => Promise<string[]>][] = [
  ["an old title", scene(oldTitle)],
  ["two tabs", scene(twoTabs)],
  ["the Back button", scene(backButton)],
  ["other graphics", scene(otherGraphics)],
];
