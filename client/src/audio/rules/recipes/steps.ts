/*
 * Describes one footstep for each ground, with hooves and moving armour built the same way. Each
 * callback only adds layers to the out it is handed; it neither allocates nor normalises a buffer,
 * which sets these apart from recipes that call newSamples themselves. Most grounds mix a soft low
 * drop for the weight with noise or bursts for the surface, and the balance of the two tells them
 * apart.
 */
import { TAU } from "../../../base/numbers";
import { chirp, footstepRecipe } from "../kit/gestures";
import { filteredNoise, modalBank, noiseBursts, oscillator, pitchDrop } from "../kit/layers";
import { envLin, envSine } from "../kit/rate";

/** Feet on every ground, hooves, and armour that moves with them. */

export const grass = footstepRecipe((out, r) => {
  pitchDrop(out, r, { f0: 70, f1: 50, d: 0.03, amp: 0.25 });
  noiseBursts(out, r, { n: 8, span: 0.08, len: 0.012, type: "bp", fc: 3000, q: 0.6, amp: 0.45 });
  filteredNoise(out, r, { type: "bp", fc: 2000, q: 0.5, dur: 0.15, env: envLin(0.005, 0.05), amp: 0.25 });
});

export const leaves = footstepRecipe((out, r) => {
  pitchDrop(out, r, { f0: 70, f1: 50, d: 0.03, amp: 0.25 });
  noiseBursts(out, r, { n: 8, span: 0.1, len: 0.012, type: "bp", fc: 2600, q: 0.6, amp: 0.45 });
  // Very short, high bursts over the softer ones: the dry crackle that grass lacks.
  noiseBursts(out, r, { n: 5, span: 0.12, len: 0.003, type: "hp", fc: 4000, amp: 0.3 });
});

export const dirt = footstepRecipe((out, r) => {
  pitchDrop(out, r, { f0: 80, f1: 50, d: 0.04, amp: 0.45 });
  filteredNoise(out, r, { type: "bp", fc: 1100, q: 0.6, dur: 0.15, env: envLin(0.003, 0.05), amp: 0.4 });
  noiseBursts(out, r, { n: 3, span: 0.06, len: 0.006, type: "bp", fc: 2500, amp: 0.15 });
});

export const stone = footstepRecipe((out, r) => {
  // Drawn before any layer, so each step has its own pitch, between 450 and 650 Hz.
  const a = 450 + 200 * r();
  filteredNoise(out, r, { type: "hp", fc: 2500, dur: 0.02, env: envLin(0.0003, 0.006), amp: 0.6 });
  modalBank(out, r, { f: [a, 2.2 * a], d: [0.025, 0.015], amp: 0.35 });
  pitchDrop(out, r, { f0: 110, f1: 70, a: 0.001, d: 0.025, amp: 0.3 });
  // The sole scrapes 30 ms after the click of the heel.
  filteredNoise(out, r, { type: "bp", fc: 3000, q: 1, t0: 0.03, dur: 0.1, env: envSine(0.01, 0.03), amp: 0.15 });
});

export const gravel = footstepRecipe((out, r) => {
  pitchDrop(out, r, { f0: 80, f1: 50, d: 0.03, amp: 0.35 });
  // Many short grains in 0.1 s, more than dirt or grass have, so that single pebbles blur into a
  // crunch.
  noiseBursts(out, r, { n: 14, span: 0.1, len: 0.007, type: "bp", fc: 3200, q: 1, amp: 0.45 });
});

export const sand = footstepRecipe((out, r) => {
  filteredNoise(out, r, { type: "lp", fc: 1500, q: 0.7, dur: 0.2, env: envSine(0.02, 0.06), amp: 0.45 });
  noiseBursts(out, r, { n: 6, span: 0.1, len: 0.015, type: "bp", fc: 2500, amp: 0.15 });
  pitchDrop(out, r, { f0: 70, f1: 45, d: 0.03, amp: 0.2 });
});

export const snow = footstepRecipe((out, r) => {
  // The arguments are evaluated once, so all 22 grains of a step share one band between 1600 and
  // 2400 Hz, and the next step gets another.
  noiseBursts(out, r, { n: 22, span: 0.12, len: 0.01, type: "bp", fc: 1600 + 800 * r(), q: 0.7, amp: 0.4 });
  pitchDrop(out, r, { f0: 70, f1: 45, d: 0.03, amp: 0.25 });
  filteredNoise(out, r, { type: "lp", fc: 900, dur: 0.15, env: envSine(0.02, 0.05), amp: 0.2 });
});

export const mud = footstepRecipe((out, r) => {
  const suck = envSine(0.015, 0.06);
  filteredNoise(out, r, {
    type: "lp",
    // The mud closes over the foot: 1450 Hz at t = 0, about 546 Hz at t = 0.1, then towards 250
    // Hz.
    fc: (t) => 1200 * Math.exp(-14 * t) + 250,
    q: 4,
    dur: 0.2,
    // Gurgles 28 times a second between 0.2 and 1 of the envelope.
    env: (t) => suck(t) * (0.6 + 0.4 * Math.sin(TAU * 28 * t)),
    amp: 0.6,
  });
  pitchDrop(out, r, { f0: 70, f1: 45, d: 0.04, amp: 0.4 });
  // The foot pulls free at 0.1 s with a pop that rises from 300 to 780 Hz in 60 ms.
  oscillator(out, r, { t0: 0.1, dur: 0.06, f: (t) => 300 + 8000 * t, env: envLin(0.005, 0.03), amp: 0.15 });
}, 0.28);

export const water = footstepRecipe((out, r) => {
  filteredNoise(out, r, { type: "bp", fc: 1500, q: 0.5, dur: 0.25, env: envLin(0.003, 0.07), amp: 0.5 });
  // Each drop draws its start, pitch and length from left to right, before chirp itself runs.
  // Starts fall within 0.12 s and pitches between 500 and 1200 Hz. Changing the number of drops
  // also shifts the draws of the noise below.
  for (let drop = 0; drop < 4; drop++) chirp(out, r, 0.12 * r(), 500 + 700 * r(), 0.02 + 0.02 * r(), 0.15);
  filteredNoise(out, r, { type: "lp", fc: 500, dur: 0.2, env: envLin(0.003, 0.06), amp: 0.3 });
}, 0.3);

export const hoof = footstepRecipe((out, r) => {
  const a = 600 + 200 * r();
  filteredNoise(out, r, { type: "bp", fc: 1400, q: 1.5, dur: 0.03, env: envLin(0.0005, 0.012), amp: 0.7 });
  modalBank(out, r, { f: [a, 2.3 * a], d: [0.03, 0.02], amp: 0.35 });
  pitchDrop(out, r, { f0: 90, f1: 50, d: 0.05, amp: 0.5 });
  noiseBursts(out, r, { n: 4, t0: 0.01, span: 0.08, len: 0.01, type: "lp", fc: 1500, amp: 0.2 });
}, 0.3);

export const gear = footstepRecipe((out, r) => {
  // Six thin rings between 3500 and 6000 Hz, scattered over 0.12 s. There is no thud or noise
  // here, so gear alone does not sound like a foot on the ground.
  for (let ring = 0; ring < 6; ring++)
    modalBank(out, r, { t0: 0.12 * r(), f: [3500 + 2500 * r()], d: [0.015], amp: 0.25 });
}, 0.2);
