/** Desfiladeiro Rubro: a canyon wound through a sandstone plateau, with four side canyons and terraced walls. */

import { apart, asked, heightOf, here, measureOf, paint, splatOf, tint, tintTowards } from "../../../base/ground";
import { fbm } from "../../../base/noise";
import { between, lerp, smoothstep } from "../../../base/numbers";
import type { GroundPoint } from "../../../base/points";
import { desfiladeiro } from "../../../data/lands/desfiladeiro";
import type { SpawnZone } from "../../rules/types";
import type { FreeSpot, GroundKind, RegionFrame, RegionTerrain } from "../types";
import {
  distTo,
  drawToLevels,
  levelPlace,
  localZone,
  makeTrack,
  pathSegments,
  pickInZone,
  trackDist,
  worldRound,
  worldSpot,
} from "./shared";
import { SWAMP, SWAMP_PLACES } from "./swamp";

export const DESFILADEIRO_PLACES = desfiladeiro.places;

const { gate, post, camp, covil, arraial, arena, veio, bridge } = DESFILADEIRO_PLACES;

export const DESFILADEIRO: RegionFrame = desfiladeiro.frame;

/** Whether the Desfiladeiro answers for this world x. */
export const inDesfiladeiro = between(5000, 6000, "()");

/** The main canyon from the west gate to the east end, local metres. */
export const CANYON_PATH: readonly (readonly [number, number])[] = [
  [-222, 0],
  [-150, 6],
  [-85, 30],
  [-20, 10],
  [40, -22],
  [110, 12],
  [172, -36],
];

/** The side canyons: to the camp, the covil, the arraial and the arena. */
export const CANYON_BRANCHES: readonly (readonly (readonly [number, number])[])[] = [
  [
    [-85, 30],
    [-60, 80],
    [-40, 128],
  ],
  [
    [-20, 10],
    [-55, -55],
    [-110, -122],
  ],
  [
    [40, -22],
    [58, -80],
    [75, -140],
  ],
  [
    [110, 12],
    [140, 70],
    [178, 128],
  ],
];

const PATH_HALF_WIDTH = 17;
const BRANCH_HALF_WIDTH = 11.5;

const pathTrack = makeTrack(pathSegments(CANYON_PATH));
const branchTrack = makeTrack(CANYON_BRANCHES.flatMap(pathSegments));

/** Round widenings: centre and radius. */
export const CANYON_CLEARINGS: readonly (readonly [GroundPoint, number])[] = [
  [gate, 16],
  [post, post.r + 10],
  [camp, camp.r + 6],
  [covil, covil.r + 6],
  [arraial, arraial.r + 8],
  [arena, arena.r + 8],
  [veio, veio.r + 6],
];

/** Behind its west gate the canyon ends, local metres: there is nothing beyond. */
const WEST_END = gate.x - 4.5;

/** Horizontal distance over which a wall climbs to the plateau. */
export const CANYON_TERRACE = 18;

/** World points. */
export const DESFILADEIRO_POINTS = {
  arrive: worldSpot(DESFILADEIRO, gate, 9),
  post: worldRound(DESFILADEIRO, post),
  camp: worldSpot(DESFILADEIRO, camp),
  covil: worldSpot(DESFILADEIRO, covil),
  arraial: worldSpot(DESFILADEIRO, arraial),
  arena: worldSpot(DESFILADEIRO, arena),
  veio: worldSpot(DESFILADEIRO, veio),
};

/** World points by travel destination. */
export const DESFILADEIRO_ARRIVALS = {
  desfiladeiro: DESFILADEIRO_POINTS.arrive,
  /** In front of the gate that stands in the swamp. */
  get swamp_desf(): GroundPoint {
    return worldSpot(SWAMP, SWAMP_PLACES.desf, -7);
  },
};

export const DESFILADEIRO_TEXTS = {
  gate: `Desfiladeiro Rubro · T${desfiladeiro.tier} · área vermelha: aqui você pode sofrer ataques e perder o que carrega. Criaturas para skills de 85 a 100.`,
};

/** Distance to the middle of the main canyon, local metres: the trodden track runs there. */
export const canyonPathDist = (x: number, z: number): number => trackDist(pathTrack, x, z);

/** The point that was measured last: its distances to the middle of the main canyon and to the foot of the walls. */
const canyon = new (class Canyon {
  toPath = NaN;
  toWall = NaN;
  floor = NaN;
})();

function measureCanyon(): void {
  const { x, z } = asked;
  canyon.toPath = canyonPathDist(x, z);
  const wobble = 8 * (fbm(0.03 * x + 3, 0.03 * z - 7, 2) - 0.5);
  let d = Math.min(
    canyon.toPath - (PATH_HALF_WIDTH + wobble),
    trackDist(branchTrack, x, z) - (BRANCH_HALF_WIDTH + 0.6 * wobble),
  );
  for (const [place, radius] of CANYON_CLEARINGS) {
    d = Math.min(d, distTo(x, z, place) - radius - 0.4 * wobble);
  }
  d = Math.max(d, WEST_END - x + 0.3 * wobble);
  canyon.toWall = d;
  asked.answer = d;
}

/** Distance to the foot of the walls, local metres: negative inside the canyon. */
export const canyonDistance = measureOf(measureCanyon);

/** Where one may stand in the canyon, world metres: its walls are no way, though a slanting path would climb them. */
export const canyonFloor = (x: number, z: number): boolean => canyonDistance(x - DESFILADEIRO.cx, z) <= 2;

/** Local metres. */
export const canyonFloorHeight = heightOf(layFloor);

function layFloor(): void {
  const { x, z } = here;
  here.h = 1.8 + 3.2 * fbm(0.015 * x + 3, 0.015 * z, 3) + 0.4 * (fbm(0.12 * x, 0.12 * z, 2) - 0.5);
}

const levels = [levelPlace(post, 3.2, 28, 0.55 * 28), levelPlace({ x: gate.x + 7, z: gate.z }, 3, 13, 0.55 * 14)];

/** Local metres in, height out. */
export const desfiladeiroHeight = heightOf(layFloor, shapeCanyon);

function shapeCanyon(): void {
  const toWall = canyonDistance(here.x, here.z);
  canyon.floor = here.h;
  here.h += 1.1 * smoothstep(-6, 0, toWall);
  if (toWall > 0) raiseWalls();
  drawToLevels(levels);
  if (toWall < -4) wearTrack();
}

/** Three terraces: each has one steep face and one flat step. */
const raiseWalls = apart(() => {
  const { x, z } = here;
  const { floor, toWall } = canyon;
  const plateau = floor + 13 + 6 * fbm(0.008 * x + 7, 0.008 * z - 3, 3);
  const n = 3 * Math.min(1, toWall / CANYON_TERRACE);
  const terrace = Math.min(2, Math.floor(n));
  here.h = lerp(here.h, plateau, (terrace + smoothstep(0.12, 0.62, n - terrace)) / 3);
  here.h += 1.2 * (fbm(0.09 * x, 0.09 * z, 2) - 0.5) * smoothstep(0, 6, toWall);
});

const wearTrack = apart(() => {
  here.h = lerp(here.h, Math.min(here.h, canyon.floor - 0.1), 0.6 * smoothstep(5, 1.5, canyon.toPath));
});

/** As far into a wall one gets on a slanting way, metres; so steep is its foot as it is drawn. */
const CLIMB = 2;
const FOOT_GRADE = 0.45;

const footHeight = heightOf(layFloor, shapeFoot);

function shapeFoot(): void {
  here.h += 1.1 + FOOT_GRADE * Math.max(0, canyon.toWall);
  drawToLevels(levels);
}

/** So far behind its foot a wall that is seen from behind has reached the plateau, metres. */
const PLATEAU = 34;

/** Half as wide as the rock that carries an end of the rope bridge, metres. */
const BRIDGE_HEAD = 2;

/** Both walls stand as high as the bridge's ends there: it spans the canyon from north to south. */
const besideBridge = (x: number, z: number): number =>
  smoothstep(BRIDGE_HEAD, BRIDGE_HEAD + 5, Math.max(Math.abs(x - bridge.x), Math.abs(z - bridge.z) - 36));

/**
 * The camera stands in the south and looks north, so that it sees a wall in the south from behind, and the hero over it.
 * Such a wall is drawn as low ledges, and reaches the plateau farther back. Answers the share by which it is.
 */
export function seenFromBehind(x: number, z: number): number {
  const southward = (canyonDistance(x, z + 4) - canyonDistance(x, z - 4)) / 8;
  return smoothstep(0.1, 0.35, southward);
}

/** The drawn walls rise one square after their feet. Local metres. */
function desfiladeiroCorner(x: number, z: number, step: number): number {
  const toWall = canyonDistance(x, z);
  if (toWall <= 0) return desfiladeiroHeight(x, z);
  const foot = footHeight(x, z);
  const height = toWall < CLIMB + Math.SQRT2 * step ? foot : desfiladeiroHeight(x, z);
  const behind = toWall < PLATEAU ? seenFromBehind(x, z) * besideBridge(x, z) : 0;
  if (!behind) return height;
  const ledges = foot - FOOT_GRADE * Math.max(0, toWall - CLIMB) + 1.2 * smoothstep(6, 8, toWall);
  return lerp(height, lerp(ledges, desfiladeiroHeight(x, z), smoothstep(18, PLATEAU, toWall)), behind);
}

/** World metres. */
export const desfiladeiroSplat = splatOf(() => {
  const { x, z, coarse, fine } = here;
  const lx = x - DESFILADEIRO.cx;
  const d = canyonDistance(lx, z);
  const { toPath } = canyon;
  const trodden = toPath < 3.2 && d < -3 ? smoothstep(3.2, 1.2, toPath + 1.2 * (fine - 0.5)) : 0;
  const fort = smoothstep(post.r + 4, 14, distTo(lx, z, post));
  paint.grass = 0.3 * smoothstep(0.66, 0.82, fine) * smoothstep(0, -6, d) * (1 - trodden);
  // Where water stood after the rains, clay has dried and cracked.
  const clay = smoothstep(0.46, 0.6, fbm(0.07 * lx + 31, 0.07 * z - 12, 2)) * (1 - trodden);
  // The noise that all lands share has straight borders, with corners.
  const drift = 0.5 * coarse + 0.5 * fbm(0.06 * lx + 0.04 * z + 9, 0.06 * z - 0.04 * lx, 3);
  const blown = smoothstep(0.46, 0.56, drift + 0.1 * (fine - 0.5)) * (1 - trodden);
  paint.rock = (0.35 + 1.7 * clay) * (1 - 0.85 * blown);
  paint.dirt = (1 + 0.5 * coarse) * (1 - 0.85 * blown) + 2.2 * trodden + fort;
  paint.sand = 2.6 * blown;
  paint.light = 0.88 + 0.2 * fine;
  tint(0.78, 0.51, 0.39);
  tintTowards(0.64, 0.45, 0.35, blown);
  tintTowards(0.68, 0.4, 0.3, 0.4 * smoothstep(2, 5, d));
});

/** World metres. The canyon has no water. */
export function desfiladeiroGround(x: number, z: number): GroundKind {
  const lx = x - DESFILADEIRO.cx;
  if (canyonPathDist(lx, z) < 2.6) return "dirt";
  return canyonDistance(lx, z) > -1 ? "gravel" : "sand";
}

export const desfiladeiroSpawns = (): SpawnZone[] => [
  localZone(DESFILADEIRO, "salteador", camp.x, camp.z, 12, 4, true),
  localZone(DESFILADEIRO, "salteador", -75, 34, 12, 3, true),
  localZone(DESFILADEIRO, "orc_rubro", arraial.x, arraial.z, 14, 5, true),
  localZone(DESFILADEIRO, "orc_rubro", 40, -22, 12, 2, true),
  localZone(DESFILADEIRO, "troll_rubro", covil.x, covil.z, 11, 3, true),
  localZone(DESFILADEIRO, "troll_rubro", 110, 12, 12, 1, true),
  localZone(DESFILADEIRO, "golem_rubro", veio.x - 8, veio.z, 11, 3, true),
  localZone(DESFILADEIRO, "golem_rubro", 140, 70, 9, 2, true),
  localZone(DESFILADEIRO, "gorvak", arena.x, arena.z, 3, 1, true),
];

/** A point well inside the canyon and away from the fort. */
export const desfiladeiroSpawnPoint = (zone: SpawnZone, free: FreeSpot): GroundPoint =>
  pickInZone(zone, 60, (x, z) => {
    const lx = x - DESFILADEIRO.cx;
    return canyonDistance(lx, z) < -2.5 && distTo(lx, z, post) > post.r + 6 && free(x, z);
  });

export const desfiladeiroTerrain: RegionTerrain = {
  key: DESFILADEIRO.key,
  cx: DESFILADEIRO.cx,
  inBand: inDesfiladeiro,
  height: desfiladeiroHeight,
  corner: desfiladeiroCorner,
  grows: "canyon",
  ground: desfiladeiroGround,
  splat: desfiladeiroSplat,
  wall: (x, z) => !canyonFloor(x, z),
  pickSpawn: desfiladeiroSpawnPoint,
};
