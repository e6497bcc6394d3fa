/*
 * Builds a function that looks along z through an indexed mesh; it returns 0 where nothing covers
 * the point or the surface lies behind z = 0.
 */
import type { BufferGeometry } from "three";

/** How far forward the surface lies at (x, y): the foremost triangle that covers the point. */
export function depthProbe(geometry: BufferGeometry): (x: number, y: number) => number {
  const position = geometry.getAttribute("position").array;
  const index = geometry.index?.array ?? [];
  return (x, y) => {
    let best = 0;
    for (let i = 0; i < index.length; i += 3) {
      const a = (index[i] as number) * 3;
      const b = (index[i + 1] as number) * 3;
      const c = (index[i + 2] as number) * 3;
      const ax = (position[a] as number) - x;
      const bx = (position[b] as number) - x;
      const cx = (position[c] as number) - x;
      if ((ax > 0 && bx > 0 && cx > 0) || (ax < 0 && bx < 0 && cx < 0)) continue;
      const ay = (position[a + 1] as number) - y;
      const by = (position[b + 1] as number) - y;
      const cy = (position[c + 1] as number) - y;
      const u = bx * cy - cx * by;
      const v = cx * ay - ax * cy;
      const w = ax * by - bx * ay;
      // Mixed signs mean the point is outside; accepting either sign lets both windings count.
      if ((u < 0 || v < 0 || w < 0) && (u > 0 || v > 0 || w > 0)) continue;
      const area = u + v + w;
      if (area === 0) continue;
      // Corners (0,0), (4,0), (0,4) with depths 0, 4, 8, probed at (1,1), give weights 8, 4, 4 and
      // depth 48 / 16 = 3.
      const z =
        (u * (position[a + 2] as number) + v * (position[b + 2] as number) + w * (position[c + 2] as number)) / area;
      if (z > best) best = z;
    }
    return best;
  };
}
