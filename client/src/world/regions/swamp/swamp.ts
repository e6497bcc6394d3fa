/** Pântano de Morvane: black water, peat and sick moss under amber lanterns. Here the law ends. */
import { MeshBasicMaterial, MeshStandardMaterial } from "three";
import { flagsOf } from "../../../render/flags";
import { occlusionCutout } from "../../../render/materials/occlusion-cutout";
import { hillShade, paintGround } from "../../minimap";
import { distTo } from "../../terrain/regions/shared";
import { SWAMP, SWAMP_PLACES, swampHeight } from "../../terrain/regions/swamp";
import { buildDesfiladeiroGate } from "../desfiladeiro/gate";
import { buildRays, type Rays } from "../rays";
import { defineRegion, type Site } from "../site";
import { standThrees } from "../threes";
import { buildSwampNature, swampMaterials } from "./nature";
import { buildSwampWater, SEGMENTS } from "./pools";
import { KNEE } from "./scatter";
import { buildAltar, buildLair, buildMausoleum, buildPalafitas, buildSwampGates } from "./sights";
import { buildSwampSigns, buildWisps } from "./signs";
import { STILTS } from "./stilts";

/** What stands in the swamp, and the water, with pools below whatever lies in one. Nothing sinks to the bottom of what is open. */
function furnish(site: Site): void {
  // Ground deeper than `KNEE` counts as lying at that depth, so what is set down in deep water
  // stands no lower.
  const afloat = (x: number, z: number): number => Math.max(site.drawn(x, z), -KNEE);
  // `standThrees` runs first, as the water needs its answer to know where things stand. It gets a
  // copy of the site, so the raised ground does not reach the water. It also reads `world.grid`
  // and `site.near` at this moment: steps that add to either must come before this one.
  buildSwampWater(site, standThrees({ ...site, drawn: afloat }, STILTS));
}

/** Where the crowns have gaps. */
const RAYS: Rays = {
  ...{ seed: 23050, light: [0.075, 0.075, 0.042], most: 200, apart: 24 },
  fits(x, z) {
    const h = swampHeight(x, z);
    // Rays fall on dry ground of middling height only, and none within 24 m of the post's middle.
    return h > 0.1 && h < 6 && distTo(x, z, SWAMP_PLACES.post) > 24;
  },
};

export const swamp = defineRegion({
  frame: SWAMP,
  segments: SEGMENTS,
  materials({ M }) {
    const own = swampMaterials(M);
    // A clone, because the bark itself must keep its name and colour when these are changed below.
    const thatch = own.bark.clone();
    thatch.name = "thatch swamp";
    // The colour multiplies the surface's own: red and green rise by 15 percent and blue falls to
    // 0.72, which turns bark towards straw.
    thatch.color.setRGB(1.15, 1.15, 0.72);
    occlusionCutout(thatch, "thatch");
    // `signs.ts` asks for this material by the name "red dust".
    const dust = own["stone outdoors"]!.clone() as MeshStandardMaterial;
    dust.name = "red dust";
    dust.color.set(0x94705c);
    // The base colour is nearly black, so what one sees is mostly the emissive colour times
    // `strength`.
    const glowing = (name: string, color: number, emissive: number, strength: number): MeshStandardMaterial => {
      const made = new MeshStandardMaterial({ name, color, emissive, emissiveIntensity: strength, roughness: 0.6 });
      flagsOf(made).noShadow = true;
      return made;
    };
    // `own` is spread first, so an entry of the same name further down would replace it.
    return {
      ...own,
      ...{ thatch, "red dust": dust, void: new MeshBasicMaterial({ name: "void", color: 0x020303 }) },
      wisp: glowing("wisp", 0x1a2a12, 0x8fe07a, 2.2),
      brew: glowing("brew", 0x0e1a08, 0x6ac040, 1.3),
    };
  },
  steps: [
    buildSwampNature,
    buildPalafitas,
    buildAltar,
    buildMausoleum,
    buildSwampGates,
    buildDesfiladeiroGate,
    buildLair,
    buildSwampSigns,
    buildWisps,
    furnish,
    (site) => buildRays(site, RAYS),
  ],
  map(context, size) {
    paintGround(context, size, SWAMP, (heights) => (i, j, _x, _z, h, out) => {
      // Water is painted flat. Only land is shaded by its slope, for which `hillShade` needs the
      // metres that one pixel covers.
      const shade = h < 0 ? 1 : hillShade(heights, size, (2 * SWAMP.half) / size, i, j);
      // Land grows lighter with height: at h = 5 it is 78, 86, 59 before shading, against 58, 66,
      // 44 at the shore.
      const [r, g, b] = h < 0 ? [28, 40, 30] : [58 + 4 * h, 66 + 4 * h, 44 + 3 * h];
      out[0] = r * shade;
      out[1] = g * shade;
      out[2] = b * shade;
    });
  },
});
