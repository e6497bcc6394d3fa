/** Dungeons are drawn as text: rows of square cells, north first, on a flat floor. */
import type { GroundPoint } from "../../../base/points";
import type { SpawnZone } from "../../rules/types";

/** Side of a cell in metres, in every dungeon. */
export const PLAN_CELL = 4;

/** A plan placed in the world. */
export interface PlacedPlan {
  /** Rows of one length. */
  readonly plan: readonly string[];
  /** World position of the north-west corner. */
  readonly orx: number;
  readonly orz: number;
}

/** A cell: column, row and world centre. */
export interface PlanCell extends GroundPoint {
  i: number;
  j: number;
}

/** Column or row of a world coordinate; may lie outside the plan. */
const planIndex = (v: number, origin: number): number => Math.floor((v - origin) / PLAN_CELL);

/** World coordinate of the middle of a column or row. */
export const planCentre = (index: number, origin: number): number => origin + (index + 0.5) * PLAN_CELL;

/** The character under a world point; a space outside the plan. */
export const planCharAt = (p: PlacedPlan, x: number, z: number): string =>
  p.plan[planIndex(z, p.orz)]?.[planIndex(x, p.orx)] ?? " ";

/** The cell under a world point, and its character. */
export const planCellAt = (p: PlacedPlan, x: number, z: number): { i: number; j: number; ch: string } => ({
  i: planIndex(x, p.orx),
  j: planIndex(z, p.orz),
  ch: planCharAt(p, x, z),
});

/** Every cell that holds a character, row by row. */
export function planCells(p: PlacedPlan, ch: string): PlanCell[] {
  const cells: PlanCell[] = [];
  p.plan.forEach((row, j) => {
    for (let i = row.indexOf(ch); i >= 0; i = row.indexOf(ch, i + 1)) {
      cells.push({ i, j, x: planCentre(i, p.orx), z: planCentre(j, p.orz) });
    }
  });
  return cells;
}

/** One zone of creatures at every cell that holds the letter. */
export const letterZones = (
  p: PlacedPlan,
  ch: string,
  type: string,
  r: number,
  count: number,
  more: Partial<SpawnZone>,
): SpawnZone[] => planCells(p, ch).map(({ x, z }) => ({ type, x, z, r, count, ...more }));
