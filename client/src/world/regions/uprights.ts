/** Shapes of what stands about in the lands and has been broken or worn. Few triangles: their outline tells all. */
import { type BufferGeometry, Float32BufferAttribute, Vector3 } from "three";
import { TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { tubeGeometry } from "../../render/geometry/shapes";
import { surface } from "../../render/geometry/surface";

const at = (x: number, y: number, z: number): Vector3 => new Vector3(x, y, z);

/** Metres of stone that one repeat of the picture covers. */
const TILE = 2.2;

/** Flat faces from triangles of points; the picture lies on each from the side that it faces most. */
export function faceted(triangles: readonly Vector3[]): BufferGeometry {
  const shape = surface(
    triangles.flatMap(({ x, y, z }) => [x, y, z]),
    triangles.flatMap(() => [0, 0]),
    triangles.map((_, i) => i),
  );
  shape.computeVertexNormals();
  const normal = shape.getAttribute("normal");
  const uv = triangles.flatMap(({ x, y, z }, i) => {
    const [nx, ny, nz] = [Math.abs(normal.getX(i)), Math.abs(normal.getY(i)), Math.abs(normal.getZ(i))];
    const fromAbove = ny >= nx && ny >= nz;
    return [(fromAbove || nz >= nx ? x : z) / TILE, (fromAbove ? z : y) / TILE];
  });
  return shape.setAttribute("uv", new Float32BufferAttribute(uv, 2));
}

type Outline = readonly (readonly [x: number, y: number])[];

/** Faces between an outline, counter-clockwise and seen whole from its first point, and its like behind it. */
function between(outline: Outline, front: (x: number, y: number) => Vector3, back: typeof front): BufferGeometry {
  const triangles: Vector3[] = [];
  for (let i = 1; i + 1 < outline.length; i++) {
    const [a, b, c] = [outline[0]!, outline[i]!, outline[i + 1]!];
    triangles.push(front(...a), front(...b), front(...c), back(...a), back(...c), back(...b));
  }
  outline.forEach((a, i) => {
    const b = outline[(i + 1) % outline.length]!;
    triangles.push(front(...a), back(...a), front(...b), front(...b), back(...a), back(...b));
  });
  return faceted(triangles);
}

const topOf = (outline: Outline): number => Math.max(...outline.map(([, y]) => y));

/** A slab with that outline in the plane z = 0, thinner above than below. */
export function slab(outline: Outline, thick: number, thin: number): BufferGeometry {
  const top = topOf(outline);
  const half = (y: number): number => 0.5 * (thick + (thin - thick) * Math.max(0, y / top));
  return between(
    outline,
    (x, y) => at(x, y, half(y)),
    (x, y) => at(x, y, -half(y)),
  );
}

/** Points round an uneven disc, with how far the stone's upper edge has broken off at each. */
function chippedRim(r: number, high: number, seed: number): readonly (readonly [x: number, z: number, drop: number])[] {
  const rng = makeRng(seed);
  const sides = 6;
  return Array.from({ length: sides }, (_, k) => {
    const [a, reach, drop] = [(TAU * (k + 0.5 * rng())) / sides, r * (0.82 + 0.3 * rng()), 0.12 * high * rng()];
    return [reach * Math.cos(a), reach * Math.sin(a), drop] as const;
  });
}

/** An uneven disc of stone, its foot at 0 and `foot` times as wide. */
export function layer(r: number, high: number, seed: number, foot = 0.86): BufferGeometry {
  const rim = chippedRim(r, high, seed);
  const triangles: Vector3[] = [];
  rim.forEach(([ax, az, ad], k) => {
    const [bx, bz, bd] = rim[(k + 1) % rim.length]!;
    const [a0, b0] = [at(foot * ax, 0, foot * az), at(foot * bx, 0, foot * bz)];
    const [a1, b1] = [at(ax, high - ad, az), at(bx, high - bd, bz)];
    triangles.push(a0, a1, b0, b0, a1, b1, a1, at(0, high, 0), b1);
  });
  return faceted(triangles);
}

/** Cracks down the +z side of the `layer` of the same measures: dark slivers that stand a little before its stone. */
export function cracks(r: number, high: number, seed: number, foot: number): BufferGeometry {
  const rim = chippedRim(1.02 * r, high, seed);
  const rng = makeRng(seed + 1);
  const triangles = rim.flatMap(([ax, az, ad], k) => {
    const [bx, bz, bd] = rim[(k + 1) % rim.length]!;
    if (az + bz < 0) return [];
    /** A point of the side, `t` of the way along it and `up` of the way to its upper edge. */
    const on = (t: number, up: number): Vector3 => {
      const wide = foot + (1 - foot) * up;
      return at(wide * (ax + t * (bx - ax)), up * (high - ad - t * (bd - ad)), wide * (az + t * (bz - az)));
    };
    const [t, bend] = [0.25 + 0.5 * rng(), 0.24 * (rng() - 0.5)];
    const [left, right, knee] = [on(t - 0.045, 1), on(t + 0.045, 1), on(t + bend, 0.5)];
    return [knee, left, right, on(t - 0.4 * bend, 0.1), knee, on(t + bend + 0.05, 0.56)];
  });
  return faceted(triangles);
}

/** Snow as wide as the `layer` of the same `r` and `seed`, round at its edge: its flat part is `shoulder` times as wide. */
export function cushion(r: number, high: number, seed: number, shoulder: number): BufferGeometry {
  const rim = chippedRim(r, high, seed);
  const position = [0, high, 0];
  const index: number[] = [];
  rim.forEach(([x, z], k) => {
    position.push(x, 0, z, shoulder * x, 0.8 * high, shoulder * z);
    const [a, b] = [1 + 2 * k, 1 + 2 * ((k + 1) % rim.length)];
    index.push(a, a + 1, b, b, a + 1, b + 1, a + 1, 0, b + 1);
  });
  // Read from so far away, the stone's picture is its mean colour.
  const uv = position.flatMap((x, i) => (i % 3 ? [] : [900 * x, 900 * position[i + 2]!]));
  return surface(position, uv, index);
}

/** Snow that the wind leaves behind whatever stands in it: a tail toward −z that ends in nothing. */
export function tail(wide: number, high: number, long: number): BufferGeometry {
  const sides = 9;
  const position = [0, high, -0.12 * long];
  const index: number[] = [];
  for (let k = 0; k < sides; k++) {
    const a = (TAU * k) / sides;
    const back = Math.max(0, -Math.cos(a));
    position.push(wide * Math.sin(a) * (1 - 0.35 * back), -0.12, 0.5 * wide * Math.max(0, Math.cos(a)) - long * back);
    index.push(0, 1 + k, 1 + ((k + 1) % sides));
  }
  return surface(position, position.map(() => 0).slice(0, (2 * position.length) / 3), index);
}

/** A post that wind and water have worn round, leaning a little in itself. */
export const wornPost = (high: number, r: number): BufferGeometry =>
  tubeGeometry(
    [
      at(0, -0.5, 0),
      at(0.03, 0.5 * high, 0),
      at(0.06, 0.93 * high, 0.02),
      at(0.06, high, 0.02),
      at(0.06, high + 0.01, 0.02),
    ],
    r,
    0.72 * r,
    7,
  );
