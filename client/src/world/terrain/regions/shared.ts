/** What the grounds of several regions have in common: places, trodden tracks, levelled places, points for creatures. */
import { apart, asked, here, run } from "../../../base/ground";
import { fbm, sumOctaves } from "../../../base/noise";
import { clamp, lerp, smoothstep } from "../../../base/numbers";
import type { Circle, GroundPoint, WorldPoint } from "../../../base/points";
import type { SpawnZone } from "../../rules/types";
import type { FreeSpot } from "../types";

/** x0, z0, x1, z1 */
export type Segment = readonly [number, number, number, number];

export function distTo(x: number, z: number, spot: GroundPoint): number {
  const dx = x - spot.x;
  const dz = z - spot.z;
  return Math.sqrt(dx * dx + dz * dz);
}

/** A local place, or a point some metres beside it, as a point of the world. */
export const worldSpot = (
  frame: { cx: number; cz: number },
  { x, z }: GroundPoint,
  besideX = 0,
  besideZ = 0,
): GroundPoint => ({ x: frame.cx + x + besideX, z: frame.cz + z + besideZ });

/** A round local place as a place of the world. */
export const worldRound = (frame: { cx: number; cz: number }, place: Circle): Circle => ({
  x: frame.cx + place.x,
  z: frame.cz + place.z,
  r: place.r,
});

/** Segments prepared for many distance queries: x0, z0, dx, dz and 1 / length² of each. */
export type Track = Float64Array;

export function makeTrack(segments: readonly Segment[]): Track {
  const track = new Float64Array(segments.length * 5);
  segments.forEach(([x0, z0, x1, z1], i) => {
    const dx = x1 - x0;
    const dz = z1 - z0;
    track.set([x0, z0, dx, dz, 1 / (dx * dx + dz * dz)], i * 5);
  });
  return track;
}

/** The segments between consecutive points of a path. */
export function pathSegments(points: readonly (readonly [number, number])[]): Segment[] {
  const out: Segment[] = [];
  let from: readonly [number, number] | null = null;
  for (const to of points) {
    if (from) out.push([from[0], from[1], to[0], to[1]]);
    from = to;
  }
  return out;
}

/** Distance from a point to the nearest segment of a track. */
export function trackDist(track: Track, x: number, z: number): number {
  asked.x = x;
  asked.z = z;
  run(trackSteps, track);
  return asked.answer;
}

const trackSteps = [measureTrack];

function measureTrack(track: Track): void {
  const { x, z } = asked;
  let nearest = Infinity;
  for (let i = 0; i < track.length; i += 5) {
    const px = x - (track[i] as number);
    const pz = z - (track[i + 1] as number);
    const dx = track[i + 2] as number;
    const dz = track[i + 3] as number;
    let t = (px * dx + pz * dz) * (track[i + 4] as number);
    t = t < 0 ? 0 : t > 1 ? 1 : t;
    const ox = px - t * dx;
    const oz = pz - t * dz;
    const d = ox * ox + oz * oz;
    if (d < nearest) nearest = d;
  }
  asked.answer = Math.sqrt(nearest);
}

type Ground = (x: number, z: number) => number;

/**
 * Asks whether the ground within `r` metres of a local point, and a little beyond, rises and falls no more steeply than
 * `grade`. What people build wants the usual one. Heights are remembered for each metre: scenes ask thousands of times.
 */
export function makeEven(height: Ground, half: number): (x: number, z: number, r: number, grade?: number) => boolean {
  const side = 2 * half + 1;
  let known: Float32Array | undefined;
  const at = (i: number, j: number): number => {
    const k = clamp(i + half, 0, side - 1) * side + clamp(j + half, 0, side - 1);
    known ??= new Float32Array(side * side).fill(Number.NaN);
    if (Number.isNaN(known[k])) known[k] = height(i, j);
    return known[k]!;
  };
  return (x, z, r, grade = 0.16) => {
    const [i, j, far] = [Math.round(x), Math.round(z), Math.ceil(r + 0.4)];
    const [middle, most] = [at(i, j), grade * far];
    const near = (there: number): boolean => Math.abs(there - middle) < most;
    return near(at(i - far, j)) && near(at(i + far, j)) && near(at(i, j - far)) && near(at(i, j + far));
  };
}

/** A round place where the ground is drawn towards a level. */
export interface LevelPlace extends GroundPoint {
  readonly level: number;
  /** From here on the place has no effect, and within `core` its full one. Counted in `unit`. */
  readonly reach: number;
  readonly core: number;
  /** Metres. */
  readonly unit: number;
  /** 1 where nothing of the relief is left in the core. */
  readonly strength: number;
  /** Unevenness of the floor: how high it rises above the level, and how dense it is. */
  readonly rough: number;
  readonly grain: number;
  /** Square of its reach in metres. */
  readonly reach2: number;
}

export const levelPlace = (
  { x, z }: GroundPoint,
  level: number,
  reach: number,
  core: number,
  { unit = 1, strength = 1, rough = 0, grain = 0 } = {},
): LevelPlace => ({ x, z, level, reach, core, unit, strength, rough, grain, reach2: (reach * unit) ** 2 });

/** A place levelled to the relief at its centre. */
export const evenPlace = (
  relief: (x: number, z: number) => number,
  place: GroundPoint,
  reach: number,
  strength: number,
  core = 0.5 * reach,
): LevelPlace => levelPlace(place, relief(place.x, place.z), reach, core, { strength });

/** Draws the ground at `here` to the levels of all places that reach it, one after the other. */
export function drawToLevels(places: readonly LevelPlace[]): void {
  const { x, z } = here;
  for (let i = 0; i < places.length; i++) {
    const place = places[i] as LevelPlace;
    const dx = x - place.x;
    const dz = z - place.z;
    if (dx * dx + dz * dz < place.reach2) run(levelSteps, place);
  }
}

const levelSteps = [drawToLevel];

function drawToLevel(place: LevelPlace): void {
  const { x, z } = here;
  const { level, rough, grain, reach, core } = place;
  let floor = level;
  if (rough > 0) {
    asked.x = grain * x;
    asked.z = grain * z;
    sumOctaves(2);
    floor += rough * asked.answer;
  }
  here.h = lerp(here.h, floor, place.strength * smoothstep(reach, core, distTo(x, z, place) / place.unit));
}

/** A region's square rim: it rises between two distances from the centre, and its crest is uneven. */
export const squareRim = (foot: number, crest: number, height: number, rough: number, grain: number): (() => void) =>
  apart(() => {
    const { x, z } = here;
    const w = smoothstep(foot, crest, Math.max(Math.abs(x), Math.abs(z)));
    here.h += w * (height + rough * fbm(grain * x, grain * z, 2));
  });

/** Makes world points of a region's own ones. */
export const pointIn =
  ({ cx }: { cx: number }) =>
  (x: number, y: number, z: number): WorldPoint => ({ x: cx + x, y, z });

/** A spawn zone given in local metres, as one of the world. */
export const localZone = (
  frame: { key: string; cx: number; cz: number },
  type: string,
  x: number,
  z: number,
  r: number,
  count: number,
  red?: boolean,
): SpawnZone => {
  const zone: SpawnZone = { type, x: frame.cx + x, z: frame.cz + z, r, count, region: frame.key };
  if (red !== undefined) zone.red = red;
  return zone;
};

/** Tries uniform points of a zone's disc until one is accepted. The zone's centre is the last resort. */
export function pickInZone(zone: Circle, tries: number, accept: FreeSpot): GroundPoint {
  for (let i = 0; i < tries; i++) {
    const angle = Math.random() * Math.PI * 2;
    const d = Math.sqrt(Math.random()) * zone.r;
    const x = zone.x + Math.cos(angle) * d;
    const z = zone.z + Math.sin(angle) * d;
    if (accept(x, z)) return { x, z };
  }
  return { x: zone.x, z: zone.z };
}

/** Where creatures of an open land come into the world: on dry ground below the heights, and not beside the safe post. */
export const openGround =
  (
    { cx }: { cx: number },
    height: (lx: number, lz: number) => number,
    post: Circle,
    { below, off }: { below: number; off: number },
  ) =>
  (zone: SpawnZone, free: FreeSpot): GroundPoint =>
    pickInZone(zone, 50, (x, z) => {
      const h = height(x - cx, z);
      return h > 0.3 && h < below && distTo(x - cx, z, post) > post.r + off && free(x, z);
    });
