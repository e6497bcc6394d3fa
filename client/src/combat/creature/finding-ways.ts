import { groundDist } from "../../base/distance";
import { CRYPT, CRYPT_MAP, CRYPT_ORIGIN } from "../../world/terrain/dungeons/crypt";
import { floorPlan, freeWay, sightPlan } from "../../world/terrain/dungeons/free-way";
import { MASMORRAS, type MasmorraKey } from "../../world/terrain/dungeons/levels";
import { PLAN_CELL } from "../../world/terrain/dungeons/plan";
import { Ways } from "../../world/terrain/dungeons/ways";
import { regionAt } from "../../world/terrain/frames";
import type { RegionFrame } from "../../world/terrain/types";
import type { GroundPoint } from "../../world/types";
import type { Creature } from "../types";

/** How wild creatures get about where there are walls. In the open nothing here is asked. */

/** Seconds for which a creature keeps to its way. */
const KEEP_S = 0.3;

const made = new Map<string, Ways>();

/** The ways of a place with walls, searched in the cells of its plan. */
function waysIn(region: RegionFrame): Ways | null {
  const floor = floorPlan(region);
  if (!floor) return null;
  let ways = made.get(region.key);
  if (!ways) {
    const level = MASMORRAS[region.key as MasmorraKey];
    if (level) ways = new Ways(floor, level.orx, level.orz, PLAN_CELL * Math.max(level.cw, level.ch), PLAN_CELL);
    else if (region === CRYPT)
      ways = new Ways(floor, CRYPT_ORIGIN.x, CRYPT_ORIGIN.z, PLAN_CELL * CRYPT_MAP.length, PLAN_CELL);
    else ways = new Ways(floor, region.cx - region.half, region.cz - region.half, 2 * region.half, PLAN_CELL);
    made.set(region.key, ways);
  }
  return ways;
}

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

/** Whether nothing hides a point from a creature: neither rock nor a closed door. Lava hides nobody. */
export function sees(creature: Creature, point: GroundPoint): boolean {
  const region = walledRegion(creature);
  const open = region && sightPlan(region);
  return !open || freeWay(open, creature.game.world.grid, creature.pos, point, 0.05);
}
