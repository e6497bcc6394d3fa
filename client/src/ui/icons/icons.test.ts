import { expect, test } from "vitest";
import { ITEMS, SPECIALS } from "../../data";
import type { ItemPiece } from "../../data/types";
import type { Hud } from "../hud/hud";
import { keyWord } from "./action-icons";
import { ICONS, specialIcon } from "./icon-set";
import { kindIcon } from "./item-kinds";
import { displayTier, itemPictureOps } from "./item-pictures";

test("the set is whole, and every special move has a drawing of its own", () => {
  expect(Object.keys(ICONS)).toHaveLength(76);
  const drawings = Object.keys(SPECIALS).map(specialIcon);
  expect(new Set(drawings).size).toBe(drawings.length);
  expect(drawings).not.toContain(ICONS.sword);
  for (const icon of Object.values(ICONS)) expect(icon).not.toMatch(/NaN|undefined/);
});

test("every item has a pictogram", () => {
  const without = Object.keys(ITEMS).filter((id) => id !== "punhos" && !kindIcon({ id }));
  expect(without).toEqual([]);
});

test.each<[string, ItemPiece, number]>([
  ["an iron sword", { id: "espada_longa" }, 1],
  ["a valorite sword", { id: "espada_longa", mat: "valorita" }, 5],
  ["a potion", { id: "pocao_vida" }, 0],
  ["a log", { id: "tora" }, 1],
  ["nothing known", { id: "constructor" }, 0],
])("the tier badge of %s", (_, piece, tier) => expect(displayTier(piece)).toBe(tier));

const ART = new Set([
  ...["animal", "animal_grifo", "animal_cavalo", "animal_cavalo_barda"],
  ...["peitoral", "peitoral_valorita", "gibao_couro"],
]);
const artKey = (piece: ItemPiece | null, art: ReadonlySet<string> | undefined = ART): string | null =>
  itemPictureOps.artKey.call({ uiR: { art } } as unknown as Hud, piece);

test.each<[ItemPiece, string | null]>([
  [{ id: "animal", pet: { type: "grifo" } }, "animal_grifo"],
  [{ id: "animal", pet: { type: "cavalo", barda: { mat: "ferro" } } }, "animal_cavalo_barda"],
  [{ id: "animal", pet: { type: "nao_existe" } }, "animal"],
  [{ id: "peitoral", mat: "valorita" }, "peitoral_valorita"],
  [{ id: "peitoral", mat: "ferro" }, null],
  [{ id: "gibao_couro", mat: "draconico" }, null],
])("the picture of %o", (piece, key) => expect(artKey(piece)).toBe(key));

test("without a picture set no stack has a picture", () => {
  expect(itemPictureOps.artKey.call({ uiR: {} } as Hud, { id: "animal", pet: { type: "grifo" } })).toBeNull();
  expect(artKey(null)).toBeNull();
});

test.each([
  ["Minerar ferro", "Minerar"],
  ["Desmontar e cortar carvalho (T2)", "Cortar"],
  ["Desmontar", "Desmontar"],
  ["", ""],
])("the key word of %s", (label, word) => expect(keyWord(label)).toBe(word));
