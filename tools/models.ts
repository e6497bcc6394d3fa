/*
 * Draws sheets of the game's bodies, scenery and clips, prints what they cost or serves a
 * turntable, as the first word or an option decides. Scenery and painted pictures are handed on
 * with a browser of their own, and "glance" needs none. The other sheets share one page: it is
 * loaded, told the wishes and whether to draw blind, and then asked through functions that it has
 * put on its window. The drawing functions answer with a picture as a data address, which is
 * decoded and saved in the output folder.
 */
import { existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join, parse } from "node:path";
import { ANIMAL_RIGS } from "../client/src/models/rig/names";
import { fileCosts } from "../workshop/models/file-costs";
import { glance } from "../workshop/models/glance";
import type {} from "../workshop/models/page";
import { drawPictures } from "../workshop/models/pictures";
import { drawScenery } from "../workshop/models/scenery/sheets";
import { openPage, watchForTrouble, withBrowser } from "./lib/browser";
import { readOptions, UsageError } from "./lib/options";
import { serveSources, untilStopped } from "./lib/serve";

/** Names for several sheets at once. */
const GROUPS: { readonly [name: string]: readonly string[] } = {
  people: ["folk", "armour", "heads", "above", "night"],
  motion: ["moves", "phone", "poses", "work", "ride", "mounts", "gaits", "falls"],
};

/**
 * The lines about groups are built from GROUPS, so a new group shows up here by itself.
 */
export const HELP = `npm run models -- [sheet ...] [--out FOLDER]     draws sheets of all bodies, weapons and motions:
  beasts, creatures, shapes, weapons
${Object.entries(GROUPS)
  .map(([group, sheets]) => `  ${group}, which is ${sheets.join(", ")}`)
  .join("\n")}
npm run models -- kits [FOLDER]                    draws every piece of scenery beside its plain form, from the game's own
                                                   camera, in the light and the colours of each land that has it
npm run models -- props [FOLDER]                   the same for rocks, stumps, barrels and crates
    Files of the folder take the place of the game's: client/public/assets/leve has the light copies.
npm run models -- pictures                         draws all painted pictures, in the bag and on the hotbar, each beside
                                                   what the game shows without it
    "--only 'palicada|ermo'" draws some pieces, files, lands or things alone; "--night" and "--blind" are as below.
npm run models -- clips [CLIP …] [--view side]     draws moments of loaded people's clips: from the side, front or phone
    A number draws somebody who goes so many metres a second; with a plus (+3.6) he strikes on his way.
npm run models -- glance FILE.glb … [CLIP@SECONDS …]  paints some files together in a few seconds, without a browser
    [--tint Pano=#2f6fd6,Pele=#cfa386] [--hide 'long|afro']   meshes in other colours, or left out
npm run models -- pairs [FOLDER]                   draws heroes made in code above those of the files in a folder
npm run models -- suits, wardrobe, townsfolk, monsters, arms   the same in armour of six metals, with all hair and capes, and so on
npm run models -- strips [FOLDER]                  moments of walk, blow, hit and death
npm run models -- blows [FOLDER]                   how loaded people hold their weapons in every blow, hit and fall, from three sides
npm run models -- animals FOLDER KEY …             draws animals made in code above those of the files in a folder
    With "--night" these are drawn by torchlight, with "--only 'spider|orc'" some of the bodies alone, with "--zoom 3"
    so much larger.
    With "--blind" any of these sheets shows the two bodies in an order of chance; the answers lie in a text beside it.
npm run models -- --costs                          prints what each body costs to draw, and what hits and armour add
npm run models -- --live                           serves a turntable on which any body moves, until it is stopped`;

/** Sheets of people made in code above those of some files. */
const FILE_SHEETS: readonly string[] = [
  "pairs",
  "suits",
  "wardrobe",
  "townsfolk",
  "monsters",
  "arms",
  "strips",
  "blows",
];

/** What people are made of, as data addresses. */
const peopleFiles = (folder: string): Record<string, string> =>
  Object.fromEntries(
    (existsSync(folder) ? readdirSync(folder) : [])
      .filter((file) => /\.(glb|webp)$/.test(file) && !file.startsWith("anims"))
      .map((file) => {
        // Only two endings pass the filter, so whatever is no .glb is a .webp.
        const kind = file.endsWith(".glb") ? "model/gltf-binary" : "image/webp";
        // The key is the bare name without its ending. If wolf.glb and wolf.webp lay in one
        // folder, the later one would replace the other.
        return [parse(file).name, `data:${kind};base64,${readFileSync(join(folder, file), "base64")}`];
      }),
  );

/** Saves picture sheets of the game's bodies. */
export default async function main(args: string[]): Promise<number> {
  const { options, words } = readOptions(args, {
    out: "sheets",
    costs: false,
    live: false,
    night: false,
    blind: false,
    view: "side",
    tint: "",
    hide: "",
    only: "",
    zoom: "1",
  });
  const [subject = "", folder] = words;
  // The text "spider|orc" becomes two names. Empty parts are dropped, so "spider|" still means
  // one.
  const only = options.only.split("|").filter(Boolean);
  // These subjects return before the page of bodies is served below, as they need another server.
  if (subject === "kits" || subject === "props" || subject === "pictures")
    return withBrowser(serveSources(), async (browser, { url }) => {
      const wishes = { ...options, only, folder };
      if (subject === "pictures") await drawPictures(browser, url, wishes);
      else await drawScenery(browser, url, subject, wishes);
      return 0;
    });
  if (words[0] === "glance") {
    // This branch works in the present process and returns before any server or browser is
    // started.
    mkdirSync(options.out, { recursive: true });
    const file = join(options.out, "glance.png");
    writeFileSync(file, await glance(words.slice(1), options.tint, options.hide));
    console.log(file);
    return 0;
  }
  // Only the promise is kept here: the turntable awaits it itself, while withBrowser is handed it
  // as it is.
  const serving = serveSources("models/page.html");
  if (options.live) {
    const site = await serving;
    console.log(`The turntable: ${site.url}`);
    return untilStopped(site);
  }
  return withBrowser(serving, async (browser, site) => {
    const page = await openPage(browser);
    watchForTrouble(page, console.error);
    await page.goto(`${site.url}?sheets`);
    // The page's script sets its functions some time after loading. Asked too early, the optional
    // calls below would give an empty text instead of a picture, without any error.
    await page.waitForFunction(() => window.drawSheet);
    // Changes the object that the page already holds instead of replacing it, so code there that
    // keeps a reference sees the new value.
    await page.evaluate((on) => Object.assign(window.blind!, { on }), options.blind);
    // Zoom arrives as text; 0 or something that is no number falls back to 1.
    const wishes = { night: options.night, only, zoom: Number(options.zoom) || 1 };
    await page.evaluate((wanted) => Object.assign(window.wishes!, wanted), wishes);
    if (options.costs) {
      console.log("Made in code:");
      console.table(await page.evaluate(() => window.bodyCosts?.()));
      console.table(await page.evaluate(() => window.changeCosts?.()));
      // The first round measures the full files, the second the light copies. Each answer is
      // flattened into a single table.
      for (const light of [false, true]) {
        console.log(light ? "Light copies:" : "From files:");
        console.table(Object.values(await fileCosts(light)).flat());
      }
      return 0;
    }
    const save = (name: string, picture: string): void => {
      // Done at each save, since an existing folder is no error here and a run that fails earlier
      // leaves no empty one.
      mkdirSync(options.out, { recursive: true });
      const file = join(options.out, `${name}.png`);
      // In a data address the base64 text begins after the first comma. Without a comma indexOf
      // gives -1, and the slice takes the whole text.
      writeFileSync(file, Buffer.from(picture.slice(picture.indexOf(",") + 1), "base64"));
      console.log(file);
    };
    // Has to follow save, which makes the folder. Taking the answers with splice empties the
    // page's list, so the file for the next animal does not repeat those of the one before.
    const saveAnswers = async (name: string): Promise<void> => {
      if (!options.blind) return;
      const answers = await page.evaluate(() => window.blind!.answers.splice(0));
      writeFileSync(join(options.out, `${name}-answers.txt`), `${answers.join("\n")}\n`);
    };
    if (FILE_SHEETS.includes(words[0] ?? "")) {
      const [sheet = "", folder = "client/public/assets"] = words;
      // A folder that lacks one of these kinds simply adds nothing, because peopleFiles answers a
      // missing folder with an empty record.
      const files = ["chars", "armors", "monsters", "weapons", "models", "animals"].map((kind) =>
        peopleFiles(`${folder}/${kind}`),
      );
      // Light copies share the masks of the full ones.
      const masks = Object.entries(peopleFiles("client/public/assets/chars")).filter(([, at]) =>
        at.startsWith("data:image"),
      );
      // Later records win: the game's own masks go in first, and a file of the same name from the
      // chosen folder replaces them.
      const asked = [sheet, Object.assign(Object.fromEntries(masks), ...files)] as const;
      save(sheet, await page.evaluate(([name, files]) => window.drawFiles?.(name, files) ?? "", asked));
      await saveAnswers(sheet);
      return 0;
    }
    if (words[0] === "animals") {
      // The folder is the second word, so the keys begin at the third: "animals new wolf horse"
      // compares wolf and horse with the files in "new". An unknown key stops the run, but the
      // pictures saved before it remain.
      for (const key of words.slice(2)) {
        const file = ANIMAL_RIGS[key]?.file;
        if (!file) throw new UsageError(`"${key}" is no animal.`);
        const address = `data:model/gltf-binary;base64,${readFileSync(join(words[1]!, `${file}.glb`), "base64")}`;
        // The page gets the file under the name that the rig gives it, not under the key that was
        // typed.
        const asked = [key, { [file]: address }] as const;
        save(key, await page.evaluate(([name, files]) => window.drawAnimals?.(name, files) ?? "", asked));
        await saveAnswers(key);
      }
      return 0;
    }
    if (words[0] === "clips") {
      const asked = [words.slice(1), options.view] as const;
      save("clips", await page.evaluate(([names, view]) => window.drawClips?.(names, view) ?? "", asked));
      return 0;
    }
    const known = await page.evaluate(() => window.sheetNames ?? []);
    // A group unfolds into its sheets and any other word stands for itself: "people beasts"
    // becomes folk, armour, heads, above, night and beasts. Without words, every sheet that the
    // page knows is drawn.
    const names = words.length ? words.flatMap((word) => GROUPS[word] ?? word) : known;
    // All names are checked before the first sheet is drawn, so a mistyped one leaves no
    // half-finished set behind.
    const unknown = names.find((name) => !known.includes(name));
    if (unknown) throw new UsageError(`There is no sheet "${unknown}". "npm run models -- --help" lists them.`);
    for (const name of names) save(name, await page.evaluate((sheet) => window.drawSheet?.(sheet) ?? "", name));
    return 0;
  });
}
