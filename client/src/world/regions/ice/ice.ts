/** Picos Gelados: clean, high and proud; the dragon's own. */
import { MeshStandardMaterial } from "three";
import { iceMaterial } from "../../frost";
import { hillShade, paintGround } from "../../minimap";
import { ICE, ICE_PLACES } from "../../terrain/regions/ice";
import { distTo } from "../../terrain/regions/shared";
import { rockGeometry } from "../../vegetation/rocks";
import { buildErmoGate } from "../ermo/gate";
import { defineRegion, type Site } from "../site";
import { type Strewn, strew } from "../strewn";
import { buildPeakNature, peakMaterials } from "./nature";
import { buildDragonLair, buildFort, buildIceGates, buildPeakSigns } from "./places";

const { post, lair } = ICE_PLACES;
const open = (x: number, z: number): boolean => distTo(x, z, post) > post.r - 3 && distTo(x, z, lair) > lair.r;

/** Drifts that one wades through, and stones that look out of them. */
const DRIFTS: Strewn = {
  ...{ shape: rockGeometry(4, 2), material: "snow", count: 420, seed: 7399, size: [0.8, 1.6], tall: 0.2, yaw: 0.6 },
  fits: (x, z, h) => h < 20 && open(x, z),
};
const STONES: Strewn = {
  ...{ shape: rockGeometry(9, 1), material: "snow rock", count: 320, seed: 7400, size: [0.2, 0.5], tall: 0.6 },
  fits: (x, z, h) => h < 22 && open(x, z),
};

function strewPeaks(site: Site): void {
  for (const things of [DRIFTS, STONES]) strew(site, things);
}

export const ice = defineRegion({
  frame: ICE,
  segments: { alto: 180, medio: 140, baixo: 100 },
  materials: ({ M }) => ({
    ...peakMaterials(M),
    gelo: iceMaterial(0.78),
    scorched: new MeshStandardMaterial({ name: "scorched", color: 0x23262c, roughness: 0.45 }),
  }),
  steps: [buildPeakNature, buildFort, buildIceGates, buildErmoGate, buildDragonLair, buildPeakSigns, strewPeaks],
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
