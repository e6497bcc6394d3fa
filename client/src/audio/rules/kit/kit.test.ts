/*
 * Renders short buffers and checks single samples of them. The indices hold only at the usual rate
 * of 16000 a second, where 0.1 s is 1600 samples. Seeded generators make the runs repeatable, so
 * two renders can be compared exactly.
 */
import { describe, expect, it } from "vitest";
import { loopCrossfade, normalizePeak } from "./finish";
import { filteredNoise, modalBank, oscillator, pluck } from "./layers";
import { lcgRandom, newSamples } from "./rate";

/**
 * Passes the seeded numbers through unchanged and counts how often one is asked for.
 */
const counted = (seed = 1) => {
  const rng = lcgRandom(seed);
  const count = () => {
    count.draws++;
    return rng();
  };
  count.draws = 0;
  return count;
};

describe("layers", () => {
  it("stay within their buffer", () => {
    const out = newSamples(0.1);
    const rng = counted();
    oscillator(out, rng, { t0: 0.05, dur: 1, f: () => 440 });
    filteredNoise(out, rng, { t0: 0.05, dur: 1, type: "lp", fc: 900 });
    modalBank(out, rng, { t0: 0.05, f: [440], d: [1] });
    expect(out).toHaveLength(1600);
    // A start of 0.05 s is sample 800, so 799 is still untouched.
    expect(out[799]).toBe(0);
    expect(out[1599]).not.toBe(0);

    const before = out.slice();
    // Starting at the end or beyond it leaves a span of 0 samples.
    for (const t0 of [0.1, 5]) filteredNoise(out, rng, { t0, type: "lp", fc: 900 });
    expect(out).toEqual(before);
  });

  it("leave out partials that the rate cannot carry, without a draw", () => {
    const [all, some] = [counted(), counted()];
    const [a, b] = [newSamples(0.1), newSamples(0.1)];
    // The limit is 0.47 of the rate, 7520 Hz here, and is itself left out.
    modalBank(a, all, { f: [0, 7520, 300, 20000, 500], d: [0.1] });
    modalBank(b, some, { f: [300, 500], d: [0.1] });
    expect(all.draws).toBe(2);
    expect(a).toEqual(b);
  });

  it.each([
    ["oscillator", (out: Float32Array) => oscillator(out, counted(), { dur: 0.1, f: () => 441 })],
    ["noise", (out: Float32Array) => filteredNoise(out, counted(), { dur: 0.1, type: "lp", fc: 3000 })],
    ["string", (out: Float32Array) => pluck(out, counted(), { f: 110, dur: 0.1, damp: 0.994, amp: 1 })],
  ])("end without a tick when they stop early: %s", (_, play) => {
    const out = newSamples(0.2);
    play(out);
    // Several samples are summed because a sine may be near 0 at one of them.
    expect(Math.abs(out[1000]!) + Math.abs(out[1001]!) + Math.abs(out[1010]!)).toBeGreaterThan(0.05);
    expect(out[1599]).toBeCloseTo(0, 6);
    // The fade is 80 samples long, so the last but one is at 1/80 of its gain.
    expect(Math.abs(out[1598]!)).toBeLessThan(0.03);
  });
});

it("a seed of 0 counts as 1", () => {
  expect(lcgRandom(0)()).toBe(lcgRandom(1)());
  // Cut to 32 bits, 2 ** 32 is 0 as well.
  expect(lcgRandom(2 ** 32)()).toBe(lcgRandom(1)());
});

it("scales to a peak, fades the end, and leaves silence alone", () => {
  const out = normalizePeak(
    Float32Array.from({ length: 400 }, (_, i) => (i === 3 ? -4 : 1)),
    0.8,
  );
  expect(out[3]).toBeCloseTo(-0.8);
  expect(out[399]).toBe(0);
  // The peak of 4 gives a factor of 0.2; the fade covers the last 192 samples, from 208 on.
  expect(out[200]).toBeCloseTo(0.2);
  expect(normalizePeak(newSamples(0.01), 0.8).every((x) => x === 0)).toBe(true);
});

it("a loop runs on over its seam", () => {
  const ramp = Float32Array.from({ length: 1600 * 3 }, (_, i) => i / 4800);
  const loop = loopCrossfade(ramp, 0.2, 0.1);
  expect(loop).toHaveLength(3200);
  // The loop opens with ramp sample 3200 and closes with 3199, one step apart.
  expect(loop[0]! - loop[3199]!).toBeCloseTo(1 / 4800, 6);
});
