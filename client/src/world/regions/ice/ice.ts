/** Picos Gelados: clean, high and proud; the dragon's own. */
import { MeshStandardMaterial } from "three";
import { iceMaterial } from "../../frost";
import { hillShade, paintGround } from "../../minimap";
import { ICE, ICE_PLACES } from "../../terrain/regions/ice";
import { distTo } from "../../terrain/regions/shared";
import { rockGeometry } from "../../vegetation/rocks";
import { buildErmoGate } from "../ermo/gate";
import { defineRegion } from "../site";
import { snowRocksIn } from "../snow-rocks";
import { type Strewn, strew } from "../strewn";
import { standThrees } from "../threes";
import { buildPeakNature, peakMaterials } from "./nature";
import { buildDragonLair, buildFort, buildIceGates, buildPeakSigns } from "./places";
import { dragonsPrey } from "./prey";
import { WEDGES } from "./wedges";

const { post, lair } = ICE_PLACES;
const open = (x: number, z: number): boolean => distTo(x, z, post) > post.r - 3 && distTo(x, z, lair) > lair.r;

/** Stones that look out of the snow. */
const STONES: Strewn = {
  ...{ shape: rockGeometry(9, 1), material: "snow rock", count: 320, seed: 7400, size: [0.2, 0.5], tall: 0.6 },
  fits: (x, z, h) => h < 22 && open(x, z),
};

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
    (site) => strew(site, STONES),
    (site) => standThrees(site, WEDGES, [...snowRocksIn(site), ...dragonsPrey(site)]),
  ],
  map(context, size) {
    paintGround(context, size, ICE, (heights) => (i, j, _x, _z, h, out) => {
      const light =
        Math.min(1.2, 0.7 + 0.012 * h) * (h < 0 ? 1 : hillShade(heights, size, (2 * ICE.half) / size, i, j));
      out[0] = 190 * light;
      out[1] = 200 * light;
      out[2] = 215 * light;
    });
  },
});
