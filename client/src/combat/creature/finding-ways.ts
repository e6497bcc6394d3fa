import { groundDist } from "../../base/distance";
import { floorPlan, freeWay, sightPlan } from "../../world/terrain/dungeons/free-way";
import { waysIn } from "../../world/terrain/dungeons/region-ways";
import { regionAt } from "../../world/terrain/frames";
import type { RegionFrame } from "../../world/terrain/types";
import type { GroundPoint } from "../../world/types";
import type { CombatTarget, Creature } from "../types";

/** How wild creatures get about where there are walls. In the open nothing here is asked. */

/** Seconds for which a creature keeps to its way. */
const KEEP_S = 0.3;

/** The region with walls round a creature. The valley and the open lands are told at once. */
const walledRegion = ({ game }: Creature): RegionFrame | null => {
  const region = regionAt(game.pos.x);
  return region && floorPlan(region) ? region : null;
};

/** Where a wild creature heads for when it wants to get to a point. */
export function wayFor(creature: Creature, goal: GroundPoint): GroundPoint {
  const region = creature.isPet ? null : walledRegion(creature);
  if (!region) return goal;
  const { game, pos, state, way } = creature;
  const stale = !way || game.clock >= way.until || game.clock < way.until - KEEP_S;
  if (!stale && groundDist(way.goal, goal) < 1) return way.direct ? goal : way.to;
  const ways = waysIn(region);
  ways?.bar(game.world.doors?.filter(({ open }) => !open) ?? []);
  const to = ways?.toward(pos, goal, state === "return") ?? goal;
  creature.way = { to, goal: { x: goal.x, z: goal.z }, direct: to === goal, until: game.clock + KEEP_S };
  return to;
}

/** Whether a creature goes round a corner now: it then looks along its way, and not through the rock. */
export const roundCorner = ({ way, game }: Creature): boolean => !!way && !way.direct && game.clock <= way.until;

/** Whether nothing hides a point from a creature: no rock, no closed door and no wall. Lava hides nobody. */
export function sees(creature: Creature, point: GroundPoint): boolean {
  const { game, pos } = creature;
  const { grid } = game.world;
  if (grid.parted(pos, point)) return false;
  const region = walledRegion(creature);
  const open = region && sightPlan(region);
  return !open || freeWay(open, grid, pos, point, 0.05);
}

/** Whether a wall keeps a player's blow from somebody. Creatures of a server know no walls, so none protects them. */
export const isBehindWall = (target: CombatTarget, striker: GroundPoint): boolean =>
  !target.isPlayer && !target.isRemote && target.net == null && !sees(target as Creature, striker);
