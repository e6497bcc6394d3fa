/**
 * What the scenes of the lands are made of: stones, timber, leaves, straw, cloth and bones. All stand on their foot, with
 * y up, and look toward +z, where the camera is.
 */
import { BufferGeometry, CatmullRomCurve3, Float32BufferAttribute, Matrix4, Vector3 } from "three";
import { lerp, TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import { BARE, bulkOf } from "../../render/geometry/bulk";
import { type Cut, hewn, resized } from "../../render/geometry/hewn";
import { mergeGeos } from "../../render/geometry/merge";
import { placement } from "../../render/geometry/mesh-batcher";
import { type Box, boxes, sphere, turned } from "../../render/geometry/round-shapes";
import { boxGeometry, tubeGeometry } from "../../render/geometry/shapes";
import { FlatFaces, type Shade, type Spot } from "./flat-faces";
import type { Upright } from "./near-things";

export type Point = readonly [x: number, y: number, z: number];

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

/** What a boulder has broken along: it is widest where it stands in the ground. Half its width and its height are 1. */
export function boulderCuts(seed: number, sides: number, root = 0.3): Cut[] {
  const rng = makeRng(seed);
  const round = (count: number, up: number, far: number): Cut[] =>
    Array.from({ length: count }, (_, i): Cut => {
      const a = (TAU * (i + 0.4 * rng())) / count;
      return [Math.cos(a), up * (0.7 + 0.6 * rng()), Math.sin(a), far * (0.86 + 0.22 * rng())];
    });
  const cuts: Cut[] = [...round(sides, 0.32, 1), ...round(4, 1.1, 1.24)];
  cuts.push([0.3 * (rng() - 0.5), 1, 0.1 + 0.25 * rng(), 0.82], [0, -1, 0, root]);
  return cuts;
}

/** A boulder of flat faces with worn edges: half its width, its height above the ground, half its depth. */
export const boulder = (
  seed: number,
  wide: number,
  high: number,
  deep = 0.85 * wide,
  sides = 6,
  plain = false,
  root = 0.3,
): BufferGeometry =>
  hewn(resized(boulderCuts(seed, sides, root), wide, high, deep), { edge: 0.045 * wide, worn: 0.16, seed, plain });

/** A small stone among others: its faces alone. */
export const chunk = (seed: number, wide: number, high: number, deep = 0.85 * wide): BufferGeometry =>
  boulder(seed, wide, high, deep, 5, true);

/** A boulder by itself. People walk over a low one. */
export const loose = (tone: string, seed: number, wide: number, high: number): Upright => {
  // It reaches half a metre into the ground, so that it lies on a slope as well.
  const lying = (sides: number, plain: boolean) =>
    [[boulder(seed, wide, high, 0.85 * wide, sides, plain, 0.5 / high), tone]] as const;
  return {
    pieces: lying(high > 0.4 ? 6 : 5, high <= 0.4),
    far: lying(5, true),
    // One steps over what is lower than a knee.
    reach: high > 0.36 ? 0.8 * wide : 0,
    tread: { wide, high },
    faceless: true,
  };
};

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

/** Field stones heaped over whoever lies below, from his feet to what stands at his head. Where there are `few`, they are larger. */
export const graveHeap = (seed: number, few = false): BufferGeometry => {
  const [rows, sides, wide, size] = few ? [4, [-0.5, 0.5], 0.46, 0.36] : [5, [-1, 0, 1], 0.31, 0.25];
  return together(
    ...Array.from({ length: rows }, (_, row) => row).flatMap((row) =>
      sides.map((side, i) => {
        const k = seed + 3 * row + i - 1;
        const own = size + 0.07 * ((k * 0.618) % 1);
        const [x, y, z] = [wide * side + 0.06 * (row % 2), side ? 0.05 : 0.17, (1.48 * row) / (rows - 1) - 0.5];
        return put(chunk(k, own, 0.3, 0.85 * own), x, y, z + 0.1 * side, [0, k, -0.3 * side]);
      }),
    ),
  );
};

/** Repeats of the stone's picture a metre, along wood and across it: so drawn out its grain becomes fibres. */
const FIBRES = [0.12, 1.1] as const;

/** A round timber, branch, horn or rib through some points. */
export const bough = (points: readonly Point[], thick: number, thin = thick, sides = 6): BufferGeometry =>
  tubeGeometry(
    points.map(([x, y, z]) => at(x, y, z)),
    thick,
    thin,
    sides,
    FIBRES[0],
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

/** Hewn stone, tiles and plastered walls: the grain is as it is. */
export const blocks = (...list: readonly Box[]): BufferGeometry => boxes(1.6, ...list);

/** The sides of a box that each pair of its faces is painted along. */
const PAINTED = [
  [2, 1],
  [0, 2],
  [0, 1],
] as const;

/** Boards and beams, whose fibres run along their longest side. No two are cut from the same place of the wood. */
export const planks = (...list: readonly Box[]): BufferGeometry =>
  mergeGeos(
    list.map(([w, h, d, x, y, z]) => {
      const board = boxGeometry(w, h, d, 1);
      const uv = board.getAttribute("uv");
      const longest = [w, h, d].indexOf(Math.max(w, h, d));
      for (let i = 0; i < uv.count; i++) {
        const [u, v] = PAINTED[i >> 3]!.map((side) => FIBRES[side === longest ? 0 : 1]) as [number, number];
        uv.setXY(i, u * uv.getX(i) + 0.37 * x + 0.61 * z, v * uv.getY(i) + 0.53 * y + 0.29 * z);
      }
      return board.translate(x, y, z);
    }),
  )!;

/** Toward the camera. */
const VIEW = at(0, 0.76, 0.65);

/** Both sides of a skin of rows of points, each row from one edge to the other; `paint` lightens and darkens it. */
function skin(rows: readonly (readonly Point[])[], paint?: readonly number[]): BufferGeometry {
  const [n, last] = [rows[0]!.length, rows.length - 1];
  // The last point of a ring is its first.
  const ring = rows[0]![0]!.every((v, axis) => v === rows[0]![n - 1]![axis]);
  const aside = rows[0]![ring ? n >> 2 : n - 1]!;
  const [a, b, c] = [rows[0]![0]!, rows[last]![0]!, aside].map(([x, y, z]) => at(x, y, z)) as [
    Vector3,
    Vector3,
    Vector3,
  ];
  const out = b.sub(a).cross(c.sub(a)).normalize();
  const turned = out.dot(VIEW) < 0;
  const front: number[] = [];
  for (let row = 0; row < last; row++)
    for (let i = row * n; i + 1 < (row + 1) * n; i++) front.push(i, n + i, i + 1, i + 1, n + i, n + i + 1);
  const reversed = front.flatMap((_, i) => (i % 3 ? [] : [front[i]!, front[i + 2]!, front[i + 1]!]));
  // The side that the camera sees lies before the other, or it would lie in its shade.
  const apart = turned ? 0.015 : -0.015;
  const points = rows.flat();
  const position = [
    ...points.flat(),
    ...points.flatMap(([x, y, z]) => [x + apart * out.x, y + apart * out.y, z + apart * out.z]),
  ];
  const uv = [...points, ...points].flatMap(([x, y]) => [0.5 * x, 0.5 * y]);
  const [seen, behind] = turned ? [reversed, front] : [front, reversed];
  const light = paint && [...paint, ...paint].flatMap((tone) => [tone, tone, tone]);
  const shape = madeOf({ position, uv, ...(light && { color: light }) }, [
    ...seen,
    ...behind.map((i) => i + points.length),
  ]);
  shape.computeVertexNormals();
  return shape;
}

/** A board or a stretched skin between two lines of points, each as long as the other. It has two sides. */
export const panel = (above: readonly Point[], below: readonly Point[]): BufferGeometry => skin([above, below]);

/** Without the stone's grain: of a picture that is read from so far away only its mean colour is left. */
export function smooth(shape: BufferGeometry): BufferGeometry {
  const uv = shape.getAttribute("uv");
  for (let i = 0; i < uv.count; i++) uv.setXY(i, 900 * uv.getX(i), 900 * uv.getY(i));
  return shape;
}

/** Where a cloth hangs: across it and down, each from 0 to 1, and metres before it. */
export type Hanging = (u: number, v: number, before?: number) => Point;

/** From one fold of a cloth to the next, in metres, and how far they stand out. */
const [FOLD, DEEP] = [0.42, 0.05];

/** A cloth between two lines of points falls in folds, deeper the farther it is from its upper edge. */
export function hanging(above: readonly Point[], below: readonly Point[]): Hanging & { wide: number; long: number } {
  const [upper, lower] = [above, below].map((line) => new CatmullRomCurve3(line.map(([x, y, z]) => at(x, y, z)))) as [
    CatmullRomCurve3,
    CatmullRomCurve3,
  ];
  const [wide, long] = [upper.getLength(), upper.getPoint(0.5).distanceTo(lower.getPoint(0.5))];
  const out = lower
    .getPoint(0.5)
    .sub(upper.getPoint(0))
    .cross(upper.getPoint(1).sub(upper.getPoint(0)))
    .normalize();
  if (out.dot(VIEW) < 0) out.negate();
  const where: Hanging = (u, v, before = 0) => {
    const far = before + DEEP * Math.min(1, long) * (0.3 + 0.7 * v) * Math.sin(foldAt(u, v, wide));
    return upper.getPoint(u).lerp(lower.getPoint(u), v).addScaledVector(out, far).toArray();
  };
  return Object.assign(where, { wide, long });
}

const foldAt = (u: number, v: number, wide: number): number => (TAU * u * wide) / FOLD + 0.9 * v + 0.5;

/**
 * A cloth, a flag or a sail between two lines of points, in folds. The share `torn` of its length is in rags; a pennant's
 * far end is cut out by the share `notch`.
 */
export function cloth(above: readonly Point[], below: readonly Point[], { torn = 0, notch = 0 } = {}): BufferGeometry {
  const where = hanging(above, below);
  const { wide, long } = where;
  const columns = Math.min(12, Math.max(2, Math.round((4.5 * wide) / FOLD)));
  const rows = long > 0.7 ? 3 : 2;
  const rng = makeRng(Math.round(90 * (wide + long)));
  const ends = Array.from({ length: columns + 1 }, (_, i) => 1 - torn * (i % 2 ? 0.5 + 0.5 * rng() : 0.35 * rng()));
  const light: number[] = [];
  const points = Array.from({ length: rows + 1 }, (_, j) =>
    ends.map((end, i) => {
      const v = (end * j) / rows;
      const u = (i / columns) * (1 - notch * (1 - Math.abs(2 * v - 1)));
      // Its hem is dark, and rain and dust have faded it toward its lower end.
      const worn = (i % columns && j ? 1.06 : 0.7) * (1 - 0.24 * v * (0.5 + 0.5 * Math.sin(2.1 * i + 4 * wide)));
      light.push(worn * (1 + 0.26 * (0.4 + 0.6 * v) * Math.sin(foldAt(u, v, wide) + 0.7)));
      return where(u, v);
    }),
  );
  return smooth(skin(points, light));
}

/** A star with so many rays, sewn on a cloth where the camera sees it: how far its rays and its hollows reach. */
export function sewnStar(
  where: Hanging & { wide: number; long: number },
  u: number,
  v: number,
  rays: number,
  far: number,
  near: number,
): BufferGeometry {
  const rim = Array.from({ length: 2 * rays + 1 }, (_, k) => {
    const [a, r] = [(Math.PI * k) / rays, k % 2 ? near : far];
    return where(u + (r * Math.sin(a)) / where.wide, v - (r * Math.cos(a)) / where.long, 0.035);
  });
  const points = [where(u, v, 0.035), ...rim];
  const [a, b, c] = points.map(([x, y, z]) => at(x, y, z)) as [Vector3, Vector3, Vector3];
  const turned = b.sub(a).cross(c.sub(a)).dot(VIEW) < 0;
  const corners = rim.slice(1).flatMap((_, i) => (turned ? [0, i + 2, i + 1] : [0, i + 1, i + 2]));
  const shape = madeOf({ position: points.flat(), uv: points.flatMap(([x, y]) => [x, 0.7 * y]) }, corners);
  shape.computeVertexNormals();
  return smooth(shape);
}

/** One half of a hide's outline, from its neck by its legs to its tail. */
const PELT = [
  [0.13, 1],
  [0.3, 0.82],
  [0.62, 0.93],
  [0.96, 0.86],
  [0.86, 0.62],
  [0.7, 0.2],
  [0.72, -0.3],
  [0.9, -0.66],
  [0.94, -0.92],
  [0.62, -0.9],
  [0.34, -0.8],
  [0.1, -1],
] as const;
/** From its rim inward: how far out, and how light. The rim is raw. */
const TANNED = [
  [1, 2.3],
  [0.88, 2.1],
  [0.84, 0.95],
  [0.5, 1.08],
  [0.02, 0.9],
] as const;

/** A hide that dries in a frame of that half width and height round a point, and the cords that hold it on all sides. */
export function stretched(
  wide: number,
  high: number,
  [x, y, z]: Point,
): { hide: BufferGeometry; cords: BufferGeometry } {
  const outline = [...PELT, ...PELT.map(([u, v]) => [-u, v] as const).reverse()];
  const spot = (u: number, v: number, r = 0.8): Point => [
    x + r * wide * u,
    y + r * high * v,
    z + 0.05 - 0.08 * (1 - r) * high,
  ];
  const ring = [...outline, outline[0]!];
  const rows = TANNED.map(([r]) => ring.map(([u, v]) => spot(u, v, 0.8 * r)));
  const hide = smooth(
    skin(
      rows,
      TANNED.flatMap(([, light]) => ring.map(([u], i) => light * (i % 3 ? 1 : 0.94) * (1 - 0.06 * u))),
    ),
  );
  const cords = outline
    .filter((_, i) => ![1, 4, 10, 13, 19, 22].includes(i))
    .map(([u, v]) => {
      const above = Math.abs(v) > 0.75;
      const end: Point = above
        ? [x + wide * u, y + Math.sign(v) * high, z]
        : [x + Math.sign(u) * wide, y + high * v, z];
      return bough([spot(u, v, 0.77), end], 0.017, 0.017, 3);
    });
  return { hide, cords: together(...cords) };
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

/** Loose hay in a heap: pairs of radius and height, bottom first, and so many single stalks over it. */
export function hay(
  seed: number,
  stalks: number,
  ...courses: readonly (readonly [r: number, y: number])[]
): BufferGeometry {
  const rng = makeRng(seed);
  const heap = turned(11, 0.8, ...courses);
  const { position: p } = heap.attributes;
  for (let i = 0; i < p!.count; i++) {
    const a = Math.atan2(p!.getZ(i), p!.getX(i));
    const out = 1 + 0.06 * Math.sin(3 * a + seed + 2 * p!.getY(i)) + 0.04 * Math.sin(7 * a + 5 * p!.getY(i));
    p!.setXYZ(i, p!.getX(i) * out, p!.getY(i), p!.getZ(i) * out);
  }
  const [position, normal, color]: [number[], number[], number[]] = [[], [], []];
  const last = courses.length - 1;
  const size = Math.min(1, 0.15 + courses[0]![0]);
  for (let k = 0; k < stalks; k++) {
    const t = last * rng() ** 0.9;
    const i = Math.min(last - 1, Math.floor(t));
    const [r, y] = [0, 1].map((axis) => lerp(courses[i]![axis]!, courses[i + 1]![axis]!, t - i)) as [number, number];
    const steep = Math.atan2(courses[i]![0]! - courses[i + 1]![0]!, courses[i + 1]![1]! - courses[i]![1]!);
    const [a, long, lift] = [2.399963 * k, size * (0.24 + 0.3 * rng()), size * (0.05 + 0.07 * rng())];
    const [b, w] = [a + (0.5 * (rng() - 0.5)) / Math.max(0.3, r), 0.02 + 0.02 * rng()];
    const [down, out] = [long * Math.cos(steep), long * Math.max(0.1, Math.sin(steep)) + lift];
    const light = 0.62 + 0.85 * rng();
    const spot = (turn: number, far: number, up: number, aside: number): number[] => [
      far * Math.cos(turn) - aside * Math.sin(turn),
      Math.max(0.02, up),
      far * Math.sin(turn) + aside * Math.cos(turn),
    ];
    position.push(...spot(a, r + 0.03, y, -w), ...spot(a, r + 0.03, y, w), ...spot(b, r + out, y - down, 0));
    for (const tone of [0.9, 0.9, 1.15]) {
      normal.push(0.6 * Math.cos(a), 0.75, 0.6 * Math.sin(a));
      color.push(light * tone, light * tone, light * tone);
    }
  }
  const index = Array.from({ length: 3 * stalks }, (_, i) => i);
  return together(heap, madeOf({ position, normal, color }, index));
}

/**
 * One slope of a thatched roof, falling toward +z from the middle of its ridge: bundles of straw in courses, ragged at the
 * eaves. `size` is a bundle's length.
 */
export function thatchedSlope(seed: number, wide: number, long: number, steep: number, size = 0.32): BufferGeometry {
  const rng = makeRng(seed);
  const [position, normal, uv, color, index]: [number[], number[], number[], number[], number[]] = [[], [], [], [], []];
  const rows = Math.max(2, Math.round(long / size));
  const columns = Math.round(wide / (0.62 * size));
  // The upper courses lie over the lower ones.
  for (let row = 0; row < rows; row++)
    for (let k = 0; k < columns; k++) {
      const [from, to] = [(long * row) / rows, (long * (row + 1.15 + 0.3 * rng())) / rows];
      const x = wide * ((k + 0.5 + 0.3 * (rng() - 0.5)) / columns - 0.5);
      const [w, light] = [(0.62 * wide) / columns, 0.75 + 0.4 * rng()];
      // Each bundle lies a little differently in the light.
      const [c, s] = [Math.cos(steep + 0.5 * (rng() - 0.5)), Math.sin(steep + 0.5 * (rng() - 0.5))];
      const first = position.length / 3;
      for (const [far, side, up, tone] of [
        [from, -w, 0.06, 0.8],
        [from, w, 0.06, 0.8],
        [to, -0.8 * w, 0.28, 1.15],
        [to, 0.8 * w, 0.28, 1.15],
      ] as const) {
        const lift = size * up + 0.1 * size * (rows - row);
        position.push(
          x + side,
          lift * Math.cos(steep) - far * Math.sin(steep),
          far * Math.cos(steep) + lift * Math.sin(steep),
        );
        normal.push(0.3 * Math.sign(side), c, s);
        uv.push(1.7 * (x + side), 0.14 * far);
        color.push(light * tone, light * tone, light * tone);
      }
      index.push(first, first + 2, first + 1, first + 1, first + 2, first + 3);
    }
  return madeOf({ position, normal, uv, color }, index);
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

/** Horns as they grow to one side: an ox's, an aurochs' that reach forward, and a ram's that curl. */
const HORNS = {
  ox: [
    [0.12, 0.14, 0],
    [0.38, 0.14, 0.04],
    [0.6, 0.28, 0.08],
    [0.66, 0.52, 0.06],
  ],
  aurochs: [
    [0.12, 0.15, 0],
    [0.36, 0.3, -0.02],
    [0.46, 0.52, 0.1],
    [0.3, 0.7, 0.26],
  ],
  ram: [
    [0.11, 0.16, 0],
    [0.32, 0.3, -0.06],
    [0.5, 0.14, -0.04],
    [0.46, -0.12, 0.08],
    [0.28, -0.14, 0.2],
    [0.3, 0.02, 0.28],
  ],
} satisfies { [kind: string]: readonly Point[] };

/** Half its outline, from the jaws up: how wide it is there. */
const HEAD = [
  [0.01, -0.5],
  [0.05, -0.49],
  [0.085, -0.4],
  [0.08, -0.28],
  [0.1, -0.14],
  [0.16, -0.05],
  [0.21, 0.03],
  [0.19, 0.12],
  [0.165, 0.2],
  [0.12, 0.24],
  [0.01, 0.25],
] as const;

/** Eyes and nostrils: where they lie, half as wide and as high, and how far they lean inward. */
const SOCKETS = [
  [0.115, 0.03, 0.1, 0.048, 0.062, 0.6],
  [0.026, -0.35, 0.045, 0.016, 0.09, 0.12],
] as const;

/** A dark hollow, as one sees it from afar. */
function socket(x: number, y: number, z: number, wide: number, high: number, lean: number): BufferGeometry {
  const hollow = sphere(1, 7, 5).scale(wide, high, 0.35 * wide);
  const dark = new Float32Array(3 * hollow.getAttribute("position").count).fill(0.13);
  return hollow
    .setAttribute("color", new Float32BufferAttribute(dark, 3))
    .rotateZ(lean * Math.sign(x))
    .rotateY(5.5 * x)
    .translate(x, y, z);
}

/** A skull half a metre long that looks at the camera, with its horns. One of them may be broken. */
export function beastSkull(kind: keyof typeof HORNS = "ox", broken = false): BufferGeometry {
  const horn = (side: number): BufferGeometry => {
    const line: readonly Point[] = HORNS[kind];
    const left = broken && side > 0 ? line.slice(0, 2) : line;
    return bough(
      left.map(([x, y, z]) => [x * side, y, z] as const),
      kind === "ram" ? 0.09 : 0.07,
      left === line ? 0.012 : 0.055,
      5,
    );
  };
  const hollows = SOCKETS.flatMap(([x, y, z, wide, high, lean]) =>
    [-1, 1].map((side) => socket(side * x, y, z, wide, high, lean)),
  );
  // Brows shade the eyes, and bone runs from them down to the jaws.
  const ridges = [-1, 1].flatMap((side) => [
    bough(
      [
        [0.02 * side, 0.13, 0.115],
        [0.1 * side, 0.12, 0.125],
        [0.2 * side, 0.05, 0.055],
      ],
      0.022,
      0.014,
      5,
    ),
    bough(
      [
        [0.19 * side, 0.03, 0.045],
        [0.12 * side, -0.08, 0.075],
        [0.065 * side, -0.24, 0.045],
      ],
      0.026,
      0.014,
      5,
    ),
  ]);
  return smooth(together(turned(10, 2, ...HEAD).scale(1, 1, 0.62), horn(1), horn(-1), ...ridges, ...hollows));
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
    parts.push(bough([from, middle, end], thick, (depth ? 0.6 : 0.3) * thick, depth > 1 ? 6 : 4));
    if (!depth) {
      // It runs out into twigs, none as long as the next.
      for (const side of [-0.5, 0.15, 0.6]) {
        const [far, turn] = [long * (0.45 + 0.6 * rng()), bend + side + wind];
        const tip: Point = [end[0] + far * Math.sin(turn), end[1] + far * Math.cos(turn), end[2] + aside * side];
        parts.push(bough([end, tip], 0.3 * thick, 0.004, 3));
      }
      return;
    }
    const spread = 0.55 + 0.35 * rng();
    grow(end, bend - spread + wind, depth - 1, 0.68 * long, 0.6 * thick);
    grow(end, bend + spread + wind, depth - 1, 0.62 * long, 0.55 * thick);
    if (depth > 1) grow(middle, bend + (rng() < 0.5 ? -1.1 : 1.1), depth - 2, 0.5 * long, 0.4 * thick);
  };
  const r = 0.075 * high;
  grow([0, -0.25, 0], 0.5 * wind, 3, 0.48 * high, r);
  // Its roots go so deep that they hold it on a slope as well.
  for (let k = 0; k < 5; k++) {
    const [a, long] = [(TAU * (k + 0.6 * rng())) / 5, r * (0.8 + 0.5 * rng())];
    const spot = (out: number, up: number): Point => [out * long * Math.cos(a), up * r, out * long * Math.sin(a)];
    parts.push(bough([spot(0.3, 2.4), spot(0.9, 1), spot(1.8, 0.34), spot(2.7, -0.4), spot(3, -2)], 0.6 * r, 0.02, 5));
  }
  return together(...parts);
}

/** A tree without leaves as a thing of that tone: it goes before the hero, though one sees much sky through it. */
export const bareTree = (shape: BufferGeometry, tone: string): Required<Pick<Upright, "pieces" | "bulk">> => ({
  pieces: [[shape, tone]],
  bulk: bulkOf([[shape]], 0, BARE),
});

/** Colours of ice, from the root of a crystal to its tip: the light that falls into it comes out at its edges. */
const ICE: readonly Shade[] = [
  [0.2, 0.46, 0.72],
  [0.45, 0.78, 0.95],
  [1.05, 1.1, 1.05],
];
const ICE_EDGE: readonly Shade[] = [
  [0.5, 0.8, 0.95],
  [0.9, 1.05, 1.05],
  [1.5, 1.3, 1.1],
];

/** One crystal: six faces, each a little lighter or darker, between bright edges. */
function crystal(rng: Rng, r: number, tall: number): BufferGeometry {
  const faces = new FlatFaces();
  const rings = [
    [-0.2, 1.05 * r],
    [0.7 * tall * (0.9 + 0.2 * rng()), r],
    [tall, 0.05 * r],
  ] as const;
  const at = (ring: number, k: number): Spot => {
    const a = (TAU * ((k >> 1) + (k % 2 ? 0.95 : 0.05))) / 6;
    const [y, wide] = rings[ring]!;
    return [wide * Math.cos(a), y, wide * Math.sin(a)];
  };
  for (let k = 0; k < 12; k++) {
    const tone = k % 2 ? 0.84 : 0.62 + 0.5 * rng();
    for (const ring of [0, 1]) {
      const shade = (_: Spot, i: number): Shade => {
        const [red, green, blue] = (k % 2 ? ICE_EDGE : ICE)[ring + (i === 1 || i === 2 ? 1 : 0)]!;
        return [tone * red, tone * green, tone * blue];
      };
      faces.face([at(ring, k), at(ring + 1, k), at(ring + 1, (k + 1) % 12), at(ring, (k + 1) % 12)], shade);
    }
  }
  const shape = faces.done();
  // Light passes through it: no side lies in the dark.
  const normal = shape.getAttribute("normal");
  const out = new Vector3();
  for (let i = 0; i < normal.count; i++) {
    out.fromBufferAttribute(normal, i).multiplyScalar(0.6);
    out.y += 0.8;
    out.normalize();
    normal.setXYZ(i, out.x, out.y, out.z);
  }
  return shape;
}

/** Crystals that grow out of one root, the tallest in the middle. */
export function needles(seed: number, count: number, high: number): BufferGeometry {
  const rng = makeRng(seed);
  return together(
    ...Array.from({ length: count }, (_, k) => {
      const [a, out] = [2.4 * k, k ? 0.2 + 0.09 * k : 0];
      const tall = high * (k ? 0.32 + 0.45 * rng() : 1);
      const r = 0.075 * high * (0.8 + 0.5 * rng()) + 0.04;
      return put(crystal(rng, r, tall), out * Math.cos(a), -0.09 * high, out * Math.sin(a), [
        0.5 * out * Math.sin(a),
        0,
        -0.6 * out * Math.cos(a),
      ]);
    }),
  );
}
