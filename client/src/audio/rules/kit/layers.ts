import { TAU } from "../../../base/numbers";
import type { Rng } from "../../../base/random";
import { currentRate, type Envelope, envLin, sampleCount } from "./rate";

/**
 * The layers that sounds are mixed from. Each adds to a buffer and never writes past its end. Times are seconds:
 * `t0` from the buffer's start, `t` from the layer's own start.
 */

export type FilterType = "lp" | "hp" | "bp";

type Curve = (t: number) => number;

/** A second-order filter, already divided by its a0. */
export interface Biquad {
  readonly b0: number;
  readonly b1: number;
  readonly b2: number;
  readonly a1: number;
  readonly a2: number;
}

export function biquadCoefficients(type: FilterType, fc: number, q: number): Biquad {
  const rate = currentRate();
  const w = (TAU * Math.min(Math.max(fc, 20), 0.45 * rate)) / rate;
  const c = Math.cos(w);
  const alpha = Math.sin(w) / (2 * q);
  const a0 = 1 + alpha;
  const a1 = (-2 * c) / a0;
  const a2 = (1 - alpha) / a0;
  if (type === "bp") return { b0: alpha / a0, b1: 0, b2: -alpha / a0, a1, a2 };
  const edge = (type === "lp" ? 1 - c : 1 + c) / a0;
  return { b0: edge / 2, b1: type === "lp" ? edge : -edge, b2: edge / 2, a1, a2 };
}

/** Seconds in which a layer fades that stops before its buffer does: cut off at once, it would tick. */
const LAYER_FADE = 0.005;

/** How many of the last samples of a span fade out. */
const fadeOf = (start: number, length: number, total: number): number =>
  start + length < total ? Math.min(sampleCount(LAYER_FADE), length >> 3) : 0;

/** Samples from `start` that a layer fills. */
const spanOf = (total: number, start: number, seconds?: number): number =>
  Math.max(0, Math.min(total - start, seconds === undefined ? total : sampleCount(seconds)));

export interface NoiseOptions {
  t0?: number;
  /** To the buffer's end when absent. */
  dur?: number;
  /** Cutoff or centre in Hz. A curve is followed in steps of 16 samples. */
  fc: number | Curve;
  type: FilterType;
  q?: number;
  env?: Envelope;
  amp?: number;
  /** Filtered in place of white noise. */
  src?: Float32Array;
}

const STEADY: Envelope = () => 1;

/** White noise, or a given source, through one filter. */
export function filteredNoise(out: Float32Array, rng: Rng, options: NoiseOptions): void {
  const { t0 = 0, dur, fc, type, q = 0.8, env = STEADY, amp = 1, src } = options;
  const rate = currentRate();
  const start = sampleCount(t0);
  const length = spanOf(out.length, start, dur);
  const fade = fadeOf(start, length, out.length);
  const moving = typeof fc === "function";
  let { b0, b1, b2, a1, a2 } = biquadCoefficients(type, moving ? fc(0) : fc, q);
  let x1 = 0;
  let x2 = 0;
  let y1 = 0;
  let y2 = 0;
  for (let m = 0; m < length; m++) {
    const t = m / rate;
    if (moving && (m & 15) === 0) ({ b0, b1, b2, a1, a2 } = biquadCoefficients(type, fc(t), q));
    const x = src ? (src[m] ?? 0) : 2 * rng() - 1;
    const y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
    x2 = x1;
    x1 = x;
    y2 = y1;
    y1 = y;
    // The envelope comes after the noise: some envelopes draw too.
    let gain = amp * env(t);
    const left = length - 1 - m;
    if (left < fade) gain *= left / fade;
    out[start + m]! += y * gain;
  }
}

export interface ModalOptions {
  t0?: number;
  /** Partials in Hz. Those near or above half the rate, or at 0, are left out and draw nothing. */
  f: readonly number[];
  /** Their decay in seconds; the last holds for the rest. */
  d: readonly number[];
  /** Their loudness; 1 when absent. */
  a?: readonly number[];
  amp?: number;
  /** Seconds to full loudness. */
  atk?: number;
}

/** A struck body: sines that die away one by one. */
export function modalBank(out: Float32Array, rng: Rng, options: ModalOptions): void {
  const { t0 = 0, f, d, a, amp = 1, atk = 0.0008 } = options;
  const rate = currentRate();
  const start = sampleCount(t0);
  const attack = Math.max(1, sampleCount(atk));
  for (let i = 0; i < f.length; i++) {
    const hz = f[i]!;
    if (hz >= 0.47 * rate || hz <= 0) continue;
    const decay = d[i] ?? d[d.length - 1]!;
    const phase = TAU * rng();
    const w = (TAU * hz) / rate;
    const turn = 2 * Math.cos(w);
    const loss = Math.exp(-1 / (decay * rate));
    const length = Math.min(out.length - start, Math.ceil(decay * rate * 7));
    let level = (a?.[i] ?? 1) * amp;
    let y = Math.sin(phase);
    let before = Math.sin(phase - w);
    for (let m = 0; m < length; m++) {
      out[start + m]! += y * level * (m < attack ? m / attack : 1);
      const next = turn * y - before;
      before = y;
      y = next;
      level *= loss;
    }
  }
}

export interface OscillatorOptions {
  t0?: number;
  dur: number;
  /** Its pitch in Hz. */
  f: Curve;
  env?: Envelope;
  amp?: number;
}

/** One sine that may glide. */
export function oscillator(out: Float32Array, rng: Rng, options: OscillatorOptions): void {
  const { t0 = 0, dur, f, env = STEADY, amp = 1 } = options;
  const rate = currentRate();
  const start = sampleCount(t0);
  const length = spanOf(out.length, start, dur);
  const fade = fadeOf(start, length, out.length);
  let phase = rng();
  for (let m = 0; m < length; m++) {
    const t = m / rate;
    phase += f(t) / rate;
    phase -= Math.floor(phase);
    let gain = amp * env(t);
    const left = length - 1 - m;
    if (left < fade) gain *= left / fade;
    out[start + m]! += Math.sin(TAU * phase) * gain;
  }
}

export interface DropOptions {
  f0: number;
  f1: number;
  t0?: number;
  /** Attack in seconds. */
  a?: number;
  d: number;
  amp: number;
}

/** A thump whose pitch falls from `f0` to `f1`. */
export function pitchDrop(out: Float32Array, rng: Rng, options: DropOptions): void {
  const { f0, f1, t0 = 0, a = 0.002, d, amp } = options;
  oscillator(out, rng, { t0, dur: 0.4, f: (t) => f1 + (f0 - f1) * Math.exp(-30 * t), env: envLin(a, d), amp });
}

export interface BurstOptions {
  n: number;
  t0?: number;
  /** Seconds over which the clicks are strewn. */
  span?: number;
  /** Seconds in which a click dies away. */
  len?: number;
  fc: number;
  type?: FilterType;
  q?: number;
  amp?: number;
  /** Later clicks are quieter by e to the power of this. */
  fall?: number;
}

/** Grit, splinters, rustling: short clicks of noise. */
export function noiseBursts(out: Float32Array, rng: Rng, options: BurstOptions): void {
  const { n, t0 = 0, span = 0, len = 0.01, fc, type = "bp", q = 1, amp = 1, fall } = options;
  for (let o = 0; o < n; o++) {
    const start = t0 + span * rng();
    const length = len * (0.6 + 0.8 * rng());
    const cutoff = fc * (0.75 + 0.5 * rng());
    const quieter = fall ? Math.exp((-o / Math.max(1, n - 1)) * fall) : 1;
    const level = amp * (0.4 + 0.6 * rng()) * quieter;
    filteredNoise(out, rng, {
      t0: start,
      dur: 5 * length,
      type,
      q,
      fc: cutoff,
      env: envLin(0.0004, length),
      amp: level,
    });
  }
}

export interface VoiceOptions {
  t0?: number;
  dur: number;
  /** Pitch of the throat in Hz. */
  f0: Curve;
  /** Resonances of the mouth: centre in Hz, sharpness, loudness. */
  formants: readonly (readonly [hz: number, q: number, gain: number])[];
  env?: Envelope;
  /** Share of the pitch by which it trembles. */
  vib?: number;
  /** 0 to 1: how uneven the periods are, how uneven their loudness, and how much of it is breath. */
  jitter?: number;
  rough?: number;
  breath?: number;
  amp?: number;
}

/** A throat and a mouth. */
export function formantVoice(out: Float32Array, rng: Rng, options: VoiceOptions): void {
  const { t0 = 0, dur, f0, formants, env = STEADY, vib = 0, jitter = 0, rough = 0, breath = 0, amp = 1 } = options;
  const rate = currentRate();
  const source = new Float32Array(spanOf(out.length, sampleCount(t0), dur));
  let phase = 0;
  let period = 1;
  let level = 1;
  for (let m = 0; m < source.length; m++) {
    const t = m / rate;
    phase += (f0(t) * period * (1 + vib * Math.sin(TAU * 5.2 * t))) / rate;
    if (phase >= 1) {
      phase -= 1;
      period = 1 + (rng() - 0.5) * 2 * jitter;
      level = 1 - rough * rng();
    }
    source[m] = ((1 - 2 * phase) * level * (1 - breath) + (2 * rng() - 1) * breath) * env(t);
  }
  const mouth = new Float32Array(out.length);
  for (const [fc, q, gain] of formants)
    filteredNoise(mouth, rng, { t0, dur, type: "bp", fc, q, src: source, amp: gain * amp * 2.2 });
  for (let i = 0; i < out.length; i++) out[i]! += mouth[i]!;
}

export interface PluckOptions {
  t0?: number;
  f: number;
  dur: number;
  /** Just below 1: how slowly the string comes to rest. */
  damp: number;
  amp: number;
}

/** A plucked string: a loop of noise that grows duller with every round. */
export function pluck(out: Float32Array, rng: Rng, options: PluckOptions): void {
  const { t0 = 0, f, dur, damp, amp } = options;
  const line = new Float32Array(Math.max(2, Math.round(currentRate() / f)));
  for (let i = 0; i < line.length; i++) line[i] = 2 * rng() - 1;
  const start = sampleCount(t0);
  const length = spanOf(out.length, start, dur);
  const fade = fadeOf(start, length, out.length);
  let at = 0;
  for (let m = 0; m < length; m++) {
    const next = at + 1 === line.length ? 0 : at + 1;
    const y = line[at]!;
    const left = length - 1 - m;
    out[start + m]! += y * amp * (left < fade ? left / fade : 1);
    line[at] = (y + line[next]!) * 0.5 * damp;
    at = next;
  }
}
