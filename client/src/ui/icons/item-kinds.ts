/*
 * Maps an item to a key of ITEM_ICONS and to a colour, in two separate lookups. kindIcon tries its
 * tests one after another and takes the first that answers, while kindColor prefers a material's
 * colour, then a dye, then the tier's. Both only read the data tables and keep no state, so the
 * order of the tests decides the result.
 */
import { colorHex } from "../../base/text";
import { FISH, ITEMS, itemTier, MATS, REAGENTS, TIERS } from "../../data";
import type { GearSlot, ItemDef, ItemPiece, ItemType, MatFamily } from "../../data/types";
import { STYLE_ICONS } from "./action-icons";
import { GOODS_ICONS } from "./goods-icons";
import { ICONS } from "./icon-set";

/** The pictogram of an item, for as long as it has no painted picture. */

export const ITEM_ICONS = { ...ICONS, ...GOODS_ICONS };
type ItemIcon = keyof typeof ITEM_ICONS;

/** What an equipment slot shows while it is empty. */
export const SLOT_ICONS: Readonly<Record<GearSlot, ItemIcon>> = {
  weapon: "sword",
  shield: "shieldI",
  helm: "helmI",
  chest: "chestI",
  hands: "hand",
  legs: "trousers",
  feet: "boots",
  ring: "ringI",
  neck: "neckI",
  back: "capeI",
};

const TOOL_ICONS: { readonly [tool: string]: ItemIcon | undefined } = {
  mineracao: "pick",
  lenhador: "axe",
  pesca: "rod",
  ferraria: "hammer",
  carpintaria: "saw",
  alfaiataria: "saw",
  magia: "book",
};

const TYPE_ICONS: { readonly [type in ItemType]?: ItemIcon } = {
  book: "book",
  potion: "potion",
  throw: "flask",
  bandage: "heal",
  food: "pot",
  scroll: "scroll",
  power: "scroll",
  deed: "scroll",
  tmap: "map",
  chart: "map",
  reagent: "leaf",
  seed: "leaf",
  ammo: "arrows",
  barding: "shieldI",
  pet: "paw",
  key: "lock",
  valuable: "star",
};

/** What is gathered, and what a craftsman makes of it. */
const FAMILY_ICONS: Readonly<Record<MatFamily, { raw: ItemIcon; refined: ItemIcon }>> = {
  metal: { raw: "ore", refined: "ingot" },
  madeira: { raw: "log", refined: "planks" },
  couro: { raw: "hide", refined: "hide" },
};

function resourceIcon(id: string, item: ItemDef): ItemIcon {
  const material = MATS[item.mat ?? ""];
  // An id equal to the material's own raw good gets the raw sign; whatever else carries that
  // material counts as refined.
  if (material) return FAMILY_ICONS[material.fam][material.raw === id ? "raw" : "refined"];
  if (id === "carne_crua") return "meat";
  return (FISH as readonly unknown[]).includes(id) ? "fish" : "bag";
}

/** Null for an item that nobody knows. */
export function kindIcon({ id }: ItemPiece): ItemIcon | null {
  const item = ITEMS[id];
  if (!item) return null;
  // Tools are tested before weapons, so an item that is both shows the tool's sign.
  if (item.tool && TOOL_ICONS[item.tool]) return TOOL_ICONS[item.tool] ?? null;
  if (item.type === "weapon") return item.magic ? "staff" : (STYLE_ICONS[item.skill ?? ""] ?? "sword");
  if (item.torch) return "fire";
  // This has to precede the resource test, or a reagent of that type would go to resourceIcon and
  // could come out as a plain bag.
  if (REAGENTS[id]) return "leaf";
  if (item.type === "resource") return resourceIcon(id, item);
  // A type that is no slot yields undefined here and falls through to TYPE_ICONS, then to null.
  return SLOT_ICONS[item.type as GearSlot] ?? TYPE_ICONS[item.type] ?? null;
}

/** Potions and reagents have neither material nor tier of their own, and are told apart in a hurry. */
const DYES = ["#d96a5a", "#7fb0e8", "#e3b45c", "#8fc97a", "#c094d8", "#7ecbc0", "#d88fae", "#c2c2a0"];

function dye(id: string, item: ItemDef): string | null {
  if (item.type === "potion") {
    if (item.heal) return "#e8604f";
    if (item.mana) return "#6aa2f5";
    if (item.stam) return "#e8c050";
    return item.cure ? "#8fd070" : "#c394dc";
  }
  if (!REAGENTS[id]) return null;
  // The dye follows the position in REAGENTS and wraps after eight: index 8 gives 8 % 8 = 0, the
  // first dye again. A reagent inserted in the middle shifts the dyes of those behind it.
  return DYES[Object.keys(REAGENTS).indexOf(id) % DYES.length] ?? null;
}

export function kindColor(piece: ItemPiece): string {
  const item = ITEMS[piece.id];
  const material = MATS[piece.mat ?? item?.mat ?? ""];
  if (material) return colorHex(material.color);
  return (item && dye(piece.id, item)) ?? colorHex(TIERS[itemTier(piece)]?.color ?? 0xb8bec6);
}
