import { type Table, table } from "../../base/table";
import type { FaceParams } from "../kit/head";
import type { Gaze } from "./eyes";
import type { Sculpt } from "./sculpt";

/** Whose face is whose: the shape of the skull's front, and what it says at rest. */

const MAN: FaceParams = {
  jaw: 0.88,
  wide: 0.76,
  brow: 0.07,
  socket: 0.09,
  cheek: 0.045,
  chin: 0.1,
  gaunt: 0.045,
  nose: 0.215,
  noseWide: 0.1,
  lips: 0.04,
  smile: 0.014,
};
const WOMAN: FaceParams = {
  jaw: 0.74,
  wide: 0.76,
  brow: 0.02,
  socket: 0.07,
  cheek: 0.055,
  chin: 0.05,
  gaunt: 0.03,
  nose: 0.17,
  noseLen: 0.94,
  noseWide: 0.08,
  lips: 0.055,
  smile: 0.02,
};
const BRUTE: FaceParams = {
  jaw: 1.08,
  wide: 0.84,
  brow: 0.17,
  socket: 0.11,
  cheek: 0.07,
  chin: 0.08,
  slope: 0.16,
  nose: 0.13,
  noseLen: 0.8,
  noseWide: 0.17,
  lips: 0.05,
  smile: -0.05,
  muzzle: 0.13,
};

/** What age does to any face. The nose grows with it. */
const OLD: FaceParams = {
  noseLen: 1.18,
  chin: 0.15,
  cheek: 0.085,
  gaunt: 0.11,
  socket: 0.12,
  lips: 0.012,
  smile: -0.03,
};

const FACES: Table<FaceParams> = table({
  human: MAN,
  orc: BRUTE,
  boss: BRUTE,
  goblin: {
    jaw: 0.6,
    wide: 0.87,
    brow: 0.11,
    socket: 0.1,
    cheek: 0.1,
    chin: 0.16,
    slope: 0.14,
    nose: 0.44,
    noseLen: 1.25,
    noseWide: 0.11,
    lips: 0.03,
    smile: 0.07,
  },
  zombie: {
    jaw: 0.76,
    wide: 0.76,
    brow: 0.1,
    socket: 0.15,
    cheek: 0.08,
    chin: 0.08,
    gaunt: 0.1,
    nose: 0.08,
    noseWide: 0.08,
    lips: -0.05,
    smile: -0.03,
  },
});

/** What a face says at rest. Lengths in head units. */
export interface Expression extends Gaze {
  /** How deep the inner end of the brow sinks: anger above 0, sorrow below. */
  frown: number;
  /** Thickness of the brows. */
  brow: number;
}

const MILD: Expression = { size: 0.15, upper: 0.42, lower: 0.4, tilt: 0.05, frown: 0.05, brow: 1 };
const GRIM: Expression = { size: 0.16, upper: 0.34, lower: 0.36, tilt: 0.22, frown: 0.36, brow: 1.4 };

const EXPRESSIONS: Table<Expression> = table({
  human: MILD,
  orc: GRIM,
  boss: { ...GRIM, frown: 0.45 },
  goblin: { size: 0.2, upper: 0.32, lower: 0.42, tilt: 0.3, frown: 0.42, brow: 1.2 },
  zombie: { size: 0.15, upper: 0.5, lower: 0.5, tilt: -0.12, frown: -0.18, brow: 0.5 },
});

/** The shape of a body's face. */
export function faceOf({ kind, female, opts, shapes }: Sculpt): FaceParams {
  const own = female && kind === "human" ? WOMAN : (FACES[kind] ?? MAN);
  const aged = opts.old ? { ...own, ...OLD, nose: 1.6 * (own.nose ?? 0.2) } : own;
  // On a coarse head a fine nose would fall between two columns.
  return shapes.detail >= 1 ? aged : { ...aged, noseWide: 1.15 * (own.noseWide ?? 0.1) };
}

export const moodOf = (s: Sculpt): Expression => {
  const mood = EXPRESSIONS[s.kind] ?? MILD;
  if (s.opts.old) return { ...mood, upper: 0.32, frown: 0.22 };
  return s.female && s.kind === "human"
    ? { ...mood, size: 0.165, upper: 0.52, lower: 0.4, tilt: 0.12, frown: 0.01, brow: 0.62 }
    : mood;
};
