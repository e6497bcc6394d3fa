/*
 * Opens the game in a browser page, enters play and measures what the HUD costs in time, garbage
 * and changes to the page. The idle garbage is taken first, because the timing afterwards replaces
 * the game's update and labels, fills the bag and the hotbar, and puts nothing back. Functions
 * given to page.evaluate run inside the page and cannot see this module's variables, so the counts
 * and lists travel as arguments and only plain data comes back.
 */
import type { Page } from "playwright-core";
import { SPELLS } from "../client/src/data/index";
import { AREA_DEFS } from "../client/src/world/rules/areas";
import { openPage, withBrowser } from "./lib/browser";
import { setAside } from "./lib/heap";
import { readOnlyOptions } from "./lib/options";
import { enterGame } from "./lib/play";
import { serveSources } from "./lib/serve";

export const HELP = `npm run bench:hud    what the page elements over the game cost, with 40 labels, 10 floating texts and 12 spells on
                     the hotbar at 1280 × 800`;

const LABELS = 40;
const FLOATS = 10;
const FRAMES = 300;
const REBUILDS = 20;

/**
 * Crosses from the page to this process, so it may hold only plain values. All times are in
 * milliseconds.
 */
interface Figures {
  mean: number;
  longest: number;
  /** Milliseconds of one rebuild of a full bag. */
  bag: number;
  /** The same for the fullest tab of recipes, and for a long page of the encyclopedia. */
  recipes: number;
  page: number;
  /** The region's map drawn anew; the world's when its panel opens, and after a tap. */
  region: number;
  world: number;
  tap: number;
  /** What the page was made to change under #hud while nothing moved, by element. */
  writes: Record<string, number>;
}

/** Everything stands still: the frame loop is off, and only the HUD is asked to draw. */
const measure = (page: Page): Promise<Figures> =>
  page.evaluate(
    async ({ labels, floats, frames, rebuilds, spells, areas }) => {
      const { game, camera } = window.__tessmar;
      if (!game) throw new Error("no game");
      const { ui } = game;
      window.__tessmar.skipRender(true);
      game.update = () => undefined;
      const point = game.headPos();
      // Forty labels make a grid of eight by five round the player's head: label 0 at x −4 and z
      // −2, label 39 at x 3 and z 2. The point is cloned for each, since the floating texts use it
      // too.
      const crowd = Array.from({ length: labels }, (_, i) => ({
        ...{ key: `x${i}`, name: `Goblin ${i}`, sub: "Saqueador", color: "#ff9a8a", bubble: null, tier: 1, hp: 0.5 },
        pos: point.clone().add({ x: (i % 8) - 4, y: 0, z: Math.floor(i / 8) - 2 }),
      }));
      game.labels = () => crowd;
      game.state.spells.push(...spells);
      spells.forEach((id, slot) => {
        game.setHotbar(slot, { t: "spell", id });
      });

      const took: number[] = [];
      for (let frame = 0; frame < frames; frame++) {
        // A batch of ten comes every 60 frames, five batches in 300 frames. They are made before
        // the clock starts, so only their upkeep is counted.
        if (frame % 60 === 0) for (let i = 0; i < floats; i++) ui.floatText(point, `-${i}`, "#ff4d4d");
        const start = performance.now();
        ui.update(1 / 60, camera);
        took.push(performance.now() - start);
        // Lets the browser have a real frame now and then. The wait comes after the reading and
        // stays out of it.
        if (frame % 30 === 0) await new Promise(requestAnimationFrame);
      }

      while (game.state.inv.length < 48) game.state.inv.push({ id: "espada_longa", qty: 1, mat: "valorita" });
      // Gives the mean of all rebuilds. Only what runs before the call returns is counted;
      // painting that the browser puts off is not, which is why the maps read a pixel back.
      const time = (rebuild: () => unknown): number => {
        const start = performance.now();
        for (let i = 0; i < rebuilds; i++) rebuild();
        return (performance.now() - start) / rebuilds;
      };
      // The panel is opened outside the clock, so the figure holds the rebuilding alone.
      ui.openPanel("inv");
      const bag = time(() => ui.renderPanel?.());
      ui.openCraft("fogueira");
      const recipes = time(() => ui.renderPanel?.());
      ui.closePanel();
      const page = time(() => ui.abrirAjuda?.("it:carne_crua"));
      ui.fecharAjuda?.();
      // The two drawing methods are not part of the declared type of ui, so the cast names them.
      const maps = ui as typeof ui & { drawBigMap(): void; drawMundi(): void };
      // A pixel that is read back has been painted.
      const painted = (id: string): void => {
        const canvas = document.querySelector<HTMLCanvasElement>(id);
        canvas?.getContext("2d")?.getImageData(0, 0, 1, 1);
      };
      ui.openPanel("map");
      const region = time(() => {
        maps.drawBigMap();
        painted("#bigmap");
      });
      game.state.mundi = [...areas];
      // Opening is timed once and by hand, not averaged over the rebuilds like the tap, since only
      // the first drawing shows what opening costs.
      const from = performance.now();
      ui.openPanel("mundi");
      painted("#mundicv");
      const world = performance.now() - from;
      const tap = time(() => {
        maps.drawMundi();
        painted("#mundicv");
      });
      ui.closePanel();

      // This is a second and a half of HUD time. It must pass before the observer starts, or the
      // vanishing texts would count as writes of an idle HUD.
      for (let i = 0; i < 90; i++) ui.update(1 / 60, camera); // the floating texts run out
      const writes: Record<string, number> = {};
      const note = (records: MutationRecord[]): void => {
        for (const { target } of records) {
          // A change of text has the text node as its target, which has no closest(), so its
          // parent is asked.
          const element = target instanceof Element ? target : target.parentElement;
          // A change is booked to the nearest element with an id, so one in a nameless span counts
          // for the box round it. Without any, it goes under "?".
          const name = element?.closest("[id]")?.id ?? "?";
          writes[name] = (writes[name] ?? 0) + 1;
        }
      };
      const observer = new MutationObserver(note);
      const hud = document.getElementById("hud");
      if (hud) observer.observe(hud, { subtree: true, childList: true, characterData: true, attributes: true });
      for (let frame = 0; frame < frames; frame++) ui.update(1 / 60, camera);
      // The loop above never yields, so the observer's callback has had no chance to run and the
      // records still wait. They must be taken before disconnect(), which throws them away.
      note(observer.takeRecords());
      observer.disconnect();
      const sum = took.reduce((a, b) => a + b, 0);
      return { mean: sum / frames, longest: Math.max(...took), bag, recipes, page, region, world, tap, writes };
    },
    {
      ...{ labels: LABELS, floats: FLOATS, frames: FRAMES, rebuilds: REBUILDS },
      ...{ spells: Object.keys(SPELLS).slice(0, 12), areas: Object.keys(AREA_DEFS) },
    },
  );

/** Frames in which nothing happens: enough of them, and what is often run is compiled for speed. */
const IDLE = 6000;

/**
 * What an idle frame of the HUD leaves behind, and apart from the rest what shows a beginner his way: the open objective,
 * the golden arrow and nine signs over people's heads.
 */
async function idleGarbage(page: Page, named: number): Promise<string[]> {
  const session = await page.context().newCDPSession(page);
  const run = (what: "hud" | "aims") =>
    page.evaluate(
      ([part, frames]) => {
        const { game, camera } = window.__tessmar;
        if (!game) throw new Error("no game");
        for (let i = 0; i < frames; i++) {
          // The whole HUD is updated in one case; in the other only the signs, the arrow and the
          // objective are called directly, so that their garbage shows apart.
          if (part === "hud") {
            game.ui.update(1 / 60, camera);
          } else {
            game.npcIconTick(1 / 60);
            (game.ui as typeof game.ui & { tutArrow(of: typeof game): void }).tutArrow(game);
            // The objective is refreshed every thirtieth frame, twice a second of game time.
            if (i % 30 === 0) game.ui.tutRefresh();
          }
        }
      },
      [what, IDLE] as const,
    );
  await page.evaluate(() => {
    window.__tessmar.skipRender(true);
    window.__tessmar.dbg?.tp(0, 20);
  });
  // Rendering is off but the game goes on, so the three seconds let it settle at the new place
  // before anything is counted.
  await page.waitForTimeout(3000);
  const lines: string[] = [];
  for (const what of ["hud", "aims"] as const) {
    // Four unmeasured runs, 24,000 frames, go ahead so that the code is compiled before the fifth
    // is watched.
    for (let i = 0; i < 4; i++) await run(what);
    // Sorted with the largest first, so the cut below names the worst sources. The sum still
    // covers all of them.
    const bytes = [...(await setAside(session, () => run(what)))].sort((a, b) => b[1] - a[1]);
    const sum = bytes.reduce((all, [, each]) => all + each, 0);
    const most = bytes.slice(0, named).map(([name, each]) => `${name} ${(each / IDLE).toFixed(1)}`);
    lines.push(
      `${what.padEnd(14)} ${Math.round(sum / IDLE)} bytes of garbage an idle frame (most: ${most.join(", ")})`,
    );
  }
  return lines;
}

export default (args: string[]): Promise<void> => {
  const { who } = readOnlyOptions(args, { who: false });
  return withBrowser(serveSources(), async (browser, site) => {
    const page = await openPage(browser, { width: 1280, height: 800, storage: { tessmar_quality: "baixo" } });
    await enterGame(page, site.url);
    // With --who forty sources of garbage are named for each part instead of three.
    const garbage = await idleGarbage(page, who ? 40 : 3);
    const { mean, longest, bag, recipes, page: book, region, world, tap, writes } = await measure(page);
    const list = Object.entries(writes).map(([name, count]) => `${name} ${count}`);
    const sum = Object.values(writes).reduce((a, b) => a + b, 0);
    console.log(`one frame      ${mean.toFixed(3)} ms on average, ${longest.toFixed(2)} ms at most, of ${FRAMES}`);
    console.log(`a full bag     ${bag.toFixed(2)} ms to write anew`);
    console.log(`the campfire   ${recipes.toFixed(2)} ms, a long page of the book ${book.toFixed(2)} ms`);
    console.log(
      `the world map  ${world.toFixed(1)} ms to open, ${tap.toFixed(1)} ms after a tap; a region's ${region.toFixed(1)} ms`,
    );
    for (const line of garbage) console.log(line);
    console.log(`page writes    ${sum} in ${FRAMES} idle frames${list.length ? ` (${list.join(", ")})` : ""}`);
  });
};
