import { mkdirSync } from "node:fs";
import { join } from "node:path";
import type { Browser, Page } from "playwright-core";
import { openPage, type PageOptions, withBrowser } from "./lib/browser";
import { readOptions, readQualities, readSize, UsageError } from "./lib/options";
import { joinPairs } from "./lib/pairs";
import { BODY_FILES, enterGame, frameCost, frames, ownIsland } from "./lib/play";
import { type Served, serveSources } from "./lib/serve";
import drawMoves from "./scenes/moves";
import drawScreens from "./scenes/screens";

/** The places by which the lands are judged, and the hours. */
const PLACES: [name: string, x: number, z: number, hours: number[]][] = [
  ["square", 0, 6, [12, 18, 0]],
  ["followers", 4, 9, [12]],
  ["roofs", -15, -9, [12]],
  ["shrine", -13, 7, [18]],
  ["south-gate", 0, 39, [12]],
  ["lake-shore", -110, 56, [12, 0]],
  ["forest", 58, -85, [12]],
  ["autumn-wood", 154, 82, [18]],
  ["covas-mouth", -102, -152, [12, 0]],
  ["mountains", 84, 175, [12]],
  ["graveyard", 136, -130, [12, 0]],
  ["orc-camp", 168, 161, [0]],
  ["honor", 8, -2, [12, 0]],
  ["stone", -15, 128, [12]],
  ["hideout", 10, 140, [12]],
  ["burnt-cart", 110, 110, [12]],
  ["lookout", 120, 135, [12, 18]],
  ["invasion", 42, 3, [12]],
  ["players", 0, 6, [12]],
  ["quay", -71, 6, [12, 0]],
  ["pass", 0, 191, [12]],
  ["ash-gate", 0, 203, [12]],
  ["ash-post", 882, 10, [12, 0]],
  ["lava", 1048, 2, [12, 0]],
  ["torn-wagon", 1030, 20, [12]],
  ["drake-nest", 1060, 30, [12]],
  ["forja-stair", 1014, -30, [12]],
  ["treasure", 34, 86, [12]],
  ["coast-gate", -5813, -10, [12]],
  ["port", -6012, 44, [12, 18, 0]],
  ["pier", -6108, 40, [12, 18]],
  ["cliff-beach", -6064, -125, [12]],
  ["lighthouse", -6038, -139, [12, 0]],
  ["wreck", -6062, 146, [12]],
  ["nest", -6066, -101, [12]],
  ["reef", -6114, -18, [12]],
  ["raiders", -5880, 144, [0]],
  ["cave-mouth", -5970, -165, [12]],
  ["cave-entry", -7045, 45, [12]],
  ["cave-pool", -7005, -12, [12]],
  ["cave-hall", -6966, -26, [12]],
  ["woods-gate", -3980, 196, [12]],
  ["wood-road", -3992, 70, [12]],
  ["moss-village", -3972, 134, [12, 0]],
  ["circle", -4070, -106, [12, 0]],
  ["old-oak", -3870, -129, [12, 0]],
  ["weavers", -4160, -31, [12]],
  ["pond", -3860, 57, [12]],
  ["bandits", -4150, 104, [0]],
  ["ash-grove", -4010, -166, [12]],
  ["steppe-gate", -2705, 6, [12]],
  ["steppe", -2440, -20, [12, 18]],
  ["varga-square", -2610, 9, [12, 18, 0]],
  ["bank", -2610, -15, [12, 18, 0]],
  ["mill", -2588, -26, [12, 18]],
  ["smithy", -2580, 25, [12, 18]],
  ["stable", -2632, 18, [12, 18]],
  ["wheat", -2462, 82, [12, 18]],
  ["mound", -2555, -126, [12, 18]],
  ["spears", -2530, 176, [12, 18]],
  ["drinking-lake", -2388, -74, [12]],
  ["wind-stones", -2328, 24, [12]],
  ["old-grove", -2668, -97, [12]],
  ["swamp-gate", 1855, 0, [12]],
  ["causeway", 1960, -6, [12]],
  ["palafitas", 1886, -2, [12, 0]],
  ["altar", 2100, 46, [12, 0]],
  ["mausoleum", 1928, -104, [12, 0]],
  ["witch-lair", 2060, 102, [18]],
  ["swamp-shore", 1986, 110, [12, 0]],
  ["canyon-gate", 5304, 0, [12]],
  ["bastion", 5352, 8, [12, 0]],
  ["gorge", 5480, 10, [12, 18]],
  ["rope-bridge", 5450, 26, [12, 18]],
  ["canyon-raiders", 5460, 133, [0]],
  ["canyon-trolls", 5390, -117, [12]],
  ["canyon-orcs", 5575, -133, [0]],
  ["arena", 5681, 127, [18]],
  ["red-vein", 5684, -34, [12]],
  ["peaks-gate", 2847, 0, [12]],
  ["fort", 2879, -1, [12, 0]],
  ["pines", 3048, 54, [12]],
  ["dragon", 3085, -64, [12]],
  ["ermo-gate", 3143, 33, [12]],
  ["waste", 6322, 0, [12, 0]],
  ["atalaia", 6364, 20, [12, 0]],
  ["hunters", 6460, 145, [12]],
  ["chapel", 6570, 103, [0]],
  ["throne", 6652, 35, [12, 0]],
  ["rift", 6420, -135, [0]],
  ["dead-lake", 6510, -50, [12]],
  ["dead-wood", 6640, 155, [12]],
  ["sepulcro-door", 6645, -106, [12, 0]],
  ["crypt-entry", -1031, -41, [12]],
  ["crypt-door", -1020, -34, [12]],
  ["crypt-door-closed", -1018.6, -34, [12]],
  ["crypt-door-half", -1018.6, -34, [12]],
  ["crypt-door-open", -1018.6, -34, [12]],
  ["crypt-blade", -992, -2, [12]],
  ["crypt-ghouls", -1020, -2, [12]],
  ["crypt-grate", -1000, 34, [12]],
  ["crypt-throne", -992, 38, [12]],
  ["covas-entry", 3863, -40, [12]],
  ["covas-gallery", 3866, -22, [12]],
  ["covas-fire", 3912, -3, [12]],
  ["covas-spiders", 3874, -6, [12]],
  ["covas-grakk", 3896, 37, [12]],
  ["forja-entry", 4357, -42, [12]],
  ["forja-bridge", 4400, -4, [12]],
  ["forja-smithy", 4412, -27, [12]],
  ["forja-golem", 4404, 39, [12]],
  ["sepulcro-entry", 7457, -40, [12]],
  ["sepulcro-nave", 7500, -18, [12]],
  ["sepulcro-trolls", 7534, 6, [12]],
  ["sepulcro-wyrm", 7500, 37, [12]],
];

/**
 * Places on the player's island, in its own metres, with the levels at which they are worth seeing. A whole house is seen
 * from as far as the player can go.
 */
const HOME: [name: string, x: number, z: number, levels: number[], hours: number[], zoom?: number][] = [
  ["island-pier", 0.6, 35, [1, 2, 3], [6, 12, 18, 0]],
  ["island-way", 0, 20, [1, 2, 3], [12, 0]],
  ["island-door", 0, 9, [1, 2, 3], [6, 12, 18, 0]],
  ["island-front", 0, 9, [1, 2, 3], [6, 12, 18, 0], 1.6],
  ["island-behind", 0, -9, [3], [12]],
  ["island-field", 13, -8.6, [1], [12, 18]],
  ["island-pens", -20, -8, [3], [12, 0]],
  ["island-east", 38, 6, [3], [12]],
  ["island-west", -40, 10, [3], [12]],
  ["island-works", 0, 8, [3], [18]],
  ["island-locked", 10, 8, [1], [12]],
  ["island-pond", 24, -23, [2, 3], [12]],
  ["island-hill", 0, -26, [1], [12]],
  ["island-shore", 52, 6, [1], [12, 18]],
];

/** What happens at a place before its picture is taken. */
const STAGES: { readonly [place: string]: (() => void) | undefined } = {
  /** A rider on a barded horse, with as many animals as may follow him. */
  followers() {
    const { game, dbg } = window.__tessmar;
    if (!game || !dbg) return;
    const own = ["cavalo", "lobo", "urso_pardo", "bufalo", "lhama"].map((type, i) =>
      dbg.spawn(type, 2.6, { owner: "me", angle: 1.25 * i - 0.6 }),
    );
    game.pets.push(...own);
    const [horse] = own;
    if (horse) {
      game.applyBarda(horse, { mat: "bronze", dura: 50 });
      game.mountPet(horse);
    }
    dbg.step(1);
  },
  /** The last wave of orcs stands before the east gate. */
  invasion() {
    const { game, dbg } = window.__tessmar;
    if (!game || !dbg) return;
    const { local } = game.events;
    local.startInvasion(game.clock);
    for (let wave = 2; wave <= 3; wave++) {
      for (const id of local.inv.mobs) local.host.remove(id);
      local.nextInvaders();
    }
    game.creatures
      .filter(({ ev }) => ev === "inv")
      .forEach((creature, i) => {
        creature.place(49 + 2.2 * (i % 2), -4 + 1.9 * i, creature.maxHp);
      });
    dbg.step(1.5);
  },
};

/** What a server tells of twenty armed players who stand round the hero. */
function tellCrowd(): number {
  const { game, dbg } = window.__tessmar;
  if (!game || !dbg) return 0;
  const kits = [
    "peitoral:bronze|elmo:bronze|||botas_couro|espada_longa:bronze|escudo_redondo|",
    "peitoral:valorita|elmo:valorita|||botas_couro|machado_batalha:valorita||",
    "gibao_couro||||botas_couro|arco||",
    "manto||||botas_couro|cajado||",
    "peitoral|elmo|||botas_couro|maca|escudo_redondo|",
  ];
  const { x, z } = game.pos;
  const list = Array.from({ length: 20 }, (_, i) => {
    const angle = 0.9 * i;
    const eq = kits[i % kits.length] ?? "";
    const [w, s] = eq.split("|").slice(5);
    return {
      ...{ id: 100 + i, name: `Guarda ${i + 1}`, color: i % 2 ? "#7a2f2f" : "#2f4f7a", skin: "#cfa386", eq, n: "b" },
      ...{ x: x + (2.5 + 0.25 * i) * Math.cos(angle), z: z + (2.5 + 0.25 * i) * Math.sin(angle), r: angle },
      ...{ w: w?.split(":")[0], s: s || null, hp: 80, mhp: 90 },
    };
  });
  let longest = 0;
  for (let frame = 0; frame < 60; frame++) {
    const start = performance.now();
    if (frame % 6 === 0) game.onNet({ t: "states", list });
    dbg.step(1 / 60, 1 / 60);
    longest = Math.max(longest, performance.now() - start);
  }
  return longest;
}

const DEFAULTS = {
  quality: "baixo,medio,alto",
  size: "1280x720",
  out: "pictures",
  touch: false,
  hud: false,
  plain: false,
  scenery: false,
  hours: "12,0",
};

/** Any other place may be named by its metres east and south, such as "882,10.5". */
const SPOT = /^(-?\d+(?:\.\d+)?),(-?\d+(?:\.\d+)?)$/;

function spots(names: readonly string[], hours: string): typeof PLACES {
  return names.flatMap((name): typeof PLACES => {
    const [, x, z] = SPOT.exec(name) ?? [];
    return x && z ? [[name, Number(x), Number(z), hours.split(",").map(Number)]] : [];
  });
}

/** Hides all who stand about, for good. Each has a soft shadow, by which he is told from the scenery. */
function hideBodies(): void {
  for (const body of window.__tessmar.scene.children) {
    if (!body.userData["disc"]) continue;
    Object.defineProperty(body, "visible", { configurable: true, get: () => false, set() {} });
  }
}

export const HELP = `npm run pictures -- [place …] [--quality medio] [--size 1280x720] [--out FOLDER] [--touch] [--hud]
                                  "--plain" shows the game without its model files, "--scenery" without heroes, people
                                  and beasts
npm run pictures -- pairs [place …]  each place twice, with and without model files, side by side,
                                  the scenery alone. A place is
                                  a spot such as 882,10 ("--hours 12,0") or one of: ${[...PLACES, ...HOME].map(([name]) => name).join(", ")}
npm run pictures -- screens [name …] [--quality medio] [--out FOLDER]
                                  every screen from the title to the ghost, or some, on desktop and phones
npm run pictures -- moves [name …] [--quality medio] [--hours 12,0] [--place X,Z] [--out FOLDER]
                                  eight moments of each special move, spell and boss's blow, and their cost;
                                  "--crowd" plays forty effects at once in the square`;

/** Metres from what is solid at which whoever plays comes to stand. */
const ROOM = 1.15;

/**
 * Whoever plays is on the move: at a place that chance has chosen the hero has just come a few steps, or strikes at a foe.
 * From where, and at what moment, hangs on the place's numbers. Then time stands still until the next visit.
 */
function playMoment([x, z, hud]: readonly [x: number, z: number, hud: boolean]): void {
  const { game, dbg } = window.__tessmar;
  if (!game || !dbg) return;
  const share = (n: number): number => Math.abs(Math.sin(12.9898 * x + 78.233 * z + n) * 43758.5453) % 1;
  const { input, anim } = game;
  const foe = game.nearestEnemy(8, true);
  if (foe) {
    game.target = foe;
    input.attack = true;
    const moment = 0.15 + 0.4 * share(1);
    // Whoever is hit turns red for a tenth of a second, which is a signal and no picture.
    for (let ticks = 0; ticks < 240 && !(anim.attack > moment && foe.flashT <= 0); ticks++) dbg.step(1 / 60, 1 / 60);
    input.attack = false;
  } else {
    const goal = { x: game.pos.x, z: game.pos.z };
    const there = (): boolean => Math.hypot(game.pos.x - goal.x, game.pos.z - goal.z) < 0.2;
    let came = false;
    for (let way = 0; way < 6 && !came; way++) {
      // Mostly toward whoever looks, who wants to see a face.
      const angle = 1.5 * Math.PI * (((share(2) + way / 6) % 1) - 0.5);
      game.placePlayer(goal.x - 3 * Math.sin(angle), goal.z - 3 * Math.cos(angle));
      game.findFooting();
      // Where nobody can stand he is set down at his goal: there is no way from there.
      if (there()) continue;
      input.jx = Math.sin(angle);
      input.jz = Math.cos(angle);
      // Uphill it takes longer.
      for (let ticks = 0; ticks < 60 && !there(); ticks++) dbg.step(1 / 60, 1 / 60);
      came = there();
    }
    input.jx = input.jz = 0;
    if (!came) game.placePlayer(goal.x, goal.z);
    if (!came || share(3) < 0.5) dbg.step(0.6, 1 / 60);
  }
  game.ring.visible &&= hud;
  game.update = () => {};
}

function playOn(): void {
  Reflect.deleteProperty(window.__tessmar.game ?? {}, "update");
}

/** Lets the game play on for a while without drawing, then draws the place as it has come to rest. */
async function visit(page: Page, x: number, z: number, hour: number, room?: number): Promise<void> {
  await page.evaluate(
    async ([px, pz, h, free]) => {
      const { dbg, game, skipRender } = window.__tessmar;
      if (!dbg) throw new Error("no game runs");
      skipRender(true);
      dbg.god();
      await dbg.tpWait(px, pz);
      // The game may have begun a crossing of its own. Until it ends, the camera looks at where the hero was.
      await game?.crossing;
      // As whoever was saved there: out of rocks, trunks and deep water.
      game?.findFooting(free);
      // What a creature of the last place has done to him goes on.
      if (game) game.status.poison = null;
      dbg.time(h / 24);
      dbg.step(2);
      dbg.time(h / 24);
      skipRender(false);
    },
    [x, z, hour, room] as const,
  );
  await frames(page, 4);
}

/** Opens the door beside the hero by a share of its way, and stops it there. */
async function openDoor(share: number): Promise<void> {
  const { game } = window.__tessmar;
  const near = (spot: { x: number; z: number }) => game && Math.hypot(spot.x - game.pos.x, spot.z - game.pos.z) < 3.2;
  const door = game?.world.doors?.find(near);
  const handle = game?.world.interactables.find(({ x, z }) => x === door?.x && z === door.z);
  if (!game || !door || !handle) throw new Error("there is no door here");
  handle.act(game);
  while (door.t < share) await new Promise(requestAnimationFrame);
  door.open = share === 1;
}

/** What is set down at a place before its picture is taken. */
const SET_DOWN: { [place: string]: ((page: Page) => Promise<void>) | undefined } = {
  "crypt-door-half": (page) => page.evaluate(openDoor, 0.45),
  "crypt-door-open": (page) => page.evaluate(openDoor, 1),
  treasure: (page) =>
    page.evaluate(() => {
      const { game, dbg } = window.__tessmar;
      dbg?.clearArea(40);
      game?.treasureChest(game.pos.x + 1.2, game.pos.z - 1.6, 3, "Baú do Tesouro");
      dbg?.step(3);
    }),
  async players(page) {
    const before = await frameCost(page);
    const longest = await page.evaluate(tellCrowd);
    await frames(page, 3);
    const { calls, triangles } = await frameCost(page);
    const each = `${(calls - before.calls) / 20} calls and ${(triangles - before.triangles) / 20} triangles`;
    console.log(
      `a player costs ${each}; all drawn: ${calls}; the longest step while they came: ${longest.toFixed(1)} ms`,
    );
  },
};

async function round(
  browser: Browser,
  site: Served,
  options: PageOptions,
  folder: string,
  names: string[],
  { hud, plain, scenery, hours: spotHours }: typeof DEFAULTS,
) {
  const page = await openPage(browser, options);
  if (scenery) await page.route(BODY_FILES, (route) => route.fulfill({ status: 404 }));
  if (plain) await page.route("**/*.glb", (route) => route.fulfill({ status: 404 }));
  await enterGame(page, site.url);
  // Where frames are fast, the first picture would show a cover that is still fading.
  await page.addStyleTag({ content: "#loading, #travessia { display: none }" });
  if (!hud) await page.addStyleTag({ content: "#hud { visibility: hidden }" });
  for (const [name, x, z, hours] of [...PLACES, ...spots(names, spotHours)]) {
    if (names.length && !names.includes(name)) continue;
    for (const hour of hours) {
      const isSpot = SPOT.test(name);
      await visit(page, x, z, hour, isSpot ? ROOM : undefined);
      if (isSpot) {
        await page.evaluate(playMoment, [x, z, hud] as const);
        await frames(page, 2);
      }
      await SET_DOWN[name]?.(page);
      const stage = STAGES[name];
      if (stage) {
        await page.evaluate(stage);
        await frames(page, 3);
      }
      if (scenery) {
        await page.evaluate(hideBodies);
        await frames(page, 2);
      }
      const cost = await frameCost(page);
      const file = join(folder, `${name}-${hour}.png`);
      await page.screenshot({ path: file });
      console.log(`${file}: ${cost.calls} calls, ${cost.triangles} triangles, ${cost.programs} programs`);
      if (isSpot) await page.evaluate(playOn);
    }
  }
  for (const [name, x, z, levels, hours, zoom = 1] of HOME) {
    if (names.length && !names.includes(name)) continue;
    for (const level of levels) {
      await visit(page, 0, 6, 12);
      await page.evaluate(ownIsland, level);
      for (const hour of hours) {
        await page.evaluate((far) => Object.assign(window.__tessmar.game ?? {}, { zoom: far }), zoom);
        await visit(page, x - 1550, z, hour);
        const cost = await frameCost(page);
        const file = join(folder, `${name}-${level}-${hour}.png`);
        await page.screenshot({ path: file });
        console.log(`${file}: ${cost.calls} calls, ${cost.triangles} triangles, ${cost.programs} programs`);
      }
    }
  }
  await page.context().close();
}

async function drawPairs(args: string[]): Promise<number> {
  const { out } = readOptions(args, { ...DEFAULTS, out: "pairs" }).options;
  const folders = [join(out, "models"), join(out, "plain")] as const;
  await main([...args, "--scenery", "--out", folders[0]]);
  await main([...args, "--scenery", "--plain", "--out", folders[1]]);
  await joinPairs(...folders, out);
  return 0;
}

/** Takes the whole set of pictures, or some of them: see `HELP`. */
export default async function main(args: string[]): Promise<number> {
  if (args[0] === "screens") return drawScreens(args.slice(1));
  if (args[0] === "moves") return drawMoves(args.slice(1));
  if (args[0] === "pairs") return drawPairs(args.slice(1));
  const { options, words } = readOptions(args, DEFAULTS);
  const unknown = words.find((word) => !SPOT.test(word) && ![...PLACES, ...HOME].some(([name]) => name === word));
  if (unknown) throw new UsageError(`There is no place "${unknown}". "npm run pictures -- --help" lists them.`);
  const qualities = readQualities(options.quality);
  const size = readSize(options.size);
  await withBrowser(serveSources(), async (browser, site) => {
    for (const quality of qualities) {
      const folder = join(options.out, options.touch ? `${quality}-touch` : quality);
      mkdirSync(folder, { recursive: true });
      const page: PageOptions = { ...size, touch: options.touch, storage: { tessmar_quality: quality } };
      await round(browser, site, page, folder, words, options);
    }
  });
  return 0;
}
