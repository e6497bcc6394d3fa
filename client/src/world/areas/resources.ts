import {
  BufferGeometry,
  type InstancedMesh,
  Material,
  Object3D,
  type ShaderMaterial,
  type Skeleton,
  type SkinnedMesh,
  Texture,
} from "three";
import type { ResourceSets } from "./types";

export const emptySets = (): ResourceSets => ({
  geos: new Set(),
  mats: new Set(),
  texs: new Set(),
  inst: new Set(),
  skel: new Set(),
});

type Drawn = Object3D & {
  geometry?: BufferGeometry;
  material?: Material | Material[];
  customDepthMaterial?: Material;
  isInstancedMesh?: boolean;
  isSkinnedMesh?: boolean;
};

function addTextures(value: unknown, sets: ResourceSets): void {
  if (value instanceof Texture) sets.texs.add(value);
  else if (Array.isArray(value)) for (const one of value) if (one instanceof Texture) sets.texs.add(one);
}

/** A material with every texture that it holds, among its uniforms too. */
export function addMaterialResources(material: Material | null | undefined, sets: ResourceSets): void {
  if (!material || sets.mats.has(material)) return;
  sets.mats.add(material);
  for (const value of Object.values(material)) addTextures(value, sets);
  for (const uniform of Object.values((material as ShaderMaterial).uniforms ?? {})) addTextures(uniform?.value, sets);
}

/** Everything on the graphics card that a tree of objects uses. */
export function collectResources(root: Object3D, sets: ResourceSets = emptySets()): ResourceSets {
  root.traverse((object: Drawn) => {
    if (object.geometry) sets.geos.add(object.geometry);
    if (object.isInstancedMesh) sets.inst.add(object as InstancedMesh);
    if (object.isSkinnedMesh) sets.skel.add((object as SkinnedMesh).skeleton);
    const { material } = object;
    for (const one of Array.isArray(material) ? material : [material]) addMaterialResources(one, sets);
    addMaterialResources(object.customDepthMaterial, sets);
  });
  return sets;
}

/** The same for the loose records in which materials, textures and props are kept. */
export function collectValueResources(value: unknown, sets: ResourceSets, depth = 0): void {
  if (!value || typeof value !== "object" || depth > 3) return;
  if (value instanceof BufferGeometry) sets.geos.add(value);
  else if (value instanceof Material) addMaterialResources(value, sets);
  else if (value instanceof Texture) sets.texs.add(value);
  else if (value instanceof Object3D) collectResources(value, sets);
  else if (Array.isArray(value) || Object.getPrototypeOf(value) === Object.prototype || !Object.getPrototypeOf(value))
    for (const one of Object.values(value)) collectValueResources(one, sets, depth + 1);
}

export function addSets(to: ResourceSets, from: ResourceSets): void {
  for (const key of ["geos", "mats", "texs", "inst", "skel"] as const)
    for (const one of from[key])
      (to[key] as Set<BufferGeometry | Material | Texture | InstancedMesh | Skeleton>).add(one);
}

/** Releases the decoded picture of a texture that came from a model file. */
export function closeImage(texture: Texture): void {
  try {
    (texture.image as ImageBitmap | null)?.close?.();
  } catch {
    // Not a picture that can be released.
  }
}

/** Frees the geometries, materials and textures that nobody protects. */
export function freeSets(sets: ResourceSets, keep: ResourceSets): void {
  for (const geometry of sets.geos) if (!keep.geos.has(geometry)) geometry.dispose();
  for (const material of sets.mats) if (!keep.mats.has(material)) material.dispose();
  for (const texture of sets.texs) if (!keep.texs.has(texture)) texture.dispose();
}
