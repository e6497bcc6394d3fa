import type { InstancedMesh, Material, Mesh, Object3D, ShaderMaterial, SkinnedMesh } from "three";

/** Single things keep the material that others know; what stands there many times gets copies. */
const KINDS = ["plain", "many", "coloured"] as const;
type Kind = (typeof KINDS)[number];

function kindOf(mesh: Mesh): Kind {
  const { isInstancedMesh, instanceColor } = mesh as InstancedMesh;
  return !isInstancedMesh ? "plain" : instanceColor ? "coloured" : "many";
}

/**
 * A material that both a single rock and a hundred of them wear needs two programs, and the library works them out anew
 * at each change, several times in every frame. Here each kind of wearer gets a copy of its own.
 */
export function oneKindEach(group: Object3D): void {
  const worn = new Map<Material, { [kind in Kind]?: Mesh[] }>();
  group.traverse((object) => {
    const mesh = object as Mesh;
    if (!mesh.isMesh || (object as SkinnedMesh).isSkinnedMesh || Array.isArray(mesh.material)) return;
    const wearers = worn.get(mesh.material) ?? {};
    worn.set(mesh.material, wearers);
    wearers[kindOf(mesh)] ??= [];
    wearers[kindOf(mesh)]?.push(mesh);
  });
  for (const [material, wearers] of worn) {
    // Copies of these would have clocks of their own.
    if ((material as ShaderMaterial).isShaderMaterial) continue;
    const [, ...others] = KINDS.filter((kind) => wearers[kind]);
    for (const kind of others) {
      const copy = material.clone();
      for (const mesh of wearers[kind] ?? []) mesh.material = copy;
    }
  }
}
