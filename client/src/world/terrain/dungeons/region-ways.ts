import type { RegionFrame } from "../types";
import { CRYPT, CRYPT_MAP, CRYPT_ORIGIN } from "./crypt";
import { floorPlan } from "./free-way";
import { MASMORRAS, type MasmorraKey } from "./levels";
import { PLAN_CELL } from "./plan";
import { Ways } from "./ways";

const made = new Map<string, Ways>();

/** The ways of a place with walls, searched in the cells of its plan. */
export function waysIn(region: RegionFrame): Ways | null {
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
