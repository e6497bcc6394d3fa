/*
 * Turns a string of markup into a PNG file by way of a browser page opened for this one sheet and
 * closed after it.
 */
import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { Browser } from "playwright-core";
import { openPage } from "../../../tools/lib/browser";

const STYLE = `
  body { margin: 0; background: #16140f; color: #e8dfc8; font: 16px sans-serif }
  main { width: max-content; padding: 8px }`;

/** Lays out markup as one picture, as large as it needs to be, and saves that as `NAME.png`. */
export async function printSheet(
  browser: Browser,
  folder: string,
  name: string,
  style: string,
  markup: string,
): Promise<void> {
  mkdirSync(folder, { recursive: true });
  const page = await openPage(browser);
  await page.setContent(`<style>${STYLE}${style}</style><main>${markup}</main>`);
  const { width, height } = await page.evaluate(() => document.querySelector("main")!.getBoundingClientRect());
  // A screenshot takes in just the window, so that must first grow or shrink to the measured
  // `main`. Rounding up keeps the last part of a pixel: 812.4 becomes 813.
  await page.setViewportSize({ width: Math.ceil(width), height: Math.ceil(height) });
  const path = join(folder, `${name}.png`);
  await page.screenshot({ path });
  await page.context().close();
  console.log(path);
}
