/*
 * Paints light into a picture of a corridor one cell high, with a door in the middle, and reads
 * single texels back. The door is a predicate given to the picture, so a test can open it and have
 * the picture changed in place.
 */
import { expect, test } from "vitest";
import { CELL, hallPlan } from "./hall-plan";
import { LightPicture, PICTURE_SIZE } from "./light-picture";

const PLAN = hallPlan({ plan: ["#######", "#..D..#", "#######"], orx: 0, orz: 0 }, (ch) => ch !== "#" && ch !== " ");
const DOOR = PLAN.centre(3, 1);

/** The root of the light at a cell's middle, as it is drawn. */
function shown({ texels, x0, z0, side }: LightPicture, i: number, j: number): number[] {
  const { x, z } = PLAN.centre(i, j);
  const [column, row] = [x - x0, z - z0].map((far) => Math.floor((far * PICTURE_SIZE) / side)) as [number, number];
  const at = 4 * (row * PICTURE_SIZE + column);
  return [...texels.slice(at, at + 3)];
}

test("painted light stops at rock and closed doors", () => {
  let open = false;
  const torch = { ...PLAN.centre(1, 1), rgb: [1, 1, 1] as const, reach: 8 * CELL };
  // The predicate reads `open` anew at each call, so the same picture can see the door shut now
  // and open later.
  const picture = new LightPicture(PLAN, [torch], [0, 0, 0], (i) => i === 3 && !open);
  expect(shown(picture, 2, 1)[0]).toBeGreaterThan(60);
  // Cell 5 is four cells from the torch, well within its reach of eight, so only the door keeps it
  // dark.
  expect([shown(picture, 5, 1)[0], shown(picture, 2, 0)[0]]).toEqual([0, 0]);
  picture.change(DOOR, () => {
    open = true;
  });
  expect(shown(picture, 5, 1)[0]).toBeGreaterThan(20);
});

test("gold stays gold where many torches shine", () => {
  const torch = { ...PLAN.centre(1, 1), rgb: [3, 1, 0.1] as const, reach: 8 };
  const [red = 0, green = 0] = shown(new LightPicture(PLAN, Array(6).fill(torch), [0, 0, 0], () => false), 1, 1);
  // Texels hold roots, so the ratio is squared to compare with the torch's 1 to 3.
  expect((green / red) ** 2).toBeCloseTo(1 / 3, 1);
});
