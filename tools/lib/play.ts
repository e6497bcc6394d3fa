import { resolve } from "node:path";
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

/** The models of whatever can walk or is worn. */
export const BODY_FILES = /\/assets\/(leve\/)?(animals|armors|chars|monsters|weapons)\/.*\.glb/;

/** Lets the page draw some frames. */
export const frames = (page: Page, count: number): Promise<void> =>
  page.evaluate(async (n) => {
    for (let i = 0; i < n; i++) await new Promise(requestAnimationFrame);
  }, count);

/** Loads one of our modules into the game's page, where it shares the game's own. */
export async function loadModule(page: Page, url: string, file: string): Promise<void> {
  await page.addScriptTag({ type: "module", url: `${url}@fs/${resolve(file).replace(/^\//, "")}` });
}

export interface FrameCost {
  calls: number;
  triangles: number;
  geometries: number;
  textures: number;
  programs: number;
}

/**
 * The cost of one whole frame: the dearest of some, for shadows are not drawn in each. The frame loop resets the counters
 * itself, so they are read right after a frame.
 */
export async function frameCost(page: Page): Promise<FrameCost> {
  return page.evaluate(async () => {
    const { render, memory, programs } = window.__tessmar.renderer.info;
    let calls = 0;
    let triangles = 0;
    for (let i = 0; i < 5; i++) {
      await new Promise(requestAnimationFrame);
      if (render.calls <= calls) continue;
      calls = render.calls;
      triangles = render.triangles;
    }
    return {
      calls,
      triangles,
      geometries: memory.geometries ?? 0,
      textures: memory.textures ?? 0,
      programs: programs?.length ?? 0,
    };
  });
}

/** Gives the character an island where everything grows and lives that a level has room for. */
export function ownIsland(level: number): void {
  const { game, dbg } = window.__tessmar;
  if (!game || !dbg) return;
  const now = game.srvNow();
  const crops = ["trigo", "trigo", "nabo", "nabo", "erva_vermelha", "erva_azul", "trigo", "nabo", "trigo"];
  const ages = [1, 0.7, 1, 0.4, 1, 0.7, 0.1, 0.1, 0.4];
  const plots = crops.map((c, i) => ({ c, t: now - (ages[i] ?? 1) * 72_000_000 }));
  const herds = [
    ["galinha", "galinha", "galinha"],
    ["ovelha", "ovelha", "vaca", "vaca"],
    ["cavalo", "cavalo"],
  ];
  const made: { [species: string]: { [item: string]: number } } = {
    galinha: { ovo: 2 },
    vaca: { leite: 1 },
    ovelha: { la: 3 },
  };
  const pen = (species: string[] = []) => ({
    ...{ t: now, cocho: 40, est: 3, cn: {}, uid: 9 },
    an: species.map((sp, i) => ({ id: i + 1, sp, g: i === 2 ? 1 : 9, f: 0, p: i === 2 ? {} : { ...made[sp] } })),
  });
  const stations = ["forja", "bigorna", "fogueira", "tear", "alquimia", "mo"].slice(0, 2 * level);
  const sites = <T>(n: number, make: (i: number) => T): { [site: string]: T } =>
    Object.fromEntries(Array.from({ length: n }, (_, i) => [String(i), make(i)]));
  game.state.ilha = {
    ...{ nivel: level, porto: "vila", bau: [], criada: now, nos: {}, peixe: { n: 0, t: 0 } },
    lotes: {
      plant: sites(level, () => plots.map((plot) => ({ ...plot }))),
      curral: sites(level, (i) => pen(herds[i])),
      est: sites(stations.length, (i) => stations[i] ?? ""),
    },
  };
}
