import type { Object3D, SkinnedMesh } from "three";

/** Takes a body that nobody needs any more out of the scene, and frees its shapes. Its materials are shared. */
export function freeBody(root: Object3D): void {
  root.removeFromParent();
  root.traverse((object) => {
    const mesh = object as SkinnedMesh;
    if (!mesh.isMesh) return;
    mesh.geometry.dispose();
    mesh.skeleton?.dispose();
  });
}
