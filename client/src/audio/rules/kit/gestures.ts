import type { Rng } from "../../../base/random";
import { normalizePeak } from "./finish";
import { filteredNoise, modalBank, oscillator } from "./layers";
import { envLin, newSamples } from "./rate";

/** Sounds that several recipes are built around. */

/** How a sound is made: from its generator and the number of its variant, at the current rate. */
export type Recipe = (rng: Rng, variant: number) => Float32Array<ArrayBuffer>;

export interface WhooshOptions {
  dur: number;
  /** Seconds until the weapon passes the ear. */
  pk: number;
  /** Hz at the start, and when it passes. */
  f0: number;
  f1: number;
  dec: number;
  q?: number;
}

/** Something that cuts the air, in a buffer of its own. */
export function whoosh(rng: Rng, { dur, pk, f0, f1, dec, q = 1.1 }: WhooshOptions): Float32Array<ArrayBuffer> {
  const peak = pk * (0.85 + 0.3 * rng());
  const from = f0 * (0.8 + 0.4 * rng());
  const to = f1 * (0.8 + 0.4 * rng());
  const env = (t: number) => (t < peak ? (t / peak) ** 2 : Math.exp(-(t - peak) / dec));
  const out = newSamples(dur);
  const fc = (t: number) => (t < peak ? from + (to - from) * (t / peak) : to * Math.exp(-4 * (t - peak)));
  filteredNoise(out, rng, { type: "bp", fc, q, env });
  filteredNoise(out, rng, { type: "lp", fc: from * 0.8, q: 0.7, env, amp: 0.5 });
  return normalizePeak(out, 0.9);
}

const BELL_PARTIALS = [1, 1.47, 2.09, 2.56, 3.4];

export function smallBell(out: Float32Array, rng: Rng, t0: number, amp: number): void {
  const base = 2100 + 1200 * rng();
  const f = BELL_PARTIALS.map((ratio) => base * ratio * (0.98 + 0.04 * rng()));
  modalBank(out, rng, { t0, f, d: [0.22, 0.16, 0.11, 0.09, 0.06], a: [0.5, 0.4, 0.3, 0.2, 0.15], amp });
  filteredNoise(out, rng, { type: "hp", fc: 4000, t0, dur: 0.01, env: envLin(0.0003, 0.002), amp: amp * 0.5 });
}

/** A bubble or a drop: a short sine that rises to 3.2 times its pitch. */
export function chirp(out: Float32Array, rng: Rng, t0: number, f: number, tau: number, amp: number): void {
  const pitch = (t: number) => f * (1 + 2.2 * Math.min(1, t / (1.5 * tau)));
  oscillator(out, rng, { t0, dur: 4 * tau, f: pitch, env: envLin(0.001, tau), amp });
}

/** A step: a short buffer, filled by `layers` and brought to the loudness that all steps share. */
export const footstepRecipe =
  (layers: (out: Float32Array, rng: Rng) => void, seconds = 0.24): Recipe =>
  (rng) => {
    const out = newSamples(seconds);
    layers(out, rng);
    return normalizePeak(out, 0.9);
  };
