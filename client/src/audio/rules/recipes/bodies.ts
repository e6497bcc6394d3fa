/*
 * Synthesises death, falls and creature voices into sample buffers. A recipe allocates its buffer
 * with newSamples, passes it to one layer helper after another, applies saturation or reverb where
 * the sound has them, and returns the result of normalizePeak. The single random source r runs
 * through the recipe and its layers in order, so adding, dropping or moving a draw shifts the
 * values that later draws receive.
 */
import { TAU } from "../../../base/numbers";
import { normalizePeak, saturate, smallReverb } from "../kit/finish";
import type { Recipe } from "../kit/gestures";
import { filteredNoise, formantVoice, noiseBursts, oscillator, pitchDrop } from "../kit/layers";
import { envLin, envSine, newSamples } from "../kit/rate";

/** Bodies that fall, and the throats of creatures. */

/** The player falls, breathes out, and a low chord stays. */
export const death: Recipe = (r) => {
  const out = newSamples(2.6);
  pitchDrop(out, r, { f0: 90, f1: 45, d: 0.08, amp: 0.7 });
  // The main impact: stronger and longer than the drop at the start, and sharing its t0 of 0.28
  // with the noise below so that both land as one blow.
  pitchDrop(out, r, { f0: 70, f1: 35, t0: 0.28, d: 0.12, amp: 1 });
  filteredNoise(out, r, { type: "lp", fc: 800, t0: 0.28, dur: 0.5, env: envLin(0.002, 0.15), amp: 0.5 });
  noiseBursts(out, r, { n: 6, t0: 0.3, span: 0.15, len: 0.01, type: "hp", fc: 4000, amp: 0.2 });
  formantVoice(out, r, {
    t0: 0.05,
    dur: 0.7,
    // Sinks in a straight line, from 100 Hz at t = 0 to 72 Hz at t = 0.7.
    f0: (t) => 100 - 40 * t,
    formants: [
      [500, 4, 1],
      [850, 5, 0.5],
    ],
    env: envSine(0.05, 0.25),
    amp: 0.3,
    breath: 0.7,
    rough: 0.3,
  });
  // 55 and 58.3 Hz lie 3.3 Hz apart, which gives the chord a slow beating. Starting at 0.2 and
  // lasting 2.3 s, it ends at 2.5 s, just inside the 2.6 s buffer.
  for (const hz of [55, 82.4, 58.3])
    oscillator(out, r, { t0: 0.2, dur: 2.3, f: () => hz, env: envSine(0.6, 0.7), amp: 0.18 });
  smallReverb(out, 0.25, 1.2);
  return normalizePeak(out, 0.9);
};

export const fall: Recipe = (r) => {
  const out = newSamples(0.55);
  pitchDrop(out, r, { f0: 85, f1: 40, d: 0.1, amp: 0.85 });
  filteredNoise(out, r, { type: "lp", fc: 700, dur: 0.4, env: envLin(0.002, 0.12), amp: 0.5 });
  // A second, weaker thud between 0.12 and 0.17 s. Its r() is drawn before pitchDrop is entered,
  // because arguments are evaluated first.
  pitchDrop(out, r, { f0: 70, f1: 40, t0: 0.12 + 0.05 * r(), d: 0.06, amp: 0.35 });
  noiseBursts(out, r, { n: 4, t0: 0.02, span: 0.2, len: 0.01, type: "lp", fc: 1500, amp: 0.2 });
  return normalizePeak(out, 0.9);
};

export const growl: Recipe = (r) => {
  const a = 75 + 25 * r();
  const w = 2 + 3 * r();
  const out = newSamples(0.8);
  formantVoice(out, r, {
    dur: 0.75,
    // Swings 15% either way, 2 to 5 times a second: a = 80 moves between 68 and 92 Hz.
    f0: (t) => a * (1 + 0.15 * Math.sin(TAU * w * t)),
    formants: [
      [420, 4, 1],
      [950, 5, 0.6],
      [2300, 6, 0.25],
    ],
    env: envSine(0.08, 0.22),
    jitter: 0.08,
    rough: 0.6,
    breath: 0.35,
  });
  saturate(out, 2);
  return normalizePeak(out, 0.9);
};

export const snarl: Recipe = (r) => {
  const a = 105 + 25 * r();
  const out = newSamples(0.36);
  formantVoice(out, r, {
    dur: 0.34,
    f0: (t) => a * (1 - 0.9 * t),
    formants: [
      [500, 4, 1],
      [1100, 5, 0.6],
      [2500, 6, 0.3],
    ],
    env: envSine(0.02, 0.09),
    jitter: 0.08,
    rough: 0.7,
    breath: 0.4,
  });
  saturate(out, 2);
  return normalizePeak(out, 0.9);
};

export const groan: Recipe = (r) => {
  const phase = TAU * r();
  const out = newSamples(1.3);
  formantVoice(out, r, {
    dur: 1.1,
    // A 10 Hz swing around a sinking centre, 72 Hz at t = 0 and 63.2 Hz at t = 1.1. The random
    // phase makes variants begin at different points of the swing.
    f0: (t) => 72 + 10 * Math.sin(TAU * 1.3 * t + phase) - 8 * t,
    formants: [
      [450, 6, 1],
      [780, 7, 0.6],
      [2400, 8, 0.15],
    ],
    env: envSine(0.25, 0.45),
    jitter: 0.05,
    rough: 0.4,
    breath: 0.5,
  });
  smallReverb(out, 0.2);
  return normalizePeak(out, 0.9);
};

export const screech: Recipe = (r) => {
  const a = 330 + 80 * r();
  const out = newSamples(0.5);
  formantVoice(out, r, {
    dur: 0.45,
    f0: (t) => a * (1 + 0.3 * t),
    formants: [
      [800, 5, 1],
      [1250, 6, 0.8],
      [2800, 8, 0.4],
    ],
    env: envSine(0.03, 0.14),
    jitter: 0.06,
    rough: 0.5,
    breath: 0.25,
  });
  saturate(out, 1.8);
  return normalizePeak(out, 0.85);
};

export const hiss: Recipe = (r) => {
  const w = 18 + 10 * r();
  const out = newSamples(0.6);
  const breath = envSine(0.05, 0.18);
  // The flutter factor stays between 0.4 and 1, so it thins the breath without cutting it off.
  const tongue = (t: number) => breath(t) * (0.7 + 0.3 * Math.sin(TAU * w * t));
  filteredNoise(out, r, { type: "hp", fc: 2600, q: 0.7, env: tongue, amp: 0.7 });
  filteredNoise(out, r, { type: "bp", fc: 5000, q: 2, env: envSine(0.05, 0.15), amp: 0.4 });
  return normalizePeak(out, 0.8);
};

export const roar: Recipe = (r) => {
  const a = 55 + 10 * r();
  const out = newSamples(2);
  formantVoice(out, r, {
    dur: 1.6,
    // Rises to 1.25 * a at t = 0.65 and is back at a by t = 1.3. The Math.min then holds it there;
    // without it the sine would turn negative and pull the pitch below a.
    f0: (t) => a * (1 + 0.25 * Math.sin(Math.PI * Math.min(1, t / 1.3))),
    formants: [
      [380, 3, 1],
      [820, 4, 0.7],
      [1900, 5, 0.35],
      [3000, 6, 0.15],
    ],
    env: envSine(0.15, 0.55),
    jitter: 0.1,
    rough: 0.8,
    breath: 0.5,
  });
  filteredNoise(out, r, { type: "lp", fc: 400, dur: 1.6, env: envSine(0.1, 0.6), amp: 0.4 });
  // Saturation comes before the reverb, so the tail is added to the shaped roar and is not itself
  // distorted.
  saturate(out, 2.5);
  smallReverb(out, 0.3, 1.3);
  return normalizePeak(out, 0.95);
};
