/** Walls and vaults of single stones, whole or fallen in. Each face brings its shade; the land's tone colours it. */
import type { BufferGeometry } from "three";
import { TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { mergeGeos } from "../../render/geometry/merge";
import { FlatFaces, type Shade, type Spot } from "./flat-faces";

/** A stone's top, its face above and below, and what lies in shade. */
const shades = (tone: number) => {
  const of = (light: number): Shade => [light * tone, light * tone, light * tone];
  return { top: of(1), face: of(0.7), low: of(0.48), dark: of(0.3) };
};

/** A stone between four corners of its front, the lower ones first, and the same four behind it, perhaps in the dark. */
function stone(faces: FlatFaces, front: readonly Spot[], back: readonly Spot[], tone: number, hollow = false): void {
  const { top, face, low, dark } = shades(tone);
  const [a, b, c, d] = front as [Spot, Spot, Spot, Spot];
  const [e, f, g, h] = back as [Spot, Spot, Spot, Spot];
  faces.face([a, b, c, d], (_, n) => (n > 1 ? face : low));
  faces.face([d, c, g, h], top);
  faces.face([b, f, g, c], low);
  faces.face([e, a, d, h], low);
  faces.face([f, e, h, g], hollow ? dark : face);
}

/** A round wall or a vault in courses: each from its radius and height. It opens where a stone does not stay. */
export function vault(
  seed: number,
  courses: readonly (readonly [r: number, y: number])[],
  stays: (angle: number, course: number) => boolean,
  thick = 0.26,
): BufferGeometry {
  const rng = makeRng(seed);
  const faces = new FlatFaces();
  for (let k = 0; k + 1 < courses.length; k++) {
    const [[r0, y0], [r1, y1]] = [courses[k]!, courses[k + 1]!];
    const count = Math.max(5, Math.round(12 * r0));
    for (let i = 0; i < count; i++) {
      // No joint lies over another.
      const [from, to] = [0.03, 0.95].map((end) => (TAU * (i + end + 0.3 * k)) / count) as [number, number];
      const [out, tone] = [0.08 * (rng() - 0.3), 0.78 + 0.4 * rng()];
      if (!stays(0.5 * (from + to), k)) continue;
      const at = (a: number, r: number, y: number): Spot => [(r + out) * Math.sin(a), y, (r + out) * Math.cos(a)];
      const ring = (less: number): Spot[] => [
        at(from, r0 - less, y0),
        at(to, r0 - less, y0),
        at(to, r1 - less, y1 - 0.02),
        at(from, r1 - less, y1 - 0.02),
      ];
      stone(faces, ring(0), ring(thick), tone, true);
    }
  }
  return faces.done();
}

/** The wall round a well: two courses, and flat stones on them, worn by ropes. `r` is half its width. */
export function wellWall(seed: number, r: number, high: number): BufferGeometry {
  const wall = vault(
    seed,
    [
      [0.95 * r, -0.25],
      [0.94 * r, 0.4 * high],
      [0.92 * r, 0.82 * high],
      [r, 0.82 * high],
      [0.98 * r, high],
    ],
    (_, course) => course !== 2,
    0.34 * r,
  );
  return inTheOpen(wall);
}

/** Stones that hands have laid on one another, ring on ring, each a step farther in: half its width, and its height. */
export function drystone(seed: number, wide: number, high: number): BufferGeometry {
  const rows = [1, 0.8, 0.61, 0.42];
  const steps = rows.flatMap((r, k) => [
    [r * wide, k ? (k * high) / rows.length : -0.3] as const,
    [0.94 * r * wide, ((k + 1) * high) / rows.length] as const,
  ]);
  const stones = vault(seed, steps, (_, course) => course % 2 === 0, 0.4 * wide);
  // Rubble fills it: one looks into no hole between them.
  const rubble = new FlatFaces();
  const [top, side] = [shades(1).dark, shades(0.6).dark];
  rows.forEach((row, k) => {
    const [from, to] = [k ? (k * high) / rows.length : -0.3, ((k + 1) * high) / rows.length - 0.05];
    const at = (i: number, y: number): Spot => {
      const r = 0.9 * row * wide;
      return [r * Math.sin((TAU * i) / 10), y, r * Math.cos((TAU * i) / 10)];
    };
    rubble.face(
      Array.from({ length: 10 }, (_, i) => at(i, to)),
      top,
    );
    for (let i = 0; i < 10; i++) rubble.face([at(i, from), at(i + 1, from), at(i + 1, to), at(i, to)], side);
  });
  return inTheOpen(mergeGeos([stones, rubble.done()])!);
}

/** Where nothing stands round it, no side of a wall is as dark as a ruin's. */
function inTheOpen(wall: BufferGeometry): BufferGeometry {
  const color = wall.getAttribute("color");
  for (let i = 0; i < color.array.length; i++) color.array[i] = Math.sqrt(color.array[i]!);
  return wall;
}

/** A straight wall along x that has fallen in: how high each of its stretches still stands. */
export function wall(seed: number, long: number, heights: readonly number[], thick = 0.4): BufferGeometry {
  const rng = makeRng(seed);
  const faces = new FlatFaces();
  const [row, step] = [0.3, long / heights.length];
  for (let k = 0; k * row < Math.max(...heights); k++) {
    const y = k * row - 0.1;
    // Each course begins half a stone farther on.
    for (let i = 0; i < heights.length + (k % 2); i++) {
      const from = Math.max(0, i - 0.5 * (k % 2));
      const to = Math.min(heights.length, i + 1 - 0.5 * (k % 2));
      const [out, tone] = [0.08 * (rng() - 0.5), 0.76 + 0.44 * rng()];
      if (to <= from || y + 0.5 * row > heights[Math.floor(0.5 * (from + to))]!) continue;
      const [x0, x1] = [step * (from - 0.5 * heights.length) + 0.012, step * (to - 0.5 * heights.length) - 0.012];
      const side = (z: number): Spot[] => [
        [x0, y, z + out],
        [x1, y, z + out],
        [x1, y + row - 0.02, z + out],
        [x0, y + row - 0.02, z + out],
      ];
      stone(faces, side(0.5 * thick), side(-0.5 * thick), tone);
    }
  }
  return faces.done();
}
