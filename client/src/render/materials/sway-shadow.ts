import { type Material, type Mesh, MeshDepthMaterial } from "three";
import { shadeGives } from "./occlusion-cutout";
import { addPatch, patchesOf } from "./patch";
import { swayVertices } from "./wind-sway";

const made = new WeakMap<Material, MeshDepthMaterial>();

/** The shadow's material of a plant that sways; undefined for everything that stands still. */
export function shadowMaterialFor(material: Material): MeshDepthMaterial | undefined {
  const strength = patchesOf(material).find((patch) => patch.sway !== undefined)?.sway;
  if (strength === undefined) return undefined;
  let shadow = made.get(material);
  if (!shadow) {
    shadow = shadeGives(new MeshDepthMaterial());
    addPatch(shadow, { kind: "sway", key: `shadow${strength}`, apply: (shader) => swayVertices(shader, strength) });
    made.set(material, shadow);
    const own = shadow;
    material.addEventListener("dispose", () => own.dispose());
  }
  return shadow;
}

/** Lets a plant's shadow sway with the plant. Call it once on every mesh of leaves that casts one. */
export function swayShadow<M extends Mesh>(mesh: M): M {
  const shadow = Array.isArray(mesh.material) ? undefined : shadowMaterialFor(mesh.material);
  if (shadow) mesh.customDepthMaterial = shadow;
  return mesh;
}
