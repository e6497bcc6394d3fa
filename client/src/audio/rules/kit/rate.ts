import type { Rng } from "../../../base/random";

/**
 * What every routine of the kit shares: sample buffers, the rate they are rendered at, the generator and the
 * envelopes. The rate is state of this module, so one thread renders one sound at a time.
 */

/** Samples a second, unless a sound asks for another rate. */
export const SYNTH_RATE = 16000;

let rate = SYNTH_RATE;

export const currentRate = (): number => rate;

/** Runs a recipe at a rate of its own. The usual rate is back afterwards, also when the recipe fails. */
export function atRate<T>(samplesPerSecond: number, run: () => T): T {
  rate = samplesPerSecond;
  try {
    return run();
  } finally {
    rate = SYNTH_RATE;
  }
}

/** A gain over the seconds since a layer began. */
export type Envelope = (t: number) => number;

/** The seed and every state of the generator fit 32 bits. */
export const nextState = (state: number): number => (Math.imul(state, 1664525) + 1013904223) >>> 0;

/** Same seed, same sound, on every thread. A seed of 0 counts as 1. */
export function lcgRandom(seed: number): Rng {
  let state = seed >>> 0 || 1;
  return () => {
    state = nextState(state);
    return state / 4294967296;
  };
}

/** The number a name stands for, as a seed. */
export function hashName(name: string): number {
  let hash = 7;
  for (let i = 0; i < name.length; i++) hash = (Math.imul(hash, 31) + name.charCodeAt(i)) >>> 0;
  return hash;
}

/** Rises in a straight line for `a` seconds, then falls to a third every `d` seconds. */
export const envLin =
  (a: number, d: number): Envelope =>
  (t) =>
    t < a ? t / a : Math.exp(-(t - a) / d);

/** As `envLin`, with a soft rise. */
export const envSine =
  (a: number, d: number): Envelope =>
  (t) =>
    t < a ? Math.sin(((t / a) * Math.PI) / 2) ** 2 : Math.exp(-(t - a) / d);

export const newSamples = (seconds: number): Float32Array<ArrayBuffer> => new Float32Array(Math.ceil(seconds * rate));

export const sampleCount = (seconds: number): number => Math.floor(seconds * rate);

export const midiToHz = (note: number): number => 440 * 2 ** ((note - 69) / 12);
