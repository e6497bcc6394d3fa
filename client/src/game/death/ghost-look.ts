import { type Material, type Mesh, MeshStandardMaterial } from "three";
import { flagsOf } from "../../render/flags";
import { feature } from "../feature";

export type GhostLookOps = typeof ghostLookOps;
export const ghostLookOps = feature({
  /** Makes the hero a ghost or a shadow (while hidden), or gives his own look back. */
  applyGhostMats(on: boolean): void {
    this.ghostMat ??= new MeshStandardMaterial({
      color: 0x9fd3ff,
      emissive: 0x2a5a8a,
      transparent: true,
      opacity: 0.45,
      depthWrite: false,
    });
    this.hideMat ??= new MeshStandardMaterial({ color: 0x202030, transparent: true, opacity: 0.22, depthWrite: false });
    const look: Material | null = on ? (this.state.ghost ? this.ghostMat : this.hideMat) : null;
    this.model.root.traverse((object) => {
      const mesh = object as Mesh;
      const flags = flagsOf(mesh);
      if (!mesh.isMesh || flags.noGhost || flags.charProxy) return;
      if (look) {
        // A body that was dressed anew wears its own look again.
        if (mesh.material !== this.ghostMat && mesh.material !== this.hideMat) flags.realMat = mesh.material;
        mesh.material = look;
        mesh.castShadow = false;
      } else if (flags.realMat) {
        mesh.material = flags.realMat;
        delete flags.realMat;
        mesh.castShadow = true;
      }
    });
  },
});
