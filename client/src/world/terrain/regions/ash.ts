/** Charneca de Cinzaterra: a scorched plateau inside a high rim, with a lava caldera in its middle. */
import { fbm, ridgeProfile } from "../../../base/noise";
import { lerp, smoothstep } from "../../../base/numbers";
import type { RegionFrame, RegionTerrain, SpawnZone, SplatSample } from "../../types";
import { distTo, localZone, makeTrack, trackDist, writeTint, writeWeights } from "./shared";

export const ASH: RegionFrame = { key: "ash", name: "Charneca de Cinzaterra", cx: 1000, cz: 0, half: 170 };

/** Local metres. */
export const ASH_LAYOUT = {
  /** The palisaded post, the region's safe place. */
  post: { x: -118, z: 6, r: 22 },
  /** West exit, to the valley. */
  gate: { x: -152, z: 0 },
  /** East exit, to the swamp. */
  east: { x: 152, z: 30 },
  /** The gate to the steppe of Varga stands here. */
  south: { x: 40, z: 152 },
  caldera: { x: 45, z: -25, r: 42 },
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

/** Ground height of the corridor through the southern rim. */
export const ASH_SOUTH_FLOOR = 7.8;

/** From the west gate through the post to the edge of the caldera. */
const paths = makeTrack([
  [ASH_LAYOUT.gate.x, ASH_LAYOUT.gate.z, ASH_LAYOUT.post.x, ASH_LAYOUT.post.z],
  [ASH_LAYOUT.post.x, ASH_LAYOUT.post.z, ASH_LAYOUT.caldera.x - 30, ASH_LAYOUT.caldera.z],
]);

/** Local metres in, height out. */
export function ashHeight(x: number, z: number): number {
  const { post, gate, east, south, caldera } = ASH_LAYOUT;
  let h = 3 + 7 * fbm(0.012 * x + 11, 0.012 * z - 5);
  const crest = ridgeProfile(fbm(0.022 * x + 9, 0.022 * z - 4));
  h += 9 * crest * crest * crest;
  h += 0.6 * (fbm(0.11 * x, 0.11 * z, 2) - 0.5);
  h += 32 * smoothstep(140, 168, Math.max(Math.abs(x), Math.abs(z)));

  const toCaldera = distTo(x, z, caldera);
  if (toCaldera < caldera.r + 18) {
    const floor = 1.2 + 1.2 * fbm(0.2 * x, 0.2 * z, 2);
    h = lerp(h, floor, smoothstep(caldera.r + 18, 34, toCaldera));
  }
  const toPost = distTo(x, z, post);
  if (toPost < post.r + 20) h = lerp(h, 3.2, smoothstep(post.r + 20, 22, toPost));
  const toGate = distTo(x, z, gate);
  if (toGate < 26) h = lerp(h, 3.2, smoothstep(26, 10, toGate));
  const toEast = distTo(x, z, east);
  if (toEast < 30) h = lerp(h, 3.2, smoothstep(30, 12, toEast));
  if (z > 135) {
    // The corridor through the southern rim, down to the gate of Varga.
    const toSouth = distTo(x, z, south);
    if (toSouth < 30) h = lerp(h, ASH_SOUTH_FLOOR, smoothstep(30, 11, toSouth) * smoothstep(135, 141, z));
  }
  const toPath = trackDist(paths, x, z);
  if (toPath < 7) h = lerp(h, Math.min(h, 3.4 + 0.15 * h), 0.7 * smoothstep(7, 2, toPath));
  return h;
}

/** World metres. */
export function ashSplat(x: number, z: number, h: number, out: SplatSample, coarse: number, fine: number): void {
  const inCaldera = distTo(x - ASH.cx, z, ASH_LAYOUT.caldera) < 50;
  let grass = inCaldera ? 0 : 0.25 * smoothstep(0.66, 0.82, fine) * smoothstep(10, 4, h);
  let dirt = 0.45 + 0.35 * coarse;
  const rock = 1.3 + 1.2 * smoothstep(5, 12, h) + 0.6 * smoothstep(0.5, 0.7, coarse);
  const shore = smoothstep(1, 0.25, h);
  grass *= 1 - shore;
  dirt *= 1 - shore;
  writeWeights(out, grass, dirt, rock, 0, 2 * shore);
  const light = 0.88 + 0.22 * fine;
  if (inCaldera) writeTint(out, 0.27 * light, 0.22 * light, 0.2 * light);
  else writeTint(out, 0.34 * light, 0.32 * light, 0.315 * light);
}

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
  inBand: (x) => x > 600 && x <= 1500,
  height: ashHeight,
  ground: (_x, _z, h) => (h < -0.05 ? "water" : "gravel"),
  splat: ashSplat,
};
