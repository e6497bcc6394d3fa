/*
 * Turns an area's figures and the state of the moment into what should sound there. An area name
 * leads to a profile, falling back to the meadow. The loop table turns that profile and the
 * surroundings into steady levels and playback rates, the one-shot table into chances. These
 * functions keep no state, so the same input gives the same result.
 */
import { table, tableOf } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import type { AmbienceProfile } from "../../data/lands/types";

export type { AmbienceProfile };

import type { EffectName } from "./sounds";

/**
 * Profiles from the lands are assigned last and replace an entry of the same name. Left-out
 * figures mostly count as 0, but `insects` counts as 0.5 and `windRate` as 1, so the lairs must
 * state their 0 for insects.
 */
export const AMBIENCE = Object.assign(
  tableOf<AmbienceProfile>()({
    town: { wind: 0.15, birds: 0.6, owl: 0.3, insects: 0.5, anvil: 1 },
    meadow: { wind: 0.3, birds: 0.8, owl: 0.5, insects: 0.8 },
    lake: { wind: 0.25, birds: 0.6, insects: 0.7, water: 0.4, frogs: 1 },
    forest: { wind: 0.35, windRate: 1.1, birds: 1, owl: 1, insects: 0.7 },
    mountains: { wind: 0.8, windRate: 0.9, birds: 0.15, insects: 0.2, hawk: 1 },
    graveyard: { wind: 0.4, owl: 0.6, insects: 0.3, crows: 0.6 },
    orccamp: { wind: 0.3, birds: 0.1, insects: 0.3, fire: 0.6 },
    lair: { wind: 0.4, insects: 0, rumble: 0.6, fire: 1 },
    icelair: { wind: 0.7, windRate: 1.2, insects: 0, rumble: 0.5, fire: 0.4, rev: 0.2 },
  }),
  table<AmbienceProfile>(ofLands(({ sounds }) => sounds)),
);

export const profileOf = (area: string | null): AmbienceProfile => AMBIENCE[area ?? "meadow"] ?? AMBIENCE.meadow;

/** What the ambience knows of the moment. */
export interface Surroundings {
  area: string | null;
  night: boolean;
  /** 0 to 1, from the last look around. */
  waterNear: number;
  fireNear: number;
  /** 0 to 1: how much of the area's own water is heard from here. */
  surf: number;
}

export type LoopKey = "wind" | "water" | "fire" | "insects";

export interface LoopDef {
  readonly key: LoopKey;
  readonly sound: EffectName;
  readonly level: (profile: AmbienceProfile, now: Surroundings) => number;
  readonly rate?: (profile: AmbienceProfile, now: Surroundings) => number;
}

export const LOOPS: readonly LoopDef[] = [
  {
    key: "wind",
    sound: "loop_wind",
    // Mountains at night: 0.8 * 0.32 * 1.15 = 0.294.
    level: ({ wind = 0 }, { night }) => wind * 0.32 * (night ? 1.15 : 1),
    rate: ({ windRate = 1 }) => windRate,
  },
  {
    key: "water",
    sound: "loop_water",
    // The louder source wins instead of adding up: a lake at full surf gives 0.2, but `waterNear`
    // of 0.5 gives 0.3.
    level: ({ water = 0 }, { waterNear, surf }) => Math.max(water * 0.5 * surf, waterNear * 0.6),
  },
  {
    key: "fire",
    sound: "loop_fire",
    level: ({ fire = 0 }, { fireNear }) => Math.max(fire * 0.25, fireNear * 0.7),
  },
  {
    key: "insects",
    sound: "loop_insects",
    // Night and day read different figures. The default of 0.5 is repeated in `ABSENT` of the
    // place sounds, and the two must agree for a blend to start from the right value.
    level: ({ insects = 0.5, daybugs = 0 }, { night }) => (night ? insects * 0.2 : daybugs * 0.12),
    rate: (_, { area }) => (area === "swamp" ? 0.6 : 1),
  },
];

/** A sound that comes now and then. */
export interface OneShot {
  readonly sound: EffectName;
  /** Chance each quarter of a second; 0 draws nothing. */
  readonly chance: (profile: AmbienceProfile, now: Surroundings) => number;
  /** Its volume is 1, or between this and 1. */
  readonly softest?: number;
}

export const ONE_SHOTS: readonly OneShot[] = [
  { sound: "bird", chance: ({ birds = 0 }, { night }) => (night ? 0 : 0.09 * birds), softest: 0.6 },
  { sound: "owl", chance: ({ owl = 0 }, { night }) => (night ? 0.012 * owl : 0) },
  {
    sound: "frog",
    // The area's own figure goes first; without one, near water counts only above 0.25. At night a
    // `waterNear` of 0.5 gives a chance of 0.025.
    chance: ({ frogs = 0 }, { area, night, waterNear }) => {
      const many = frogs || (waterNear > 0.25 ? waterNear : 0);
      return night || area === "swamp" ? 0.05 * many : 0;
    },
    softest: 0.7,
  },
  { sound: "crow", chance: ({ crows = 0 }) => 0.02 * crows },
  { sound: "drip", chance: ({ drip = 0 }) => 0.1 * drip, softest: 0.6 },
  { sound: "rumble", chance: ({ rumble = 0 }) => 0.008 * rumble },
  { sound: "hawk", chance: ({ hawk = 0 }, { night }) => (night ? 0 : 0.008 * hawk) },
  { sound: "anvil", chance: ({ anvil = 0 }, { night }) => (night ? 0 : 0.03 * anvil) },
];
