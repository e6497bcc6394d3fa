/** Where every area outside the valley lies. */
import { table } from "../../base/table";
import { type LandKey, ofLands } from "../../data/lands/lands";
import { MASMORRAS, masmorraGap } from "./dungeons/levels";
import { terrainAt } from "./space";
import type { RegionFrame } from "./types";

/** Key of an area outside the valley. */
export type RegionKey = LandKey;

export const REGIONS = table<RegionFrame>([...ofLands(({ frame }) => frame), ...Object.entries(MASMORRAS)]);

/** The frame of the area at a world x; null in the valley and where no area lies. */
export function regionAt(x: number): RegionFrame | null {
  const terrain = terrainAt(x);
  return terrain === masmorraGap ? null : (REGIONS[terrain.key] ?? null);
}
