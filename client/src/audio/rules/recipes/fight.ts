/*
 * Builds weapon swings and the impacts that answer them. The plain swings hand their settings to
 * whoosh, while the impacts stack a low drop, short noise and, for hard materials, a bank of
 * ringing modes in one buffer. Saturation, where used, follows the last layer so that it shapes
 * the mix as a whole, and normalizePeak comes last because a later change of level would undo it.
 */
import { TAU } from "../../../base/numbers";
import { normalizePeak, saturate } from "../kit/finish";
import { type Recipe, whoosh } from "../kit/gestures";
import { filteredNoise, formantVoice, modalBank, noiseBursts, oscillator, pitchDrop } from "../kit/layers";
import { envLin, envSine, newSamples, sampleCount } from "../kit/rate";

/** Weapons, and what they meet. `r()` is drawn where it stands: another order is another sound. */

export const swing: Recipe = (r) => whoosh(r, { dur: 0.34, pk: 0.09, f0: 480, f1: 1700, dec: 0.06 });

/**
 * Longer and lower than the plain swing, with a later pk, so the two stay easy to tell apart.
 */
export const swingHeavy: Recipe = (r) => whoosh(r, { dur: 0.46, pk: 0.13, f0: 260, f1: 950, dec: 0.09, q: 0.9 });

export const hitFlesh: Recipe = (r) => {
  const out = newSamples(0.34);
  pitchDrop(out, r, { f0: 110 + 40 * r(), f1: 50, d: 0.07, amp: 1 });
  filteredNoise(out, r, { type: "bp", fc: 800 + 700 * r(), q: 0.9, dur: 0.08, env: envLin(0.001, 0.018), amp: 0.9 });
  filteredNoise(out, r, { type: "bp", fc: 2400, q: 1.5, dur: 0.04, env: envLin(0.0005, 0.008), amp: 0.35 });
  const wet = envLin(0.01, 0.06);
  // The env of this layer draws from r each time it is called, so the number of draws depends on
  // how many samples are made. Keep it the last layer that uses r: one placed after it would get
  // values that change with the sample rate.
  filteredNoise(out, r, {
    type: "lp",
    // Closes quickly, from 1120 Hz at t = 0 to about 624 Hz at t = 0.1, and settles towards 220
    // Hz.
    fc: (t) => 900 * Math.exp(-8 * t) + 220,
    q: 2,
    t0: 0.008,
    dur: 0.3,
    // A new flutter at every sample: torn, not trembling.
    env: (t) => wet(t) * (0.6 + 0.4 * Math.sin(TAU * (30 + 15 * r()) * t)),
    amp: 0.55,
  });
  saturate(out, 1.6);
  return normalizePeak(out, 0.95);
};

export const hitArmor: Recipe = (r) => {
  const a = 380 + 320 * r();
  const out = newSamples(0.6);
  pitchDrop(out, r, { f0: 140, f1: 60, d: 0.06, amp: 0.7 });
  filteredNoise(out, r, { type: "hp", fc: 3000, dur: 0.02, env: envLin(0.0005, 0.004), amp: 0.8 });
  // The ratios are not whole numbers, which makes the ring metallic instead of a clear note. With
  // a = 500 the modes are 500, 1205 to 1255, 1965, 2685 to 2785 and 3550 Hz. Entries of f, d and a
  // belong together by position, with higher modes dying sooner.
  modalBank(out, r, {
    f: [a, a * (2.41 + 0.1 * r()), a * 3.93, a * (5.37 + 0.2 * r()), a * 7.1],
    d: [0.22, 0.16, 0.1, 0.07, 0.05],
    a: [0.5, 0.4, 0.35, 0.25, 0.2],
    amp: 0.55,
  });
  noiseBursts(out, r, { n: 5, t0: 0.01, span: 0.11, len: 0.012, type: "hp", fc: 4500, amp: 0.25 });
  saturate(out, 1.3);
  return normalizePeak(out, 0.95);
};

export const hitBone: Recipe = (r) => {
  const out = newSamples(0.36);
  pitchDrop(out, r, { f0: 180, f1: 90, d: 0.04, amp: 0.6 });
  // The second crack falls 25 to 45 ms in and the third 60 to 90 ms in. The ranges don't overlap,
  // so the list is in time order and the index can choose a lower amp for each later crack. A
  // fourth crack would need a fourth amp, since the ! there hides a missing one.
  const cracks = [0, 0.025 + 0.02 * r(), 0.06 + 0.03 * r()];
  cracks.forEach((t0, i) => {
    // Drawn anew inside the loop, so each crack has its own pitch.
    const s = 900 + 600 * r();
    modalBank(out, r, {
      t0,
      f: [s, 2.2 * s, 3.6 * s],
      d: [0.03, 0.02, 0.015],
      a: [1, 0.6, 0.4],
      amp: [0.8, 0.45, 0.3][i]!,
    });
  });
  filteredNoise(out, r, { type: "bp", fc: 3000, q: 0.8, dur: 0.2, env: envLin(0.001, 0.05), amp: 0.25 });
  return normalizePeak(out, 0.95);
};

export const hitStone: Recipe = (r) => {
  const a = 250 + 130 * r();
  const out = newSamples(0.4);
  pitchDrop(out, r, { f0: 100, f1: 50, d: 0.08, amp: 0.8 });
  noiseBursts(out, r, { n: 8, span: 0.08, len: 0.01, type: "bp", fc: 2500, q: 0.8, amp: 0.5 });
  modalBank(out, r, { f: [a, 1.7 * a, 2.9 * a], d: [0.06, 0.04, 0.03], amp: 0.5 });
  filteredNoise(out, r, { type: "lp", fc: 1200, env: envLin(0.002, 0.08), amp: 0.4 });
  saturate(out, 1.4);
  return normalizePeak(out, 0.95);
};

export const hitMagic: Recipe = (r) => {
  const a = 2600 + 900 * r();
  const out = newSamples(0.4);
  filteredNoise(out, r, {
    type: "bp",
    // With a = 3000 the band starts at 3350 Hz and is down to about 846 Hz at t = 0.2; the 350
    // keeps it from sinking to nothing.
    fc: (t) => a * Math.exp(-9 * t) + 350,
    q: 6,
    env: envLin(0.002, 0.11),
    amp: 0.9,
  });
  oscillator(out, r, { dur: 0.3, f: (t) => 300 + 600 * Math.exp(-14 * t), env: envLin(0.001, 0.09), amp: 0.3 });
  return normalizePeak(out, 0.9);
};

export const crit: Recipe = (r) => {
  const out = newSamples(0.5);
  // Drops from 72 Hz to about 44 Hz at t = 0.1, then levels out towards 32 Hz.
  oscillator(out, r, { dur: 0.45, f: (t) => 32 + 40 * Math.exp(-12 * t), env: envLin(0.002, 0.16), amp: 1 });
  filteredNoise(out, r, { type: "lp", fc: 600, dur: 0.1, env: envLin(0.001, 0.05), amp: 0.5 });
  saturate(out, 2.5);
  return normalizePeak(out, 0.95);
};

export const block: Recipe = (r) => {
  const a = 160 + 80 * r();
  const out = newSamples(0.55);
  pitchDrop(out, r, { f0: 130, f1: 65, d: 0.07, amp: 0.8 });
  filteredNoise(out, r, { type: "hp", fc: 2500, dur: 0.02, env: envLin(0.0005, 0.004), amp: 0.6 });
  modalBank(out, r, { f: [a, 1.58 * a, 2.24 * a, 2.9 * a, 3.7 * a], d: [0.18, 0.14, 0.1, 0.08, 0.06], amp: 0.5 });
  filteredNoise(out, r, { type: "bp", fc: 2800, q: 2, t0: 0.01, dur: 0.14, env: envSine(0.02, 0.04), amp: 0.2 });
  saturate(out, 1.3);
  return normalizePeak(out, 0.95);
};

/**
 * Multiples of a blade's lowest mode, shared by both blades in parry so that they ring alike at
 * different pitches.
 */
const BLADE_PARTIALS = [1, 2.76, 5.4, 8.93];

export const parry: Recipe = (r) => {
  const a = 1100 + 400 * r();
  const out = newSamples(0.65);
  filteredNoise(out, r, { type: "hp", fc: 3500, dur: 0.02, env: envLin(0.0003, 0.003), amp: 0.8 });
  modalBank(out, r, { f: BLADE_PARTIALS.map((k) => a * k), d: [0.6, 0.35, 0.2, 0.12], a: [0.6, 0.4, 0.25, 0.15] });
  // The other blade answers 6 ms later and 7% higher. With a = 1200 the lowest modes are 1200 and
  // 1284 Hz, close enough to clash.
  modalBank(out, r, {
    t0: 0.006,
    f: BLADE_PARTIALS.map((k) => 1.07 * a * k),
    d: [0.5, 0.3, 0.15],
    a: [0.4, 0.25, 0.15],
  });
  filteredNoise(out, r, {
    type: "bp",
    // Falls to 2760 Hz at t = 0.16. The line reaches zero near t = 0.47, so a much longer dur
    // would need another curve.
    fc: (t) => 4200 - 9000 * t,
    q: 3,
    dur: 0.16,
    env: envSine(0.01, 0.05),
    amp: 0.25,
  });
  return normalizePeak(out, 0.9);
};

export const hurt: Recipe = (r) => {
  const a = 115 + 30 * r();
  const out = newSamples(0.4);
  pitchDrop(out, r, { f0: 120, f1: 55, d: 0.06, amp: 0.8 });
  filteredNoise(out, r, { type: "bp", fc: 900, q: 0.9, dur: 0.06, env: envLin(0.001, 0.015), amp: 0.5 });
  formantVoice(out, r, {
    t0: 0.015,
    dur: 0.24,
    f0: (t) => a * (1 - 0.9 * t),
    formants: [
      [650, 5, 1],
      [1080, 6, 0.6],
      [2500, 8, 0.25],
    ],
    env: envSine(0.02, 0.07),
    amp: 0.32,
    jitter: 0.04,
    rough: 0.3,
    breath: 0.55,
  });
  return normalizePeak(out, 0.9);
};

/** Two cuts in one turn. */
export const spin: Recipe = (r) => {
  // Both cuts draw from the same r, so swapping these two calls would change both sounds.
  const first = whoosh(r, { dur: 0.46, pk: 0.12, f0: 260, f1: 950, dec: 0.09 });
  const second = whoosh(r, { dur: 0.46, pk: 0.12, f0: 300, f1: 1100, dec: 0.1 });
  const out = newSamples(0.72);
  // set throws a RangeError when its source is longer than the target, so out must not become
  // shorter than the first cut.
  out.set(first);
  const start = sampleCount(0.22);
  // Adds the second cut from 0.22 s on, over the end of the first. At 0.46 s long it would end at
  // 0.68 s, inside the 0.72 s buffer; the second condition stops the loop at the buffer's end if
  // these lengths change.
  for (let i = 0; i < second.length && start + i < out.length; i++) out[start + i]! += second[i]! * 0.9;
  return normalizePeak(out, 0.9);
};
