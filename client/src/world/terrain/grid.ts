/** The ground of a square as lists of numbers, ready for the graphics card. */
import { indexFor } from "../../base/numbers";
import { heightAt, terrainAt } from "./space";
import { gridSlope, makeSplatSample, terrainSplat } from "./splat";

/** Its middle, half its side, and the number of squares along each side. World metres. */
export type GroundSquare = [cx: number, cz: number, half: number, segments: number];

/** One entry for each vertex, row by row from the north-west. */
export interface GroundGrid {
  position: Float32Array<ArrayBuffer>;
  normal: Float32Array<ArrayBuffer>;
  /** Weights of the ground's layers. */
  splatA: Float32Array<ArrayBuffer>;
  splatS: Float32Array<ArrayBuffer>;
  /** Tint. */
  color: Float32Array<ArrayBuffer>;
}

export function reckonGrid(...[cx, cz, half, segments]: GroundSquare): GroundGrid {
  const n = segments + 1;
  const step = (2 * half) / segments;
  const position = new Float32Array(n * n * 3);
  const splatA = new Float32Array(n * n * 4);
  const splatS = new Float32Array(n * n);
  const color = new Float32Array(n * n * 3);
  const terrain = terrainAt(cx);
  for (let row = 0, i = 0; row < n; row++) {
    const z = cz - half + row * step;
    for (let col = 0; col < n; col++, i++) {
      const x = cx - half + col * step;
      position[3 * i] = x;
      position[3 * i + 1] = terrain.corner ? terrain.corner(x - terrain.cx, z, step) : heightAt(x, z);
      position[3 * i + 2] = z;
    }
  }

  const sample = makeSplatSample();
  const heightOf = (i: number): number => position[3 * i + 1] as number;
  for (let i = 0; i < n * n; i++) {
    const slope = gridSlope(heightOf, n, i, step);
    terrainSplat(position[3 * i] as number, position[3 * i + 2] as number, heightOf(i), sample, slope);
    // Written one by one: to copy a short list at once takes longer than to reckon it.
    const { a, t } = sample;
    splatA[4 * i] = a[0];
    splatA[4 * i + 1] = a[1];
    splatA[4 * i + 2] = a[2];
    splatA[4 * i + 3] = a[3];
    splatS[i] = sample.s;
    color[3 * i] = t[0];
    color[3 * i + 1] = t[1];
    color[3 * i + 2] = t[2];
  }

  return { position, normal: gridNormals(heightOf, n, step), splatA, splatS, color };
}

/** Normals of the whole grid, so that no seam shows where it is cut. */
function gridNormals(heightOf: (i: number) => number, n: number, step: number): Float32Array<ArrayBuffer> {
  const normal = new Float32Array(n * n * 3);
  for (let row = 0, i = 0; row < n; row++) {
    for (let col = 0; col < n; col++, i++) {
      const west = col > 0 ? i - 1 : i;
      const east = col < n - 1 ? i + 1 : i;
      const north = row > 0 ? i - n : i;
      const south = row < n - 1 ? i + n : i;
      const gx = (heightOf(east) - heightOf(west)) / ((east - west) * step);
      const gz = (heightOf(south) - heightOf(north)) / (((south - north) / n) * step);
      const length = Math.sqrt(gx * gx + gz * gz + 1);
      normal[3 * i] = -gx / length;
      normal[3 * i + 1] = 1 / length;
      normal[3 * i + 2] = -gz / length;
    }
  }
  return normal;
}

type Corner = [x: number, y: number, z: number];

/** A part of a grid that is drawn by itself, and its bounds. */
export interface GroundPiece {
  index: Uint16Array<ArrayBuffer> | Uint32Array<ArrayBuffer>;
  min: Corner;
  max: Corner;
}

/** Cuts a grid of `segments`² squares into chunks × chunks pieces. */
export function cutGrid(position: Float32Array, segments: number, chunks: number): GroundPiece[] {
  const pieces: GroundPiece[] = [];
  const n = segments + 1;
  const edge = (i: number): number => Math.round((i * segments) / chunks);
  for (let j = 0; j < chunks; j++) {
    for (let i = 0; i < chunks; i++) {
      const [r0, r1, c0, c1] = [edge(j), edge(j + 1), edge(i), edge(i + 1)];
      const index = indexFor(n * n, (r1 - r0) * (c1 - c0) * 6);
      let [low, high] = [Infinity, -Infinity];
      let at = 0;
      for (let r = r0; r <= r1; r++) {
        for (let c = c0; c <= c1; c++) {
          const a = r * n + c;
          const y = position[3 * a + 1] as number;
          if (y < low) low = y;
          if (y > high) high = y;
          if (r === r1 || c === c1) continue;
          index[at++] = a;
          index[at++] = a + n;
          index[at++] = a + 1;
          index[at++] = a + n;
          index[at++] = a + n + 1;
          index[at++] = a + 1;
        }
      }
      const [first, last] = [3 * (r0 * n + c0), 3 * (r1 * n + c1)];
      pieces.push({
        index,
        min: [position[first] as number, low, position[first + 2] as number],
        max: [position[last] as number, high, position[last + 2] as number],
      });
    }
  }
  return pieces;
}

export interface GroundOrder {
  square: GroundSquare;
  /** Pieces along each side. */
  chunks: number;
}

export interface Ground {
  grid: GroundGrid;
  pieces: GroundPiece[];
}

export function reckonGround({ square, chunks }: GroundOrder): Ground {
  const grid = reckonGrid(...square);
  return { grid, pieces: cutGrid(grid.position, square[3], chunks) };
}
