/** Charneca de Cinzaterra: burnt wood, basalt and lava round a palisaded post. */
import { FrontSide, type Mesh, type MeshStandardMaterial } from "three";
import { glowDecalMaterial } from "../../fire-light";
import { gateway } from "../../gates";
import { hillShade, mapDisc, mapPixel, paintGround } from "../../minimap";
import { boxArch } from "../../post-pieces";
import { buildAshStories } from "../../stories/ash-places";
import { ASH, ASH_LAYOUT } from "../../terrain/regions/ash";
import { distTo } from "../../terrain/regions/shared";
import type { GroundPoint } from "../../types";
import { rootsOf } from "../kit-trees";
import { buildMasmorraEntrance } from "../masmorra-entrance";
import { defineRegion, type Site } from "../site";
import { standThrees } from "../threes";
import { CRACKED } from "./cracked";
import { buildAshFires } from "./fires";
import { buildAshNature, burntMaterials } from "./nature";
import { buildAshPost } from "./post";
import { scatterCharred } from "./scatter";
import { buildVargaGate } from "./varga-gate";

export const ash = defineRegion({
  frame: ASH,
  segments: { alto: 180, medio: 140, baixo: 100 },
  materials: ({ M, T }) => ({ ...burntMaterials(M), pool: glowDecalMaterial(T.pool) }),
  steps: [
    buildAshFires,
    buildAshNature,
    buildAshPost,
    buildGates,
    ({ grp, world, M }) => buildMasmorraEntrance(grp, world, M, "forja"),
    buildVargaGate,
    buildAshStories,
    (site) =>
      standThrees(
        site,
        CRACKED,
        rootsOf(
          site,
          scatterCharred(site.quality),
          { kit: "ash", model: "arvore_carbonizada" },
          { tone: "charred", size: 0.85, heart: [0.5, 0.42, 0.38] },
        ),
      ),
  ],
  finish: kindleKit,
  map: paintMap,
});

/** The arches to the valley and to the swamp. One passes through them westward and eastward. */
function buildGates(site: Site): void {
  const gate = (place: GroundPoint, besideX: number, to: string, label: string): void => {
    const at = site.at(place, besideX);
    boxArch(site, at, { stone: "gatestone" });
    site.world.interactables.push(gateway(to, { x: at.x, z: at.z, r: 3.6 }, label));
  };
  gate(ASH_LAYOUT.gate, -4, "vale", "Voltar ao Vale");
  gate(ASH_LAYOUT.east, 4, "swamp", "Pântano de Morvane (área vermelha)");
}

/** Embers glow in the kit's models: as red as coals, or by day they would pass for fresh wood. */
function kindleKit({ grp }: Site): void {
  grp.traverse((object) => {
    const { material } = object as Mesh<never, MeshStandardMaterial>;
    if (material?.name !== "cinzaterra") return;
    material.emissiveIntensity = 2.2;
    material.emissive.setRGB(1, 0.3, 0.1);
    // Where a trunk gives way its roots close it: from within one would see fresh wood.
    material.side = FrontSide;
  });
}

/** Dark ground, the post and the lava. */
function paintMap(context: CanvasRenderingContext2D, size: number): void {
  const { post, pools } = ASH_LAYOUT;
  const { cx, cz, half } = ASH;
  paintGround(context, size, ASH, (heights) => (i, j, x, z, h, out) => {
    const inPost = distTo(x - cx, z - cz, post) < 6;
    const light = inPost ? 1 : Math.min(1.25, 0.55 + 0.03 * h) * hillShade(heights, size, (2 * half) / size, i, j);
    const [r, g, b] = inPost ? [120, 90, 60] : [78, 72, 68];
    out[0] = r * light;
    out[1] = g * light;
    out[2] = b * light;
  });
  const pixel = mapPixel(size, half);
  for (const [x, z, r] of pools) mapDisc(context, pixel, { x, z }, Math.max(1.5, (r / half) * 0.5 * size), "#ff6a1a");
}
