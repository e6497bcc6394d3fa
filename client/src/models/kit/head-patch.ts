import { type BufferGeometry, Vector3 } from "three";
import { surface } from "../../render/geometry/surface";
import { type FaceParams, sculptHead } from "./head";

export interface HeadPatch {
  /** How far round the patch reaches on each side of the face, in radians: π is all the way. */
  around: number;
  columns: number;
  rows: number;
  /** Upper and lower edge at an angle from the face, as heights on the unit head (-1 to 1). */
  top: (angle: number) => number;
  bottom: (angle: number) => number;
  /** Thickness over the skin at an angle and a height, `t` running from the upper edge (0) to the lower one (1). */
  out: (angle: number, height: number, t: number) => number;
}

const _p = new Vector3();

/**
 * A second skin on part of a head: hair, a beard, a hood. Its edges run where they are wanted, whatever the head's own
 * grid, and lie on the skin where `out` is 0.
 */
export function headPatch(face: FaceParams, patch: HeadPatch): BufferGeometry {
  const { around, columns, rows, top, bottom, out } = patch;
  const flat: FaceParams = { ...face, nose: 0, socket: 0, lips: 0 };
  const row = columns + 1;
  const position = new Float32Array((rows + 1) * row * 3);
  const uv = new Float32Array((rows + 1) * row * 2);
  const index: number[] = [];
  for (let i = 0; i <= rows; i++) {
    const t = i / rows;
    for (let j = 0; j <= columns; j++) {
      const angle = around * ((2 * j) / columns - 1);
      // Even steps of latitude, not of height: the crown would be one flat lid.
      const high = Math.acos(top(angle));
      const y = Math.cos(high + (Math.acos(bottom(angle)) - high) * t);
      const r = Math.sqrt(Math.max(0, 1 - y * y));
      sculptHead(flat, _p.set(Math.sin(angle) * r, y, Math.cos(angle) * r));
      _p.multiplyScalar(1 + out(angle, y, t)).toArray(position, (i * row + j) * 3);
      uv[(i * row + j) * 2] = j / columns;
      uv[(i * row + j) * 2 + 1] = t;
      if (i === rows || j === columns) continue;
      const a = i * row + j;
      // At the crown the whole upper edge is one point.
      if (y < 1) index.push(a, a + row, a + 1);
      index.push(a + 1, a + row, a + row + 1);
    }
  }
  return surface(position, uv, index);
}
