/*
 * Wraps one browser and the one page opened in it as a Visitor, passing each action straight on to
 * the page, its mouse or its keyboard.
 */
import { launchBrowser, openPage } from "../browser";
import type { Visitor, WindowSize } from "./types";

/** The browser in which all other checks run as well. */
export async function openChromium(size: WindowSize): Promise<Visitor> {
  const browser = await launchBrowser();
  const page = await openPage(browser, size);
  return {
    name: `Chromium ${browser.version()}`,
    goTo: async (url) => void (await page.goto(url, { waitUntil: "commit" })),
    // The function crosses as source text, so it can use nothing from the scope it was written in.
    run: (task, ...args) =>
      page.evaluate(`(${task})(...${JSON.stringify(args)})`) as Promise<Awaited<ReturnType<typeof task>>>,
    click: (x, y) => page.mouse.click(x, y, { delay: 50 }),
    hold: (key, ms) => page.keyboard.press(key, { delay: ms }),
    type: (text) => page.keyboard.type(text),
    picture: () => page.screenshot(),
    close: () => browser.close(),
  };
}
