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

/** A copy of a material in another shade: the factors of red, green and blue. */
export function shaded(source: Look, name: string, r: number, g: number, b: number): Look {
  const twin = source.clone();
  twin.name = name;
  twin.color.setRGB(twin.color.r * r, twin.color.g * g, twin.color.b * b);
  return twin;
}

/** The same without its glow. */
export function dulled(source: Look, name: string, [r, g, b]: readonly [number, number, number]): Look {
  const twin = shaded(source, name, r, g, b);
  if (twin.emissive) {
    twin.emissive.setHex(0);
    twin.emissiveIntensity = 0;
  }
  return twin;
}
