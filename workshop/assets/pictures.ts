import { existsSync, mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { PICTURE_FAMILIES } from "../../client/src/ui/icons/picture-set";
import { UsageError } from "../../tools/lib/options";
import { runBlender } from "./blender";
import { ClayShop } from "./clay";
import { asBagPicture, asPicture, outlined } from "./picture-finish";
import { attackRecipes, itemRecipes, type Recipe } from "./recipes";
import { hudJobs } from "./signs/hud";
import { ROLLS, sealJobs, signJobs, withLabel } from "./signs/signs";

/** Weapons and animals are photographed as the game shows them. */
const SHIPPED = "client/public/assets";
/** Rendered at twice its size, so that the outline and the edges are smooth. */
const RENDERED = 256;
/** Below so many rays a picture is a quick try, at its final size. */
const QUICK = 10;

/** Signs on a round field fill their button: an outline would only make them smaller. */
const isRound = (key: string): boolean => /^(golpe|magia)_/.test(key);

/**
 * Makes the pictures in the bag, all or those whose key begins with one of the names: things are rendered by Blender,
 * signs are drawn, scrolls are both.
 */
export async function makePictures(folder: string, out: string, names: readonly string[], samples: number) {
  mkdirSync(folder, { recursive: true });
  mkdirSync(out, { recursive: true });
  const wanted = (key: string): boolean => !names.length || names.some((name) => key.startsWith(name));
  const drawn = new Map([...signJobs(), ...sealJobs(folder)].filter(([key]) => wanted(key)));
  const stamped = [...sealJobs(folder).keys()].some(wanted);
  const clay = new ClayShop(folder, SHIPPED);
  const recipes = [...itemRecipes(clay)].filter(([key]) => (ROLLS.includes(key) ? stamped : wanted(key)));
  if (!drawn.size && !recipes.length) throw new UsageError(`No picture's name begins with ${names.join(" or ")}.`);

  await render(folder, clay, recipes, samples);
  let bytes = 0;
  let count = 0;
  const save = async (key: string, png: Buffer | string): Promise<void> => {
    const picture = await asBagPicture(isRound(key) ? await outlined(png, undefined, 0) : await outlined(png));
    writeFileSync(join(out, `${key}.webp`), picture);
    bytes += picture.length;
    count++;
  };
  for (const [key] of recipes)
    if (!ROLLS.includes(key)) await save(key, await withLabel(key, join(folder, `${key}.png`)));
  for (const [key, draw] of drawn) await save(key, await draw());
  writeLists(out);
  console.log(`${count} pictures in ${out}: ${Math.round(bytes / 1024)} KB`);
}

/** Lets Blender render things into a folder. */
async function render(
  folder: string,
  clay: ClayShop,
  recipes: readonly [string, Recipe][],
  samples: number,
): Promise<void> {
  if (!recipes.length) return;
  await clay.make(recipes.flatMap(([, { args }]) => args));
  const pictures = recipes.map(([key, { maker, args, way, side }]) => [key, maker, args, way ?? null, side ?? null]);
  const size = samples < QUICK ? RENDERED / 2 : RENDERED;
  writeFileSync(join(folder, "job.json"), JSON.stringify({ size, samples, pictures }));
  await runBlender("pictures/items", folder);
}

/** Makes the HUD's own pictures: frames, signs of the menu, and the weapons on the attack button. */
export async function makeHudPictures(folder: string, out: string, samples: number): Promise<void> {
  mkdirSync(folder, { recursive: true });
  mkdirSync(out, { recursive: true });
  const clay = new ClayShop(folder, SHIPPED);
  const weapons = [...attackRecipes(clay)];
  await render(
    folder,
    clay,
    weapons.map(([key, recipe]) => [key, { ...recipe, side: 2 * (recipe.side ?? RENDERED) }]),
    samples,
  );
  let bytes = 0;
  const save = async (name: string, picture: Buffer): Promise<void> => {
    writeFileSync(join(out, `${name}.webp`), picture);
    bytes += picture.length;
  };
  for (const [key, { side = RENDERED }] of weapons)
    await save(key, await asPicture(await outlined(join(folder, `${key}.png`), side)));
  for (const [name, { side, draw }] of hudJobs())
    await save(name, await asPicture(await outlined(await draw(), side, name.startsWith("moldura") ? 0 : undefined)));
  console.log(`HUD pictures in ${out}: ${Math.round(bytes / 1024)} KB`);
}

/** The time in the list changes only when the list does: else each run would leave a difference to commit. */
function writeLists(out: string): void {
  const ids = Object.values(PICTURE_FAMILIES)
    .flatMap((family) => family())
    .filter((key) => existsSync(join(out, `${key}.webp`)));
  const list = join(out, "manifest.json");
  const old = existsSync(list) ? (JSON.parse(readFileSync(list, "utf8")) as { ids?: string[] }).ids : undefined;
  if (old?.join() === ids.join()) return;
  const text = (told: object): string => `${JSON.stringify(told, null, 2)}\n`;
  writeFileSync(list, text({ gerado: new Date().toISOString(), ids }));
  writeFileSync(join(out, "arte.json"), text({ ids }));
}
