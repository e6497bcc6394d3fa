/** How much ground the foot of a thing covers, as circles: nothing grows through stone. */
import type { BufferGeometry } from "three";
import { lerp } from "../../base/numbers";

export type Disc = readonly [x: number, z: number, r: number];

/** Things stand a little in the ground: so high above their own foot it is cut off. */
const GROUND = 0.16;
/** Share of its box that a solid foot fills. A round one fills 0.79; several posts hardly any. */
const SOLID = 0.5;
/** Wider than that it is a floor, or a hill. */
const WIDEST = 12;

/** What is thinner crushes nothing. */
const THIN = 0.1;

/** The line in which a closed shape leaves the ground, as single pieces that run round it: x0, z0, x1, z1. */
function outlineOf({ index, attributes }: BufferGeometry, ground = GROUND): number[] {
  const position = attributes["position"]!;
  const count = (index ?? position).count;
  const out: number[] = [];
  for (let i = 0; i + 2 < count; i += 3) {
    const corners = [0, 1, 2].map((k) => (index ? index.getX(i + k) : i + k));
    const [from, to]: [number[], number[]] = [[], []];
    corners.forEach((a, k) => {
      const b = corners[(k + 1) % 3]!;
      const [ya, yb] = [position.getY(a) - ground, position.getY(b) - ground];
      if (ya < 0 === yb < 0) return;
      const t = ya / (ya - yb);
      const x = position.getX(a) + t * (position.getX(b) - position.getX(a));
      const z = position.getZ(a) + t * (position.getZ(b) - position.getZ(a));
      (ya < 0 ? from : to).push(x, z);
    });
    if (from.length === 2 && to.length === 2) out.push(...from, ...to);
  }
  return out;
}

/** The box round an outline, and the area in it. */
function boundsOf(line: readonly number[]): readonly [x0: number, x1: number, z0: number, z1: number, area: number] {
  let [x0, x1, z0, z1, area] = [Infinity, -Infinity, Infinity, -Infinity, 0];
  for (let i = 0; i < line.length; i += 4) {
    const [ax, az, bx, bz] = line.slice(i, i + 4) as [number, number, number, number];
    area += (ax * bz - bx * az) / 2;
    x0 = Math.min(x0, ax, bx);
    x1 = Math.max(x1, ax, bx);
    z0 = Math.min(z0, az, bz);
    z1 = Math.max(z1, az, bz);
  }
  return [x0, x1, z0, z1, area];
}

/** The circles that a shape's foot fills: one for a boulder, a row for a log, none for what stands on thin legs. */
export function footprint(shape: BufferGeometry): Disc[] {
  const line = outlineOf(shape);
  if (!line.length) return [];
  const [x0, x1, z0, z1, area] = boundsOf(line);
  const [wide, deep] = [x1 - x0, z1 - z0];
  if (Math.max(wide, deep) > WIDEST || Math.abs(area) < SOLID * wide * deep) return [];
  return Math.min(wide, deep) / 2 > THIN ? inRow(x0, x1, z0, z1, 1.06) : [];
}

/** So high is the belly of what lies there: a log touches the ground in a line, and shades more of it. */
const BELLY = 0.36;
/** Share of the ground along it that a log covers at least, also where its ends are open. */
const FILLED = 0.3;
/** Metres from one circle to the next under what is long. */
const NEXT = 0.7;

/** The circles that lie in a shape's shade. Under what is long they follow its bends. */
export function shadedBy(shape: BufferGeometry): Disc[] {
  const line = outlineOf(shape, BELLY);
  const [x0, x1, z0, z1, area] = boundsOf(line);
  const [wide, deep] = [x1 - x0, z1 - z0];
  const long = Math.max(wide, deep);
  if (!line.length || long > WIDEST || long < 1.3 * Math.min(wide, deep)) return footprint(shape);
  const [first, along] = wide > deep ? [x0, 0] : [z0, 1];
  const step = long / Math.ceil(long / NEXT);
  const pieces = new Map<number, readonly [from: number, to: number]>();
  for (let i = 0; i < line.length; i += 4) {
    const [from, to] = [line[i + along]!, line[i + 2 + along]!];
    const [aside, besides] = [line[i + 1 - along]!, line[i + 3 - along]!];
    const parts = Math.ceil((2 * Math.abs(to - from)) / step) || 1;
    for (let n = 0; n <= parts; n++) {
      const k = Math.min(Math.round(long / step) - 1, Math.floor((lerp(from, to, n / parts) - first) / step));
      const [at, [least, most]] = [lerp(aside, besides, n / parts), pieces.get(k) ?? [Infinity, -Infinity]];
      pieces.set(k, [Math.min(least, at), Math.max(most, at)]);
    }
  }
  const room = [...pieces.values()].reduce((sum, [from, to]) => sum + step * (to - from), 0);
  // There is nothing between posts.
  if (Math.abs(area) < FILLED * room) return footprint(shape);
  return [...pieces].map(([k, [from, to]]): Disc => {
    const [on, aside, r] = [first + (k + 0.5) * step, (from + to) / 2, Math.max(THIN, (to - from) / 2)];
    return along ? [aside, on, r] : [on, aside, r];
  });
}

/** A row of circles along a rectangle. */
function inRow(x0: number, x1: number, z0: number, z1: number, share = 1): Disc[] {
  const [wide, deep] = [x1 - x0, z1 - z0];
  const r = Math.min(wide, deep) / 2;
  const more = Math.max(1, Math.ceil(Math.max(wide, deep) / (2 * r) - 0.35));
  const [mx, mz] = [(x0 + x1) / 2, (z0 + z1) / 2];
  return Array.from({ length: more }, (_, k): Disc => {
    const along = more > 1 ? (k / (more - 1) - 0.5) * (Math.max(wide, deep) - 2 * r) : 0;
    return wide > deep ? [mx + along, mz, share * r] : [mx, mz + along, share * r];
  });
}

/** Where the stems of a thing leave the ground, or water so high over its foot, each by itself: legs, roots, posts. */
export function stemsOf(shape: BufferGeometry, ground?: number): Disc[] {
  const line = outlineOf(shape, ground);
  const stems: number[][] = [];
  for (let i = 0; i < line.length; i += 4) {
    const piece = line.slice(i, i + 4);
    const touches = (stem: readonly number[]): boolean =>
      stem.some(
        (x, k) => k % 2 === 0 && piece.some((px, n) => n % 2 === 0 && near(x - px, stem[k + 1]! - piece[n + 1]!)),
      );
    const joined = stems.filter(touches);
    for (const stem of joined) stems.splice(stems.indexOf(stem), 1);
    stems.push([...joined.flat(), ...piece]);
  }
  return stems.flatMap((stem) => {
    const [x0, x1, z0, z1, area] = boundsOf(stem);
    const [wide, deep] = [x1 - x0, z1 - z0];
    if (Math.min(wide, deep) < 0.04) return [];
    // Roots run out from it like a star.
    if (Math.abs(area) < SOLID * wide * deep)
      return [[(x0 + x1) / 2, (z0 + z1) / 2, Math.sqrt(Math.abs(area) / Math.PI)]];
    return inRow(x0, x1, z0, z1);
  });
}

const near = (dx: number, dz: number): boolean => Math.abs(dx) + Math.abs(dz) < 1e-3;

/** What is higher than that hangs over other things, and what is lower is worn earth: metres. */
const [EARTH, HEAD] = [0.12, 1.5];
/** Half the depth of what is as thin as a fence, metres. */
const FENCE = 0.3;

/** The ground that a thing takes up with all its parts, whether it lies there or stands on thin legs. */
export function groundUnder(shapes: readonly BufferGeometry[]): Disc[] {
  let [x0, x1, z0, z1] = [Infinity, -Infinity, Infinity, -Infinity];
  for (const shape of shapes) {
    const position = shape.getAttribute("position");
    for (let i = 0; i < position.count; i++) {
      if (position.getY(i) < EARTH || position.getY(i) > HEAD) continue;
      x0 = Math.min(x0, position.getX(i));
      x1 = Math.max(x1, position.getX(i));
      z0 = Math.min(z0, position.getZ(i));
      z1 = Math.max(z1, position.getZ(i));
    }
  }
  if (x0 > x1) return [];
  const more = (from: number, to: number): number => Math.max(0, FENCE - (to - from) / 2);
  const [mx, mz] = [more(x0, x1), more(z0, z1)];
  return inRow(x0 - mx, x1 + mx, z0 - mz, z1 + mz);
}
