import { clamp } from "../../base/numbers";

/** Where the player stands, and the camera's right direction on the ground. */
export interface Listener {
  x: number;
  z: number;
  rx: number;
  rz: number;
  /** False until the first `listen`. */
  ok: boolean;
}

/** How loud a place is heard and on which side, and which sound makes room for another. */

/** Metres within which a sound is at its full loudness. */
const NEAR = 3;

/** 1 near the listener, falling to 0 at `range`; both in metres. */
export const loudnessAt = (distance: number, range: number): number =>
  distance < NEAR ? 1 : ((range - distance) / (range - NEAR)) ** 2;

/** −1 (left) to 1 (right). What is close is heard on both sides. */
export function panAt(dx: number, dz: number, distance: number, { rx, rz }: Listener): number {
  return clamp((dx * rx + dz * rz) / (distance + 3), -1, 1) * 0.75 * Math.min(1, distance / 8);
}

interface Rival {
  name: string;
  pri: number;
  t0: number;
}

/**
 * Who gives way when a sound of this name and priority begins: a voice, nobody (null), or the newcomer itself
 * ("refuse"). First the oldest of the same name, when there are `max` of them; then, when all are taken, the oldest
 * of the least important.
 */
export function whoGivesWay<V extends Rival>(
  voices: readonly V[],
  { name, pri }: { name: string; pri: number },
  max: number,
  maxVoices: number,
): V | "refuse" | null {
  let same = 0;
  let oldest: V | null = null;
  let least: V | null = null;
  for (const voice of voices) {
    if (voice.name === name) {
      same++;
      if (!oldest || voice.t0 < oldest.t0) oldest = voice;
    }
    if (!least || voice.pri < least.pri || (voice.pri === least.pri && voice.t0 < least.t0)) least = voice;
  }
  if (same >= max) return oldest;
  if (!least || voices.length < maxVoices) return null;
  return least.pri > pri ? "refuse" : least;
}
