/** Thousands of plants and stones from a few shapes: one instanced mesh per shape, material and ground cell. */
import {
  type BufferGeometry,
  Color,
  InstancedMesh,
  type Material,
  Matrix4,
  type Object3D,
  Quaternion,
  Vector3,
} from "three";
import { flagsOf } from "../../render/flags";
import { shadowOfKind } from "../../render/materials/shadow-kinds";
import { swayShadow } from "../../render/materials/sway-shadow";
import type { GroundPoint, InstanceHandle, WorldPoint } from "../types";

/** Edge of a cell in metres: the smallest piece of forest that can be left out of a picture. */
export const VEG_CELL = 48;

/**
 * The same for what has many triangles. A shape is one call however many pieces of it are in the picture, and nobody sees
 * what else is in them.
 */
export const LEAFY_CELL = 16;

const _matrix = new Matrix4();
const _position = new Vector3();
const _turn = new Quaternion();
const _scale = new Vector3();
const _up = new Vector3(0, 1, 0);

/** A mesh with room for `capacity` instances, none used yet. */
export function makeInstanced(
  geometry: BufferGeometry,
  material: Material,
  capacity: number,
  castShadow = true,
): InstancedMesh {
  const mesh = new InstancedMesh(geometry, material, Math.max(1, capacity));
  mesh.count = 0;
  mesh.castShadow = castShadow;
  mesh.receiveShadow = true;
  return mesh;
}

/** Writes the next instance. The handle hides it and shows it again. */
export function setInstance(
  mesh: InstancedMesh,
  x: number,
  y: number,
  z: number,
  yaw: number,
  sx: number,
  sy = sx,
  color?: Color,
  sz = sx,
): InstanceHandle {
  const i = mesh.count++;
  _matrix.compose(_position.set(x, y, z), _turn.setFromAxisAngle(_up, yaw), _scale.set(sx, sy, sz));
  mesh.setMatrixAt(i, _matrix);
  if (color) mesh.setColorAt(i, color);
  return { i, m: _matrix.clone() };
}

/** Splits records by ground cell. Cells, and the records in them, keep the order of their first appearance. */
export function groupByCell<T extends GroundPoint>(records: readonly T[], cell = VEG_CELL): T[][] {
  const cells = new Map<string, T[]>();
  for (const record of records) {
    const key = `${Math.floor(record.x / cell)},${Math.floor(record.z / cell)}`;
    const list = cells.get(key);
    if (list) list.push(record);
    else cells.set(key, [record]);
  }
  return [...cells.values()];
}

/** Adds a filled mesh to its parent. Nothing is added to it later. What casts no shadow is too small to be seen from afar. */
export function finishInstanced(parent: Object3D, mesh: InstancedMesh): void {
  // Nor are there hollows worth a drawing of its own.
  flagsOf(mesh).small = flagsOf(mesh).noAO = !mesh.castShadow;
  if (mesh.castShadow) shadowOfKind(swayShadow(mesh));
  mesh.instanceMatrix.needsUpdate = true;
  if (mesh.instanceColor) mesh.instanceColor.needsUpdate = true;
  mesh.computeBoundingSphere();
  // Room for the wind.
  if (mesh.boundingSphere) mesh.boundingSphere.radius += 2;
  parent.add(mesh);
}

interface Repeated {
  /** Edge of the pieces that are left out of a picture together, metres. */
  cell?: number;
  cast?: boolean;
  /** Height of one, as a share of its size. */
  tall?: number;
  /** How light one is; 1 is the material's own colour. */
  shade?(x: number, s: number): number;
}

const _shade = new Color();

/** One shape at many places, each turned and as large as its record says. */
export function repeatShape(
  parent: Object3D,
  shape: BufferGeometry,
  material: Material,
  records: readonly (WorldPoint & { r: number; s: number })[],
  { cell = VEG_CELL, cast = false, tall = 1, shade = () => 1 }: Repeated = {},
): void {
  for (const group of groupByCell(records, cell)) {
    const mesh = makeInstanced(shape, material, group.length, cast);
    for (const { x, y, z, r, s } of group) setInstance(mesh, x, y, z, r, s, tall * s, _shade.setScalar(shade(x, s)));
    finishInstanced(parent, mesh);
  }
}
