import { clamp01, lerp, smoothstep, TAU } from "../../base/numbers";
import { table, tableOf } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import type { Triple } from "../../data/lands/types";
import { distTo } from "../../world/terrain/regions/shared";
import { VARGA_POINTS, VARGA_WALL_R } from "../../world/terrain/regions/varga";
import { linearRgb, type Rgb } from "./light";
import { applyMoods, hslInto, UNDERGROUND, type Underground } from "./sky-moods";

/**
 * The rule of the day: hour, place and the player's condition in; colours, distances and strengths out.
 * Colours are linear RGB, as the renderer mixes them. Nothing is allocated: the answer is written into `out`.
 */

/** A whole day passes in so many seconds of play. */
export const DAY_SECONDS = 720;

export interface SkyInput {
  /** 0 midnight, 0.5 noon. */
  dayTime: number;
  /** Ambience area, as `areaAt` names it. */
  area: string;
  /** Where the player stands, in world metres. */
  x: number;
  z: number;
  ghost: boolean;
  nightSight: boolean;
  /** A torch burns in the player's hand. */
  torch: boolean;
  /** Whether the player has a light of his own: not on quality "baixo", where the scene's lights make up for it. */
  heroLight: boolean;
  /** Steady seconds, for the flicker. */
  time: number;
}

export interface SkyValues {
  /** Daylight, 0 to 1, and the same with night sight. */
  day: number;
  bright: number;
  /** Flicker of the torch about 0.88, or 0 without one. */
  flicker: number;
  /** Colour that background and fog move toward; at once when `sudden`. */
  sky: Rgb;
  sudden: boolean;
  fogNear: number;
  fogFar: number;
  sun: number;
  sunColor: Rgb;
  /** Where the sun stands, from the player. */
  sunOffset: Rgb;
  hemi: number;
  hemiColor: Rgb;
  /** Strength of the environment's light. */
  env: number;
  /** Strength of the player's own light. */
  hero: number;
  heroColor: Rgb;
  /** Rim light on people and beasts. */
  rim: number;
  /** Factor on every lamp and fire of the world. */
  lamps: number;
  /** Light on the water. */
  water: number;
  /** How much the picture has of an open day's brightness, 0 to 1: neither at night nor underground, nor for a ghost. */
  open: number;
  /** How far the eye opens for land that is dark by day: lifts what is neither black nor white. Below 0 it closes. */
  lift: number;
  /** How golden the low sun makes the picture, 0 to 1. */
  gold: number;
  /** Colour factors for the last pass of the picture. */
  tint: Rgb;
}

export const makeSkyValues = (): SkyValues => ({
  day: 1,
  bright: 1,
  flicker: 0,
  sky: [0, 0, 0],
  sudden: false,
  fogNear: 28,
  fogFar: 95,
  sun: 0,
  sunColor: [1, 1, 1],
  sunOffset: [18, 42, 22],
  hemi: 0,
  hemiColor: [1, 1, 1],
  env: 0,
  hero: 0,
  heroColor: [1, 1, 1],
  rim: 0,
  lamps: 1,
  water: 1,
  open: 1,
  lift: 0,
  gold: 0,
  tint: [1, 1, 1],
});

const OPEN_SKY = linearRgb(0x8a9098);
const SKY = table<Rgb>(
  Object.entries({
    ilha: 0x5a666c,
    brenhas: 0x262e22,
    desfiladeiro: 0x7a5442,
    coast: 0x566066,
    grutas: 0x040809,
    swamp: 0x323c30,
    ice: 0xaab6c4,
    icelair: 0x8a96a8,
    ash: 0x4a4440,
    dungeon: 0x06070a,
    graveyard: 0x3a3e55,
    orccamp: 0x6a4434,
    forest: 0x4c5c4a,
    mountains: 0x7a7c80,
    lake: 0x6a8090,
  }).map(([area, color]) => [area, linearRgb(color)] as const),
);

const FOG = tableOf<number>()({
  graveyard: 0.55,
  forest: 0.8,
  coast: 0.72,
  ilha: 0.72,
  brenhas: 0.6,
  desfiladeiro: 0.88,
});

const LIFT = table<number>(ofLands(({ light }) => light.lift));

/** The city of Varga has no straw: its streets are dark earth. */
const inTheCity = ({ area, x, z }: SkyInput): number =>
  area === "varga" ? smoothstep(VARGA_WALL_R + 6, VARGA_WALL_R - 10, distTo(x, z, VARGA_POINTS.praca)) : 0;
const CITY_LIFT = 0.05;

/** What a noon's sun has in open land. Where the air dims it, the eye makes up for half; from glare it shrinks. */
const NOON_SUN = 2.95;
const LEAST_LIFT = -0.45;

const NO_TINT: Rgb = [1, 1, 1];
const NIGHT_TINT: Rgb = [0.88, 0.94, 1.12];
const TINT = table<Triple>([
  ["graveyard", [0.86, 0.9, 1.1]],
  ["orccamp", [1.08, 0.94, 0.84]],
  ["forest", [0.96, 1.03, 0.94]],
  ...ofLands(({ light }) => light.tint),
]);

const NIGHT = linearRgb(0x10141f);
const NIGHT_GRAVES = linearRgb(0x141626);
const DUSK = linearRgb(0x9a6a50);
const SIGHT_SKY = linearRgb(0x5a6a88);
const MOON = linearRgb(0x8aa2e0);
const HEMI_DAY = linearRgb(0xb8c8e0);
const HEMI_SIGHT = linearRgb(0x8a9ac8);
const HEMI_NIGHT = linearRgb(0x4a5a90);
const HEMI_NIGHT_PLAIN = linearRgb(0x6c7aa8);
const HERO = linearRgb(0xffc890);
const HERO_GHOST = linearRgb(0x8ab8ff);
const TORCH = linearRgb(0xffa75a);
const TORCH_PLAIN = linearRgb(0xc49468);

function set(out: Rgb, from: Triple): void {
  out[0] = from[0];
  out[1] = from[1];
  out[2] = from[2];
}

function blend(out: Rgb, toward: Rgb, k: number): void {
  out[0] = lerp(out[0], toward[0], k);
  out[1] = lerp(out[1], toward[1], k);
  out[2] = lerp(out[2], toward[2], k);
}

/** Daylight from 0 to 1 at an hour of the day. */
export const daylight = (dayTime: number): number => clamp01((-Math.cos(TAU * dayTime) + 0.12) / 0.45);

export function skyValues(input: SkyInput, out: SkyValues): SkyValues {
  const { area, ghost, nightSight: sight, torch, heroLight } = input;
  // Under the earth it is always one hour.
  const dayTime = UNDERGROUND[area] ? 0.5 : input.dayTime;
  const height = -Math.cos(TAU * dayTime);
  const day = daylight(dayTime);
  const dark = 1 - day;
  const dusk = clamp01(1 - Math.abs(height) / 0.28);
  const bright = sight ? Math.max(day, 0.62) : day;
  const t = input.time;
  const flicker = torch
    ? 0.88 + 0.05 * Math.sin(9.1 * t) + 0.04 * Math.sin(23.7 * t + 1.3) + 0.03 * Math.sin(3.9 * t)
    : 0;
  out.day = day;
  out.bright = bright;
  out.flicker = flicker;

  set(out.sky, area === "graveyard" ? NIGHT_GRAVES : NIGHT);
  blend(out.sky, SKY[area] ?? OPEN_SKY, bright);
  blend(out.sky, DUSK, 0.35 * dusk);
  if (sight && day < 0.62) blend(out.sky, SIGHT_SKY, 0.35 * dark);
  out.sudden = false;
  const fog = FOG[area] ?? 1;
  out.fogNear = ghost ? 14 : (28 + 18 * bright) * fog;
  out.fogFar = ghost ? 60 : (95 + 55 * bright) * fog;

  out.sun = 0.95 + 2 * bright;
  if (day > 0.05) hslInto(out.sunColor, 0.09, 0.35 + 0.4 * dusk, 0.62 + 0.18 * day);
  else set(out.sunColor, MOON);
  out.sunOffset[0] = 25 * Math.sin(TAU * dayTime) + 18;
  out.rim = 0.3 + 0.5 * dark;
  out.hemi = 0.7 + 0.2 * bright + (sight ? 0.4 * dark : 0);
  set(out.hemiColor, day > 0.3 ? HEMI_DAY : sight ? HEMI_SIGHT : HEMI_NIGHT);
  out.env = 0.28 + 0.32 * bright;
  out.lamps = 0.55 + dark;
  out.water = 0.25 + 0.75 * bright;
  out.open = ghost || UNDERGROUND[area] ? 0 : day;
  out.gold = ghost || UNDERGROUND[area] ? 0 : clamp01(1 - Math.abs(height - 0.08) / 0.24);

  out.hero = 16 * dark + (area === "graveyard" ? 4 : 0) + 1.5;
  set(out.heroColor, ghost ? HERO_GHOST : HERO);
  if (torch) {
    out.hero = Math.max(out.hero, 4 + 18 * dark) * flicker;
    set(out.heroColor, TORCH);
  }
  if (!heroLight) {
    out.hemi += 4.2 * dark + (sight ? 4.5 * dark : 0);
    if (day <= 0.3 && !sight) set(out.hemiColor, HEMI_NIGHT_PLAIN);
    out.sun += 0.9 * dark;
    if (torch) {
      out.hemi += 1.4 * dark * flicker;
      out.fogFar += 25 * dark;
    }
  }

  const below = UNDERGROUND[area];
  if (below) underground(below, input, out);

  set(out.tint, below?.tint ?? TINT[area] ?? NO_TINT);
  if (!below?.tint) blend(out.tint, NIGHT_TINT, dark);
  applyMoods(area, input.x, input.z, ghost, out);
  const dimmed = 1 - out.sun / NOON_SUN;
  const eye = lerp(LIFT[area] ?? 0, CITY_LIFT, inTheCity(input)) + (dimmed > 0 ? 0.5 : 2.5) * dimmed;
  out.lift = out.open * Math.max(LEAST_LIFT, eye) + (heroLight ? 0.3 * out.gold : 0);
  return out;
}

function underground(place: Underground, { ghost, nightSight: sight, torch, heroLight }: SkyInput, out: SkyValues) {
  set(out.sky, place.fog);
  out.sudden = true;
  out.lamps = 1.55;
  out.fogNear = ghost ? place.ghostNear : place.near;
  out.fogFar = ghost ? place.ghostFar : place.far + (torch ? 12 : 0) + (sight ? 16 : 0);
  out.sun = place.sun;
  if (place.sunColor) set(out.sunColor, place.sunColor);
  out.hemi = place.hemi;
  set(out.hemiColor, place.hemiColor);
  out.env = place.env;
  out.water = 0.4; // neither noon nor midnight
  if (heroLight) {
    out.hero = (torch ? 20 * out.flicker : place.hero) + (sight ? 6 : 0);
    if (torch) set(out.heroColor, TORCH);
    else if (place.heroColor && !ghost) set(out.heroColor, place.heroColor);
    if (sight) out.hemi = Math.max(out.hemi, place.sightHemi);
  } else {
    out.hemi = place.low + (torch ? 2.4 * out.flicker : 0) + (sight ? 2 : 0);
    set(out.hemiColor, torch ? TORCH_PLAIN : place.lowColor);
  }
}
