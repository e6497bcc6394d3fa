/*
 * Runs the save slots against a storage and a second-copy store that are plain maps, so a full
 * device, another tab or a killed browser can be staged by changing those maps. Both fakes must
 * stand before `./saves` is loaded, because it reads storage at once. The module keeps its current
 * slot between cases, so `beforeEach` resets it along with the maps.
 */
import { beforeEach, expect, test, vi } from "vitest";
import type { SecondCopy } from "../../base/second-copies";

const stored = new Map<string, string>();
const copies = new Map<string, SecondCopy>();
/** A full device still takes short texts. */
let room = Number.POSITIVE_INFINITY;
vi.stubGlobal("localStorage", {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem(key: string, value: string) {
    // Only the length of the single text counts, not the total, so a slot number still fits where
    // a record does not.
    if (value.length > room) throw new Error("full");
    stored.set(key, value);
  },
  removeItem: (key: string) => void stored.delete(key),
});
vi.mock("../../base/second-copies", () => ({
  // The map is filled during the call itself, so a copy is there at once although `writeSave` does
  // not wait for it.
  putCopy: async (copy: SecondCopy) => copies.set(copy.key, copy),
  readCopies: async () => [...copies.values()],
}));

/**
 * A static import would be evaluated before the stub above is in place.
 */
const saves = await import("./saves");
const KEY = "tessmar_save_v2";

beforeEach(() => {
  stored.clear();
  copies.clear();
  room = Number.POSITIVE_INFINITY;
  // Comes last, since it reads the emptied storage again and reopens a slot that an earlier case
  // closed.
  saves.setSaveSlot(0);
});

test("what is no record counts as a free slot, and is kept for good before somebody writes there", () => {
  // The first is no JSON at all; the others parse well but give null, a number and a list.
  const damaged = ["{quebrado", "null", "5", "[]"];
  for (const text of damaged) {
    stored.set(KEY, text);
    expect([saves.loadSave(), saves.listSaves(), saves.freeSaveSlot(), saves.unreadableSlots()]).toEqual([
      null,
      [],
      0,
      [0],
    ]);
    expect(saves.takeFreeSlot()).toBe(true);
    expect(saves.writeSave('{"name":"Nova"}')).toBe(true);
    // Frees the slot for the next round but leaves the texts kept aside, so each damaged one needs
    // a new number.
    saves.deleteSave(0);
  }
  expect(["", 2, 3, 4].map((n) => stored.get(`${KEY}_ilegivel${n}`))).toEqual(damaged);
});

test("a damaged text that cannot be kept aside is not written over", () => {
  stored.set(KEY, "{quebrado");
  room = 5;
  // Slot 0 is tried first, but its nine characters do not fit into 5, so it stays closed and the
  // search goes on to slot 1.
  expect([saves.takeFreeSlot(), saves.currentSaveSlot(), saves.slotIsOpen()]).toEqual([true, 1, true]);
  saves.setSaveSlot(0);
  expect([saves.slotIsOpen(), stored.get(KEY)]).toEqual([false, "{quebrado"]);
});

test("a slot belongs to the page that wrote there last", () => {
  saves.writeSave('{"gold":1}');
  expect(saves.slotHolder()).toBe("us");
  // Writing to the map directly is what another tab does: the module's own memory of the slot
  // stays as it was.
  stored.set(KEY, '{"gold":2}');
  expect(saves.slotHolder()).toBe("others");
  stored.delete(KEY);
  expect(saves.slotHolder()).toBe("nobody");
});

test("what a killed browser forgot comes back from the second copy, a deletion too", async () => {
  // What reached the disk. The second copies are left out of it, as they outlive the kill.
  const flushed = new Map(stored);
  const killed = () => {
    stored.clear();
    for (const [key, text] of flushed) stored.set(key, text);
  };
  const onDisk = () => {
    flushed.clear();
    for (const [key, text] of stored) flushed.set(key, text);
  };
  const gold = async () => {
    killed();
    await saves.recoverSaves();
    return saves.loadSave(KEY)?.gold;
  };
  saves.writeSave('{"gold":1}');
  expect(await gold()).toBe(1);
  onDisk();
  saves.writeSave('{"gold":2}');
  // The disk holds count 1 and the copy count 2, so the copy wins.
  expect(await gold()).toBe(2);
  onDisk();
  saves.deleteSave(0);
  expect(await gold()).toBeUndefined();
  // The deletion closed the slot; this opens it again.
  saves.setSaveSlot(0);
  saves.writeSave('{"gold":3}');
  onDisk();

  // An older program writes without counting: what it wrote is not older than the copy.
  flushed.set(KEY, '{"gold":4}');
  // Both counts are 4, and on a tie the slot wins over the copy's 3.
  expect(await gold()).toBe(4);
  flushed.set(KEY, '{"gold":');
  // Damage overrides the tie: the broken text is moved aside and the copy put back.
  expect(await gold()).toBe(3);
  expect(stored.get(`${KEY}_ilegivel`)).toBe('{"gold":');
});

test("slots are 0 to 2, and a full device has no free one", () => {
  for (const odd of [3, -1, Number.NaN]) {
    saves.setSaveSlot(odd);
    expect(saves.currentSaveSlot()).toBe(0);
  }
  for (const slot of [0, 1, 2]) stored.set(saves.saveKey(slot), `{"name":"N${slot}"}`);
  expect(saves.listSaves().map(({ slot, save }) => [slot, save.name])).toEqual([
    [0, "N0"],
    [1, "N1"],
    [2, "N2"],
  ]);
  expect(saves.freeSaveSlot()).toBe(-1);
});

test("a deleted character of an account is remembered until the server knows", () => {
  const save = () => stored.set(`${KEY}_s2`, '{"conta":"ana"}');
  save();
  saves.deleteSave(2);
  // Deleting the same slot twice must leave one entry, not two.
  save();
  saves.deleteSave(2);
  expect([saves.deletedSlots("ana"), saves.deletedSlots("an")]).toEqual([[2], []]);
  saves.pruneDeletedSlots("ana", [2]);
  expect(saves.deletedSlots("ana")).toEqual([]);
});
