/** Desfiladeiro Rubro: heat and dust between ox-blood walls, and an ambush round every bend. */
import { MeshBasicMaterial } from "three";
import { flagsOf } from "../../../render/flags";
import { occlusionCutout } from "../../../render/materials/occlusion-cutout";
import { hillShade, mapDisc, mapPixel, paintGround } from "../../minimap";
import {
  canyonDistance,
  canyonPathDist,
  DESFILADEIRO,
  DESFILADEIRO_PLACES,
  DESFILADEIRO_POINTS,
} from "../../terrain/regions/desfiladeiro";
import { banksRound } from "../banks";
import { rootsOf } from "../kit-trees";
import { standInTheWay } from "../near-things";
import { defineRegion } from "../site";
import { standThrees } from "../threes";
import { bouldersIn } from "./boulders";
import { cliffs } from "./cliffs";
import { buildCanyonNature, buildVein, canyonMaterials, deadTreesIn } from "./nature";
import {
  buildArena,
  buildBastion,
  buildOrcCamp,
  buildRaidersCamp,
  buildRopeBridge,
  buildTrollDen,
  buildWestGate,
} from "./places";
import { buildCanyonSigns } from "./signs";
import { STACKS } from "./stacks";

export const desfiladeiro = defineRegion({
  frame: DESFILADEIRO,
  segments: { alto: 200, medio: 160, baixo: 110 },
  materials({ M }) {
    const own = canyonMaterials(M);
    // The bridge hangs between the camera and whoever walks below: he does not see it, nor its shadow.
    for (const [name, from] of [
      ["bridge wood", own.wood],
      ["bridge rope", own.clothTan],
    ] as const) {
      // Neither wood nor clothTan is replaced in canyonMaterials, so both are still the very
      // objects of M. The flag goes on a clone: set on the original, it would reach everything
      // else made of that material.
      const material = from.clone();
      material.name = name;
      flagsOf(material).noShadow = true;
      own[name] = occlusionCutout(material, name);
    }
    own["void"] = new MeshBasicMaterial({ name: "void", color: 0x080303 });
    return own;
  },
  steps: [
    buildCanyonNature,
    buildBastion,
    buildWestGate,
    buildRopeBridge,
    buildRaidersCamp,
    buildTrollDen,
    buildOrcCamp,
    buildArena,
    buildVein,
    buildCanyonSigns,
    (site) => {
      // One list serves both the obstacles and the drawing, so a walker is stopped where a wall is
      // seen.
      const walls = cliffs();
      standInTheWay(site.world.grid, walls);
      const banks = banksRound(DESFILADEIRO_POINTS.post, 40, "sand", [0, Math.PI, 0.354]);
      const roots = rootsOf(
        site,
        deadTreesIn(site),
        { kit: "rock", model: "arvore_carbonizada" },
        { tone: "root", size: 0.85, sunk: 0.36 },
      );
      // Boulders and dead trees come from what buildCanyonNature stored for this group, so that
      // step has to run first: before it both lists are empty. It has entered their obstacles too,
      // which is why only the walls go to standInTheWay.
      standThrees(site, STACKS, [...bouldersIn(site), ...walls, ...banks, ...roots]);
    },
  ],
  map: paintMap,
});

function paintMap(context: CanvasRenderingContext2D, size: number): void {
  const { cx, half } = DESFILADEIRO;
  paintGround(context, size, DESFILADEIRO, (heights) => (i, j, x, z, _h, out) => {
    // The map hands over world x, while the canyon's functions count x from the region's centre; z
    // needs no shift. Below zero is the canyon's floor, above it the wall.
    const d = canyonDistance(x - cx, z);
    const onTrack = d < 0 && canyonPathDist(x - cx, z) < 2.2;
    // The wall darkens away from its foot: 92, 52, 40 at d = 0, then 82, 46, 36 at d = 10, and
    // from d = 35 on it stays at 62, 32, 26.
    const wall = [92 - Math.min(30, d), 52 - Math.min(20, 0.6 * d), 40 - Math.min(14, 0.4 * d)] as const;
    const [r, g, b] = onTrack ? [150, 118, 86] : d < 0 ? [128, 84, 62] : wall;
    const shade = hillShade(heights, size, (2 * half) / size, i, j);
    out[0] = r * shade;
    out[1] = g * shade;
    out[2] = b * shade;
  });
  // Comes after the ground, which would otherwise cover it.
  mapDisc(context, mapPixel(size, half), DESFILADEIRO_PLACES.post, 5, "#8a6a44");
}
