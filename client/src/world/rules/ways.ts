import type { GroundPoint } from "../../base/points";
import { REGIONS } from "../terrain/frames";
import { areaKeyAt, BASE_AREA } from "./areas";
import { GATES, type GateSpot } from "./gate-table";
import { roundTheWall } from "./round-the-wall";

/** The first gate on the shortest way from one area to another; portals lead only home and are left out. */
function firstGate(from: string, to: string): GateSpot | null {
  const first = new Map<string, GateSpot | null>([[from, null]]);
  // A map hands out what is added while it is read.
  for (const [area, gate] of first) {
    if (area === to) return gate;
    for (const next of GATES[area] ?? []) if (!next.portal && !first.has(next.to)) first.set(next.to, gate ?? next);
  }
  return null;
}

/** The point itself, or the gate that leads on to its area. Null without a way. */
function inThisArea(to: GroundPoint, here: string): GroundPoint | null {
  const there = areaKeyAt(to.x);
  if (here === there) return to;
  const gate = firstGate(here, there);
  const { cx, cz } = REGIONS[here] ?? { cx: 0, cz: 0 };
  return gate && { x: cx + gate.x, z: cz + gate.z };
}

/** Where somebody has to go first who wants to reach a point, past walls and through gates. Null without a way. */
export function wayTo(to: GroundPoint, from: GroundPoint): GroundPoint | null {
  const here = areaKeyAt(from.x);
  const next = inThisArea(to, here);
  return next && here === BASE_AREA ? roundTheWall(next, from) : next;
}
