import type { Mesh, Object3D } from "three";

/** Visits every mesh of a scene graph, the root included. Whoever calls names the kind that stands there. */
export function eachMesh<M extends Mesh = Mesh>(root: Object3D, visit: (mesh: M) => void): void {
  root.traverse((object) => {
    if ((object as Mesh).isMesh) visit(object as M);
  });
}
