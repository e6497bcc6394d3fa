/**
 * Shapes of wood: trunks, roots, hooks and what hangs from them. They stand on their foot, with y up. Bark is painted in
 * strokes, each face in a colour of its own that lightens or darkens the tone it wears.
 */
import { BufferGeometry, Float32BufferAttribute, Vector3 } from "three";
import { lerp, smoothstep, TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import { mergeGeos } from "../../render/geometry/merge";
import { tubeGeometry } from "../../render/geometry/shapes";
import { faceted } from "./uprights";

type Point = readonly [x: number, y: number, z: number];
type Rgb = readonly [r: number, g: number, b: number];

const at = (x: number, y: number, z: number): Vector3 => new Vector3(x, y, z);

/** From a thing to the camera, which looks north and down. */
const EYE = at(0, 0.79, 0.61);

const MOSS: Rgb = [0.84, 1.2, 0.5];
const BARE: Rgb = [1, 1, 1];

/** Faces that bring a colour of their own. */
class Strokes {
  private readonly position: number[] = [];
  private readonly normal: number[] = [];
  private readonly uv: number[] = [];
  private readonly color: number[] = [];
  private readonly index: number[] = [];
  /** Whether it is wood that lies: its fibres run along x. */
  private readonly lying: boolean;

  constructor(lying = false) {
    this.lying = lying;
  }

  /** Corners counter-clockwise, the first two below, each with its normal and its colour. */
  quad(corners: readonly Vector3[], normals: readonly Vector3[], ...colors: readonly Rgb[]): void {
    const first = this.position.length / 3;
    corners.forEach((corner, i) => {
      this.position.push(corner.x, corner.y, corner.z);
      this.normal.push(...normals[i % normals.length]!.toArray());
      // The stone's grain, drawn out to fibres.
      if (this.lying) this.uv.push(0.5 * (corner.y + corner.z), 0.3 * corner.x);
      else this.uv.push(0.9 * (corner.x + corner.z), 0.07 * corner.y);
      this.color.push(...colors[i % colors.length]!);
    });
    this.index.push(first, first + 1, first + 2, first, first + 2, first + 3);
  }

  /** A band that always shows its broad side, and ends in a point. */
  band(line: readonly Vector3[], wide: number, color: Rgb, point = 0.2): void {
    const side = at(0, 0, 0);
    const edges = line.map((here, i) => {
      const next = line[Math.min(i + 1, line.length - 1)]!;
      const last = line[Math.max(i - 1, 0)]!;
      side.subVectors(next, last).cross(EYE).normalize();
      const half = 0.5 * wide * lerp(1, point, i / (line.length - 1));
      return [here.clone().addScaledVector(side, half), here.clone().addScaledVector(side, -half)] as const;
    });
    for (let i = 0; i + 1 < edges.length; i++) {
      const [[a, b], [c, d]] = [edges[i]!, edges[i + 1]!];
      this.quad([b, a, c, d], [EYE], color);
    }
  }

  done(): BufferGeometry {
    const shape = new BufferGeometry();
    shape.setAttribute("position", new Float32BufferAttribute(this.position, 3));
    shape.setAttribute("normal", new Float32BufferAttribute(this.normal, 3));
    shape.setAttribute("uv", new Float32BufferAttribute(this.uv, 2));
    shape.setAttribute("color", new Float32BufferAttribute(this.color, 3));
    return shape.setIndex(this.index);
  }
}

type Ring = readonly [x: number, y: number, z: number, r: number];

/** The same line with `between` more points from each to the next, without corners. */
function rounded(line: readonly Ring[], between: number): Ring[] {
  const found: Ring[] = [];
  for (let i = 0; i + 1 < line.length; i++) {
    const [a, b, c, d] = [line[Math.max(0, i - 1)]!, line[i]!, line[i + 1]!, line[Math.min(line.length - 1, i + 2)]!];
    for (let k = 0; k <= between; k++) {
      const t = k / (between + 1);
      const mixed = b.map((p, n) => {
        const [o, q, s] = [a[n]!, c[n]!, d[n]!];
        return p + 0.5 * t * (q - o + t * (2 * o - 5 * p + 4 * q - s + t * (3 * (p - q) + s - o)));
      });
      found.push(mixed as unknown as Ring);
    }
  }
  return [...found, line[line.length - 1]!];
}

/** Patches as moss grows in them, about half a metre wide: −1 to 1. */
const patch = ({ x, y, z }: Vector3, seed: number): number =>
  Math.sin(5.1 * x + 2.3 * y + seed) * Math.sin(4.3 * z - 3.1 * y + 2 * seed) +
  0.4 * Math.sin(9 * x + 7 * z + 8 * y + seed);

interface Bark {
  rng: Rng;
  sides: number;
  /** The side on which moss climbs, and how much of it there is. */
  mossy: readonly [angle: number, much: number];
  /** Lobes of the foot. */
  lobes?: number;
  /** How much darker its furrows are than its ridges. */
  deep?: number;
}

/** A stem through some points, each with its radius, in furrows of bark. */
function stem(
  strokes: Strokes,
  line: readonly Ring[],
  { rng, sides, mossy: [toward, much], lobes = 0, deep = 0.46 }: Bark,
): void {
  const furrow = Array.from(
    { length: sides },
    (_, k) => (k % 2 ? 1.08 - deep : 1.08) * (1 + 0.6 * deep * (rng() - 0.5)),
  );
  const phase = TAU * rng();
  const [along, u, v] = [at(0, 0, 0), at(1, 0, 0), at(0, 0, 0)];
  const rings = line.map(([x, y, z, r], i) => {
    const [a, b] = [line[Math.max(0, i - 1)]!, line[Math.min(line.length - 1, i + 1)]!];
    along.set(b[0] - a[0], b[1] - a[1], b[2] - a[2]).normalize();
    u.addScaledVector(along, -u.dot(along)).normalize();
    v.crossVectors(along, u);
    return Array.from({ length: sides }, (_, k) => {
      const angle = (TAU * k) / sides;
      const flare = lobes && y < 0.8 ? 1 + 0.42 * smoothstep(0.8, 0, y) * Math.cos(lobes * angle + phase) : 1;
      const out = u.clone().multiplyScalar(Math.cos(angle)).addScaledVector(v, Math.sin(angle));
      const shift = i && i + 1 < line.length ? 0.35 * r * (rng() - 0.5) : 0;
      return {
        out,
        point: at(x, y, z)
          .addScaledVector(out, r * flare)
          .addScaledVector(along, shift),
      };
    });
  });
  /** The colour of a furrow at a corner: moss has grown over some of them. */
  const painted = ({ out, point }: { out: Vector3; point: Vector3 }, light: number): Rgb => {
    const flank = 0.5 + 0.5 * Math.cos(Math.atan2(out.x, out.z) - toward);
    const cover = much * (flank * smoothstep(4.5, 0.2, point.y) + 0.85 * Math.max(0, out.y));
    const moss = smoothstep(0.42, 0.72, cover + 0.4 * patch(point, phase));
    const own = lerp(light, 0.75 + 0.25 * light, moss);
    return [own * lerp(1, MOSS[0], moss), own * lerp(1, MOSS[1], moss), own * lerp(1, MOSS[2], moss)];
  };
  for (let i = 0; i + 1 < rings.length; i++) {
    for (let k = 0; k < sides; k++) {
      const next = (k + 1) % sides;
      const [a, b, c, d] = [rings[i]![k]!, rings[i]![next]!, rings[i + 1]![next]!, rings[i + 1]![k]!];
      const light = furrow[k]! * (0.94 + 0.12 * rng());
      const colors = [a, b, c, d].map((corner, n) => painted(corner, n < 2 ? 0.86 * light : light));
      strokes.quad([a.point, b.point, c.point, d.point], [a.out, b.out, c.out, d.out], ...colors);
    }
  }
}

/** A root that winds over the ground and sinks into it. */
function root(strokes: Strokes, rng: Rng, angle: number, r: number, long: number, sides: number): void {
  const bend = 0.9 * (rng() - 0.5);
  const spot = (far: number, y: number, thick: number) => {
    const a = angle + (bend * far) / long;
    return [far * Math.cos(a), y, far * Math.sin(a), thick] as const;
  };
  const line = [
    spot(0.4 * r, 1.1 * r, 0.5 * r),
    spot(0.34 * long, 0.36 * r, 0.46 * r),
    spot(0.68 * long, 0.1 * r, 0.3 * r),
    spot(long, -0.16, 0.1 * r),
  ];
  stem(strokes, line, { rng, sides, mossy: [0, 0.75] });
}

/** An old trunk that leaves the picture at its upper edge: lobed at its foot, with roots that spread and sink. */
export function oldTrunk(r: number, seed: number, { fine = true, high = 13 } = {}): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const [bx, bz] = [0.9 * (rng() - 0.5), 0.6 * (rng() - 0.5)];
  const heights = fine ? [-0.3, 0.02, 0.38, 0.95, 2, 3.6, 5.8, 8.6, high] : [-0.3, 0.3, 1.4, 5, high];
  const line = heights.map((y) => {
    const t = y / high;
    const thick = r * (1.02 - 0.5 * t + 0.85 * Math.exp(-Math.max(0, y + 0.1) / 0.42));
    return [bx * t * t * 3 * (1 - 0.4 * t), y, bz * t, thick] as const;
  });
  const sides = fine ? 9 : 6;
  const [toward, phase] = [2.4 * (rng() - 0.5), TAU * rng()];
  stem(strokes, line, { rng, sides, mossy: [toward, 0.95], lobes: 5 });
  // Where it is cut off one would look down to the roots and the grass in it: these are its floors, and show their lower
  // side alone.
  for (const [wide, y] of [
    [1.3, 0.2],
    [1.14, 0.74],
  ] as const) {
    const floor = Array.from({ length: 8 }, (_, k) => {
      const a = (TAU * k) / 8;
      return at(wide * r * Math.cos(a), y, wide * r * Math.sin(a));
    });
    for (const k of [1, 3, 5]) strokes.quad([floor[0]!, floor[k]!, floor[k + 1]!, floor[k + 2]!], [at(0, -1, 0)], BARE);
  }
  const roots = fine ? 5 : 3;
  for (let k = 0; k < roots; k++)
    root(strokes, rng, phase + (TAU * (k + 0.5 * rng())) / roots, r, r * (3.2 + 2.4 * rng()), 4);
  return strokes.done();
}

/** A stem along a line of points, with the strokes and the moss of old wood: 0 is bare bark, 1 a green cushion. */
export function limb(
  points: readonly Point[],
  thick: number,
  thin: number,
  seed: number,
  sides = 7,
  moss = 0.9,
): BufferGeometry {
  const last = points.length - 1;
  const [from, to] = [points[0]!, points[last]!];
  const lying = Math.abs(to[0] - from[0]) > 2 * Math.abs(to[1] - from[1]);
  const strokes = new Strokes(lying);
  const line = points.map(([x, y, z], i) => [x, y, z, lerp(thick, thin, i / last)] as const);
  stem(strokes, rounded(line, thick > 0.3 ? 2 : 1), {
    rng: makeRng(seed),
    sides,
    mossy: [0, moss],
    deep: lying ? 0.12 : 0.46,
  });
  return strokes.done();
}

/** The end of a log that broke, to the east or, with `side` −1, to the west: pale wood and long splinters. */
export function brokenEnd([x, y, z]: Point, r: number, side: 1 | -1, seed: number): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes(true);
  const count = 13;
  const rim = Array.from({ length: 2 * count }, (_, k) => {
    const a = (Math.PI * k) / count;
    // The upper side held longest.
    const far = k % 2 ? r * (0.14 + 0.55 * rng() ** 2 + 0.22 * Math.sin(a)) : 0.04 * r;
    const wide = k % 2 ? 0.8 * r : 0.97 * r;
    return at(x + side * far, y + wide * Math.sin(a), z + wide * Math.cos(a));
  });
  const heart = at(x + 0.3 * side * r, y + 0.1 * r, z);
  const out = at(0.75 * side, 0.6, 0.25).normalize();
  for (let k = 0; k < count; k++) {
    const [a, tip, b] = [rim[2 * k]!, rim[2 * k + 1]!, rim[(2 * k + 2) % (2 * count)]!];
    const light = 0.72 + 0.4 * rng();
    const colors: Rgb[] = [0.62, 0.7, 1, 0.7].map((own) => [own * light, own * light, own * light]);
    // A splinter is seen from within and from without.
    strokes.quad([heart, a, tip, b], [out], ...colors);
    strokes.quad([heart, b, tip, a], [out], ...colors);
  }
  return strokes.done();
}

/** Moss, lichen or fine roots that hang from some points, each so long. */
export function strands(
  from: readonly (readonly [...Point, long: number])[],
  seed: number,
  wide = 0.06,
): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  for (const [x, y, z, long] of from)
    for (let k = 0; k < 4; k++) {
      const [dx, dz, l] = [0.34 * (rng() - 0.5), 0.14 * (rng() - 0.5), long * (0.35 + 0.75 * rng())];
      const light = 0.55 + 0.6 * rng();
      const line = [
        at(x + dx, y, z + dz),
        at(x + 1.5 * dx, y - 0.45 * l, z + dz + 0.03),
        at(x + 1.2 * dx, y - l, z + dz),
      ];
      strokes.band(line, wide * (0.7 + 0.6 * rng()), [light, light, light], 0.1);
    }
  return strokes.done();
}

/** Rods that rise from a willow's head, bend outward and hang down: `high` is the head, `reach` how far they stand out. */
export function rods(high: number, reach: number, long: number, seed: number, count = 84): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  for (let k = 0; k < count; k++) {
    const a = 2.399963 * k;
    const far = reach * (0.25 + 0.75 * Math.sqrt((k + 0.5) / count)) * (0.8 + 0.4 * rng());
    const hang = long * (0.45 + 0.85 * rng()) * (0.6 + (0.4 * far) / reach);
    const spot = (out: number, y: number): Vector3 => at(out * far * Math.cos(a), high + y, out * far * Math.sin(a));
    const light = (0.5 + 0.75 * rng() ** 1.5) * (0.32 + (0.8 * k) / count);
    const line = [spot(0.15, 0.05), spot(0.6, 0.36), spot(0.95, 0.1), spot(1.06, -0.5 * hang), spot(1.02, -hang)];
    strokes.band(line, 0.075 * (0.7 + 0.7 * rng()), [light, light, 0.85 * light], 0.3);
  }
  return strokes.done();
}

/** Straw that covers a roof in courses: from its ridge at `high` down to `low`, and out to `reach`. */
export function shaggy(high: number, low: number, reach: number, seed: number): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  for (const [from, to, count] of [
    [0.5, 1.06, 58],
    [0.24, 0.78, 42],
    [0, 0.46, 26],
  ] as const)
    for (let k = 0; k < count; k++) {
      const a = (TAU * (k + 0.7 * rng())) / count;
      const end = to * (0.93 + 0.14 * rng());
      const spot = (t: number, up: number): Vector3 =>
        at(reach * t * Math.cos(a), high + (low - high) * t ** 0.85 + up, reach * t * Math.sin(a));
      const light = 0.78 + 0.3 * rng();
      strokes.band(
        [spot(from, 0.08), spot(0.5 * (from + end), 0.07), spot(end, -0.02)],
        0.15 * reach,
        [light, light, light],
        0.35,
      );
    }
  return strokes.done();
}

/** Lines that are as thin as a hair: a spider's, or a net's. */
export function threads(lines: readonly (readonly [Point, Point])[], wide = 0.022): BufferGeometry {
  const strokes = new Strokes();
  for (const [a, b] of lines) strokes.band([at(...a), at(...b)], wide, BARE, 1);
  return strokes.done();
}

/** Leaves that climb a stem of radius `r` on the side toward `angle`. */
export function ivy(r: number, high: number, angle: number, count: number, seed: number): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  for (let k = 0; k < count; k++) {
    const t = rng() ** 1.6;
    const a = angle + 2.2 * (1 - 0.7 * t) * (rng() - 0.5);
    const out = at(Math.sin(a), 0.35, Math.cos(a)).normalize();
    const side = at(Math.cos(a), 0, -Math.sin(a));
    const up = at(0, 1, 0).addScaledVector(out, -out.y).normalize();
    const far = r * (1.12 + 0.9 * Math.exp(-t * high * 2.2)) + 0.03;
    const middle = at(far * Math.sin(a), 0.05 + t * high, far * Math.cos(a));
    const s = 0.1 + 0.1 * rng();
    const spot = (u: number, v: number): Vector3 =>
      middle
        .clone()
        .addScaledVector(side, s * u)
        .addScaledVector(up, s * v)
        .addScaledVector(out, 0.03 * rng());
    const light = 0.55 + 0.75 * rng();
    strokes.quad([spot(0, -1), spot(0.85, 0.15), spot(0, 0.7), spot(-0.85, 0.15)], [out], [light, light, 0.9 * light]);
  }
  return strokes.done();
}

/** Mushrooms like shelves, one above the other, that look toward `angle` from a stem of radius `r`. */
export function shelves(r: number, from: number, count: number, angle: number, seed: number): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const up = at(0, 1, 0);
  for (let k = 0; k < count; k++) {
    const [a, y, wide] = [angle + 0.9 * (rng() - 0.5), from + 0.24 * k, 0.2 - (0.08 * k) / count + 0.05 * rng()];
    const spot = (turn: number, far: number, h: number): Vector3 =>
      at(0.94 * r * Math.sin(a) + far * Math.sin(a + turn), h, 0.94 * r * Math.cos(a) + far * Math.cos(a + turn));
    for (const turn of [-1.2, -0.4, 0.4]) {
      const [left, right] = [turn, turn + 0.8];
      const rim = [spot(left, wide, y - 0.05), spot(right, wide, y - 0.05)] as const;
      const heart = spot(0, 0, y + 0.04);
      strokes.quad(
        [rim[0], rim[1], heart, heart],
        [up],
        [1.2, 1.15, 1.1],
        [1.2, 1.15, 1.1],
        [0.8, 0.8, 0.8],
        [0.8, 0.8, 0.8],
      );
      const out = at(Math.sin(a + turn), 0, Math.cos(a + turn));
      strokes.quad(
        [spot(left, 0.8 * wide, y - 0.14), spot(right, 0.8 * wide, y - 0.14), rim[1], rim[0]],
        [out],
        [0.5, 0.45, 0.4],
      );
    }
  }
  return strokes.done();
}

/** The arm of a hook: from its foot up, over to the east or the west, and down again. */
const arm = (high: number, wide: number, sway: number): Point[] => [
  [0, -0.35, 0],
  [-0.1 * wide, 0.28 * high, 0.1 * sway],
  [-0.12 * wide, 0.62 * high, sway],
  [0.12 * wide, 0.9 * high, 1.1 * sway],
  [0.5 * wide, high, 0.8 * sway],
  [0.86 * wide, 0.86 * high, 0.3 * sway],
  [wide, 0.62 * high, 0],
];

/** A bough that has grown over whoever walks below it, to the east or, with `side` −1, to the west. Roots hold its foot. */
export function hook(high: number, r: number, seed: number, side = 1, fine = true): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const points = arm(high, 0.85 * side * high, 0.5 * (rng() - 0.5));
  const line = points.map(([x, y, z], i) => [x, y, z, r * [1.5, 1, 0.86, 0.74, 0.58, 0.4, 0.1][i]!] as const);
  stem(strokes, fine ? rounded(line, 1) : line, { rng, sides: fine ? 7 : 5, mossy: [0, 1] });
  const phase = TAU * rng();
  for (let k = 0; k < 4; k++) root(strokes, rng, phase + (TAU * k) / 4, r, (3.4 + 1.6 * rng()) * r, 4);
  return strokes.done();
}

/** What hangs from the arm of the `hook` of the same height, seed and side. */
export function hookStrands(high: number, seed: number, side = 1, long = 0.3): BufferGeometry {
  const rng = makeRng(seed);
  const points = arm(high, 0.85 * side * high, 0.5 * (rng() - 0.5));
  return strands(
    [2.7, 3.3, 3.8, 4.3, 4.8, 5.4].map((t) => {
      const [a, b] = [points[Math.floor(t)]!, points[Math.ceil(t)]!];
      const u = t % 1;
      return [
        lerp(a[0], b[0], u),
        lerp(a[1], b[1], u),
        lerp(a[2], b[2], u),
        long * high * (0.6 + 0.7 * rng()),
      ] as const;
    }),
    seed,
  );
}

/** A root that leaves the earth and comes back to it, and a thinner one beside it: one walks past. */
export function rootArch(wide: number, high: number, r: number, seed = 5): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const arc = (size: number, side: number, thick: number): void => {
    const line = Array.from({ length: 8 }, (_, i) => {
      const a = (Math.PI * i) / 7;
      const [x, y] = [-0.5 * wide * size * Math.cos(a), high * size * Math.sin(a) ** 0.8 - 0.22];
      return [x, y + 0.08 * rng(), side + 0.25 * Math.sin(2 * a), thick * (1.25 - 0.5 * Math.sin(a))] as const;
    });
    stem(strokes, line, { rng, sides: 7, mossy: [0, 1] });
  };
  arc(1, 0, r);
  arc(0.6, 0.42, 0.55 * r);
  return strokes.done();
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

/** A drowned tree that stands on its roots, and has lost its crown. */
export function stilted(high: number, r: number, seed: number, fine = true): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const knee = 0.4 * high;
  const [bx, bz] = [0.5 * (rng() - 0.5), 0.4 * (rng() - 0.5)];
  const sides = fine ? 8 : 5;
  const trunk = [
    [0, knee - 0.25, 0, 1.25 * r],
    [0, knee + 0.2, 0, 1.05 * r],
    [0.5 * bx, 0.7 * high, 0.5 * bz, 0.8 * r],
    [bx, 0.95 * high, bz, 0.5 * r],
    [bx + 0.1, high, bz, 0.06],
  ] as const;
  stem(strokes, trunk, { rng, sides, mossy: [0.3, 0.7] });
  const legs = fine ? 6 : 4;
  for (let k = 0; k < legs; k++) {
    const a = (TAU * (k + 0.5 * rng())) / legs;
    const [c, s, reach] = [Math.cos(a), Math.sin(a), 0.3 * high + 0.35 * rng()];
    const leg = [
      [0.1 * c, knee + 0.1, 0.1 * s, 0.55 * r],
      [0.5 * reach * c, 0.72 * knee, 0.5 * reach * s, 0.42 * r],
      [0.85 * reach * c, 0.3 * knee, 0.85 * reach * s, 0.34 * r],
      [reach * c, -0.5, reach * s, 0.26 * r],
    ] as const;
    stem(strokes, leg, { rng, sides: 5, mossy: [0, 0.7] });
  }
  return strokes.done();
}
