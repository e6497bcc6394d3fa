/*
 * Hands `scrambles` a fake canvas whose pixels are altered in a known way, and checks which
 * alterations it reports.
 */
import { expect, test } from "vitest";
import { scrambles } from "./foliage-sheets";

/** A canvas of one colour that hands back what the browser makes of each value. */
const canvasThat =
  (gives: (value: number, i: number) => number) =>
  (size: number): CanvasRenderingContext2D => {
    const pen = {
      fillStyle: "",
      fillRect() {},
      getImageData() {
        // Read only now, once the fill is set: `rgb(40,90,160)` gives 40, 90, 160, and 255 is
        // added as alpha.
        const colour = [...(pen.fillStyle.match(/\d+/g) ?? []).map(Number), 255];
        return { data: Uint8ClampedArray.from({ length: 4 * size * size }, (_, i) => gives(colour[i % 4] ?? 0, i)) };
      },
    };
    return pen as unknown as CanvasRenderingContext2D;
  };

// One step of noise stays within the tolerance of 12; white misses the red of 40 by 215.
test.each([
  ["as it was painted", (value: number) => value, false],
  ["with a trace of noise, which nobody sees", (value: number, i: number) => value + (i % 3) - 1, false],
  ["white", () => 255, true],
  ["noise", (_: number, i: number) => (i * 97) % 256, true],
])("a canvas that comes back %s", (_, gives, scrambled) => {
  expect(scrambles(canvasThat(gives))).toBe(scrambled);
});
