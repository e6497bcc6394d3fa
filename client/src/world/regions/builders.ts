/** Every region and dungeon that can be entered, by its key. `site.ts` says how one is added. */

import { covas } from "../dungeons/covas";
import { crypt } from "../dungeons/crypt/crypt";
import { forja } from "../dungeons/forja";
import { sepulcro } from "../dungeons/sepulcro";
import { REGION_MINIMAPS } from "../minimap";
import { AREA_DEFS } from "../rules/areas";
import type { RegionKey } from "../terrain/frames";
import { ash } from "./ash/ash";
import { brenhas } from "./brenhas/brenhas";
import { coast } from "./coast/coast";
import { desfiladeiro } from "./desfiladeiro/desfiladeiro";
import { ermo } from "./ermo/ermo";
import { grutas } from "./grutas/grutas";
import { homestead } from "./homestead/homestead";
import { ice } from "./ice/ice";
import type { Region } from "./site";
import { swamp } from "./swamp/swamp";
import { varga } from "./varga/varga";

const BUILDERS: { readonly [key in RegionKey]?: Region } = {
  covas,
  forja,
  sepulcro,
  dungeon: crypt,
  ash,
  coast,
  grutas,
  brenhas,
  varga,
  swamp,
  desfiladeiro,
  ice,
  ermo,
  ilha: homestead,
};

/** Tells the registry of areas and the maps who builds them. Before that, only the valley can be entered. */
export function openRegions(): void {
  for (const [key, { build, minimap }] of Object.entries(BUILDERS)) {
    AREA_DEFS[key]!.build = build;
    REGION_MINIMAPS[key] = minimap;
  }
}
