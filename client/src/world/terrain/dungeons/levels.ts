/** The three dungeon levels, each an area of its own far east on the x axis: records, places and queries. */
import { heightOf, here } from "../../../base/ground";
import { between } from "../../../base/numbers";
import type { GroundPoint } from "../../../base/points";
import { covas } from "../../../data/lands/covas";
import { forja } from "../../../data/lands/forja";
import { sepulcro } from "../../../data/lands/sepulcro";
import type { SpawnZone } from "../../rules/types";
import { MASMORRA_FLOOR_Y, MASMORRA_MIN_X, SEPULCRO_MIN_X } from "../bands";
import { iceSplat } from "../regions/ice";
import type { FreeSpot, MasmorraDef, RegionTerrain } from "../types";
import { MASMORRA_PLANS } from "./level-plans";
import { letterZones, PLAN_CELL, type PlanCell, planCellAt, planCells, planCentre, planCharAt } from "./plan";

export const MASMORRA_TILE = PLAN_CELL;
/** Height of a level's walls. */
export const MASMORRA_WALL_H = 3.6;

export type MasmorraKey = keyof typeof MASMORRA_PLANS;

type LevelFacts = Pick<MasmorraDef, "entry" | "hint" | "exitLabel" | "boss" | "respawn" | "bossRespawn" | "mobs">;

const LANDS = { covas, forja, sepulcro };

/** Pads the plan and places it around the level's centre. */
function level(key: MasmorraKey, facts: LevelFacts): MasmorraDef {
  const rows: readonly string[] = MASMORRA_PLANS[key];
  const cw = Math.max(...rows.map((row) => row.length));
  const plan = rows.map((row) => row.padEnd(cw));
  const { frame, sub } = LANDS[key];
  return {
    ...frame,
    sub,
    ...facts,
    plan,
    cw,
    ch: plan.length,
    orx: frame.cx - (cw * PLAN_CELL) / 2,
    orz: -(plan.length * PLAN_CELL) / 2,
  };
}

export const MASMORRAS: { readonly [key in MasmorraKey]: MasmorraDef } = {
  covas: level("covas", {
    entry: `Covas dos Goblins · T${covas.tier} · galerias de mina tomadas por um bando de goblins.`,
    hint: "Para quem tem as skills de combate entre 50 e 70, sozinho. Tochas presas nas escoras dão meia-luz; uma tocha na mão ajuda a enxergar os cantos. No fundo manda Grakk, o Chefe Goblin.",
    exitLabel: "Subir à boca da mina",
    boss: "grakk",
    respawn: 45,
    bossRespawn: 600,
    mobs: { g: ["goblin", 3, 4], b: ["goblin_batedor", 2, 4], a: ["aranha", 2, 4] },
  }),
  forja: level("forja", {
    entry: `Forja Afundada · T${forja.tier} · salões dos anões antigos, tomados pela lava.`,
    hint: "Feita para dupla ou trio (sozinho, só com um animal de combate). A lava ilumina os salões: não precisa de tocha, mas queima quem pisa nela. No coração da forja dorme o Golem Ancião.",
    exitLabel: "Subir à caldeira",
    boss: "golem_anciao",
    respawn: 70,
    bossRespawn: 1200,
    mobs: {
      o: ["golem_basalto", 1, 3],
      d: ["draco_cinza", 2, 4],
      e: ["elemental_forja", 2, 4],
      l: ["lobo_cinzas", 2, 4],
    },
  }),
  sepulcro: level("sepulcro", {
    entry: `Sepulcro de Geada · T${sepulcro.tier} · área vermelha: aqui você pode sofrer ataques e perder o que carrega.`,
    hint: "Para um grupo de 2 a 4, com skills perto de 95 e equipamento de valorita. Salões de gelo translúcido na penumbra azul: dá para andar sem tocha, mas a nevasca encurta a vista. No salão do fundo dorme o Wyrm de Geada, que sopra gelo sobre quem estiver perto.",
    exitLabel: "Subir ao Ermo Calado",
    boss: "wyrm_geada",
    respawn: 120,
    bossRespawn: 1800,
    mobs: {
      w: ["lobo_neve", 3, 4],
      e: ["elemental_gelo", 1, 4],
      i: ["ieti", 2, 4],
      t: ["troll_gelo", 2, 4],
    },
  }),
};

const LEVELS: readonly MasmorraDef[] = Object.values(MASMORRAS);

/** The record of a level named from outside, or null. */
export const masmorraByKey = (key: unknown): MasmorraDef | null => LEVELS.find((def) => def.key === key) ?? null;

/** The stretch of world x that each level answers for. Regions lie between them. */
const BANDS: { readonly [key in MasmorraKey]: (x: number) => boolean } = {
  covas: between(MASMORRA_MIN_X, 4150, "()"),
  forja: between(4150, 4700, "[)"),
  sepulcro: between(SEPULCRO_MIN_X, Infinity, "(]"),
};

/** The level at a world x. */
export function masmorraAt(x: number): MasmorraDef | null {
  if (BANDS.covas(x)) return MASMORRAS.covas;
  if (BANDS.forja(x)) return MASMORRAS.forja;
  return BANDS.sepulcro(x) ? MASMORRAS.sepulcro : null;
}

export const masmorraCellCentre = (def: MasmorraDef, i: number, j: number): GroundPoint => ({
  x: planCentre(i, def.orx),
  z: planCentre(j, def.orz),
});

export const masmorraCellAt = (def: MasmorraDef, x: number, z: number) => planCellAt(def, x, z);

export const isMasmorraFloor = (ch: string | undefined): boolean => !!ch && ch !== "#" && ch !== " " && ch !== "~";

export const masmorraCells = (def: MasmorraDef, ch: string): PlanCell[] => planCells(def, ch);

/** Whether a world point lies on a level's floor. */
export function masmorraWalkable(x: number, z: number): boolean {
  const def = masmorraAt(x);
  return def !== null && isMasmorraFloor(planCharAt(def, x, z));
}

/** Rock, void or lava of a level; false everywhere else. */
export function masmorraSolid(x: number, z: number): boolean {
  const def = masmorraAt(x);
  return def !== null && !isMasmorraFloor(planCharAt(def, x, z));
}

export interface MasmorraPoints {
  /** Arrival from above. */
  readonly entry: GroundPoint;
  readonly exit: GroundPoint;
  readonly shrine: GroundPoint;
  readonly boss: GroundPoint;
  readonly chest: GroundPoint;
}

function pointsOf(def: MasmorraDef): MasmorraPoints {
  const at = (ch: string, dx = 0, dz = 0): GroundPoint => {
    const cell = planCells(def, ch)[0];
    if (!cell) throw new Error(`the plan of ${def.key} has no ${ch}`);
    return { x: cell.x + dx, z: cell.z + dz };
  };
  return {
    entry: at("E", 1.2, 1.6),
    exit: at("E", -0.8, -0.6),
    shrine: at("E", 2.4, -0.4),
    boss: at("B"),
    chest: at("K"),
  };
}

export const MASMORRA_POINTS: { readonly [key in MasmorraKey]: MasmorraPoints } = {
  covas: pointsOf(MASMORRAS.covas),
  forja: pointsOf(MASMORRAS.forja),
  sepulcro: pointsOf(MASMORRAS.sepulcro),
};

/** An entrance in the open; it faces (sin ry, cos ry). */
export interface MasmorraEntrance extends GroundPoint {
  readonly ry: number;
  /** Area it stands in. */
  readonly area: string;
}

export const MASMORRA_ENTRANCES: { readonly [key in MasmorraKey]: MasmorraEntrance } = {
  covas: { x: -105, z: -159, ry: 0.58, area: "vale" },
  forja: { x: 1018, z: -34, ry: -1.28, area: "ash" },
  sepulcro: { x: 6650, z: -112, ry: -0.99, area: "ermo" },
};

/** Before the entrance, where one comes up again. */
export function masmorraFront(key: MasmorraKey): GroundPoint {
  const { x, z, ry } = MASMORRA_ENTRANCES[key];
  return { x: x + 4.2 * Math.sin(ry), z: z + 4.2 * Math.cos(ry) };
}

const isLevel = (key: unknown): key is MasmorraKey => masmorraByKey(key) !== null;

/** Where a journey to `dest` ends when it concerns a level: inside it, or before the entrance one came out of. */
export function masmorraArrival(dest: string, from?: string | null): GroundPoint | null {
  if (isLevel(dest)) return MASMORRA_POINTS[dest].entry;
  return isLevel(from) && MASMORRA_ENTRANCES[from].area === dest ? masmorraFront(from) : null;
}

/** A free floor point in a zone's disc; its centre when chance finds none. */
export function masmorraRandomPoint(
  zone: { x: number; z: number; r: number },
  free: FreeSpot = () => true,
): GroundPoint {
  for (let tries = 0; tries < 40; tries++) {
    const angle = Math.random() * 6.28;
    const d = Math.sqrt(Math.random()) * zone.r;
    const x = zone.x + d * Math.cos(angle);
    const z = zone.z + d * Math.sin(angle);
    if (masmorraWalkable(x, z) && free(x, z)) return { x, z };
  }
  return { x: zone.x, z: zone.z };
}

/** Every level's zones: its letters in the order of `mobs`, then the boss. */
export const masmorraSpawns = (): SpawnZone[] =>
  LEVELS.flatMap((def) => {
    const facts = { region: def.key, red: def.red };
    return [
      ...Object.entries(def.mobs).flatMap(([ch, [type, count, r]]) =>
        letterZones(def, ch, type, r, count, { ...facts, respawn: def.respawn }),
      ),
      ...letterZones(def, "B", def.boss, 2, 1, { ...facts, respawn: def.bossRespawn }),
    ];
  });

const floorHeight = heightOf(() => {
  here.h = MASMORRA_FLOOR_Y;
});

const terrainOf = (key: MasmorraKey): RegionTerrain => ({
  key,
  cx: MASMORRAS[key].cx,
  inBand: BANDS[key],
  height: floorHeight,
  grows: "bare",
  ground: () => MASMORRAS[key].ground,
  splat: iceSplat,
  wall: masmorraSolid,
  pickSpawn: masmorraRandomPoint,
});

export const masmorraTerrains: readonly RegionTerrain[] = [
  terrainOf("covas"),
  terrainOf("forja"),
  terrainOf("sepulcro"),
];

/** The stretches between the levels: bare floor that belongs to no area. */
export const masmorraGap: RegionTerrain = {
  key: "ice",
  cx: MASMORRA_MIN_X,
  inBand: between(MASMORRA_MIN_X, Infinity, "(]"),
  height: floorHeight,
  grows: "bare",
  ground: () => "stone",
  splat: iceSplat,
};
