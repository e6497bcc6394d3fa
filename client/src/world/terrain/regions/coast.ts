/**
 * Costa de Salmoura: a strip of beach and dunes between the western sea and a rim of hills, under a cliff in the north.
 * The Grutas da Maré open in that cliff.
 */

import type { SplatSample } from "../../../base/ground";
import { apart, asked, heightOf, here, paint, run, splatOf, tint, tintTowards } from "../../../base/ground";
import { fbm, ridgeProfile } from "../../../base/noise";
import { between, lerp, smoothstep } from "../../../base/numbers";
import type { Circle, GroundPoint } from "../../../base/points";
import { coast } from "../../../data/lands/coast";
import { grutas } from "../../../data/lands/grutas";
import type { SpawnZone } from "../../rules/types";
import type { FreeSpot, GroundKind, RegionFrame, RegionTerrain } from "../types";
import {
  GRUTAS,
  GRUTAS_CHAMBERS,
  GRUTAS_MAX_X,
  grutasGround,
  grutasSpawnPoint,
  grutasSpawns,
  grutasSplat,
} from "./grutas";
import {
  distTo,
  drawToLevels,
  evenPlace,
  levelPlace,
  localZone,
  makeTrack,
  pickInZone,
  type Segment,
  trackDist,
  worldRound,
  worldSpot,
} from "./shared";

/** The coast's band ends at this x. */
export const COAST_MAX_X = -5400;

export const COAST_PLACES = coast.places;

export const COAST: RegionFrame = coast.frame;

const { gate, post, pierEnd, camp, farol, nest, vein, reef, wreck, cave, bend, north } = COAST_PLACES;

/** Local metres. */
export const COAST_ROADS: readonly Segment[] = [
  [gate.x - 4, gate.z, bend.x, bend.z],
  [bend.x, bend.z, post.x + post.r, post.z],
  [bend.x, bend.z, 70, -92],
  [70, -92, cave.x, cave.z + 12],
  [bend.x, bend.z, 150, -110],
  [150, -110, north.x, north.z + 6],
];

/** Rocks of the reef: offsets from its centre, and radius. */
export const REEF_ROCKS: readonly Circle[] = [
  { x: -6, z: -9, r: 3.2 },
  { x: 7, z: 6, r: 2.6 },
  { x: -12, z: 8, r: 2.2 },
  { x: 11, z: -10, r: 2.8 },
  { x: 0, z: 14, r: 2 },
];

/** World points, most of them travel destinations. */
export const COAST_POINTS = {
  coast: worldSpot(COAST, gate, -9),
  grutas: worldSpot(GRUTAS, GRUTAS_CHAMBERS.E, 3, -3),
  grutas_exit: worldSpot(COAST, cave, 0, 9),
  boss: worldSpot(GRUTAS, GRUTAS_CHAMBERS.D, -4, 4),
  nest: worldSpot(COAST, nest),
  reef: worldSpot(COAST, reef),
  camp: worldSpot(COAST, camp),
  post: worldRound(COAST, post),
};

export const COAST_TEXTS = {
  gate: `Costa de Salmoura · T${coast.tier} · ordeira: criaturas para skills de 25 a 50; morrer aqui só desgasta o equipamento.`,
  cave: `Grutas da Maré · T${grutas.tier} · ordeira: masmorra para um jogador com skills de 50 a 70. É escuro lá dentro: leve uma tocha.`,
};

/** The waterline's x at z, local metres. The sea lies west of it. */
export const coastlineX = (z: number): number =>
  -72 + 16 * Math.sin(0.011 * z + 1.2) + 26 * (fbm(0.021 * z + 3.1, 7.7, 3) - 0.5);

/** 0 along the open beach, 1 where the cliff stands. */
export const cliffFactor = (z: number): number => smoothstep(-50, -95, z);

const roads = makeTrack(COAST_ROADS);

/** Local metres. */
export const coastRoadDist = (x: number, z: number): number => trackDist(roads, x, z);

const inlandSteps = [layLand, raiseHills, raiseCliff];

/** The land's relief as if there were no sea. Local metres. */
export const coastInland = heightOf(...inlandSteps);

function layLand(): void {
  const { x, z } = here;
  here.h = 2.4 + 5.5 * fbm(0.011 * x + 31, 0.011 * z - 17) + 3.5 * smoothstep(-30, 170, x);
  here.h += 0.5 * (fbm(0.09 * x, 0.09 * z, 2) - 0.5);
}

function raiseHills(): void {
  const { x, z } = here;
  if (x < 20) return;
  const ridge = ridgeProfile(fbm(0.02 * x - 3, 0.02 * z + 8, 3));
  here.h += 4 * ridge * ridge * ridge * smoothstep(20, 120, x);
}

function raiseCliff(): void {
  const { x, z } = here;
  if (z > -50) return;
  here.h += cliffFactor(z) * (8 + 5 * fbm(0.05 * x + 2, 0.05 * z, 2));
}

/** Places levelled on the dry land. */
const levels = [
  levelPlace(gate, coastInland(gate.x - 12, gate.z), 26, 10),
  levelPlace(north, coastInland(north.x, north.z + 12), 26, 10),
  levelPlace(post, 1.8, post.r + 18, 22),
];
/** Places that keep a little of what lies there: the nest on the beach, and those levelled to the relief. */
const softLevels = [
  levelPlace(nest, 0.45, nest.r + 6, 11, { rough: 0.25, grain: 0.3 }),
  ...(
    [
      [camp, camp.r + 8],
      [farol, farol.r + 6],
      [vein, vein.r + 4],
      [{ x: cave.x, z: cave.z + 6 }, 14],
    ] as const
  ).map(([place, reach]) => evenPlace(coastInland, place, reach, 0.85, 0.45 * reach)),
];

const pier = makeTrack([[post.x - post.r + 2, post.z, pierEnd.x, pierEnd.z]]);
const reefSpit = makeTrack([[coastlineX(reef.z) + 6, reef.z, reef.x + 9, reef.z]]);

/** Local metres in, height out. */
export const coastHeight = heightOf(layShore, shapePier, shapeReef, shapePlaces);

/** The ground as the waves find it: under the pier there are only piles. Local metres. */
export const coastSeabed = heightOf(layShore, shapeReef, shapePlaces);

function layShore(): void {
  const { x, z } = here;
  const inland = x - coastlineX(z);
  const open = 1 - cliffFactor(z);
  const beach = 7 + 6 * open;
  if (inland < 0) here.h = Math.max(-6, 0.2 + 0.24 * inland);
  else if (inland < beach) here.h = 0.2 + 0.05 * inland;
  else {
    run(inlandSteps, null);
    here.h = lerp(0.2 + 0.05 * beach, here.h, smoothstep(beach, beach + 2.5 + 18 * open, inland));
  }
  if (Math.abs(z) > 178) raiseRim();
  here.h += 30 * smoothstep(198, 216, x);
  drawToLevels(levels);
}

function shapePier(): void {
  const { x, z } = here;
  if (x < post.x && trackDist(pier, x, z) < 2.2) bankPier();
}

/** The spit and the reef, both west of the port. */
function shapeReef(): void {
  const { x, z } = here;
  if (x > post.x) return;
  if (trackDist(reefSpit, x, z) < 3 + SPIT_EDGE) raiseSpit();
  if (distTo(x, z, reef) < reef.r + 4) raiseReef();
}

function shapePlaces(): void {
  const { x, z } = here;
  drawToLevels(softLevels);
  if (coastRoadDist(x, z) < 6) wearRoad();
}

const raiseRim = apart(() => {
  const { x, z } = here;
  here.h += smoothstep(178, 206, Math.abs(z)) * (26 + 8 * fbm(0.04 * x, 0.04 * z, 2));
});

/** Half the width of the pier's planks, metres. */
const PLANKS = 1.4;

/** Firm ground under the port's pier. Where the sea is too deep to wade, it ends with the planks. */
const bankPier = apart(() => {
  const aside = trackDist(pier, here.x, here.z);
  const bank = here.h > -1.25 ? 0.45 - 1.7 * smoothstep(1, 2.2, aside) : aside < PLANKS ? 0.45 : here.h;
  here.h = Math.max(here.h, bank);
});

/** So wide that whoever wades off the spit can climb back: the sea beside it is too deep for any other way out. */
const SPIT_EDGE = 6;

/** The spit on which one wades out to the reef. */
const raiseSpit = apart(() => {
  const { x, z } = here;
  const edge = (3.6 * Math.max(0, trackDist(reefSpit, x, z) - 3)) / SPIT_EDGE;
  here.h = Math.max(here.h, 0.75 + 0.5 * fbm(0.4 * x, 0.4 * z, 2) - edge);
});

/**
 * How far the bank round a rock of the reef slopes down, as a share of its radius: nobody is to be caught behind it. It
 * stays under water, which the rocks alone look out of.
 */
const SKIRT = 1.9;

const raiseReef = apart(() => {
  const { x, z } = here;
  for (const rock of REEF_ROCKS) {
    const share = distTo(x - reef.x, z - reef.z, rock) / rock.r;
    if (share < SKIRT) here.h = Math.max(here.h, lerp(-1.5, -0.3, Math.min(1, (SKIRT - share) / (SKIRT - 0.4))));
  }
});

/** On dry land roads never rise above the land's own relief. */
const wearRoad = apart(() => {
  const toRoad = asked.answer; // just measured
  const { x, z, h } = here;
  if (x - coastlineX(z) <= 12) return;
  run(inlandSteps, null);
  here.h = lerp(h, Math.min(h, here.h - 0.15), 0.6 * smoothstep(6, 2, toRoad));
});

const shoreSplat = splatOf(paintLand, paintRoads, paintPort);

/** Salt turf, with blown sand in its hollows; shingle lies only where the rock comes near. */
function paintLand(): void {
  const { x, z, h, coarse, fine } = here;
  const beach = Math.max(smoothstep(2, 0.7, h), smoothstep(9, 2, x - COAST.cx - coastlineX(z)));
  // Its edge winds: else it would run straight to the north for metres.
  const edge = coarse + 0.25 * (fine - 0.5) + 0.07 * Math.sin(1.1 * z + 0.5 * x) * Math.sin(0.9 * x - 0.4 * z);
  const blown = smoothstep(0.57, 0.41, edge) * smoothstep(14, 8, h);
  paint.grass = smoothstep(1.3, 2.6, h) * (1.15 + 0.4 * fine) * (1 - beach) * (1 - blown);
  paint.dirt = 0.1;
  paint.rock = 0.6 * smoothstep(14, 24, h) * (1 - 0.6 * beach);
  paint.sand = 2.4 * beach + 1.7 * blown * (1 - beach);
  paint.light = 0.9 + 0.2 * fine;
  tint(0.3, 0.325, 0.245);
  tintTowards(0.3, 0.273, 0.232, Math.max(beach, blown));
}

/** Feet keep the ways free of turf: they are sand. */
function paintRoads(): void {
  const x = here.x - COAST.cx;
  const toRoad = coastRoadDist(x, here.z);
  if (toRoad >= 3.2 || x - coastlineX(here.z) <= 10) return;
  const w = smoothstep(3.2, 1.2, toRoad + 1.2 * (here.fine - 0.5));
  paint.sand += 2 * w;
  paint.dirt += 0.5 * w;
  paint.grass *= 1 - w;
}

function paintPort(): void {
  const w = smoothstep(post.r + 4, 18, distTo(here.x - COAST.cx, here.z, post));
  paint.dirt += 1.2 * w;
  paint.sand += 0.8 * w;
  paint.grass *= 1 - 0.85 * w;
  tintTowards(0.3, 0.272, 0.236, w);
}

/** World metres. */
export function coastSplat(
  key: "coast" | "grutas",
  x: number,
  z: number,
  h: number,
  out: SplatSample,
  coarse: number,
  fine: number,
): void {
  (key === "grutas" ? grutasSplat : shoreSplat)(x, z, h, out, coarse, fine);
}

/** The port's one street winds a little. Metres from the middle of the port. */
export const boardwalkZ = (dx: number): number => 0.5 * Math.sin(0.16 * dx);
const onBoardwalk = (dx: number, dz: number): boolean => Math.abs(dx) < 21.8 && Math.abs(dz - boardwalkZ(dx)) < 1.2;

/** Coast and cave, world metres. */
export function coastGround(x: number, z: number, h: number): GroundKind {
  if (x < GRUTAS_MAX_X) return grutasGround(x, z, h);
  if (h < -0.05) return "water";
  const lx = x - COAST.cx;
  if (h < 1.6 || lx - coastlineX(z) < 10) return "sand";
  if (coastRoadDist(lx, z) < 2.6) return "dirt";
  return h > 12 ? "gravel" : "grass";
}

/** The zones of the coast, then those of the cave. */
export const coastSpawns = (): SpawnZone[] => [
  localZone(COAST, "caranguejo_salmoura", -50, 92, 28, 5, false),
  localZone(COAST, "caranguejo_salmoura", -62, -42, 12, 3, false),
  localZone(COAST, "caranguejo_salmoura", -98, -22, 7, 2, false),
  localZone(COAST, "saqueador", camp.x, camp.z, 16, 3, false),
  localZone(COAST, "saqueador", 104, -58, 14, 3, false),
  localZone(COAST, "saqueador", 150, 95, 14, 2, false),
  localZone(COAST, "afogado", wreck.x + 6, wreck.z, 14, 3, false),
  localZone(COAST, "afogado", farol.x + 6, farol.z + 10, 10, 3, false),
  localZone(COAST, "lobo", 150, 60, 20, 4, false),
  localZone(COAST, "pinca_negra", nest.x, nest.z, 3, 1, false),
  ...grutasSpawns(),
];

/** Dry ground on the coast; the cave has its own. */
export const coastSpawnPoint = (zone: SpawnZone, free: FreeSpot): GroundPoint =>
  zone.region === GRUTAS.key
    ? grutasSpawnPoint(zone, free)
    : pickInZone(zone, 50, (x, z) => {
        const h = coastHeight(x - COAST.cx, z);
        return h > 0.25 && h < 22 && free(x, z);
      });

/** Fish that only this sea has, by tier. */
export const COAST_FISH: { readonly [tier: number]: string } = { 2: "robalo_salmoura" };

const inCoastSea = (x: number): boolean => x <= COAST_MAX_X && x >= COAST.cx - COAST.half - 10;

/** The sea's own fish of a tier at a world point, or null where the common fish bite. */
export const coastFish = (x: number, _z: number, tier: number): string | null =>
  inCoastSea(x) ? (COAST_FISH[tier] ?? null) : null;

/** What the sea adds to the chance of fishing a pearl, at a world point. */
export function coastPearlBonus(x: number, z: number): number {
  if (!inCoastSea(x)) return 0;
  return distTo(x - COAST.cx, z, reef) < reef.r + 16 ? 0.06 : 0.025;
}

export const coastTerrain: RegionTerrain = {
  key: COAST.key,
  cx: COAST.cx,
  inBand: between(GRUTAS_MAX_X, COAST_MAX_X, "[)"),
  height: coastHeight,
  grows: "shore",
  planked: (x, z) => trackDist(pier, x - COAST.cx, z) < 2 || onBoardwalk(x - COAST.cx - post.x, z - post.z),
  ground: coastGround,
  splat: shoreSplat,
  pickSpawn: coastSpawnPoint,
  // Loud on the beach, a murmur at the eastern gate.
  surf: (x, z) => lerp(1, 0.25, smoothstep(10, 150, x - COAST.cx - coastlineX(z))),
};
