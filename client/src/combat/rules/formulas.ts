import { clamp } from "../../base/numbers";
import {
  ARMOR_TYPES,
  BONUS_SLOTS,
  GEAR_TYPES,
  GM_STAT_MAX,
  ITEM_STAT_MAX,
  ITEMS,
  itemTier,
  itemWeight,
  MATS,
  PERM_STAT_MAX,
  PVP_LUTA,
  SKILLS,
} from "../../data/index";
import type { Equipment, GearSlot, ItemDef, ItemPiece, ItemStack, StatKey } from "../../data/types";
import type { Buff, StatParts } from "./types";

/** The arithmetic of fighting. Nothing here allocates: most of it runs several times a frame. */

/** Slots whose pieces protect, wear when hit and burden the wearer. */
export const ARMOR_SLOTS = ARMOR_TYPES as readonly GearSlot[];

const SKILLS_OF: { readonly [stat in StatKey]: readonly string[] } = {
  str: Object.keys(SKILLS).filter((id) => SKILLS[id]?.stat === "str"),
  dex: Object.keys(SKILLS).filter((id) => SKILLS[id]?.stat === "dex"),
  int: Object.keys(SKILLS).filter((id) => SKILLS[id]?.stat === "int"),
};

/** One point for each skill of an attribute that reached 100, up to five. */
export function gmBonusOf(skills: { readonly [skill: string]: number }, key: StatKey): number {
  let n = 0;
  for (const id of SKILLS_OF[key]) if ((skills[id] ?? 0) >= 100) n++;
  return Math.min(GM_STAT_MAX, n);
}

export function dexPenaltyOf(equip: Equipment): number {
  let sum = 0;
  for (const slot of ARMOR_SLOTS) sum += ITEMS[equip[slot]?.id ?? ""]?.dexPen ?? 0;
  return sum;
}

/** Fills the breakdown of one attribute. Of all buffs only the best counts, and of all curses only the worst. */
export function sumStat(
  out: StatParts,
  key: StatKey,
  base: number,
  equip: Equipment,
  gm: number,
  buffs: readonly Buff[],
  pen: number,
): StatParts {
  out.base = base;
  out.itemsRaw = 0;
  for (const slot of BONUS_SLOTS) out.itemsRaw += ITEMS[equip[slot]?.id ?? ""]?.bonus?.[key] ?? 0;
  out.items = Math.min(ITEM_STAT_MAX, out.itemsRaw);
  out.gm = gm;
  out.perm = Math.min(PERM_STAT_MAX, out.base + out.items + out.gm);
  out.buff = 0;
  out.debuff = 0;
  for (const { stat, amt } of buffs) {
    if (stat !== key && stat !== "all") continue;
    if (amt > out.buff) out.buff = amt;
    else if (amt < out.debuff) out.debuff = amt;
  }
  out.pen = pen;
  out.total = Math.max(1, out.perm + out.buff + out.debuff - out.pen);
  return out;
}

/** Chance that a blow lands, whoever strikes whom: equals hit half of the time. */
export const hitChance = (attack: number, defence: number): number =>
  clamp((attack + 20) / ((defence + 20) * 2), 0.05, 0.98);

/** Share of a blow that gets through a creature's armour. */
export const throughArmor = (armor: number): number => 1 - armor / 120;

/** Share of a creature's blow that gets through the player's armour: at most 65 % is kept out. */
export const throughPlate = (armor: number): number => 1 - Math.min(0.65, armor / 100);

export function parryChanceOf(defence: number, wrestling: number, weapon: ItemDef, shield?: ItemPiece | null): number {
  const item = shield ? ITEMS[shield.id] : undefined;
  if (shield && item && !item.torch)
    return clamp((defence / 250) * ((item.block || 1) + 0.03 * (itemTier(shield) - 1)), 0, 0.5);
  if (weapon.skill === "luta" && !shield) return clamp(Math.max(defence, wrestling) / 450, 0, 0.25);
  return weapon.two ? clamp(defence / 450, 0, 0.25) : 0;
}

/** Seconds between two swings. */
export const swingDelayOf = (stamina: number, speed: number, fury: boolean): number =>
  clamp((6400 / ((Math.max(0, stamina) + 100) * speed)) * (fury ? 0.75 : 1), 0.45, 3);

/** Weapon models that a lumberjack's arm makes heavier. */
const AXES: readonly (string | undefined)[] = ["waraxe", "doubleaxe", "grulaxe"];

export interface Striker {
  skills: { readonly [skill: string]: number };
  str: number;
  fury: boolean;
  disarmed: boolean;
  /** Fraction that the mount adds. */
  ride: number;
}

/** What skill, strength and the weapon's make multiply its damage by. */
export function damageFactor(striker: Striker, weapon: ItemDef, piece?: ItemPiece | null): number {
  const { skills } = striker;
  const tactics = skills["taticas"] ?? 0;
  const anatomy = skills["anatomia"] ?? 0;
  let m = 1 + tactics / 160 + (tactics >= 100 ? 0.0625 : 0);
  m += anatomy / 200 + (anatomy >= 100 ? 0.05 : 0) + 0.003 * striker.str;
  if (AXES.includes(weapon.model)) m += (skills["lenhador"] ?? 0) / 500;
  if (piece?.exc) m *= 1.2;
  m *= 1 + (MATS[piece?.mat ?? ""]?.dmg ?? 0);
  if (striker.fury) m *= 1.15;
  if (striker.disarmed) m *= PVP_LUTA.disarm;
  return m * (1 + striker.ride);
}

/** Chance of a critical hit, and what it multiplies the damage by. */
export const critChance = (anatomy: number): number => 0.03 + anatomy / 1500;
export const CRIT = 1.6;

/** Kilograms of everything in the bag and on the body. */
export function carriedWeight(inv: readonly ItemStack[], equip: { readonly [slot: string]: unknown }): number {
  let sum = 0;
  for (const stack of inv) sum += itemWeight(stack);
  for (const slot of GEAR_TYPES) sum += ITEMS[(equip[slot] as ItemStack | null)?.id ?? ""]?.w ?? 0;
  return Math.round(sum * 10) / 10;
}
