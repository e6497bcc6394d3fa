import type { Page } from "playwright-core";

/** Opens the page and waits for its title screen. Who wants to play online must say so. */
export async function openTitle(page: Page, url: string, online = false): Promise<void> {
  // An error while the page starts ends the waiting at once.
  const broken = new Promise<never>((_, reject) => page.once("pageerror", reject));
  await page.goto(url, { waitUntil: "commit" });
  const over = () => window.__tessmar !== undefined || document.querySelector("#loading.fail") !== null;
  await Promise.race([broken, page.waitForFunction(over)]);
  broken.catch(() => {});
  if (!(await page.evaluate(() => window.__tessmar !== undefined)))
    throw new Error("The game did not start: see its console.");
  if (!online) await playOffline(page);
}

/** Without this the game would look for a server at the page's own address. */
async function playOffline(page: Page): Promise<void> {
  await page.evaluate(() => {
    const field = document.querySelector<HTMLInputElement>("#title [data-server]");
    if (field) field.value = "";
  });
}

/**
 * Makes a character on the title screen with real clicks. Nothing is drawn meanwhile: software rendering would make
 * each click wait for the whole town.
 */
export async function createHero(page: Page, name = "Aurora"): Promise<void> {
  await page.evaluate(() => window.__tessmar.skipRender(true));
  await page.fill("#title .tname input", name);
  await page.click('#title [data-template="guerreiro"]');
  await page.click("#title .tgo");
  await page.waitForFunction(() => window.__tessmar.game);
  await page.evaluate(() => window.__tessmar.skipRender(false));
}

export async function enterGame(page: Page, url: string): Promise<void> {
  await openTitle(page, url);
  await createHero(page);
}

/** Lets the page draw some frames. */
export const frames = (page: Page, count: number): Promise<void> =>
  page.evaluate(async (n) => {
    for (let i = 0; i < n; i++) await new Promise(requestAnimationFrame);
  }, count);

export interface FrameCost {
  calls: number;
  triangles: number;
  geometries: number;
  textures: number;
  programs: number;
}

/** The cost of one whole frame. The frame loop resets the counters itself, so they are read right after a frame. */
export async function frameCost(page: Page): Promise<FrameCost> {
  await frames(page, 2);
  return page.evaluate(() => {
    const { render, memory, programs } = window.__tessmar.renderer.info;
    return {
      calls: render.calls,
      triangles: render.triangles,
      geometries: memory.geometries ?? 0,
      textures: memory.textures ?? 0,
      programs: programs?.length ?? 0,
    };
  });
}
