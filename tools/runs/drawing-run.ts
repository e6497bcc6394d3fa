import type { Browser } from "playwright-core";
import { openPage, watchForTrouble } from "../lib/browser";
import { enterGame } from "../lib/play";
import type { Served } from "../lib/serve";

/** A place where much of what the game can draw stands together: people, houses, plants, water and fire. */
const PLACE = [0, 9] as const;

/** Edge of the squares that are compared, px. What differs by a hair at an edge is lost in their mean. */
const SQUARE = 10;

/**
 * Draws a place while wind, clock and chance are held still. Answers the mean colours of its squares: red, green and blue,
 * one after the other.
 */
async function meanColours([x, z, edge]: readonly [number, number, number]): Promise<number[]> {
  const { dbg, game: g, renderer, drawFrame } = window.__tessmar;
  if (!dbg || !g || !drawFrame) throw new Error("no game runs");
  await dbg.tpWait(x, z);
  g.zoom = 1.6;
  const { random } = Math;
  Math.random = () => 0.5;
  dbg.time(0.5);
  for (let i = 0; i < 40; i++) {
    g.update(0.05);
    g.world.update(0.05, 100);
  }
  for (let i = 0; i < 40; i++) g.fx.update(0.5);
  dbg.time(0.5);
  g.update(0.001);
  g.world.update(0.001, 100);
  drawFrame();
  Math.random = random;
  const { width, height } = renderer.domElement;
  const small = new OffscreenCanvas(width / edge, height / edge);
  const pen = small.getContext("2d")!;
  pen.imageSmoothingQuality = "high";
  pen.drawImage(renderer.domElement, 0, 0, small.width, small.height);
  return [...pen.getImageData(0, 0, small.width, small.height).data].filter((_, i) => i % 4 < 3);
}

/** How many squares differ clearly. */
function differing(a: readonly number[], b: readonly number[]): number {
  let count = 0;
  for (let i = 0; i < a.length; i += 3)
    if ([0, 1, 2].some((k) => Math.abs((a[i + k] ?? 0) - (b[i + k] ?? 0)) > 14)) count++;
  return count;
}

/**
 * The game looks the same whether we draw or the 3D library does. What two pictures drawn the same way differ by is the
 * measure: whoever stands about breathes.
 */
export async function drawnAlike(browser: Browser, site: Served): Promise<string[]> {
  const trouble: string[] = [];
  const taken: number[][] = [];
  for (const query of ["", "?library"]) {
    const page = await openPage(browser, { width: 800, height: 450, storage: { tessmar_quality: "baixo" } });
    watchForTrouble(page, (line) => trouble.push(line));
    await enterGame(page, site.url + query);
    await page.evaluate(() => window.__tessmar.skipRender(true));
    for (let i = query ? 1 : 0; i < 2; i++) taken.push(await page.evaluate(meanColours, [...PLACE, SQUARE] as const));
    await page.context().close();
  }
  const [ours = [], again = [], theirs = []] = taken;
  const usual = differing(ours, again);
  const now = differing(ours, theirs);
  // A wrong light or matrix changes thousands; people who stand about change some dozens.
  if (now > 2 * usual + 40) trouble.push(`${now} of the picture's ${ours.length / 3} squares differ, and not ${usual}`);
  return trouble;
}
