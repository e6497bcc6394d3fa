/*
 * Holds the texture baking to fixed numbers and to properties that the surface recipes must share.
 * The noise functions are pinned at single points, the row-wise fields are compared with them, and
 * whole bakes with known pixels. The last two tests walk through SURFACES itself, so a recipe
 * added there is checked without a change here.
 */
import { expect, it } from "vitest";
import { bakeAtlas } from "./atlas";
import { bakePixels } from "./bake";
import { FieldMaker } from "./fields";
import { anisoFbm, latticeHash, tiledFbm } from "./noise";
import { SURFACES } from "./recipes";

it("gives the numbers that all our pictures are made of", () => {
  expect(latticeHash(3, 5, 11)).toBeCloseTo(0.138412, 5);
  expect(tiledFbm(0.3, 0.7, 4, 5, 11)).toBeCloseTo(0.447323, 5);
  expect(anisoFbm(0.3, 0.7, 24, 3, 4, 61)).toBeCloseTo(0.525315, 5);
});

it("makes the same noise for a whole picture as for one point", () => {
  const make = new FieldMaker(64);
  const fbm = make.fbm(5, 4, 32);
  const aniso = make.aniso(16, 2, 3, 62, 0.25);
  for (const [i, j] of [
    [0, 0],
    [17, 40],
    [63, 63],
  ] as const) {
    // Both arrays were taken once, before the loop, and hold one row at a time: only after
    // moveTo(j) do they match row j.
    make.moveTo(j);
    expect(fbm[i]).toBeCloseTo(tiledFbm(i / 64, j / 64, 5, 4, 32), 12);
    // The last argument of aniso shifts v and wraps round: row 63 gives 0.984375 + 0.25 =
    // 1.234375, so the point is read at 0.234375.
    expect(aniso[i]).toBeCloseTo(anisoFbm(i / 64, (j / 64 + 0.25) % 1, 16, 2, 3, 62), 12);
  }
});

it("bakes the known pixels", () => {
  const rock = bakePixels(512, SURFACES.rock.recipe, SURFACES.rock.normalStrength);
  const bark = bakePixels(256, SURFACES.bark.recipe, SURFACES.bark.normalStrength);
  const pixel = (of: { size: number; map: Uint8Array }, x: number, y: number) => [
    ...of.map.subarray((y * of.size + x) * 4, (y * of.size + x) * 4 + 3),
  ];
  expect(pixel(rock, 100, 200)).toEqual([111, 106, 100]);
  expect(pixel(bark, 100, 200)).toEqual([75, 54, 36]);
});

it("lays flat heights as an even normal map, and keeps every surface within its bytes", () => {
  // Colours outside 0 to 1 are clamped and fractions cut off: 2 gives 255, -1 gives 0, and 0.5 *
  // 255 = 127.5 gives 127.
  const flat = bakePixels(8, () => (out) => Object.assign(out, { r: 2, g: -1, b: 0.5, h: 0.3 }));
  expect([...flat.normalMap.subarray(0, 4)]).toEqual([127, 127, 255, 255]);
  expect([...flat.map.subarray(0, 4)]).toEqual([255, 0, 127, 255]);
  for (const { map } of [...Object.values(SURFACES).map((one) => bakePixels(64, one.recipe)), bakeAtlas(128)]) {
    let sum = 0;
    for (const byte of map) sum += byte;
    expect(sum / map.length).toBeGreaterThan(70); // neither black nor NaN; the alpha alone gives 64
  }
});

it("paints grounds that go on over their edges, with heights from joint to crown", () => {
  for (const [name, { recipe, tall }] of Object.entries(SURFACES)) {
    if (!tall) continue;
    const size = 128;
    // With true as the last argument the alpha bytes carry heights, which the end of this test
    // reads.
    const { map } = bakePixels(size, recipe, 2, true);
    // Across the seam neighbours differ no more than anywhere else.
    const step = (from: number, to: number): number => {
      let sum = 0;
      for (let j = 0; j < size; j++) sum += Math.abs(map[4 * (j * size + from)]! - map[4 * (j * size + to)]!);
      return sum / size;
    };
    let inner = 0;
    for (let i = 1; i < size; i++) inner += step(i - 1, i) / (size - 1);
    // Twice the mean inner step, plus 2 for nearly even surfaces: with a mean of 3, column 127
    // must differ from column 0 by less than 8.
    expect(step(size - 1, 0), name).toBeLessThan(2 * inner + 2);
    const heights = map.filter((_, i) => i % 4 === 3);
    expect(Math.max(...heights) - Math.min(...heights), name).toBeGreaterThan(60);
  }
});
