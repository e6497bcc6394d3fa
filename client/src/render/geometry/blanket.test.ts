/** Snow lies on a ledge and hangs over its rim a little; it never floats, and on a steep roof there is none. */
import { expect, it } from "vitest";
import { blanket } from "./blanket";

/**
 * A table two metres square, 1.2 high in the middle and tilted along x, with bare ground at height
 * 0 around it. Slope 0.2 is below `LIES`, so snow stays; 1.4 is above `SLIDES`, so none does.
 */
const onTable = (slope: number) => {
  const high = (x: number, z: number): number =>
    Math.max(Math.abs(x), Math.abs(z)) < 1 ? Math.max(0, 1.2 - slope * x) : 0;
  return { high, snow: blanket({ high, half: 1.3, cell: 0.12, thick: 0.2, seed: 3 }) };
};

it("covers a ledge from rim to rim", () => {
  const { high, snow } = onTable(0.2);
  const position = snow.getAttribute("position");
  let wide = 0;
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    wide = Math.max(wide, Math.abs(x), Math.abs(z));
    // Points past the rim have height 0 and are skipped here, since the lip and its shade hang
    // beside the wall there.
    if (high(x, z)) expect(y - high(x, z)).toBeLessThan(0.45);
    if (Math.hypot(x, z) < 0.7) expect(y).toBeGreaterThan(high(x, z) + 0.05);
  }
  expect(wide).toBeGreaterThan(0.95);
  expect(wide).toBeLessThan(1.2);
  const normal = snow.getAttribute("normal");
  for (let i = 0; i < normal.count; i++)
    if (Math.hypot(position.getX(i), position.getZ(i)) < 0.7) expect(normal.getY(i)).toBeGreaterThan(0.8);
});

it("leaves what is steep bare", () => {
  expect(onTable(1.4).snow.index!.count).toBe(0);
});
