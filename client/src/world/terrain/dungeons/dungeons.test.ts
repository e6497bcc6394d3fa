/*
 * Checks the crypt and the three levels against numbers worked out from their letter plans:
 * points, doors, spawn zones, bands of x, walls and the places where journeys end. The modules
 * build their tables once at import, so the tests share fixed data and can run in any order.
 * Moving a letter in a plan, or the frame it is placed by, shifts the expected coordinates here.
 */
import { expect, test } from "vitest";
import { wallAt } from "../space";
import { CRYPT_POINTS, cryptCells, cryptDoorPoints, cryptRandomPoint, cryptSpawns, cryptWalkable } from "./crypt";
import {
  MASMORRA_POINTS,
  MASMORRAS,
  masmorraArrival,
  masmorraAt,
  masmorraCells,
  masmorraFront,
  masmorraRandomPoint,
  masmorraSolid,
  masmorraSpawns,
  masmorraWalkable,
} from "./levels";

test("the letters of the crypt's plan stand where its rooms are", () => {
  // A cell is 4 m wide: "E" in column 1 has its middle at x = -1032, and the entry lies 1 m
  // further, at -1031; "B", nine columns east, gives -996.
  expect(CRYPT_POINTS).toEqual({
    entry: { x: -1031, z: -41 },
    boss: { x: -996, z: 38 },
    chest: { x: -996, z: 42 },
  });
  expect(cryptDoorPoints()).toEqual([
    { x: -1016, z: -34 },
    { x: -980, z: -26 },
    { x: -980, z: 2 },
    { x: -1024, z: 6 },
    { x: -1000, z: 30 },
  ]);
  // The plan has three "u" cells, and each gets skeletons, but only the first two get a lich.
  expect(cryptSpawns().map(({ type, x, z, count }) => [type, x, z, count])).toEqual([
    ["esqueleto", -1004, -38, 2],
    ["esqueleto", -980, -38, 2],
    ["esqueleto", -996, 14, 2],
    ["carnical", -1024, -18, 2],
    ["carnical", -1028, -2, 2],
    ["lich", -1004, -38, 1],
    ["lich", -980, -38, 1],
    ["sentinela", -992, -10, 1],
    ["velmorath", -996, 38, 1],
  ]);
});

test("creatures of the crypt appear on its floor, and never in a doorway", () => {
  const [door] = cryptDoorPoints();
  for (let i = 0; i < 200; i++) {
    // One cell east of the door, so the 6 m disc covers the doorway and its points must be turned
    // down.
    const { x, z } = cryptRandomPoint((door?.x ?? 0) + 4, door?.z ?? 0, 6);
    expect(cryptWalkable(x, z)).toBe(true);
    expect(Math.abs(x - (door?.x ?? 0)) < 2 && Math.abs(z - (door?.z ?? 0)) < 2).toBe(false);
  }
});

test.each([
  [3600, null],
  [3600.01, "covas"],
  [4149.9, "covas"],
  [4150, "forja"],
  [4700, null],
  [7000, null],
  [7000.01, "sepulcro"],
])("the level at x = %d", (x, key) => {
  expect(masmorraAt(x)?.key ?? null).toBe(key);
});

test("each level has its zones, its creatures and its boss", () => {
  const zones = masmorraSpawns();
  const summary = Object.values(MASMORRAS).map(({ key, boss }) => {
    const own = zones.filter((zone) => zone.region === key);
    // The boss zone must stay last in its level, since the counts below leave it out by position.
    const last = own.at(-1);
    expect([last?.type, last?.x, last?.z]).toEqual([
      boss,
      MASMORRA_POINTS[key as "covas"].boss.x,
      MASMORRA_POINTS[key as "covas"].boss.z,
    ]);
    // The sum starts at -1 to cancel the boss's own count of 1.
    return [key, own.length - 1, own.reduce((sum, zone) => sum + zone.count, -1), last?.respawn, last?.red];
  });
  expect(summary).toEqual([
    ["covas", 7, 17, 600, false],
    ["forja", 9, 16, 1200, false],
    ["sepulcro", 10, 18, 1800, true],
  ]);
  for (const zone of zones) {
    for (let i = 0; i < 30; i++) {
      const { x, z } = masmorraRandomPoint(zone);
      expect(masmorraWalkable(x, z)).toBe(true);
    }
  }
});

test("lava is no floor, its bridge is", () => {
  const { forja } = MASMORRAS;
  expect(masmorraCells(forja, "~").filter(({ x, z }) => masmorraWalkable(x, z))).toEqual([]);
  expect(masmorraCells(forja, "=").map(({ x, z }) => masmorraWalkable(x, z))).toEqual([true]);
});

test("walls stop creatures in the levels and in the crypt, and nowhere else", () => {
  const [door] = cryptCells("D");
  const cases: [number, number, boolean][] = [
    [-1036, -46, true], // the crypt's corner
    [door?.x ?? 0, door?.z ?? 0, false],
    [3858, -46, true],
    [MASMORRA_POINTS.covas.entry.x, MASMORRA_POINTS.covas.entry.z, false],
    [0, 0, false],
    [5500, 0, false],
    [6500, 0, false],
  ];
  expect(cases.map(([x, z]) => wallAt(x, z))).toEqual(cases.map(([, , wall]) => wall));
  expect(masmorraSolid(0, 0)).toBe(false);
});

test("one comes up before the entrance one went down", () => {
  expect(masmorraArrival("forja")).toEqual(MASMORRA_POINTS.forja.entry);
  expect(masmorraArrival("ermo", "sepulcro")).toEqual(masmorraFront("sepulcro"));
  expect(masmorraArrival("vale", "sepulcro")).toBeNull();
  // Names that every object inherits must not pass for levels, which a plain property lookup would
  // allow.
  expect(masmorraArrival("constructor", "toString")).toBeNull();
  // -105 + 4.2 · sin 0.58 ≈ -102.70.
  expect(masmorraFront("covas").x).toBeCloseTo(-102.7, 2);
});
