/**
 * What the scenes of the lands are made of: stones, timber, leaves, straw, cloth and bones. All stand on their foot, with
 * y up, and look toward +z, where the camera is.
 */
import { BufferGeometry, Float32BufferAttribute, Matrix4, Vector3 } from "three";
import { lerp, TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { type Cut, hewn } from "../../render/geometry/hewn";
import { placement } from "../../render/geometry/mesh-batcher";
import { type Box, boxes, turned } from "../../render/geometry/round-shapes";
import { tubeGeometry } from "../../render/geometry/shapes";
import type { Upright } from "./near-things";

type Point = readonly [x: number, y: number, z: number];

const at = (x: number, y: number, z: number): Vector3 => new Vector3(x, y, z);

const _matrix = new Matrix4();

/** A shape in its place, turned about z, y and x. */
export function put(
  shape: BufferGeometry,
  x: number,
  y: number,
  z: number,
  [rotX, rotY, rotZ]: Point = [0, 0, 0],
  size = 1,
): BufferGeometry {
  return shape.applyMatrix4(placement(_matrix, x, y, z, rotY, size, size, size, rotX, rotZ));
}

/** Several shapes of one tone, whatever else each of them brings. */
export function together(...shapes: BufferGeometry[]): BufferGeometry {
  const [position, normal, uv, color, index]: [number[], number[], number[], number[], number[]] = [[], [], [], [], []];
  for (const shape of shapes) {
    const first = position.length / 3;
    const { position: p, normal: n, uv: u, color: c } = shape.attributes;
    for (let i = 0; i < p!.count; i++) {
      position.push(p!.getX(i), p!.getY(i), p!.getZ(i));
      normal.push(n!.getX(i), n!.getY(i), n!.getZ(i));
      uv.push(u ? u.getX(i) : 0, u ? u.getY(i) : 0);
      color.push(...(c ? [c.getX(i), c.getY(i), c.getZ(i)] : [1, 1, 1]));
    }
    const count = (shape.index ?? p!).count;
    for (let i = 0; i < count; i++) index.push(first + (shape.index ? shape.index.getX(i) : i));
    shape.dispose();
  }
  return madeOf({ position, normal, uv, color }, index);
}

type Numbers = { [attribute: string]: number[] };

function madeOf(numbers: Numbers, index: number[]): BufferGeometry {
  const shape = new BufferGeometry();
  for (const [name, list] of Object.entries(numbers))
    shape.setAttribute(name, new Float32BufferAttribute(list, name === "uv" ? 2 : 3));
  return shape.setIndex(index);
}

/** A boulder of flat faces with worn edges: half its width, its height above the ground, half its depth. */
export function boulder(
  seed: number,
  wide: number,
  high: number,
  deep = 0.85 * wide,
  sides = 6,
  plain = false,
): BufferGeometry {
  const rng = makeRng(seed);
  const round = (count: number, up: number, far: number): Cut[] =>
    Array.from({ length: count }, (_, i): Cut => {
      const a = (TAU * (i + 0.4 * rng())) / count;
      return [Math.cos(a), up * (0.7 + 0.6 * rng()), Math.sin(a), far * (0.86 + 0.22 * rng())];
    });
  const cuts: Cut[] = [...round(sides, 0.16, 0.95), ...round(4, 1.1, 1.24)];
  cuts.push([0.3 * (rng() - 0.5), 1, 0.1 + 0.25 * rng(), 0.82], [0, -1, 0, 0.3]);
  return hewn(cuts, { edge: 0.055, seed, plain }).scale(wide, high, deep);
}

/** A small stone among others: its faces alone. */
export const chunk = (seed: number, wide: number, high: number, deep = 0.85 * wide): BufferGeometry =>
  boulder(seed, wide, high, deep, 5, true);

/** A boulder by itself. People walk over a low one. */
export const loose = (tone: string, seed: number, wide: number, high: number): Upright => ({
  pieces: [[high > 0.4 ? boulder(seed, wide, high) : chunk(seed, wide, high), tone]],
  far: [[chunk(seed, wide, high), tone]],
  // One steps over what is lower than a knee.
  reach: high > 0.36 ? 0.8 * wide : 0,
});

/** Flat stones on one another, each smaller than the one below: radius of the lowest, and the whole's height. */
export function cairn(seed: number, wide: number, high: number, rows = 6, plain = false): BufferGeometry {
  const rng = makeRng(seed);
  const step = high / rows;
  return together(
    ...Array.from({ length: rows }, (_, k) => {
      const r = wide * (1 - (0.72 * k) / rows) * (0.9 + 0.2 * rng());
      const stone = boulder(seed + k, r, 0.75 * step, r * (0.75 + 0.2 * rng()), 5, plain || r < 0.55);
      return put(stone, 0.16 * wide * (rng() - 0.5), step * (k + 0.3), 0.1 * wide * (rng() - 0.5), [
        0.1 * (rng() - 0.5),
        6 * rng(),
        0.1 * (rng() - 0.5),
      ]);
    }),
  );
}

/** Stones that hands have laid on one another, ring on ring: radius of the lowest, and the whole's height. */
export function drystone(seed: number, wide: number, high: number, rows = 3): BufferGeometry {
  const rng = makeRng(seed);
  const step = high / rows;
  const stones: BufferGeometry[] = [boulder(seed, 0.62 * wide, high, 0.62 * wide, 6, true)];
  for (let row = 0; row < rows; row++) {
    const far = wide * (0.78 - (0.42 * row) / rows);
    const count = Math.max(5, Math.round((TAU * far) / (0.62 * wide)));
    for (let k = 0; k < count; k++) {
      const a = (TAU * (k + 0.5 * (row % 2) + 0.25 * rng())) / count;
      const size = wide * (0.3 + 0.1 * rng());
      const stone = chunk(seed + 10 * row + k, size, 0.72 * step * (0.85 + 0.4 * rng()), 0.8 * size);
      stones.push(put(stone, far * Math.cos(a), step * (row + 0.25), far * Math.sin(a), [0, -a, 0.12 * (rng() - 0.5)]));
    }
  }
  return together(...stones);
}

/** A round timber, branch, horn or rib through some points. */
export const bough = (points: readonly Point[], thick: number, thin = thick, sides = 6): BufferGeometry =>
  tubeGeometry(
    points.map(([x, y, z]) => at(x, y, z)),
    thick,
    thin,
    sides,
  );

/** A post with its foot in the ground and a blunt head. */
export function post(high: number, r: number, leans = 0, sides = 6): BufferGeometry {
  const x = leans * high;
  const shaft = bough(
    [
      [0, -0.3, 0],
      [0.5 * x, 0.5 * high, 0],
      [x, high, 0],
    ],
    r,
    0.8 * r,
    sides,
  );
  return together(
    shaft,
    turned(sides, 2, [0.82 * r, high - 0.01], [0.5 * r, high + 0.4 * r], [0.002, high + 0.5 * r]).translate(x, 0, 0),
  );
}

export const planks = (...list: readonly Box[]): BufferGeometry => boxes(1.6, ...list);

/** Toward the camera. */
const VIEW = at(0, 0.76, 0.65);

/** A cloth or a sail between two lines of points, each as long as the other. It has two sides. */
export function cloth(above: readonly Point[], below: readonly Point[]): BufferGeometry {
  const n = above.length;
  const [a, b, c] = [above[0]!, below[0]!, above[1]!].map(([x, y, z]) => at(x, y, z)) as [Vector3, Vector3, Vector3];
  const out = b.sub(a).cross(c.sub(a)).normalize();
  const turned = out.dot(VIEW) < 0;
  const front: number[] = [];
  for (let i = 0; i + 1 < n; i++) front.push(i, n + i, i + 1, i + 1, n + i, n + i + 1);
  const reversed = front.flatMap((_, i) => (i % 3 ? [] : [front[i]!, front[i + 2]!, front[i + 1]!]));
  // The side that the camera sees lies before the other, or it would lie in its shade.
  const apart = turned ? 0.015 : -0.015;
  const rows = [...above, ...below];
  const position = [
    ...rows.flat(),
    ...rows.flatMap(([x, y, z]) => [x + apart * out.x, y + apart * out.y, z + apart * out.z]),
  ];
  const uv = [...rows, ...rows].flatMap(([x, y]) => [0.5 * x, 0.5 * y]);
  const [seen, behind] = turned ? [reversed, front] : [front, reversed];
  const shape = madeOf({ position, uv }, [...seen, ...behind.map((i) => i + 2 * n)]);
  shape.computeVertexNormals();
  return shape;
}

export interface Leafage {
  seed: number;
  count: number;
  /** Half of the crown's width, height and depth, and where its middle lies. */
  reach: Point;
  middle: Point;
  size: number;
}

/**
 * A crown of single leaves. All of them look up and toward the camera, which stands south of everything, so none is ever
 * seen from its edge. Those below are dark.
 */
export function leafage({ seed, count, reach, middle, size }: Leafage): BufferGeometry {
  const rng = makeRng(seed);
  const [position, normal, color, index]: [number[], number[], number[], number[]] = [[], [], [], []];
  const [out, face, along, side] = [at(0, 0, 0), at(0, 0, 0), at(0, 0, 0), at(0, 0, 0)];
  for (let k = 0; k < count; k++) {
    const y = 1 - (1.45 * (k + rng())) / count;
    const a = 2.399963 * k + 0.8 * rng();
    const wide = Math.sqrt(Math.max(0, 1 - y * y));
    out.set(wide * Math.cos(a), y, wide * Math.sin(a));
    const depth = 0.72 + 0.32 * rng();
    face.set(out.x + 0.7 * (rng() - 0.5), Math.max(0.1, out.y) + 0.9, Math.max(0, out.z) + 0.6 + 0.6 * (rng() - 0.5));
    face.normalize();
    along.set(out.x + rng() - 0.5, -0.35 - 0.5 * rng(), out.z + rng() - 0.5);
    along.addScaledVector(face, -along.dot(face)).normalize();
    side.crossVectors(face, along);
    const s = size * (0.7 + 0.6 * rng());
    const light = lerp(0.42, 1.12, 0.5 + 0.5 * y) * (0.78 + 0.44 * rng());
    const warm = 0.85 + 0.4 * rng();
    const first = position.length / 3;
    const round = at(0.6 * out.x, 0.45 + 0.5 * out.y, 0.6 * out.z)
      .normalize()
      .toArray();
    for (const [u, v, w] of [
      [-0.6, 0, 0],
      [0, 0.36, 0.1],
      [0, -0.36, 0.1],
      [0.7, 0, -0.12],
    ] as const) {
      for (const [i, axis] of (["x", "y", "z"] as const).entries())
        position.push(
          middle[i]! + depth * reach[i]! * out[axis] + s * (u * along[axis] + v * side[axis] + w * face[axis]),
        );
      normal.push(...round);
      color.push(light * warm, light, 0.9 * light);
    }
    index.push(first, first + 2, first + 1, first + 2, first + 3, first + 1);
  }
  return madeOf({ position, normal, color }, index);
}

/** Fronds that bend out of one root. */
export function fern(seed: number, reach: number, fronds = 8): BufferGeometry {
  const rng = makeRng(seed);
  const [position, color, index]: [number[], number[], number[]] = [[], [], []];
  for (let k = 0; k < fronds; k++) {
    const a = (TAU * (k + 0.6 * rng())) / fronds;
    const [c, s, far] = [Math.cos(a), Math.sin(a), reach * (0.75 + 0.4 * rng())];
    const first = position.length / 3;
    for (const [t, high, wide] of [
      [0, 0, 0.03],
      [0.35, 0.5, 0.16],
      [0.75, 0.52, 0.13],
      [1.05, 0.24, 0],
    ] as const) {
      const light = 0.55 + 0.6 * t * (0.8 + 0.3 * rng());
      for (const w of [-wide, wide]) {
        position.push(far * (t * c - w * s), reach * high, far * (t * s + w * c));
        color.push(light, light, light);
      }
    }
    for (let i = first; i < first + 6; i += 2) index.push(i, i + 1, i + 2, i + 1, i + 3, i + 2);
  }
  const normal = position.map((_, i) => (i % 3 === 1 ? 1 : 0));
  return madeOf({ position, normal, color }, index);
}

/** Straw in courses, each a little wider than the one above it: pairs of radius and height, bottom first. */
export function thatch(sides: number, ...courses: readonly (readonly [r: number, y: number])[]): BufferGeometry {
  const outline = courses.flatMap(([r, y], i): [number, number][] => {
    const next = courses[i + 1];
    // The last one runs straight to the tip.
    return next && i + 2 < courses.length
      ? [
          [r, y],
          [0.93 * next[0], next[1] - 0.02],
        ]
      : [[r, y]];
  });
  return turned(sides, 1.2, ...outline);
}

/** A wheel that stands on its rim. */
export function wheel(r: number, spokes = 8, broken = 0): BufferGeometry {
  const rim = Array.from({ length: 15 - broken }, (_, i): Point => {
    const a = (TAU * i) / 14 - 0.5 * Math.PI;
    return [r * Math.cos(a), r + r * Math.sin(a), 0];
  });
  return together(
    bough(rim, 0.075, 0.075, 4),
    bough(
      [
        [0, r, -0.12],
        [0, r, 0.12],
        [0, r, 0.125],
      ],
      0.12,
      0.1,
      7,
    ),
    ...Array.from({ length: spokes - Math.ceil(broken / 2) }, (_, k) => {
      const a = (TAU * (k + 0.5)) / spokes - 0.5 * Math.PI;
      return bough(
        [
          [0, r, 0],
          [r * Math.cos(a), r + r * Math.sin(a), 0],
        ],
        0.035,
        0.03,
        4,
      );
    }),
  );
}

/** A rope that lies round something. */
export const ropeRing = (r: number, thick: number, y = 0, z = 0): BufferGeometry =>
  bough(
    Array.from({ length: 10 }, (_, i): Point => {
      const a = (TAU * i) / 9;
      return [r * Math.cos(a), y + 0.02 * Math.sin(3 * a), z + r * Math.sin(a)];
    }),
    thick,
    thick,
    4,
  );

/** The skull of an ox with its horns, half a metre long, looking at the camera. Its middle lies at 0. */
export function oxSkull(): BufferGeometry {
  const head = hewn(
    [
      [0, 0.35, 1, 0.17],
      [0, 0, -1, 0.13],
      [1, 0.32, 0.2, 0.17],
      [-1, 0.32, 0.2, 0.17],
      [0, 1, 0, 0.24],
      [0, -1, 0, 0.42],
      [1, -0.42, 0.2, 0.22],
      [-1, -0.42, 0.2, 0.22],
    ],
    { edge: 0.03, seed: 3 },
  );
  const horn = (side: number): BufferGeometry =>
    bough(
      [
        [0.12 * side, 0.14, 0],
        [0.38 * side, 0.14, 0.04],
        [0.6 * side, 0.28, 0.08],
        [0.66 * side, 0.52, 0.06],
      ],
      0.07,
      0.012,
      5,
    );
  return together(head, horn(1), horn(-1));
}

/** The ribs of a beast or a boat, in pairs along x: each as long as the middle's `high` allows, and curved inward. */
export function ribs(pairs: number, long: number, high: number, wide: number, thick: number): BufferGeometry {
  return together(
    ...Array.from({ length: pairs }, (_, k) => {
      const t = pairs > 1 ? k / (pairs - 1) : 0.5;
      const tall = high * (0.55 + 0.45 * Math.sin(Math.PI * (0.15 + 0.75 * t)));
      const x = long * (t - 0.5);
      return [-1, 1].map((side) => {
        const left = k === 1 && side === 1 ? 0.6 : 1;
        return bough(
          [
            [x, -0.15, 0.25 * wide * side],
            [x + 0.04, 0.35 * tall * left, wide * side],
            [x + 0.1, 0.75 * tall * left, 0.9 * wide * side],
            [x + 0.18, tall * left, 0.45 * wide * side],
          ],
          thick,
          0.35 * thick,
          5,
        );
      });
    }).flat(),
  );
}

/** A small tree that has died of thirst: a crooked stem that forks and forks again, all before the camera. */
export function thorn(seed: number, high: number, wind = 0.1): BufferGeometry {
  const rng = makeRng(seed);
  const parts: BufferGeometry[] = [];
  const grow = (from: Point, lean: number, depth: number, long: number, thick: number): void => {
    const bend = lean + 0.7 * (rng() - 0.5);
    const middle: Point = [from[0] + 0.5 * long * Math.sin(lean), from[1] + 0.5 * long * Math.cos(lean), from[2]];
    const aside = 0.5 * long * (rng() - 0.5);
    const end: Point = [
      middle[0] + 0.5 * long * Math.sin(bend),
      middle[1] + 0.5 * long * Math.cos(bend),
      from[2] + aside,
    ];
    parts.push(bough([from, middle, end], thick, 0.6 * thick, depth > 1 ? 6 : 4));
    if (!depth) return;
    const spread = 0.55 + 0.35 * rng();
    grow(end, bend - spread + wind, depth - 1, 0.68 * long, 0.6 * thick);
    grow(end, bend + spread + wind, depth - 1, 0.62 * long, 0.55 * thick);
    if (depth > 1) grow(middle, bend + (rng() < 0.5 ? -1.1 : 1.1), depth - 2, 0.5 * long, 0.4 * thick);
  };
  grow([0, -0.25, 0], 0.5 * wind, 3, 0.48 * high, 0.075 * high);
  return together(...parts);
}

/** Crystals that grow out of one root, the tallest in the middle. */
export function needles(seed: number, count: number, high: number): BufferGeometry {
  const rng = makeRng(seed);
  return together(
    ...Array.from({ length: count }, (_, k) => {
      const [a, out] = [2.4 * k, k ? 0.2 + 0.09 * k : 0];
      const tall = high * (k ? 0.32 + 0.45 * rng() : 1);
      const r = 0.075 * high * (0.8 + 0.5 * rng()) + 0.04;
      const needle = turned(5, 2, [1.1 * r, -0.15], [r, 0.66 * tall], [0.004, tall]).toNonIndexed();
      needle.computeVertexNormals();
      return put(needle, out * Math.cos(a), 0, out * Math.sin(a), [
        0.5 * out * Math.sin(a),
        0,
        -0.6 * out * Math.cos(a),
      ]);
    }),
  );
}
