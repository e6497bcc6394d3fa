/*
 * Supplies the composer with scales and with one theme per area, part written out here and part
 * gathered from the lands' own data. A theme names its mode, and `scaleNote` adds the semitones
 * found under that mode to the theme's `root`; `composeBar` reads the chord degrees, density, pad
 * and drums.
 */
import { table, tableOf } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import type { LeadName, ModeName, PadName, ThemeDef } from "../../data/lands/types";

/** The music of each area, as the player composes from it. */

/** Semitones above the tonic of a scale's seven degrees. */
export const MODES = {
  dorian: [0, 2, 3, 5, 7, 9, 10],
  aeolian: [0, 2, 3, 5, 7, 8, 10],
  phrygian: [0, 1, 3, 5, 7, 8, 10],
  mixolydian: [0, 2, 4, 5, 7, 9, 10],
  harmMinor: [0, 2, 3, 5, 7, 8, 11],
  lydian: [0, 2, 4, 6, 7, 9, 11],
} as const satisfies { readonly [mode in ModeName]: readonly number[] };

/**
 * Passed on as types alone, so modules such as the composer can take `ThemeDef` from beside the
 * themes.
 */
export type { LeadName, PadName, ThemeDef };
/**
 * `Object.assign` lets later sources win, so a land whose music uses a key written here replaces
 * that theme. `composeBar` takes `prog[index % 8]`, so a progression needs eight degrees. In
 * `town`, degree 4 gives the chord degrees 4, 6 and 8, which are MIDI notes 57, 60 and 64: degree
 * 8 wraps to 50 + 2 + 12.
 */
export const THEMES = Object.assign(
  tableOf<ThemeDef>()({
    town: {
      root: 50,
      mode: "mixolydian",
      bpm: 78,
      prog: [0, 3, 4, 0, 5, 3, 4, 4],
      lead: "lute",
      dens: 0.55,
      pad: "warm",
      bright: 1500,
    },
    meadow: {
      root: 52,
      mode: "dorian",
      bpm: 70,
      prog: [0, 6, 3, 0, 4, 3, 6, 0],
      lead: "harp",
      dens: 0.35,
      pad: "warm",
      bright: 1300,
    },
    lake: {
      root: 55,
      mode: "lydian",
      bpm: 62,
      prog: [0, 1, 0, 4, 5, 1, 4, 0],
      lead: "harp",
      dens: 0.3,
      pad: "glass",
      bright: 1700,
    },
    forest: {
      root: 52,
      mode: "aeolian",
      bpm: 66,
      prog: [0, 5, 2, 6, 0, 3, 5, 4],
      lead: "flute",
      dens: 0.3,
      pad: "warm",
      drone: true,
      bright: 1100,
    },
    mountains: {
      root: 45,
      mode: "dorian",
      bpm: 58,
      prog: [0, 0, 6, 6, 3, 3, 4, 4],
      lead: "horn",
      dens: 0.2,
      pad: "dark",
      drone: true,
      bright: 900,
    },
    graveyard: {
      root: 49,
      mode: "phrygian",
      bpm: 54,
      prog: [0, 1, 0, 6, 0, 1, 5, 4],
      lead: "bell",
      dens: 0.18,
      pad: "choir",
      drone: true,
      bright: 800,
    },
    orccamp: {
      root: 45,
      mode: "phrygian",
      bpm: 84,
      prog: [0, 0, 1, 0, 6, 6, 1, 0],
      lead: "horn",
      dens: 0.25,
      pad: "dark",
      drone: true,
      bright: 900,
      drums: 0.35,
    },
    lair: {
      root: 43,
      mode: "harmMinor",
      bpm: 60,
      prog: [0, 5, 1, 4, 0, 5, 6, 4],
      lead: "bell",
      dens: 0.15,
      pad: "choir",
      drone: true,
      bright: 700,
    },
    icelair: {
      root: 43,
      mode: "harmMinor",
      bpm: 60,
      prog: [0, 5, 1, 4, 0, 5, 6, 4],
      lead: "bell",
      dens: 0.15,
      pad: "choir",
      drone: true,
      bright: 900,
    },
  }),
  table<ThemeDef>(ofLands(({ music }) => music)),
);
