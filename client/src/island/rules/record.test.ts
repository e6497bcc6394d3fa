/*
 * These tests feed malformed stored values and a fixed NOW to the functions that rebuild an
 * island, so that every capped time can be compared exactly. The inputs go past limits on purpose,
 * and the expected objects show which value is clamped, replaced or dropped.
 */
import { expect, test } from "vitest";
import { cleanIlha, cleanLotes, ilhaFromHouse } from "./record";

const NOW = 1_700_000_000_000;

test("a hostile island record comes back as one that can be lived on", () => {
  for (const none of [null, undefined, "x", 5, []]) expect(cleanIlha(none, NOW)).toBeNull();
  const ilha = cleanIlha(
    {
      nivel: 9,
      porto: "constructor",
      bau: "x",
      nos: { "12:-3": { c: 99, t: -4 }, x: { c: 1 }, "1:1": 4 },
      peixe: { n: 30, t: "abc" },
      regT: 0,
      lixo: 1,
    },
    NOW,
  );
  // `lixo` and the zero `regT` are gone, level 9 is held at 3, and the node key `x` is dropped for
  // its form.
  expect(ilha).toEqual({
    nivel: 3,
    porto: "vila",
    bau: [],
    criada: NOW,
    nos: { "12:-3": { c: 12, t: 0 } },
    peixe: { n: 8, t: 0 },
    lotes: { plant: {}, curral: {}, est: {} },
  });
});

test("fields, pens and stations keep within their sites and limits", () => {
  const hen = { sp: "galinha", id: 1, g: 99, p: { ovo: 999, la: 5 } };
  const lotes = cleanLotes(
    {
      plant: { 0: Array(22).fill({ c: "trigo", t: NOW * 2, a: true }), 7: [], x: [] },
      curral: { 1: { an: [hen, hen, hen, hen, hen, hen], cocho: 999, est: -5, t: NOW * 2, cn: { dragao: 4 } } },
      est: { 0: "forja", 1: "forja", 2: "constructor", 3: "mo", 8: "tear" },
    },
    NOW,
  );
  expect(Object.keys(lotes.plant)).toEqual(["0"]);
  expect(lotes.plant[0]).toHaveLength(9);
  // A planting time far ahead is cut to NOW plus one growing cycle, here 20 hours.
  expect(lotes.plant[0]?.[0]).toEqual({ c: "trigo", t: NOW + 20 * 3_600_000, a: 1 });
  const pen = lotes.curral[1]!;
  expect([pen.t, pen.cocho, pen.est, pen.cn]).toEqual([NOW, 60, 0, {}]);
  // Six hens sharing id 1 go in; four stay, renumbered so that no two share an id.
  expect(new Set(pen.an.map((animal) => animal.id)).size).toBe(4);
  expect(pen.an[0]).toMatchObject({ g: 1, p: { ovo: 4 } });
  expect(lotes.est).toEqual({ 0: "forja", 3: "mo" });
});

test("a house of the old village becomes the island of its size", () => {
  const chest = [{ id: "tora", qty: 2 }];
  expect(ilhaFromHouse({ type: "casa", chest }, NOW)).toMatchObject({
    nivel: 2,
    porto: "vila",
    bau: chest,
    migrada: true,
    aviso: "Casa de Pedra",
  });
  expect(ilhaFromHouse({ type: "constructor" }, NOW).nivel).toBe(1);
});
