/** Brenhas Escuras: a dark forest basin ringed by a high ridge, with a village near its southern gate. */

import { heightOf, here, paint, splatOf, tint, tintTowards } from "../../../base/ground";
import { fbm, ridgeProfile } from "../../../base/noise";
import { between, lerp, smoothstep } from "../../../base/numbers";
import type { GroundPoint } from "../../../base/points";
import { brenhas } from "../../../data/lands/brenhas";
import type { SpawnZone } from "../../rules/types";
import type { GroundKind, RegionFrame, RegionTerrain } from "../types";
import { COAST, COAST_PLACES } from "./coast";
import {
  distTo,
  drawToLevels,
  evenPlace,
  levelPlace,
  localZone,
  makeTrack,
  openGround,
  type Segment,
  squareRim,
  trackDist,
  worldRound,
  worldSpot,
} from "./shared";

export const BRENHAS_PLACES = brenhas.places;

const { gate, post, bend, camp, circle, lair, nest, pond, grove } = BRENHAS_PLACES;

export const BRENHAS: RegionFrame = brenhas.frame;

/** Whether the Brenhas answer for this world x. */
export const inBrenhas = between(-4600, -3400, "()");

/** Local metres. */
export const BRENHAS_ROADS: readonly Segment[] = [
  [gate.x, gate.z - 4, post.x, post.z + post.r],
  [post.x, post.z - post.r, bend.x, bend.z],
  [bend.x, bend.z, -30, -70],
  [bend.x, bend.z, 90, -20],
];

/** World points. */
export const BRENHAS_POINTS = {
  arrive: worldSpot(BRENHAS, gate, 0, -9),
  post: worldRound(BRENHAS, post),
  camp: worldSpot(BRENHAS, camp),
  circle: worldSpot(BRENHAS, circle),
  lair: worldSpot(BRENHAS, lair),
  nest: worldSpot(BRENHAS, nest),
  pond: worldSpot(BRENHAS, pond),
  grove: worldSpot(BRENHAS, grove),
};

/** World points by travel destination. */
export const BRENHAS_ARRIVALS = {
  brenhas: BRENHAS_POINTS.arrive,
  /** In front of the coast's north gate. */
  get costa_norte(): GroundPoint {
    return worldSpot(COAST, COAST_PLACES.north, 0, 9);
  },
};

export const BRENHAS_TEXTS = {
  gate: `Brenhas Escuras · T${brenhas.tier} · ordeira: mata fechada para skills de 45 a 75; morrer aqui só desgasta o equipamento.`,
};

const roads = makeTrack(BRENHAS_ROADS);

/** Local metres. */
export const brenhasRoadDist = (x: number, z: number): number => trackDist(roads, x, z);

/** The relief before anything is levelled or dug. Local metres. */
export const brenhasBaseHeight = heightOf(layRelief);

function layRelief(): void {
  const { x, z } = here;
  const ridge = ridgeProfile(fbm(0.018 * x - 6, 0.018 * z + 14, 3));
  here.h =
    3 + 7 * fbm(0.012 * x + 41, 0.012 * z - 23) + 5 * ridge * ridge * ridge + 0.6 * (fbm(0.08 * x, 0.08 * z, 2) - 0.5);
}

const levels = [
  levelPlace(gate, brenhasBaseHeight(gate.x, gate.z - 14), 28, 10),
  evenPlace(brenhasBaseHeight, post, 38, 1),
  evenPlace(brenhasBaseHeight, camp, 22, 0.85),
  evenPlace(brenhasBaseHeight, circle, 21, 0.9),
  evenPlace(brenhasBaseHeight, lair, 28, 0.9),
  evenPlace(brenhasBaseHeight, nest, 18, 0.7),
  levelPlace(pond, -2.4, 1.6, 0.55, { unit: pond.r, rough: 0.6, grain: 0.2 }),
];

const raiseRim = squareRim(188, 222, 30, 10, 0.04);

/** Local metres in, height out. */
export const brenhasHeight = heightOf(layRelief, shapePlaces);

function shapePlaces(): void {
  const { x, z, h: relief } = here;
  if (Math.max(Math.abs(x), Math.abs(z)) > 188) raiseRim();
  drawToLevels(levels);
  here.h = lerp(here.h, Math.min(here.h, relief - 0.15), 0.6 * smoothstep(6, 2, brenhasRoadDist(x, z)));
}

/** World metres. */
export const brenhasSplat = splatOf(() => {
  const { x, z, h, coarse, fine } = here;
  const lx = x - BRENHAS.cx;
  const wet = smoothstep(0.4, -0.6, h);
  const toRoad = brenhasRoadDist(lx, z);
  const trodden = toRoad < 3 ? smoothstep(3, 1.1, toRoad + 1.2 * (fine - 0.5)) : 0;
  const village = smoothstep(post.r + 4, 16, distTo(lx, z, post));
  paint.grass = (0.35 + 0.35 * fine) * (1 - wet) * (1 - trodden) * (1 - 0.7 * village);
  paint.dirt = 1 + 0.7 * coarse + 1.5 * wet + 2.4 * trodden + 1.4 * village;
  paint.rock = 0.6 * smoothstep(0.6, 0.78, coarse) + 1.2 * smoothstep(14, 24, h);
  paint.sand = 0.8 * wet;
  paint.light = 0.86 + 0.2 * fine;
  tint(0.42, 0.46, 0.36);
  // Where people walk one sees the earth.
  tintTowards(0.66, 0.56, 0.42, Math.max(trodden, 0.8 * village));
  tintTowards(0.22, 0.24, 0.2, wet);
});

/** World metres. */
export function brenhasGround(x: number, z: number, h: number): GroundKind {
  if (h < -0.05) return "water";
  const lx = x - BRENHAS.cx;
  if (brenhasRoadDist(lx, z) < 2.4 || distTo(lx, z, post) < post.r) return "dirt";
  return h > 16 ? "gravel" : "leaves";
}

export const brenhasSpawns = (): SpawnZone[] => [
  localZone(BRENHAS, "cervo", -40, 60, 24, 4, false),
  localZone(BRENHAS, "cervo", 95, 100, 20, 3, false),
  localZone(BRENHAS, "lobo_brenhas", -100, 10, 24, 5, false),
  localZone(BRENHAS, "lobo_brenhas", 80, -60, 20, 4, false),
  localZone(BRENHAS, "urso_brenhas", 165, -20, 16, 2, false),
  localZone(BRENHAS, "urso_brenhas", -125, -150, 16, 1, false),
  localZone(BRENHAS, "aranha_brenhas", nest.x, nest.z, 9, 4, false),
  localZone(BRENHAS, "aranha_brenhas", grove.x + 28, grove.z + 14, 12, 2, false),
  localZone(BRENHAS, "bandido", camp.x, camp.z, 13, 3, false),
  localZone(BRENHAS, "bandido", -70, 150, 14, 3, false),
  localZone(BRENHAS, "bandido", -175, -110, 14, 2, false),
  localZone(BRENHAS, "druida", circle.x, circle.z, 10, 2, false),
  localZone(BRENHAS, "druida", 55, -110, 12, 2, false),
  localZone(BRENHAS, "druida", -120, 40, 12, 1, false),
  localZone(BRENHAS, "brania", lair.x, lair.z, 3, 1, false),
];

export const brenhasSpawnPoint = openGround(BRENHAS, brenhasHeight, post, { below: 24, off: 4 });

export const brenhasTerrain: RegionTerrain = {
  key: BRENHAS.key,
  cx: BRENHAS.cx,
  inBand: inBrenhas,
  height: brenhasHeight,
  grows: "woods",
  ground: brenhasGround,
  splat: brenhasSplat,
  pickSpawn: brenhasSpawnPoint,
};
