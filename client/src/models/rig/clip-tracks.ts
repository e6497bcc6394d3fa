import type { AnimationClip, KeyframeTrack } from "three";

/**
 * Reads clips and mixes what they say. A fight asks for a thousand turns in every frame, so all numbers go through shared
 * arrays: one that a function hands on or answers may become an object, and garbage.
 */

/** What a clip says of one bone, in the clip's own arrays. */
export interface Track {
  bone: string;
  /** It turns the bone; otherwise it moves it. */
  turns: boolean;
  times: ArrayLike<number>;
  keys: ArrayLike<number>;
}

const known = new WeakMap<AnimationClip, readonly Track[]>();

const trackOf = ({ name, times, values: keys }: KeyframeTrack): Track => {
  const dot = name.lastIndexOf(".");
  return { bone: name.slice(0, dot), turns: name.endsWith(".quaternion"), times, keys };
};

/** The turns and places of a clip; bones keep their size. */
export function tracksOf(clip: AnimationClip): readonly Track[] {
  let tracks = known.get(clip);
  if (!tracks) {
    tracks = clip.tracks.filter(({ name }) => /\.(quaternion|position)$/.test(name)).map(trackOf);
    known.set(clip, tracks);
  }
  return tracks;
}

/** The second of the clip that `read` looks at, and the part of what is mixed in by `mix`. */
export const asked = new Float64Array(2);
export const TIME = 0;
export const PART = 1;

/** What was read last: a turn, or a place and nothing. */
export const value = new Float64Array(4);

/** From here on two turns are so near each other that a straight way between them is as good as the arc. */
const NEAR = 0.9995;

/** Mixes four numbers of `from` into those of `to`. */
export function mix(to: Float64Array, at: number, from: ArrayLike<number>, there: number, turns: boolean): void {
  let far = asked[PART]!;
  let near = 1 - far;
  if (!turns) {
    for (let k = 0; k < 3; k++) to[at + k] = near * to[at + k]! + far * from[there + k]!;
    return;
  }
  let alike = 0;
  for (let k = 0; k < 4; k++) alike += to[at + k]! * from[there + k]!;
  const angle = Math.abs(alike) < NEAR ? Math.acos(Math.abs(alike)) : 0;
  if (angle) {
    near = Math.sin(near * angle) / Math.sin(angle);
    far = Math.sin(far * angle) / Math.sin(angle);
  }
  if (alike < 0) far = -far;
  let length = 0;
  for (let k = 0; k < 4; k++) {
    const sum = near * to[at + k]! + far * from[there + k]!;
    to[at + k] = sum;
    length += sum * sum;
  }
  length = Math.sqrt(length);
  for (let k = 0; k < 4; k++) to[at + k]! /= length;
}

/** Reads a track at the asked time into `value`. `at` is the key of last time; the present one is answered. */
export function read({ times, keys, turns }: Track, at: number): number {
  const time = asked[TIME]!;
  const last = times.length - 1;
  let i = time < times[at]! ? 0 : at;
  while (i < last && time >= times[i + 1]!) i++;
  const size = turns ? 4 : 3;
  for (let k = 0; k < size; k++) value[k] = keys[size * i + k]!;
  if (i < last && time > times[i]!) {
    asked[PART] = (time - times[i]!) / (times[i + 1]! - times[i]!);
    mix(value, 0, keys, size * (i + 1), turns);
  }
  return i;
}
