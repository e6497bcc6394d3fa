import { type Bone, Skeleton, type SkinnedMesh } from "three";

/**
 * Binds a fresh skeleton in its rest pose. The sphere is set by hand: left alone, the library would skin every vertex
 * once to find it, in whatever pose the body has at that moment.
 */
export function bindAtRest(mesh: SkinnedMesh, bones: Bone[]): void {
  mesh.add(bones[0] as Bone);
  mesh.updateMatrixWorld(true);
  mesh.bind(new Skeleton(bones));
  mesh.boundingSphere = mesh.geometry.boundingSphere?.clone() ?? null;
}
