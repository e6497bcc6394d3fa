/** Ermo Calado: the storm has won, and nobody calls. The richest valorita of all lies here. */
import type { MeshStandardMaterial } from "three";
import { fbm } from "../../../base/noise";
import { lerp } from "../../../base/numbers";
import { mergeByCell } from "../../areas/merge";
import { shaded, wearTwins } from "../../areas/twins";
import { glowDecalMaterial } from "../../fire-light";
import { recentreFarMeshes } from "../../frost";
import { hillShade, mapDisc, mapPixel, paintGround } from "../../minimap";
import { ERMO, ERMO_PLACES, ermoRoadDist, ermoSnowWeight } from "../../terrain/regions/ermo";
import { defineRegion, type Site } from "../site";
import { snowRocksIn } from "../snow-rocks";
import { standThrees } from "../threes";
import { buildAtalaia, buildWasteGate } from "./atalaia";
import { BROKEN } from "./broken";
import { buildDeadLake, buildStorm, buildWasteNature, wasteMaterials } from "./nature";
import { buildChapel, buildHuntersCamp, buildLakeShore, buildRift, buildSepulcroDoor, buildThrone } from "./places";
import { buildWasteSigns } from "./signs";

export const ermo = defineRegion({
  frame: ERMO,
  segments: { alto: 200, medio: 160, baixo: 110 },
  materials({ M, T }) {
    const own = wasteMaterials(M);
    const beacon = (own["crystal"] as MeshStandardMaterial).clone();
    beacon.name = "beacon";
    beacon.color.set(0x2a5a8a);
    beacon.emissive.set(0x3a8aff);
    beacon.emissiveIntensity = 1.5;
    return { ...own, beacon, "cold pool": glowDecalMaterial(T.glow, 0x3a8aff) };
  },
  steps: [
    buildDeadLake,
    buildWasteNature,
    buildAtalaia,
    buildWasteGate,
    buildHuntersCamp,
    buildChapel,
    buildThrone,
    buildRift,
    buildLakeShore,
    buildSepulcroDoor,
    buildStorm,
    buildWasteSigns,
    (site) => standThrees(site, BROKEN, snowRocksIn(site)),
    mergeKit,
  ],
  finish({ grp }) {
    recentreFarMeshes(
      grp,
      ({ geometry, material }) => geometry.hasAttribute("splatA") || "isShaderMaterial" in material,
    );
  },
  map: paintMap,
});

/** Wide cells: the waste is empty, and its pieces are few. Snow is as grey here as on the ground. */
function mergeKit({ grp, copies }: Site): void {
  wearTwins([grp, ...copies], (own) => (own.name === "picos" ? shaded(own, "picos waste", 0.62, 0.62, 0.64) : own));
  mergeByCell(grp, copies.splice(0), 64, true);
}

function paintMap(context: CanvasRenderingContext2D, size: number): void {
  const { cx, half } = ERMO;
  paintGround(context, size, ERMO, (heights) => (i, j, x, z, h, out) => {
    if (h < 0) {
      const deep = Math.min(1, -h / 3);
      out[0] = 44 - 20 * deep;
      out[1] = 52 - 22 * deep;
      out[2] = 60 - 22 * deep;
      return;
    }
    const snow = ermoSnowWeight(h, fbm(0.05 * x + 3, 0.05 * z - 7, 3));
    const light = Math.min(1.2, 0.7 + 0.012 * h);
    const onTrail = ermoRoadDist(x - cx, z) < 2.2;
    const shade = hillShade(heights, size, (2 * half) / size, i, j);
    out[0] = shade * (onTrail ? 96 : light * lerp(92, 176, snow));
    out[1] = shade * (onTrail ? 86 : light * lerp(90, 186, snow));
    out[2] = shade * (onTrail ? 74 : light * lerp(88, 200, snow));
  });
  const pixel = mapPixel(size, half);
  mapDisc(context, pixel, ERMO_PLACES.post, 5, "#8a6a44");
  mapDisc(context, pixel, ERMO_PLACES.sep, 3.5, "#0a0c10");
}
