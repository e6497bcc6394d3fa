/** Where every area outside the valley lies. */
import { table } from "../../base/table";
import { ISLAND_REGION } from "../../island/rules/layout";
import { CRYPT } from "./dungeons/crypt";
import { MASMORRAS, masmorraGap } from "./dungeons/levels";
import { ASH } from "./regions/ash";
import { BRENHAS } from "./regions/brenhas";
import { COAST } from "./regions/coast";
import { DESFILADEIRO } from "./regions/desfiladeiro";
import { ERMO } from "./regions/ermo";
import { GRUTAS } from "./regions/grutas";
import { ICE } from "./regions/ice";
import { SWAMP } from "./regions/swamp";
import { VARGA } from "./regions/varga";
import { terrainAt } from "./space";
import type { RegionFrame } from "./types";

const FRAMES = {
  ash: ASH,
  dungeon: CRYPT,
  swamp: SWAMP,
  ice: ICE,
  covas: MASMORRAS.covas,
  forja: MASMORRAS.forja,
  coast: COAST,
  grutas: GRUTAS,
  brenhas: BRENHAS,
  desfiladeiro: DESFILADEIRO,
  ermo: ERMO,
  sepulcro: MASMORRAS.sepulcro,
  varga: VARGA,
  ilha: ISLAND_REGION,
} satisfies { [key: string]: RegionFrame };

/** Key of an area outside the valley. */
export type RegionKey = keyof typeof FRAMES;

export const REGIONS = table<string, RegionFrame>(FRAMES);

/** The frame of the area at a world x; null in the valley and where no area lies. */
export function regionAt(x: number): RegionFrame | null {
  const terrain = terrainAt(x);
  return terrain === masmorraGap ? null : (REGIONS[terrain.key] ?? null);
}
