import { type Material, MeshStandardMaterial, type MeshStandardMaterialParameters } from "three";
import { feature, lasting } from "../../base/feature";
import { swingAll } from "../../models/rig/cape";
import type { Model } from "../../models/types";
import { flagsOf } from "../../render/flags";
import { eachMesh } from "../../render/geometry/meshes";

function unreal(look: MeshStandardMaterialParameters): MeshStandardMaterial {
  const material = new MeshStandardMaterial({ ...look, transparent: true, depthWrite: false });
  swingAll(material);
  return material;
}

export const ghostLookOps = feature({
  ghostMat: lasting(() => null as Material | null),
  hideMat: lasting(() => null as Material | null),

  /** What a ghost looks like, and who hides. */
  ghostMats(): [ghost: Material, hidden: Material] {
    this.ghostMat ??= unreal({ color: 0x9fd3ff, emissive: 0x2a5a8a, opacity: 0.45 });
    this.hideMat ??= unreal({ color: 0x202030, opacity: 0.22 });
    return [this.ghostMat, this.hideMat];
  },

  /** Makes the hero a ghost or a shadow (while hidden), or gives his own look back. */
  applyGhostMats(on: boolean): void {
    const [ghost, hidden] = this.ghostMats();
    wear(this.model, on ? (this.state.ghost ? ghost : hidden) : null, [ghost, hidden]);
  },

  /** The same for somebody else who is a ghost. */
  paleBody(model: Model, on: boolean): void {
    const [ghost] = this.ghostMats();
    wear(model, on ? ghost : null, [ghost]);
  },
});

/** Puts one of the unreal looks on a whole body; null takes it off again. */
function wear({ root }: Model, look: Material | null, unrealLooks: readonly Material[]): void {
  eachMesh(root, (mesh) => {
    const flags = flagsOf(mesh);
    if (flags.noGhost || flags.charProxy) return;
    if (look) {
      // A body that was dressed anew wears its own look again.
      if (!unrealLooks.includes(mesh.material as Material)) flags.realMat = mesh.material;
      mesh.material = look;
      mesh.castShadow = false;
    } else if (flags.realMat) {
      mesh.material = flags.realMat;
      delete flags.realMat;
      mesh.castShadow = true;
    }
  });
}
