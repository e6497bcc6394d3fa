import type { GroundPoint } from "../../base/points";

/** Within a frame, nobody who is farther from the player touches a creature that moves before his eyes. Metres. */
const REACH = 64;

interface Standing {
  readonly pos: GroundPoint;
}

const _crowd: Standing[] = [];

/** Those who can touch each other before the player's eyes. The list is filled anew at each call. */
export function crowdAround<T extends Standing>({ x, z }: GroundPoint, all: readonly T[]): readonly T[] {
  let n = 0;
  for (const creature of all) {
    const { pos } = creature;
    if (Math.abs(pos.x - x) < REACH && Math.abs(pos.z - z) < REACH) _crowd[n++] = creature;
  }
  _crowd.length = n;
  return _crowd as T[];
}
