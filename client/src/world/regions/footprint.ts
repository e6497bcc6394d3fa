/** How much ground the foot of a thing covers, as circles: nothing grows through stone. */
import type { BufferGeometry } from "three";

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
function outlineOf({ index, attributes }: BufferGeometry): number[] {
  const position = attributes["position"]!;
  const count = (index ?? position).count;
  const out: number[] = [];
  for (let i = 0; i + 2 < count; i += 3) {
    const corners = [0, 1, 2].map((k) => (index ? index.getX(i + k) : i + k));
    const [from, to]: [number[], number[]] = [[], []];
    corners.forEach((a, k) => {
      const b = corners[(k + 1) % 3]!;
      const [ya, yb] = [position.getY(a) - GROUND, position.getY(b) - GROUND];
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

/** The circles that a shape's foot fills: one for a boulder, a row for a log, none for what stands on thin legs. */
export function footprint(shape: BufferGeometry): Disc[] {
  const line = outlineOf(shape);
  if (!line.length) return [];
  let [x0, x1, z0, z1, area] = [Infinity, -Infinity, Infinity, -Infinity, 0];
  for (let i = 0; i < line.length; i += 4) {
    const [ax, az, bx, bz] = line.slice(i, i + 4) as [number, number, number, number];
    area += (ax * bz - bx * az) / 2;
    x0 = Math.min(x0, ax, bx);
    x1 = Math.max(x1, ax, bx);
    z0 = Math.min(z0, az, bz);
    z1 = Math.max(z1, az, bz);
  }
  const [wide, deep] = [x1 - x0, z1 - z0];
  if (Math.max(wide, deep) > WIDEST || Math.abs(area) < SOLID * wide * deep) return [];
  const r = Math.min(wide, deep) / 2;
  if (!(r > THIN)) return [];
  const more = Math.ceil(Math.max(wide, deep) / (2 * r) - 0.35);
  const [mx, mz] = [(x0 + x1) / 2, (z0 + z1) / 2];
  return Array.from({ length: more }, (_, k): Disc => {
    const along = more > 1 ? (k / (more - 1) - 0.5) * (Math.max(wide, deep) - 2 * r) : 0;
    return wide > deep ? [mx + along, mz, 1.06 * r] : [mx, mz + along, 1.06 * r];
  });
}
