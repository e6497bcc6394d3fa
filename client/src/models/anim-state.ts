import type { AnimState } from "./types";

/**
 * The state of a new actor, who stands there and does nothing else than `own` says. It has every field from the start:
 * all states are records of one shape then, and the animator reads their numbers without making objects of them.
 */
export const newAnimState = (own: Partial<AnimState> = {}): AnimState =>
  Object.assign(
    {
      t: 0,
      moving: false,
      speedK: 1,
      attack: -1,
      attackDur: undefined,
      windUp: 0,
      forceClip: null,
      cast: 0,
      gather: false,
      work: null,
      workDur: undefined,
      workT: undefined,
      workAt: null,
      fishAt: null,
      craftT: 0,
      craftKind: null,
      dead: 0,
      mounted: false,
      gallop: false,
      rideSpeed: 1,
      tack: false,
      dodge: false,
      hurt: false,
      block: 0,
      drink: 0,
      loot: 0,
      eat: undefined,
      vitrine: false,
    },
    own,
  );
