/** Shapes of wood that stands about in the lands and has been bent or broken. Few triangles: their outline tells all. */
import { type BufferGeometry, Vector3 } from "three";
import { TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { mergeGeos } from "../../render/geometry/merge";
import { tubeGeometry } from "../../render/geometry/shapes";
import { faceted } from "./uprights";

const at = (x: number, y: number, z: number): Vector3 => new Vector3(x, y, z);

/** A bough that has grown over whoever walks before it, toward +z, with roots that hang from it. */
export function hook(high: number, r: number, seed: number): BufferGeometry {
  const rng = makeRng(seed);
  const sway = 0.5 * (rng() - 0.5);
  const arm = [
    at(0, -0.3, 0),
    at(0.5 * sway, 0.4 * high, -0.2),
    at(sway, 0.76 * high, 0),
    at(0.6 * sway, 0.97 * high, 0.22 * high),
    at(-0.4 * sway, high, 0.5 * high),
    at(-sway, 0.86 * high, 0.74 * high),
    at(-1.2 * sway, 0.68 * high, 0.82 * high),
  ];
  const parts = [tubeGeometry(arm, r, 0.12 * r, 6)];
  for (let k = 0; k < 4; k++) {
    const from = arm[3 + (k >> 1)]!;
    const to = arm[4 + (k >> 1)]!;
    const t = 0.25 + 0.5 * (k % 2) + 0.15 * rng();
    const [x, y, z] = [from.x + t * (to.x - from.x), from.y + t * (to.y - from.y), from.z + t * (to.z - from.z)];
    const long = (0.3 + 0.3 * rng()) * high;
    const drift = 0.3 * (rng() - 0.5);
    parts.push(
      tubeGeometry(
        [at(x, y, z), at(x + drift, y - 0.5 * long, z + 0.1), at(x + 0.5 * drift, y - long, z)],
        0.055,
        0.015,
        3,
      ),
    );
  }
  for (let k = 0; k < 4; k++) {
    const a = (TAU * k) / 4 + rng();
    const [c, s] = [Math.cos(a), Math.sin(a)];
    parts.push(
      tubeGeometry(
        [at(0.1 * c, 0.6, 0.1 * s), at(0.65 * c, 0.12, 0.65 * s), at(1.1 * c, -0.15, 1.1 * s)],
        0.6 * r,
        0.15 * r,
        3,
      ),
    );
  }
  return mergeGeos(parts)!;
}

/** A root that leaves the earth and comes back to it: one walks past, and the small ones below. */
export function rootArch(wide: number, high: number, r: number): BufferGeometry {
  const arc = (size: number, side: number, thick: number): BufferGeometry =>
    tubeGeometry(
      Array.from({ length: 7 }, (_, i) => {
        const a = (Math.PI * i) / 6;
        return at(-0.5 * wide * size * Math.cos(a), high * size * Math.sin(a) - 0.25, side + 0.25 * Math.sin(2 * a));
      }),
      thick,
      0.6 * thick,
      5,
    );
  return mergeGeos([arc(1, 0, r), arc(0.62, 0.45, 0.5 * r)])!;
}

/** A trunk that broke in a storm: its top is splinters round a hollow, and one or two boughs are left. */
export function snappedTrunk(high: number, r: number, seed: number, boughs = 2): BufferGeometry {
  const rng = makeRng(seed);
  const sides = 6;
  const [bx, bz] = [0.18 * high * (rng() - 0.5), 0.18 * high * (rng() - 0.5)];
  const rings = [
    [-0.3, 1.5, 0],
    [0.35, 1, 0.05],
    [0.55 * high, 0.78, 0.5],
    [high, 0.62, 1],
  ] as const;
  const splinter = Array.from({ length: sides }, (_, k) => (k % 2 ? -0.12 : 0.08) * high - 0.16 * high * rng());
  const point = (ring: number, k: number): Vector3 => {
    const [y, wide, bend] = rings[ring]!;
    const a = (TAU * k) / sides;
    const up = ring === 3 ? splinter[k % sides]! : 0;
    return at(bend * bx + r * wide * Math.cos(a), y + up, bend * bz + r * wide * Math.sin(a));
  };
  const triangles: Vector3[] = [];
  for (let k = 0; k < sides; k++) {
    for (let ring = 0; ring < 3; ring++) {
      const [a, b, c, d] = [point(ring, k), point(ring, k + 1), point(ring + 1, k), point(ring + 1, k + 1)];
      triangles.push(a, c, b, b, c, d);
    }
    triangles.push(point(3, k), at(bx, 0.66 * high, bz), point(3, k + 1));
  }
  const parts = [faceted(triangles)];
  for (let k = 0; k < boughs; k++) {
    const [a, y, long] = [TAU * rng(), (0.45 + 0.25 * k) * high, 0.5 + 0.5 * rng()];
    const [c, s] = [Math.cos(a), Math.sin(a)];
    const bough = [
      at(0.4 * bx, y, 0.4 * bz),
      at(0.4 * bx + long * c, y + 0.35 * long, 0.4 * bz + long * s),
      at(0.4 * bx + 1.2 * long * c, y + 0.95 * long, 0.4 * bz + 1.2 * long * s),
    ];
    parts.push(tubeGeometry(bough, 0.32 * r, 0.05 * r, 3));
  }
  return mergeGeos(parts)!;
}

/** A drowned tree that stands on its roots, with mosses that hang from its arms. */
export function stilted(high: number, r: number, seed: number): BufferGeometry {
  const rng = makeRng(seed);
  const knee = 0.42 * high;
  const [bx, bz] = [0.5 * (rng() - 0.5), 0.5 * (rng() - 0.5)];
  const parts = [
    tubeGeometry([at(0, knee - 0.1, 0), at(0.6 * bx, 0.72 * high, 0.6 * bz), at(bx, high, bz)], r, 0.5 * r, 6),
  ];
  for (let k = 0; k < 5; k++) {
    const a = (TAU * k) / 5 + 0.8 * rng();
    const [c, s, reach] = [Math.cos(a), Math.sin(a), 0.8 + 0.5 * rng()];
    parts.push(
      tubeGeometry(
        [at(0, knee + 0.15, 0), at(0.62 * reach * c, 0.55 * knee, 0.62 * reach * s), at(reach * c, -0.6, reach * s)],
        0.55 * r,
        0.3 * r,
        4,
      ),
    );
  }
  for (let k = 0; k < 3; k++) {
    const a = (TAU * k) / 3 + rng();
    const [c, s, y, long] = [Math.cos(a), Math.sin(a), (0.74 + 0.1 * k) * high, 0.8 + 0.5 * rng()];
    const tip = at(bx + long * c, y + 0.2, bz + long * s);
    parts.push(tubeGeometry([at(0.8 * bx, y, 0.8 * bz), tip], 0.35 * r, 0.14 * r, 4));
    for (const t of [0.55, 0.95]) {
      const [x, z] = [bx + t * long * c, bz + t * long * s];
      parts.push(tubeGeometry([at(x, y + 0.15, z), at(x + 0.08, y - 0.5 - 0.6 * rng(), z)], 0.05, 0.015, 3));
    }
  }
  return mergeGeos(parts)!;
}
