import type { Mesh, MeshStandardMaterial, Object3D } from "three";
import { eachMesh } from "../../render/geometry/meshes";

type Look = MeshStandardMaterial;

/**
 * Gives the meshes of placed models other materials, made once for each of their own, which stay as they are.
 * Whoever places models one by one keeps the map of what is made.
 */
export function wearTwins(
  models: readonly Object3D[],
  twin: (source: Look) => Look,
  made: Map<Look, Look> = new Map(),
): void {
  for (const model of models)
    eachMesh(model, (mesh: Mesh<never, Look>) => {
      const own = made.get(mesh.material) ?? twin(mesh.material);
      made.set(mesh.material, own);
      mesh.material = own;
    });
}

/** A copy of a material in another shade, and without its glow. */
export function dulled(source: Look, [r, g, b]: readonly [number, number, number]): Look {
  const twin = source.clone();
  const { color, emissive } = twin;
  color.setRGB(color.r * r, color.g * g, color.b * b);
  if (emissive) {
    emissive.setHex(0);
    twin.emissiveIntensity = 0;
  }
  return twin;
}
