/** Ermo Calado: a dead snowfield at the east end of the world, with a lake and the mound over the Sepulcro de Geada. */

import { apart, heightOf, here, paint, splatOf, tint, tintTowards } from "../../../base/ground";
import { fbm, ridgeProfile } from "../../../base/noise";
import { between, lerp, smoothstep } from "../../../base/numbers";
import { ermo } from "../../../data/lands/ermo";
import type { SpawnZone } from "../../rules/types";
import { SEPULCRO_MIN_X } from "../bands";
import { MASMORRA_ENTRANCES, masmorraFront } from "../dungeons/levels";
import type { GroundKind, RegionFrame, RegionTerrain } from "../types";
import { ICE, ICE_PLACES } from "./ice";
import {
  distTo,
  drawToLevels,
  evenPlace,
  localZone,
  makeTrack,
  type Segment,
  squareRim,
  trackDist,
  worldRound,
  worldSpot,
} from "./shared";

export const ERMO_PLACES = ermo.places;

const { gate, post, bend, sep, camp, chapel, throne, vein, lake, wood, herd } = ERMO_PLACES;

export const ERMO: RegionFrame = ermo.frame;

/** West of it lies the Desfiladeiro. */
export const ERMO_MIN_X = 6000;

/** Whether the Ermo answers for this world x. */
export const inErmo = between(ERMO_MIN_X, SEPULCRO_MIN_X, "()");

const { ry } = MASMORRA_ENTRANCES.sepulcro;

/** Where the Sepulcro's entrance faces. */
export const SEPULCRO_FACING = { x: Math.sin(ry), z: Math.cos(ry) };

/** A local point `metres` in front of the Sepulcro's entrance. */
const beforeSepulcro = (metres: number) => ({
  x: sep.x + SEPULCRO_FACING.x * metres,
  z: sep.z + SEPULCRO_FACING.z * metres,
});

/** The entrance's step and, farther out, its apron. Local metres. */
const SEPULCRO_STEP = beforeSepulcro(4);
export const SEPULCRO_APRON = beforeSepulcro(9);
const mound = beforeSepulcro(-17);

/** World points. "ermo" and "ice_east" are travel destinations. */
export const ERMO_POINTS = {
  ermo: worldSpot(ERMO, gate, 8),
  /** Back in the Picos, before the gate to the Ermo. */
  ice_east: worldSpot(ICE, ICE_PLACES.east, -8),
  post: worldRound(ERMO, post),
  sep: worldSpot(ERMO, sep),
  /** Where one comes up from the Sepulcro. */
  sepOut: masmorraFront("sepulcro"),
  camp: worldSpot(ERMO, camp),
  chapel: worldSpot(ERMO, chapel),
  throne: worldSpot(ERMO, throne),
  vein: worldSpot(ERMO, vein),
  lake: worldSpot(ERMO, lake),
  wood: worldSpot(ERMO, wood),
};

export const ERMO_TEXTS = {
  gate: `Ermo Calado · T${ermo.tier} · área vermelha: terra morta para skills de 90 a 100. Se morrer aqui, sua mochila, seu equipamento e seu ouro ficam no corpo e podem ser saqueados.`,
};

/** The trail from the west gate through the post to the Sepulcro, local metres. */
export const ERMO_ROAD: readonly Segment[] = [
  [gate.x + 4, gate.z, post.x - post.r, post.z],
  [post.x + post.r, post.z, bend.x, bend.z],
  [bend.x, bend.z, sep.x, sep.z],
];

const trail = makeTrack(ERMO_ROAD);

/** Local metres. */
export const ermoRoadDist = (x: number, z: number): number => trackDist(trail, x, z);

/** The relief before anything is levelled or dug. Local metres. */
export const ermoBaseHeight = heightOf(layRelief);

function layRelief(): void {
  const { x, z } = here;
  const ridge = ridgeProfile(fbm(0.019 * x - 7, 0.019 * z + 21));
  here.h =
    3 +
    7 * fbm(0.009 * x + 41, 0.009 * z - 13) +
    8 * ridge * ridge * ridge +
    0.6 * (fbm(0.1 * x + 3, 0.1 * z, 2) - 0.5);
}

/** Places levelled to the relief at their centre. */
export const ERMO_FLATTEN = (
  [
    [gate, 26, 0.95],
    [post, 36, 1],
    [camp, 20, 0.85],
    [chapel, 24, 0.85],
    [throne, 26, 0.9],
    [vein, 16, 0.7],
    [SEPULCRO_STEP, 18, 0.95],
    [herd, 24, 0.5],
  ] as const
).map(([place, reach, strength]) => evenPlace(ermoBaseHeight, place, reach, strength));

const stepLevel = ermoBaseHeight(SEPULCRO_STEP.x, SEPULCRO_STEP.z);

const raiseRim = squareRim(186, 212, 34, 10, 0.04);

/** Local metres in, height out. */
export const ermoHeight = heightOf(layRelief, shapePlaces);

function shapePlaces(): void {
  const { x, z } = here;
  if (Math.max(Math.abs(x), Math.abs(z)) > 186) raiseRim();
  drawToLevels(ERMO_FLATTEN);
  if (distTo(x, z, mound) < 20) heapMound();
  if (distTo(x, z, lake) / lake.r < 1.7) digLake();
  // The trail is cut into the land, and climbs to the post's openings: whoever flees runs straight in.
  const cut = 0.75 * smoothstep(7, 2, ermoRoadDist(x, z)) * smoothstep(post.r, post.r + 14, distTo(x, z, post));
  here.h = lerp(here.h, Math.min(here.h, 3.2 + 0.25 * here.h), cut);
}

/** The Sepulcro lies under it. */
const heapMound = apart(() => {
  const { x, z } = here;
  const toMound = distTo(x, z, mound);
  const rough = 1.2 * fbm(0.2 * x, 0.2 * z, 2) * smoothstep(20, 9, toMound);
  here.h = Math.max(here.h, stepLevel + 10 * smoothstep(20, 6, toMound) + rough);
});

const digLake = apart(() => {
  const { x, z } = here;
  const inLake = distTo(x, z, lake) / lake.r;
  const bed = -3.2 + 3.6 * smoothstep(0, 1.05, inLake) + 0.4 * (fbm(0.15 * x, 0.15 * z, 2) - 0.5);
  here.h = lerp(bed, here.h, smoothstep(1.05, 1.7, inLake));
});

/** How much snow lies, 0 to 1: more on high ground. `coarse` is the terrain's coarse noise. */
export const ermoSnowWeight = (h: number, coarse: number): number => smoothstep(0.36, 0.6, coarse + 0.02 * (h - 7));

/** World metres. */
export function ermoGround(x: number, z: number, h: number): GroundKind {
  if (h < -0.05) return "water";
  if (ermoRoadDist(x - ERMO.cx, z) < 2.4) return "dirt";
  return ermoSnowWeight(h, fbm(0.05 * x + 3, 0.05 * z - 7, 3)) > 0.5 ? "snow" : "gravel";
}

/** World metres. */
export const ermoSplat = splatOf(paintSnow, paintShore);

function paintSnow(): void {
  const { x, z, h, coarse, fine } = here;
  const lx = x - ERMO.cx;
  let snow = ermoSnowWeight(h, coarse);
  const toTrail = ermoRoadDist(lx, z);
  if (toTrail < 3.4) snow *= 1 - 0.8 * smoothstep(3.4, 1.2, toTrail + 1.2 * (fine - 0.5));
  const yard = smoothstep(post.r + 3, 15, distTo(lx, z, post));
  snow *= 1 - 0.6 * yard;
  paint.dirt = 0.35 * (1 - snow);
  paint.rock = (1 - snow) * (0.9 + 0.6 * smoothstep(0.6, 0.8, fine)) + 0.4 * smoothstep(11, 20, h);
  paint.paving = 1.1 * yard;
  paint.sand = 0.15 + 1.9 * snow;
  paint.light = 0.9 + 0.2 * fine;
  // As bright as snow: what the storm bares is clean blue ice.
  tint(1.18, 1.32, 1.6);
}

function paintShore(): void {
  const shore = smoothstep(1.2, 0.2, here.h);
  paint.sand += shore;
  tintTowards(0.66, 0.74, 0.86, shore);
}

export const ermoSpawns = (): SpawnZone[] => [
  localZone(ERMO, "carnical_geada", 0, 40, 18, 4, true),
  localZone(ERMO, "carnical_geada", 70, -40, 18, 4, true),
  localZone(ERMO, "esqueleto_geada", chapel.x, chapel.z, 18, 2, true),
  localZone(ERMO, "esqueleto_geada", 10, 150, 18, 3, true),
  localZone(ERMO, "lich_geada", chapel.x + 4, chapel.z - 3, 5, 1, true),
  localZone(ERMO, "lich_geada", throne.x - 16, throne.z + 12, 8, 1, true),
  localZone(ERMO, "lich_geada", camp.x + 30, camp.z - 20, 8, 1, true),
  localZone(ERMO, "bruxa_geada", wood.x, wood.z, 20, 3, true),
  localZone(ERMO, "troll_gelo", 120, -50, 18, 3, true),
  localZone(ERMO, "troll_gelo", 60, -160, 16, 3, true),
  localZone(ERMO, "lobo_geada", -70, 80, 20, 4, true),
  localZone(ERMO, "lobo_geada", 80, 30, 18, 4, true),
  localZone(ERMO, "boi_geada", herd.x, herd.z, 20, 5, true),
  localZone(ERMO, "arauto_geada", throne.x, throne.z, 3, 1, true),
];

export const ermoTerrain: RegionTerrain = {
  key: ERMO.key,
  cx: ERMO.cx,
  inBand: inErmo,
  height: ermoHeight,
  grows: "waste",
  ground: ermoGround,
  splat: ermoSplat,
};
