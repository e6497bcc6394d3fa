/** Criptas de Vel'Morath, under the swamp: the plan of its rooms and who dwells in them. */

import { heightOf, here } from "../../../base/ground";
import { between } from "../../../base/numbers";
import type { GroundPoint } from "../../../base/points";
import { criptas } from "../../../data/lands/criptas";
import type { SpawnZone } from "../../rules/types";
import { CRYPT_FLOOR_Y, VALLEY_BAND } from "../bands";
import type { FreeSpot, RegionFrame, RegionTerrain } from "../types";
import { valleySplat } from "../valley";
import {
  letterZones,
  PLAN_CELL,
  type PlacedPlan,
  type PlanCell,
  planCellAt,
  planCells,
  planCentre,
  planCharAt,
} from "./plan";

export const CRYPT: RegionFrame = criptas.frame;

export const CRYPT_CELL = PLAN_CELL;

/**
 * "#" wall, space void, "." floor. On the floor: E entry, D door, u skeletons, c ghouls, T pressure plate, L blade,
 * S the Sentinela de Ossos, B Vel'Morath, K his chest. Blanks at both ends count.
 */
export const CRYPT_MAP: readonly string[] = [
  "###################",
  "#E...#...........##",
  "#....#..u.....u..##",
  "#....D...........##",
  "#....#.....T.....##",
  "###.##########D####",
  "  #.#        #.#   ",
  "  #c#  #######.### ",
  "  #.#  #.........# ",
  "###.####...S.....# ",
  "#..T.......L.....# ",
  "#.c....###.......# ",
  "#......# #####D### ",
  "###D####     #.#   ",
  "  #.#  #######.### ",
  "  #.#  #..u......# ",
  "  #.####.........# ",
  "  #......T...L...# ",
  "  #####..........# ",
  "      ###D######## ",
  "      #.......#    ",
  "      #...B...#    ",
  "      #...K...#    ",
  "      #########    ",
];

/** World position of the plan's north-west corner. */
export const CRYPT_ORIGIN: GroundPoint = {
  x: CRYPT.cx - ((CRYPT_MAP[0] ?? "").length * CRYPT_CELL) / 2,
  z: CRYPT.cz - (CRYPT_MAP.length * CRYPT_CELL) / 2,
};

const PLACED: PlacedPlan = { plan: CRYPT_MAP, orx: CRYPT_ORIGIN.x, orz: CRYPT_ORIGIN.z };

export const cryptCellAt = (x: number, z: number) => planCellAt(PLACED, x, z);

export const cryptCellChar = (x: number, z: number): string => planCharAt(PLACED, x, z);

/** Whether a world point lies on floor, doors included. */
export function cryptWalkable(x: number, z: number): boolean {
  const ch = cryptCellChar(x, z);
  return ch !== "#" && ch !== " ";
}

export const cryptCellCenter = (i: number, j: number): GroundPoint => ({
  x: planCentre(i, CRYPT_ORIGIN.x),
  z: planCentre(j, CRYPT_ORIGIN.z),
});

/** Every cell with a character, row by row. */
export const cryptCells = (letter: string): PlanCell[] => planCells(PLACED, letter);

export const cryptDoorPoints = (): GroundPoint[] => cryptCells("D").map(({ x, z }) => ({ x, z }));

/** The iron grate before the Ossário: the deepest of the doors. */
export const CRYPT_GRATE: GroundPoint = cryptDoorPoints().reduce((deep, door) => (door.z > deep.z ? door : deep));

export const cryptFloorHeight = heightOf(() => {
  here.h = CRYPT_FLOOR_Y;
});

const only = (letter: string): PlanCell => {
  const cell = cryptCells(letter)[0];
  if (!cell) throw new Error(`the crypt's plan has no ${letter}`);
  return cell;
};
const entryCell = only("E");
const bossCell = only("B");
const chestCell = only("K");

/** Where one arrives, where Vel'Morath stands, where his chest opens. */
export const CRYPT_POINTS: { readonly [point in "entry" | "boss" | "chest"]: GroundPoint } = {
  entry: { x: entryCell.x + 1, z: entryCell.z + 1 },
  boss: { x: bossCell.x, z: bossCell.z },
  chest: { x: chestCell.x, z: chestCell.z },
};

/** A free floor point near a place, likelier close to it, and never in a doorway. */
export function cryptRandomPoint(x: number, z: number, r: number, free: FreeSpot = () => true): GroundPoint {
  for (let tries = 0; tries < 40; tries++) {
    const angle = 6.28 * Math.random();
    const d = r * Math.random();
    const px = x + d * Math.cos(angle);
    const pz = z + d * Math.sin(angle);
    if (cryptWalkable(px, pz) && cryptCellChar(px, pz) !== "D" && free(px, pz)) return { x: px, z: pz };
  }
  return { x, z };
}

export function cryptSpawns(): SpawnZone[] {
  const region = { region: CRYPT.key };
  return [
    ...letterZones(PLACED, "u", "esqueleto", 5, 2, region),
    ...letterZones(PLACED, "c", "carnical", 4, 2, region),
    ...letterZones(PLACED, "u", "lich", 4, 1, region).slice(0, 2),
    ...letterZones(PLACED, "S", "sentinela", 2, 1, region),
    ...letterZones(PLACED, "B", "velmorath", 2, 1, region),
  ];
}

export const cryptTerrain: RegionTerrain = {
  key: CRYPT.key,
  cx: CRYPT.cx,
  /** Also whatever lies between the western regions. */
  inBand: between(-Infinity, -VALLEY_BAND, "[)"),
  height: cryptFloorHeight,
  grows: "bare",
  ground: () => "stone",
  splat: valleySplat,
  wall: (x, z) => !cryptWalkable(x, z),
  pickSpawn: ({ x, z, r }, free) => cryptRandomPoint(x, z, r, free),
};
