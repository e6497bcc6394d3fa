import { expect, test } from "vitest";
import { placeGate } from "./gate-marks";
import { insideSquare, projection } from "./projection";

const RIM = { cx: 75, cy: 75, r: 60 };

test.each([
  ["inside the rim", [100, 75], { x: 100, y: 75, angle: null }],
  ["on the rim", [135, 75], { x: 135, y: 75, angle: null }],
  ["beyond it", [75, 500], { x: 75, y: 135, angle: Math.PI / 2 }],
  ["at the player's feet", [75, 75], { x: 75, y: 75, angle: null }],
] as const)("a gate %s", (_, point, wanted) => {
  const got = placeGate(point, RIM);
  expect(got.x).toBeCloseTo(wanted.x);
  expect(got.y).toBeCloseTo(wanted.y);
  expect(got.angle).toBe(wanted.angle);
});

test("maps have north up, and their middle in the middle", () => {
  const square = { cx: 2000, cz: 0, half: 240 };
  const project = projection(square, 512);
  expect(project(2000, 0)).toEqual([256, 256]);
  expect(project(1760, 240)).toEqual([0, 512]);
  expect([insideSquare(square, 2239, 0), insideSquare(square, 2240, 0)]).toEqual([true, false]);
});
