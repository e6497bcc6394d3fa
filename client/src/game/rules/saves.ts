import { isRecord } from "../../base/loose";
import { readStored, removeStored, writeStored } from "../../base/storage";
import type { CharacterState } from "../types";
import { normalizeState } from "./normalize";

/** The three characters of this device. Keys and texts are shared with records that players already have. */

export const SAVE_SLOTS = 3;
const SAVE_KEY = "tessmar_save_v2";
const SLOT_KEY = "tessmar_slot";
/** Slots deleted here whose character belongs to an account: the server hears of it at the next login. */
const DELETED_KEY = "tessmar_apagar";
/** What a slot held when nobody could read it. */
const UNREADABLE = "_ilegivel";
/** The device's own record from before an account's character took its place. */
const LOCAL_COPY = "_local";

const validSlot = (slot: unknown): number => (slot === 1 || slot === 2 ? slot : 0);

let current = validSlot(Number(readStored(SLOT_KEY)));
let open = true;

export const saveKey = (slot: number): string => (slot === 0 ? SAVE_KEY : `${SAVE_KEY}_s${slot}`);
export const currentSaveSlot = (): number => current;
export const currentSaveKey = (): string => saveKey(current);

/** False after the current character was deleted: it must not be written again while the page goes away. */
export const slotIsOpen = (): boolean => open;

export function setSaveSlot(slot: number): void {
  current = validSlot(slot);
  open = true;
  writeStored(SLOT_KEY, String(current));
  const key = currentSaveKey();
  const text = readStored(key);
  if (text && !parseRecord(text) && writeStored(key + UNREADABLE, text)) removeStored(key);
}

function parseRecord(text: string | null): Record<string, unknown> | null {
  if (!text) return null;
  try {
    const value: unknown = JSON.parse(text);
    return isRecord(value) ? value : null;
  } catch {
    return null;
  }
}

export function loadSave(key: string = currentSaveKey()): CharacterState | null {
  const record = parseRecord(readStored(key));
  return record && normalizeState(record);
}

export function listSaves(): { slot: number; save: CharacterState }[] {
  const saves: { slot: number; save: CharacterState }[] = [];
  for (let slot = 0; slot < SAVE_SLOTS; slot++) {
    const save = loadSave(saveKey(slot));
    if (save) saves.push({ slot, save });
  }
  return saves;
}

export function freeSaveSlot(): number {
  const taken = new Set(listSaves().map(({ slot }) => slot));
  for (let slot = 0; slot < SAVE_SLOTS; slot++) if (!taken.has(slot)) return slot;
  return -1;
}

export function deleteSave(slot: number = current): void {
  const key = saveKey(slot);
  const account = loadSave(key)?.conta;
  if (account) {
    const list = deletions();
    if (!list.some((entry) => entry.user === account && entry.slot === slot))
      writeStored(DELETED_KEY, JSON.stringify([...list, { user: account, slot }]));
  }
  for (const suffix of ["", LOCAL_COPY, UNREADABLE]) removeStored(key + suffix);
  if (slot === current) open = false;
}

function deletions(): { user: string; slot: number }[] {
  try {
    const list: unknown = JSON.parse(readStored(DELETED_KEY) ?? "[]");
    return Array.isArray(list)
      ? list.filter(isRecord).map((e) => ({ user: String(e.user), slot: Number(e.slot) }))
      : [];
  } catch {
    return [];
  }
}

export const deletedSlots = (user: string): number[] =>
  deletions()
    .filter((entry) => entry.user === user)
    .map((entry) => entry.slot);

export function pruneDeletedSlots(user: string, slots: readonly number[]): void {
  const left = deletions().filter((entry) => entry.user !== user || !slots.includes(entry.slot));
  writeStored(DELETED_KEY, JSON.stringify(left));
}
