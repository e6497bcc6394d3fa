/** Model kits: loading one, and placing copies of its pieces. */
import { type BufferGeometry, Matrix4, type Mesh, type MeshStandardMaterial, type Object3D, Vector3 } from "three";
import { groundDist } from "../../base/distance";
import { skipHeavyModels } from "../../render/asset-package";
import { loadModelFile } from "../../render/assets/model-files";
import { BARE, bulkOf, noteBulk } from "../../render/geometry/bulk";
import { eachMesh } from "../../render/geometry/meshes";
import { cutTrunk, occlusionCutout } from "../../render/materials/occlusion-cutout";
import { leafCardPatch } from "../../render/materials/wind-sway";
import type { Quality } from "../../render/types";
import type { TreeRecord, WorldPoint } from "../types";
import type { Kit } from "./types";

/** In these kits, what wears these materials glows of itself. */
const GLOWING = { kits: /^(pantano|picos)\//, materials: /pantano|picos/ };

/** Kits of what people have built. */
const BUILT = /_posto\./;

function prepare(mesh: Mesh, file: string): void {
  for (const material of [mesh.material].flat() as MeshStandardMaterial[]) {
    material.envMapIntensity = 0.9;
    if (material.map) material.map.anisotropy = 4;
    const glows = GLOWING.kits.test(file) && GLOWING.materials.test(material.name);
    if (glows && material.emissive?.getHex()) material.emissiveIntensity = 2;
    if (material.name.endsWith("_folhas")) leafCardPatch(material);
    if (BUILT.test(file)) occlusionCutout(material, "kit");
    else if (material.alphaTest > 0) occlusionCutout(material, "kit", "crown");
    else cutTrunk(material, "kit");
  }
}

/**
 * Gives every object of a model the name that it has in its file. The loader numbers twins ("fogo_1"), and the fire of a
 * second hearth would burn beside it.
 */
export function restoreNames(root: Object3D): void {
  root.traverse((object) => {
    const { name } = object.userData;
    if (typeof name === "string") object.name = name;
  });
}

/** Metres that are left of a building that gives way, and of a tree: the roots of its foot must close over that. */
const [WALLS, STUMP] = [1.1, 0.85];

const LEAFLESS = /^arvore_carbonizada/;

/** Firs, of which a black post would be left in the snow, and trees whose roots close round their trunk. */
const WHOLE = /^(pinheiro|arvore_pantano)/;

/** Tells a model's shapes what of it can hide somebody. */
function noteModel(model: Object3D, rest: number): void {
  const shapes: [BufferGeometry, Matrix4][] = [];
  const toFoot = new Matrix4().copy(model.matrixWorld).invert();
  eachMesh(model, ({ geometry, matrixWorld }) => shapes.push([geometry, toFoot.clone().multiply(matrixWorld)]));
  const bulk = bulkOf(shapes, rest, LEAFLESS.test(model.name) ? BARE : undefined);
  for (const [shape] of shapes) noteBulk(shape, bulk);
}

/** Loads a model kit: its top-level objects by name. Null when there is none; builders then draw plain shapes. */
export async function loadKit(quality: Quality, file: string): Promise<Kit | null> {
  if (skipHeavyModels(quality) || typeof document === "undefined") return null;
  const model = await loadModelFile(`assets/${file}`);
  if (!model) return null;
  restoreNames(model.scene);
  model.scene.traverse((object) => {
    if ((object as Mesh).isMesh) prepare(object as Mesh, file);
  });
  model.scene.updateMatrixWorld(true);
  for (const child of model.scene.children)
    noteModel(child, BUILT.test(file) ? WALLS : WHOLE.test(child.name) ? 0 : STUMP);
  return Object.fromEntries(model.scene.children.map((child) => [child.name, child]));
}

/** A deep copy of a kit's model at a place. Geometries and materials stay shared. */
export function placeClone(object: Object3D, x: number, y: number, z: number, yaw = 0, scale = 1): Object3D {
  const copy = object.clone(true);
  copy.position.set(x, y, z);
  copy.rotation.set(0, yaw, 0);
  if (scale !== 1) copy.scale.setScalar(scale);
  copy.updateMatrixWorld(true);
  return copy;
}

/** A piece of a walkway, metres: its length along z, and its planks above its own zero. */
const PLANKS = { long: 4, top: 0.12 };

/** Copies of a walkway's piece from joint to joint, however they slope. The joints are where one treads. */
export function layWalkway(piece: Object3D, joints: readonly WorldPoint[]): Object3D[] {
  return joints.slice(1).map((to, i) => {
    const from = joints[i]!;
    const flat = groundDist(from, to);
    const copy = placeClone(piece, (from.x + to.x) / 2, (from.y + to.y) / 2 - PLANKS.top, (from.z + to.z) / 2);
    copy.rotation.set(Math.atan2(from.y - to.y, flat), Math.atan2(to.x - from.x, to.z - from.z), 0, "YXZ");
    copy.scale.z = Math.hypot(flat, from.y - to.y) / PLANKS.long;
    copy.updateMatrixWorld(true);
    return copy;
  });
}

/** Where a model's marker stands: kits mark fires and doors with empty, named children. */
export function namedWorldPos(object: Object3D, name: string): Vector3 | null {
  return object.getObjectByName(name)?.getWorldPosition(new Vector3()) ?? null;
}

/** How many trees of a region may keep a model of their own. */
export const soloTreeLimit = (highQuality: boolean): number => (highQuality ? 34 : 22);

/** A tree that can be felled alone: it stays out of all merging, and remembers its full height. */
export function placeSoloTree(group: Object3D, model: Object3D, tree: TreeRecord): Object3D {
  const copy = placeClone(model, tree.x, tree.y, tree.z, tree.r, tree.s);
  copy.userData["sy"] = copy.scale.y;
  group.add(copy);
  tree.solo = copy;
  return copy;
}
