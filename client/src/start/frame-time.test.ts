/*
 * Checks the arithmetic behind the frame loop with tables of numbers and hand-fed clock times, so
 * it needs no page and no renderer. FrameWindow alone remembers anything between calls, so its
 * test calls restart first and then add with rising times.
 */
import { expect, test } from "vitest";
import { adaptedRatio, FrameWindow, frameStep } from "./frame-time";
import { shortGpuName } from "./gpu-name";

// Stamps 2 s apart are capped at 0.1. Equal stamps give 0, so the clock's 0.02 steps in, and with
// no time from either source the step is 1/60.
test("a frame advances the game by a sane step", () => {
  const cases: [stamp: number, last: number, clock: number, wanted: number][] = [
    [1016, 1000, 5, 0.016],
    [3000, 1000, 2, 0.1],
    [1000, 1000, 0.02, 0.02],
    [0, 0, 0, 1 / 60],
    [1000, 0, 0.03, 0.03],
  ];
  for (const [stamp, last, clock, wanted] of cases) expect(frameStep(stamp, last, clock)).toBeCloseTo(wanted, 6);
});

test("the resolution follows the frame rate between its limits", () => {
  const direct = { direct: true, minRatio: 0.9, maxRatio: 1.5 };
  const post = { direct: false, minRatio: 0.7, maxRatio: 1.75 };
  const cases: [ratio: number, rate: number, limits: typeof direct, device: number, wanted: number][] = [
    [1.25, 20, direct, 3, 1.15],
    [0.95, 10, direct, 3, 0.9],
    [1.45, 60, direct, 3, 1.5],
    [1.25, 26, post, 2, 1.1],
    [1.25, 40, post, 2, 1.25],
    [1, 60, post, 1, 1],
  ];
  for (const [ratio, rate, limits, device, wanted] of cases)
    expect(adaptedRatio(ratio, rate, limits, device)).toBeCloseTo(wanted, 6);
});

test("a long gap does not count as slow frames, but slow frames are still measured", () => {
  const window = new FrameWindow(1000);
  window.restart(0);
  for (let t = 16; t < 1000; t += 16) expect(window.add(t, 2.5)).toBe(0);
  // The gap from 992 to 60000 restarts the window, and the frame that ended the gap is the first
  // one counted.
  expect(window.add(60_000, 2.5)).toBe(0);
  expect(window.frames).toBe(1);
  expect(new FrameWindow().add(1200, 0.5)).toBe(1.2);
});

test("a driver's text is cut to maker and model", () => {
  expect(shortGpuName("ANGLE (Maker, Model X (0x00001F08), OpenGL ES 3.2 v1)")).toBe("Maker, Model X");
});
