/** The valley of Aurora: the ground around the starting town, its places and its roads. */
import { fbm, ridgeProfile, valueNoise } from "../../base/noise";
import { lerp, smoothstep, TAU } from "../../base/numbers";
import type { GroundKind, GroundPoint, RegionTerrain, SplatSample } from "../types";
import { VALLEY_BAND, VALLEY_HALF } from "./bands";
import { makeTrack, type Segment, trackDist, writeTint, writeWeights } from "./regions/shared";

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

/** Each step reads the height that the steps before it left. */
export function valleyHeight(x: number, z: number): number {
  let h = 0.9 + 3.2 * fbm(0.018 * x + 50, 0.018 * z + 50);

  const south = smoothstep(85, 175, z);
  if (south > 0) {
    const crest = ridgeProfile(fbm(0.025 * x, 0.025 * z));
    h += south * (15 * crest * crest + 3);
  }
  h += 3 * fbm(0.008 * x - 20, 0.008 * z + 7, 3) - 1.5;
  h += 0.35 * (fbm(0.12 * x, 0.12 * z, 2) - 0.5);
  h += 28 * smoothstep(205, VALLEY_HALF, Math.max(Math.abs(x), Math.abs(z)));

  const { lake, town, graveyard, orccamp } = AREAS;
  const shore = planeDist((x - lake.x) / 1.15, z - lake.z) / lake.r;
  if (shore < 1.05) h = lerp(h, -3.8 + fbm(0.1 * x, 0.1 * z, 2), smoothstep(1.05, 0.55, shore));

  const toTown = zoneDist(x, z, town);
  if (toTown < 52) h = lerp(h, 1.3, smoothstep(52, 30, toTown));
  const toGraves = zoneDist(x, z, graveyard);
  if (toGraves < 46) h = lerp(h, 1.6 + 0.4 * valueNoise(0.3 * x, 0.3 * z), smoothstep(46, 26, toGraves));
  const toOrcs = zoneDist(x, z, orccamp);
  if (toOrcs < 44) h = lerp(h, 6.5, smoothstep(44, 24, toOrcs));

  if (z > 84) {
    // The pass: a ramp through the southern hills, up to the ash gate. It narrows behind the gate.
    const off = Math.abs(x) + 2 * Math.max(0, z - 200);
    if (off < 26) {
      const ramp = 4 + 0.045 * (z - 105) + 0.6 * fbm(0.2 * x, 0.2 * z, 2);
      h = lerp(h, ramp, smoothstep(26, 6, off) * smoothstep(84, 100, z));
    }
  }

  const toRoad = roadDist(x, z);
  if (toRoad < 6 && shore > 1.05) h = lerp(h, Math.min(h, 1.2 + 0.6 * h), 0.5 * smoothstep(6, 2, toRoad));
  if (toRoad < 2.8 && toTown > 26) h -= 0.12 * smoothstep(2.8, 1, toRoad) * smoothstep(26, 32, toTown);

  if (x > -93 && x < -70) {
    const toPier = trackDist(pier, x, z);
    if (toPier < 2.4) h = Math.max(h, 0.5 - 1.8 * smoothstep(1.2, 2.4, toPier));
  }
  return h;
}

export type ValleyAreaKey = keyof typeof AREAS | "meadow";

/** Small places reach a little beyond their circle, and win over the wide ones. */
export function valleyAreaAt(x: number, z: number): ValleyAreaKey {
  if (zoneDist(x, z, AREAS.town) < AREAS.town.r + 6) return "town";
  if (zoneDist(x, z, AREAS.graveyard) < AREAS.graveyard.r + 6) return "graveyard";
  if (zoneDist(x, z, AREAS.orccamp) < AREAS.orccamp.r + 6) return "orccamp";
  if (zoneDist(x, z, AREAS.lake) < AREAS.lake.r + 10) return "lake";
  if (z > 90) return "mountains";
  return z < -45 || x > 70 ? "forest" : "meadow";
}

export function valleyGround(x: number, z: number, h: number): GroundKind {
  if (h < -0.05) return "water";
  const toTown = zoneDist(x, z, AREAS.town);
  const toRoad = roadDist(x, z);
  if (toTown < 22 || (toTown < 34 && toRoad < 3.2)) return "stone";
  if (h < 1) return "sand";
  if (toRoad < 2.6) return "dirt";
  const area = valleyAreaAt(x, z);
  if (area === "mountains" || h > 7) return "gravel";
  if (area === "forest") return "leaves";
  return area === "orccamp" || area === "graveyard" ? "dirt" : "grass";
}

export function valleySplat(x: number, z: number, h: number, out: SplatSample, coarse: number, fine: number): void {
  let grass = 1;
  let dirt = 0;
  let rock = 0;
  let paving = 0;
  let sand = 0;
  const light = 0.88 + 0.22 * fine;
  const area = valleyAreaAt(x, z);
  if (area === "forest") {
    grass = 0.75;
    dirt = 0.25 + 0.9 * smoothstep(0.45, 0.75, coarse);
    if (x > 70 && z > -60) writeTint(out, 1.05 * light, 0.95 * light, 0.75 * light);
    else writeTint(out, 0.85 * light, 0.92 * light, 0.8 * light);
  } else if (area === "mountains" || h > 7) {
    rock = 1.2 * smoothstep(4, 11, h) + 0.6 * smoothstep(0.55, 0.7, coarse);
    dirt = 0.5 + 0.5 * coarse;
    grass = 0.8 * smoothstep(9, 3, h);
    writeTint(out, 0.95 * light, 0.93 * light, 0.9 * light);
  } else if (area === "graveyard") {
    dirt = 0.7 + 0.4 * coarse;
    grass = 0.5;
    writeTint(out, 0.8 * light, 0.8 * light, 0.78 * light);
  } else if (area === "orccamp") {
    dirt = 1.2;
    grass = 0.1;
    rock = 0.6 * smoothstep(0.6, 0.75, coarse);
    writeTint(out, 1.12 * light, 0.85 * light, 0.72 * light);
  } else {
    dirt = 0.8 * smoothstep(0.58, 0.72, coarse);
    writeTint(out, (0.95 + 0.1 * fine) * light, light, 0.9 * light);
  }

  if (h < 1) {
    const shore = smoothstep(1, 0.25, h);
    sand = 2 * shore;
    grass *= 1 - shore;
    dirt *= 1 - shore;
  }

  // Noise frays the edges of roads and paving.
  const toTown = zoneDist(x, z, AREAS.town);
  const toRoad = roadDist(x, z);
  if (toRoad < 3.2 && h > 0.3) {
    const w = smoothstep(3.2, 1.6, toRoad + 1.2 * (fine - 0.5));
    if (toTown < 34) paving += 1.5 * w;
    else dirt += 2.5 * w;
    grass *= 1 - w;
  }
  if (toTown < 24) {
    const w = smoothstep(24, 20, toTown + 3 * (fine - 0.5));
    paving += 2 * w;
    grass *= 1 - w;
    dirt *= 1 - 0.7 * w;
  } else if (toTown < 36) {
    dirt += 0.25;
  }
  writeWeights(out, grass, dirt, rock, paving, sand);
}

export const valleyTerrain: RegionTerrain = {
  key: "vale",
  cx: 0,
  inBand: (x) => x >= -VALLEY_BAND && x <= VALLEY_BAND,
  height: valleyHeight,
  ground: valleyGround,
  splat: valleySplat,
};
