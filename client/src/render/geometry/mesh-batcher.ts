import { type BufferGeometry, Euler, type Material, Matrix4, Mesh, type Object3D, Quaternion, Vector3 } from "three";
import { drawWhereSeen, roomOfShape } from "../culling/scattered";
import { flagsOf } from "../flags";
import { isCave } from "../materials/occlusion-cutout";
import { shadowMaterialFor } from "../materials/sway-shadow";
import { isDebugMode } from "../settings";
import type { FlushOptions } from "../types";
import { noteBodies } from "./bodies";
import { boundShape } from "./bounds";
import { mergeGeos, plainPart } from "./merge";

const _position = new Vector3();
const _euler = new Euler();
const _turn = new Quaternion();
const _scale = new Vector3();

/** Translation × rotation (about z, y, x in that order) × scale, into `out`. */
export function placement(
  out: Matrix4,
  x: number,
  y: number,
  z: number,
  rotY: number,
  sx: number,
  sy: number,
  sz: number,
  rotX: number,
  rotZ: number,
): Matrix4 {
  return out.compose(_position.set(x, y, z), _turn.setFromEuler(_euler.set(rotX, rotY, rotZ)), _scale.set(sx, sy, sz));
}

/** Says in debug mode what could not be merged: such a piece is missing from the picture. */
export function reportLost(what: string): void {
  if (isDebugMode()) console.warn("peças que não se fundem:", what);
}

/** Collects static pieces by material; `flush` makes one mesh of each material. */
export class MeshBatcher {
  groups = new Map<string, BufferGeometry[]>();
  private readonly scratch = new Matrix4();

  add(geometry: BufferGeometry, key: string, matrix?: Matrix4): void {
    const part = plainPart(geometry, matrix);
    const group = this.groups.get(key);
    if (group) group.push(part);
    else this.groups.set(key, [part]);
  }

  /** Angles in radians, turned about z, y and x in that order. */
  put(
    geometry: BufferGeometry,
    key: string,
    x: number,
    y: number,
    z: number,
    rotY = 0,
    sx = 1,
    sy = sx,
    sz = sx,
    rotX = 0,
    rotZ = 0,
  ): void {
    this.add(geometry, key, placement(this.scratch, x, y, z, rotY, sx, sy, sz, rotX, rotZ));
  }

  /** Adds one mesh per key to `parent`, and empties the batcher. */
  flush(
    parent: Object3D,
    materials: { [key: string]: Material },
    { shadows = true }: FlushOptions = {},
  ): Record<string, Mesh> {
    const made: Record<string, Mesh> = {};
    const groups = [...this.groups];
    // Under the earth there is a window instead. A fire's light on the ground is no part of any building.
    if (!groups.some(([key]) => materials[key] && isCave(materials[key])))
      noteBodies(groups.flatMap(([key, parts]) => (key === "pool" ? [] : parts)));
    for (const [key, parts] of this.groups) {
      const rooms = parts.map(roomOfShape);
      const merged = mergeGeos(parts);
      if (!merged) {
        reportLost(key);
        continue;
      }
      boundShape(merged);
      const material = materials[key];
      if (!material) throw new Error(`No material is called "${key}"`);
      const mesh = new Mesh(merged, material);
      mesh.castShadow = shadows && !flagsOf(material).noShadow;
      mesh.receiveShadow = true;
      const shadow = shadowMaterialFor(material);
      if (shadow) mesh.customDepthMaterial = shadow;
      drawWhereSeen(mesh, rooms);
      parent.add(mesh);
      made[key] = mesh;
    }
    this.groups.clear();
    return made;
  }
}
