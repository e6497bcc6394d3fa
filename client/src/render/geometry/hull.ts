import type { BufferGeometry } from "three";
import { surface } from "./surface";

const { PI } = Math;

/** Half the width, the gunwale's height and the keel's of a hull at a place along it, -1 at the stern and 1 at the bow. */
const ribAt = (along: number, width: number, height: number) => ({
  half: (width / 2) * (1 - Math.abs(along) ** 2.6) + 0.02,
  rise: height * (0.72 + 0.42 * along * along),
  keel: 0.5 * height * Math.abs(along) ** 3,
});

/** How steeply the sides climb from the keel, and how soon they are far out. */
const CLIMB = 1.9;
const BELLY = 0.8;

/** Boards across the inside of the same hull at a height: without them a boat that floats is full of water. */
export function hullFloorGeometry(length: number, width: number, height: number, level: number): BufferGeometry {
  const ribs = 12;
  const position: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (let i = 0; i <= ribs; i++) {
    const along = (2 * i) / ribs - 1;
    const { half, rise, keel } = ribAt(along, width, height);
    const side = Math.max(0, (level - keel) / (rise - keel)) ** (1 / CLIMB);
    const z = Math.max(0.01, half) * Math.sin((PI / 2) * Math.min(1, side)) ** BELLY;
    for (const edge of [-z, z]) {
      position.push((along * length) / 2, level, edge);
      uv.push(edge, (along * length) / 4);
    }
    if (i < ribs) index.push(2 * i, 2 * i + 1, 2 * i + 2, 2 * i + 1, 2 * i + 3, 2 * i + 2);
  }
  return surface(position, uv, index);
}

/**
 * The shell of an open boat that lies along x, with an outer and an inner side. It floats or stands on y = 0.
 * `from` and `to` cut it off, 0 being the stern and 1 the bow.
 */
export function hullGeometry(length: number, width: number, height: number, from = 0, to = 1): BufferGeometry {
  const ribs = 10;
  const rows = 5;
  const position: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];
  for (const inside of [0, 1]) {
    for (let i = 0; i <= ribs; i++) {
      const t = from + ((to - from) * i) / ribs;
      const along = 2 * t - 1;
      const { half, rise, keel } = ribAt(along, width, height);
      for (let j = -rows; j <= rows; j++) {
        const side = j / rows;
        const round = Math.sin((PI / 2) * Math.abs(side)) ** BELLY;
        position.push(
          along * (length / 2),
          keel + (rise - keel) * Math.abs(side) ** CLIMB + 0.05 * inside * (1 - Math.abs(side)),
          Math.max(0.01, half - 0.05 * inside) * round * Math.sign(side),
        );
        uv.push((0.5 * side * (width + height)) / 2, (t * length) / 2);
      }
    }
  }
  const row = 2 * rows + 1;
  const shell = (ribs + 1) * row;
  for (let i = 0; i < ribs; i++) {
    for (let j = 0; j < 2 * rows; j++) {
      const a = i * row + j;
      index.push(a, a + row, a + 1, a + 1, a + row, a + row + 1);
      const b = shell + a;
      index.push(b, b + 1, b + row, b + 1, b + row + 1, b + row);
    }
    // The gunwales join both sides.
    for (const j of [0, 2 * rows]) {
      const a = i * row + j;
      const b = shell + a;
      if (j === 0) index.push(a, b, a + row, b, b + row, a + row);
      else index.push(a, a + row, b, b, a + row, b + row);
    }
  }
  return surface(position, uv, index);
}
