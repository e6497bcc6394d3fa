import { type InstancedMesh, type Material, type Mesh, MeshDepthMaterial } from "three";
import { cutFelled } from "./felled";
import { shadeGives } from "./occlusion-cutout";
import { patchesOf } from "./patch";

/**
 * What skinned bodies and instanced things wear in the shadow pass. The library has one material for all casters, and
 * works its program out anew whenever a body follows a wall: dozens of times a frame in a fight.
 */
const SKINNED = new MeshDepthMaterial({ name: "skinnedShadow" });
const INSTANCED = shadeGives(new MeshDepthMaterial({ name: "instancedShadow" }));
/** Trees are among these. */
const TINTED = shadeGives(cutFelled(new MeshDepthMaterial({ name: "tintedShadow" })));

const giving = new Map<string, MeshDepthMaterial>();

/** Merged things give way before the player: their shadows do the same. What is drawn in another way has one of its own. */
function givingShadow({ side, shadowSide, alphaTest }: Material): MeshDepthMaterial {
  const key = `${shadowSide ?? side} ${alphaTest > 0}`;
  let shadow = giving.get(key);
  if (!shadow) {
    shadow = shadeGives(new MeshDepthMaterial({ name: "givingShadow" }));
    giving.set(key, shadow);
  }
  return shadow;
}

/** Cut-outs and swaying plants have shadows of their own. */
const isPlain = (material: Material): boolean =>
  material.alphaTest === 0 && !patchesOf(material).some((patch) => patch.sway !== undefined);

/** Gives a skinned or instanced mesh, or one of merged things, the shadow of its kind. Instances have their colours by now, or never. */
export function shadowOfKind<M extends Mesh>(mesh: M): M {
  if (mesh.customDepthMaterial || Array.isArray(mesh.material)) return mesh;
  if (mesh.geometry.hasAttribute("foot")) mesh.customDepthMaterial = givingShadow(mesh.material);
  if (!isPlain(mesh.material)) return mesh;
  if ((mesh as { isSkinnedMesh?: boolean }).isSkinnedMesh) mesh.customDepthMaterial = SKINNED;
  else if ((mesh as { isInstancedMesh?: boolean }).isInstancedMesh)
    mesh.customDepthMaterial = (mesh as unknown as InstancedMesh).instanceColor ? TINTED : INSTANCED;
  return mesh;
}
