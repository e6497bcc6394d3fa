/** Everything that stands in the way, as upright circles in a hash of square cells. */

import type { Circle, GroundPoint } from "../../base/points";
import type { Collider } from "./types";

/**
 * Nothing stands so far out, in metres. Much farther, adding 1 to the number of a cell changes nothing any more, and a
 * walk through the cells would never end.
 */
const END_OF_ALL = 1e7;
const isBeyond = (x: number, z: number): boolean => !(Math.abs(x) < END_OF_ALL && Math.abs(z) < END_OF_ALL);

/** Who builds the wall of a town or a fort says so when he adds its pieces. */
const BARRIERS: ReadonlySet<string> = new Set(["palisade", "tower", "house"]);

/**
 * The player walks round everything. Creatures mind barriers alone, or packs would hang on every trunk; nobody sees or
 * strikes through one. Queries allocate nothing.
 */
export class CollisionGrid {
  /** Side of a cell in metres. */
  readonly cell: number;
  /** Cell key to the colliders that touch the cell; empty cells have no entry. */
  readonly map = new Map<number, Collider[]>();
  /** The barriers among them, in the same cells. Most have none. */
  private readonly barriers = new Map<number, Collider[]>();

  /** Ground on which something lies or stands that need not stop anybody, by whoever put it there. */
  private readonly covers = new Map<string, CollisionGrid>();

  constructor(cell = 8) {
    this.cell = cell;
  }

  /** Nothing grows on these circles. They take the place of those that were named so before. */
  cover(name: string, circles: Iterable<Circle>): void {
    const grid = new CollisionGrid();
    for (const { x, z, r } of circles) grid.add(x, z, r, "cover");
    this.covers.set(name, grid);
  }

  /** Whether a circle touches covered ground: any, or that of one name. */
  covered(x: number, z: number, r: number, name?: string): boolean {
    if (name) return this.covers.get(name)?.any(x, z, r) ?? false;
    for (const grid of this.covers.values()) if (grid.any(x, z, r)) return true;
    return false;
  }

  key(cx: number, cz: number): number {
    return cx * 100003 + cz;
  }

  /** The returned record is the handle: switch its `on`, or hand it to `remove`. */
  add(x: number, z: number, r: number, tag: string, barrier = BARRIERS.has(tag)): Collider {
    const collider: Collider = { x, z, r, tag, on: true };
    this.eachCell(collider, (key) => {
      for (const map of barrier ? [this.map, this.barriers] : [this.map]) {
        const list = map.get(key);
        if (list) list.push(collider);
        else map.set(key, [collider]);
      }
    });
    return collider;
  }

  remove(collider: Collider): void {
    collider.on = false;
    this.eachCell(collider, (key) => {
      for (const map of [this.map, this.barriers]) {
        const list = map.get(key);
        const at = list ? list.indexOf(collider) : -1;
        if (!list || at < 0) continue;
        list.splice(at, 1);
        if (list.length === 0) map.delete(key);
      }
    });
  }

  /** Whether a circle overlaps an obstacle, or one of a kind. Touching is not overlapping. */
  any(x: number, z: number, r: number, tag?: string): boolean {
    if (isBeyond(x, z)) return false;
    const { cell } = this;
    const x1 = Math.floor((x + r) / cell);
    const z0 = Math.floor((z - r) / cell);
    const z1 = Math.floor((z + r) / cell);
    for (let cx = Math.floor((x - r) / cell); cx <= x1; cx++) {
      for (let cz = z0; cz <= z1; cz++) {
        const list = this.map.get(this.key(cx, cz));
        if (!list) continue;
        for (const c of list) {
          if (c.on && Math.hypot(x - c.x, z - c.z) < c.r + r && (tag === undefined || c.tag === tag)) return true;
        }
      }
    }
    return false;
  }

  /** Whether a circle overlaps a barrier. */
  barred(x: number, z: number, r: number): boolean {
    if (isBeyond(x, z)) return false;
    const { cell } = this;
    const x1 = Math.floor((x + r) / cell);
    const z0 = Math.floor((z - r) / cell);
    const z1 = Math.floor((z + r) / cell);
    for (let cx = Math.floor((x - r) / cell); cx <= x1; cx++)
      for (let cz = z0; cz <= z1; cz++) {
        const list = this.barriers.get(this.key(cx, cz));
        if (!list) continue;
        for (const c of list) if (c.on && (x - c.x) ** 2 + (z - c.z) ** 2 < (c.r + r) ** 2) return true;
      }
    return false;
  }

  /** Whether a barrier stands between two points. One in which a point lies hides nobody: he is on both its sides. */
  parted(a: GroundPoint, b: GroundPoint): boolean {
    if (isBeyond(a.x, a.z) || isBeyond(b.x, b.z)) return false;
    const { cell } = this;
    const x1 = Math.floor(Math.max(a.x, b.x) / cell);
    const z0 = Math.floor(Math.min(a.z, b.z) / cell);
    const z1 = Math.floor(Math.max(a.z, b.z) / cell);
    const dx = b.x - a.x;
    const dz = b.z - a.z;
    const long = dx * dx + dz * dz || 1;
    for (let cx = Math.floor(Math.min(a.x, b.x) / cell); cx <= x1; cx++)
      for (let cz = z0; cz <= z1; cz++) {
        const list = this.barriers.get(this.key(cx, cz));
        if (!list) continue;
        for (const c of list) {
          const share = ((c.x - a.x) * dx + (c.z - a.z) * dz) / long;
          if (!c.on || share <= 0 || share >= 1) continue;
          const r2 = c.r * c.r;
          if ((a.x + share * dx - c.x) ** 2 + (a.z + share * dz - c.z) ** 2 >= r2) continue;
          if ((a.x - c.x) ** 2 + (a.z - c.z) ** 2 >= r2 && (b.x - c.x) ** 2 + (b.z - c.z) ** 2 >= r2) return true;
        }
      }
    return false;
  }

  /** The one obstacle that a circle overlaps; null when there is none, or more than one. */
  only(x: number, z: number, r: number): Collider | null {
    const cx = Math.floor(x / this.cell);
    const cz = Math.floor(z / this.cell);
    let found: Collider | null = null;
    for (let i = -1; i <= 1; i++) {
      for (let j = -1; j <= 1; j++) {
        const list = this.map.get(this.key(cx + i, cz + j));
        if (!list) continue;
        for (const c of list) {
          if (!c.on || c === found || Math.hypot(x - c.x, z - c.z) >= c.r + r) continue;
          if (found) return null;
          found = c;
        }
      }
    }
    return found;
  }

  /** Pushes a point out of the obstacles near it, one after the other. On a very centre it stays. */
  resolve(pos: GroundPoint, r: number): void {
    // Read and written once: points of many kinds come here, and each look at one of their numbers would leave garbage.
    let { x, z } = pos;
    const { cell } = this;
    const cx = Math.floor(x / cell);
    const cz = Math.floor(z / cell);
    for (let i = -1; i <= 1; i++) {
      const west = (cx + i) * cell;
      if (x + r < west || x - r > west + cell) continue;
      for (let j = -1; j <= 1; j++) {
        const north = (cz + j) * cell;
        if (z + r < north || z - r > north + cell) continue;
        const list = this.map.get(this.key(cx + i, cz + j));
        if (!list) continue;
        for (const c of list) {
          if (!c.on) continue;
          const dx = x - c.x;
          const dz = z - c.z;
          const d = Math.sqrt(dx * dx + dz * dz);
          const reach = c.r + r;
          if (d >= reach || d <= 0.0001) continue;
          x = c.x + (dx / d) * reach;
          z = c.z + (dz / d) * reach;
        }
      }
    }
    pos.x = x;
    pos.z = z;
  }

  private eachCell({ x, z, r }: Collider, visit: (key: number) => void): void {
    if (isBeyond(x, z)) return;
    const { cell } = this;
    for (let cx = Math.floor((x - r) / cell); cx <= Math.floor((x + r) / cell); cx++) {
      for (let cz = Math.floor((z - r) / cell); cz <= Math.floor((z + r) / cell); cz++) visit(this.key(cx, cz));
    }
  }
}
