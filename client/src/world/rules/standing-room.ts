/** Where a body can stand: on floor, out of deep water, outside of obstacles and of others. */
import { groundDist } from "../../base/distance";
import { TAU } from "../../base/numbers";
import type { Circle, GroundPoint } from "../../base/points";
import { SEA_LEVEL } from "../terrain/bands";
import { floorPlan } from "../terrain/dungeons/free-way";
import { regionAt } from "../terrain/frames";
import { heightAt } from "../terrain/space";
import type { CollisionGrid } from "./collision";

/** The living wade no deeper. */
const WADE = SEA_LEVEL - 1.2;

/** How far from the wished point one looks, and metres between two rings of the search. */
const REACH = 2.5;
const RING = 0.5;

/** How far whoever was saved where nobody can stand may be moved. The canyon's plateau is this wide in its corners. */
export const FOOTING_REACH = 190;

export interface StandingWishes {
  /** Radius of the body. */
  girth?: number;
  /** Metres from the wished point. */
  reach?: number;
  /** Others who stand there already. */
  others?: readonly Circle[];
}

export function canStand(grid: Pick<CollisionGrid, "any">, { x, z }: GroundPoint, girth = 0.4): boolean {
  const region = regionAt(x);
  const floor = floorPlan(region);
  if (floor && !floor(x, z)) return false;
  if (region && Math.max(Math.abs(x - region.cx), Math.abs(z - region.cz)) > region.half) return false;
  return heightAt(x, z) >= WADE && !grid.any(x, z, girth);
}

/** The wished point, or the nearest round it where a body can stand; null when there is none within reach. */
export function standingRoom(
  grid: Pick<CollisionGrid, "any">,
  wish: GroundPoint,
  { girth = 0.4, reach = REACH, others = [] }: StandingWishes = {},
): GroundPoint | null {
  const free = (point: GroundPoint): boolean =>
    canStand(grid, point, girth) && others.every((other) => groundDist(other, point) >= other.r + girth);
  if (free(wish)) return { x: wish.x, z: wish.z };
  for (let r = RING; r <= reach; r += RING) {
    const count = Math.max(8, Math.round((TAU * r) / RING));
    for (let k = 0; k < count; k++) {
      const a = (k / count) * TAU;
      const point = { x: wish.x + r * Math.cos(a), z: wish.z + r * Math.sin(a) };
      if (free(point)) return point;
    }
  }
  return null;
}
