import { Color } from "three";
import { expect, it } from "vitest";
import { whiteCoat } from "./tint";

it.each([
  [0.3, 3.2], // a dark dragon with bright horns
  [0.6, 2.75], // the pale skin of its wings
])("a coat of mean brightness %s lightened %s times is pale and never shines", (mean, light) => {
  const greys = [0, 0.6 * mean, mean, 1].map((grey) => Math.round(255 * grey));
  const data = Uint8ClampedArray.from(greys.flatMap((grey) => [grey, grey, grey, 255]));
  whiteCoat(data, mean, light);
  const seen = greys.map((_, i) => light * new Color().setScalar((data[4 * i] ?? 0) / 255).convertSRGBToLinear().r);
  expect(seen[0]).toBe(0);
  // Blue lies in its hollows, and none on what the sun whitens.
  expect(data[4 + 2]).toBeGreaterThan(1.02 * (data[4] ?? 0));
  expect(data[12 + 2]).toBe(data[12]);
  expect(seen[1]).toBeLessThan(0.7 * (seen[2] ?? 0));
  expect(seen[2]).toBeGreaterThan(0.4);
  expect(seen[3]).toBeLessThan(0.9);
  expect(data[3]).toBe(255);
});
