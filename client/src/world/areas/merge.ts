import { BufferAttribute, type BufferGeometry, type Material, Mesh, type Object3D, Vector3 } from "three";
import { mergeGeometries } from "three/examples/jsm/utils/BufferGeometryUtils.js";
import { drawWhereSeen, roomOfShape } from "../../render/culling/scattered";
import { flagsOf } from "../../render/flags";
import { boundShape } from "../../render/geometry/bounds";
import { reportLost } from "../../render/geometry/mesh-batcher";
import { eachMesh } from "../../render/geometry/meshes";
import { shadowOfKind } from "../../render/materials/shadow-kinds";
import type { WorldPoint } from "../types";

interface Bundle {
  material: Material;
  copies: BufferGeometry[];
}

const _place = new Vector3();

/** Where a merged thing stands and how large it is, for each of its corners. */
function footOf(corners: number, { x, y, z }: WorldPoint, size: number): BufferAttribute {
  const foot = new Float32Array(4 * corners);
  for (let i = 0; i < foot.length; i += 4) {
    foot[i] = x;
    foot[i + 1] = y;
    foot[i + 2] = z;
    foot[i + 3] = size;
  }
  return new BufferAttribute(foot, 4);
}

/**
 * Merges placed copies of kit pieces into few static meshes: one for each material, attribute layout and square
 * cell. The copies themselves are neither added nor freed.
 */
export function mergeByCell(
  parent: Object3D,
  objects: readonly Object3D[],
  cellSize: number,
  castShadow: boolean,
): void {
  const bundles = new Map<string, Bundle>();
  for (const object of objects) {
    object.updateWorldMatrix(true, true);
    _place.setFromMatrixPosition(object.matrixWorld);
    const cell = `${Math.floor(_place.x / cellSize)},${Math.floor(_place.z / cellSize)}`;
    eachMesh(object, (mesh: Mesh<BufferGeometry, Material>) => {
      const { geometry, material } = mesh;
      // The number, not the uuid: a constant source of chance would make those repeat.
      const key = [material.id, Object.keys(geometry.attributes).sort().join(), geometry.index !== null, cell].join(
        "|",
      );
      const bundle = bundles.get(key) ?? { material, copies: [] };
      bundles.set(key, bundle);
      const copy = geometry.clone().applyMatrix4(mesh.matrixWorld);
      if (copy.hasAttribute("bulk"))
        copy.setAttribute("foot", footOf(copy.getAttribute("position").count, _place, object.scale.y));
      bundle.copies.push(copy);
    });
  }
  for (const { material, copies } of bundles.values()) {
    const rooms = copies.map(roomOfShape);
    const geometry = mergeGeometries(copies, false);
    for (const copy of copies) copy.dispose();
    if (!geometry) {
      reportLost(`${copies.length} pieces of "${material.name}"`);
      continue;
    }
    boundShape(geometry);
    const mesh = new Mesh(geometry, material);
    mesh.receiveShadow = true;
    mesh.castShadow = castShadow;
    if (castShadow) shadowOfKind(mesh);
    mesh.matrixAutoUpdate = false;
    drawWhereSeen(mesh, rooms);
    parent.add(mesh);
  }
}

/** The same for what is knee-high at most: it throws no shadow, and has no hollows worth a drawing of its own. */
export function mergeLow(parent: Object3D, objects: readonly Object3D[], cellSize: number): void {
  const first = parent.children.length;
  mergeByCell(parent, objects, cellSize, false);
  for (const mesh of parent.children.slice(first)) flagsOf(mesh).small = flagsOf(mesh).noAO = true;
}

/** The merger that builders get with their context: cells of 24 m. */
export const mergeStatic = (parent: Object3D, objects: Object3D[], { cast = false } = {}): void =>
  mergeByCell(parent, objects, 24, cast);
