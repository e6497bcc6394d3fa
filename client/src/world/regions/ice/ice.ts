/** Picos Gelados: clean, high and proud; the dragon's own. */
import { MeshStandardMaterial } from "three";
import { iceMaterial } from "../../frost";
import { hillShade, paintGround } from "../../minimap";
import { ICE } from "../../terrain/regions/ice";
import { buildErmoGate } from "../ermo/gate";
import { defineRegion } from "../site";
import { snowRocksIn } from "../snow-rocks";
import { standThrees } from "../threes";
import { buildPeakNature, peakMaterials, pineHollows } from "./nature";
import { buildDragonLair, buildFort, buildIceGates, buildPeakSigns } from "./places";
import { dragonsPrey } from "./prey";
import { WEDGES } from "./wedges";

/**
 * Describes the region as data for defineRegion: the frame and fineness of its ground, its
 * materials, the steps that fill it and the painter of its map. The materials begin as a toned
 * copy of the shared set, and two more are added on top.
 */
export const ice = defineRegion({
  frame: ICE,
  segments: { alto: 180, medio: 140, baixo: 100 },
  materials: ({ M }) => ({
    ...peakMaterials(M),
    gelo: iceMaterial(0.78),
    scorched: new MeshStandardMaterial({ name: "scorched", color: 0x23262c, roughness: 0.45 }),
  }),
  steps: [
    buildPeakNature,
    buildFort,
    buildIceGates,
    buildErmoGate,
    buildDragonLair,
    buildPeakSigns,
    (site) => standThrees(site, WEDGES, [...snowRocksIn(site), ...dragonsPrey(site), ...pineHollows(site)]),
  ],
  map(context, size) {
    // Light rises with height from 0.7 at zero and stops at 1.2, reached near 42 metres. Ground
    // below zero takes no hill shade, so it stays even.
    paintGround(context, size, ICE, (heights) => (i, j, _x, _z, h, out) => {
      const light =
        Math.min(1.2, 0.7 + 0.012 * h) * (h < 0 ? 1 : hillShade(heights, size, (2 * ICE.half) / size, i, j));
      out[0] = 190 * light;
      out[1] = 200 * light;
      out[2] = 215 * light;
    });
  },
});
