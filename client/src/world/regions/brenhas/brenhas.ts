/** Brenhas Escuras: a forest in which noon looks like dusk. */
import { Color, type MeshStandardMaterial } from "three";
import { flagsOf } from "../../../render/flags";
import { occlusionCutout } from "../../../render/materials/occlusion-cutout";
import type { MaterialSet } from "../../../render/types";
import { glowDecalMaterial } from "../../fire-light";
import { hillShade, mapDisc, mapPixel, paintGround } from "../../minimap";
import { BRENHAS, BRENHAS_PLACES, brenhasHeight, brenhasRoadDist } from "../../terrain/regions/brenhas";
import { buildRays, type Rays } from "../rays";
import { defineRegion, type Site } from "../site";
import { buildForest, buildPond, woodsMaterials } from "./nature";
import { blocked, thicket } from "./scatter";
import { buildBandits, buildCircle, buildCoastGate, buildGrove, buildJetty, buildOldOak } from "./sights";
import { buildSigns } from "./signs";
import { buildVillage } from "./village";
import { buildWeavers, threadMaterial } from "./weavers";

const RAYS: Rays = {
  ...{ seed: 740873, light: [0.09, 0.08, 0.04], most: 500, apart: 11 },
  // Takes the region's own coordinates, as `thicket` and `brenhasHeight` do. The lower bound on
  // height keeps rays off water and its edge.
  fits(x, z) {
    const h = brenhasHeight(x, z);
    return h > 0.4 && h < 22 && thicket(x, z) > 0.3 && !blocked(x, z, -1);
  },
};

export const brenhas = defineRegion({
  frame: BRENHAS,
  segments: { alto: 190, medio: 150, baixo: 110 },
  materials,
  steps: [
    buildPond,
    buildForest,
    (site) => buildRays(site, RAYS),
    buildVillage,
    buildCoastGate,
    buildBandits,
    buildCircle,
    buildOldOak,
    buildWeavers,
    buildJetty,
    buildGrove,
    buildSigns,
  ],
  map: paintMap,
});

function materials({ M, T }: Pick<Site, "M" | "T">): MaterialSet {
  // A new set, so the entries added below do not end up in `M`.
  const own = woodsMaterials(M);
  const twin = (name: string, from: string, color: number): MeshStandardMaterial => {
    // Cloned before it is tinted: `multiply` changes the colour in place and would otherwise tint
    // everything that uses the source.
    const material = own[from]!.clone() as MeshStandardMaterial;
    material.name = name;
    material.color.multiply(new Color(color));
    own[name] = material;
    return material;
  };
  twin("tallow", "plaster", 0xe8dcb0);
  // White leaves the colour unchanged in `twin`; `setRGB` then replaces it outright, so only the
  // other properties of `clothTan` remain.
  twin("sac", "clothTan", 0xffffff).color.setRGB(0.62, 0.6, 0.5);
  twin("pitch", "darkstone", 0x30302c);
  const flame = own["glow"].clone();
  flame.name = "candle flame";
  flame.emissive.setHex(0xffb84a);
  flame.emissiveIntensity = 3;
  flagsOf(flame).noShadow = true;
  own["candleflame"] = flame;
  const rune = own["glow"].clone();
  rune.name = "druids' lines";
  rune.emissive.setHex(0xb8d060);
  rune.emissiveIntensity = 1.1;
  own["rune"] = occlusionCutout(rune, "rune");
  own["silk"] = threadMaterial();
  own["sunlight"] = glowDecalMaterial(T.pool, 0xffe0a0);
  return own;
}

function paintMap(context: CanvasRenderingContext2D, size: number): void {
  const { cx, half } = BRENHAS;
  paintGround(context, size, BRENHAS, (heights) => (i, j, x, z, h, out) => {
    // From world x to the region's own, which `thicket` and `brenhasRoadDist` expect.
    const lx = x - cx;
    if (h < 0) {
      // Water darkens down to a depth of 2.5 and no further: at 1.25 the colour is [20, 27, 22],
      // from 2.5 on [14, 20, 16]. It returns early, so it gets no hill shade.
      const deep = Math.min(1, -h / 2.5);
      out.set([26 - 12 * deep, 34 - 14 * deep, 28 - 12 * deep]);
      return;
    }
    // Higher ground is lighter, 0.9 at height 10, capped at 1.2 from height 25.
    const light = Math.min(1.2, 0.7 + 0.02 * h);
    let color = thicket(lx, z) < 0.4 ? [70 * light, 78 * light, 54 * light] : [40 * light, 54 * light, 36 * light];
    // Comes after the forest colour because it replaces it. Roads ignore `light` but still get the
    // hill shade.
    if (brenhasRoadDist(lx, z) < 2.2) color = [96, 82, 60];
    const shade = hillShade(heights, size, (2 * half) / size, i, j);
    for (let k = 0; k < 3; k++) out[k] = Math.min(255, color[k]! * shade);
  });
  // The discs go on last, or the painted ground would cover them.
  const pixel = mapPixel(size, half);
  mapDisc(context, pixel, BRENHAS_PLACES.post, 5, "#8a6a44");
  mapDisc(context, pixel, BRENHAS_PLACES.circle, 3, "#5a5a5a");
}
