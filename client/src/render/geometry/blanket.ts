/** Snow as it lies on a rock: it follows each ledge, is round at its rim, and leaves steep stone bare. */
import { type BufferGeometry, Vector3 } from "three";
import { lerp, smoothstep } from "../../base/numbers";
import { painted } from "./surface";

export interface Blanket {
  /** How high the rock is there; nothing beside it, or less than nothing where its walls go on below the ground. */
  high(x: number, z: number): number;
  /** Half-widths of the ground that is looked at, from the foot. */
  half: number;
  /** Metres between two of its points. */
  cell: number;
  thick: number;
  seed: number;
}

/** Rock that rises more than that for each metre keeps no snow. */
const [LIES, SLIDES] = [0.75, 1.25];
/** Each point looks at so many places along both axes: a rim that runs askew is no staircase. */
const FINE = 2;
/** Snow reaches so far into the rock, in cells: it has no gap below. */
const ROOT = 1.6;

/** The surface where a field of numbers passes `level`, with one corner in each cell that it crosses. */
function surfaceIn(
  field: Float32Array,
  [nx, ny, nz]: readonly [number, number, number],
  level: number,
): { points: number[]; faces: number[][] } {
  const [dy, dz] = [nx, nx * ny];
  const points: number[] = [];
  const faces: number[][] = [];
  const corner = new Int32Array(field.length).fill(-1);
  const steps = [1, dy, dz];
  for (let k = 0; k < nz - 1; k++)
    for (let j = 0; j < ny - 1; j++)
      for (let i = 0; i < nx - 1; i++) {
        const at = i + j * dy + k * dz;
        const sum = [0, 0, 0];
        let crossings = 0;
        for (let axis = 0; axis < 3; axis++)
          for (let side = 0; side < 4; side++) {
            const [b, c] = [(axis + 1) % 3, (axis + 2) % 3];
            const [ob, oc] = [side & 1, side >> 1];
            const from = at + ob * steps[b]! + oc * steps[c]!;
            const [f, g] = [field[from]! - level, field[from + steps[axis]!]! - level];
            if (f > 0 === g > 0) continue;
            sum[axis]! += f / (f - g);
            sum[b]! += ob;
            sum[c]! += oc;
            crossings++;
          }
        if (!crossings) continue;
        corner[at] = points.length / 3;
        points.push(i + sum[0]! / crossings, j + sum[1]! / crossings, k + sum[2]! / crossings);
      }
  for (let k = 1; k < nz - 1; k++)
    for (let j = 1; j < ny - 1; j++)
      for (let i = 1; i < nx - 1; i++) {
        const at = i + j * dy + k * dz;
        steps.forEach((step, axis) => {
          const inside = field[at]! > level;
          if (inside === field[at + step]! > level) return;
          const [b, c] = [steps[(axis + 1) % 3]!, steps[(axis + 2) % 3]!];
          const round = [at - b - c, at - c, at, at - b].map((cell) => corner[cell]!);
          faces.push(inside ? round : round.reverse());
        });
      }
  return { points, faces };
}

export function blanket({ high, half, cell, thick, seed }: Blanket): BufferGeometry {
  const n = Math.ceil((2 * half) / cell) + 3;
  // Between points that lie far apart the rock would look out of thinner snow.
  const deep = Math.max(thick, 0.8 * cell);
  const fine = FINE * n;
  const step = cell / FINE;
  const place = (i: number): number => (i - 0.5 * (fine - 1)) * step;
  const heights = new Float32Array(fine * fine);
  for (let k = 0; k < fine; k++) for (let i = 0; i < fine; i++) heights[k * fine + i] = high(place(i), place(k));
  const top = heights.reduce((a, b) => Math.max(a, b));
  const layers = Math.ceil((top + deep) / cell) + 4;
  const size = [n, layers, n] as const;
  let field = new Float32Array(n * layers * n);
  const rise = (at: number, next: number): number =>
    Math.min(Math.abs(heights[at + next]! - heights[at]!), Math.abs(heights[at]! - heights[at - next]!)) / step;
  for (let k = 1; k < fine - 1; k++)
    for (let i = 1; i < fine - 1; i++) {
      const at = k * fine + i;
      const h = heights[at]!;
      if (h <= 0) continue;
      const lies = smoothstep(SLIDES, LIES, Math.hypot(rise(at, 1), rise(at, fine)));
      if (!lies) continue;
      // The wind has left more here, and swept it thin there.
      const [x, z] = [place(i), place(k)];
      const wave = Math.sin(2.3 * x + 1.1 * z + seed) + Math.sin(1.7 * z - 2.9 * x + 2 * seed);
      const from = h - ROOT * cell;
      const to = h + deep * lies * Math.max(0.5, 0.85 + 0.3 * wave);
      const column = (i >> 1) + (k >> 1) * n * layers;
      for (let j = Math.max(0, Math.floor(from / cell)); j < layers - 2 && j * cell < to; j++)
        field[column + (j + 1) * n]! +=
          Math.min(1, Math.max(0, Math.min(to, (j + 1) * cell) - Math.max(from, j * cell)) / cell) / FINE ** 2;
    }
  // Snow has no edges, and closes over low steps.
  for (const next of [1, 1, n, n * layers, n * layers]) {
    const soft = new Float32Array(field.length);
    for (let at = next; at < field.length - next; at++)
      soft[at] = 0.5 * field[at]! + 0.25 * (field[at - next]! + field[at + next]!);
    field = soft;
  }
  const { points, faces } = surfaceIn(field, size, 0.36);
  const position: number[] = [];
  const hidden: boolean[] = [];
  for (let i = 0; i < points.length; i += 3) {
    const [x, y, z] = [
      (points[i]! - 0.5 * (n - 1)) * cell,
      (points[i + 1]! - 0.5) * cell,
      (points[i + 2]! - 0.5 * (n - 1)) * cell,
    ];
    position.push(x, y, z);
    hidden.push(y < high(x, z) - 0.25 * cell);
  }
  const normals = new Float32Array(position.length);
  const [a, b, c, d] = [new Vector3(), new Vector3(), new Vector3(), new Vector3()];
  const index: number[] = [];
  for (const face of faces) {
    [a, b, c, d].forEach((corner, i) => {
      corner.fromArray(position, 3 * face[i]!);
    });
    const out = c.sub(a).cross(d.sub(b));
    for (const i of face) {
      normals[3 * i]! += out.x;
      normals[3 * i + 1]! += out.y;
      normals[3 * i + 2]! += out.z;
    }
    if (face.every((i) => hidden[i])) continue;
    const [p, q, r, s] = face as [number, number, number, number];
    index.push(p, q, r, p, r, s);
  }
  // What nobody sees is left out.
  const kept = new Map([...new Set(index)].map((old, i) => [old, i]));
  const normal: number[] = [];
  const color: number[] = [];
  const point: number[] = [];
  for (const old of kept.keys()) {
    a.fromArray(normals, 3 * old).normalize();
    normal.push(a.x, a.y, a.z);
    point.push(...position.slice(3 * old, 3 * old + 3));
    const light = lerp(0.82, 1, smoothstep(-0.2, 0.7, a.y));
    color.push(light, light, light, 1);
  }
  // Read from so far away, the stone's picture is its mean colour.
  const uv = [...kept.keys()].flatMap((old) => [900 * position[3 * old]!, 900 * position[3 * old + 2]!]);
  return painted(
    point,
    normal,
    uv,
    color,
    index.map((old) => kept.get(old)!),
  );
}
