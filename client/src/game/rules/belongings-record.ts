import { isRecord, type Loose, wholeFrom } from "../../base/loose";
import { finite } from "../../base/numbers";
import type { PetRecord } from "../../combat/rules/types";
import { GEAR_TYPES, ITEMS, MATS, MONSTERS } from "../../data/index";
import { cleanCoat } from "../../data/pets";
import { readPiece } from "../../data/pieces";
import type { Barding, Equipment, ItemStack } from "../../data/types";
import type { CharacterState, SavedChest, SavedCorpse } from "./types";

/** What a stored character carries, wears and owns: only things and animals that exist. */

/** The entries of a stored list that can be kept, each made sound. */
export function cleanStacks(list: unknown): ItemStack[] {
  if (!Array.isArray(list)) return [];
  return list.map(cleanStack).filter((stack) => stack !== null);
}

/** One stored or received entry, or null when there is no such thing. */
function cleanStack(raw: unknown): ItemStack | null {
  const piece = readPiece(raw);
  const item = piece && ITEMS[piece.id];
  if (!item) return null;
  piece.qty = item.stack ? wholeFrom((raw as ItemStack).qty, 1) : 1;
  return piece as ItemStack;
}

export function cleanEquip(raw: unknown): Equipment {
  const stored: Loose = isRecord(raw) ? raw : {};
  const equip: Equipment = { weapon: null, shield: null, helm: null, chest: null };
  for (const slot of GEAR_TYPES) {
    const piece = readPiece(stored[slot]);
    if (piece && ITEMS[piece.id]) equip[slot] = piece;
  }
  return equip;
}

export function cleanBank(raw: unknown): CharacterState["bank"] {
  const bank: Loose = isRecord(raw) ? raw : {};
  return { items: cleanStacks(bank.items), gold: finite(bank.gold, 0) };
}

export const cleanPets = (raw: unknown): PetRecord[] =>
  Array.isArray(raw) ? raw.map(cleanPet).filter((pet) => pet !== null) : [];

function cleanPet(raw: unknown): PetRecord | null {
  if (!isRecord(raw) || typeof raw.type !== "string") return null;
  const def = MONSTERS[raw.type];
  if (!def) return null;
  raw.name = typeof raw.name === "string" && raw.name ? raw.name : null;
  raw.hp = finite(raw.hp, def.hp);
  if (raw.command !== "ficar" && raw.command !== "atacar") raw.command = "seguir";
  if ("barda" in raw && !isBarding(raw.barda)) delete raw.barda;
  if ("coat" in raw && cleanCoat(raw.coat) === undefined) delete raw.coat;
  return raw as unknown as PetRecord;
}

const isBarding = (raw: unknown): raw is Barding =>
  isRecord(raw) && typeof raw.mat === "string" && !!MATS[raw.mat] && Number.isFinite(raw.dura ?? 0);

export function cleanCorpse(raw: unknown): SavedCorpse | undefined {
  if (!isRecord(raw)) return undefined;
  const { x, z, exp } = raw;
  if (![x, z, exp].every(Number.isFinite)) return undefined;
  const place = { x: x as number, z: z as number, rot: finite(raw.rot, 0), exp: exp as number };
  return { ...place, items: cleanStacks(raw.items), gold: finite(raw.gold, 0) };
}

/** The chests of a record. An emptied one stands on, too. */
export function cleanChests(raw: unknown): SavedChest[] | undefined {
  if (!Array.isArray(raw)) return undefined;
  const chests = raw.flatMap((each): SavedChest[] => {
    const place = cleanCorpse(each);
    if (!place) return [];
    const guards = Array.isArray(each.guards) ? each.guards.filter((type: unknown) => isCreature(type)) : [];
    const name = typeof each.name === "string" ? each.name : "Baú do Tesouro";
    return [{ ...place, name, guards, ...(typeof each.lair === "string" && { lair: each.lair }) }];
  });
  return chests.length ? chests : undefined;
}

const isCreature = (type: unknown): type is string => typeof type === "string" && !!MONSTERS[type];
