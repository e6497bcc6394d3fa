/** Grutas da Maré: six dark chambers and their tunnels, with pools of sea water. The rock around them is high ground. */

import { asked, heightOf, here, measureOf, paint, splatOf, tint } from "../../../base/ground";
import { fbm } from "../../../base/noise";
import { between, smoothstep } from "../../../base/numbers";
import type { Circle, GroundPoint } from "../../../base/points";
import { grutas } from "../../../data/lands/grutas";
import type { SpawnZone } from "../../rules/types";
import type { FreeSpot, GroundKind, RegionFrame, RegionTerrain } from "../types";
import { distTo, drawToLevels, levelPlace, localZone, makeTrack, pickInZone, trackDist } from "./shared";

export const GRUTAS: RegionFrame = grutas.frame;

/** The cave's band lies west of this x. */
export const GRUTAS_MAX_X = -6500;

/** Local metres. */
export const GRUTAS_CHAMBERS = {
  /** Entry: shrine, exit, daylight. */
  E: { x: -48, z: 48, r: 8 },
  A: { x: -22, z: 22, r: 12 },
  B: { x: 28, z: 40, r: 10 },
  C: { x: -5, z: -18, r: 13 },
  /** The hall of the Mãe-das-Marés. */
  D: { x: 34, z: -36, r: 16 },
  F: { x: -46, z: -30, r: 9 },
};

export const GRUTAS_TUNNELS = ["EA", "AB", "AC", "CF", "CD"] as const;

export const GRUTAS_POOLS: readonly Circle[] = [
  { x: -9, z: -24, r: 4.5 },
  { x: 42, z: -44, r: 6 },
  { x: -50, z: -34, r: 3 },
];

const pools = GRUTAS_POOLS.map((pool) => levelPlace(pool, -0.75, 1, 0.45, { unit: pool.r }));

const chambers: readonly Circle[] = Object.values(GRUTAS_CHAMBERS);

const tunnels = makeTrack(
  GRUTAS_TUNNELS.map((ends) => {
    const [from, to] = [...ends].map((name) => GRUTAS_CHAMBERS[name as keyof typeof GRUTAS_CHAMBERS]);
    return from && to ? [from.x, from.z, to.x, to.z] : [0, 0, 1, 0];
  }),
);

/** Distance to the cave's wall, local metres: negative inside. */
export const grutasField = measureOf(() => {
  const { x, z } = asked;
  let d = trackDist(tunnels, x, z) - 3.3 * (0.9 + 0.35 * fbm(0.08 * x + 5, 0.08 * z, 2));
  for (const chamber of chambers) {
    const toCentre = distTo(x, z, chamber);
    // The walls bulge by 12 % at most: farther chambers cannot be the nearest.
    if (toCentre - 1.12 * chamber.r >= d) continue;
    const lobes = 1 + 0.12 * Math.sin(3 * Math.atan2(z - chamber.z, x - chamber.x) + chamber.x);
    d = Math.min(d, toCentre - chamber.r * lobes);
  }
  asked.answer = d;
});

/** Whether a world point lies inside the cave. Nobody steps out of it, not even a ghost. */
export const insideGrutas = (x: number, z: number): boolean => grutasField(x - GRUTAS.cx, z - GRUTAS.cz) < -0.25;

/** Floor and rock, local metres in, height out. */
export const grutasHeight = heightOf(layFloor, raiseRock);

function layFloor(): void {
  const { x, z } = here;
  here.h = 0.6 + 0.5 * (fbm(0.15 * x + 1, 0.15 * z - 2, 2) - 0.5);
  drawToLevels(pools);
}

function raiseRock(): void {
  const { x, z } = here;
  const rock = smoothstep(-0.4, 1.8, grutasField(x, z));
  if (rock > 0) here.h += rock * (3.1 + 1.2 * fbm(0.12 * x, 0.12 * z, 2));
}

export const grutasSplat = splatOf(() => {
  const { h, coarse, fine } = here;
  const inRock = h > 1.4;
  paint.dirt = inRock ? 0.2 : 0.6 + 0.4 * fine;
  paint.rock = inRock ? 2.2 : 1.1 + 0.6 * coarse;
  paint.sand = 1.4 * smoothstep(0.15, -0.5, h);
  paint.light = 0.9 + 0.2 * fine;
  // Without a torch, too, one sees where the floor ends: the rock rises into the black.
  const rise = smoothstep(0.95, 2.1, h);
  tint(0.27 - 0.21 * rise, 0.3 - 0.23 * rise, 0.31 - 0.225 * rise);
});

export const grutasGround = (_x: number, _z: number, h: number): GroundKind => (h < -0.05 ? "water" : "stone");

export function grutasSpawns(): SpawnZone[] {
  const { A, B, C, D, F } = GRUTAS_CHAMBERS;
  return [
    localZone(GRUTAS, "caranguejo_gruta", A.x, A.z, 8, 4, false),
    localZone(GRUTAS, "caranguejo_gruta", F.x, F.z, 5, 2, false),
    localZone(GRUTAS, "aranha_gruta", B.x, B.z, 6, 4, false),
    localZone(GRUTAS, "afogado", C.x + 4, C.z + 4, 7, 4, false),
    localZone(GRUTAS, "mae_mares", D.x - 4, D.z + 4, 2, 1, false),
  ];
}

/** A dry floor away from the walls. */
export const grutasSpawnPoint = (zone: SpawnZone, free: FreeSpot): GroundPoint =>
  pickInZone(zone, 50, (x, z) => {
    const lx = x - GRUTAS.cx;
    return grutasField(lx, z) < -1 && grutasHeight(lx, z) > -0.3 && free(x, z);
  });

export const grutasTerrain: RegionTerrain = {
  key: GRUTAS.key,
  cx: GRUTAS.cx,
  inBand: between(-Infinity, GRUTAS_MAX_X, "[)"),
  height: grutasHeight,
  grows: "cave",
  ground: grutasGround,
  splat: grutasSplat,
  pickSpawn: grutasSpawnPoint,
};
