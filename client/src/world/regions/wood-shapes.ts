/**
 * Shapes of wood: trunks, roots, hooks and what hangs from them. They stand on their foot, with y up. Bark is painted in
 * strokes, each face in a colour of its own that lightens or darkens the tone it wears.
 */
import { BufferGeometry, Float32BufferAttribute, Vector3 } from "three";
import { lerp, smoothstep, TAU } from "../../base/numbers";
import { makeRng, type Rng } from "../../base/random";
import type { Bulk } from "../../render/geometry/bulk";
import type { Point } from "./set-shapes";

export type Rgb = readonly [r: number, g: number, b: number];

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
      // The stone's grain, drawn out to fibres; where wood is cut across, they are too fine to be seen.
      if (normals[0]!.y > 0.999) this.uv.push(900 * corner.x, 900 * corner.z);
      else if (this.lying) this.uv.push(0.5 * (corner.y + corner.z), 0.3 * corner.x);
      else this.uv.push(0.9 * (corner.x + corner.z), 0.07 * corner.y);
      this.color.push(...colors[i % colors.length]!);
    });
    this.index.push(first, first + 1, first + 2, first, first + 2, first + 3);
  }

  /**
   * The skin of something round: rings with as many corners each, from its foot up, and a colour for every corner. Its
   * light runs on over all edges, and the grain follows its form.
   */
  skin(rings: readonly (readonly Vector3[])[], painted: (ring: number, k: number, normal: Vector3) => Rgb): void {
    const sides = rings[0]!.length;
    const normals = rings.map((ring) => ring.map(() => at(0, 0, 0)));
    const [u, v] = [at(0, 0, 0), at(0, 0, 0)];
    for (let i = 0; i + 1 < rings.length; i++)
      for (let k = 0; k < sides; k++) {
        const next = (k + 1) % sides;
        u.subVectors(rings[i + 1]![next]!, rings[i]![k]!);
        u.cross(v.subVectors(rings[i + 1]![k]!, rings[i]![next]!));
        for (const ring of [normals[i]!, normals[i + 1]!]) for (const corner of [k, next]) ring[corner]!.add(u);
      }
    const girth = rings.reduce((sum, ring) => sum + ring[0]!.distanceTo(ring[sides >> 1]!), 0) / rings.length;
    const strips = Math.max(1, Math.round(4 * girth));
    const first = this.position.length / 3;
    let along = 0;
    rings.forEach((ring, i) => {
      if (i) along += ring[0]!.distanceTo(rings[i - 1]![0]!);
      for (let k = 0; k <= sides; k++) {
        const corner = ring[k % sides]!;
        const normal = normals[i]![k % sides]!.normalize();
        this.position.push(corner.x, corner.y, corner.z);
        this.normal.push(normal.x, normal.y, normal.z);
        this.uv.push((strips * k) / sides, 0.5 * along);
        this.color.push(...painted(i, k % sides, normal));
        if (!i || k === sides) continue;
        const here = first + i * (sides + 1) + k;
        const below = here - sides - 1;
        this.index.push(below, below + 1, here + 1, below, here + 1, here);
      }
    });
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
  /** How much darker its furrows are than its ridges. */
  deep?: number;
  /** Roots into which its foot runs out. Each takes two or, where it is `fine`, three of the sides. */
  roots?: { count: number; r: number; fine: boolean };
}

/**
 * How a trunk becomes its roots, from the ground up. In the trunk's radii: how far out a root's back runs, how high and
 * how wide it is, and how far out and how high the hollow beside it is.
 */
const FOOT = [
  [5, -0.4, 0.03, 1, -2.6],
  [3.5, 0.1, 0.17, 1.05, -2.5],
  [2.4, 0.46, 0.27, 1.1, -2],
  [1.62, 1.1, 0.32, 1.08, -0.6],
  [1.22, 2.1, 0.32, 1, 1.1],
] as const;
/** Above this, in radii, it is a trunk. */
const FOOT_ENDS = 3;

/** A foot's rings. What lies between two roots goes down before they do, so that each stands free and sinks by itself. */
function footRings(rng: Rng, r: number, count: number, fine: boolean): Vector3[][] {
  const phase = TAU * rng();
  const roots = Array.from(
    { length: count },
    () => [0.75 + 0.5 * rng(), 1.3 * (rng() - 0.5), 0.8 + 0.5 * rng()] as const,
  );
  return (fine ? FOOT : FOOT.filter((_, i) => i % 2 === 0)).map(([out, up, wide, hollow, low]) =>
    roots.flatMap(([long, bend, thick], k) => {
      const far = 1 + long * (out - 1);
      const angle = phase + (TAU * k) / count + (bend * (far - 1)) / 4;
      const half = Math.min(TAU / 6 / count, (wide * thick) / far);
      const spot = (a: number, away: number, y: number): Vector3 =>
        at(r * away * Math.cos(a), r * y, -r * away * Math.sin(a));
      const back = fine
        ? [spot(angle - half, far, up * thick), spot(angle + half, far, up * thick)]
        : [spot(angle, far, up * thick)];
      return [...back, spot(phase + (TAU * (k + 0.5)) / count, hollow, low)];
    }),
  );
}

/** A stem through some points, each with its radius, in furrows of bark. Answers its last ring. */
function stem(
  strokes: Strokes,
  line: readonly Ring[],
  { rng, sides: wanted, mossy: [toward, much], deep = 0.46, roots }: Bark,
): Vector3[] {
  const each = roots?.fine ? 3 : 2;
  const sides = roots ? each * roots.count : wanted;
  const rings = roots ? footRings(rng, roots.r, roots.count, roots.fine) : [];
  // The trunk goes on where its foot ends.
  const [from] = rings.at(-1) ?? [];
  const start = from ? Math.atan2(-from.z, from.x) + (roots!.fine ? TAU / 6 / roots!.count : 0) : 0;
  const furrow = Array.from(
    { length: sides },
    (_, k) => ((roots ? k % each === each - 1 : k % 2) ? 1.1 - deep : 1.1) * (1 + 0.5 * deep * (rng() - 0.5)),
  );
  const phase = TAU * rng();
  const [along, u, v] = [at(0, 0, 0), at(1, 0, 0), at(0, 0, 0)];
  line.forEach(([x, y, z, r], i) => {
    const [a, b] = [line[Math.max(0, i - 1)]!, line[Math.min(line.length - 1, i + 1)]!];
    along.set(b[0] - a[0], b[1] - a[1], b[2] - a[2]).normalize();
    u.addScaledVector(along, -u.dot(along)).normalize();
    v.crossVectors(along, u);
    rings.push(
      Array.from({ length: sides }, (_, k) => {
        const own = roots?.fine ? Math.floor(k / 3) * 3 + [-0.5, 0.5, 1.5][k % 3]! : k;
        const angle = start + (TAU * own) / sides;
        const shift = i && i + 1 < line.length ? 0.3 * r * (rng() - 0.5) : 0;
        return at(x, y, z)
          .addScaledVector(u, r * Math.cos(angle))
          .addScaledVector(v, r * Math.sin(angle))
          .addScaledVector(along, shift);
      }),
    );
  });
  // Moss has grown over some of its furrows. Up there the crowns' shade lies on it: so near the camera it only frames.
  strokes.skin(rings, (ring, k, normal) => {
    const point = rings[ring]![k]!;
    const light = furrow[k]! * (0.92 + 0.16 * rng()) * lerp(1, 0.5, smoothstep(3, 7, point.y));
    const flank = 0.5 + 0.5 * Math.cos(Math.atan2(normal.x, normal.z) - toward);
    const cover = much * (flank * smoothstep(4.5, 0.2, point.y) + 0.85 * Math.max(0, normal.y));
    const moss = smoothstep(0.42, 0.72, cover + 0.4 * patch(point, phase));
    const own = lerp(light, 0.75 + 0.25 * light, moss);
    return [own * lerp(1, MOSS[0], moss), own * lerp(1, MOSS[1], moss), own * lerp(1, MOSS[2], moss)];
  });
  return rings.at(-1)!;
}

/** How far an old trunk has bent aside at a share of its height. */
function bentBy(rng: Rng): (t: number) => readonly [x: number, z: number] {
  const [bx, bz] = [0.9 * (rng() - 0.5), 0.6 * (rng() - 0.5)];
  return (t) => [bx * t * t * 3 * (1 - 0.4 * t), bz * t * t];
}

/** Metres up to which old trunks are drawn. */
const OLD = 13;

/** An old trunk that leaves the picture at its upper edge. It runs out into roots that spread and sink. */
export function oldTrunk(r: number, seed: number, { fine = true, high = OLD } = {}): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const bent = bentBy(rng);
  const heights = fine ? [FOOT_ENDS * r, 3.4, 7, high] : [FOOT_ENDS * r, 4.5, high];
  const line = heights.map((y) => {
    const t = y / high;
    const [x, z] = bent(t);
    return [x, y, z, r * (1.04 - 0.5 * t)] as const;
  });
  const toward = 2.4 * (rng() - 0.5);
  stem(strokes, line, { rng, sides: 0, mossy: [toward, 0.95], roots: { count: 5, r, fine } });
  // Where it is cut off one would look down to the roots and the grass in it: these are its floors, and show their lower
  // side alone.
  for (const y of [0.2, 0.89]) {
    const floor = Array.from({ length: 12 }, (_, k) => {
      const a = (TAU * k) / 12;
      return at(r * Math.cos(a), y, r * Math.sin(a));
    });
    for (const k of [1, 3, 5, 7, 9])
      strokes.quad([floor[0]!, floor[k]!, floor[k + 1]!, floor[k + 2]!], [at(0, -1, 0)], BARE);
  }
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

/** What stands out where wood broke, along `out` from the ring at which it did: long splinters round a dark hollow. */
function splinters(strokes: Strokes, rim: readonly Vector3[], out: Vector3, long: number, rng: Rng): void {
  const heart = at(0, 0, 0).addScaledVector(out, -0.5 * long);
  for (const corner of rim) heart.addScaledVector(corner, 1 / rim.length);
  const normal = at(0, 0, 0);
  rim.forEach((a, k) => {
    const b = rim[(k + 1) % rim.length]!;
    const tip = a.clone().lerp(b, 0.25 + 0.5 * rng());
    normal.subVectors(tip, heart).normalize();
    // The upper side held longest.
    const far = long * (0.25 + 0.75 * rng() ** 2) * (1 + 0.4 * normal.y);
    tip.addScaledVector(out, far);
    normal.addScaledVector(out, 0.5).normalize();
    const light = 0.72 + 0.4 * rng();
    const colors: Rgb[] = [0.34, 0.7, 1, 0.7].map((own) => [own * light, own * light, own * light]);
    // A splinter is seen from within and from without.
    strokes.quad([heart, a, tip, b], [normal], ...colors);
    strokes.quad([heart, b, tip, a], [normal], ...colors);
  });
}

/** The end of a log that broke, to the east or, with `side` −1, to the west: pale wood and long splinters. */
export function brokenEnd([x, y, z]: Point, r: number, side: 1 | -1, seed: number): BufferGeometry {
  const strokes = new Strokes(true);
  const rim = Array.from({ length: 13 }, (_, k) => {
    const a = (TAU * k) / 13;
    return at(x, y + 0.97 * r * Math.sin(a), z + 0.97 * r * Math.cos(a));
  });
  splinters(strokes, rim, at(side, 0, 0), 0.9 * r, makeRng(seed));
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

/** Twigs that rise round the end of a willow's bough, bend outward and hang down, with narrow leaves all along them. */
export function weeping([x, y, z]: Point, reach: number, long: number, seed: number, count = 34): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  for (let k = 0; k < count; k++) {
    const a = 2.399963 * k + 0.4 * rng();
    const far = reach * (0.2 + 0.8 * Math.sqrt((k + 0.5) / count)) * (0.75 + 0.4 * rng());
    const hang = long * (0.4 + 0.8 * rng()) * (0.45 + (0.55 * far) / reach);
    const spot = (out: number, up: number): Vector3 =>
      at(x + out * far * Math.cos(a), y + up, z + out * far * Math.sin(a));
    const light = (0.55 + 0.6 * rng()) * (0.62 + (0.45 * k) / count);
    const line = [
      spot(0, 0),
      spot(0.4, 0.26 * reach),
      spot(0.8, 0.14 * reach),
      spot(1, -0.4 * hang),
      spot(1.02, -hang),
    ];
    strokes.band(line, 0.05, [0.8 * light, 0.7 * light, 0.7 * light], 0.3);
    for (let n = 0; n < 9; n++) {
      const t = 0.9 + (3 * (n + rng())) / 9;
      const [from, to] = [line[Math.floor(t)]!, line[Math.min(4, Math.floor(t) + 1)]!];
      const foot = from.clone().lerp(to, t % 1);
      const turn = a + (n % 2 ? 0.9 : -0.9) + 0.5 * (rng() - 0.5);
      const size = 0.2 + 0.12 * rng();
      const tip = foot.clone().add(at(0.6 * size * Math.cos(turn), -0.75 * size, 0.6 * size * Math.sin(turn)));
      const own = light * (0.8 + 0.45 * rng());
      strokes.band([foot, foot.clone().lerp(tip, 0.45), tip], 0.085, [own, own, 0.85 * own], 0.1);
    }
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

/**
 * Ivy on the `oldTrunk` of radius `r` and the same seed, on the side toward `angle`: trails that wind up close to the bark,
 * of small leaves that overlap and grow smaller toward their tips.
 */
export function ivy(r: number, angle: number, seed: number): BufferGeometry {
  const bent = bentBy(makeRng(seed));
  const rng = makeRng(seed + 1);
  const strokes = new Strokes();
  for (const [start, high, leaves] of [
    [-0.75, 2.3, 60],
    [-0.15, 3.5, 90],
    [0.3, 1.7, 46],
    [0.85, 2.8, 72],
  ] as const)
    for (let k = 0; k < leaves; k++) {
      const t = k / leaves;
      const y = 0.35 + (high - 0.35) * t;
      const a = angle + start + 0.3 * Math.sin(2.6 * y + 5 * start) + (0.5 - 0.3 * t) * (rng() - 0.5);
      const out = at(Math.sin(a), 0.35, Math.cos(a)).normalize();
      const side = at(Math.cos(a), 0, -Math.sin(a));
      const up = at(0, 1, 0).addScaledVector(out, -out.y).normalize();
      const [x, z] = bent(y / OLD);
      const far = r * (1.04 - (0.5 * y) / OLD + 0.5 * Math.exp(-2.8 * y)) + 0.015;
      const middle = at(x + far * Math.sin(a), y, z + far * Math.cos(a));
      const [s, turn] = [(0.062 - 0.026 * t) * (0.8 + 0.4 * rng()), 1.6 * (rng() - 0.5)];
      const spot = (u: number, v: number, lift = 0): Vector3 =>
        middle
          .clone()
          .addScaledVector(side, s * (u * Math.cos(turn) - v * Math.sin(turn)))
          .addScaledVector(up, s * (u * Math.sin(turn) + v * Math.cos(turn)))
          .addScaledVector(out, lift);
      const light = 0.26 + 0.34 * rng();
      strokes.quad(
        [spot(0, -1.1, 0.02), spot(0.8, 0.25), spot(0, 0.6, 0.01), spot(-0.8, 0.25)],
        [out],
        [light, light, 0.9 * light],
      );
    }
  return strokes.done();
}

/** Creepers as thick as an arm that wind up the `oldTrunk` of radius `r` and the same seed, out of the picture. */
export function creepers(r: number, seed: number): BufferGeometry {
  const bent = bentBy(makeRng(seed));
  const rng = makeRng(seed + 2);
  const strokes = new Strokes();
  // They cross on the side that the camera sees.
  for (const [first, thick] of [
    [0, 0.095],
    [2.2, 0.06],
    [4.1, 0.042],
  ] as const) {
    const line = Array.from({ length: 15 }, (_, k): Ring => {
      const y = 0.5 + (0.86 * (OLD - 0.5) * k) / 14;
      const a = 1.25 * Math.sin(0.5 * y + first + seed) + 0.16 * (rng() - 0.5);
      const [x, z] = bent(y / OLD);
      const far = r * (1 - (0.5 * y) / OLD + 0.5 * Math.exp(-2.8 * y)) + 0.45 * thick;
      return [x + far * Math.sin(a), y, z + far * Math.cos(a), thick * (1.1 - (0.05 * k) / 2)];
    });
    stem(strokes, line, { rng, sides: 5, mossy: [0, 0.6], deep: 0.1 });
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
    const heart = spot(0, 0, y + 0.05);
    for (let n = 0; n < 9; n++) {
      const [left, right] = [-1.35 + 0.3 * n, -1.05 + 0.3 * n];
      // Its rim is wavy, and pale where it grows.
      const far = (turn: number): number => wide * (0.95 + 0.05 * Math.cos(5 * turn + k));
      const ring = (out: number, h: number): readonly [Vector3, Vector3] => [
        spot(left, out * far(left), y + h),
        spot(right, out * far(right), y + h),
      ];
      const [inner, rim, below] = [ring(0.62, 0.03), ring(1, -0.03), ring(0.75, -0.1)];
      strokes.quad(
        [...inner, heart, heart],
        [up],
        [0.62, 0.54, 0.46],
        [0.62, 0.54, 0.46],
        [0.4, 0.34, 0.28],
        [0.4, 0.34, 0.28],
      );
      strokes.quad(
        [...rim, inner[1], inner[0]],
        [up],
        [1.45, 1.5, 1.5],
        [1.45, 1.5, 1.5],
        [0.72, 0.62, 0.52],
        [0.72, 0.62, 0.52],
      );
      strokes.quad([...below, rim[1], rim[0]], [at(Math.sin(a + left), 0, Math.cos(a + left))], [0.5, 0.45, 0.4]);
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

/** What of a hook hides who walks behind it: its arm. */
export const hookBulk = (high: number, side = 1): Bulk & { east: number } => ({
  ...{ wide: 0.5 * high, high: 1.05 * high, middle: 0.8 * high, rest: 0 },
  east: 0.42 * side * high,
});

/** A bough that has grown over whoever walks below it, to the east or, with `side` −1, to the west. Roots hold its foot. */
export function hook(high: number, r: number, seed: number, side = 1, fine = true): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const points = arm(high, 0.85 * side * high, 0.5 * (rng() - 0.5));
  const line = points.map(([x, y, z], i) => [x, y, z, r * [1.5, 1, 0.86, 0.74, 0.58, 0.4, 0.1][i]!] as const);
  const trunk = (fine ? rounded(line, 1) : line).filter(([, y]) => y > FOOT_ENDS * r);
  stem(strokes, trunk, { rng, sides: 0, mossy: [0, 1], roots: { count: 4, r: 1.15 * r, fine } });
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

/** What is left of an old tree: a stump that was cut or, `broken`, snapped. Its roots creep over the ground and sink. */
export function rootedStump(high: number, r: number, seed: number, broken: boolean): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const bark = { rng, mossy: [0, 0.9] as const, deep: 0.4 };
  const lean = 0.3 * (rng() - 0.5);
  const trunk: Ring[] = [
    [0, FOOT_ENDS * r, 0, 1.02 * r],
    [lean, high, 0.1, 0.85 * r],
  ];
  const rim = stem(strokes, trunk, { ...bark, sides: 0, roots: { count: 5, r, fine: true } });
  if (broken) splinters(strokes, rim, at(lean, 1, 0).normalize(), 0.9 * r, rng);
  else closed(strokes, rim, [1.3, 1.2, 0.8]);
  for (let k = 0; k < 4; k++) {
    const [angle, long, bend] = [(TAU * (k + 0.6 * rng())) / 4, r * (0.75 + 0.5 * rng()), 1.2 * (rng() - 0.5)];
    const spot = (out: number, up: number, wide: number, turn: number): Ring => {
      const a = angle + bend * turn;
      return [long * out * Math.cos(a), r * up, long * out * Math.sin(a), r * wide];
    };
    const root = [
      spot(1, 1.1, 0.45, 0),
      spot(2.4, 0.22, 0.4, 0.1),
      spot(4, 0.02, 0.32, 0.6),
      spot(5.6, -0.04, 0.24, 0.5),
      spot(7.4, -0.4, 0.12, 0.9),
    ];
    stem(strokes, rounded(root, 1), { ...bark, sides: 6 });
  }
  return strokes.done();
}

/** A trunk that broke in a storm: its top is splinters round a hollow, and one or two boughs are left. */
export function snappedTrunk(high: number, r: number, seed: number, boughs = 2): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const [bx, bz] = [0.18 * high * (rng() - 0.5), 0.18 * high * (rng() - 0.5)];
  const spot = (t: number, wide: number): Ring => [bx * t * t, t * high, bz * t * t, wide * r];
  const first = Math.min(0.5, (FOOT_ENDS * r) / high);
  const line = [spot(first, 1), spot(lerp(first, 0.88, 0.5), 0.84), spot(0.88, 0.68)];
  const bark = { rng, mossy: [0, 0] as const, deep: 0.34 };
  const rim = stem(strokes, line, { ...bark, sides: 0, roots: { count: 4, r, fine: false } });
  splinters(strokes, rim, at(0.1, 1, 0).normalize(), 0.24 * high, rng);
  for (let k = 0; k < boughs; k++)
    branch(strokes, rng, spot(0.45 + 0.25 * k, 0.32), TAU * rng(), 0.6 + 0.5 * rng(), bark);
  return strokes.done();
}

/** A bare bough that leaves its trunk at a point, bends up and forks. */
function branch(
  strokes: Strokes,
  rng: Rng,
  [x, y, z, r]: Ring,
  angle: number,
  long: number,
  bark: Pick<Bark, "mossy" | "deep">,
): void {
  const spot = (turn: number, far: number, up: number, wide: number): Ring => [
    x + long * far * Math.cos(angle + turn),
    y + long * up,
    z - long * far * Math.sin(angle + turn),
    wide * r,
  ];
  const own = { rng, sides: 4, ...bark };
  const [fork, side] = [spot(0.1, 0.62, 0.34, 0.62), rng() < 0.5 ? 1 : -1];
  stem(
    strokes,
    [spot(0, 0, -0.12, 1.2), fork, spot(-0.2 * side, 1.05, 0.5, 0.3), spot(-0.4 * side, 1.35, 0.42, 0.1)],
    own,
  );
  stem(strokes, [fork, spot(0.45 * side, 1.1, 0.12, 0.1)], own);
}

/** A drowned tree that stands on its roots, and has lost its crown: they part from its trunk high up and arch down. */
export function stilted(high: number, r: number, seed: number, fine = true): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const knee = (0.24 + 0.14 * rng()) * high;
  const [bx, bz] = [0.9 * (rng() - 0.5), 0.5 * (rng() - 0.5)];
  const bark = { rng, mossy: [0.3, 0.4] as const };
  const trunk: Ring[] = [
    [0, 0.6 * knee, 0, 0.3 * r],
    [0, 1.1 * knee, 0, 1.15 * r],
    [0.1 * bx, 0.6 * high, 0.1 * bz, 0.95 * r],
    [0.5 * bx, 0.78 * high, 0.5 * bz, 0.78 * r],
    [bx, 0.93 * high, bz, 0.62 * r],
  ];
  const rim = stem(strokes, trunk, { ...bark, sides: fine ? 8 : 5 });
  splinters(strokes, rim, at(0.3 * bx, 1, 0.3 * bz).normalize(), 0.2 * high, rng);
  const legs = (fine ? 6 : 4) + (seed % 2);
  const phase = TAU * rng();
  for (let k = 0; k < legs; k++) {
    const a = phase + (TAU * (k + 0.45 * rng())) / legs;
    const [reach, bend, thick] = [0.24 * high + 0.6 * rng(), 1.6 * (rng() - 0.5), r * (0.75 + 0.5 * rng())];
    const spot = (far: number, y: number, wide: number): Ring => {
      const turned = a + bend * (far / reach) ** 2;
      return [far * Math.cos(turned), y, far * Math.sin(turned), wide * thick];
    };
    const leg = [
      spot(0.5 * r, knee + 0.24 * high, 0.28),
      spot(0.95 * r, knee + 0.03 * high, 0.56),
      spot(0.56 * reach, 0.82 * knee, 0.5),
      spot(0.86 * reach, 0.5 * knee, 0.4),
      spot(reach, 0.12 * knee, 0.34),
      spot(1.12 * reach, -0.5, 0.26),
    ];
    stem(strokes, leg, { ...bark, sides: 4 });
  }
  const arms = fine ? 2 + (seed % 3) : 2;
  for (let k = 0; k < arms; k++) {
    const t = 0.64 + (0.26 * k) / arms;
    const from: Ring = [bx * (t - 0.5), t * high, bz * (t - 0.5), 0.42 * r];
    branch(strokes, rng, from, phase + 2.4 * k, 0.8 + 0.6 * rng(), bark);
  }
  return strokes.done();
}

/** Of a sawn face, from its heart out: how far, and how light. Its rim is bark. */
const SAWN = [
  [0, 0.72],
  [0.45, 0.92],
  [0.84, 0.74],
  [1, 0.34],
] as const;

/** Closes a stem's last ring. */
function closed(strokes: Strokes, rim: readonly Vector3[], heart: Rgb): void {
  const middle = rim.reduce((sum, corner) => sum.addScaledVector(corner, 1 / rim.length), at(0, 0.02, 0));
  const up = [at(0, 1, 0)];
  const wood = SAWN.map(([, light]): Rgb => [light * heart[0], light * heart[1], light * heart[2]]);
  rim.forEach((corner, k) => {
    const next = rim[(k + 1) % rim.length]!;
    const line = (to: Vector3): Vector3[] => SAWN.map(([out]) => middle.clone().lerp(to, out));
    const [a, b] = [line(corner), line(next)];
    for (let i = 1; i < SAWN.length; i++)
      strokes.quad([a[i - 1]!, a[i]!, b[i]!, b[i - 1]!], up, wood[i - 1]!, wood[i]!, wood[i]!, wood[i - 1]!);
  });
}

/** The roots of a trunk of radius `r` alone: they close round whatever stands in them. */
export function rootCollar(
  r: number,
  seed: number,
  moss: number,
  fine = true,
  heart: Rgb = [2.4, 1.9, 1.3],
): BufferGeometry {
  const rng = makeRng(seed);
  const strokes = new Strokes();
  const line = [2.6, FOOT_ENDS].map((y, i) => [0, y * r, 0, (0.95 - 0.35 * i) * r] as const);
  const rim = stem(strokes, line, { rng, sides: 0, mossy: [0, moss], roots: { count: 5, r, fine } });
  // Where the trunk has given way, its heartwood closes them.
  closed(strokes, rim, heart);
  return strokes.done();
}
