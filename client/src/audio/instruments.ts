import { nativeRandom } from "../base/random";
import type { LeadName, PadName } from "./rules/themes";

/**
 * The instruments of the music. Each plays one note and is gone: its oscillators stop when its envelope ends, and the
 * browser clears up behind them. Times are seconds of the audio clock, pitches Hz.
 */

export interface Studio {
  readonly ctx: BaseAudioContext;
  /** A few seconds of noise, for breath and skins. */
  readonly noise: AudioBuffer;
}

/** Exponential ramps can neither start at 0 nor reach it. */
const SILENT = 0.0001;

interface Shape {
  attack: number;
  peak: number;
  decay: number;
  /** Share of the peak that is held. */
  sustain: number;
  release: number;
  /** Seconds from the beginning until the release, at least. */
  hold: number;
}

/** Schedules a note's loudness and answers when all is over. */
export function envelope(
  { gain }: GainNode,
  t: number,
  { attack, peak, decay, sustain, release, hold }: Shape,
): number {
  const held = Math.max(SILENT, peak * sustain);
  // One and the same number for both moments: were the second a hair earlier, the note would stay at its peak until
  // then, and break off.
  const settled = t + attack + decay;
  const end = Math.max(settled, t + hold);
  gain.value = 0; // a source may begin a sample before the envelope
  gain.setValueAtTime(SILENT, t);
  gain.exponentialRampToValueAtTime(peak, t + attack);
  gain.exponentialRampToValueAtTime(held, settled);
  if (end > settled) gain.setValueAtTime(held, end);
  gain.exponentialRampToValueAtTime(SILENT, end + release);
  return end + release + 0.05;
}

function gainInto(ctx: BaseAudioContext, target: AudioNode | AudioParam, value = 1): GainNode {
  const gain = ctx.createGain();
  gain.gain.value = value;
  gain.connect(target as AudioNode);
  return gain;
}

function filterInto(
  ctx: BaseAudioContext,
  target: AudioNode,
  type: BiquadFilterType,
  hz: number,
  q = 1,
): BiquadFilterNode {
  const filter = ctx.createBiquadFilter();
  filter.type = type;
  filter.frequency.value = hz;
  filter.Q.value = q;
  filter.connect(target);
  return filter;
}

/** One oscillator from `start` to `stop`; detuned by cents. */
function tone(
  target: AudioNode,
  type: OscillatorType,
  hz: number,
  [start, stop]: readonly [number, number],
  cents = 0,
): OscillatorNode {
  const osc = target.context.createOscillator();
  osc.type = type;
  osc.frequency.value = hz;
  osc.detune.value = cents;
  osc.connect(target);
  osc.start(start);
  osc.stop(stop);
  return osc;
}

/** A piece of the studio's noise through a band. */
function breath(
  { ctx, noise }: Studio,
  target: AudioNode,
  hz: number,
  q: number,
  level: number,
  [start, stop]: readonly [number, number],
  latest: number,
): void {
  const source = ctx.createBufferSource();
  source.buffer = noise;
  source.connect(filterInto(ctx, gainInto(ctx, target, level), "bandpass", hz, q));
  source.start(start, nativeRandom() * latest);
  source.stop(stop);
}

interface PadDef {
  readonly peak: number;
  /** Shares of the theme's cutoff. */
  readonly bright: number;
  readonly q: number;
  readonly voices: (target: AudioNode, hz: number, span: readonly [number, number]) => void;
}

const warm: PadDef["voices"] = (target, hz, span) => {
  tone(target, "sawtooth", hz, span, -6);
  tone(target, "triangle", hz, span, 5);
};

const PADS: Record<PadName, PadDef> = {
  warm: { peak: 0.04, bright: 1, q: 0.7, voices: warm },
  dark: { peak: 0.05, bright: 1, q: 0.7, voices: warm },
  glass: {
    peak: 0.04,
    bright: 1.4,
    q: 0.7,
    voices(target, hz, span) {
      tone(target, "sine", hz, span);
      tone(target, "triangle", hz * 2, span, 4);
    },
  },
  choir: {
    peak: 0.04,
    bright: 1,
    q: 6,
    voices(target, hz, span) {
      tone(target, "sawtooth", hz, span, -7);
      tone(target, "sawtooth", hz, span, 6);
    },
  },
};

/** A chord that swells and sinks, and whose brightness sways. */
export function playPad(
  { ctx }: Studio,
  chord: readonly number[],
  time: number,
  length: number,
  kind: PadName,
  cutoff: number,
  bus: AudioNode,
): void {
  const { peak, bright, q, voices } = PADS[kind];
  const gain = gainInto(ctx, bus);
  const shape = { attack: 0.35 * length, peak, decay: 0.1, sustain: 1, release: 0.4 * length, hold: 0.7 * length };
  const span = [time, envelope(gain, time, shape)] as const;
  const mouth = kind === "choir" ? filterInto(ctx, gain, "bandpass", 700, 3) : gain;
  const filter = filterInto(ctx, mouth, "lowpass", cutoff * bright, q);
  tone(gainInto(ctx, filter.frequency, 0.25 * cutoff * bright), "sine", 0.15, span);
  for (const hz of chord) voices(filter, hz, span);
}

type Lead = (studio: Studio, hz: number, time: number, length: number, out: GainNode) => void;

/** A string that loses its brightness within a moment. */
const plucked =
  (peak: number, decay: number, bright: number, overtone: boolean): Lead =>
  ({ ctx }, hz, time, _length, out) => {
    const filter = filterInto(ctx, out, "lowpass", bright);
    filter.frequency.setValueAtTime(bright, time);
    filter.frequency.exponentialRampToValueAtTime(500, time + 0.6);
    const shape = { attack: 0.004, peak, decay, sustain: SILENT, release: 0.05, hold: 0 };
    const span = [time, envelope(out, time, shape)] as const;
    tone(filter, "triangle", hz, span);
    tone(filter, "sawtooth", hz, span, 3);
    if (overtone) tone(filter, "sine", hz * 2, span);
  };

const LEADS: Record<LeadName, Lead> = {
  lute: plucked(0.11, 0.7, 3200, false),
  harp: plucked(0.08, 1.6, 4200, true),
  flute(studio, hz, time, length, out) {
    const { ctx } = studio;
    const shape = { attack: 0.08, peak: 0.06, decay: 0.1, sustain: 0.8, release: 0.25, hold: length };
    const span = [time, envelope(out, time, shape)] as const;
    const filter = filterInto(ctx, out, "lowpass", 2400);
    const pipe = tone(filter, "sine", hz, span);
    tone(filter, "triangle", hz * 2, span);
    tone(gainInto(ctx, pipe.frequency, 0.006 * hz), "sine", 5, [time + 0.15, span[1]]);
    breath(studio, filter, hz * 2, 4, 0.15, span, 2);
  },
  horn({ ctx }, hz, time, length, out) {
    const shape = { attack: 0.18, peak: 0.05, decay: 0.3, sustain: 0.7, release: 0.5, hold: length };
    const span = [time, envelope(out, time, shape)] as const;
    const filter = filterInto(ctx, out, "lowpass", 400);
    filter.frequency.setValueAtTime(400, time);
    filter.frequency.linearRampToValueAtTime(1300, time + 0.3);
    tone(filter, "sawtooth", hz / 2, span, -3);
    tone(filter, "sawtooth", hz / 2, span, 4);
  },
  bell({ ctx }, hz, time, _length, out) {
    const shape = { attack: 0.003, peak: 0.07, decay: 2.5, sustain: SILENT, release: 0.1, hold: 0 };
    const span = [time, envelope(out, time, shape)] as const;
    const depth = gainInto(ctx, tone(out, "sine", hz, span).frequency);
    depth.gain.setValueAtTime(hz * 2, time);
    depth.gain.exponentialRampToValueAtTime(1, time + 1.5);
    tone(depth, "sine", hz * 3.5, span);
  },
};

/** A note of the melody. */
export function playLead(
  studio: Studio,
  instrument: LeadName,
  hz: number,
  time: number,
  length: number,
  bus: AudioNode,
): void {
  LEADS[instrument](studio, hz, time, length, gainInto(studio.ctx, bus));
}

/** The ground under a theme. */
export function playDrone({ ctx }: Studio, hz: number, time: number, length: number, bus: AudioNode): void {
  const gain = gainInto(ctx, bus);
  const shape = { attack: 3, peak: 0.07, decay: 0.5, sustain: 0.8, release: 4, hold: length };
  const span = [time, envelope(gain, time, shape)] as const;
  const filter = filterInto(ctx, gain, "lowpass", 260);
  tone(filter, "sawtooth", hz, span, -4);
  tone(filter, "sine", hz / 2, span);
  tone(filter, "triangle", hz * 1.5, span, 3);
}

/** One note of the driving figure under a fight. */
export function playOstinato({ ctx }: Studio, hz: number, time: number, length: number, bus: AudioNode): void {
  const gain = gainInto(ctx, bus);
  const shape = { attack: 0.006, peak: 0.05, decay: 0.6 * length, sustain: 0.3, release: 0.06, hold: 0.5 * length };
  const span = [time, envelope(gain, time, shape)] as const;
  const filter = filterInto(ctx, gain, "lowpass", 1800);
  filter.frequency.setValueAtTime(1800, time);
  filter.frequency.exponentialRampToValueAtTime(300, time + length);
  tone(filter, "sawtooth", hz, span, -5);
  tone(filter, "sawtooth", hz, span, 5);
}

export interface DrumDef {
  /** The skin falls from one pitch to the other. */
  readonly from: number;
  readonly to: number;
  readonly length: number;
  readonly peak: number;
  /** Centre of its noise. */
  readonly band: number;
}

export const DRUMS = {
  kick: { from: 110, to: 45, length: 0.5, peak: 0.35, band: 180 },
  snare: { from: 220, to: 150, length: 0.12, peak: 0.12, band: 1800 },
  fill: { from: 160, to: 90, length: 0.15, peak: 0.15, band: 600 },
} satisfies Record<string, DrumDef>;

export function playDrum(studio: Studio, drum: DrumDef, weight: number, time: number, bus: AudioNode): void {
  const { from, to, length, peak, band } = drum;
  const gain = gainInto(studio.ctx, bus);
  const shape = { attack: 0.003, peak: peak * weight, decay: length, sustain: SILENT, release: 0.02, hold: 0 };
  const span = [time, envelope(gain, time, shape)] as const;
  const skin = tone(gain, "sine", from, span);
  skin.frequency.setValueAtTime(from, time);
  skin.frequency.exponentialRampToValueAtTime(to, time + 0.8 * length);
  breath(studio, gain, band, 1, 0.6, span, 3);
}
