import type { GroundPoint } from "../../../base/points";
import type { CollisionGrid } from "../../rules/collision";
import { canyonFloor } from "../regions/desfiladeiro";
import { insideGrutas } from "../regions/grutas";
import type { RegionFrame } from "../types";
import { cryptWalkable } from "./crypt";
import { masmorraAt, masmorraWalkable } from "./levels";
import { planCharAt } from "./plan";

/** Under the land the ground is level everywhere, in the rock as well: plans say where the floor is. */

export type Floor = (x: number, z: number) => boolean;

/** Where one may stand at all in a place with walls; null where the ground itself says it. */
export function floorPlan(region: RegionFrame | null): Floor | null {
  if (!region) return null;
  if (region.key === "grutas") return insideGrutas;
  if (region.key === "desfiladeiro") return canyonFloor;
  if (region.key === "dungeon") return cryptWalkable;
  return region.masm ? masmorraWalkable : null;
}

/** Where nothing hides one from another: over floor, and over lava. */
export function sightPlan(region: RegionFrame | null): Floor | null {
  const floor = floorPlan(region);
  if (!floor || !region?.masm) return floor;
  return (x, z) => {
    const def = masmorraAt(x);
    const ch = def ? planCharAt(def, x, z) : " ";
    return ch !== "#" && ch !== " ";
  };
}

/** Longest piece in which a way is tested, metres, and half the width of whoever goes it. */
const PIECE = 0.35;
const GIRTH = 0.4;

/** Whether a straight way lies over floor, with no closed door or grate between. */
export function freeWay(floor: Floor, grid: CollisionGrid, from: GroundPoint, to: GroundPoint, girth = GIRTH): boolean {
  const dx = to.x - from.x;
  const dz = to.z - from.z;
  const pieces = Math.ceil(Math.hypot(dx, dz) / PIECE);
  for (let i = 1; i <= pieces; i++) {
    const x = from.x + (dx * i) / pieces;
    const z = from.z + (dz * i) / pieces;
    if (!floor(x, z) || grid.any(x, z, girth, "door")) return false;
  }
  return true;
}
