/** Layered stone that wind and water have worn: hard beds jut out, soft ones have gone, and nothing has an edge left. */
import { BufferGeometry, Float32BufferAttribute, Vector3 } from "three";
import { lerp, smoothstep, TAU } from "../../base/numbers";
import { makeRng } from "../../base/random";
import { painted } from "./surface";

/** One bed, from below: its height, how far it reaches, and its colours as factors. */
export interface Bed {
  high: number;
  r: number;
  color: readonly [r: number, g: number, b: number];
  /** How far it has slid off the one below. */
  slid?: readonly [x: number, z: number];
}

export interface Strata {
  seed: number;
  /** Sides round it. */
  sides?: number;
  /** Seen from far away: a bed has no edges of its own. */
  plain?: boolean;
  /** Where its foot is. */
  from?: number;
  /** How far weather has rounded it: from 0, freshly broken, to 1. */
  worn?: number;
  /** What lies on its ledges hides the beds' colours. */
  dusted?: boolean;
  /** Where one of its sides looks: it stands on that, and not on a corner. */
  facing?: number;
  /** The share of a side that its corners may have lost, much the same in all beds: 0 where they are whole. */
  broken?: number;
  /** Colour of the sand that lies on its back, away from the edges. */
  sand?: Bed["color"];
  /** How much wider the lowest bed stands in the ground than at its shoulder. */
  spread?: number;
}

/** Metres of stone that one repeat of the picture covers. */
const TILE = 2.2;

/** Rings of a bed: how high, how wide, how light. It is undercut, stands upright, and its shoulder catches the light. */
const profile = (worn: number) =>
  [
    [0, 1 - 0.08 * worn, 0.55],
    [0.04 + 0.16 * worn, 1, 0.86],
    [0.95 - 0.15 * worn, 1 - 0.015 * worn, 1],
    [1, 0.965 - 0.055 * worn, 1.26],
  ] as const;
const PLAIN_PROFILE = [
  [0, 0.95, 0.7],
  [0.95, 1, 1.1],
] as const;

interface Ring {
  y: number;
  r: number;
  light: number;
  bed: number;
}

/** Where each bed lies. They have broken along the same upright planes, each a little farther in or out. */
function lay(beds: readonly Bed[], how: Strata) {
  const { seed, sides = 7, plain, from = -0.4, worn = 1, spread = 0.22, broken = 0, facing } = how;
  const rng = makeRng(seed);
  const breaks = makeRng(seed + 1);
  const cracked = Array.from({ length: sides }, () => broken * breaks() ** 2);
  const walls = Array.from({ length: sides }, (_, k) => {
    const aside = 0.6 * (rng() - 0.5);
    return (TAU * (k + (k || facing === undefined ? aside : 0))) / sides + (facing ?? 0);
  });
  const base = walls.map(() => 0.8 + 0.24 * rng());
  const rings: Ring[] = [];
  let y = from;
  let [x, z] = [0, 0];
  /** Of each bed: where its middle is, how it tilts, and two corners of each of its sides. */
  const cut = beds.map(({ high, r, slid }, bed) => {
    x += slid?.[0] ?? 0;
    z += slid?.[1] ?? 0;
    const edges = plain ? PLAIN_PROFILE : profile(worn);
    // The lowest stands in the ground: nobody sees where it is undercut.
    for (const [up, wide, light] of bed || plain ? edges : edges.filter((_, i) => i !== 1)) {
      const foot = bed ? 1 : 1 + spread * (1 - up);
      rings.push({ y: y + up * high, r: foot * wide * r, light, bed });
    }
    y += high;
    const far = base.map((one) => one * (0.93 + 0.14 * rng()));
    const corners = walls.map((a, i) => {
      const next = (i + 1) % sides;
      const b = walls[next]! + (next ? 0 : TAU);
      const wide = Math.sin(b - a);
      return [
        (far[i]! * Math.sin(b) - far[next]! * Math.sin(a)) / wide,
        (far[next]! * Math.cos(a) - far[i]! * Math.cos(b)) / wide,
      ] as const;
    });
    const lost = cracked.map((share) => 0.04 + 0.11 * worn + share * (0.8 + 0.3 * breaks()));
    const outline = walls.flatMap((_, i) => {
      const before = (i + sides - 1) % sides;
      const [a, b] = [corners[before]!, corners[i]!];
      return [lost[before]!, 1 - lost[i]!].map((t) => [a[0] + t * (b[0] - a[0]), a[1] + t * (b[1] - a[1])] as const);
    });
    return { x, z, tilt: [0.12 * (rng() - 0.5), 0.12 * (rng() - 0.5)] as const, outline };
  });
  const at = ({ y, r, bed }: Ring, k: number): Vector3 => {
    const { x, z, tilt, outline } = cut[bed]!;
    const [px, pz] = outline[k % outline.length]!;
    return new Vector3(x + r * px, y + r * (tilt[0] * px + tilt[1] * pz), z + r * pz);
  };
  return { rng, sides, walls, rings, cut, at };
}

/** A stack of beds round the y axis. */
export function strata(beds: readonly Bed[], how: Strata): BufferGeometry {
  const { rng, sides, walls, rings, cut, at } = lay(beds, how);
  const position: number[] = [];
  const normal: number[] = [];
  const uv: number[] = [];
  const color: number[] = [];
  const index: number[] = [];
  const put = (p: Vector3, n: Vector3, u: number, v: number, light: number, tone: Bed["color"]): void => {
    position.push(p.x, p.y, p.z);
    normal.push(n.x, n.y, n.z);
    uv.push(u, v);
    const bare = how.dusted ? 1 - smoothstep(0.3, 0.75, n.y) : 1;
    color.push(...tone.map((one) => light * lerp(1, one, bare)), 1);
  };
  // The picture runs along the profile, or it would be drawn out on each ledge.
  const round = 2 * sides;
  const along = Array.from({ length: round + 1 }, () => 0);
  // All rings of a bed share one measure round the stone: with one each, the grain would run askew over its face. Where
  // ledges are no faces of their own, all beds do.
  const mean = rings.reduce((sum, { r }) => sum + r, 0) / rings.length;
  const measures = beds.map((_, bed) => {
    const girth = rings
      .filter((ring) => how.dusted || ring.bed === bed)
      .reduce((best, ring) => (Math.abs(ring.r - mean) < Math.abs(best.r - mean) ? ring : best));
    const across = [0];
    for (let k = 0; k < round; k++) across.push(across[k]! + at(girth, k).distanceTo(at(girth, k + 1)));
    return across;
  });
  const tones = walls.map(() => 0.92 + 0.16 * rng());
  const up = new Vector3(0, 1, 0);
  const row = round + 1;
  const join = (lower: number, upper: number): void => {
    for (let k = 0; k < round; k++)
      index.push(lower + k, upper + k, lower + k + 1, lower + k + 1, upper + k, upper + k + 1);
  };
  /** The first corner of the ring before. */
  let before = 0;
  rings.forEach((ring, i) => {
    const [below, above] = [rings[i - 1] ?? ring, rings[i + 1] ?? ring];
    // What juts out of a bare stone is flat, as light as its bed, and darkest at the foot of the next one; the picture lies
    // flat on it. Shaded all over, it would look like a cushion.
    const ledge = !how.dusted && below.bed < ring.bed && ring.r < below.r;
    const first = position.length / 3;
    if (ledge) {
      for (const [edge, light] of [
        [below, 1.2],
        [ring, 0.8],
      ] as const)
        for (let k = 0; k <= round; k++) {
          const p = at(edge, k);
          put(p, up, p.x / TILE, p.z / TILE, light, beds[below.bed]!.color);
        }
      join(first, first + row);
    }
    const own = position.length / 3;
    const under = ledge ? ring : below;
    for (let k = 0; k <= round; k++) {
      const p = at(ring, k);
      if (i) along[k]! += p.distanceTo(at(below, k));
      const a = walls[(k >> 1) % sides]!;
      const rise = above.y - under.y;
      const n = new Vector3(rise * Math.cos(a), under.r - above.r, rise * Math.sin(a)).normalize();
      put(
        p,
        n,
        measures[ring.bed]![k]! / TILE,
        along[k]! / TILE,
        ring.light * tones[(k >> 1) % sides]!,
        beds[ring.bed]!.color,
      );
    }
    if (i && !ledge) join(before, own);
    before = own;
  });
  // Its back, seen from above: the picture lies flat on it.
  const last = rings.at(-1)!;
  const own = beds.at(-1)!.color;
  const { sand = own } = how;
  const middle = new Vector3(cut.at(-1)!.x, last.y + 0.04 * last.r, cut.at(-1)!.z);
  const lie = (p: Vector3, light: number, tone: Bed["color"]): void => put(p, up, p.x / TILE, p.z / TILE, light, tone);
  let rim = position.length / 3;
  for (let k = 0; k <= round; k++) lie(at(last, k), 1.06, own);
  if (how.sand) {
    const reach = Array.from({ length: round }, () => 0.6 + 0.28 * rng());
    for (let k = 0; k <= round; k++) lie(at(last, k).lerp(middle, 1 - reach[k % round]!), 0.92, sand);
    join(rim, rim + row);
    rim += row;
  }
  const heart = position.length / 3;
  for (let k = 0; k < round; k++) index.push(heart, rim + k + 1, rim + k);
  lie(middle, 0.78, sand);
  return painted(position, normal, uv, color, index);
}

/** Rings of a cushion of snow: how high, how wide, and how far its surface has turned up there. */
const CUSHION = [
  [0, 0.95, -0.2],
  [0.34, 1.03, 0.1],
  [0.66, 0.95, 0.5],
  [0.9, 0.7, 0.85],
  [1, 0.36, 0.97],
] as const;

/** The wind comes from there. */
const [WIND_X, WIND_Z] = [-0.83, -0.55];

/**
 * Snow that lies on the back of the `strata` of the same beds: thin where the wind strikes it, thick behind, and with a torn
 * rim that leaves stone bare.
 */
export function snowOn(beds: readonly Bed[], how: Strata, high: number): BufferGeometry {
  const { sides, rings, cut, at } = lay(beds, how);
  const last = rings.at(-1)!;
  const { x, z } = cut.at(-1)!;
  const position: number[] = [];
  const normal: number[] = [];
  const color: number[] = [];
  const index: number[] = [];
  const round = 2 * sides;
  const rim = Array.from({ length: round }, (_, k) => {
    const a = (TAU * k) / round + how.seed;
    return 0.92 + 0.07 * Math.sin(2 * a) + 0.07 * Math.sin(3 * a + 1);
  });
  const cushion = how.plain ? CUSHION.filter((_, i) => i % 2 === 0) : CUSHION;
  cushion.forEach(([up, wide, turned], i) => {
    for (let k = 0; k < round; k++) {
      const p = at(last, k);
      const out = new Vector3(p.x - x, 0, p.z - z).normalize();
      const next = at(last, k + 1);
      // Snow has no corners: each point lies between its neighbours.
      p.add(at(last, k + round - 1))
        .add(next)
        .divideScalar(3);
      const far = wide * rim[k]!;
      // Behind the wind it lies higher, and in waves that run across it.
      const lee = -(out.x * WIND_X + out.z * WIND_Z);
      const wave = Math.sin(5.5 * far * (lee + 0.4 * out.x) * last.r + how.seed);
      position.push(
        x + far * (p.x - x),
        p.y - 0.03 + up * high * (0.86 + 0.22 * lee + 0.12 * wave),
        z + far * (p.z - z),
      );
      const flat = Math.sqrt(1 - turned * turned);
      normal.push(flat * out.x, turned, flat * out.z);
      const shade = 0.9 - 0.1 * lee * far + 0.1 * wave;
      color.push(0.96 * shade, shade, 0.5 + 0.5 * shade);
      if (!i) continue;
      const [a, b] = [(i - 1) * round, i * round];
      const other = (k + 1) % round;
      index.push(a + k, b + k, a + other, a + other, b + k, b + other);
    }
  });
  const middle = position.length / 3;
  position.push(x, last.y + 1.02 * high, z);
  normal.push(0, 1, 0);
  color.push(0.94, 0.96, 1);
  for (let k = 0; k < round; k++) index.push(middle, middle - round + ((k + 1) % round), middle - round + k);
  const shape = new BufferGeometry();
  shape.setAttribute("position", new Float32BufferAttribute(position, 3));
  shape.setAttribute("normal", new Float32BufferAttribute(normal, 3));
  shape.setAttribute("color", new Float32BufferAttribute(color, 3));
  // Read from so far away, the stone's picture is its mean colour.
  const uv = position.flatMap((one, i) => (i % 3 ? [] : [900 * one, 900 * position[i + 2]!]));
  return shape.setAttribute("uv", new Float32BufferAttribute(uv, 2)).setIndex(index);
}
