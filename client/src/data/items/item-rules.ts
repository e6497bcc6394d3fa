import { clamp, roundHalfUp, roundUp } from "../../base/numbers";
import type { Rng } from "../../base/random";
import { table } from "../../base/table";
import { MONSTERS } from "../creatures";
import { o } from "../grammar";
import type { Barding, CreatureDef, EquipReq, ItemDef, ItemPiece, MaterialDef } from "../types";
import { ITEMS } from "./items";
import { ARMOR_STR, ARMOR_TYPES, BIG_ARMOR, FAM_TIER, GEAR_TYPES, MATS, TIERS } from "./tiers";

/**
 * What an item is, wherever it lies: its name, tier, armour, wear, weight and worth.
 * Ids come from saves and messages. An unknown item is "?", of tier 1 and worth nothing; an unknown material is none.
 */

/** Durability of each tier, at 1 to 5. */
export const DURA: readonly number[] = [0, 40, 50, 65, 80, 100];
/** Station that repairs → skill that a player's own repair needs. */
export const REPAIR_SKILL = table({ bigorna: "ferraria", bancada: "carpintaria", tear: "alfaiataria" });
/** Entries of the bag, and of the bank. */
export const BAG_SLOTS = 48;
export const BANK_SLOTS = 120;

/** Whether items of a type are made of a material. */
export const matGear = (type: string | undefined): boolean =>
  type === "barding" || (GEAR_TYPES as readonly (string | undefined)[]).includes(type);

/** The material that counts for a piece, if its kind takes one. */
const materialOf = (piece: ItemPiece, item: ItemDef | undefined): MaterialDef | undefined =>
  piece.mat && matGear(item?.type) ? MATS[piece.mat] : undefined;

export function itemName(piece: ItemPiece): string {
  const item = ITEMS[piece.id];
  if (!item) return "?";
  if (item.type === "pet") {
    const animal = MONSTERS[piece.pet?.type ?? ""];
    if (!animal) return item.name;
    return `${animal.name} guardad${o(animal.name)}${piece.pet?.name ? ` (${piece.pet.name})` : ""}`;
  }
  const mat = materialOf(piece, item);
  if (!mat || (mat.tier <= 1 && !mat.legacy)) return item.name;
  return mat.sfx ? `${item.name} ${mat.sfx}` : `${item.name} de ${mat.name}`;
}

export function itemTier(piece: ItemPiece): number {
  const item = ITEMS[piece.id];
  return materialOf(piece, item)?.tier ?? (item?.tier || 1);
}

/** What the wearer must reach; null when anybody can wear it. */
export function equipReq(piece: ItemPiece): EquipReq | null {
  const item = ITEMS[piece.id];
  const tier = itemTier(piece);
  if (!item || tier <= 1 || item.tool) return null;
  if (item.type === "weapon") {
    return { kind: "skill", skill: item.skill ?? "luta", min: TIERS[tier]?.min ?? 0, tier };
  }
  if (item.type === "back" || !ARMOR_TYPES.includes(item.type)) return null;
  return { kind: item.fam === "couro" ? "dex" : "str", min: ARMOR_STR[tier] ?? 0, tier };
}

export function pieceArmor(piece: ItemPiece): number {
  const item = ITEMS[piece.id];
  if (!item?.armor) return 0;
  const mat = materialOf(piece, item);
  const armor = item.armor * (piece.exc ? 1.2 : 1) * (1 + (mat?.armorMult ?? 0));
  return BIG_ARMOR.includes(item.type) ? armor + (mat?.armor ?? 0) : armor;
}

// ---- wear and repair ------------------------------------------------------------------------------------------------

export function hasDura(piece: ItemPiece): boolean {
  const item = ITEMS[piece.id];
  return !!item && matGear(item.type) && !item.tool && !item.torch && piece.id !== "punhos";
}

export function duraMax(piece: ItemPiece): number {
  if (!hasDura(piece)) return 0;
  return piece.durMax ?? roundHalfUp((DURA[itemTier(piece)] ?? 0) * (piece.exc ? 1.2 : 1));
}

/** A piece that was never worn down carries no durability of its own, and is whole. */
export function duraCur(piece: ItemPiece): number {
  const max = duraMax(piece);
  return hasDura(piece) ? Math.min(piece.dur ?? max, max) : 0;
}

/** Gold for a full repair, before the vendor's own factor. */
export function npcRepairCost(piece: ItemPiece): number {
  const max = duraMax(piece);
  const missing = max - duraCur(piece);
  if (missing <= 0) return 0;
  return Math.max(1, roundUp(((ITEMS[piece.id]?.price ?? 0) * 0.1 * missing * itemTier(piece)) / max));
}

/** The same at a smith's factor: what he says, and what he takes. */
export const repairPrice = (piece: ItemPiece, factor = 1): number => roundUp(npcRepairCost(piece) * factor);

// ---- weight and worth -----------------------------------------------------------------------------------------------

/** Weight of a stowed animal. */
export function petWeight(type: string, barding?: Barding | null): number {
  const animal = MONSTERS[type];
  const own = (animal?.tame?.slots ?? 1) >= 2 ? 15 : animal?.mount ? 8 : 3;
  return own + (barding ? ITEMS.barda.w : 0);
}

export function itemWeight(piece: ItemPiece): number {
  if (piece.id === "filhote") return ITEMS.filhote.w;
  if (piece.pet) return petWeight(piece.pet.type, piece.pet.barda);
  return (ITEMS[piece.id]?.w ?? 1) * (piece.qty || 1);
}

/** Ore, logs and what is made of them sell for less from this tier on. */
const RAW_GOODS = /^(minerio|tora|lingote|tabua)_/;
const CHEAP_FROM_TIER = 3;

/** Gold that a vendor pays for one plain unit, before its own factor. */
export function sellPrice(id: string, material?: string | null): number {
  const item = ITEMS[id];
  if (!item || item.nosell) return 0;
  if (item.matSell !== undefined) return item.matSell;
  const worth = (factor: number): number => Math.max(1, Math.floor(item.price * factor));
  if (item.sellK) return worth(item.sellK);
  const cheap = RAW_GOODS.test(id) && (MATS[item.mat ?? ""]?.tier ?? 1) >= CHEAP_FROM_TIER;
  const tier = MATS[material ?? ""]?.tier ?? 1;
  return worth((cheap ? 0.25 : 0.4) * (1 + 1.5 * (tier - 1)));
}

/** The same for one unit of a stack: exceptional work is worth twice, except where the recipe sets the price. */
export const sellUnit = (piece: ItemPiece): number =>
  sellPrice(piece.id, piece.mat) * (piece.exc && ITEMS[piece.id]?.matSell === undefined ? 2 : 1);

// ---- loot -----------------------------------------------------------------------------------------------------------

/** [level below which it applies, tier]. */
const LEVEL_TIERS = [
  [45, 1],
  [70, 2],
  [90, 3],
  [105, 4],
] as const;

/** How good the loot of a creature is, 1 to 5. */
export function creatureTier(def: {
  readonly level: number;
  readonly boss?: CreatureDef["boss"] | boolean;
  readonly tierCap?: number;
}): number {
  const tier = LEVEL_TIERS.find(([below]) => def.level < below)?.[1] ?? 5;
  return clamp(tier + (def.boss ? 1 : 0), 1, def.tierCap || 5);
}

/** Material of a dropped piece of gear; null when it stays plain. */
export function rollGearMat(id: string, level = 0, boss = false, rnd: Rng = Math.random, tierCap = 5): string | null {
  const item = ITEMS[id];
  if (!item || item.type === "barding" || !matGear(item.type) || item.rare || item.tool || item.fixo) return null;
  const luck = rnd();
  const tier = creatureTier({ level, boss, tierCap }) + (luck < 0.15 ? 1 : luck < 0.55 ? 0 : -1);
  return tier <= 1 ? null : (FAM_TIER[item.fam ?? "metal"][Math.min(tier, 5)] ?? null);
}
