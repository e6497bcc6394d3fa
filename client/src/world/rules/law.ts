/** Where players may be attacked, and where nobody may. */
import { regionAt } from "../terrain/frames";
import { ASH_LAYOUT } from "../terrain/regions/ash";
import { COAST_PLACES } from "../terrain/regions/coast";
import { ICE_PLACES } from "../terrain/regions/ice";
import { distTo } from "../terrain/regions/shared";
import { SWAMP_PLACES } from "../terrain/regions/swamp";
import type { RegionFrame } from "../terrain/types";
import { AREAS } from "../terrain/valley";
import type { Circle, LawZone } from "../types";

/** The red areas: who dies there leaves what he carries. */
export const LAWLESS: ReadonlySet<string> = new Set(["swamp", "ice", "dungeon", "desfiladeiro", "ermo", "sepulcro"]);

/** Posts of the regions whose frame has none. */
const LAYOUT_POSTS: { readonly [region: string]: Circle | undefined } = {
  ash: ASH_LAYOUT.post,
  swamp: SWAMP_PLACES.post,
  ice: ICE_PLACES.post,
  coast: COAST_PLACES.post,
};

/** A region's safe circle, in its local metres. */
export const safePost = (frame: RegionFrame): Circle | null => frame.post ?? LAYOUT_POSTS[frame.key] ?? null;

/** Whether a world point lies within the region's safe circle, widened by some metres. */
export function inSafePost(frame: RegionFrame, x: number, z: number, margin: number): boolean {
  const post = safePost(frame);
  return post !== null && distTo(x - frame.cx, z - frame.cz, post) <= post.r + margin;
}

export function riskAtPoint(x: number, z: number): LawZone {
  if (distTo(x, z, AREAS.town) < AREAS.town.r + 2) return "protegida";
  const frame = regionAt(x);
  if (!frame) return "ordeira";
  if (inSafePost(frame, x, z, 2)) return "protegida";
  return LAWLESS.has(frame.key) ? "semlei" : "ordeira";
}
