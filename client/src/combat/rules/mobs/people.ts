import { SpatialHash } from "./spatial-hash";
import type { MobPlayer, PlayerId } from "./types";
import type { MobWorld } from "./world";

/** Metres: about the reach of the questions. */
const CELL = 25;
const WIDE_CELL = 70;

/** The players of one step, as the creatures look for them. */
export interface People {
  byId: Map<PlayerId, MobPlayer>;
  all: SpatialHash<MobPlayer>;
  /** Those who can be hunted. */
  prey: SpatialHash<MobPlayer>;
  inTown: Set<MobPlayer>;
}

export const canBeSeen = (player: MobPlayer): boolean => player.alive !== false && !player.hidden;

export function gather(world: MobWorld, players: readonly MobPlayer[]): People {
  const inTown = new Set(players.filter((player) => world.inTown(player.x, player.z)));
  const hunted = players.filter((player) => canBeSeen(player) && !inTown.has(player));
  return {
    byId: new Map(players.map((player) => [player.id, player])),
    all: new SpatialHash(WIDE_CELL, players),
    prey: new SpatialHash(CELL, hunted),
    inTown,
  };
}
