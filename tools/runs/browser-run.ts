/*
 * Runs the built page through a list of cases, one after another, and counts how many pass. Each
 * case gets the shared browser and the served site and answers a list of faults, empty when all
 * went well; a thrown error becomes a fault as well. Functions given to `evaluate` or
 * `waitForFunction` run inside the page, so values from this module reach them only as arguments.
 */
import type { Browser, Page } from "playwright-core";
import { PICTURES_AT_ONCE } from "../../client/src/render/card";
import { serveWorld } from "../../server/lines";
import { GameServer } from "../../server/world";
import { openPage, type PageOptions, watchForTrouble, withBrowser } from "../lib/browser";
import { createHero, enterGame, frames, openTitle } from "../lib/play";
import { type Served, serveBuilt } from "../lib/serve";
import { drawnAlike } from "./drawing-run";
import { fightsSeen } from "./fight-run";
import { killedBrowser } from "./kill-run";
import { SAVE_CASES } from "./saves-run";
import { silence } from "./silence-run";

/** How many colours a small copy of the picture has; one flat colour means that nothing was drawn. */
async function coloursOnScreen(page: Page): Promise<number> {
  const picture = await page.screenshot({ type: "png" });
  // The screenshot goes back into the page as plain numbers and is decoded there by the browser
  // itself.
  return page.evaluate(
    async (bytes) => {
      const image = await createImageBitmap(new Blob([new Uint8Array(bytes)]));
      const canvas = new OffscreenCanvas(64, 36);
      const context = canvas.getContext("2d");
      if (!context) return 0;
      // The middle of the screen, where no panel lies.
      const { width, height } = image;
      // Of an 800 by 360 picture this takes x from 240 to 480 and y from 108 to 216, shrunk to 64
      // by 36.
      context.drawImage(image, width * 0.3, height * 0.3, width * 0.3, height * 0.3, 0, 0, 64, 36);
      // Four bytes, one pixel, are read as a single number, so the set holds each colour once:
      // 2304 at most.
      return new Set(new Uint32Array(context.getImageData(0, 0, 64, 36).data.buffer)).size;
    },
    [...picture],
  );
}

/** Programs that read more pictures at once than every card can. All are there when the warm-up is over. */
async function greedyPrograms(page: Page): Promise<string[]> {
  await page.waitForFunction(() => window.__tessmar.perf.warmMs !== undefined);
  return page.evaluate((most) => {
    const { renderer } = window.__tessmar;
    const gl = renderer.getContext() as WebGL2RenderingContext;
    const pictures = [
      gl.SAMPLER_2D,
      gl.SAMPLER_CUBE,
      gl.SAMPLER_2D_SHADOW,
      gl.SAMPLER_CUBE_SHADOW,
      gl.SAMPLER_2D_ARRAY,
    ];
    return (renderer.info.programs ?? []).flatMap(({ program: linked, name }) => {
      const program = linked as WebGLProgram;
      const count = gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) as number;
      const uniforms = Array.from({ length: count }, (_, i) => gl.getActiveUniform(program, i));
      // An array of samplers is one uniform with a size above 1: an array of 4 beside two single
      // samplers makes 6. Uniforms of other types add nothing.
      const read = uniforms.reduce((sum, one) => sum + (one && pictures.includes(one.type as never) ? one.size : 0), 0);
      return read > most ? [`the program "${name}" reads ${read} pictures at once, and iPhones ${most}`] : [];
    });
  }, PICTURES_AT_ONCE);
}

/** A new player enters the valley: nothing may complain, be missing or come from elsewhere. */
async function play(browser: Browser, site: Served, options: PageOptions): Promise<string[]> {
  const page = await openPage(browser, options);
  const trouble: string[] = [];
  watchForTrouble(page, (line) => trouble.push(line));
  const own = new URL(site.url).host;
  // Must be set before the page is opened, or the first requests would slip by. `host` includes
  // the port, so another port of the same machine counts as foreign; `data:` and `blob:` addresses
  // are let through.
  page.on("request", (request) => {
    const { host, protocol } = new URL(request.url());
    if (protocol.startsWith("http") && host !== own) trouble.push(`asked another host: ${request.url()}`);
  });
  await enterGame(page, site.url);
  // The hero was made with drawing switched off, so the scene needs some frames before its colours
  // are counted.
  await frames(page, 5);
  trouble.push(...(await greedyPrograms(page)));
  const colours = await coloursOnScreen(page);
  if (colours < 50) trouble.push(`the picture has only ${colours} colours`);
  await page.context().close();
  return trouble;
}

/** A device without WebGL is told so. */
async function playWithoutWebGL(browser: Browser, site: Served): Promise<string[]> {
  const page = await openPage(browser);
  // Has to come before `goto`: the script runs ahead of the page's own, which then gets null for
  // every kind of context.
  await page.addInitScript(() => {
    HTMLCanvasElement.prototype.getContext = () => null;
  });
  await page.goto(site.url);
  const told = page.getByText("Seu aparelho não suporta WebGL. Atualize o Android System WebView / Chrome.");
  // If the text never shows, this wait throws, and `browserRun` turns that into the fault. Hence
  // the empty answer below.
  await told.waitFor();
  await page.context().close();
  return [];
}

/** Two players meet on a server: the page looks for one at its own address. */
async function playTogether(browser: Browser): Promise<string[]> {
  // Port 0 lets the system pick a free one; the pages learn it from `served.url`.
  const served = await serveWorld(new GameServer(), { port: 0 });
  const pages: Page[] = [];
  try {
    const trouble: string[] = [];
    for (const name of ["Aurora", "Bento"]) {
      const page = await openPage(browser, { width: 640, height: 360, storage: { tessmar_quality: "baixo" } });
      pages.push(page);
      watchForTrouble(page, (line) => trouble.push(`${name}: ${line}`));
      // `true` leaves the server field as it is; otherwise `openTitle` would empty it and each
      // player would be alone.
      await openTitle(page, served.url, true);
      await createHero(page, name);
      // `createHero` switches drawing on again at its end. Off once more, this page does not slow
      // down the other one.
      await page.evaluate(() => window.__tessmar.skipRender(true));
    }
    const sees = (name: string) => [...(window.__tessmar.game?.remotes.values() ?? [])].some((o) => o.name === name);
    // Both directions are checked, as one player could see the other without being seen. The pages
    // stand in the order of the names above.
    await pages[0]?.waitForFunction(sees, "Bento");
    await pages[1]?.waitForFunction(sees, "Aurora");
    return trouble;
  } finally {
    // Pages go before the server: the watchers still push to the very list that is being answered,
    // so a complaint about a lost connection would count as a fault.
    for (const page of pages) await page.context().close();
    await served.close();
  }
}

const CASES: [name: string, run: (browser: Browser, site: Served) => Promise<string[]>][] = [
  ["desktop", (browser, site) => play(browser, site, { storage: { tessmar_quality: "medio" } })],
  ["phone", (browser, site) => play(browser, site, { width: 800, height: 360, touch: true })],
  ["fights are seen", fightsSeen],
  ["our drawing and the library's", drawnAlike],
  ["two players", playTogether],
  ["without WebGL", playWithoutWebGL],
  ["nothing answers", silence],
  ...SAVE_CASES,
  ["a killed browser", killedBrowser],
];

/** Opens the built page as players would. */
export async function browserRun(): Promise<{ passed: number; failed: number }> {
  let failed = 0;
  await withBrowser(serveBuilt(), async (browser, site) => {
    for (const [name, run] of CASES) {
      // Catching here lets the remaining cases run after one has thrown.
      const faults = await run(browser, site).catch((error: unknown) => [String(error)]);
      // Cases are counted, not faults: three faults in one case print three lines but add 1.
      if (faults.length) failed++;
      console.log(`${faults.length ? "✗" : "✓"} ${name}`);
      for (const fault of faults) console.error(`  ${fault}`);
    }
  });
  return { passed: CASES.length - failed, failed };
}
