/** Picos Gelados: snowy ridges, a walled fort in the west and the dragon's lair in the north-east. */
import { fbm, ridgeProfile } from "../../../base/noise";
import { lerp, smoothstep } from "../../../base/numbers";
import type { RegionFrame, RegionTerrain, SpawnZone, SplatSample } from "../../types";
import { distTo, localZone, makeTrack, trackDist, writeTint, writeWeights } from "./shared";
import { swampSpawns, swampSplat } from "./swamp";

export const ICE: RegionFrame = { key: "ice", name: "Picos Gelados", cx: 3000, cz: 0, half: 180, tier: 5 };

/** Local metres. */
export const ICE_PLACES = {
  /** The fort, the region's safe place. */
  post: { x: -125, z: 0, r: 20 },
  /** West gate, down to the swamp. */
  gate: { x: -160, z: 0 },
  /** The dragon's lair. */
  lair: { x: 85, z: -70, r: 34 },
  /** A raised platform with the gate to the Ermo Calado. */
  east: { x: 150, z: 30 },
};

const { post, gate, lair, east } = ICE_PLACES;

/** World point. Within the lair's radius of it the area is called "icelair". */
export const ICE_LAIR_CENTRE = { x: ICE.cx + lair.x, z: ICE.cz + lair.z };

const paths = makeTrack([
  [gate.x, gate.z, post.x, post.z],
  [post.x, post.z, lair.x - lair.r - 6, lair.z],
]);

/** Local metres in, height out. */
export function iceHeight(x: number, z: number): number {
  let h = 4 + 9 * fbm(0.011 * x + 21, 0.011 * z - 3);
  const ridge = ridgeProfile(fbm(0.017 * x + 5, 0.017 * z + 12));
  h += 11 * ridge * ridge * ridge;
  h += 0.7 * (fbm(0.1 * x, 0.1 * z, 2) - 0.5);
  h += 40 * smoothstep(148, 176, Math.max(Math.abs(x), Math.abs(z)));

  const toPost = distTo(x, z, post);
  if (toPost < post.r + 18) h = lerp(h, 4.2, smoothstep(post.r + 18, 20, toPost));
  const toGate = distTo(x, z, gate);
  if (toGate < 26) h = lerp(h, 4.2, smoothstep(26, 10, toGate));
  const toEast = distTo(x, z, east);
  if (toEast < 26) h = lerp(h, 15.5, smoothstep(26, 10, toEast));

  const toLair = distTo(x, z, lair);
  if (toLair < lair.r + 22) {
    h = lerp(h, 3.2 + 0.6 * fbm(0.3 * x, 0.3 * z, 2), smoothstep(lair.r + 22, lair.r, toLair));
    const wall = smoothstep(48, 36, toLair) * smoothstep(26, 36, toLair);
    if (wall > 0) {
      // The wall around the lair opens due west.
      const offWest = Math.abs(Math.abs(Math.atan2(z - lair.z, x - lair.x)) - Math.PI);
      h += wall * (10 + 6 * fbm(0.2 * x, 0.2 * z, 2)) * smoothstep(0.25, 0.5, offWest);
    }
  }
  const toPath = trackDist(paths, x, z);
  if (toPath < 7) h = lerp(h, Math.min(h, 4.6 + 0.12 * h), 0.75 * smoothstep(7, 2, toPath));
  return h;
}

/** World metres. */
export function iceSplat(x: number, z: number, h: number, out: SplatSample, coarse: number, fine: number): void {
  const inLair = distTo(x - ICE.cx, z, lair) < lair.r;
  const rock = 0.7 * smoothstep(14, 26, h) + 0.5 * smoothstep(0.64, 0.8, coarse);
  writeWeights(out, 0, 0.05, inLair ? rock + 0.8 : rock, 0, 1.6 + 0.4 * fine);
  const light = 0.9 + 0.2 * fine;
  if (inLair) writeTint(out, 1.05 * light, 1.1 * light, 1.25 * light);
  else writeTint(out, 1.2 * light, 1.38 * light, 1.7 * light);
}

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

export const iceTerrain: RegionTerrain = {
  key: ICE.key,
  cx: ICE.cx,
  inBand: (x) => x > 2500 && x <= 3600,
  height: iceHeight,
  ground: (_x, _z, h) => (h < -0.05 ? "water" : "snow"),
  splat: iceSplat,
};
