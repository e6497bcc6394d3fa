import { groundDist } from "../client/src/base/distance";
import type { MobWorldOptions } from "../client/src/combat/rules/mobs/types";
import { CollisionGrid } from "../client/src/world/rules/collision";
import type { Collider } from "../client/src/world/rules/types";
import { CRYPT, CRYPT_GRATE, cryptDoorPoints } from "../client/src/world/terrain/dungeons/crypt";
import { freeWay, sightPlan } from "../client/src/world/terrain/dungeons/free-way";
import { waysIn } from "../client/src/world/terrain/dungeons/region-ways";
import { regionAt } from "../client/src/world/terrain/frames";
import type { Handlers } from "./types";
import type { GameServer } from "./world";

/** What creatures see and how they get about where there are walls and doors: the same as without a server. */

/** Half the width of a closed door, and from how far away somebody opens it, metres. */
const DOOR = 2;
const REACH = 6;

export interface Ways extends Required<Pick<MobWorldOptions, "sees" | "way" | "shut">> {
  /** The doors of the crypts. A collider that is off is an open door. */
  doors: Collider[];
  grate: Collider;
}

export function makeWays(): Ways {
  const grid = new CollisionGrid();
  const doors = cryptDoorPoints().map(({ x, z }) => grid.add(x, z, DOOR, "door"));
  return {
    doors,
    grate: doors.find((door) => groundDist(door, CRYPT_GRATE) < 1) as Collider,
    sees(from, to) {
      const open = sightPlan(regionAt(from.x));
      return !open || freeWay(open, grid, from, to, 0.05);
    },
    way(from, goal, home) {
      const region = regionAt(from.x);
      const ways = region && waysIn(region);
      if (!ways) return goal;
      ways.bar(doors.filter(({ on }) => on));
      return ways.toward(from, goal, home) ?? goal;
    },
    shut: (x, z) => grid.any(x, z, 0.2),
  };
}

export const doorHandlers: Handlers = {
  /** A door opens for its player alone, but from then on creatures come through. */
  door({ ways }, line, at) {
    const door = ways.doors.find((each) => groundDist(each, at) < 1);
    if (door && door !== ways.grate && line.player && groundDist(line.player.mob, door) <= REACH) door.on = false;
  },
};

/** The grate is where the server has it; all other doors are closed again when nobody is down there any more. */
export function tendDoors({ ways, players, grateUntil }: GameServer): void {
  ways.grate.on = !grateUntil;
  if (ways.doors.every(({ on }) => on)) return;
  const isDown = [...players.values()].some(({ mob }) => regionAt(mob.x) === CRYPT);
  for (const door of ways.doors) if (!isDown && door !== ways.grate) door.on = true;
}
