import { Matrix4, type MeshStandardMaterial, type Object3D, type SkinnedMesh, type WebGLRenderer } from "three";
import { flagsOf } from "../flags";
import { patchesOf } from "../materials/patch";

/**
 * Fewer state changes between skinned meshes. Twenty foes are twenty bodies of three kinds. Each has materials of its own,
 * for it may flash or glow, and each cost a change of material and model matrix. Here those that look alike are sorted
 * together and drawn with the first one's material, under an identity matrix: their bones know where they stand.
 */

type Drawn = MeshStandardMaterial;
type DrawOne = WebGLRenderer["renderBufferDirect"];

const SAME = [
  ...(["map", "normalMap", "roughnessMap", "metalnessMap", "emissiveMap", "aoMap", "alphaMap", "bumpMap"] as const),
  ...(["emissiveIntensity", "roughness", "metalness", "envMapIntensity", "opacity", "alphaTest", "side"] as const),
  ...(["transparent", "visible", "vertexColors", "flatShading", "wireframe", "depthWrite", "depthTest"] as const),
  ...(["blending", "colorWrite", "polygonOffset", "fog", "toneMapped", "type", "aoMapIntensity"] as const),
] satisfies (keyof Drawn)[];

/** Whether one material shows what another shows, at this moment. Both are copies of one. */
export function looksSame(a: Drawn, b: Drawn): boolean {
  if (!a.emissive?.equals(b.emissive) || !a.color.equals(b.color) || !a.normalScale.equals(b.normalScale)) return false;
  for (const key of SAME) if (a[key] !== b[key]) return false;
  const [ours, theirs] = [patchesOf(a), patchesOf(b)];
  if (!ours.length && !theirs.length) return a.onBeforeCompile === b.onBeforeCompile;
  for (let i = 0; i < ours.length; i++) if (ours[i] !== theirs[i]) return false;
  return ours.length === theirs.length;
}

interface Listed {
  id: number;
  groupOrder: number;
  renderOrder: number;
  material: { id: number; userData: Record<string, unknown> };
  materialVariant: number;
  z: number;
}

const orderOf = ({ material }: Listed): number => flagsOf(material).kin ?? material.id;

/** The library's own order, but that copies of one material come together. */
export const byLook = (a: Listed, b: Listed): number =>
  a.groupOrder - b.groupOrder ||
  a.renderOrder - b.renderOrder ||
  orderOf(a) - orderOf(b) ||
  a.materialVariant - b.materialVariant ||
  a.material.id - b.material.id ||
  a.z - b.z ||
  a.id - b.id;

/** To be called before a material is copied for one body. */
export function markKin(material: { id: number; userData: Record<string, unknown> }): void {
  flagsOf(material).kin ??= material.id;
}

const HERE = new Matrix4();

export function drawBodiesAlike(renderer: WebGLRenderer): void {
  const drawOne: DrawOne = renderer.renderBufferDirect;
  let last: Drawn | null = null;
  renderer.setOpaqueSort(byLook);
  renderer.renderBufferDirect = function (camera, scene, geometry, given, object: Object3D, group) {
    const body = object as SkinnedMesh;
    const material = given as Drawn;
    // What is see-through draws outlines, whose width is the body's own measure.
    if (!body.isSkinnedMesh || material.transparent || body.bindMode !== "attached") {
      last = null;
      drawOne.call(this, camera, scene, geometry, given, object, group);
      return;
    }
    const { matrixWorld, bindMatrixInverse } = body;
    if (matrixWorld.determinant() > 0) body.matrixWorld = body.bindMatrixInverse = HERE;
    const { kin } = flagsOf(material);
    if (!last || kin === undefined || flagsOf(last).kin !== kin || !looksSame(material, last)) last = material;
    try {
      drawOne.call(this, camera, scene, geometry, last, object, group);
    } finally {
      body.matrixWorld = matrixWorld;
      body.bindMatrixInverse = bindMatrixInverse;
    }
  };
}
