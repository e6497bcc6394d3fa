import { fade, latticeHash } from "./noise";

/** The numbers of one row of a texture, one for each column. Overwritten when the maker moves on. */
export type Row = Float64Array;

export interface Cells {
  /** Distance to the nearest and to the second nearest point, in cells. */
  f1: Row;
  f2: Row;
  /** A number in [0, 1] for the nearest point. */
  id: Row;
  /** The way to the nearest point, in cells. */
  x: Row;
  y: Row;
}

interface Octave {
  px: number;
  py: number;
  gain: number;
  lattice: Float64Array;
  /** Cell and faded place within it, for every column. */
  cell: Int32Array;
  ease: Float64Array;
  /** Value at each cell's left edge in this row, and how much it grows toward the right one. */
  left: Float64Array;
  rise: Float64Array;
}

/**
 * Evaluates the noise of `noise.ts` for a picture, row by row: what depends only on the column, the row
 * or the lattice corner is computed once, so a pixel costs one product an octave, and all buffers stay
 * small enough for the processor's nearest cache.
 */
export class FieldMaker {
  /** Side of the texture in pixels. */
  readonly size: number;
  private readonly rows: ((v: number) => void)[] = [];

  constructor(size: number) {
    this.size = size;
  }

  /** Fills every row buffer with the numbers of row `j`. */
  moveTo(j: number): void {
    const v = j / this.size;
    for (const row of this.rows) row(v);
  }

  fbm(f: number, octaves: number, seed = 1): Row {
    return this.sum(f, f, octaves, seed, 17);
  }

  /** `shift` moves the noise along v. */
  aniso(fx: number, fy: number, octaves: number, seed = 1, shift = 0): Row {
    return this.sum(fx, fy, octaves, seed, 31, shift);
  }

  private octave(px: number, py: number, seed: number, gain: number): Octave {
    const { size } = this;
    const lattice = new Float64Array(px * py);
    for (let y = 0; y < py; y++) {
      for (let x = 0; x < px; x++) lattice[y * px + x] = latticeHash(x, y, seed);
    }
    const cell = new Int32Array(size);
    const ease = new Float64Array(size);
    for (let i = 0; i < size; i++) {
      const x = (i / size) * px;
      cell[i] = Math.floor(x);
      ease[i] = fade(x - Math.floor(x));
    }
    return { px, py, gain, lattice, cell, ease, left: new Float64Array(px), rise: new Float64Array(px) };
  }

  private sum(fx: number, fy: number, count: number, seed: number, step: number, shift = 0): Row {
    const { size } = this;
    const out = new Float64Array(size);
    const octaves: Octave[] = [];
    let total = 0;
    for (let k = 0; k < count; k++) {
      octaves.push(this.octave(fx * 2 ** k, fy * 2 ** k, seed + step * k, 0.5 ** k));
      total += 0.5 ** k;
    }
    this.rows.push((rowV) => {
      const v = rowV + shift - Math.floor(rowV + shift);
      out.fill(0);
      for (const { px, py, gain, lattice, cell, ease, left, rise } of octaves) {
        const y = v * py;
        const row = Math.floor(y);
        const top = row * px;
        const bottom = ((row + 1) % py) * px;
        const s = fade(y - row);
        const weight = gain / total;
        for (let x = 0; x < px; x++) left[x] = (lattice[top + x]! * (1 - s) + lattice[bottom + x]! * s) * weight;
        for (let x = 0; x < px; x++) rise[x] = left[x + 1 === px ? 0 : x + 1]! - left[x]!;
        for (let i = 0; i < size; i++) {
          const c = cell[i]!;
          out[i] = out[i]! + left[c]! + rise[c]! * ease[i]!;
        }
      }
    });
    return out;
  }

  /** Cellular noise: one point in each of f × f cells, moved off its middle by `jitter`. */
  cells(f: number, seed: number, jitter = 0.85): Cells {
    const { size } = this;
    const px = new Float64Array(f * f);
    const py = new Float64Array(f * f);
    const ids = new Float64Array(f * f);
    for (let y = 0; y < f; y++) {
      for (let x = 0; x < f; x++) {
        px[y * f + x] = 0.5 + (latticeHash(x, y, seed) - 0.5) * jitter;
        py[y * f + x] = 0.5 + (latticeHash(x, y, seed + 9) - 0.5) * jitter;
        ids[y * f + x] = latticeHash(x, y, seed + 3);
      }
    }
    const row = (): Row => new Float64Array(size);
    const out: Cells = { f1: row(), f2: row(), id: row(), x: row(), y: row() };
    // The nine points round a cell, for each cell of the row: where they lie across, and how far off along.
    const across = new Float64Array(f * 9);
    const along = new Float64Array(f * 9);
    const points = new Int32Array(f * 9);
    this.rows.push((rowV) => {
      const v = rowV * f;
      const row = Math.floor(v);
      for (let column = 0, k = 0; column < f; column++) {
        for (let dy = -1; dy <= 1; dy++) {
          for (let dx = -1; dx <= 1; dx++, k++) {
            const point = ((row + dy + f) % f) * f + ((column + dx + f) % f);
            across[k] = column + dx + px[point]!;
            along[k] = row + dy + py[point]! - v;
            points[k] = point;
          }
        }
      }
      for (let i = 0; i < size; i++) {
        const u = (i / size) * f;
        let first = 81; // squares of distances
        let second = 81;
        let nearest = 0;
        for (let k = Math.floor(u) * 9, end = k + 9; k < end; k++) {
          const x = across[k]! - u;
          const d = x * x + along[k]! * along[k]!;
          if (d < first) {
            second = first;
            first = d;
            nearest = k;
          } else if (d < second) second = d;
        }
        out.f1[i] = Math.sqrt(first);
        out.f2[i] = Math.sqrt(second);
        out.id[i] = ids[points[nearest]!]!;
        out.x[i] = across[nearest]! - u;
        out.y[i] = along[nearest]!;
      }
    });
    return out;
  }
}
