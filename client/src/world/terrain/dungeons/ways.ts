import type { GroundPoint } from "../../../base/points";
import type { Floor } from "./free-way";

/**
 * How to get about in a place with walls. For each goal one search writes the steps from every cell into one byte; who
 * wants to go there follows the falling numbers. All goals of a place share the fields, and a creature asks rarely.
 */

const FAR = 255;
/** Half the width of whoever walks: a straight way must be free on both sides of him. */
const GIRTH = 0.45;
/** Metres between two looks along a straight way. */
const PIECE = 0.4;
/** Cells ahead among which the farthest straight one is chosen. */
const AHEAD = 7;

export class Ways {
  private readonly floor: Floor;
  private readonly x0: number;
  private readonly z0: number;
  private readonly cell: number;
  private readonly columns: number;
  private readonly open: boolean[] = [];
  private readonly fields = new Map<number, Uint8Array>();
  /** Cells that a closed door bars. */
  private barred: ReadonlySet<number> = new Set();

  /** A square of `side` metres with its north-west corner at (x0, z0), searched in cells. */
  constructor(floor: Floor, x0: number, z0: number, side: number, cell: number) {
    this.floor = floor;
    this.x0 = x0;
    this.z0 = z0;
    this.cell = cell;
    this.columns = Math.ceil(side / cell);
    for (let i = 0; i < this.columns * this.columns; i++) {
      const { x, z } = this.middle(i);
      this.open.push(floor(x, z));
    }
  }

  /** Tells which doors are closed now. */
  bar(doors: readonly GroundPoint[]): void {
    const barred = new Set(doors.map(({ x, z }) => this.at(x, z)));
    if (barred.size === this.barred.size && [...barred].every((cell) => this.barred.has(cell))) return;
    this.barred = barred;
    this.fields.clear();
  }

  /**
   * Where to head for on the way to a goal: the goal itself when it can be reached straight, else the farthest cell in
   * sight that lies nearer to it. Null when no way leads there; who goes home then passes closed doors.
   */
  toward(from: GroundPoint, goal: GroundPoint, home = false): GroundPoint | null {
    if (this.straight(from, goal, home)) return goal;
    const end = this.nearestOpen(goal);
    let at = this.nearestOpen(from);
    if (end < 0 || at < 0) return null;
    if (at === end && this.floor(from.x, from.z)) return goal;
    let field = this.field(end, false);
    if (field[at] === FAR && home) field = this.field(end, true);
    if (field[at] === FAR) return null;
    // From outside the floor first onto it.
    let best = this.middle(at);
    if (!this.floor(from.x, from.z)) return best;
    for (let n = 0; n < AHEAD && field[at]! > 0; n++) {
      at = this.next(field, at);
      const point = this.middle(at);
      if (n > 0 && !this.straight(from, point, home)) break;
      best = point;
    }
    return best;
  }

  /** Whether one sees, or could walk, from one point to another. */
  straight(from: GroundPoint, to: GroundPoint, throughDoors = false, girth = GIRTH): boolean {
    const dx = to.x - from.x;
    const dz = to.z - from.z;
    const far = Math.sqrt(dx * dx + dz * dz);
    if (far < 1e-6) return true;
    const sideX = (-dz / far) * girth;
    const sideZ = (dx / far) * girth;
    const pieces = Math.ceil(far / PIECE);
    for (let i = 1; i <= pieces; i++) {
      const x = from.x + (dx * i) / pieces;
      const z = from.z + (dz * i) / pieces;
      if (!this.floor(x + sideX, z + sideZ) || !this.floor(x - sideX, z - sideZ)) return false;
      if (!throughDoors && this.barred.size > 0 && this.barred.has(this.at(x, z))) return false;
    }
    return true;
  }

  private at(x: number, z: number): number {
    const i = Math.floor((x - this.x0) / this.cell);
    const j = Math.floor((z - this.z0) / this.cell);
    return i < 0 || j < 0 || i >= this.columns || j >= this.columns ? -1 : j * this.columns + i;
  }

  private middle(cell: number): GroundPoint {
    const i = cell % this.columns;
    const j = (cell - i) / this.columns;
    return { x: this.x0 + (i + 0.5) * this.cell, z: this.z0 + (j + 0.5) * this.cell };
  }

  /** The cell of a point, or the nearest one with floor when the point lies in rock. */
  private nearestOpen({ x, z }: GroundPoint): number {
    const here = this.at(x, z);
    if (this.open[here]) return here;
    let best = -1;
    let near = 4 * this.cell;
    for (let i = 0; i < this.open.length; i++) {
      if (!this.open[i]) continue;
      const middle = this.middle(i);
      const far = Math.hypot(middle.x - x, middle.z - z);
      if (far >= near) continue;
      near = far;
      best = i;
    }
    return best;
  }

  private neighbours(cell: number): number[] {
    const { columns } = this;
    const i = cell % columns;
    return [cell - columns, cell + columns, i > 0 ? cell - 1 : -1, i < columns - 1 ? cell + 1 : -1].filter(
      (other) => this.open[other],
    );
  }

  private next(field: Uint8Array, cell: number): number {
    let best = cell;
    for (const other of this.neighbours(cell)) if (field[other]! < field[best]!) best = other;
    return best;
  }

  /** Steps from every cell to a goal; `FAR` where no way leads. */
  private field(goal: number, throughDoors: boolean): Uint8Array {
    const key = throughDoors && this.barred.size > 0 ? -1 - goal : goal;
    const known = this.fields.get(key);
    if (known) return known;
    const field = new Uint8Array(this.open.length).fill(FAR);
    field[goal] = 0;
    const queue = [goal];
    for (const cell of queue) {
      const steps = Math.min(FAR - 1, field[cell]! + 1);
      for (const other of this.neighbours(cell)) {
        if (field[other] !== FAR || (key >= 0 && this.barred.has(other))) continue;
        field[other] = steps;
        queue.push(other);
      }
    }
    this.fields.set(key, field);
    return field;
  }
}
