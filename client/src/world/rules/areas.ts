/**
 * The registry of areas: names, subtitles, seeds, model kits. Every area but the valley is built when somebody goes
 * there: `regions/builders.ts` sets the entries' `build`.
 */
import { table } from "../../base/table";
import { LANDS } from "../../data/lands/lands";
import type { Land } from "../../data/lands/types";
import { regionAt } from "../terrain/frames";
import type { AreaDef, SpawnZone } from "./types";
import { MUNDI, VALE_MUNDI } from "./world-map";

export { MUNDI };

/** The area that always stands. */
export const BASE_AREA = "vale";

/** The valley's own record; it is not in the registry, for it is never mounted. */
export const VALE_DEF = {
  id: BASE_AREA,
  name: "Vale de Aurora",
  sub: "Tier 1 e 2 · Vila de Aurora",
  mundi: VALE_MUNDI,
};

/** By area key, in the order of registration. */
export const AREA_DEFS = table<AreaDef>([]);

export function defineArea(def: Omit<AreaDef, "kits"> & Partial<Pick<AreaDef, "kits">>): AreaDef {
  const entry: AreaDef = { kits: {}, ...def };
  AREA_DEFS[entry.id] = entry;
  return entry;
}

for (const [id, { frame, sub, seed, kits, map }] of Object.entries<Land>(LANDS))
  defineArea({ id, name: frame.name, sub, seed, kits, ...(map.entry && { mundi: map.entry }) });

/** Key of the area at a world x, "vale" where no other lies. */
export const areaKeyAt = (x: number): string => regionAt(x)?.key ?? BASE_AREA;

/** The areas to which a way leads from the valley. One that nobody builds yet has closed gates, and what lies behind it, too. */
export function openAreas(): ReadonlySet<string> {
  const open = new Set([BASE_AREA]);
  const isWay = (one: string, other: string): boolean =>
    !!MUNDI[one]?.liga?.includes(other) || !!(other === BASE_AREA ? VALE_MUNDI : MUNDI[other])?.liga?.includes(one);
  // A set hands out what is added while it is read.
  for (const here of open)
    for (const [id, { build }] of Object.entries(AREA_DEFS)) if (build && isWay(id, here)) open.add(id);
  return open;
}

export const areaName = (id: string): string => AREA_DEFS[id]?.name ?? VALE_DEF.name;

export const zoneArea = (zone: Pick<SpawnZone, "region">): string => zone.region ?? BASE_AREA;
