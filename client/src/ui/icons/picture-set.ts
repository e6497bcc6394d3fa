/** The painted pictures that come with the game: which there are, and which one an item shows. */
import { FARM, ITEMS, MONSTERS, SKILLS, SPECIALS, SPELLS } from "../../data";
import type { ItemDef } from "../../data/types";

const FOLDER = "assets/icones/";
export const PICTURE_LIST = `${FOLDER}manifest.json`;
export const picturePath = (key: string): string => `${FOLDER}${key}.webp`;

/** The keys of a list from outside. Null when it is none. */
export function readPictureList(told: unknown): Set<string> | null {
  const ids = (told as { ids?: unknown } | null)?.ids;
  return Array.isArray(ids) ? new Set(ids.filter((id) => typeof id === "string")) : null;
}

/** Every item's picture, by item. An item without one borrows that of its `iconOf`. */
export function itemPictures(art: ReadonlySet<string>): Record<string, string> {
  const pictures: Record<string, string> = Object.create(null);
  for (const [id, { iconOf }] of Object.entries(ITEMS)) {
    const key = art.has(id) ? id : iconOf;
    if (key !== undefined && art.has(key)) pictures[id] = picturePath(key);
  }
  return pictures;
}

/** Metals in which a piece of armour has a picture of its own. In iron it shows its plain one. */
const PICTURED_METALS = ["cobre", "bronze", "verita", "valorita", "ouro"] as const;

const WORN: ReadonlySet<string> = new Set(["helm", "chest", "hands", "legs", "feet"]);

const isMetalArmour = ({ type, look }: ItemDef): boolean => WORN.has(type) && (look === "metal" || look === "chain");

/** Whoever can be tamed, and what lives in the island's pens. */
export const picturedAnimals = (): string[] =>
  Object.keys(MONSTERS).filter((id) => FARM[id] || (MONSTERS[id]?.tame && !MONSTERS[id]?.summoned));

/** All pictures that a whole set has, family by family. */
export const PICTURE_FAMILIES = {
  items: () => Object.keys(ITEMS).filter((id) => id !== "punhos"),
  metals: () =>
    Object.entries(ITEMS)
      .filter(([, item]) => isMetalArmour(item))
      .flatMap(([id]) => PICTURED_METALS.map((metal) => `${id}_${metal}`)),
  animals: () => [...picturedAnimals().map((id) => `animal_${id}`), "animal_cavalo_barda"],
  skills: () => Object.keys(SKILLS).map((id) => `skill_${id}`),
  specials: () => Object.keys(SPECIALS).map((id) => `golpe_${id}`),
  spells: () => Object.keys(SPELLS).map((id) => `magia_${id}`),
};
