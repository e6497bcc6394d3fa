import type { BufferAttribute, BufferGeometry } from "three";
import { smoothstep as ramp } from "../../base/numbers";
import { type FaceParams, headGeometry } from "./head";
import { weldSeam } from "./loft";

export interface CapOptions {
  brow?: number;
  /** Height of the brim over the brow and at the nape, in head radii. */
  front?: number;
  back?: number;
  /** Stretch in height. */
  sy?: number;
  segments?: readonly [width: number, height: number];
}

/** A shell over a head of the same params: hair, a cap, a helmet's bowl. */
export function skullCapGeometry(
  params: FaceParams,
  size: number,
  thetaLength: number,
  options: CapOptions = {},
): BufferGeometry {
  const { brow = 0, front = 0.42, back = -0.35, sy = 1, segments = [28, 18] } = options;
  const [width, height] = segments;
  const geometry = headGeometry({ ...params, nose: 0, socket: 0, chin: 0, brow }, width, height, thetaLength);
  const position = geometry.getAttribute("position") as BufferAttribute;
  for (let i = 0; i < position.count; i++) {
    const x = position.getX(i);
    const y = position.getY(i);
    const z = position.getZ(i);
    const brim = back + (front - back) * ramp(-0.1, 0.75, z / (Math.hypot(x, z) || 1));
    // What would hang below the brim is tucked under it.
    if (y < brim) position.setXYZ(i, x * 0.82, Math.max(y, brim - 0.02), z * 0.82);
  }
  geometry.computeVertexNormals();
  weldSeam(geometry, height + 1, width + 1);
  return geometry.scale(size, size * sy, size);
}
