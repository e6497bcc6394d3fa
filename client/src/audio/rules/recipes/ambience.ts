/*
 * Renders each sound from a seeded generator into a fresh buffer: layers are added, some sounds
 * get a room, and the peak is set last, since the earlier steps change it. One-shots end in a
 * short fade. Loops must not, so they are only scaled, three of them after their surplus end is
 * blended into their beginning. Every draw moves the generator on, so adding or reordering draws
 * changes whatever is rendered after them.
 */
import { TAU } from "../../../base/numbers";
import type { Rng } from "../../../base/random";
import { loopCrossfade, normalizePeak, onePoleLowpass, scalePeak, smallReverb } from "../kit/finish";
import { chirp, type Recipe } from "../kit/gestures";
import { filteredNoise, formantVoice, modalBank, noiseBursts, oscillator, pitchDrop } from "../kit/layers";
import { envLin, envSine, newSamples } from "../kit/rate";

/** What is heard of the country: animals, drops, a far smith, and the four loops under it all. */

type Song = (out: Float32Array, r: Rng, pitch: number) => void;

/**
 * 8 to 13 notes, one every 0.06 s and 0.05 s long. The wobble restarts with each note, as `t`
 * counts from the layer's start.
 */
const trill: Song = (out, r, o) => {
  const notes = 8 + Math.floor(6 * r());
  const f = (t: number) => o * (1 + 0.25 * Math.sin(TAU * 25 * t));
  for (let j = 0; j < notes; j++)
    oscillator(out, r, { t0: 0.06 * j, dur: 0.05, f, env: envLin(0.003, 0.018), amp: 0.5 * (1 - (0.5 * j) / notes) });
};

/**
 * The second note is 10 to 30 percent lower and starts 0.05 s after the first has ended.
 */
const twoNotes: Song = (out, r, o) => {
  const second = o * (0.7 + 0.2 * r());
  oscillator(out, r, { dur: 0.25, f: (t) => o * (1 + 0.1 * t), env: envSine(0.03, 0.08), amp: 0.5 });
  oscillator(out, r, { t0: 0.3, dur: 0.35, f: (t) => second * (1 - 0.15 * t), env: envSine(0.03, 0.12), amp: 0.5 });
};

const warble: Song = (out, r, o) => {
  const w = 8 + 6 * r();
  const breath = envSine(0.08, 0.35);
  oscillator(out, r, {
    dur: 0.9,
    f: (t) => o + 600 * Math.sin(TAU * w * t) + 400 * Math.sin(TAU * 2.3 * t),
    // Chops the song 11 times a second: open for about 60 percent of each wave, at a tenth of the
    // gain otherwise.
    env: (t) => breath(t) * (Math.sin(TAU * 11 * t) > -0.3 ? 1 : 0.1),
    amp: 0.4,
  });
};

const SONGS = [trill, twoNotes, warble];

/** The only sound whose variants are different in kind. */
export const bird: Recipe = (r, variant) => {
  // At most 4100 Hz. The songs swing up to about 1000 Hz above that, still below the 8000 Hz that
  // the usual rate can carry.
  const pitch = 2600 + 1500 * r();
  const out = newSamples(1.1);
  // Variant 4 sings `twoNotes`. The number should be whole and not negative, or the index may find
  // no song.
  SONGS[variant % SONGS.length]!(out, r, pitch);
  return normalizePeak(out, 0.7);
};

export const owl: Recipe = (r) => {
  const a = 360 + 50 * r();
  // The second call ends at 1.05 s; the rest of the buffer holds the tail of the room.
  const out = newSamples(1.7);
  oscillator(out, r, { dur: 0.3, f: (t) => a * (1 - 0.05 * t), env: envSine(0.04, 0.1), amp: 0.5 });
  oscillator(out, r, { t0: 0.45, dur: 0.6, f: (t) => 0.95 * a * (1 - 0.06 * t), env: envSine(0.08, 0.22), amp: 0.5 });
  filteredNoise(out, r, { type: "lp", fc: 600, dur: 1, env: envSine(0.05, 0.3), amp: 0.05 });
  smallReverb(out, 0.3);
  return normalizePeak(out, 0.6);
};

export const crow: Recipe = (r) => {
  // Two or three. The third starts at 0.7 s and ends at 1 s, within the buffer.
  const caws = 2 + Math.floor(2 * r());
  const o = 520 + 80 * r();
  const out = newSamples(1.2);
  for (let j = 0; j < caws; j++)
    formantVoice(out, r, {
      t0: 0.35 * j,
      dur: 0.3,
      f0: (t) => o * (1 - 0.3 * t),
      formants: [
        [1100, 4, 1],
        [1800, 5, 0.6],
        [3000, 6, 0.3],
      ],
      env: envSine(0.02, 0.08),
      rough: 0.9,
      jitter: 0.1,
      breath: 0.3,
      amp: 0.6,
    });
  smallReverb(out, 0.2);
  return normalizePeak(out, 0.6);
};

export const frog: Recipe = (r) => {
  const a = 140 + 80 * r();
  const croaks = 2 + Math.floor(2 * r());
  const out = newSamples(0.8);
  const throat = envSine(0.01, 0.05);
  for (let j = 0; j < croaks; j++)
    formantVoice(out, r, {
      t0: 0.22 * j,
      dur: 0.14,
      f0: () => a,
      formants: [
        [500, 6, 1],
        [1300, 8, 0.4],
      ],
      // The absolute value doubles the 15 waves to 30 pulses a second, about four in a croak.
      env: (t) => throat(t) * Math.abs(Math.sin(TAU * 15 * t)),
      rough: 0.7,
      jitter: 0.02,
      amp: 0.7,
    });
  return normalizePeak(out, 0.6);
};

export const hawk: Recipe = (r) => {
  const out = newSamples(1.4);
  formantVoice(out, r, {
    dur: 1.1,
    // Falls from 1700 Hz to 935 Hz at 1.1 s. The pitch is not drawn, so variants differ only in
    // the voice's own noise and unevenness.
    f0: (t) => 1700 * (1 - (0.45 * t) / 1.1),
    formants: [
      [2200, 3, 1],
      [3500, 4, 0.5],
    ],
    env: envSine(0.05, 0.5),
    rough: 0.6,
    breath: 0.3,
    jitter: 0.03,
  });
  smallReverb(out, 0.35);
  return normalizePeak(out, 0.55);
};

export const drip: Recipe = (r) => {
  const a = 900 + 800 * r();
  const out = newSamples(0.6);
  oscillator(out, r, {
    dur: 0.15,
    // Climbs to 1.6 times the pitch within 0.05 s, then holds.
    f: (t) => a * (1 + 0.6 * Math.min(1, t / 0.05)),
    env: envLin(0.001, 0.05),
    amp: 0.6,
  });
  smallReverb(out, 0.5, 1.2);
  return normalizePeak(out, 0.6);
};

export const rumble: Recipe = (r) => {
  const out = newSamples(2.6);
  filteredNoise(out, r, { type: "lp", fc: 120, q: 0.7, dur: 2.4, env: envSine(0.6, 0.6), amp: 1.4 });
  noiseBursts(out, r, { n: 10, t0: 0.5, span: 1.4, len: 0.01, type: "lp", fc: 1200, amp: 0.15 });
  smallReverb(out, 0.3, 1.3);
  return normalizePeak(out, 0.7);
};

export const anvil: Recipe = (r) => {
  const a = 1300 + 200 * r();
  const out = newSamples(2.2);
  // Both delays are drawn before any strike is rendered.
  const strikes = [0, 0.6 + 0.1 * r(), 1.2 + 0.1 * r()];
  strikes.forEach((t0, j) => {
    // At the usual rate the fourth partial passes the 7520 Hz limit of `modalBank` once `a`
    // exceeds about 1446. It is then left out and draws no phase, which shifts the later draws.
    const f = [a, 2.4 * a, 3.9 * a, 5.2 * a];
    modalBank(out, r, { t0, f, d: [0.6, 0.4, 0.25, 0.15], amp: j === 2 ? 0.3 : 0.5 });
    pitchDrop(out, r, { f0: 150, f1: 90, t0, d: 0.03, amp: 0.3 });
  });
  onePoleLowpass(out, 2500);
  smallReverb(out, 0.25);
  return normalizePeak(out, 0.6);
};

// All that sways in a loop does so in whole waves of its length.

export const wind: Recipe = (r) => {
  const out = newSamples(6.5);
  // `n` must be whole: only then are 0 s and 6 s at the same point of the wave, and the blended
  // ends move alike.
  const wave = (n: number, t: number, shift = 0) => Math.sin((TAU * n * t) / 6 + shift);
  filteredNoise(out, r, {
    type: "bp",
    fc: (t) => 380 + 220 * wave(1, t) + 120 * wave(3, t, 1),
    q: 0.6,
    env: (t) => 0.55 + 0.45 * wave(1, t, 0.5) ** 2,
  });
  filteredNoise(out, r, {
    type: "bp",
    fc: (t) => 900 + 300 * wave(2, t),
    q: 3,
    // The even power keeps the gain from going negative and narrows it to two gusts a loop, at 1.5
    // s and 4.5 s.
    env: (t) => 0.3 * wave(1, t) ** 4,
    amp: 0.4,
  });
  return scalePeak(loopCrossfade(out, 6, 0.5), 0.8);
};

export const shore: Recipe = (r) => {
  const out = newSamples(5.4);
  // One wave lasts 2.5 s, two to the loop; squared, it swells every 1.25 s.
  const swell = (t: number, shift = 0) => Math.sin((Math.PI * t) / 1.25 + shift);
  filteredNoise(out, r, { type: "lp", fc: 520, q: 0.7, env: (t) => 0.45 + 0.55 * swell(t) ** 2 });
  // The shift of 0.6 brings this hiss to its height about 0.24 s before the low swell.
  filteredNoise(out, r, { type: "bp", fc: 1800, q: 0.8, env: (t) => 0.15 * swell(t, 0.6) ** 6, amp: 0.6 });
  // A drop near 5 s lasts at most 0.2 s more, inside the 0.4 s that the cross-fade carries over to
  // the beginning.
  for (let drop = 0; drop < 18; drop++) chirp(out, r, 5 * r(), 500 + 900 * r(), 0.02 + 0.03 * r(), 0.08 + 0.08 * r());
  return scalePeak(loopCrossfade(out, 5, 0.4), 0.8);
};

export const campfire: Recipe = (r) => {
  const out = newSamples(4.3);
  // 0.75 waves a second make three whole ones in the 4 s loop.
  filteredNoise(out, r, { type: "lp", fc: 260, q: 0.8, env: (t) => 0.7 + 0.3 * Math.sin(TAU * 0.75 * t), amp: 0.6 });
  noiseBursts(out, r, { n: 60, span: 4, len: 0.004, type: "hp", fc: 2000, amp: 0.5 });
  for (let crack = 0; crack < 8; crack++) modalBank(out, r, { t0: 4 * r(), f: [600 + 600 * r()], d: [0.01], amp: 0.5 });
  return scalePeak(loopCrossfade(out, 4, 0.3), 0.8);
};

/** No cross-fade: the last call ends before the loop does. */
export const insects: Recipe = (r) => {
  const out = newSamples(4);
  for (const pulses of [3, 4, 3]) {
    const pitch = 4300 + 500 * r();
    const period = 0.5 + 0.4 * r();
    const level = 0.3 + 0.3 * r();
    // The latest pulse starts before 3.89 s and lasts 0.02 s, so none is cut at the seam.
    for (let c = period * r(); c < 3.8; c += period * (0.9 + 0.2 * r()))
      for (let m = 0; m < pulses; m++)
        oscillator(out, r, { t0: c + 0.03 * m, dur: 0.02, f: () => pitch, env: envLin(0.002, 0.007), amp: level });
  }
  filteredNoise(out, r, { type: "bp", fc: 4500, q: 8, env: (t) => 0.5 + 0.5 * Math.sin((TAU * t) / 4), amp: 0.08 });
  return scalePeak(out, 0.7);
};
