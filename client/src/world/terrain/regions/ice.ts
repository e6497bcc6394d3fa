/** Picos Gelados: snowy ridges, a walled fort in the west and the dragon's lair in the north-east. */

import type { SplatSample } from "../../../base/ground";
import { apart, heightOf, here, paint, splatOf, tint, tintTowards } from "../../../base/ground";
import { fbm, ridgeProfile } from "../../../base/noise";
import { between, lerp, smoothstep } from "../../../base/numbers";
import { ice } from "../../../data/lands/ice";
import type { SpawnZone } from "../../rules/types";
import type { RegionFrame, RegionTerrain } from "../types";
import { distTo, drawToLevels, levelPlace, localZone, makeTrack, trackDist } from "./shared";
import { swampSpawns, swampSplat } from "./swamp";

export const ICE_PLACES = ice.places;

export const ICE: RegionFrame = ice.frame;

const { post, gate, lair, east } = ICE_PLACES;

/** World point. Within the lair's radius of it the area is called "icelair". */
export const ICE_LAIR_CENTRE = { x: ICE.cx + lair.x, z: ICE.cz + lair.z };

/**
 * The second stretch stops 6 m outside the lair's radius on its west side, facing the gap that
 * `raiseLairWall` leaves. Move one and the other has to follow.
 */
const paths = makeTrack([
  [gate.x, gate.z, post.x, post.z],
  [post.x, post.z, lair.x - lair.r - 6, lair.z],
]);

const levels = [
  levelPlace(post, 4.2, post.r + 18, 20),
  levelPlace(gate, 4.2, 26, 10),
  levelPlace(east, 15.5, 26, 10),
  levelPlace(lair, 3.2, lair.r + 22, lair.r, { rough: 0.6, grain: 0.3 }),
];

/** Local metres in, height out. */
export const iceHeight = heightOf(layRelief, shapePlaces);

function layRelief(): void {
  const { x, z } = here;
  here.h = 4 + 9 * fbm(0.011 * x + 21, 0.011 * z - 3);
  const ridge = ridgeProfile(fbm(0.017 * x + 5, 0.017 * z + 12));
  // Cubing keeps the crests narrow: a profile of 0.5 adds only 11 × 0.125, about 1.4 m, a profile
  // of 1 the full 11 m.
  here.h += 11 * ridge * ridge * ridge;
  here.h += 0.7 * (fbm(0.1 * x, 0.1 * z, 2) - 0.5);
  here.h += 40 * smoothstep(148, 176, Math.max(Math.abs(x), Math.abs(z)));
}

function shapePlaces(): void {
  const { x, z } = here;
  // The levelling has to come before the wall, or the lair's level would press the wall down
  // wherever its reach covers it.
  drawToLevels(levels);
  if (distTo(x, z, lair) < 48) raiseLairWall();
  const toPath = trackDist(paths, x, z);
  // The path only lowers ground, and leaves heights under about 5.2 m alone. On its middle a 20 m
  // slope aims for 4.6 + 2.4 = 7 m and, at weight 0.75, ends at 10.25 m.
  here.h = lerp(here.h, Math.min(here.h, 4.6 + 0.12 * here.h), 0.75 * smoothstep(7, 2, toPath));
}

/** The wall around the lair opens due west. */
const raiseLairWall = apart(() => {
  const { x, z } = here;
  const toLair = distTo(x, z, lair);
  // Two opposed slopes make a ring: nothing at 26 m, full weight at 36 m, nothing again at 48 m,
  // which is why the caller can skip points farther out.
  const wall = smoothstep(48, 36, toLair) * smoothstep(26, 36, toLair);
  // Due west `atan2` jumps between π and -π, and both fold onto 0 here. The wall is absent within
  // 0.25 rad of west and whole from 0.5 rad on, a gap of some 18 m at its crest.
  const offWest = Math.abs(Math.abs(Math.atan2(z - lair.z, x - lair.x)) - Math.PI);
  here.h += wall * (10 + 6 * fbm(0.2 * x, 0.2 * z, 2)) * smoothstep(0.25, 0.5, offWest);
});

/** World metres. */
export const iceSplat = splatOf(() => {
  const { x, z, h, coarse, fine } = here;
  // The dragon's floor is bare ice. It ends before the wall round it, whose foot has the corners of the mesh.
  const toLair = distTo(x - ICE.cx, z, lair);
  // Noise shifts the distance before it is compared, so the edge of the ice frays: a noise value
  // of 0 counts the point 4 m nearer.
  const bare = smoothstep(lair.r - 7.5, lair.r - 17, toLair + 8 * (fbm(0.09 * x, 0.09 * z, 2) - 0.5));
  paint.dirt = 0.05;
  paint.rock = 0.7 * smoothstep(14, 26, h) + 0.5 * smoothstep(0.64, 0.8, coarse) + 2 * bare;
  paint.sand = 1.6 + 0.4 * fine - 0.6 * bare;
  paint.light = 0.9 + 0.2 * fine;
  tint(1.2, 1.38, 1.7);
  tintTowards(1.05, 1.1, 1.25, smoothstep(lair.r, lair.r - 12, toLair));
});

const iceSpawns = (): SpawnZone[] => [
  localZone(ICE, "lobo_neve", -60, 80, 24, 5),
  localZone(ICE, "lobo_neve", -60, -80, 24, 5),
  localZone(ICE, "urso_polar", -20, -30, 26, 3),
  localZone(ICE, "troll_gelo", 20, 60, 22, 3),
  localZone(ICE, "troll_gelo", 60, 110, 18, 3),
  localZone(ICE, "dragao_branco", 120, -130, 12, 2),
  localZone(ICE, "dragao", lair.x + 6, lair.z, 4, 1),
  localZone(ICE, "elemental_gelo", 40, -10, 18, 3),
  localZone(ICE, "elemental_gelo", 90, 30, 16, 3),
  localZone(ICE, "ieti", 90, 120, 16, 3),
  localZone(ICE, "grifo", -100, 0, 14, 2),
];

/** The zones of the swamp, then those of the Picos. */
export const swampIceSpawns = (): SpawnZone[] => [...swampSpawns(), ...iceSpawns()];

export function swampIceSplat(
  key: "swamp" | "ice",
  x: number,
  z: number,
  h: number,
  out: SplatSample,
  coarse: number,
  fine: number,
): void {
  (key === "ice" ? iceSplat : swampSplat)(x, z, h, out, coarse, fine);
}

/**
 * An x of exactly 2500 still belongs to the swamp, whose band includes its upper end. Change that
 * edge in both bands together.
 */
export const iceTerrain: RegionTerrain = {
  key: ICE.key,
  cx: ICE.cx,
  inBand: between(2500, 3600, "(]"),
  height: iceHeight,
  grows: "snow",
  ground: (_x, _z, h) => (h < -0.05 ? "water" : "snow"),
  splat: iceSplat,
};
