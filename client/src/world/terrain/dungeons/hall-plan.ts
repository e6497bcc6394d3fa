import type { GroundPoint } from "../../../base/points";
import { PLAN_CELL, type PlacedPlan, type PlanCell, planCentre } from "./plan";

/** What builders ask of a dungeon's plan: where rock meets floor, and what stands there. */

/** A side of a cell, as a step east and south. */
export type Side = readonly [dx: number, dz: number];

export const EAST: Side = [1, 0];
export const WEST: Side = [-1, 0];
export const SOUTH: Side = [0, 1];
export const NORTH: Side = [0, -1];

/** The order in which pieces that may be turned look at their four sides. */
export const TURNS: readonly Side[] = [SOUTH, EAST, NORTH, WEST];

export interface HallPlan extends PlacedPlan {
  cw: number;
  ch: number;
  /** The character of a cell; a space outside the plan. */
  at(i: number, j: number): string;
  floor(i: number, j: number): boolean;
  /** Floor or lava: rock beside it is seen. */
  open(i: number, j: number): boolean;
  /** Whether any of the eight neighbours is open. */
  near(i: number, j: number): boolean;
  centre(i: number, j: number): GroundPoint;
  /** The one cell with a letter. */
  only(letter: string): PlanCell;
  /** Every cell, row by row; or only those whose character is among the letters. */
  cells(letters?: string): PlanCell[];
}

export function hallPlan({ plan, orx, orz }: PlacedPlan, isFloor: (ch: string) => boolean): HallPlan {
  const at = (i: number, j: number): string => plan[j]?.[i] ?? " ";
  const floor = (i: number, j: number): boolean => isFloor(at(i, j));
  const open = (i: number, j: number): boolean => floor(i, j) || at(i, j) === "~";
  const centre = (i: number, j: number): GroundPoint => ({ x: planCentre(i, orx), z: planCentre(j, orz) });
  const cw = plan[0]?.length ?? 0;
  return {
    ...{ plan, orx, orz, cw, ch: plan.length, at, floor, open, centre },
    near(i, j) {
      for (let dj = -1; dj <= 1; dj++)
        for (let di = -1; di <= 1; di++) if ((di || dj) && open(i + di, j + dj)) return true;
      return false;
    },
    only(letter) {
      const [cell] = this.cells(letter);
      if (!cell) throw new Error(`the plan has no ${letter}`);
      return cell;
    },
    cells(letters) {
      const found: PlanCell[] = [];
      for (let j = 0; j < plan.length; j++)
        for (let i = 0; i < cw; i++)
          if (letters === undefined || letters.includes(at(i, j))) found.push({ i, j, ...centre(i, j) });
      return found;
    },
  };
}

/** A piece of rock that stands before a floor cell. */
export interface WallFace extends PlanCell {
  dx: number;
  dz: number;
  /** Its number among all faces, from 0. */
  n: number;
}

/** All faces round the inner cells, row by row, each cell's sides in the given order. */
export function wallFaces(plan: HallPlan, sides: readonly Side[]): WallFace[] {
  const faces: WallFace[] = [];
  for (let j = 1; j < plan.ch - 1; j++)
    for (let i = 1; i < plan.cw - 1; i++) {
      if (!plan.floor(i, j)) continue;
      for (const [dx, dz] of sides)
        if (plan.at(i + dx, j + dz) === "#") faces.push({ i, j, ...plan.centre(i, j), dx, dz, n: faces.length });
    }
  return faces;
}

/** The faces that carry a torch: the first and every `each`th after it. */
export const torchFaces = (plan: HallPlan, each: number): WallFace[] =>
  wallFaces(plan, [EAST, WEST, SOUTH, NORTH]).filter(({ n }) => n % each === 0);

/** Cells with a pillar: in wide halls, off every cell with one of the letters. */
export function pillarCells(plan: HallPlan, but: string): PlanCell[] {
  const free = (i: number, j: number): boolean => plan.floor(i, j) && !but.includes(plan.at(i, j));
  return plan.cells().filter(({ i, j }) => {
    if (i < 1 || j < 1 || i > plan.cw - 2 || j > plan.ch - 2 || (3 * i + 5 * j) % 7) return false;
    for (let dj = -1; dj <= 1; dj++) for (let di = -1; di <= 1; di++) if (!free(i + di, j + dj)) return false;
    return true;
  });
}

/** Whether a passage one cell wide runs here, and which way its walls stand: "x" east and west, "z" north and south. */
export function corridorWalls({ at }: HallPlan, i: number, j: number): "x" | "z" | null {
  if (at(i - 1, j) === "#" && at(i + 1, j) === "#") return "x";
  return at(i, j - 1) === "#" && at(i, j + 1) === "#" ? "z" : null;
}

/** Side of a cell, metres. */
export const CELL = PLAN_CELL;
