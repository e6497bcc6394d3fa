import type { AnimationClip, KeyframeTrack, Quaternion, Vector3 } from "three";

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

/** The second of the clip that `read` looks at, the part of what is mixed in by `mix`, and the angle of `turnAbout`. */
export const asked = new Float64Array(3);
export const TIME = 0;
export const PART = 1;
export const ANGLE = 2;

/** What was read last: a turn, or a place and nothing. */
export const value = new Float64Array(4);

/** From here on two turns are so near each other that a straight way between them is as good as the arc, to 0.02°. */
const NEAR = 0.98;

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

const _now = new Float64Array(4);
const _to = new Float64Array(4);

/** Writes a turn into an array. The library's own way has seen so many kinds of arrays that it makes objects of numbers. */
function tell({ x, y, z, w }: Quaternion, out: Float64Array): void {
  out[0] = x;
  out[1] = y;
  out[2] = z;
  out[3] = w;
}

/** Brings a turn nearer to another by the asked part. */
export function mixTurn(turn: Quaternion, to: Quaternion): void {
  tell(turn, _now);
  tell(to, _to);
  mix(_now, 0, _to, 0, true);
  turn.fromArray(_now);
}

/** A turn about an axis by the asked angle. */
export function turnAbout(out: Quaternion, { x, y, z }: Vector3): Quaternion {
  const half = asked[ANGLE]! / 2;
  const sin = Math.sin(half);
  _to[0] = sin * x;
  _to[1] = sin * y;
  _to[2] = sin * z;
  _to[3] = Math.cos(half);
  return out.fromArray(_to);
}

/** Brings a place nearer to another by the asked part. */
export function mixPlace(place: Vector3, to: Vector3): void {
  const part = asked[PART]!;
  place.x += (to.x - place.x) * part;
  place.y += (to.y - place.y) * part;
  place.z += (to.z - place.z) * part;
}

/**
 * Reads a track at the asked time into `value`. `at` is the key of last time; the present one is answered. Two keys are
 * mixed as `mix` does it, but in plain numbers: a fight reads some thousand tracks a frame.
 */
export function read({ times, keys, turns }: Track, at: number): number {
  const time = asked[TIME]!;
  const last = times.length - 1;
  let i = last > 0 && time < times[at]! ? 0 : at;
  while (i < last && time >= times[i + 1]!) i++;
  const from = (turns ? 4 : 3) * i;
  let x = keys[from]!;
  let y = keys[from + 1]!;
  let z = keys[from + 2]!;
  let w = turns ? keys[from + 3]! : 0;
  if (i < last && time > times[i]!) {
    const to = from + (turns ? 4 : 3);
    let far = (time - times[i]!) / (times[i + 1]! - times[i]!);
    let near = 1 - far;
    const x1 = keys[to]!;
    const y1 = keys[to + 1]!;
    const z1 = keys[to + 2]!;
    if (turns) {
      const w1 = keys[to + 3]!;
      const alike = x * x1 + y * y1 + z * z1 + w * w1;
      if (Math.abs(alike) < NEAR) {
        const angle = Math.acos(Math.abs(alike));
        const whole = Math.sin(angle);
        near = Math.sin(near * angle) / whole;
        far = Math.sin(far * angle) / whole;
      }
      if (alike < 0) far = -far;
      w = near * w + far * w1;
    }
    x = near * x + far * x1;
    y = near * y + far * y1;
    z = near * z + far * z1;
    if (turns) {
      const length = Math.sqrt(x * x + y * y + z * z + w * w);
      x /= length;
      y /= length;
      z /= length;
      w /= length;
    }
  }
  value[0] = x;
  value[1] = y;
  value[2] = z;
  value[3] = w;
  return i;
}
