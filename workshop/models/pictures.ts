/*
 * Photographs the sheet of painted pictures from inside a running game page, then writes it as
 * `pictures.png` and logs how many it holds.
 */
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { openPage, watchForTrouble } from "../../tools/lib/browser";
import { BODY_FILES, enterGame, loadModule } from "../../tools/lib/play";
import type {} from "./slots";

/** A sheet of the painted pictures, each beside what the game shows without it. */
export async function drawPictures(
  browser: Browser,
  url: string,
  { out, only }: { out: string; only: readonly string[] },
): Promise<void> {
  const page = await openPage(browser);
  watchForTrouble(page, console.error, ".glb");
  // Set before the game is entered, since a route catches only requests made after it.
  await page.route(BODY_FILES, (route) => route.fulfill({ status: 404 }));
  await enterGame(page, url);
  await page.evaluate(() => window.__tessmar.skipRender(true));
  await loadModule(page, url, "workshop/models/slots.ts");
  // The loaded module puts this function on the window, and the next call needs it there.
  await page.waitForFunction(() => window.layOutPictures);
  const count = await page.evaluate((words) => window.layOutPictures!(words), only);
  const sheet = page.locator("#pictures");
  const { width, height } = (await sheet.boundingBox())!;
  // Rounded up, so that a width of 800.4 gets 801 pixels and no edge is cut.
  await page.setViewportSize({ width: Math.ceil(width), height: Math.ceil(height) });
  mkdirSync(out, { recursive: true });
  const path = join(out, "pictures.png");
  await sheet.screenshot({ path });
  console.log(`${path}: ${count} pictures`);
}
