/** The valley of Aurora: the ground around the starting town, its places and its roads. */
import { apart, asked, heightOf, here, paint, splatOf, tint } from "../../base/ground";
import { fbm, ridgeProfile, valueNoise } from "../../base/noise";
import { between, lerp, smoothstep, TAU } from "../../base/numbers";
import type { GroundPoint } from "../../base/points";
import { VALLEY_BAND, VALLEY_HALF } from "./bands";
import { drawToLevels, levelPlace, makeTrack, type Segment, trackDist } from "./regions/shared";
import type { GroundKind, RegionTerrain } from "./types";

export interface ValleyArea {
  readonly x: number;
  readonly z: number;
  readonly r: number;
  readonly name: string;
  readonly safe?: true;
}

export const AREAS = {
  town: { x: 0, z: 0, r: 34, name: "Vila de Aurora", safe: true },
  lake: { x: -130, z: 10, r: 55, name: "Lago Espelhado" },
  forest: { x: 0, z: -130, r: 90, name: "Bosque Verdejante" },
  mountains: { x: 0, z: 150, r: 90, name: "Montes de Ferro" },
  graveyard: { x: 140, z: -140, r: 34, name: "Cemitério Esquecido" },
  orccamp: { x: 165, z: 155, r: 30, name: "Acampamento Orc" },
} as const satisfies { [key: string]: ValleyArea };

/** Straight roads out of the town: to the lake quay, north, to the graveyard, south, to the orcs, east, to the ash gate. */
export const VALLEY_ROADS: readonly Segment[] = [
  [0, 0, -95, 8],
  [0, 0, 0, -200],
  [0, 0, 118, -118],
  [0, 0, 0, 105],
  [0, 0, 145, 135],
  [0, 0, 200, 0],
  [0, 105, 0, 192],
];

/** Where each road leaves the town, as angles in [0, 2π): the town's wall opens there. */
export const ROAD_ANGLES: readonly number[] = VALLEY_ROADS.map(([, , x, z]) => {
  const angle = Math.atan2(z, x);
  return angle < 0 ? angle + TAU : angle;
});

/** Gate to Cinzaterra, and where one arrives before it. */
export const ASH_GATE: GroundPoint = { x: 0, z: 196 };
export const PASS_GATE: GroundPoint = { x: 0, z: 191 };
/** Gate to the coast, and where one arrives before it. */
export const COAST_GATE: GroundPoint = { x: -205, z: -32 };
export const COAST_GATE_ARRIVAL: GroundPoint = { x: -199, z: -32 };

const roads = makeTrack(VALLEY_ROADS);
/** The pier of the lake quay. */
const pier = makeTrack([[-73, 7, -90, 7]]);

/** Distance to the nearest road's middle. */
export const roadDist = (x: number, z: number): number => trackDist(roads, x, z);

/** Distance from a point to a place. */
export const zoneDist = (x: number, z: number, zone: GroundPoint): number => planeDist(x - zone.x, z - zone.z);

/** `Math.hypot` is many times slower. */
const planeDist = (dx: number, dz: number): number => Math.sqrt(dx * dx + dz * dz);

const { lake, town, graveyard, orccamp } = AREAS;

/** Distance from the middle of the lake, which is wider than long. 1 at its edge. */
const lakeDist = (x: number, z: number): number => planeDist((x - lake.x) / 1.15, z - lake.z) / lake.r;

const levels = [levelPlace(town, 1.3, 52, 30), levelPlace(orccamp, 6.5, 44, 24)];

/** Each step reads the height that the steps before it left. */
export const valleyHeight = heightOf(layRelief, shapePlaces);

function layRelief(): void {
  const { x, z } = here;
  here.h = 0.9 + 3.2 * fbm(0.018 * x + 50, 0.018 * z + 50);
  if (z > 85) raiseMountains();
  here.h += 3 * fbm(0.008 * x - 20, 0.008 * z + 7, 3) - 1.5;
  here.h += 0.35 * (fbm(0.12 * x, 0.12 * z, 2) - 0.5);
  here.h += 28 * smoothstep(205, VALLEY_HALF, Math.max(Math.abs(x), Math.abs(z)));
}

function shapePlaces(): void {
  const { x, z } = here;
  if (lakeDist(x, z) < 1.05) digLake();
  drawToLevels(levels);
  if (zoneDist(x, z, graveyard) < 46) levelGraves();
  if (z > 84 && Math.abs(x) < 26) rampPass();
  if (roadDist(x, z) < 6) wearRoad();
  if (x > -93 && x < -70) bankPier();
}

const raiseMountains = apart(() => {
  const { x, z } = here;
  const crest = ridgeProfile(fbm(0.025 * x, 0.025 * z));
  here.h += smoothstep(85, 175, z) * (15 * crest * crest + 3);
});

const digLake = apart(() => {
  const { x, z } = here;
  here.h = lerp(here.h, -3.8 + fbm(0.1 * x, 0.1 * z, 2), smoothstep(1.05, 0.55, lakeDist(x, z)));
});

const levelGraves = apart(() => {
  const { x, z } = here;
  const w = smoothstep(46, 26, zoneDist(x, z, graveyard));
  here.h = lerp(here.h, 1.6 + 0.4 * valueNoise(0.3 * x, 0.3 * z), w);
});

/** The pass: a ramp through the southern hills, up to the ash gate. It narrows behind the gate. */
const rampPass = apart(() => {
  const { x, z } = here;
  const off = Math.abs(x) + 2 * Math.max(0, z - 200);
  const ramp = 4 + 0.045 * (z - 105) + 0.6 * fbm(0.2 * x, 0.2 * z, 2);
  here.h = lerp(here.h, ramp, smoothstep(26, 6, off) * smoothstep(84, 100, z));
});

/** Roads cut into slopes, and outside the town they lie a little lower than the grass. */
const wearRoad = apart(() => {
  const toRoad = asked.answer; // just measured
  const { x, z } = here;
  if (lakeDist(x, z) > 1.05) {
    here.h = lerp(here.h, Math.min(here.h, 1.2 + 0.6 * here.h), 0.5 * smoothstep(6, 2, toRoad));
  }
  const toTown = zoneDist(x, z, town);
  if (toTown > 26) here.h -= 0.12 * smoothstep(2.8, 1, toRoad) * smoothstep(26, 32, toTown);
});

/** Firm ground under the lake's pier. */
const bankPier = apart(() => {
  const toPier = trackDist(pier, here.x, here.z);
  if (toPier < 2.4) here.h = Math.max(here.h, 0.5 - 1.8 * smoothstep(1.2, 2.4, toPier));
});

export type ValleyAreaKey = keyof typeof AREAS | "meadow";

/** Small places reach a little beyond their circle, and win over the wide ones. */
export function valleyAreaAt(x: number, z: number): ValleyAreaKey {
  if (zoneDist(x, z, town) < town.r + 6) return "town";
  if (zoneDist(x, z, graveyard) < graveyard.r + 6) return "graveyard";
  if (zoneDist(x, z, orccamp) < orccamp.r + 6) return "orccamp";
  if (zoneDist(x, z, lake) < lake.r + 10) return "lake";
  if (z > 90) return "mountains";
  return z < -45 || x > 70 ? "forest" : "meadow";
}

export function valleyGround(x: number, z: number, h: number): GroundKind {
  if (h < -0.05) return "water";
  const toTown = zoneDist(x, z, town);
  const toRoad = roadDist(x, z);
  if (toTown < 22 || (toTown < 34 && toRoad < 3.2)) return "stone";
  if (h < 1) return "sand";
  if (toRoad < 2.6) return "dirt";
  const area = valleyAreaAt(x, z);
  if (area === "mountains" || h > 7) return "gravel";
  if (area === "forest") return "leaves";
  return area === "orccamp" || area === "graveyard" ? "dirt" : "grass";
}

export const valleySplat = splatOf(paintArea, paintShore, paintRoads);

const areaPaint: { readonly [area in ValleyAreaKey]: () => void } = {
  town: paintMeadow,
  lake: paintMeadow,
  meadow: paintMeadow,
  forest: paintForest,
  mountains: paintMountains,
  graveyard: paintGraveyard,
  orccamp: paintOrcCamp,
};

function paintArea(): void {
  const { x, z, h, fine } = here;
  paint.light = 0.88 + 0.22 * fine;
  const area = x < -VALLEY_BAND ? "meadow" : valleyAreaAt(x, z); // the crypt's stretch of x is painted here too
  (h > 7 && area !== "forest" ? paintMountains : areaPaint[area])();
}

function paintMeadow(): void {
  paint.grass = 1;
  tint(0.95 + 0.1 * here.fine, 1, 0.9);
}

/** Autumn in the east. */
function paintForest(): void {
  paint.grass = 0.9;
  paint.dirt = 0.1 + 0.6 * smoothstep(0.5, 0.75, here.coarse);
  if (here.x > 70 && here.z > -60) tint(1.05, 0.95, 0.75);
  else tint(0.85, 0.92, 0.8);
}

function paintMountains(): void {
  const { h, coarse, fine } = here;
  paint.rock = 0.95 * smoothstep(0.56, 0.7, coarse + 0.3 * (fine - 0.5)) + 0.9 * smoothstep(11, 18, h);
  paint.dirt = 0.25 + 0.6 * smoothstep(0.5, 0.36, coarse);
  paint.grass = 0.95 - 0.5 * smoothstep(9, 18, h);
  tint(0.98, 0.96, 0.86);
}

function paintGraveyard(): void {
  paint.grass = 0.5;
  paint.dirt = 0.7 + 0.4 * here.coarse;
  tint(0.8, 0.8, 0.78);
}

function paintOrcCamp(): void {
  paint.grass = 0.1;
  paint.dirt = 1.2;
  paint.rock = 0.6 * smoothstep(0.6, 0.75, here.coarse);
  tint(1.12, 0.85, 0.72);
}

function paintShore(): void {
  const shore = smoothstep(1, 0.25, here.h);
  paint.sand = 2 * shore;
  paint.grass *= 1 - shore;
  paint.dirt *= 1 - shore;
}

/** Noise frays the edges of roads and paving. */
function paintRoads(): void {
  const { x, z, h, fine } = here;
  const toTown = zoneDist(x, z, town);
  const toRoad = roadDist(x, z);
  if (toRoad < 3.2 && h > 0.3) {
    const paved = toTown < 34;
    // Outside the town grass grows up to the ruts.
    const w = smoothstep(paved ? 3.2 : 2.5, paved ? 1.6 : 1, toRoad + 1.2 * (fine - 0.5));
    if (paved) paint.paving += 1.5 * w;
    else paint.dirt += 1.5 * w;
    paint.grass *= 1 - w;
  }
  if (toTown < 24) {
    const w = smoothstep(24, 20, toTown + 3 * (fine - 0.5));
    paint.paving += 2 * w;
    paint.grass *= 1 - w;
    paint.dirt *= 1 - 0.7 * w;
  } else if (toTown < 36) {
    paint.dirt += 0.25;
  }
}

export const valleyTerrain: RegionTerrain = {
  key: "vale",
  cx: 0,
  inBand: between(-VALLEY_BAND, VALLEY_BAND, "[]"),
  height: valleyHeight,
  grows: "meadow",
  planked: (x, z) => trackDist(pier, x, z) < 1.6,
  ground: valleyGround,
  splat: valleySplat,
};
