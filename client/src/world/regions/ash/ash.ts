/** Charneca de Cinzaterra: burnt wood, basalt and lava round a palisaded post. */
import type { Mesh, MeshStandardMaterial, Object3D } from "three";
import { MeshBatcher } from "../../../render/geometry/mesh-batcher";
import type { Quality } from "../../../render/types";
import type { AreaBuildContext } from "../../areas/types";
import { glowDecalMaterial } from "../../fire-light";
import { gateStone, gateTo } from "../../gates";
import { hillShade, paintGround, REGION_MINIMAPS, regionMinimap } from "../../minimap";
import { boxArch } from "../../post-pieces";
import { AREA_DEFS } from "../../rules/areas";
import { ASH, ASH_LAYOUT, ashHeight } from "../../terrain/regions/ash";
import { distTo } from "../../terrain/regions/shared";
import { drawnGround } from "../../terrain-mesh";
import type { GroundPoint, MinimapInfo } from "../../types";
import { buildMasmorraEntrance } from "../masmorra-entrance";
import { buildAshFires } from "./fires";
import { buildAshNature, burntMaterials } from "./nature";
import { buildAshPost } from "./post";
import { buildVargaGate } from "./varga-gate";

const SEGMENTS: Record<Quality, number> = { alto: 180, medio: 140, baixo: 100 };

/** What all steps of the build share. */
export interface Heath extends AreaBuildContext {
  batcher: MeshBatcher;
  /** Placed copies of kit models, merged at the end. */
  copies: Object3D[];
  /** The ground as it is drawn, in world metres. */
  drawn(x: number, z: number): number;
}

/** An arch that one passes through eastward or westward; `x` and `z` in local metres. */
function gate({ world, batcher }: Heath, { x, z }: GroundPoint, to: string, label: string): void {
  const at = { x: ASH.cx + x, y: ashHeight(x, z), z: ASH.cz + z };
  boxArch({ batcher, world }, at, { stone: "gatestone" });
  world.interactables.push(gateTo(to, { x: at.x, z: at.z, r: 3.6 }, label));
}

export function buildAsh(context: AreaBuildContext): void {
  const { grp, T, quality, makeTerrain, mergeStatic } = context;
  const segments = SEGMENTS[quality];
  grp.add(makeTerrain(ASH.cx, ASH.cz, ASH.half, segments));

  const M = burntMaterials(context.M);
  M["gatestone"] = gateStone(context.M);
  M["pool"] = glowDecalMaterial(T.pool);
  const drawn = drawnGround(ASH.cx, ASH.cz, ASH.half, segments);
  const heath: Heath = { ...context, M, batcher: new MeshBatcher(), copies: [], drawn };
  buildAshFires(heath);
  buildAshNature(heath);
  buildAshPost(heath);
  const { gate: west, east } = ASH_LAYOUT;
  gate(heath, { x: west.x - 4, z: west.z }, "vale", "Voltar ao Vale");
  gate(heath, { x: east.x + 4, z: east.z }, "swamp", "Pântano de Morvane (área vermelha)");

  heath.batcher.flush(grp, M);
  if (heath.copies.length === 0) return;
  mergeStatic(grp, heath.copies, { cast: true });
  grp.traverse((object) => {
    const { material } = object as Mesh<never, MeshStandardMaterial>;
    if (material?.name === "cinzaterra") material.emissiveIntensity = 2.2;
  });
}

/** Dark ground, the post and the lava. */
export function ashMinimap(): MinimapInfo {
  const { post, pools } = ASH_LAYOUT;
  const { cx, cz, half } = ASH;
  return regionMinimap(ASH, (context, size) => {
    paintGround(context, size, ASH, (heights) => (i, j, x, z, h, out) => {
      const inPost = distTo(x - cx, z - cz, post) < 6;
      const light = inPost ? 1 : Math.min(1.25, 0.55 + 0.03 * h) * hillShade(heights, size, (2 * half) / size, i, j);
      const [r, g, b] = inPost ? [120, 90, 60] : [78, 72, 68];
      out[0] = r * light;
      out[1] = g * light;
      out[2] = b * light;
    });
    context.fillStyle = "#ff6a1a";
    for (const [x, z, r] of pools) {
      context.beginPath();
      const radius = Math.max(1.5, (r / half) * 0.5 * size);
      context.arc(((x / half + 1) / 2) * size, ((z / half + 1) / 2) * size, radius, 0, 2 * Math.PI);
      context.fill();
    }
  });
}

REGION_MINIMAPS[ASH.key] = ashMinimap;
AREA_DEFS[ASH.key]!.build = (context) => {
  buildAsh(context);
  buildMasmorraEntrance(context.grp, context.world, context.M, "forja");
  buildVargaGate(context);
};
