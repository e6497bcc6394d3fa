/** Costa de Salmoura: grey sand, black basalt and a port of bleached wood under a northern cliff. */
import { clamp } from "../../../base/numbers";
import { shaded, wearTwins } from "../../areas/twins";
import { hillShade, mapDisc, mapPixel, paintGround } from "../../minimap";
import { COAST, COAST_PLACES, coastlineX, coastRoadDist } from "../../terrain/regions/coast";
import { recolourBasalt } from "../basalt";
import { buildBrenhasGate } from "../brenhas/sights";
import { defineRegion, type Site } from "../site";
import { standThrees } from "../threes";
import { reefThings, SEA_TONES, seaThings } from "./afloat";
import { buildCaveMouth } from "./cave-mouth";
import { buildCoastNature, buildSea, coastMaterials } from "./nature";
import { buildPort } from "./port";
import {
  buildLighthouse,
  buildNest,
  buildRaiders,
  buildReefFloats,
  buildSeaStacks,
  buildValleyGate,
  buildWreck,
} from "./sights";
import { buildSigns } from "./signs";
import { layStrand } from "./strand";
import { WORN } from "./worn";

export const coast = defineRegion({
  frame: COAST,
  segments: { alto: 200, medio: 160, baixo: 110 },
  materials: coastMaterials,
  steps: [
    buildSea,
    buildCoastNature,
    buildPort,
    buildValleyGate,
    buildRaiders,
    buildLighthouse,
    buildWreck,
    buildNest,
    buildReefFloats,
    buildSeaStacks,
    buildCaveMouth,
    buildBrenhasGate,
    buildSigns,
    bleachTimber,
    layStrand,
    furnish,
  ],
  finish: ({ grp }) => recolourBasalt(grp),
  map: paintMap,
});

/** What stands on the land, and what stands and floats in the sea, is drawn as one. */
function furnish(site: Site): void {
  // Over deep water the drawn ground is the seabed, which would take the floating things down with
  // it. A bed at -3 gives 0.12 here, while land at 0.5 stays 0.5.
  const afloat = (x: number, z: number): number => Math.max(site.drawn(x, z), 0.12);
  // Sea tones are spread last, so they win where both have a name, and WORN itself stays
  // unchanged.
  const look = { ...WORN, tones: { ...WORN.tones, ...SEA_TONES } };
  // The open sea is made once and kept, so its lists must not be altered here; the reef is built
  // anew at each call.
  const [open, reef] = [seaThings(), reefThings()];
  for (const { x, z, r } of [...open.solid, ...reef.solid]) site.world.grid.add(x, z, r, "rock");
  standThrees({ ...site, drawn: afloat }, look, [...open.things, ...reef.things]);
}

/** The swamp's timber has stood in the salt here. */
function bleachTimber({ copies }: Site): void {
  // Only the copy named "pantano" is exchanged; the others are handed back as they are.
  wearTwins(copies, (own) => (own.name === "pantano" ? shaded(own, "pantano coast", 1.5, 1.56, 1.7) : own));
}

function paintMap(context: CanvasRenderingContext2D, size: number): void {
  const { cx, half } = COAST;
  paintGround(context, size, COAST, (heights) => (i, j, x, z, h, out) => {
    const lx = x - cx;
    // Water darkens down to 5 m and then stays the same: h = -2.5 gives deep 0.5 and the colour
    // 39, 48, 53. It returns early, so the seabed gets no hill shade.
    if (h < 0) {
      const deep = Math.min(1, -h / 5);
      out[0] = 52 - 26 * deep;
      out[1] = 62 - 28 * deep;
      out[2] = 66 - 26 * deep;
      return;
    }
    let [r, g, b] = [74, 72, 70];
    // Low ground, and whatever lies within 9 m of the coastline, keeps the grey above, so even a
    // high shore shows as bare.
    if (h >= 1.4 && lx - coastlineX(z) >= 9) {
      // Higher land is brighter: h = 10 gives 0.87, and the cap of 1.25 is reached at 25.2 m. The
      // road's colour leaves this factor out.
      const light = Math.min(1.25, 0.62 + 0.025 * h);
      [r, g, b] = coastRoadDist(lx, z) < 2.2 ? [104, 90, 70] : [84 * light, 92 * light, 80 * light];
    }
    const shade = hillShade(heights, size, (2 * half) / size, i, j);
    out[0] = clamp(r * shade, 0, 255);
    out[1] = clamp(g * shade, 0, 255);
    out[2] = clamp(b * shade, 0, 255);
  });
  // One function serves x and z alike, since both are local and run from -half to half. The places
  // below are local too and need no shift.
  const pixel = mapPixel(size, half);
  const { post, cave, pierEnd } = COAST_PLACES;
  mapDisc(context, pixel, post, 5, "#8a6a44");
  mapDisc(context, pixel, cave, 3.5, "#101010");
  context.strokeStyle = "#6a5a4a";
  context.lineWidth = 2;
  context.beginPath();
  context.moveTo(pixel(post.x), pixel(post.z));
  context.lineTo(pixel(pierEnd.x), pixel(pierEnd.z));
  context.stroke();
}
