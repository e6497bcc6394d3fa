/**
 * The registry of areas: names, subtitles, seeds, model kits. Every area but the valley is built when somebody goes
 * there: `regions/builders.ts` sets the entries' `build`.
 */
import { table } from "../../base/table";
import { ISLAND_TEXTS } from "../../island/rules/layout";
import { MASMORRAS } from "../terrain/dungeons/levels";
import { REGIONS, type RegionKey, regionAt } from "../terrain/frames";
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

const ORDERLY = "ordeira: morrer aqui só desgasta o equipamento";
const RED = "área vermelha: aqui você pode sofrer ataques e perder o que carrega";

/** Model files; several areas share one. */
const CRYPT_KIT = "dungeon/criptas_kit.glb";
const ASH_PROPS = "cinzaterra/cinzaterra_props.glb";
const ASH_POST = "cinzaterra/cinzaterra_posto.glb";
const SWAMP_PROPS = "pantano/pantano_props.glb";
const SWAMP_POST = "pantano/pantano_posto.glb";
const ICE_PROPS = "picos/picos_props.glb";
const ICE_POST = "picos/picos_posto.glb";

/** The rest of what an area is; its place and name are in its frame. */
const ENTRIES: { readonly [id in RegionKey]: readonly [seed: number, sub: string, kits: AreaDef["kits"]] } = {
  ash: [42400, `Tier 3 · ${ORDERLY}`, { ash: ASH_PROPS, post: ASH_POST }],
  dungeon: [49455, "Tier 4 e 5 · área vermelha", { crypt: CRYPT_KIT }],
  swamp: [23040, "Tier 4 · área vermelha", { swamp: SWAMP_PROPS, swampPost: SWAMP_POST }],
  ice: [7392, "Tier 5 · área vermelha", { ice: ICE_PROPS, icePost: ICE_POST }],
  coast: [49239, `Tier 2 · ${ORDERLY}`, { basalt: ASH_PROPS, port: SWAMP_POST }],
  brenhas: [46304, `Tier 2–3 · ${ORDERLY}`, { forest: SWAMP_PROPS, village: SWAMP_POST }],
  desfiladeiro: [56927, `Tier 4 · ${RED}`, { rock: ASH_PROPS, fort: ASH_POST }],
  varga: [31376, `Tier 3 · ${ORDERLY}`, { post: ASH_POST }],
  ilha: [4512, ISLAND_TEXTS.sub, { port: SWAMP_POST }],
  grutas: [38567, "Tier 2 · masmorra ordeira: escura, leve uma tocha", { basalt: ASH_PROPS }],
  covas: [49317, MASMORRAS.covas.sub, { crypt: CRYPT_KIT, ash: ASH_PROPS }],
  ermo: [58528, `Tier 5 · ${RED}`, { ice: ICE_PROPS, crypt: CRYPT_KIT }],
  sepulcro: [24220, MASMORRAS.sepulcro.sub, { crypt: CRYPT_KIT, ice: ICE_PROPS }],
  forja: [61603, MASMORRAS.forja.sub, { crypt: CRYPT_KIT, ash: ASH_PROPS, post: ASH_POST }],
};
for (const [id, [seed, sub, kits]] of Object.entries(ENTRIES)) {
  const mundi = MUNDI[id];
  defineArea({ id, name: REGIONS[id]?.name ?? id, sub, seed, kits, ...(mundi && { mundi }) });
}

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
