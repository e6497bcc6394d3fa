import { clamp } from "../../base/numbers";
import { midiToHz, nextState } from "./kit/rate";
import { MODES, type ThemeDef } from "./themes";

/** Composes the music: one bar at a time, from a theme and from where the melody has come to. */

/** What the composer remembers from bar to bar. */
export interface ScoreState {
  /** Bars since the theme began. */
  bar: number;
  /** Where the melody stands, as a degree of the scale. */
  lastDeg: number;
  seed: number;
}

export interface MelodyNote {
  /** The eighth of the bar on which it begins. */
  slot: number;
  degree: number;
  beats: number;
}

export interface Bar {
  /** Its place in the theme, from 0. */
  index: number;
  /** The degree on which its chord stands. */
  degree: number;
  /** Bars that a pad begun here lasts; 0 when the last one still sounds. */
  pad: number;
  drone: boolean;
  notes: MelodyNote[];
  drums: number;
}

export const beatOf = ({ bpm }: ThemeDef): number => 60 / bpm;

/** The MIDI note of a degree, which may lie outside 0 to 6. */
export function scaleNote({ root, mode }: ThemeDef, degree: number, octave = 0): number {
  const octaves = Math.floor(degree / 7);
  return root + MODES[mode][degree - 7 * octaves]! + 12 * (octaves + octave);
}

export const pitchOf = (theme: ThemeDef, degree: number, octave = 0): number =>
  midiToHz(scaleNote(theme, degree, octave));

export const chordOf = (theme: ThemeDef, degree: number): number[] =>
  [0, 2, 4].map((up) => pitchOf(theme, degree + up));

/** One draw of the melody's own generator. */
function drawNote(state: Pick<ScoreState, "seed">): number {
  state.seed = nextState(state.seed);
  return state.seed / 4294967296;
}

/** The next bar. The melody walks by small steps and comes back to the chord on the beat. */
export function composeBar(theme: ThemeDef, state: ScoreState, night: boolean): Bar {
  const index = state.bar++;
  const degree = theme.prog[index % 8]!;
  const choir = theme.pad === "choir";
  const bar: Bar = {
    index,
    degree,
    pad: choir ? 1 : index % 2 ? 0 : 2,
    drone: !!theme.drone && index % 4 === 0,
    notes: [],
    drums: night ? 0 : (theme.drums ?? 0),
  };
  if (index % 8 === 7 || (index % 8 === 3 && drawNote(state) < 0.5)) return bar;

  const density = theme.dens * (night ? 0.6 : 1);
  const chord = [degree, degree + 2, degree + 4, degree + 7];
  for (let slot = 0; slot < 8; slot++) {
    const onBeat = slot % 4 === 0;
    if (drawNote(state) > density * (onBeat ? 1.6 : 1)) continue;
    let next = Math.round(state.lastDeg + (drawNote(state) - 0.5) * 4);
    if (onBeat) next = nearest(chord, state.lastDeg);
    state.lastDeg = clamp(next, degree - 3, degree + 9);
    const long = theme.lead === "bell" || theme.lead === "horn" ? 2 : 1;
    bar.notes.push({ slot, degree: state.lastDeg, beats: (drawNote(state) < 0.3 ? 1 : 0.5) * long });
  }
  return bar;
}

/** The first of the tones that lie nearest. */
function nearest(tones: readonly number[], to: number): number {
  let best = tones[0]!;
  for (const tone of tones) if (Math.abs(tone - to) < Math.abs(best - to)) best = tone;
  return best;
}

/** Weights of the eight eighths of a drum bar. */
const FULL = [1, 0, 0.5, 0.6, 1, 0, 0.5, 0.8];
const SPARSE = [1, 0, 0, 0.4, 0.7, 0, 0.3, 0];

export type DrumStyle = "sparse" | "full" | "fills";

export interface DrumHit {
  /** Beats from the bar's beginning. */
  at: number;
  kind: "kick" | "snare" | "fill";
  /** Share of the kind's own loudness. */
  weight: number;
}

export function drumBar(style: DrumStyle, level: number, barNumber: number): DrumHit[] {
  const hits: DrumHit[] = [];
  (style === "sparse" ? SPARSE : FULL).forEach((weight, k) => {
    if (weight) hits.push({ at: k / 2, kind: k % 4 ? "snare" : "kick", weight: weight * level });
  });
  if (style === "fills" && barNumber % 2)
    for (let j = 0; j < 4; j++) hits.push({ at: 3 + j / 4, kind: "fill", weight: 1 });
  return hits;
}
