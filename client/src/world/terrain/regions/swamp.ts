/** Pântano de Morvane: shallow black water, hummocks and causeways inside a wall of rock. */

import { heightOf, here, paint, splatOf, tint } from "../../../base/ground";
import { fbm } from "../../../base/noise";
import { between, lerp, smoothstep } from "../../../base/numbers";
import { swamp } from "../../../data/lands/swamp";
import type { SpawnZone } from "../../rules/types";
import type { RegionFrame, RegionTerrain } from "../types";
import { distTo, drawToLevels, levelPlace, localZone, makeTrack, squareRim, trackDist } from "./shared";

export const SWAMP_PLACES = swamp.places;

export const SWAMP: RegionFrame = swamp.frame;

const { post, gate, exit, desf, lair, crypt } = SWAMP_PLACES;

/**
 * Starts at the edge of the post, not its middle, so `nearCryptPath` takes in little of the post
 * itself.
 */
const cryptPath = makeTrack([[post.x, post.z - post.r, crypt.x, crypt.z + 6]]);

const causeways = makeTrack([
  [gate.x, gate.z, post.x, post.z],
  [post.x, post.z, exit.x, exit.z],
  [post.x, post.z - post.r, crypt.x, crypt.z + 6],
]);

/** Whether a local point lies at the mausoleum or on the way there. What is scattered about keeps off. */
export const nearCryptPath = (x: number, z: number): boolean =>
  distTo(x, z, crypt) < 15 || trackDist(cryptPath, x, z) < 2.5;

/**
 * The core is 55 % of the reach: the gate, with a reach of 24 m, is flat for 13.2 m and blends
 * into the relief from there on.
 */
const levels = (
  [
    [post, 1.3, post.r + 16],
    [gate, 1.2, 24],
    [exit, 1.2, 24],
    [desf, 1.2, 24],
    [lair, 0.7, lair.r + 10],
    [crypt, 1.1, 20],
  ] as const
).map(([place, level, reach]) => levelPlace(place, level, reach, 0.55 * reach));

const raiseRim = squareRim(140, 168, 22, 10, 0.04);

/** Local metres in, height out. */
export const swampHeight = heightOf(layRelief, shapePlaces);

function layRelief(): void {
  const { x, z } = here;
  here.h = 0.25 + 2.6 * (fbm(0.016 * x + 3, 0.016 * z - 8) - 0.5);
  // Only noise above 0.56 grows a hummock: 0.7 adds 7 × 0.14, about 1 m, and lower values add
  // nothing.
  here.h += 7 * Math.max(0, fbm(0.05 * x + 7, 0.05 * z + 1, 3) - 0.56);
  here.h += 0.3 * (fbm(0.13 * x, 0.13 * z, 2) - 0.5);
  // Open water stays shallow enough to wade through.
  here.h = Math.max(here.h, -0.95);
  // The guard matches the rim's foot of 140 m, inside which the rim would add nothing. Raising it
  // here, in the relief, lets the places levelled afterwards cut through it.
  if (Math.max(Math.abs(x), Math.abs(z)) > 140) raiseRim();
}

function shapePlaces(): void {
  drawToLevels(levels);
  const toCauseway = trackDist(causeways, here.x, here.z);
  // Raises but never digs. From the deepest bed, -0.95 m, the middle of a causeway gains 0.8 × 1.5
  // = 1.2 m and comes to 0.25 m, above the -0.05 m below which `ground` answers water.
  here.h = lerp(here.h, Math.max(here.h, 0.55), 0.8 * smoothstep(4.5, 1.5, toCauseway));
}

export const swampSplat = splatOf(() => {
  const { h, coarse, fine } = here;
  // Where people walk there is neither grass nor moss.
  const untrodden = smoothstep(1.2, 3, trackDist(causeways, here.x - SWAMP.cx, here.z) + 1.2 * (fine - 0.5));
  paint.grass = (0.3 + 0.2 * fine * smoothstep(1.5, 3.5, h)) * untrodden;
  paint.dirt = 1.2 + 0.5 * coarse;
  paint.rock = 1.2 * smoothstep(6, 12, h);
  // The edges run downwards: nothing from 0.05 m up, the full 1.4 from -0.4 m down, so this layer
  // grows with the depth of the water.
  paint.sand = 1.4 * smoothstep(0.05, -0.4, h);
  paint.light = 0.9 + 0.2 * fine;
  // The darker tint begins 0.1 m higher than the water of `ground`, which gives the pools a dark
  // margin.
  if (h < 0.05) tint(0.12, 0.13, 0.09);
  else tint(0.15, 0.17, 0.11);
});

/**
 * Each call builds new zones, so a caller that changes one does not affect the next.
 */
export const swampSpawns = (): SpawnZone[] => [
  localZone(SWAMP, "carnical_brejo", -40, 40, 22, 4),
  localZone(SWAMP, "carnical_brejo", 30, -40, 22, 4),
  localZone(SWAMP, "carnical_brejo", 90, 20, 20, 4),
  localZone(SWAMP, "bruxa_pantano", 90, 70, 16, 3),
  localZone(SWAMP, "bruxa_pantano", -10, -110, 16, 3),
  localZone(SWAMP, "corcel_sombrio", 120, -100, 12, 1),
  localZone(SWAMP, "bruxa_anciao", lair.x, lair.z, 4, 1),
  localZone(SWAMP, "jacare", -20, 110, 18, 4),
  localZone(SWAMP, "jacare", 40, 130, 14, 4),
  localZone(SWAMP, "sapo_gigante", 60, -80, 18, 5),
  localZone(SWAMP, "sapo_gigante", -60, -60, 18, 5),
  localZone(SWAMP, "serpente_lodo", 0, 10, 26, 4),
  localZone(SWAMP, "serpente_lodo", 40, -10, 20, 4),
];

export const swampTerrain: RegionTerrain = {
  key: SWAMP.key,
  cx: SWAMP.cx,
  inBand: between(1500, 2500, "(]"),
  height: swampHeight,
  grows: "bog",
  ground: (_x, _z, h) => (h < -0.05 ? "water" : h < 2.5 ? "mud" : "dirt"),
  splat: swampSplat,
};
