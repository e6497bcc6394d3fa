/** The rock round a dungeon's floor, shaped by code: one skin over all its cells. */
import { BufferGeometry, Float32BufferAttribute } from "three";
import { fbm } from "../../base/noise";
import { CELL, type HallPlan, TURNS } from "../terrain/dungeons/hall-plan";
import type { PlanCell } from "../terrain/dungeons/plan";
import type { Hall } from "./hall";

export interface RockStyle {
  /** Height of the walls, metres. */
  high: number;
  /** How far the rock leaves the straight line, metres. 0 is hewn stone. */
  rough: number;
  /** Metres that one repeat of the texture covers. */
  tile: number;
}

/** Pieces along the side of a cell, and up its wall. */
const ACROSS = 4;
const UP = 4;

/** Where the rock's skin truly lies: the same point always gives the same answer, so no seam opens. */
function displaced(x: number, y: number, z: number, { rough, high }: RockStyle): [number, number, number] {
  if (!rough) return [x, y, z];
  const foot = 1 - 0.75 * Math.max(0, 1 - y / 0.5); // it stands where the plan says
  const at = (a: number, b: number): number => 2 * fbm(a, b, 3) - 1;
  const up = Math.min(1, y / high);
  return [
    x + rough * foot * at(0.55 * x + 0.8 * y, 0.55 * z + 7),
    y + 0.9 * rough * up * at(0.4 * x + 31, 0.4 * z),
    z + rough * foot * at(0.55 * z + 0.8 * y + 19, 0.55 * x),
  ];
}

/** Skin of one cell of rock: its sides before open cells, and its top. World x and z, height above the floor. */
function skin({ i, j, x, z }: PlanCell, plan: HallPlan, style: RockStyle): BufferGeometry {
  const { high, tile } = style;
  const position: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  const sheet = (rows: number, point: (a: number, b: number) => [number, number, number, number, number]): void => {
    const first = position.length / 3;
    for (let row = 0; row <= rows; row++)
      for (let column = 0; column <= ACROSS; column++) {
        const [px, py, pz, u, v] = point(column / ACROSS, row / rows);
        position.push(...displaced(px, py, pz, style));
        uv.push(u / tile, v / tile);
        if (row === rows || column === ACROSS) continue;
        const at = first + row * (ACROSS + 1) + column;
        index.push(at, at + 1, at + ACROSS + 1, at + 1, at + ACROSS + 2, at + ACROSS + 1);
      }
  };
  const half = CELL / 2;
  for (const [dx, dz] of TURNS)
    if (plan.open(i + dx, j + dz))
      sheet(UP, (a, b) => {
        // From left to right, as one who stands before the wall sees it.
        const along = (2 * a - 1) * half;
        const px = x + dx * half + dz * along;
        const pz = z + dz * half - dx * along;
        return [px, b * high, pz, dz * px - dx * pz, b * high];
      });
  sheet(ACROSS, (a, b) => {
    const px = x + (2 * a - 1) * half;
    const pz = z - (2 * b - 1) * half;
    return [px, high, pz, px, pz];
  });
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new Float32BufferAttribute(position, 3));
  geometry.setAttribute("uv", new Float32BufferAttribute(uv, 2));
  geometry.setIndex(index);
  geometry.computeVertexNormals();
  return geometry;
}

/** Lets sheets that meet share their normals: the rock then bends instead of breaking. */
function soften(skins: readonly BufferGeometry[]): void {
  const sums = new Map<string, [number, number, number]>();
  const each = (visit: (key: string, normal: [number, number, number], set: (n: number[]) => void) => void): void => {
    for (const { attributes } of skins) {
      const { position, normal } = attributes as { position: Float32BufferAttribute; normal: Float32BufferAttribute };
      for (let i = 0; i < position.count; i++) {
        const key = [position.getX(i), position.getY(i), position.getZ(i)].map((v) => Math.round(50 * v)).join();
        visit(key, [normal.getX(i), normal.getY(i), normal.getZ(i)], (n) => normal.setXYZ(i, n[0]!, n[1]!, n[2]!));
      }
    }
  };
  each((key, [x, y, z]) => {
    const sum = sums.get(key);
    if (!sum) sums.set(key, [x, y, z]);
    else {
      sum[0] += x;
      sum[1] += y;
      sum[2] += z;
    }
  });
  each((key, _, set) => {
    const [x, y, z] = sums.get(key)!;
    const long = Math.hypot(x, y, z) || 1;
    set([x / long, y / long, z / long]);
  });
}

/** All cells of rock that are seen. */
export const seenRock = (plan: HallPlan): PlanCell[] => plan.cells("#").filter(({ i, j }) => plan.near(i, j));

/** Builds the rock in the material "wall". */
export function rockSkin({ plan, F, put }: Hall, style: RockStyle): void {
  const cells = seenRock(plan);
  const skins = cells.map((cell) => skin(cell, plan, style));
  if (style.rough) soften(skins);
  cells.forEach((cell, n) => {
    // Placed by the cell's own square.
    const geometry = skins[n]!.translate(-cell.x, 0, -cell.z);
    put(geometry, "wall", cell.x, F, cell.z);
    geometry.dispose();
  });
}

/** Obstacles round the cells of rock. */
export function rockColliders({ plan, world }: Hall): void {
  for (const { x, z } of seenRock(plan)) world.grid.add(x, z, 0.72 * CELL, "wall");
}
