/*
 * Photographs the game's screens by playing through them: for each device it opens a page with
 * three saved heroes and runs the chapters of `CHAPTERS` in order. A chapter brings the game into
 * a state and calls `shoot`, which repeats the last step, holds what moves, draws and takes the
 * picture for each size, or returns at once for a name that was not asked for. All chapters of a
 * device share one page, so each begins with what the one before left behind. Names that no
 * picture answered to are reported and counted in the result.
 */
import { join } from "node:path";
import type { Page, Route } from "playwright-core";
import { ITEMS } from "../../client/src/data";
import { CARAVAN_POST_KEYS } from "../../client/src/data/caravan-posts";
import { newCharacter } from "../../client/src/game/rules/creation";
import { saveKey } from "../../client/src/game/rules/saves";
import type { CharacterState } from "../../client/src/game/types";
import type { PanelArg, PanelMode } from "../../client/src/ui/types";
import { AREA_DEFS } from "../../client/src/world/rules/areas";
import { openPage, watchForTrouble, withBrowser } from "../lib/browser";
import { readOptions, readQualities, readSize } from "../lib/options";
import { createHero, frames, openTitle } from "../lib/play";
import { serveSources } from "../lib/serve";
import { islandScreens, redScreens } from "./screens-lands";
import { playerScreens } from "./screens-players";

/**
 * Every screen that a player meets, from the loading bar to the ghost's way home, at the sizes by which the layout is
 * judged. One page for each kind of pointer plays through them in one go.
 */

const DEVICES = [
  { touch: false, sizes: ["1280x800"], upright: [] },
  { touch: true, sizes: ["800x360", "873x393"], upright: ["375x812"] },
];

/** Start-up waits for this file, so the loading screen stands still while its picture is taken. */
const SLOW_FILE = "**/rock_moss_set_01*.glb";

/**
 * Their place in this list is also their save slot, and their number decides how often the title
 * has to delete.
 */
const HEROES: readonly (readonly [name: string, template: string])[] = [
  ["Aurora", "guerreiro"],
  ["Bento das Covas", "mago"],
  ["Clara", "arqueiro"],
];

/**
 * Takes a picture at every size of the device, and does nothing when nobody asked for it. `show` brings the page there,
 * anew for each size, for some things pass quickly.
 */
type Shoot = (name: string, show?: (() => Promise<unknown>) | null, also?: "upright") => Promise<void>;

/** Software rendering is slow: the game is drawn only for its pictures. */
const draw = (page: Page, on: boolean): Promise<void> =>
  page.evaluate((drawn) => void window.__tessmar?.skipRender(!drawn), on);

/** What passes within seconds is held where it can be seen best, until its picture is taken; what fades in has come. */
const hold = (page: Page, on: boolean): Promise<void> =>
  page.evaluate((held) => {
    // This list holds CSS transitions as well as animations, also those of pseudo-elements.
    for (const animation of document.getAnimations()) {
      const { duration, iterations } = animation.effect?.getTiming() ?? {};
      // Endless animations are left alone, for `finish` throws on them; so are those whose effect
      // tells no timing.
      if (iterations !== 1) continue;
      // A held animation stands at 30 percent of its duration, 600 ms for one of 2000 ms.
      // Transitions jump to their end instead, and so does everything when the hold is released,
      // so that nothing stays paused for the next picture.
      if (held && !(animation instanceof CSSTransition)) {
        animation.pause();
        animation.currentTime = Number(duration) * 0.3;
      } else {
        animation.finish();
      }
    }
  }, on);

/** Opens a panel as it is now, or none. */
const panel = (page: Page, mode: PanelMode | null, arg?: PanelArg): Promise<void> =>
  page.evaluate(
    ([name, about]) => {
      // Before there is a game `ui` is undefined, and the whole call does nothing.
      const { ui } = window.__tessmar.game ?? {};
      ui?.closePanel();
      if (name) ui?.openPanel(name, about ?? undefined);
    },
    [mode, arg ?? null] as const,
  );

async function titleScreens(page: Page, shoot: Shoot, url: string): Promise<void> {
  // The request stays unanswered while `shoot` goes through the sizes, and that is what keeps the
  // loading screen up. The game's program may not have started by then, which is why `draw`
  // tolerates a missing `__tessmar`.
  const holdLoading = async (route: Route): Promise<void> => {
    await shoot("loading", null, "upright");
    await route.continue();
  };
  // The route must stand before the page is opened. It serves one request only, so other files
  // that match the pattern pass without another picture.
  await page.route(SLOW_FILE, holdLoading, { times: 1 });
  await openTitle(page, url);
  await draw(page, false);
  await shoot("title", null, "upright");
  // With no listener Playwright would dismiss the dialogs, and the heroes would stay.
  page.on("dialog", (dialog) => void dialog.accept());
  // The list shrinks with each deletion, so the first button is clicked three times. Once no hero
  // is left, the title shows the creation of a new one.
  for (const _ of HEROES) await page.locator("#title .tdel").first().click();
  await shoot("creation", null, "upright");
  await shoot("creation-woman", async () => {
    await page.click("#title [data-sex=female]");
    await page.locator("#title [data-hair]").nth(2).click();
    await page.locator("#title [data-outfit]").nth(1).click();
  });
  await shoot("creation-skills", () =>
    page
      .locator("#title h2")
      .last()
      .evaluate((title) => title.scrollIntoView()),
  );
}

/** Three of each kind of item, so that a bag shows what the pictures are worth. */
function fullBag(): { id: string; qty: number }[] {
  // Counts the items met so far by type. The filter runs in the table's order, so the first three
  // of a type pass and the fourth, with a count of 4, does not.
  const seen: Record<string, number> = {};
  const some = Object.entries(ITEMS).filter(([, { type }]) => {
    seen[type] = (seen[type] ?? 0) + 1;
    return seen[type] <= 3;
  });
  // At most 47, which leaves room for the one piece that `valleyScreens` puts in front, 48 in all.
  // Stackable items come in fours, others singly.
  return some.slice(0, 47).map(([id, { stack }]) => ({ id, qty: stack ? 4 : 1 }));
}

async function valleyScreens(page: Page, shoot: Shoot): Promise<void> {
  await createHero(page);
  await draw(page, false);
  // Returns a function, so that it can be given to `shoot` as it is; a direct call needs the
  // second pair of parentheses.
  const hour = (time: number) => () => page.evaluate((t) => window.__tessmar.dbg?.time(t), time);
  await shoot("day", hour(0.5));
  await shoot("night", hour(0.95));
  // Sets the hour outside a shot, so that what follows is in daylight whether or not the night was
  // asked for.
  await hour(0.5)();
  await shoot("bag", async () => {
    // The bag is made in Node, where the item table is at hand, and passed into the page. `best`
    // goes in front because the click below picks index 0.
    await page.evaluate((bag) => {
      const { game } = window.__tessmar;
      const best = { id: "peitoral", qty: 1, mat: "valorita", exc: true, by: "Bento das Covas" };
      if (game) game.state.inv = [best, ...bag];
    }, fullBag());
    await panel(page, "inv");
    await page.evaluate(() => document.querySelector<HTMLElement>(".islot[data-i='0']")?.click());
  });
  await shoot("bag-map", async () => {
    await page.evaluate(() => {
      const { game } = window.__tessmar;
      // Only the first place changes, and before the panel opens, so that the panel is built with
      // the map in it.
      if (game) game.state.inv[0] = { id: "mapa_1", qty: 1, decoded: true, x: 104, z: -66 };
    });
    await panel(page, "inv");
    await page.evaluate(() => document.querySelector<HTMLElement>(".islot[data-i='0']")?.click());
  });
  await shoot("map-valley", () => panel(page, "map"));
  await panel(page, null);
  // Replaces the crowded bag with a few supplies before the fights.
  await page.evaluate(() => {
    const { dbg } = window.__tessmar;
    dbg?.clearInv();
    dbg?.give("pocao_vida", 3);
    dbg?.give("bandagem", 30);
  });

  // Sets up the same fight from scratch for each size, and again for `loot`. The cleanup comes
  // first, so that wolves and bodies of the last round do not add up.
  const fight = () =>
    page.evaluate(async () => {
      const { game, dbg, camera } = window.__tessmar;
      if (!game || !dbg) return;
      dbg.cleanup();
      await dbg.tpWait(58, -85);
      dbg.time(0.5);
      dbg.clearArea(40);
      dbg.full();
      // The target stands near at 1.7, the second wolf farther away at 5 and to the side.
      const wolf = dbg.spawn("lobo", 1.7);
      dbg.spawn("lobo", 5, { angle: game.rotY + 1 });
      dbg.target(wolf);
      game.state.hp = game.maxHp * 0.6;
      game.input.attack = true;
      // Runs the game until the first wolf has lost health, with 20 as the limit, so the picture
      // shows a blow that has landed.
      await dbg.stepUntil(() => {
        game.ui.update(0.05, camera); // texts over the heads come and go as time passes
        return wolf.hp < wolf.maxHp;
      }, 20);
    });
  await shoot("fight", fight);
  await shoot("loot", async () => {
    await fight();
    await page.evaluate(() => {
      const { game, dbg } = window.__tessmar;
      if (!game || !dbg) return;
      // Both options are switched off before the killing, or the hero might empty the body himself
      // before its panel is shown.
      game.state.opts.autoLoot = false;
      game.state.opts.autoSkin = false;
      dbg.killAll(10);
      dbg.step(1);
      // The newest body is the last in the list; if there is none, no panel opens.
      const corpse = game.corpses.at(-1);
      if (corpse) game.ui.openPanel("loot", corpse.id);
    });
  });
  await panel(page, null);
  // Runs even when nobody wants the ghost's picture; the `resurrect` after the shot undoes it, so
  // the next chapter always gets a living hero.
  await page.evaluate(() => {
    const { game, dbg } = window.__tessmar;
    dbg?.cleanup();
    game?.die();
    dbg?.step(3);
  });
  await shoot("ghost");
  await page.evaluate(() => window.__tessmar.game?.resurrect());
}

/** Stations, vendors, the bank and the book, as an artisan finds them whose bag is half full. */
async function tradeScreens(page: Page, shoot: Shoot): Promise<void> {
  await page.evaluate(() => {
    const { game, dbg } = window.__tessmar;
    if (!game || !dbg) return;
    dbg.clearInv();
    game.state.gold = 640;
    for (const skill of ["ferraria", "alfaiataria", "inscricao"]) dbg.skill(skill, 45);
    const goods = { lingote_ferro: 14, lingote_cobre: 9, couro: 11, tecido: 20, tabua: 6, pergaminho_branco: 8 };
    for (const [id, n] of Object.entries({ ...goods, ...{ cinza_sulfurosa: 6, alho: 2 } })) dbg.give(id, n);
    // These are pushed by hand because they need wear and material, which the `give` calls here do
    // not set. With 9 of 50 and 30 of 40 left, both are damaged for the vendor's repair tab.
    game.state.inv.push(
      { id: "espada_larga", qty: 1, mat: "cobre", dur: 9, durMax: 50 },
      { id: "elmo", qty: 1, dur: 30, durMax: 40, exc: true },
    );
  });
  // Writes the field straight into the user interface. While there is no game the value lands in
  // an object that is thrown away.
  const tab = (name: "vendTab", value: string) =>
    page.evaluate(([field, key]) => Object.assign(window.__tessmar.game?.ui ?? {}, { [field]: key }), [
      name,
      value,
    ] as const);
  // The tab is set before the panel opens, so that the panel is built with it from the start.
  const vendor = (shown: string) => async () => {
    await tab("vendTab", shown);
    await panel(page, "vendor", "bruna");
  };
  for (const station of ["bigorna", "tear", "escriba"])
    await shoot(`craft-${station}`, () => panel(page, "craft", station), "upright");
  for (const shown of ["buy", "sell", "rep"]) await shoot(`vendor-${shown}`, vendor(shown), "upright");
  await shoot(
    "bank",
    async () => {
      // Puts the varied bag back, without the artisan's goods, for the bank lists what the hero
      // carries.
      await page.evaluate((bag) => {
        const { game } = window.__tessmar;
        if (game) game.state.inv = bag;
      }, fullBag());
      await panel(page, "bank");
    },
    "upright",
  );
  // The keys contain colons and would make poor file names, so each page has a short one:
  // "it:couro" is saved as `book-hide`.
  const pages = { "it:couro": "hide", "it:espada_larga:valorita": "sword", "mg:bola_de_fogo": "spell" };
  for (const [key, name] of Object.entries(pages))
    await shoot(
      `book-${name}`,
      () =>
        page.evaluate((about) => {
          window.__tessmar.game?.ui.abrirAjuda?.(about);
        }, key),
      "upright",
    );
  // The book is opened and closed by methods of its own, apart from the panels.
  await page.evaluate(() => window.__tessmar.game?.ui.fecharAjuda?.());
  await panel(page, null);
}

/** What a beginner is told, and what gives a veteran's day its aim. */
async function aimScreens(page: Page, shoot: Shoot): Promise<void> {
  // Changes are laid over the state one level deep: a field that is named is replaced whole and
  // the others stay. The step and the refresh afterwards bring the screen in line with the new
  // state.
  const be = (state: Partial<CharacterState>) =>
    page.evaluate((changes) => {
      const { game, dbg } = window.__tessmar;
      if (!game || !dbg) return;
      dbg.tp(0, 6);
      Object.assign(game.state, changes);
      dbg.step(1);
      game.ui.tutRefresh();
    }, state);
  // `guide(2, 1)` sets step 2 with a count of 1, which shows a task already begun.
  const guide = (step: number, n = 0) => be({ tut: { step, n, t: 0 }, gold: 230 });
  await panel(page, null);
  await shoot("guide-first", () => guide(1), "upright");
  await shoot("guide-hunt", () => guide(2, 1), "upright");
  await shoot("quests-new", () => panel(page, "quests"), "upright");
  // The three quests stand at 0, 5 and 10, so the list shows different stages of progress.
  const active = ["orcs", "toras", "lobos"].map((id, i) => ({ id, got: 5 * (i % 3) }));
  await be({
    tut: { step: 7, n: 0, t: 0, done: true },
    diario: { got: { cavalo: 4000, chefe: 9600 } },
    quests: { active, offers: ["goblins", "mortos", "bandagens", "enc_cotas"], refreshT: 400, done: 12 },
    cadeias: { cur: { id: "quebra_ossos", step: 1, n: 2 }, done: { colheita: 1 }, cd: {} },
  });
  await shoot("quests", () => panel(page, "quests"), "upright");
  // Brings the end of the element to the lower edge of the view; a selector without a match is
  // passed over.
  const scrollTo = (end: string) =>
    page.evaluate((selector) => document.querySelector(selector)?.scrollIntoView({ block: "end" }), end);
  await shoot("quests-stories", () => scrollTo("#panel .rows:last-child"), "upright");
  await shoot("story", () => panel(page, "cadeia"), "upright");
  await panel(page, null);
  await shoot("story-on-way", () =>
    page.evaluate(() => window.__tessmar.game?.ui.update(0.1, window.__tessmar.camera)),
  );
  // `cadeias` is replaced whole, so the story in progress and the finished ones go together.
  await be({ cadeias: { cur: null, done: {}, cd: {} } });
  await shoot("diary", () => panel(page, "diario"), "upright");
  await be({ honor: { bosses: 7, champs: 2 }, fame: 4210, karma: -120 });
  await shoot("honor", () => panel(page, "honor"), "upright");
  for (const part of ["video", "rede", "jogo"])
    await shoot(
      `settings-${part}`,
      async () => {
        // The chosen tab is kept under the panel's name with a colon. It is set before `panel`
        // opens the settings, and the cast is needed because the field is not part of the public
        // type.
        await page.evaluate((tab) => {
          const hud = window.__tessmar.game?.ui as unknown as { ctab: Record<string, string> } | undefined;
          if (hud) hud.ctab["settings:"] = tab;
        }, part);
        await panel(page, "settings");
      },
      "upright",
    );
  await panel(page, null);
}

/** A tamer with all the animals that he may have. */
async function animalScreens(page: Page, shoot: Shoot): Promise<void> {
  await page.evaluate(async () => {
    const { game, dbg } = window.__tessmar;
    if (!game || !dbg) return;
    await dbg.tpWait(-40, 60);
    dbg.clearArea(40);
    dbg.skills({ domar: 74.2, conhecimento: 61, veterinaria: 58.5 });
    const names = { cavalo: "Trovão", lobo: null, urso_pardo: "Mel", bufalo: "Bento", lhama: null };
    // The animals join `pets` in the order of the names, so horse, wolf, bear and buffalo are 0 to
    // 3 below. That holds only while the list is empty beforehand.
    for (const [type, petName] of Object.entries(names))
      game.pets.push(Object.assign(dbg.spawn(type, 3, { owner: "me" }), { petName }));
    const [horse, wolf, bear, buffalo] = game.pets;
    if (horse) game.applyBarda(horse, { mat: "bronze", dura: 41 });
    // Leaves the wolf with 40 percent of its health; together with the dead bear and the buffalo
    // under orders, the animals differ in condition.
    if (wolf) wolf.hp *= 0.4;
    bear?.die(null);
    if (buffalo) buffalo.command = "ficar";
    // He was added just above; the cast only tells the type checker so.
    game.selectPet(wolf as NonNullable<typeof wolf>);
  });
  const show = (pet: number) => async () => {
    // Ids are given out in the page, so the one at this index is asked for anew each time; 0
    // stands for no such animal.
    const id = await page.evaluate((i) => window.__tessmar.game?.pets[i]?.id ?? 0, pet);
    await panel(page, "pets", id);
  };
  await shoot("pets", show(0), "upright");
  await shoot("pets-third", show(2), "upright");
  await panel(page, null);
  await page.evaluate(() => window.__tessmar.dbg?.cleanup());
}

/** The world map and the caravans, from the first day to the last. */
async function travelScreens(page: Page, shoot: Shoot): Promise<void> {
  // Sets what the hero knows, replacing what he knew before. "vila" is always put in front of the
  // posts, so callers leave it out.
  const know = (areas: readonly string[], posts: readonly string[] = []) =>
    page.evaluate(
      ([mundi, viagem]) => {
        const { game } = window.__tessmar;
        if (game) Object.assign(game.state, { mundi: [...mundi], viagem: ["vila", ...viagem], gold: 300 });
      },
      [areas, posts] as const,
    );
  await page.evaluate(() => window.__tessmar.dbg?.tpWait(20, 4));
  const map = () => panel(page, "mundi");
  // The map is opened first because the places that can be clicked belong to it. The click then
  // uses the coordinates the map itself recorded, so the test needs no knowledge of the layout; an
  // area without a hit is not clicked.
  const tap = (area: string) => async () => {
    await map();
    await page.evaluate((id) => {
      const hud = window.__tessmar.game?.ui as unknown as WorldMap;
      const hit = hud._mundi.hits.find((one) => one.id === id);
      if (hit) hud.mundiClick(hit.x, hit.y);
    }, area);
  };
  await know([]);
  await shoot("world-new", map);
  await shoot("world-unknown", tap("ice"));
  await shoot("caravan-new", () => panel(page, "viagem", "vila"));
  await know(["coast", "ash", "forja", "swamp"], ["ash"]);
  await shoot("world-some", map);
  await shoot("world-known", tap("ash"));
  // `know` adds the first post itself, so `slice(1)` drops it here; otherwise it would be listed
  // twice.
  await know(Object.keys(AREA_DEFS), CARAVAN_POST_KEYS.slice(1));
  await shoot("world-all", map);
  await shoot("caravan-all", () => panel(page, "viagem", "vila"));
  await shoot("crypt-warning", () => panel(page, "cripta"));
  await panel(page, null);
}

/** Skills, spells and the choice for a button, of somebody who has learned a little of everything. */
async function abilityScreens(page: Page, shoot: Shoot): Promise<void> {
  await page.evaluate(() => {
    const { dbg } = window.__tessmar;
    dbg?.skills({ espadas: 72, taticas: 100, anatomia: 41, magia: 66, avaliar: 50, domar: 23 });
    dbg?.lock("anatomia", "lock");
    dbg?.learn(["curar", "seta_magica", "enfraquecer", "bola_de_fogo", "teleporte", "raio", "campo_de_fogo"]);
    dbg?.reagents(3);
  });
  await shoot("skills", () => panel(page, "skills"), "upright");
  await shoot("skills-card", async () => {
    await panel(page, "skills");
    // This click waits until the entry is there and can be clicked, so it may follow the opening
    // at once.
    await page.click('#panel [data-info="sk:taticas"]');
  });
  await shoot("book", () => panel(page, "book"), "upright");
  await shoot("hotbar-pick", () => panel(page, "hotbar", 1));
  await panel(page, null);
}

/** What the pictures need of the world map. */
interface WorldMap {
  _mundi: { hits: { id: string; x: number; y: number }[] };
  mundiClick(x: number, y: number): void;
}

/**
 * The order matters: the title removes the saved heroes, the valley creates the one with whom all
 * the others play, and the red lands, where he dies and travels far, come last.
 */
const CHAPTERS = [
  titleScreens,
  valleyScreens,
  tradeScreens,
  aimScreens,
  animalScreens,
  travelScreens,
  playerScreens,
  abilityScreens,
  islandScreens,
  redScreens,
];

/** npm run pictures -- screens [--quality medio] [--out FOLDER] [name …]: all screens, or some. */
export default async function drawScreens(args: string[]): Promise<number> {
  const { options, words } = readOptions(args, { quality: "medio", out: join("pictures", "screens") });
  // Only the first quality is used, even when several are named; the empty default satisfies the
  // type if there is none.
  const [quality = ""] = readQualities(options.quality);
  // The index is the slot, so the heroes lie under the keys of slots 0, 1 and 2, as JSON text.
  const saves = HEROES.map(([name, template], slot) => {
    const hero = newCharacter(name, "#2f6fd6", "#e0ac7e", template);
    return [saveKey(slot), JSON.stringify(hero)] as const;
  });
  const storage = { tessmar_quality: quality, ...Object.fromEntries(saves) };
  // Shared by all devices, unlike `wanted` below: a name counts as found once any device has taken
  // it. Without words it stays empty.
  const missing = new Set(words);
  await withBrowser(serveSources(), async (browser, site) => {
    for (const { touch, sizes, upright } of DEVICES) {
      const page = await openPage(browser, { touch, storage });
      watchForTrouble(page, console.error);
      // Filled anew for each device, since every device has to take the pictures that were asked
      // for.
      const wanted = new Set(words);
      const shoot: Shoot = async (name, show, also) => {
        // `delete` tests and strikes off in one: it answers true only the first time a wanted name
        // comes. Without words nothing is skipped.
        if (words.length && !wanted.delete(name)) return;
        missing.delete(name);
        // With "upright" the touch device takes three sizes, 800x360, 873x393 and 375x812; the
        // other has no upright size and still takes one.
        for (const size of also ? [...sizes, ...upright] : sizes) {
          // The size is set before `show`, so that the screen is built for it and not merely
          // resized.
          await page.setViewportSize(readSize(size));
          await show?.();
          // Holding comes after `show`, when the animations exist. Two frames are then drawn and
          // drawing stops again, so the slow rendering does not run on while the file is written.
          await hold(page, true);
          await draw(page, true);
          await frames(page, 2);
          await draw(page, false);
          const file = join(options.out, size, `${name}.png`);
          await page.screenshot({ path: file });
          await hold(page, false);
          console.log(file);
        }
      };
      for (const chapter of CHAPTERS) {
        await chapter(page, shoot, site.url);
        // Looks only between chapters, so a chapter that has begun runs to its end. A name that
        // does not exist stays in `wanted` and makes all chapters run.
        if (words.length && !wanted.size) break;
      }
      await page.context().close();
    }
  });
  for (const name of missing) console.error(`There is no screen "${name}".`);
  // Zero when every name was found, otherwise the number of unknown names.
  return missing.size;
}
