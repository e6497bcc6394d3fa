import { isRecord } from "../../base/loose";
import { putCopy, readCopies } from "../../base/second-copies";
import { isOwnText, readStored, removeStored, writeStored } from "../../base/storage";
import { normalizeState } from "./normalize";
import type { CharacterState } from "./types";

/** The three characters of this device. Keys and texts are shared with records that players already have. */

export const SAVE_SLOTS = 3;
const SLOTS = Array.from({ length: SAVE_SLOTS }, (_, slot) => slot);
const SAVE_KEY = "tessmar_save_v2";
const SLOT_KEY = "tessmar_slot";
/** Slots deleted here whose character belongs to an account: the server hears of it at the next login. */
const DELETED_KEY = "tessmar_apagar";
/** What a slot held when nobody could read it. Further ones get a number: no kept text is ever replaced. */
const UNREADABLE = "_ilegivel";
/** The device's own record from before an account's character took its place, and the last one that followed it. */
const LOCAL_COPY = "_local";
const LATER_COPY = "_local2";
/**
 * How often a slot was written, to tell which of its two copies is newer. It only rises, so it does not begin like
 * the settings that a run of checks puts back.
 */
const COUNT_KEY = "tessmar-gravacoes";

const validSlot = (slot: unknown): number => (slot === 1 || slot === 2 ? slot : 0);

let current = validSlot(Number(readStored(SLOT_KEY)));
let open = true;
/** What the current slot held when this page took it, or what the page wrote there since. */
let known = readStored(saveKey(current));

export function saveKey(slot: number): string {
  return slot === 0 ? SAVE_KEY : `${SAVE_KEY}_s${slot}`;
}
export const currentSaveSlot = (): number => current;
export const currentSaveKey = (): string => saveKey(current);

/** Where the current character is kept when another one takes its slot. The first one of all stays where it is. */
export function placeForCopy(): string {
  const first = currentSaveKey() + LOCAL_COPY;
  return readStored(first) === null ? first : currentSaveKey() + LATER_COPY;
}

/**
 * False after the current character was deleted, or was played on in another tab: this page must not write it again,
 * not even while it goes away.
 */
export const slotIsOpen = (): boolean => open;

export function closeSlot(): void {
  open = false;
}

/** Makes a slot current. It stays closed when it holds a text that can neither be read nor kept aside. */
export function setSaveSlot(slot: number): void {
  current = validSlot(slot);
  writeStored(SLOT_KEY, String(current));
  open = keepUnreadable(currentSaveKey());
  known = readStored(currentSaveKey());
}

/** Moves a text that is no record out of the way; false when it had to stay where it is. */
function keepUnreadable(key: string): boolean {
  const text = readStored(key);
  if (!text || parseRecord(text)) return true;
  for (let n = 1; ; n++) {
    const place = key + UNREADABLE + (n > 1 ? n : "");
    const kept = readStored(place);
    if (kept !== null && kept !== text) continue;
    return (kept === text || writeStored(place, text)) && removeStored(key);
  }
}

/** Whose record lies in the current slot: this page's own, one that another tab wrote since, or none any more. */
export function slotHolder(): "us" | "others" | "nobody" {
  const text = readStored(currentSaveKey());
  if (text === known || isOwnText(currentSaveKey(), text)) return "us";
  return text === null ? "nobody" : "others";
}

/** Writes the current slot and its second copy. Ask `slotHolder` before. */
export function writeSave(text: string): boolean {
  if (!writeStored(currentSaveKey(), text)) return false;
  known = text;
  copyAside(current, text);
  return true;
}

const countKey = (slot: number): string => COUNT_KEY + slot;
const writesOf = (slot: number): number => Number(readStored(countKey(slot))) || 0;

function copyAside(slot: number, text: string | null): void {
  const n = writesOf(slot) + 1;
  writeStored(countKey(slot), String(n));
  void putCopy({ key: saveKey(slot), n, time: Date.now(), text });
}

/**
 * A browser that was killed forgets the last minute of the slots, a new character or a deletion among it. What the
 * second copies know better is put back. Call it before the characters are listed.
 */
export async function recoverSaves(): Promise<void> {
  const copies = await readCopies();
  for (const slot of SLOTS) {
    const key = saveKey(slot);
    const copy = copies.find((each) => each.key === key);
    if (!copy) continue;
    const text = readStored(key);
    const damaged = !!text && !parseRecord(text);
    if (copy.n <= writesOf(slot) && !(damaged && copy.text)) continue;
    if (copy.text === null) removeStored(key);
    else if (!parseRecord(copy.text) || !keepUnreadable(key) || !writeStored(key, copy.text)) continue;
    writeStored(countKey(slot), String(Math.max(copy.n, writesOf(slot))));
  }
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
  return SLOTS.flatMap((slot) => {
    const save = loadSave(saveKey(slot));
    return save ? [{ slot, save }] : [];
  });
}

/** Slots that hold something which is no record. */
export const unreadableSlots = (): number[] =>
  SLOTS.filter((slot) => {
    const text = readStored(saveKey(slot));
    return !!text && !parseRecord(text);
  });

export function freeSaveSlot(): number {
  return SLOTS.find((slot) => !parseRecord(readStored(saveKey(slot)))) ?? -1;
}

/** Makes the first free slot current that a new character may be written to; false when there is none. */
export function takeFreeSlot(): boolean {
  return SLOTS.some((slot) => {
    if (parseRecord(readStored(saveKey(slot)))) return false;
    setSaveSlot(slot);
    return open;
  });
}

/** Deletes a character with its copies. Texts that nobody could read are not his, and stay. */
export function deleteSave(slot: number = current): void {
  const key = saveKey(slot);
  const account = loadSave(key)?.conta?.toLowerCase();
  if (account) {
    const list = deletions();
    if (!list.some((entry) => entry.user === account && entry.slot === slot))
      writeStored(DELETED_KEY, JSON.stringify([...list, { user: account, slot }]));
  }
  for (const suffix of ["", LOCAL_COPY, LATER_COPY]) removeStored(key + suffix);
  copyAside(slot, null);
  if (slot === current) open = false;
}

function deletions(): { user: string; slot: number }[] {
  try {
    const list: unknown = JSON.parse(readStored(DELETED_KEY) ?? "[]");
    return Array.isArray(list)
      ? list.filter(isRecord).map((e) => ({ user: String(e.user).toLowerCase(), slot: Number(e.slot) }))
      : [];
  } catch {
    return [];
  }
}

export const deletedSlots = (user: string): number[] =>
  deletions()
    .filter((entry) => entry.user === user.toLowerCase())
    .map((entry) => entry.slot);

export function pruneDeletedSlots(user: string, slots: readonly number[]): void {
  const left = deletions().filter((entry) => entry.user !== user.toLowerCase() || !slots.includes(entry.slot));
  writeStored(DELETED_KEY, JSON.stringify(left));
}
