/** Wood that lies and rots: the shapes that stand for the kit's logs and stumps. */
import { type BufferGeometry, Vector3 } from "three";
import { TAU } from "../../base/numbers";
import { mergeGeos } from "../../render/geometry/merge";
import { cylinder } from "../../render/geometry/round-shapes";
import { tubeGeometry } from "../../render/geometry/shapes";

const at = (x: number, y: number, z: number): Vector3 => new Vector3(x, y, z);

/** 3.5 m long, with one branch left. */
export function fallenLog(): BufferGeometry {
  const line = [at(-1.7, 0.1, 0), at(-0.4, 0.24, 0.08), at(0.9, 0.16, -0.05), at(1.8, 0.02, 0.1)];
  const branch = [at(0.3, 0.25, 0), at(0.6, 0.75, 0.3), at(0.7, 1.15, 0.4)];
  return mergeGeos([tubeGeometry(line, 0.3, 0.2, 8), tubeGeometry(branch, 0.09, 0.02, 5)])!;
}

/** With roots and splinters, about 0.9 m high. */
export function stump(): BufferGeometry {
  const parts: BufferGeometry[] = [cylinder(0.4, 0.56, 0.85, 9).translate(0, 0.3, 0)];
  for (let k = 0; k < 5; k++) {
    const a = (TAU * k) / 5;
    const [c, s] = [Math.cos(a), Math.sin(a)];
    parts.push(tubeGeometry([at(0.35 * c, 0.4, 0.35 * s), at(1.05 * c, -0.1, 1.05 * s)], 0.16, 0.05, 4));
    parts.push(tubeGeometry([at(0.28 * c, 0.6, 0.28 * s), at(0.3 * c, 0.95 + 0.1 * (k % 3), 0.3 * s)], 0.1, 0.01, 4));
  }
  return mergeGeos(parts)!;
}
