/*
 * Checks that the area registry, the terrain frames and the world map agree, samples the law at
 * single points, and rolls chests with scripted random numbers so that the loot is exact.
 */
import { expect, test } from "vitest";
import { ITEMS } from "../../data/index";
import { REGIONS } from "../terrain/frames";
import { AREA_DEFS, areaKeyAt, areaName, MUNDI, VALE_DEF } from "./areas";
import { REGION_CHESTS } from "./chests";
import { riskAtPoint } from "./law";

test("the registry, the frames and the world map know the same areas", () => {
  expect(Object.keys(AREA_DEFS).join(" ")).toBe(
    "ash dungeon swamp ice coast brenhas desfiladeiro varga ilha grutas covas ermo sepulcro forja",
  );
  expect(Object.keys(REGIONS).sort()).toEqual(Object.keys(AREA_DEFS).sort());
  for (const [id, def] of Object.entries(AREA_DEFS))
    expect([def.name, !!def.mundi]).toEqual([REGIONS[id]?.name, id !== "ilha"]);
  const links = [VALE_DEF.mundi, ...Object.values(MUNDI)].flatMap((entry) => entry.liga);
  expect(links.filter((id) => id !== "vale" && !MUNDI[id])).toEqual([]);
  // On a plain object "constructor" would find an inherited function; the registry must find
  // nothing and fall back to the valley's name.
  expect([areaName("constructor"), areaKeyAt(4800), areaKeyAt(2000)]).toEqual(["Vale de Aurora", "vale", "swamp"]);
});

test.each([
  [35, 0, "protegida"],
  [37, 0, "ordeira"],
  [1882, 21, "protegida"],
  [1882, 23, "semlei"],
  [-1550, 170, "protegida"],
  [7500, 0, "semlei"],
  [3900, 0, "ordeira"],
  [-6010, 63, "protegida"],
])("the law at %d, %d", (x, z, law) => {
  expect(riskAtPoint(x, z)).toBe(law);
});

test("raiders' chests hold known things, drawn row by row", () => {
  for (const chest of Object.values(REGION_CHESTS)) {
    // A draw of 0 is below every positive chance, so no row with one is skipped.
    const full = chest.roll(() => 0);
    expect(full.items.filter(({ id }) => !ITEMS[id])).toEqual([]);
    expect(full.items.length).toBeGreaterThan(3);
  }
  // The first draw settles the gold, and an extra draw in any row would shift those after it.
  const draws = [0.5, 0.99, 0.39, 0.5, 0.1];
  expect(REGION_CHESTS.desfiladeiro.roll(() => draws.shift() ?? 0.9)).toEqual({
    gold: 265,
    items: [
      { id: "bandagem", qty: 6 },
      { id: "mapa_4", qty: 1 },
    ],
  });
});
