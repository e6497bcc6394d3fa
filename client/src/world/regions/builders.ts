/** Every region and dungeon that can be entered, by its key. `site.ts` says how one is added. */
import { REGION_MINIMAPS } from "../minimap";
import { AREA_DEFS } from "../rules/areas";
import type { RegionKey } from "../terrain/frames";
import { ash } from "./ash/ash";
import type { Region } from "./site";

const BUILDERS: { readonly [key in RegionKey]?: Region } = { ash };

/** Tells the registry of areas and the maps who builds them. Before that, only the valley can be entered. */
export function openRegions(): void {
  for (const [key, { build, minimap }] of Object.entries(BUILDERS)) {
    AREA_DEFS[key]!.build = build;
    REGION_MINIMAPS[key] = minimap;
  }
}
