/**
 * What the air of an area does to the light of the day. Everything here is a table of plain factors: the sky's rule
 * (`sky-values.ts`) applies them, so that nobody but it touches the live scene.
 */
import { lerp, smoothstep } from "../../base/numbers";
import type { GroundPoint } from "../../base/points";
import { table } from "../../base/table";
import { ofLands } from "../../data/lands/lands";
import type { CaveLight, LandMood, Mood, Pull } from "../../data/lands/types";
import { worldSpot } from "../../world/terrain/regions/shared";
import { linearRgb, type Rgb } from "./light";
import type { SkyValues } from "./sky-values";

/** All moods have the same fields in the same order: reading many kinds of records leaves garbage in every frame. */
const PLAIN: Required<Mood> = { sun: 1, hemi: 1, env: 1, fogNear: 1, fogFar: 1, tint: [1, 1, 1] };

type Pulled = readonly [color: Rgb, share: number];

/** What a land's air does to colours, in light's own numbers. */
interface Colours {
  skyHue?: NonNullable<LandMood["skyHue"]>;
  skyToward?: Pulled;
  sunToward?: Pulled;
  hemiToward?: Pulled;
  nightToward?: Pulled;
}

const inLight = (pull: Pull | undefined): Pulled | undefined => pull && [linearRgb(pull[0]), pull[1]];

/** The white lair in the midst of the peaks has their air. */
const withLair = <T>(rows: [string, T][]): [string, T][] => [
  ...rows,
  ...rows.flatMap(([land, row]): [string, T][] => (land === "ice" ? [["icelair", row]] : [])),
];

const AREA_MOODS = withLair(ofLands(({ light }) => light.mood));

const AREA_COLOURS = table<Colours>(
  AREA_MOODS.map(([area, { skyHue, skyToward, sunToward, hemiToward, nightToward }]) => [
    area,
    {
      ...(skyHue && { skyHue }),
      skyToward: inLight(skyToward),
      sunToward: inLight(sunToward),
      hemiToward: inLight(hemiToward),
      nightToward: inLight(nightToward),
    },
  ]),
);

/** A place with an air of its own: full within `reach` metres, gone `FADE` metres farther out. World metres. */
export interface LocalMood extends Required<Mood> {
  readonly x: number;
  readonly z: number;
  readonly reach: number;
}

const FADE = 25;

const at = ({ x, z }: GroundPoint, reach: number, mood: Mood): LocalMood => ({ x, z, reach, ...PLAIN, ...mood });

/** By area. A handful for each is enough. */
const LOCAL_MOODS = table<readonly LocalMood[]>(
  withLair(
    ofLands(({ frame, light }) =>
      light.near.length ? light.near.map(([place, reach, mood]) => at(worldSpot(frame, place), reach, mood)) : null,
    ),
  ),
);

/** What an area does to the factors, without its colours. */
const AREA_FACTORS = table<Required<Mood>>(
  AREA_MOODS.map(([area, mood]) => {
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
  const mood = AREA_COLOURS[area];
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

/** The same with its colours in light's own numbers. */
export interface Underground extends Omit<CaveLight, "fog" | "sunColor" | "hemiColor" | "heroColor" | "lowColor"> {
  fog: Rgb;
  sunColor?: Rgb;
  hemiColor: Rgb;
  heroColor?: Rgb;
  lowColor: Rgb;
}

const caveInLight = ({ sunColor, heroColor, ...cave }: CaveLight): Underground => ({
  ...cave,
  fog: linearRgb(cave.fog),
  hemiColor: linearRgb(cave.hemiColor),
  lowColor: linearRgb(cave.lowColor),
  ...(sunColor !== undefined && { sunColor: linearRgb(sunColor) }),
  ...(heroColor !== undefined && { heroColor: linearRgb(heroColor) }),
});

/** The places under the earth. */
export const UNDERGROUND = table<Underground>(ofLands(({ light: { cave } }) => cave && caveInLight(cave)));
