/** Points on the ground in square cells: a neighbourhood is found without asking everybody. Metres. */
export class SpatialHash<T extends { readonly x: number; readonly z: number }> {
  readonly cell: number;
  readonly cells = new Map<number, T[]>();

  constructor(cell: number, items?: Iterable<T>) {
    this.cell = cell;
    if (items) for (const item of items) this.add(item);
  }

  add(item: T): void {
    const key = Math.floor(item.x / this.cell) * 4096 + Math.floor(item.z / this.cell);
    const list = this.cells.get(key);
    if (list) list.push(item);
    else this.cells.set(key, [item]);
  }

  /** Whether anybody is nearer than `r`. */
  any(x: number, z: number, r: number): boolean {
    const { cell, cells } = this;
    const lastX = Math.floor((x + r) / cell);
    const lastZ = Math.floor((z + r) / cell);
    for (let i = Math.floor((x - r) / cell); i <= lastX; i++)
      for (let k = Math.floor((z - r) / cell); k <= lastZ; k++) {
        const list = cells.get(i * 4096 + k);
        if (list) for (const item of list) if ((item.x - x) ** 2 + (item.z - z) ** 2 < r * r) return true;
      }
    return false;
  }

  /** Visits whoever is in a cell that the square of side 2r touches. Callers measure the distance themselves. */
  each(x: number, z: number, r: number, visit: (item: T) => void): void {
    const { cell, cells } = this;
    const lastX = Math.floor((x + r) / cell);
    const lastZ = Math.floor((z + r) / cell);
    for (let i = Math.floor((x - r) / cell); i <= lastX; i++)
      for (let k = Math.floor((z - r) / cell); k <= lastZ; k++) {
        const list = cells.get(i * 4096 + k);
        if (list) for (const item of list) visit(item);
      }
  }
}
