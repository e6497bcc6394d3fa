import { type InstancedMesh, MeshNormalMaterial, type Object3D, type SkinnedMesh, type WebGLRenderer } from "three";

import { cutFelled } from "../materials/felled";
import { shadeGives } from "../materials/occlusion-cutout";

type DrawOne = WebGLRenderer["renderBufferDirect"];

/**
 * Draws a scene's normals. A scene has one material for all that it overrides, and the library works its program out
 * anew whenever a body follows a wall; here each kind of thing wears one of its own. Owns its materials.
 */
export class NormalsByKind {
  readonly plain = shadeGives(new MeshNormalMaterial());
  private readonly skinned = new MeshNormalMaterial();
  private readonly instanced = new MeshNormalMaterial();
  /** Trees are among these. */
  private readonly tinted = shadeGives(cutFelled(new MeshNormalMaterial()));
  private drawOne: DrawOne | null = null;

  private of(object: Object3D): MeshNormalMaterial {
    if ((object as SkinnedMesh).isSkinnedMesh) return this.skinned;
    if (!(object as InstancedMesh).isInstancedMesh) return this.plain;
    return (object as InstancedMesh).instanceColor ? this.tinted : this.instanced;
  }

  private readonly draw: DrawOne = (camera, scene, geometry, _material, object, group) =>
    this.drawOne?.(camera, scene, geometry, this.of(object), object, group);

  /** Until `end` the renderer draws nothing but normals. */
  begin(renderer: WebGLRenderer): void {
    this.drawOne = renderer.renderBufferDirect;
    renderer.renderBufferDirect = this.draw;
  }

  end(renderer: WebGLRenderer): void {
    if (this.drawOne) renderer.renderBufferDirect = this.drawOne;
    this.drawOne = null;
  }

  dispose(): void {
    for (const material of [this.plain, this.skinned, this.instanced, this.tinted]) material.dispose();
  }
}
