/*
 * Makes the sounds of bows, spells and special moves. Many are noise whose filter frequency is a
 * function of time, with oscillators, bursts or voices added for body. Falling curves have the
 * form start * exp(-k * t) + floor, where the floor keeps the filter or pitch above zero. Where
 * both are used, saturation precedes reverb, and normalizePeak closes each recipe.
 */
import { TAU } from "../../../base/numbers";
import { normalizePeak, saturate, smallReverb } from "../kit/finish";
import { type Recipe, whoosh } from "../kit/gestures";
import { filteredNoise, formantVoice, noiseBursts, oscillator, pluck } from "../kit/layers";
import { envLin, envSine, newSamples } from "../kit/rate";

/** Bows, spells and special moves. */

export const bow: Recipe = (r) => {
  const out = newSamples(0.45);
  pluck(out, r, { f: 90 + 30 * r(), dur: 0.4, damp: 0.994, amp: 0.8 });
  filteredNoise(out, r, { type: "bp", fc: 1200, q: 1, dur: 0.03, env: envLin(0.0005, 0.01), amp: 0.6 });
  filteredNoise(out, r, {
    type: "bp",
    // The arrow leaves upwards, from 2000 Hz at t = 0 to 4000 Hz at t = 0.2.
    fc: (t) => 2000 + 10000 * t,
    q: 2,
    t0: 0.02,
    dur: 0.2,
    env: envSine(0.03, 0.06),
    amp: 0.3,
  });
  return normalizePeak(out, 0.9);
};

export const cast: Recipe = (r) => {
  const a = 440 + 220 * r();
  const out = newSamples(1.1);
  filteredNoise(out, r, {
    type: "bp",
    // Rises by equal ratios: 300 Hz at t = 0, about 735 Hz at 0.4 and 1800 Hz at 0.8. The Math.min
    // holds 1800 Hz for the last 0.1 s, where the power would go on climbing.
    fc: (t) => 300 * 6 ** Math.min(1, t / 0.8),
    q: 4,
    dur: 0.9,
    env: envSine(0.5, 0.18),
    amp: 0.6,
  });
  for (const [ratio, wobble] of [
    [1, 0.7],
    [1.5, -0.6],
    [2.01, 0.4],
  ] as const) {
    // The wobble is in Hz, not a share of the pitch. With a = 500 the first voice moves 0.7 Hz
    // around 500, while the second, having a negative wobble, moves the opposite way around 750.
    const f = (t: number) => a * ratio + wobble * Math.sin(TAU * 3 * t);
    oscillator(out, r, { dur: 0.95, f, env: envSine(0.4, 0.25), amp: 0.12 });
  }
  oscillator(out, r, { dur: 0.9, f: () => 110, env: envSine(0.3, 0.3), amp: 0.25 });
  smallReverb(out, 0.25);
  return normalizePeak(out, 0.85);
};

export const fizzle: Recipe = (r) => {
  const out = newSamples(0.55);
  filteredNoise(out, r, { type: "lp", fc: (t) => 2000 * Math.exp(-6 * t) + 200, env: envLin(0.005, 0.15), amp: 0.7 });
  filteredNoise(out, r, { type: "bp", fc: 900, q: 3, dur: 0.2, env: envLin(0.002, 0.06), amp: 0.4 });
  return normalizePeak(out, 0.85);
};

export const boom: Recipe = (r) => {
  const out = newSamples(1.9);
  // A sub-bass drop from 63 Hz to about 44 Hz at t = 0.1, and on towards 28 Hz.
  oscillator(out, r, { dur: 1.2, f: (t) => 28 + 35 * Math.exp(-8 * t), env: envLin(0.003, 0.35), amp: 1.2 });
  filteredNoise(out, r, {
    type: "lp",
    fc: (t) => 4000 * Math.exp(-5 * t) + 150,
    q: 0.7,
    dur: 1.6,
    env: envLin(0.002, 0.4),
    amp: 1,
  });
  noiseBursts(out, r, { n: 40, t0: 0.05, span: 1.2, len: 0.004, type: "hp", fc: 2500, amp: 0.35, fall: 2.5 });
  saturate(out, 2);
  smallReverb(out, 0.3, 1.4);
  return normalizePeak(out, 0.95);
};

export const thunder: Recipe = (r) => {
  const w = 3 + 3 * r();
  const out = newSamples(2.6);
  filteredNoise(out, r, { type: "hp", fc: 1500, dur: 0.15, env: envLin(0.0005, 0.03), amp: 1.2 });
  // A second crack 40 ms after the first at half its amp, so that the strike sounds torn.
  filteredNoise(out, r, { type: "hp", fc: 1200, t0: 0.04, dur: 0.15, env: envLin(0.0005, 0.03), amp: 0.6 });
  const roll = envSine(0.15, 0.9);
  filteredNoise(out, r, {
    type: "lp",
    fc: 250,
    t0: 0.05,
    dur: 2.4,
    // ** binds before *, so only the sine is squared. Squaring makes it positive and doubles its
    // rate: the roll swells 6 to 12 times a second between 0.6 and 1 of its envelope.
    env: (t) => roll(t) * (0.6 + 0.4 * Math.sin(TAU * w * t) ** 2),
    amp: 1.3,
  });
  noiseBursts(out, r, { n: 18, t0: 0.02, span: 0.5, len: 0.003, type: "hp", fc: 3000, amp: 0.4, fall: 3 });
  saturate(out, 1.8);
  smallReverb(out, 0.25, 1.4);
  return normalizePeak(out, 0.95);
};

export const zap: Recipe = (r) => {
  const a = 3500 + 1000 * r();
  const out = newSamples(0.5);
  filteredNoise(out, r, {
    type: "bp",
    // With a = 4000 the band falls from 4300 Hz to about 1770 Hz at t = 0.1. The high q makes the
    // noise whistle as it goes.
    fc: (t) => a * Math.exp(-10 * t) + 300,
    q: 8,
    env: envLin(0.001, 0.12),
    amp: 0.9,
  });
  noiseBursts(out, r, { n: 12, span: 0.2, len: 0.003, type: "bp", fc: 3000, q: 2, amp: 0.5, fall: 2 });
  oscillator(out, r, { dur: 0.3, f: (t) => 200 + 1200 * Math.exp(-20 * t), env: envLin(0.001, 0.08), amp: 0.25 });
  return normalizePeak(out, 0.9);
};

export const flame: Recipe = (r) => {
  const out = newSamples(1.4);
  const flare = envSine(0.15, 0.4);
  filteredNoise(out, r, {
    type: "lp",
    // The filter opens and closes with flare, so the fire is brightest when it is fullest: 600 Hz
    // where flare is 0, 2200 Hz where it is 1.
    fc: (t) => 600 + 1600 * flare(t),
    q: 0.8,
    dur: 1.3,
    env: envSine(0.15, 0.5),
    amp: 1,
  });
  noiseBursts(out, r, { n: 30, t0: 0.05, span: 1, len: 0.004, type: "hp", fc: 2200, amp: 0.4, fall: 1.5 });
  saturate(out, 1.5);
  return normalizePeak(out, 0.9);
};

export const heal: Recipe = (r) => {
  // One of three base notes per variant. This needs r() to stay below 1, for an index of 3 would
  // give undefined and turn the pitches into NaN.
  const a = [330, 349, 392][Math.floor(3 * r())]!;
  const out = newSamples(1.8);
  // Ten oscillators, two for each ratio. The offset is added after the multiplication, so every
  // pair lies 2.5 Hz apart and shimmers at the same rate: 328.8 and 331.3 Hz for a = 330. Dividing
  // amp by the ratio softens the high ones.
  for (const ratio of [1, 1.5, 2, 2.52, 3])
    for (const offset of [-1.2, 1.3])
      oscillator(out, r, { dur: 1.6, f: () => a * ratio + offset, env: envSine(0.25, 0.6), amp: 0.1 / ratio });
  filteredNoise(out, r, { type: "bp", fc: 6000, q: 0.7, dur: 1.4, env: envSine(0.3, 0.4), amp: 0.12 });
  smallReverb(out, 0.35);
  return normalizePeak(out, 0.8);
};

export const curse: Recipe = (r) => {
  const out = newSamples(1.5);
  filteredNoise(out, r, {
    type: "bp",
    fc: (t) => 1500 * Math.exp(-2 * t) + 200,
    q: 3,
    dur: 1.3,
    env: envSine(0.15, 0.45),
    amp: 0.6,
  });
  // The two tones stand in a ratio of about 1.414, a tritone, which sounds unresolved. Both waver
  // by 1%, six times a second.
  for (const hz of [110, 155.6]) {
    const f = (t: number) => hz * (1 + 0.01 * Math.sin(TAU * 6 * t));
    oscillator(out, r, { dur: 1.3, f, env: envSine(0.2, 0.5), amp: 0.25 });
  }
  smallReverb(out, 0.3);
  return normalizePeak(out, 0.85);
};

/** A choir of four. */
export const res: Recipe = (r) => {
  const out = newSamples(2.6);
  // An A major chord with its octave on top. The four voices are made in turn from the same r, so
  // reordering the notes changes how each one wavers.
  for (const hz of [220, 277.2, 329.6, 440])
    formantVoice(out, r, {
      dur: 2.2,
      f0: () => hz,
      formants: [
        [700, 6, 1],
        [1150, 7, 0.6],
        [2600, 9, 0.3],
      ],
      env: envSine(0.6, 0.7),
      jitter: 0.01,
      breath: 0.1,
      vib: 0.006,
      amp: 0.25,
    });
  filteredNoise(out, r, { type: "bp", fc: 6000, q: 0.7, dur: 2, env: envSine(0.8, 0.5), amp: 0.08 });
  smallReverb(out, 0.45, 1.3);
  return normalizePeak(out, 0.85);
};

export const dash: Recipe = (r) => {
  // whoosh supplies the buffer here, and the cloth is layered into that same array, so the length
  // follows from dur in this call.
  const out = whoosh(r, { dur: 0.42, pk: 0.08, f0: 320, f1: 1200, dec: 0.1, q: 0.9 });
  const cloth = envSine(0.06, 0.08);
  // A hard switch, not a smooth wave: 20 ms at full level, then 20 ms at 0.3, as cloth slaps in
  // the wind.
  const flap = (t: number) => cloth(t) * (Math.sin(TAU * 25 * t) > 0 ? 1 : 0.3);
  filteredNoise(out, r, { type: "bp", fc: 1500, q: 1, env: flap, amp: 0.2 });
  return normalizePeak(out, 0.9);
};
