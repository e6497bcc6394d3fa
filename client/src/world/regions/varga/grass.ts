/** The grass of the steppe: one instanced mesh for each piece of ground. */
import {
  type BufferGeometry,
  InstancedBufferAttribute,
  InstancedMesh,
  Matrix4,
  type Object3D,
  PlaneGeometry,
  Sphere,
  Vector3,
} from "three";
import { flagsOf } from "../../../render/flags";
import { mergeGeos } from "../../../render/geometry/merge";
import { gusts } from "../../../render/materials/gusts";
import type { MaterialSet } from "../../../render/types";
import { VEG_CELL } from "../../vegetation/instancing";
import { TUFT } from "./scatter";

function tuftGeometry(): BufferGeometry {
  const planes = Array.from({ length: 4 }, (_, k) => {
    const plane = new PlaneGeometry(1.05, 1)
      .translate(0, 0.5, 0)
      .rotateX(-0.42)
      .rotateY((k * Math.PI) / 2 + 0.4);
    const normal = plane.getAttribute("normal");
    for (let i = 0; i < normal.count; i++) normal.setXYZ(i, 0, 1, 0);
    return plane;
  });
  return mergeGeos(planes)!;
}

const _matrix = new Matrix4();

/** `tufts` holds rows of numbers, as `scatterSteppeGrass` writes them. */
export function placeSteppeGrass(group: Object3D, materials: MaterialSet, tufts: Float32Array): void {
  const cells = new Map<number, number[]>();
  for (let i = 0; i < tufts.length; i += TUFT) {
    const key = Math.floor(tufts[i]! / VEG_CELL) * 1000 + Math.floor(tufts[i + 2]! / VEG_CELL);
    const cell = cells.get(key);
    if (cell) cell.push(i);
    else cells.set(key, [i]);
  }
  const shape = tuftGeometry();
  const blades = gusts(materials.grass.clone());
  blades.name = "open grass steppe";
  for (const cell of cells.values()) {
    const mesh = new InstancedMesh(shape, blades, cell.length);
    const colors = new Float32Array(3 * cell.length);
    let [low, high] = [Infinity, -Infinity];
    cell.forEach((i, n) => {
      const [x, y, z, s, tall, yaw] = tufts.subarray(i, i + 6) as unknown as [
        number,
        number,
        number,
        number,
        number,
        number,
      ];
      const [c, si] = [s * Math.cos(yaw), s * Math.sin(yaw)];
      _matrix
        .set(c, 0, si, x, 0, s * tall, 0, y - 0.06, -si, 0, c, z, 0, 0, 0, 1)
        .toArray(mesh.instanceMatrix.array, 16 * n);
      colors.set(tufts.subarray(i + 6, i + 9), 3 * n);
      low = Math.min(low, y);
      high = Math.max(high, y);
    });
    mesh.instanceColor = new InstancedBufferAttribute(colors, 3);
    const first = cell[0]!;
    const middle = (v: number): number => (Math.floor(v / VEG_CELL) + 0.5) * VEG_CELL;
    const centre = new Vector3(middle(tufts[first]!), (low + high) / 2, middle(tufts[first + 2]!));
    mesh.boundingSphere = new Sphere(centre, Math.hypot(0.71 * VEG_CELL, (high - low) / 2) + 2);
    mesh.receiveShadow = true;
    mesh.name = "varga:capim";
    flagsOf(mesh).small = true;
    group.add(mesh);
  }
}
