/*
 * Makes the sounds of gathering work, from axe and pick to rod and water. Each recipe opens a
 * buffer, puts the contact of the tool first, adds what follows from it, such as chips, debris or
 * drops, and ends in normalizePeak. No reverb or saturation is used, so the layers are heard as
 * they were mixed. The shared r makes the order of the layers matter.
 */
import { TAU } from "../../../base/numbers";
import { normalizePeak } from "../kit/finish";
import { chirp, type Recipe } from "../kit/gestures";
import { filteredNoise, modalBank, noiseBursts, pitchDrop } from "../kit/layers";
import { envLin, envSine, newSamples } from "../kit/rate";

/** Felling, mining, digging, skinning and fishing. */

export const chop: Recipe = (r) => {
  const a = 160 + 80 * r();
  const out = newSamples(0.4);
  filteredNoise(out, r, { type: "hp", fc: 3000, dur: 0.01, env: envLin(0.0003, 0.003), amp: 0.9 });
  // Modes of a wooden trunk, with short decays so that it knocks instead of ringing. With a = 200
  // they lie at 200, 420 to 460, 660 and 940 Hz.
  modalBank(out, r, {
    f: [a, a * (2.1 + 0.2 * r()), a * 3.3, a * 4.7],
    d: [0.09, 0.06, 0.04, 0.03],
    a: [1, 0.6, 0.4, 0.25],
    amp: 0.7,
  });
  filteredNoise(out, r, { type: "bp", fc: 1800, q: 1.2, dur: 0.1, env: envLin(0.001, 0.025), amp: 0.6 });
  pitchDrop(out, r, { f0: 110, f1: 60, d: 0.05, amp: 0.4 });
  noiseBursts(out, r, { n: 3, t0: 0.03, span: 0.12, len: 0.006, type: "hp", fc: 3500, amp: 0.15 });
  return normalizePeak(out, 0.95);
};

export const mine: Recipe = (r) => {
  const a = 2600 + 800 * r();
  const out = newSamples(0.6);
  modalBank(out, r, { f: [a, 1.9 * a, 2.8 * a], d: [0.05, 0.03, 0.02], amp: 0.5 });
  filteredNoise(out, r, { type: "bp", fc: 2200, q: 0.8, dur: 0.1, env: envLin(0.0005, 0.03), amp: 0.9 });
  pitchDrop(out, r, { f0: 150, f1: 80, d: 0.05, amp: 0.35 });
  // Debris that starts 80 ms after the blow and trickles on until about 0.45 s, clear of the
  // strike itself.
  noiseBursts(out, r, { n: 6, t0: 0.08, span: 0.37, len: 0.008, type: "bp", fc: 3500, q: 1.5, amp: 0.25, fall: 1.5 });
  filteredNoise(out, r, { type: "lp", fc: 1500, dur: 0.3, env: envLin(0.002, 0.1), amp: 0.2 });
  return normalizePeak(out, 0.95);
};

export const dig: Recipe = (r) => {
  const out = newSamples(0.5);
  noiseBursts(out, r, { n: 14, span: 0.25, len: 0.02, type: "lp", fc: 1400, q: 0.7, amp: 0.5 });
  pitchDrop(out, r, { f0: 90, f1: 50, d: 0.05, amp: 0.4 });
  filteredNoise(out, r, { type: "bp", fc: 1200, q: 1, dur: 0.3, env: envSine(0.03, 0.08), amp: 0.3 });
  return normalizePeak(out, 0.9);
};

export const skin: Recipe = (r) => {
  const out = newSamples(0.55);
  const pull = envSine(0.03, 0.15);
  filteredNoise(out, r, {
    type: "lp",
    fc: (t) => 1500 * Math.exp(-6 * t) + 300,
    q: 3,
    // Tears in 30 small jerks a second, with the level between 0.2 and 1 of the pull.
    env: (t) => pull(t) * (0.6 + 0.4 * Math.sin(TAU * 30 * t)),
    amp: 0.6,
  });
  filteredNoise(out, r, {
    type: "bp",
    // Rises from 3000 to 5100 Hz over 0.3 s while the layer above falls, so the hide seems to
    // part.
    fc: (t) => 3000 + 7000 * t,
    q: 4,
    t0: 0.05,
    dur: 0.3,
    env: envSine(0.05, 0.1),
    amp: 0.3,
  });
  pitchDrop(out, r, { f0: 120, f1: 70, d: 0.04, amp: 0.3 });
  return normalizePeak(out, 0.85);
};

/** The line flies out, and the reel clicks ever more quietly. */
export const castLine: Recipe = (r) => {
  const out = newSamples(0.9);
  filteredNoise(out, r, { type: "bp", fc: (t) => 1500 + 9000 * t, q: 3, dur: 0.3, env: envSine(0.06, 0.07), amp: 0.6 });
  // The step is drawn anew after each click and lies between 20 and 25 ms, so the reel makes about
  // 24 to 29 uneven clicks. Their amp fades from 0.3 to about 0.05 at the end. The step draw comes
  // after the click's own draws, as a for loop updates last.
  for (let c = 0.12; c < 0.7; c += 1 / (40 + 10 * r()))
    modalBank(out, r, { t0: c, f: [3000 + 400 * r()], d: [0.004], amp: 0.3 * Math.exp(-3 * (c - 0.12)) });
  filteredNoise(out, r, { type: "hp", fc: 5000, dur: 0.8, env: envSine(0.1, 0.35), amp: 0.08 });
  return normalizePeak(out, 0.8);
};

export const plop: Recipe = (r) => {
  const out = newSamples(0.4);
  chirp(out, r, 0, 600 + 300 * r(), 0.05, 0.5);
  filteredNoise(out, r, { type: "lp", fc: 2500, dur: 0.2, env: envLin(0.002, 0.06), amp: 0.4 });
  // A smaller bubble 80 to 130 ms later, higher and much quieter than the first.
  chirp(out, r, 0.08 + 0.05 * r(), 1100 + 400 * r(), 0.02, 0.15);
  return normalizePeak(out, 0.8);
};

export const splash: Recipe = (r) => {
  const out = newSamples(1);
  filteredNoise(out, r, { type: "bp", fc: 1200, q: 0.6, dur: 0.6, env: envLin(0.003, 0.2), amp: 0.8 });
  filteredNoise(out, r, { type: "lp", fc: 600, dur: 0.6, env: envLin(0.005, 0.25), amp: 0.5 });
  // Fourteen drops, each drawing start, pitch, length and level in that order. Fixing the level
  // would also shift the draws of every later drop.
  for (let drop = 0; drop < 14; drop++)
    chirp(out, r, 0.6 * r(), 400 + 1200 * r(), 0.03 + 0.04 * r(), 0.15 + 0.15 * r());
  // Starts at 0.4 s, when the main splash is fading, and lets the last water fall back.
  noiseBursts(out, r, { n: 5, t0: 0.4, span: 0.5, len: 0.01, type: "bp", fc: 3000, amp: 0.12 });
  return normalizePeak(out, 0.9);
};
