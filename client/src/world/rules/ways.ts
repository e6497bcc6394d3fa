import type { GroundPoint } from "../../base/points";
import { REGIONS } from "../terrain/frames";
import { areaKeyAt } from "./areas";
import { GATES, type GateSpot } from "./gate-table";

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

/** Where somebody has to go who wants to reach a point: straight there, or to the gate that leads on. Null without a way. */
export function wayTo(to: GroundPoint, from: GroundPoint): GroundPoint | null {
  const [here, there] = [areaKeyAt(from.x), areaKeyAt(to.x)];
  if (here === there) return to;
  const gate = firstGate(here, there);
  const { cx, cz } = REGIONS[here] ?? { cx: 0, cz: 0 };
  return gate && { x: cx + gate.x, z: cz + gate.z };
}
