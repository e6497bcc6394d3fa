/** Where players may be attacked, and where nobody may. */

import type { Circle } from "../../base/points";
import { REGIONS, regionAt } from "../terrain/frames";
import { distTo } from "../terrain/regions/shared";
import type { RegionFrame } from "../terrain/types";
import { AREAS } from "../terrain/valley";
import type { LawZone } from "./types";

/** The red areas: who dies there leaves what he carries. */
export const LAWLESS: ReadonlySet<string> = new Set(
  Object.values(REGIONS)
    .filter(({ red }) => red)
    .map(({ key }) => key),
);

/** Whether a world point lies within the region's safe circle, widened by some metres. */
export const inSafePost = ({ cx, cz, post }: RegionFrame, x: number, z: number, margin: number): boolean =>
  post !== null && distTo(x - cx, z - cz, post) <= post.r + margin;

export function riskAtPoint(x: number, z: number): LawZone {
  if (distTo(x, z, AREAS.town) < AREAS.town.r + 2) return "protegida";
  const frame = regionAt(x);
  if (!frame) return "ordeira";
  if (inSafePost(frame, x, z, 2)) return "protegida";
  return frame.red ? "semlei" : "ordeira";
}

/** The safe circles by their region. On the island animals live. */
const HAVENS = new Map<RegionFrame, Circle>();
for (const frame of Object.values(REGIONS)) {
  const { key, cx, cz, post } = frame;
  if (post && key !== "ilha") HAVENS.set(frame, { x: cx + post.x, z: cz + post.z, r: post.r + 2 });
}

/** The safe circle that holds a point, the town's or that of a region's post: wild creatures do not step in. */
export function havenAt(x: number, z: number): Circle | null {
  const frame = regionAt(x);
  const haven = frame ? HAVENS.get(frame) : AREAS.town;
  return haven && distTo(x, z, haven) < haven.r ? haven : null;
}
