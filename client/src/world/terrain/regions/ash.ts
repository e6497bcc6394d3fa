/** Charneca de Cinzaterra: a scorched plateau inside a high rim, with a lava caldera in its middle. */

import { apart, heightOf, here, paint, splatOf, tint, tintTowards } from "../../../base/ground";
import { fbm, ridgeProfile } from "../../../base/noise";
import { between, lerp, smoothstep } from "../../../base/numbers";
import { ash } from "../../../data/lands/ash";
import type { SpawnZone } from "../../rules/types";
import type { RegionFrame, RegionTerrain } from "../types";
import { distTo, drawToLevels, levelPlace, localZone, makeTrack, trackDist } from "./shared";

export const ASH_LAYOUT = {
  ...ash.places,
  /** Lava pools: x, z, radius. */
  pools: [
    [30, -20, 4.2],
    [55, -35, 3.4],
    [48, -5, 2.8],
    [62, -18, 2.4],
    [-20, 70, 2.6],
    [90, 60, 3],
  ] as readonly (readonly [number, number, number])[],
};

export const ASH: RegionFrame = ash.frame;

/** Whether a world point lies in the ground that a pool of lava has burnt. */
export const isScorched = (x: number, z: number): boolean =>
  ASH_LAYOUT.pools.some(([px, pz, r]) => Math.hypot(x - ASH.cx - px, z - ASH.cz - pz) < 1.35 * r + 0.8);

/** Ground height of the corridor through the southern rim. */
export const ASH_SOUTH_FLOOR = 7.8;

/** From the west gate through the post to the edge of the caldera. */
const paths = makeTrack([
  [ASH_LAYOUT.gate.x, ASH_LAYOUT.gate.z, ASH_LAYOUT.post.x, ASH_LAYOUT.post.z],
  [ASH_LAYOUT.post.x, ASH_LAYOUT.post.z, ASH_LAYOUT.caldera.x - 30, ASH_LAYOUT.caldera.z],
]);

const { post, gate, east, south, caldera } = ASH_LAYOUT;

const levels = [
  levelPlace(caldera, 1.2, caldera.r + 18, 34, { rough: 1.2, grain: 0.2 }),
  levelPlace(post, 3.2, post.r + 20, 22),
  levelPlace(gate, 3.2, 26, 10),
  levelPlace(east, 3.2, 30, 12),
];

/** Local metres in, height out. */
export const ashHeight = heightOf(layRelief, shapePlaces);

function layRelief(): void {
  const { x, z } = here;
  here.h = 3 + 7 * fbm(0.012 * x + 11, 0.012 * z - 5);
  const crest = ridgeProfile(fbm(0.022 * x + 9, 0.022 * z - 4));
  here.h += 9 * crest * crest * crest;
  here.h += 0.6 * (fbm(0.11 * x, 0.11 * z, 2) - 0.5);
  here.h += 32 * smoothstep(140, 168, Math.max(Math.abs(x), Math.abs(z)));
}

function shapePlaces(): void {
  drawToLevels(levels);
  if (here.z > 135) openSouth();
  const toPath = trackDist(paths, here.x, here.z);
  here.h = lerp(here.h, Math.min(here.h, 3.4 + 0.15 * here.h), 0.7 * smoothstep(7, 2, toPath));
}

/** The corridor through the southern rim, down to the gate of Varga. */
const openSouth = apart(() => {
  const w = smoothstep(30, 11, distTo(here.x, here.z, south)) * smoothstep(135, 141, here.z);
  here.h = lerp(here.h, ASH_SOUTH_FLOOR, w);
});

/** World metres. */
const ashSplat = splatOf(() => {
  const { x, z, h, coarse, fine } = here;
  const inCaldera = distTo(x - ASH.cx, z, ASH_LAYOUT.caldera) < 50;
  const shore = smoothstep(1, 0.25, h);
  paint.grass = inCaldera ? 0 : 0.25 * smoothstep(0.66, 0.82, fine) * smoothstep(10, 4, h) * (1 - shore);
  // Wide drifts of pale ash, and between them dark plates of basalt.
  const plates = smoothstep(0.47, 0.57, coarse);
  paint.dirt = 1.1 * (1 - shore);
  paint.rock = 0.2 + 1.2 * smoothstep(6, 13, h) + 2.2 * plates + (inCaldera ? 0.5 : 0);
  paint.sand = 2 * shore;
  paint.light = 1.12 + 0.06 * (fine - 0.5) - 0.22 * plates;
  if (inCaldera) tint(0.385, 0.338, 0.322);
  else tint(0.41, 0.391, 0.393);
  tintTowards(0.385, 0.385, 0.405, plates);
});

export const ashSpawns = (): SpawnZone[] => [
  localZone(ASH, "lobo_cinzas", -40, 50, 30, 5),
  localZone(ASH, "lobo_cinzas", 60, 80, 25, 4),
  localZone(ASH, "draco_cinza", 45, -25, 26, 4),
  localZone(ASH, "draco_cinza", 100, 40, 20, 3),
  localZone(ASH, "troll", -60, 60, 25, 3),
  localZone(ASH, "golem_brasa", 88, -30, 6, 1),
  localZone(ASH, "golem_basalto", 20, -95, 22, 2),
  localZone(ASH, "golem_basalto", 110, -60, 20, 2),
  localZone(ASH, "golem_basalto", -30, -110, 16, 1),
];

export const ashTerrain: RegionTerrain = {
  key: ASH.key,
  cx: ASH.cx,
  inBand: between(600, 1500, "(]"),
  height: ashHeight,
  grows: "heath",
  ground: (_x, _z, h) => (h < -0.05 ? "water" : "gravel"),
  splat: ashSplat,
};
