import { type AnimationClip, type KeyframeTrack, QuaternionKeyframeTrack } from "three";

/** From here on two turns are so near each other that a straight way between them is as good as the arc. */
const NEAR = 0.9995;

/**
 * A bone's turn at some time of a clip. A fight asks for a thousand of them in every frame: the library's own way hands
 * several numbers on for each, and every one of them would be garbage.
 */
class Turns {
  /** The mixer writes both: it gives each action its own settings, and one buffer to all that turn a bone. */
  settings: unknown = null;
  resultBuffer: Float32Array;
  private readonly times: ArrayLike<number>;
  private readonly keys: ArrayLike<number>;
  /** The key at or before the time that was asked for last. */
  private at = 0;

  constructor({ times, values }: KeyframeTrack, result: Float32Array = new Float32Array(4)) {
    this.times = times;
    this.keys = values;
    this.resultBuffer = result;
  }

  evaluate(time: number): Float32Array {
    const { times, keys, resultBuffer: out } = this;
    const last = times.length - 1;
    let { at } = this;
    if (time < times[at]!) at = 0;
    while (at < last && time >= times[at + 1]!) at++;
    this.at = at;

    const from = 4 * at;
    let near = 1;
    let far = 0;
    if (at < last && time > times[at]!) {
      const to = from + 4;
      far = (time - times[at]!) / (times[at + 1]! - times[at]!);
      near = 1 - far;
      const alike =
        keys[from]! * keys[to]! +
        keys[from + 1]! * keys[to + 1]! +
        keys[from + 2]! * keys[to + 2]! +
        keys[from + 3]! * keys[to + 3]!;
      const angle = Math.abs(alike) < NEAR ? Math.acos(Math.abs(alike)) : 0;
      if (angle) {
        near = Math.sin(near * angle) / Math.sin(angle);
        far = Math.sin(far * angle) / Math.sin(angle);
      }
      if (alike < 0) far = -far;
    }
    let length = 0;
    for (let k = 0; k < 4; k++) {
      const value = near * keys[from + k]! + (far ? far * keys[from + 4 + k]! : 0);
      out[k] = value;
      length += value * value;
    }
    if (far) for (let k = 0; k < 4; k++) out[k]! /= Math.sqrt(length);
    return out;
  }
}

function turnsOf(this: KeyframeTrack, result?: Float32Array | null): Turns {
  return new Turns(this, result ?? undefined);
}

/** Lets bodies read the turns of a clip the quick way. Copies of its tracks do so, too. */
export function quickenTurns({ tracks }: AnimationClip): void {
  for (const track of tracks)
    if (track instanceof QuaternionKeyframeTrack && track.getInterpolation() === track.DefaultInterpolation)
      Object.assign(track, { createInterpolant: turnsOf });
}
