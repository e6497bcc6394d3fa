import type { GroundPoint } from "../../base/points";
import type { Creature } from "../types";

/** Within a frame, nobody who is farther from the player touches a creature that moves before his eyes. Metres. */
const REACH = 64;

const _crowd: Creature[] = [];

/** Those who can touch each other before the player's eyes. The list is filled anew at each call. */
export function crowdAround({ x, z }: GroundPoint, all: readonly Creature[]): readonly Creature[] {
  let n = 0;
  for (const creature of all) {
    const { pos } = creature;
    if (Math.abs(pos.x - x) < REACH && Math.abs(pos.z - z) < REACH) _crowd[n++] = creature;
  }
  _crowd.length = n;
  return _crowd;
}
