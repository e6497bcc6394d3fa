import { expect, test } from "vitest";
import type { ItemStack } from "../../data/types";
import { goodsText, mergeIntoBank } from "./goods";
import { readOffer } from "./offer";
import { applyLetter, applySale, applyTransfer, type Belongings } from "./transfer";

const sword: ItemStack = { id: "espada_longa", qty: 1, mat: "bronze", dur: 80, durMax: 80 };

test("a transfer moves exactly its goods, once", () => {
  const odd = { id: "tora" } as ItemStack; // an old record's stack without a quantity
  const record: Belongings = {
    inv: [{ ...sword }, { id: "tora", qty: 10, loja: 1 }, { id: "tora", qty: 10 }],
    gold: 100,
  };
  record.inv.push({ id: "bandagem", qty: 2, bl: true });
  const result = {
    give: [
      { qty: 1, durMax: 80, dur: 80, mat: "bronze", id: "espada_longa" },
      { id: "tora", qty: 4 },
    ],
    get: [
      { id: "pocao_vida", qty: 1, bl: true },
      { id: "adaga", qty: 2, mat: "cobre" },
      { id: "no_such", qty: 9 },
    ],
    goldGive: 20,
    goldGet: 10,
    rev: 1,
  };
  expect(applyTransfer(record, result)).toBe(true);
  const after = structuredClone(record);
  expect(after).toEqual({
    inv: [
      { id: "tora", qty: 10, loja: 1 },
      { id: "tora", qty: 6 },
      { id: "bandagem", qty: 2, bl: true },
      { id: "pocao_vida", qty: 1 },
      { id: "adaga", qty: 1, mat: "cobre" },
      { id: "adaga", qty: 1, mat: "cobre" },
    ],
    gold: 90,
    srvRev: 1,
  });
  expect(applyTransfer(record, result)).toBe(false);
  expect(record).toEqual(after);
  record.inv = [odd, { id: "tora", qty: 3 }];
  applyTransfer(record, { give: [{ id: "tora", qty: 2 }], rev: 2 });
  expect(record.inv).toEqual([{ id: "tora", qty: 2 }]);
});

test("what was worn out or put on since is handed over all the same", () => {
  const record: Belongings = {
    inv: [
      { ...sword, dur: 12 },
      { ...sword, mat: "cobre" },
    ],
    equip: { weapon: { ...sword, qty: undefined }, shield: null },
    gold: 5,
  };
  applyTransfer(record, { give: [{ ...sword, qty: 2 }], goldGive: 50 });
  expect(record).toEqual({ inv: [{ ...sword, mat: "cobre" }], equip: { weapon: null, shield: null }, gold: 0 });
});

test("letters and sales reach the bank once, and unknown things hold nothing back", () => {
  const record: Belongings = { inv: [], gold: 0, consign: [{ id: 3 }, { id: 4 }] };
  const letter = {
    items: [
      { id: "no_such", qty: 1 },
      { id: "tora", qty: 4 },
    ],
    gold: 70,
    rev: 5,
  };
  expect([applyLetter(record, letter), applyLetter(record, letter)]).toEqual([true, false]);
  expect(applySale(record, { id: 3, net: 19, rev: 6 })).toBe(true);
  expect(record).toEqual({
    inv: [],
    gold: 0,
    bank: { items: [{ id: "tora", qty: 4 }], gold: 89 },
    consign: [{ id: 4 }],
    srvRev: 6,
  });
  expect(mergeIntoBank(record.bank?.items, [{ id: "no_such", qty: 1 }])).toBeNull();
  expect(mergeIntoBank([sword], [sword], 1)).toBeNull();
  expect(goodsText([{ id: "tora", qty: 4 }, sword], 9)).toBe("4× Tora, Espada Longa de Bronze, 9 de ouro");
});

test("an offer is taken whole or not at all", () => {
  const bag: ItemStack[] = [{ id: "tora", qty: 5 }, { ...sword }];
  const read = (items: unknown, gold: unknown = 0) => readOffer({ items, gold }, bag, 100, 12);
  expect(read([{ i: 0, qty: 2 }, { i: 1 }], 100)).toEqual({ items: [{ id: "tora", qty: 2 }, sword], gold: 100 });
  for (const qty of [0, -1, 1.5, 1e308, "3", 6]) expect(read([{ i: 0, qty }])).toBeNull();
  for (const i of [2, -1, "__proto__", "0", null, "length"]) expect(read([{ i, qty: 1 }])).toBeNull();
  expect(
    read([
      { i: 0, qty: 1 },
      { i: 0, qty: 1 },
    ]),
  ).toBeNull();
  for (const gold of [-1, 101, 0.5, "5", 1e308]) expect(read([], gold)).toBeNull();
  expect(read("all")).toBeNull();
});
