/** What dungeons share: kit walls, torches, fires, the shrine by the stairs and the way up. */
import { PlaneGeometry } from "three";
import { fbm } from "../../base/noise";
import { cylinder } from "../../render/geometry/round-shapes";
import { boxGeometry, scaleUv } from "../../render/geometry/shapes";
import { flameBillboard } from "../../render/materials/flame";
import { namedWorldPos, placeClone } from "../areas/kits";
import type { Kit } from "../areas/types";
import { CELL, EAST, NORTH, type Side, SOUTH, TURNS, WEST } from "../terrain/dungeons/hall-plan";
import { MASMORRA_ENTRANCES, MASMORRA_POINTS, MASMORRAS, type MasmorraKey } from "../terrain/dungeons/levels";
import type { GroundPoint, WorldPoint } from "../types";
import { rockGeometry } from "../vegetation/rocks";
import { addMasmorraLight, type Hall, kitTint } from "./hall";

/** The corner of a cell about which a piece of so many quarter turns stays inside the cell. */
const CORNERS = [
  [0, 0],
  [0, CELL],
  [CELL, CELL],
  [CELL, 0],
] as const;

export type Tint = ReturnType<typeof kitTint>;

/** Places kit pieces that are modelled over one cell from its corner. */
export const tilePlacer =
  ({ plan, F, copies }: Hall, kit: Kit, tint: Tint) =>
  (name: string, i: number, j: number, turns = 0): void => {
    const piece = kit[name];
    if (!piece) return;
    const [ox, oz] = CORNERS[turns % 4]!;
    const x = plan.orx + CELL * i + ox;
    copies.push(tint(placeClone(piece, x, F, plan.orz + CELL * j + oz, (turns * Math.PI) / 2)));
  };

/** Corners of a cell, each told by two of its sides. */
const BETWEEN = [
  [WEST, NORTH],
  [WEST, SOUTH],
  [EAST, SOUTH],
  [EAST, NORTH],
] as const;

/** Hangs the kit's webs where rock meets rock, each with its chance. */
export function hangWebs(
  { plan, rng }: Hall,
  i: number,
  j: number,
  place: ReturnType<typeof tilePlacer>,
  corner: number,
  wall: number,
): void {
  const rock = ([dx, dz]: Side): boolean => plan.at(i + dx, j + dz) === "#";
  BETWEEN.forEach(([a, b], m) => {
    if (rock(a) && rock(b) && rng() < corner) place("teia_canto", i, j, m);
  });
  if (rock(NORTH) && rng() < wall) place("teia_chao", i, j);
}

/** Clothes one cell of rock in the kit's walls. Draws once for each open side. */
export function tileRock({ plan, rng }: Hall, i: number, j: number, place: ReturnType<typeof tilePlacer>): void {
  const open = TURNS.map(([dx, dz]) => plan.open(i + dx, j + dz));
  place("bloco", i, j);
  for (let m = 0; m < 4; m++) {
    const next = (m + 1) % 4;
    const corner = [TURNS[m]![0] + TURNS[next]![0], TURNS[m]![1] + TURNS[next]![1]] as const;
    if (open[m]) place(rng() < 0.2 ? "parede_nicho" : "parede_reta", i, j, m);
    if (open[m] && open[next]) place("canto_externo", i, j, m);
    if (!open[m] && !open[next] && plan.open(i + corner[0], j + corner[1])) place("canto_interno", i, j, m);
  }
}

/** One smooth floor under everything, in the material "floor". */
export function flatFloor({ plan, F, put }: Hall, skip = ""): void {
  const tile = new PlaneGeometry(CELL, CELL, 2, 2).rotateX(-Math.PI / 2);
  for (const { i, j, x, z } of plan.cells())
    if (plan.floor(i, j) && !skip.includes(plan.at(i, j))) put(planarUv(tile, x, z), "floor", x, F, z);
}

/** Hewn slabs, four to a cell. None lies quite level, so each one catches the light in its own way. */
export function slabFloor({ plan, F, put, own }: Hall, skip = ""): void {
  const half = CELL / 2;
  const slabs = [0, 1, 2].map((n) => boxGeometry(half - 0.06, 0.2, half - 0.06, 1.7 + 0.3 * n));
  for (const { i, j, x, z } of plan.cells()) {
    if (!plan.floor(i, j) || skip.includes(plan.at(i, j))) continue;
    for (const dx of [-half / 2, half / 2])
      for (const dz of [-half / 2, half / 2]) {
        const tilt = [(own() - 0.5) * 0.018, (own() - 0.5) * 0.018] as const;
        const turn = (Math.floor(4 * own()) * Math.PI) / 2;
        put(slabs[Math.floor(3 * own())]!, "floor", x + dx, F - 0.1 - 0.02 * own(), z + dz, turn, 1, 1, 1, ...tilt);
      }
  }
  const bed = new PlaneGeometry(CELL, CELL).rotateX(-Math.PI / 2);
  for (const { i, j, x, z } of plan.cells())
    if (plan.floor(i, j) && !skip.includes(plan.at(i, j))) put(bed, "bed", x, F - 0.1, z);
}

/**
 * Floor tiles take their picture from the world, so that none repeats its neighbour. It lies drawn out of shape: seen
 * from above, a photograph that repeats every few metres is a chessboard.
 */
function planarUv(tile: PlaneGeometry, x: number, z: number, size = 4.7): PlaneGeometry {
  const copy = tile.clone();
  const { position, uv } = copy.attributes;
  for (let i = 0; i < uv!.count; i++) {
    const [px, pz] = [x + position!.getX(i), z + position!.getZ(i)];
    const [u, v] = [fbm(px / 8, pz / 8, 2), fbm(px / 8 + 31, pz / 8, 2)];
    uv!.setXY(i, (0.8 * px + 0.6 * pz) / size + u, (0.8 * pz - 0.6 * px) / size + v);
  }
  return copy;
}

/** A flame that burns at a point. */
export function burn({ grp, world }: Hall, at: WorldPoint, scale: number, smoke = false): void {
  const flame = flameBillboard(scale);
  flame.position.set(at.x, at.y, at.z);
  grp.add(flame);
  world.fires.push({ x: at.x, y: at.y + 0.1, z: at.z, flame, big: false, ...(smoke && { smoke }) });
}

/** A torch on the rock beside a cell. Answers where it burns. */
export function wallTorch(hall: Hall, kit: Kit | null, cell: GroundPoint, [dx, dz]: Side): WorldPoint {
  const { F, put, copies } = hall;
  const { x, z } = cell;
  let at: WorldPoint = { x: x + 1.65 * dx, y: F + 2.3, z: z + 1.65 * dz };
  if (kit?.["tocha"]) {
    const torch = kitTint(0xffffff)(placeClone(kit["tocha"], x + 2 * dx, F + 2, z + 2 * dz, Math.atan2(-dx, -dz)));
    copies.push(torch);
    at = namedWorldPos(torch, "chama") ?? { x: x + 1.7 * dx, y: F + 2.4, z: z + 1.7 * dz };
  } else {
    const tilt = [0.4 * dz, -0.4 * dx] as const;
    put(cylinder(0.05, 0.035, 0.62, 6), "wood", x + 1.74 * dx, F + 1.72, z + 1.74 * dz, 0, 1, 1, 1, ...tilt);
    put(cylinder(0.1, 0.06, 0.2, 8), "iron", x + 1.68 * dx, F + 2.18, z + 1.68 * dz, 0, 1, 1, 1, ...tilt);
    put(boxGeometry(0.14, 0.3, 0.14, 1), "iron", x + 1.92 * dx, F + 1.9, z + 1.92 * dz);
  }
  burn(hall, at, 0.3);
  return at;
}

/** A torch of a level, with its light. */
export function placeMasmorraTorch(hall: Hall, kit: Kit | null, cell: GroundPoint, side: Side): void {
  const at = wallTorch(hall, kit, cell, side);
  hall.world.masmTorches?.push({ x: at.x, y: at.y, z: at.z });
  const light = { x: at.x - 0.5 * side[0], y: at.y + 0.2, z: at.z - 0.5 * side[1] };
  addMasmorraLight(hall, "tocha", light, 0xff9a40, 9, 12);
}

/** A fire in a ring of stones. */
export function placeMasmorraCampfire(hall: Hall, { x, z }: GroundPoint, scale = 0.9): void {
  const { F, put, world } = hall;
  for (let k = 0; k < 9; k++) {
    const angle = (k * 6.28) / 9;
    const [px, pz] = [x + 0.85 * Math.cos(angle), z + 0.85 * Math.sin(angle)];
    put(HEARTH_STONE, "rock", px, F + 0.08, pz, 2 * angle, 0.24);
  }
  const log = cylinder(0.1, 0.08, 1.3, 6);
  for (let k = 0; k < 4; k++) put(log, "wood", x, F + 0.2, z, 0.8 * k, 1, 1, 1, Math.PI / 2 - 0.25);
  burn(hall, { x, y: F + 0.15, z }, scale, true);
  world.grid.add(x, z, 0.9, "station");
  addMasmorraLight(hall, "fogueira", { x, y: F + 1.6, z }, 0xff8a3a, 12, 14);
}

const HEARTH_STONE = scaleUv(rockGeometry(4.2, 1), 0.6);

/** Shrine, stairs and the way up, in the cell of the entry, with a shaft of daylight over them. */
export function buildMasmorraShrineExit(hall: Hall, key: MasmorraKey, stair: "wood" | "stone"): void {
  const { F, put, world } = hall;
  const { shrine, exit } = MASMORRA_POINTS[key];
  const { x, z } = hall.plan.only("E");
  world.stations.push({ id: "santuario", x: shrine.x, z: shrine.z, r: 2.4 });
  put(boxGeometry(1.5, 0.45, 1.5, 1), "stone", shrine.x, F + 0.22, shrine.z);
  put(boxGeometry(0.38, 2.1, 0.38, 1), "stone", shrine.x, F + 1.45, shrine.z);
  put(boxGeometry(1.1, 0.24, 0.26, 1), "stone", shrine.x, F + 2.05, shrine.z);
  world.grid.add(shrine.x, shrine.z, 0.8, "station");

  for (let n = 0; n < 4; n++) {
    const side = 2.8 - 0.6 * n;
    const high = 0.32 + 0.38 * n;
    put(boxGeometry(side, high, side, 1.5), stair, x - 2 + side / 2, F + high / 2, z - 2 + side / 2);
  }
  world.grid.add(x - 1.3, z - 1.3, 1.2, "wall");

  const { area } = MASMORRA_ENTRANCES[key];
  world.interactables.push({
    ...{ x: exit.x, z: exit.z, r: 2.4, gate: area, label: MASMORRAS[key].exitLabel },
    act: (game) => game.travel(area, key),
  });
  addMasmorraLight(hall, "poco", { x: x - 1, y: F + 4.5, z: z - 1 }, 0xb8c8e0, 5, 10, 1.6);
}
