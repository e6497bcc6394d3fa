import { beforeEach, expect, test, vi } from "vitest";

const stored = new Map<string, string>();
vi.stubGlobal("localStorage", {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => void stored.set(key, value),
  removeItem: (key: string) => void stored.delete(key),
});

const saves = await import("./saves");
const KEY = "tessmar_save_v2";

beforeEach(() => {
  stored.clear();
  saves.setSaveSlot(0);
});

test("what is no record counts as a free slot, and is kept aside before somebody writes there", () => {
  for (const text of ["{quebrado", "null", "5", "[]"]) {
    stored.set(KEY, text);
    expect([saves.loadSave(), saves.listSaves(), saves.freeSaveSlot()]).toEqual([null, [], 0]);
    saves.setSaveSlot(0);
    expect([stored.get(KEY), stored.get(`${KEY}_ilegivel`)]).toEqual([undefined, text]);
    saves.deleteSave(0);
    expect(stored.has(`${KEY}_ilegivel`)).toBe(false);
    saves.setSaveSlot(0);
  }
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
  save();
  saves.deleteSave(2);
  expect([saves.deletedSlots("ana"), saves.deletedSlots("an")]).toEqual([[2], []]);
  saves.pruneDeletedSlots("ana", [2]);
  expect(saves.deletedSlots("ana")).toEqual([]);
});
