import type { Object3D, SkinnedMesh } from "three";
import { eachMesh } from "../../render/geometry/meshes";

/**
 * Takes a body that nobody needs any more out of the scene, and frees the shapes that are its alone. Its materials are
 * shared.
 */
export function freeBody(root: Object3D): void {
  root.removeFromParent();
  eachMesh(root, (mesh: SkinnedMesh) => {
    if (!mesh.userData["shared"] && !mesh.geometry.userData["shared"]) mesh.geometry.dispose();
    mesh.skeleton?.dispose();
  });
}
