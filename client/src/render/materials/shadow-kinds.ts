import { type InstancedMesh, type Material, type Mesh, MeshDepthMaterial } from "three";
import { cutFelled } from "./felled";
import { patchesOf } from "./patch";

/**
 * What skinned bodies and instanced things wear in the shadow pass. The library has one material for all casters, and
 * works its program out anew whenever a body follows a wall: dozens of times a frame in a fight.
 */
const SKINNED = new MeshDepthMaterial({ name: "skinnedShadow" });
const INSTANCED = new MeshDepthMaterial({ name: "instancedShadow" });
/** Trees are among these. */
const TINTED = cutFelled(new MeshDepthMaterial({ name: "tintedShadow" }));

/** Cut-outs and swaying plants have shadows of their own. */
const isPlain = (material: Material): boolean =>
  material.alphaTest === 0 && !patchesOf(material).some((patch) => patch.sway !== undefined);

/** Gives a skinned or instanced mesh the shadow of its kind. Instances have their colours by now, or never. */
export function shadowOfKind<M extends Mesh>(mesh: M): M {
  if (mesh.customDepthMaterial || Array.isArray(mesh.material) || !isPlain(mesh.material)) return mesh;
  if ((mesh as { isSkinnedMesh?: boolean }).isSkinnedMesh) mesh.customDepthMaterial = SKINNED;
  else if ((mesh as { isInstancedMesh?: boolean }).isInstancedMesh)
    mesh.customDepthMaterial = (mesh as unknown as InstancedMesh).instanceColor ? TINTED : INSTANCED;
  return mesh;
}
