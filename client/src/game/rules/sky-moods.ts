/**
 * What the air of an area does to the light of the day. Everything here is a table of plain factors: the sky's rule
 * (`sky-values.ts`) applies them, so that nobody but it touches the live scene.
 */
import { lerp, smoothstep } from "../../base/numbers";
import type { Circle, GroundPoint } from "../../base/points";
import { table, tableOf } from "../../base/table";
import { RITUAL } from "../../combat/rules/events/settings";
import { BRENHAS_POINTS } from "../../world/terrain/regions/brenhas";
import { COAST, COAST_PLACES, COAST_POINTS } from "../../world/terrain/regions/coast";
import { DESFILADEIRO, DESFILADEIRO_POINTS } from "../../world/terrain/regions/desfiladeiro";
import { ERMO, ERMO_POINTS } from "../../world/terrain/regions/ermo";
import { ICE, ICE_LAIR_CENTRE } from "../../world/terrain/regions/ice";
import { worldSpot } from "../../world/terrain/regions/shared";
import { SWAMP, SWAMP_PLACES } from "../../world/terrain/regions/swamp";
import { VARGA, VARGA_POINTS } from "../../world/terrain/regions/varga";
import { STRETCHES } from "../../world/terrain/stretches";
import { linearRgb, type Rgb } from "./light";
import type { SkyValues } from "./sky-values";

/** Factors on the day's values; what is absent stays. */
export interface Mood {
  sun?: number;
  hemi?: number;
  env?: number;
  /** Of the fog's distances. A ghost sees as far as ever. */
  fogNear?: number;
  fogFar?: number;
  /** Of the colours of the whole picture. */
  tint?: Rgb;
}

/** The mood of a whole area may also pull colours: each toward a colour, by a share from 0 to 1. */
export interface AreaMood extends Mood {
  /** Sky and fog; the share counts in full daylight. */
  skyToward?: readonly [Rgb, number];
  /** The sun's light, as long as it is day. */
  sunToward?: readonly [Rgb, number];
  /** The light from all sides. */
  hemiToward?: readonly [Rgb, number];
  /** The same, by night alone. */
  nightToward?: readonly [Rgb, number];
  /** Takes the colour out of the sky: hue and saturation, and the most lightness. */
  skyHue?: readonly [hue: number, saturation: number, lightest: number];
}

/** All moods have the same fields in the same order: reading many kinds of records leaves garbage in every frame. */
const PLAIN: Required<Mood> = { sun: 1, hemi: 1, env: 1, fogNear: 1, fogFar: 1, tint: [1, 1, 1] };

const AREA_MOODS = tableOf<AreaMood>()({
  brenhas: { sun: 0.55, hemi: 0.72, env: 0.7, fogNear: 0.85 },
  desfiladeiro: { sun: 1.05, env: 0.9, sunToward: [linearRgb(0xffc8a0), 0.25] },
  // White ground throws back more light than any other.
  ice: { sun: 0.86, hemi: 0.82, env: 0.85 },
  icelair: { sun: 0.86, hemi: 0.82, env: 0.85 },
  varga: {
    ...{ sun: 1.06, fogNear: 1.1, fogFar: 1.15, tint: [1.05, 1, 0.9] },
    skyToward: [linearRgb(0xa8a088), 0.9],
    sunToward: [linearRgb(0xffdcae), 0.2],
    // The moon turns its straw to pale gold, and not to meadow green.
    nightToward: [linearRgb(0x8c7a62), 0.6],
  },
  ermo: {
    ...{ sun: 0.72, hemi: 0.78, env: 0.8, fogNear: 0.6, fogFar: 0.66, tint: [0.94, 0.98, 1.06] },
    skyHue: [0.58, 0.1, 0.5],
    hemiToward: [linearRgb(0x8a9ab4), 0.5],
  },
  ilha: {
    ...{ fogNear: 0.95, fogFar: 0.9 },
    skyToward: [linearRgb(0x6a7a80), 0.9],
    sunToward: [linearRgb(0xe8eef0), 0.15],
  },
});

/** A place with an air of its own: full within `reach` metres, gone `FADE` metres farther out. World metres. */
export interface LocalMood extends Required<Mood> {
  readonly x: number;
  readonly z: number;
  readonly reach: number;
}

const FADE = 25;

const at = ({ x, z }: GroundPoint, reach: number, mood: Mood): LocalMood => ({ x, z, reach, ...PLAIN, ...mood });

/** The air of a stretch of the way: as wide as its ground. */
const along = (frame: { cx: number; cz: number }, stretch: Circle, mood: Mood): LocalMood =>
  at(worldSpot(frame, stretch), stretch.r - 4, mood);

/** The peaks, and the lair in their midst. */
const PEAKS: readonly LocalMood[] = [
  at(ICE_LAIR_CENTRE, 20, { sun: 0.8, hemi: 0.92, tint: [0.93, 1, 1.07] }),
  along(ICE, STRETCHES.ice.pines, { sun: 0.66, tint: [0.92, 0.99, 1.08] }),
  along(ICE, STRETCHES.ice.scour, { sun: 1.14, env: 1.2, tint: [0.97, 1.02, 1.05] }),
  along(ICE, STRETCHES.ice.ashen, { sun: 0.74, fogNear: 0.8, fogFar: 0.8, tint: [0.97, 0.97, 0.99] }),
];

/** By area. A handful for each is enough. */
const LOCAL_MOODS = tableOf<readonly LocalMood[]>()({
  coast: [
    // The nest lies in the cliff's shade; round the lighthouse the air is cold; the beach is hazy.
    at(COAST_POINTS.nest, 12, { sun: 0.6, env: 0.8, tint: [0.92, 0.98, 1.04] }),
    at({ x: COAST.cx + COAST_PLACES.farol.x, z: COAST_PLACES.farol.z }, 10, { sun: 0.78, tint: [0.9, 1, 1.08] }),
    at({ x: COAST.cx + COAST_PLACES.wreck.x, z: COAST_PLACES.wreck.z }, 10, { fogFar: 0.75, sun: 0.85 }),
    at(COAST_POINTS.post, 14, { hemi: 1.12, tint: [1.08, 1.01, 0.92] }),
    along(COAST, STRETCHES.coast.heath, { sun: 1.2, tint: [1.05, 0.99, 0.97] }),
    along(COAST, STRETCHES.coast.crag, { sun: 0.72, tint: [0.92, 0.99, 1.07] }),
    along(COAST, STRETCHES.coast.fringe, { sun: 0.6, hemi: 0.85, tint: [0.96, 1.06, 0.88] }),
  ],
  brenhas: [
    at(BRENHAS_POINTS.circle, 10, { hemi: 1.1, tint: [0.94, 1.08, 0.9] }),
    at(BRENHAS_POINTS.nest, 12, { sun: 0.6, hemi: 0.8, tint: [0.96, 0.98, 1.04] }),
    at(BRENHAS_POINTS.pond, 12, { sun: 0.7, fogFar: 0.8, tint: [0.92, 1, 1.04] }),
    at(BRENHAS_POINTS.grove, 20, { sun: 1.9, hemi: 1.35, env: 1.3, tint: [1.08, 1.03, 0.9] }),
    at(BRENHAS_POINTS.post, 14, { hemi: 1.15, tint: [1.07, 1.01, 0.92] }),
  ],
  swamp: [
    at(RITUAL.altar, 12, { sun: 0.7, tint: [0.9, 1.06, 0.92] }),
    at(worldSpot(SWAMP, SWAMP_PLACES.lair), 14, { sun: 0.6, hemi: 0.85, tint: [0.9, 1.08, 0.86] }),
    at(worldSpot(SWAMP, SWAMP_PLACES.post), 14, { hemi: 1.12, tint: [1.07, 1.01, 0.92] }),
    along(SWAMP, STRETCHES.swamp.pools, { sun: 0.62, hemi: 0.85, tint: [0.94, 1.03, 0.94] }),
    along(SWAMP, STRETCHES.swamp.moss, { sun: 1.08, hemi: 1.1, tint: [1.03, 1.05, 0.82] }),
    along(SWAMP, STRETCHES.swamp.flats, { sun: 0.95, fogFar: 0.85, tint: [1.04, 1, 0.9] }),
    along(SWAMP, STRETCHES.swamp.dust, { sun: 0.95, tint: [1.12, 0.95, 0.84] }),
  ],
  desfiladeiro: [
    at(DESFILADEIRO_POINTS.covil, 12, { sun: 0.6, hemi: 0.8 }),
    at(DESFILADEIRO_POINTS.arena, 16, { sun: 1.08, tint: [1.08, 0.97, 0.9] }),
    along(DESFILADEIRO, STRETCHES.desfiladeiro.gorge, { sun: 0.6, tint: [0.96, 0.98, 1.06] }),
    along(DESFILADEIRO, STRETCHES.desfiladeiro.pale, { sun: 1.16, env: 1.15, tint: [1, 1.03, 1.04] }),
    along(DESFILADEIRO, STRETCHES.desfiladeiro.slag, { sun: 0.72, hemi: 0.9, tint: [0.98, 1.02, 0.94] }),
  ],
  ice: PEAKS,
  icelair: PEAKS,
  ermo: [
    at(ERMO_POINTS.throne, 14, { sun: 0.75, tint: [0.95, 0.97, 1.02] }),
    at(ERMO_POINTS.post, 14, { hemi: 1.12, tint: [1.08, 1.01, 0.92] }),
    at(ERMO_POINTS.sep, 14, { sun: 0.7, tint: [0.88, 0.97, 1.14] }),
    along(ERMO, STRETCHES.ermo.ridge, { sun: 0.68, hemi: 0.92, fogNear: 0.85, tint: [0.97, 0.98, 1.02] }),
  ],
  varga: [
    at(VARGA_POINTS.kurgan, 20, { sun: 0.82, tint: [0.93, 0.98, 1.08] }),
    at(VARGA_POINTS.atama, 16, { tint: [1.08, 0.96, 0.9] }),
    at(VARGA_POINTS.lago, 18, { hemi: 1.1, tint: [0.96, 1.02, 1.04] }),
    at(VARGA_POINTS.praca, 30, { sun: 0.88, hemi: 1.06, tint: [1.06, 0.99, 0.92] }),
    along(VARGA, STRETCHES.varga.open, { sun: 1.12, tint: [1.03, 1.02, 0.9] }),
    at(VARGA_POINTS.pedras, 18, { sun: 0.74, tint: [0.94, 0.99, 1.08] }),
  ],
});

/** What an area does to the factors, without its colours. */
const AREA_FACTORS = table<Required<Mood>>(
  Object.entries(AREA_MOODS).map(([area, mood]) => {
    const { sun, hemi, env, fogNear, fogFar, tint } = { ...PLAIN, ...mood };
    return [area, { sun, hemi, env, fogNear, fogFar, tint }] as const;
  }),
);

/** Applies a share of a mood's factors. */
function applyMood(mood: Required<Mood>, k: number, ghost: boolean, out: SkyValues): void {
  const { sun, hemi, env, fogNear, fogFar, tint } = mood;
  out.sun *= lerp(1, sun, k);
  out.hemi *= lerp(1, hemi, k);
  out.env *= lerp(1, env, k);
  if (!ghost) {
    out.fogNear *= lerp(1, fogNear, k);
    out.fogFar *= lerp(1, fogFar, k);
  }
  for (let i = 0; i < 3; i++) out.tint[i]! *= lerp(1, tint[i] as number, k);
}

function pull(color: Rgb, [toward, share]: readonly [Rgb, number], by = 1): void {
  for (let i = 0; i < 3; i++) color[i] = lerp(color[i] as number, toward[i] as number, share * by);
}

/** Changes the day's values by the air of the area and of the places near the player. */
export function applyMoods(area: string, x: number, z: number, ghost: boolean, out: SkyValues): void {
  const factors = AREA_FACTORS[area];
  if (factors) applyMood(factors, 1, ghost, out);
  const mood = AREA_MOODS[area];
  if (mood) {
    if (mood.skyHue) fade(out.sky, mood.skyHue);
    if (mood.skyToward) pull(out.sky, mood.skyToward, out.day);
    if (mood.sunToward && out.day > 0.3) pull(out.sunColor, mood.sunToward);
    if (mood.hemiToward) pull(out.hemiColor, mood.hemiToward);
    if (mood.nightToward) pull(out.hemiColor, mood.nightToward, 1 - out.day);
  }
  const places = LOCAL_MOODS[area];
  if (!places) return;
  for (const place of places) {
    const dx = x - place.x;
    const dz = z - place.z;
    const k = smoothstep(place.reach + FADE, place.reach, Math.sqrt(dx * dx + dz * dz));
    if (k > 0) applyMood(place, k, ghost, out);
  }
}

/** Gives a colour a hue and a saturation. It becomes a little darker, and no lighter than `lightest`. */
function fade(color: Rgb, to: readonly [hue: number, saturation: number, lightest: number]): void {
  const most = Math.max(color[0], color[1], color[2]);
  const least = Math.min(color[0], color[1], color[2]);
  hslInto(color, to[0], to[1], Math.min(to[2], 0.46 * (most + least)));
}

/** Hue, saturation and lightness, taken in linear light like all mixing here. */
export function hslInto(out: Rgb, h: number, s: number, l: number): void {
  const a = s * Math.min(l, 1 - l);
  for (let i = 0; i < 3; i++) {
    const k = (h * 12 + (i === 0 ? 0 : i === 1 ? 8 : 4)) % 12;
    out[i] = l - a * Math.max(-1, Math.min(k - 3, 9 - k, 1));
  }
}

/** A place under the earth: it knows no hour of the day. */
export interface Underground {
  fog: Rgb;
  /** Where the fog begins and ends; a ghost's own distances. */
  near: number;
  far: number;
  ghostNear: number;
  ghostFar: number;
  sun: number;
  sunColor?: Rgb;
  hemi: number;
  hemiColor: Rgb;
  /** Least strength of the light from all sides while night sight lasts. */
  sightHemi: number;
  env: number;
  /** The player's own light without a torch. A ghost keeps his colour. */
  hero: number;
  heroColor?: Rgb;
  /** Light from all sides where the player has no light of his own. */
  low: number;
  lowColor: Rgb;
  tint?: Rgb;
}

export const UNDERGROUND = tableOf<Underground>()({
  dungeon: {
    ...{ fog: linearRgb(0x06070a), near: 7, far: 34, ghostNear: 10, ghostFar: 40 },
    ...{ sun: 0.12, hemi: 0.14, hemiColor: linearRgb(0x4a5a90), sightHemi: 0.3, env: 0.07 },
    ...{ hero: 9, heroColor: linearRgb(0xbccce0), low: 4.6, lowColor: linearRgb(0x788498) },
  },
  grutas: {
    ...{ fog: linearRgb(0x040809), near: 8, far: 36, ghostNear: 10, ghostFar: 42 },
    ...{ sun: 0.12, hemi: 0.24, hemiColor: linearRgb(0x3a7a74), sightHemi: 0.3, env: 0.07 },
    ...{ hero: 9, heroColor: linearRgb(0xb8d8d0), low: 4.2, lowColor: linearRgb(0x6a8a84) },
  },
  covas: {
    ...{ fog: linearRgb(0x0b0907), near: 10, far: 44, ghostNear: 10, ghostFar: 40 },
    ...{ sun: 0.22, hemi: 1.2, hemiColor: linearRgb(0x7a6650), sightHemi: 0.5, env: 0.16 },
    ...{ hero: 10, heroColor: linearRgb(0xffc890), low: 5, lowColor: linearRgb(0x8a7a68), tint: [1.04, 0.98, 0.9] },
  },
  forja: {
    ...{ fog: linearRgb(0x1e0b05), near: 14, far: 62, ghostNear: 10, ghostFar: 40 },
    ...{ sun: 0.8, sunColor: linearRgb(0xff8a4a), hemi: 3, hemiColor: linearRgb(0xffb07a), sightHemi: 0.5, env: 0.35 },
    ...{ hero: 6, heroColor: linearRgb(0xff9a60), low: 6.4, lowColor: linearRgb(0xc08062), tint: [1.12, 0.94, 0.84] },
  },
  sepulcro: {
    ...{ fog: linearRgb(0x0e1824), near: 9, far: 46, ghostNear: 10, ghostFar: 40 },
    ...{
      sun: 0.35,
      sunColor: linearRgb(0x9ab8e8),
      hemi: 1.5,
      hemiColor: linearRgb(0x6a8cc0),
      sightHemi: 0.5,
      env: 0.2,
    },
    ...{ hero: 8, heroColor: linearRgb(0xb4ccf0), low: 5.4, lowColor: linearRgb(0x7088b0), tint: [0.86, 0.96, 1.16] },
  },
});
