/** Estepe de Varga: rolling grassland inside an escarpment, with a walled city in the west. */

import { apart, heightOf, here, paint, splatOf, tint, tintTowards } from "../../../base/ground";
import { fbm } from "../../../base/noise";
import { between, lerp, smoothstep } from "../../../base/numbers";
import { varga } from "../../../data/lands/varga";
import type { SpawnZone } from "../../rules/types";
import type { GroundKind, RegionFrame, RegionTerrain } from "../types";
import { ASH, ASH_LAYOUT } from "./ash";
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
import { CARPET_SPOTS, VARGA_CITY } from "./varga-city";

export const VARGA_PLACES = varga.places;

const { gate, post, cross, trigal, camp, kurgan, lago, pedras, atama, capao } = VARGA_PLACES;

export const VARGA: RegionFrame = varga.frame;

/** Whether the steppe answers for this world x. */
export const inVarga = between(-3000, -2000, "()");

/** Radius of the city's wall. */
export const VARGA_WALL_R = VARGA_CITY.wall;

/** Local metres. */
export const VARGA_ROADS: readonly Segment[] = [
  [gate.x + 4, gate.z, -162, 0],
  [-160, 0, -60, 0],
  [-60, 0, cross.x, cross.z],
  [cross.x, cross.z, 44, 52],
  [cross.x, cross.z, 156, 10],
  [cross.x, cross.z, 96, -78],
  [cross.x, cross.z, -42, -128],
  [44, 52, -22, 146],
];

/** World point of the gate to Varga, which stands in Cinzaterra. */
export const VARGA_GATE = worldSpot(ASH, ASH_LAYOUT.south);

/** World points. */
export const VARGA_POINTS = {
  arrive: worldSpot(VARGA, gate, 9),
  post: worldRound(VARGA, post),
  praca: worldSpot(VARGA, post),
  trigal: worldSpot(VARGA, trigal),
  camp: worldSpot(VARGA, camp),
  kurgan: worldSpot(VARGA, kurgan),
  lago: worldSpot(VARGA, lago),
  pedras: worldSpot(VARGA, pedras),
  atama: worldSpot(VARGA, atama),
  capao: worldSpot(VARGA, capao),
  /** In front of the mill. */
  mill: worldSpot(VARGA, post, 22, -30.8),
  bank: worldSpot(VARGA, post, 0, -27),
};

/** World points by travel destination. */
export const VARGA_ARRIVALS = {
  varga: VARGA_POINTS.arrive,
  ash_sul: { x: VARGA_GATE.x, z: VARGA_GATE.z - 9 },
};

export const VARGA_TEXTS = {
  gate: `Estepe de Varga · T${varga.tier} · ordeira: planície aberta para skills de 60 a 85, com a Cidade de Varga; morrer aqui só desgasta o equipamento.`,
  city: "Cidade de Varga — posto seguro · mercado",
};

const roads = makeTrack(VARGA_ROADS);

/** Where roads end in open grass, local metres. */
const ROAD_ENDS = VARGA_ROADS.slice(4).map(([, , x, z]) => ({ x, z }));

/** Local metres. */
export const vargaRoadDist = (x: number, z: number): number => trackDist(roads, x, z);

/** Whether a local point lies within the city's wall, or `margin` metres around it. */
export const inVargaCity = (x: number, z: number, margin = 0): boolean => distTo(x, z, post) < VARGA_WALL_R + margin;

/** Whether a point is paved; metres from the city's centre. The square, the street from gate to gate, the bank's lane. */
export function vargaPaved(x: number, z: number): boolean {
  if (Math.abs(z) < 3.2 && Math.abs(x) < 51) return true;
  if (Math.abs(x) < 2.6 && z > -23 && z < 0) return true;
  const d = Math.sqrt(x * x + z * z);
  return d < 15.5 && d < 13.5 + 4 * (fbm(0.3 * x + 4, 0.3 * z - 2, 2) - 0.5);
}

/** The relief before anything is levelled or dug. Local metres. */
export const vargaBaseHeight = heightOf(layRelief);

function layRelief(): void {
  const { x, z } = here;
  here.h =
    4 +
    11 * fbm(0.0065 * x + 17, 0.0065 * z - 31, 3) +
    1.6 * (fbm(0.03 * x + 5, 0.03 * z + 9, 2) - 0.5) +
    0.25 * (fbm(0.12 * x, 0.12 * z, 2) - 0.5);
}

const levels = [
  levelPlace(gate, vargaBaseHeight(gate.x + 14, gate.z), 30, 10),
  levelPlace(post, vargaBaseHeight(post.x, post.z), post.r + 26, 56),
  evenPlace(vargaBaseHeight, camp, 24, 0.85),
  evenPlace(vargaBaseHeight, atama, 30, 0.8),
  evenPlace(vargaBaseHeight, trigal, 44, 0.7),
  evenPlace(vargaBaseHeight, pedras, 22, 0.3),
];
const lake = [levelPlace(lago, -2.2, 1.7, 0.6, { unit: lago.r, rough: 0.6, grain: 0.2 })];

const raiseRim = squareRim(198, 230, 28, 10, 0.035);

/** Local metres in, height out. */
export const vargaHeight = heightOf(layRelief, shapePlaces);

function shapePlaces(): void {
  const { x, z, h: relief } = here;
  if (Math.max(Math.abs(x), Math.abs(z)) > 198) raiseRim();
  drawToLevels(levels);
  here.h += 5.5 * smoothstep(1.25, 0.15, distTo(x, z, kurgan) / kurgan.r);
  drawToLevels(lake);
  if (distTo(x, z, post) > VARGA_WALL_R) {
    here.h = lerp(here.h, Math.min(here.h, relief - 0.12), 0.6 * smoothstep(6, 2, vargaRoadDist(x, z)));
  }
}

/** World metres. */
export const vargaSplat = splatOf(paintSteppe, paintPlaces);

function paintSteppe(): void {
  const { x, z, h, fine } = here;
  // From dry to green steppe.
  const green = smoothstep(0.35, 0.7, fbm(0.012 * (x - VARGA.cx) + 3, 0.012 * z - 5, 2));
  // Beasts come to drink: the bank is mud as far as they crowd.
  const wet = smoothstep(0.75 + 0.5 * (fine - 0.5), -0.1, h);
  paint.grass = (1.3 + 0.3 * fine) * (1 - wet);
  paint.dirt = 1.6 * wet;
  paint.rock = 1.3 * smoothstep(16, 26, h);
  paint.sand = 0.6 * wet;
  paint.light = 0.88 + 0.2 * fine;
  tint(1, 0.98, 0.63);
  tintTowards(1.08, 0.98, 0.62, green);
  // Turf as wide as a camp: fresh where dew stays, bleached where the wind takes it.
  const turf = fbm(0.06 * (x - VARGA.cx) + 21, 0.06 * z + 13, 2);
  tintTowards(0.92, 0.98, 0.74, smoothstep(0.48, 0.64, turf));
  tintTowards(1.12, 1.06, 0.73, smoothstep(0.46, 0.34, turf));
  tintTowards(0.42, 0.4, 0.34, wet);
}

function paintPlaces(): void {
  const { z, fine } = here;
  const x = here.x - VARGA.cx;
  const toRoad = vargaRoadDist(x, z);
  const toEnd = Math.min(...ROAD_ENDS.map((end) => distTo(x, z, end)));
  // Where a road ends, feet go their own ways.
  const frayed = smoothstep(0, 9, toEnd + 6 * (fine - 0.5));
  const trodden = toRoad < 3.2 ? frayed * smoothstep(3.2, 1.2, toRoad + 1.2 * (fine - 0.5)) : 0;
  paint.dirt += 2.4 * trodden;
  paint.grass *= 1 - trodden;
  // Dust, paler than the grass beside it.
  tintTowards(1.3, 1.14, 0.92, trodden);
  if (distTo(x, z, post) < 54) paintCity();
  if (distTo(x, z, trigal) < trigal.r) paintWheat();
}

const paintCity = apart(() => {
  const x = here.x - VARGA.cx;
  const w = smoothstep(54, 44, distTo(x, here.z, post));
  // Behind the houses few people come by: there turf has grown again.
  const yard = smoothstep(34, 41, distTo(x, here.z, post)) * smoothstep(0.36, 0.5, here.coarse);
  paint.dirt += 1.6 * w * (1 - 0.85 * yard);
  paint.grass *= 1 - 0.75 * w * (1 - yard);
  tintTowards(0.82, 0.78, 0.7, w * (1 - 0.6 * yard));
  if (vargaPaved(x - post.x, here.z - post.z)) {
    paint.paving = 2.4;
    paint.dirt *= 0.2;
    paint.grass = 0;
  }
});

const paintWheat = apart(() => {
  const w = smoothstep(trigal.r, 26, distTo(here.x - VARGA.cx, here.z, trigal));
  paint.dirt += 1.2 * w;
  tintTowards(1.14, 1, 0.68, w);
});

/** World metres. */
export function vargaGround(x: number, z: number, h: number): GroundKind {
  if (h < -0.05) return "water";
  const lx = x - VARGA.cx;
  if (inVargaCity(lx, z)) return vargaPaved(lx - post.x, z - post.z) ? "stone" : "dirt";
  if (vargaRoadDist(lx, z) < 2.4) return "dirt";
  return h > 18 ? "gravel" : "grass";
}

export const vargaSpawns = (): SpawnZone[] => [
  localZone(VARGA, "cavalo", 30, -48, 28, 4, false),
  localZone(VARGA, "cavalo", -70, 100, 24, 3, false),
  localZone(VARGA, "bufalo", lago.x - 8, lago.z + 32, 18, 3, false),
  localZone(VARGA, "bufalo", 150, -160, 18, 2, false),
  localZone(VARGA, "coelho", -10, 62, 26, 3, false),
  localZone(VARGA, "lobo_estepe", 105, 42, 22, 4, false),
  localZone(VARGA, "lobo_estepe", -165, -72, 20, 3, false),
  localZone(VARGA, "lobo_estepe", 85, 178, 16, 3, false),
  localZone(VARGA, "saqueador_estepe", camp.x, camp.z, 12, 3, false),
  localZone(VARGA, "saqueador_estepe", 170, 72, 14, 2, false),
  localZone(VARGA, "saqueador_estepe", -160, 150, 14, 2, false),
  localZone(VARGA, "cavaleiro_estepe", 62, 132, 26, 2, false),
  localZone(VARGA, "cavaleiro_estepe", 48, -150, 26, 2, false),
  localZone(VARGA, "atama", atama.x, atama.z, 3, 1, false),
];

export const vargaSpawnPoint = openGround(VARGA, vargaHeight, post, { below: 22, off: 6 });

/** Nothing grows through the carpets of the market either. World metres. */
function carpeted(x: number, z: number): boolean {
  const [cx, cz] = [x - VARGA.cx - VARGA_PLACES.post.x, z - VARGA_PLACES.post.z];
  return Math.hypot(cx, cz) < 11 && CARPET_SPOTS.some((spot) => distTo(cx, cz, spot) < 1.75);
}

export const vargaTerrain: RegionTerrain = {
  key: VARGA.key,
  cx: VARGA.cx,
  inBand: inVarga,
  height: vargaHeight,
  grows: "steppe",
  planked: carpeted,
  ground: vargaGround,
  splat: vargaSplat,
  pickSpawn: vargaSpawnPoint,
};
