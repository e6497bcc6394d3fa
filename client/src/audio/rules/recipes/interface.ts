/*
 * Makes the small sounds of menus, items, coins, meals and notices. Each recipe fills one fresh
 * buffer layer by layer and ends in normalizePeak, whose second argument differs between sounds:
 * 0.6 for a click, 0.8 for a craft. Random draws set pitches, start times and counts, and since
 * the layers share one r, the order of the statements is part of the sound.
 */
import { TAU } from "../../../base/numbers";
import { normalizePeak, smallReverb } from "../kit/finish";
import { chirp, type Recipe, smallBell } from "../kit/gestures";
import { filteredNoise, formantVoice, modalBank, noiseBursts, oscillator, pitchDrop } from "../kit/layers";
import { envLin, envSine, newSamples } from "../kit/rate";

/** Panels, belongings, trade and news. */

export const pick: Recipe = (r) => {
  const out = newSamples(0.26);
  noiseBursts(out, r, { n: 6, span: 0.12, len: 0.02, type: "bp", fc: 2200, q: 0.9, amp: 0.4 });
  pitchDrop(out, r, { f0: 140, f1: 80, d: 0.04, amp: 0.3 });
  return normalizePeak(out, 0.8);
};

export const bag: Recipe = (r) => {
  const out = newSamples(0.45);
  // The pitch function below uses up draws while the voice is being made, so the bursts and the
  // clasp after it depend on how often it is called. Moving this layer changes them too.
  formantVoice(out, r, {
    dur: 0.25,
    f0: () => 38 + 15 * r(), // a new pitch at every sample: leather rustles, it has no tone
    formants: [
      [900, 4, 1],
      [2000, 5, 0.4],
    ],
    env: envSine(0.05, 0.08),
    rough: 1,
    jitter: 0.3,
    amp: 0.25,
  });
  noiseBursts(out, r, { n: 10, span: 0.3, len: 0.02, type: "bp", fc: 2500, amp: 0.35 });
  // A clasp at 0.2 s: one mode between 2400 and 2700 Hz, one fixed at 6500 Hz, both gone almost at
  // once.
  modalBank(out, r, { t0: 0.2, f: [2400 + 300 * r(), 6500], d: [0.03, 0.02], amp: 0.2 });
  return normalizePeak(out, 0.75);
};

export const page: Recipe = (r) => {
  const w = 15 + 6 * r();
  const out = newSamples(0.36);
  const turn = envSine(0.04, 0.1);
  // Math.abs folds the sine, so the paper flutters at twice w, 30 to 42 times a second. The factor
  // runs from 0.4 to 1 and keeps some rustle between the folds.
  const crease = (t: number) => turn(t) * (0.4 + 0.6 * Math.abs(Math.sin(TAU * w * t)));
  filteredNoise(out, r, { type: "bp", fc: 3000, q: 0.7, dur: 0.3, env: crease, amp: 0.6 });
  filteredNoise(out, r, { type: "hp", fc: 2000, t0: 0.18, dur: 0.05, env: envLin(0.001, 0.01), amp: 0.3 });
  return normalizePeak(out, 0.7);
};

export const coin: Recipe = (r) => {
  // Gives 3, 4 or 5 coins, as r() lies below 1.
  const count = 3 + Math.floor(3 * r());
  const out = newSamples(0.75);
  // Sorted by time so that the index below follows the order of hearing, and later coins are
  // quieter: 0.5, 0.44, 0.38 and so on. That factor stays above zero up to i = 8, so far more
  // coins would need a gentler slope.
  const strikes = Array.from({ length: count }, () => 0.25 * r()).sort((a, b) => a - b);
  strikes.forEach((t0, i) => {
    smallBell(out, r, t0, 0.5 * (1 - 0.12 * i));
  });
  return normalizePeak(out, 0.75);
};

export const click: Recipe = (r) => {
  const a = 900 + 200 * r();
  const out = newSamples(0.07);
  modalBank(out, r, { f: [a, 2.3 * a], d: [0.012, 0.008], amp: 0.6 });
  filteredNoise(out, r, { type: "hp", fc: 3000, dur: 0.01, env: envLin(0.0002, 0.002), amp: 0.3 });
  return normalizePeak(out, 0.6);
};

export const craft: Recipe = (r) => {
  const a = 900 + 300 * r();
  const out = newSamples(0.6);
  pitchDrop(out, r, { f0: 200, f1: 120, d: 0.04, amp: 0.4 });
  modalBank(out, r, { f: [a, 2.6 * a, 4.2 * a], d: [0.18, 0.12, 0.08], amp: 0.5 });
  noiseBursts(out, r, { n: 3, t0: 0.05, span: 0.2, len: 0.02, type: "bp", fc: 2000, amp: 0.2 });
  return normalizePeak(out, 0.8);
};

export const equip: Recipe = (r) => {
  const out = newSamples(0.5);
  // Ten tiny rings scattered over 0.3 s. Each draws its start, then its pitch, then its decay, in
  // the order in which the properties are written.
  for (let ring = 0; ring < 10; ring++)
    modalBank(out, r, { t0: 0.3 * r(), f: [3000 + 2500 * r()], d: [0.015 + 0.01 * r()], amp: 0.25 });
  noiseBursts(out, r, { n: 6, span: 0.25, len: 0.02, type: "bp", fc: 1800, amp: 0.3 });
  pitchDrop(out, r, { f0: 120, f1: 70, d: 0.04, amp: 0.3 });
  return normalizePeak(out, 0.8);
};

export const fail: Recipe = (r) => {
  const out = newSamples(0.4);
  pitchDrop(out, r, { f0: 160, f1: 90, d: 0.06, amp: 0.6 });
  filteredNoise(out, r, { type: "lp", fc: 600, dur: 0.2, env: envLin(0.002, 0.08), amp: 0.4 });
  modalBank(out, r, { f: [300, 450], d: [0.08, 0.05], amp: 0.25 });
  // The same 2:3 pair as above at four fifths of the pitch, 90 ms later. The step down is what
  // says no.
  modalBank(out, r, { t0: 0.09, f: [240, 360], d: [0.1, 0.06], amp: 0.25 });
  return normalizePeak(out, 0.75);
};

/**
 * Multiples of the pitch a in skill. Position ties each one to its entry in the d and a lists
 * there, so all three lists must be edited together.
 */
const GREAT_BELL = [0.5, 1, 1.19, 1.5, 2, 2.5, 2.67, 3, 4];

export const skill: Recipe = (r) => {
  const a = 196 + 50 * r();
  const out = newSamples(2.8);
  // With a = 200 the lowest mode lies at 100 Hz and has the longest decay, 2, while the highest
  // lies at 800 Hz with 0.3. The bell therefore begins bright and ends as a hum.
  modalBank(out, r, {
    f: GREAT_BELL.map((k) => a * k),
    d: [2, 1.6, 1.2, 1, 0.8, 0.6, 0.5, 0.4, 0.3],
    a: [0.4, 0.6, 0.5, 0.35, 0.4, 0.2, 0.25, 0.2, 0.1],
    atk: 0.002,
    amp: 0.45,
  });
  filteredNoise(out, r, { type: "lp", fc: 2500, dur: 0.05, env: envLin(0.0005, 0.01), amp: 0.3 });
  filteredNoise(out, r, { type: "bp", fc: 6000, q: 0.7, dur: 1.6, env: envSine(0.3, 0.5), amp: 0.05 });
  smallReverb(out, 0.3, 1.2);
  return normalizePeak(out, 0.8);
};

export const notify: Recipe = (r) => {
  const a = 880 + 110 * r();
  const out = newSamples(1);
  modalBank(out, r, {
    f: [a, 2 * a, 2.76 * a, 3.5 * a, 5.4 * a],
    d: [0.9, 0.5, 0.4, 0.3, 0.2],
    a: [0.6, 0.3, 0.3, 0.2, 0.1],
    atk: 0.002,
  });
  return normalizePeak(out, 0.6);
};

export const eat: Recipe = (r) => {
  const out = newSamples(0.75);
  // Each bite comes up to 30 ms late and spans 80 ms, so the first is over by 0.11 s, well before
  // the second can start at 0.22 s.
  for (const bite of [0, 0.22, 0.45])
    noiseBursts(out, r, {
      n: 10,
      t0: bite + 0.03 * r(),
      span: 0.08,
      len: 0.006,
      type: "bp",
      fc: 1800,
      q: 0.8,
      amp: 0.5,
    });
  // Shifted to run between 0 and 1, because a bare sine would go negative and flip the noise
  // instead of silencing it. At 4.4 a second it makes about three chews in 0.7 s.
  const chew = (t: number) => 0.5 + 0.5 * Math.sin(TAU * 4.4 * t);
  filteredNoise(out, r, { type: "lp", fc: 300, dur: 0.7, env: chew, amp: 0.15 });
  return normalizePeak(out, 0.8);
};

export const drink: Recipe = (r) => {
  const out = newSamples(1);
  for (const gulp of [0, 0.3, 0.6]) {
    const o = 180 + 40 * r();
    // The pitch climbs by 72% over the gulp: o = 200 ends at 344 Hz.
    oscillator(out, r, { t0: gulp, dur: 0.12, f: (t) => o * (1 + 6 * t), env: envLin(0.005, 0.04), amp: 0.6 });
    filteredNoise(out, r, { type: "lp", fc: 500, t0: gulp, dur: 0.12, env: envLin(0.005, 0.05), amp: 0.3 });
    // A bubble 50 ms into each gulp, at 500 to 800 Hz.
    chirp(out, r, gulp + 0.05, 500 + 300 * r(), 0.02, 0.12);
  }
  return normalizePeak(out, 0.8);
};
