/*
 * Takes the hero through the red swamp, his death and the snow, and elsewhere through the stages
 * of an island, handing each sight to `shoot`. `stand` brings him to a spot, `open` changes the
 * panel, and `arrive` repeats a land's banner. A `show` callback may run once for each size or not
 * at all, so what later pictures need, such as the death or the owned island, happens between the
 * shots and not inside them.
 */
import type { Page } from "playwright-core";
import { AREA_DEFS, areaName } from "../../client/src/world/rules/areas";
import { ownIsland } from "../lib/play";

/** What the screen shows in lands where no law holds, and on an island of one's own. */

type Shoot = (name: string, show?: (() => Promise<unknown>) | null, also?: "upright") => Promise<void>;

/**
 * Closes what is open before it opens the next panel; with null for the mode it only closes. An
 * argument left out travels as null and turns into undefined again in the page.
 */
const open = (page: Page, mode: string | null, about?: string | number): Promise<void> =>
  page.evaluate(
    ([name, arg]) => {
      const { ui } = window.__tessmar.game ?? {};
      ui?.closePanel();
      if (name)
        (ui?.openPanel as ((mode: string, arg?: unknown) => void) | undefined)?.call(ui, name, arg ?? undefined);
    },
    [mode, about ?? null] as const,
  );

/** Walks there with nobody near, at an hour from 0 to 1. */
async function stand(page: Page, x: number, z: number, hour = 0.5): Promise<void> {
  await page.evaluate(
    async ([px, pz, time]) => {
      const { dbg } = window.__tessmar;
      dbg?.heal();
      // The journey has to end before the surroundings are cleared, or the clearing would hit the
      // place he leaves. The step comes last, so that the game has run once with the new place and
      // hour.
      await dbg?.tpWait(px, pz);
      dbg?.clearArea(60);
      dbg?.time(time);
      dbg?.step(1);
    },
    [x, z, hour] as const,
  );
  // Keeps this element from covering the next picture. Playwright also counts an element that does
  // not exist as hidden, so the wait ends at once where none appears.
  await page.locator("#travessia").waitFor({ state: "hidden" });
}

/** The banner of a land comes again, as for somebody who just arrived. */
const arrive = (page: Page): Promise<void> =>
  page.evaluate(() => {
    const { game, dbg } = window.__tessmar;
    if (!game) return;
    game.lastArea = "";
    dbg?.step(0.3);
  });

const SWAMP = [1960, -6] as const;
const FORT_SNOW = [2925, 20] as const;

export async function redScreens(page: Page, shoot: Shoot): Promise<void> {
  const map = () => open(page, "map");
  await stand(page, 882, 10);
  await shoot("map-ash", map);
  await open(page, null);
  await stand(page, ...SWAMP, 0);
  await shoot("red", () => arrive(page));
  await shoot("map-red", map);
  await open(page, null);

  await page.evaluate(async () => {
    const { game, dbg } = window.__tessmar;
    dbg?.give("lingote_ferro", 12);
    dbg?.gold(240);
    game?.die();
    // Death takes game time: the game is stepped until the state says ghost, with 5 as the limit,
    // so that the next picture does not catch him halfway.
    await dbg?.stepUntil(() => game?.state.ghost, 5);
  });
  await shoot("red-ghost", () => page.evaluate(() => window.__tessmar.dbg?.step(0.3)));
  await page.evaluate(() => {
    const { game, dbg } = window.__tessmar;
    // Several bodies may lie about, so the last one marked as his own is taken, the one from the
    // death just before. He is then put 1.2 and 0.6 beside it, with the neighbourhood cleared.
    const body = game?.corpses.findLast((corpse) => corpse.mine);
    game?.resurrect();
    if (!body) return;
    dbg?.tp(body.x + 1.2, body.z + 0.6);
    dbg?.clearArea(60);
    dbg?.step(0.5);
  });
  await shoot("red-own-body", () =>
    page.evaluate(() => {
      const { game } = window.__tessmar;
      const body = game?.corpses.findLast((corpse) => corpse.mine);
      if (body) game?.ui.openPanel("loot", body.id);
    }),
  );
  await open(page, null);

  await stand(page, ...FORT_SNOW);
  await shoot("red-snow", () => arrive(page));
  await shoot("map-ice", map);
  await open(page, null);
  // The name and subtitle are looked up in Node and passed in, because a function run in the page
  // cannot reach this module's imports.
  await shoot("crossing", () =>
    page.evaluate(([name, sub]) => window.__tessmar.game?.ui.showCrossing(name, sub), [
      areaName("ash"),
      AREA_DEFS.ash?.sub ?? "",
    ] as const),
  );
}

export async function islandScreens(page: Page, shoot: Shoot): Promise<void> {
  await stand(page, 0, 6);
  await page.evaluate(() => {
    const { game, dbg } = window.__tessmar;
    // Without an island in the state `boat` shows the panel of somebody who owns none; `ownIsland`
    // runs before `boat-home`, so the same panel then differs.
    if (game) delete game.state.ilha;
    dbg?.gold(9000);
  });
  await shoot("boat", () => open(page, "barco", "vila"), "upright");
  await page.evaluate(ownIsland, 2);
  await shoot("boat-home", () => open(page, "barco", "vila"), "upright");
  await page.evaluate(() => {
    const { dbg } = window.__tessmar;
    const goods = { semente_trigo: 6, semente_nabo: 3, semente_erva_azul: 2, trigo: 20, nabo: 4 };
    for (const [id, n] of Object.entries(goods)) dbg?.give(id, n);
    dbg?.skills({ culinaria: 60, alquimia: 45 });
  });
  await stand(page, -1550, 9);
  await shoot("island-book", () => open(page, "ilha"), "upright");
  await shoot("island-pen", () => open(page, "curral", "1"), "upright");
  await shoot("island-station", () => open(page, "lote", "0"), "upright");
  await shoot(
    "island-plot",
    async () => {
      await page.evaluate(() => {
        // Empties index 2 of the list under "0", the very place that "0:2" names below, before the
        // panel opens. It is repeated for each size.
        const plots = window.__tessmar.game?.state.ilha?.lotes.plant["0"];
        if (plots) plots[2] = null;
      });
      await open(page, "cova", "0:2");
    },
    "upright",
  );
  await open(page, null);
}
