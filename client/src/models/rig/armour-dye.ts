import type { Color, IUniform, Material, MeshStandardMaterial } from "three";

/** Cloth that shows beside armour has its wearer's colour: the surface pictures leave it without red. */

type Patch = Material["onBeforeCompile"];

export const DYE_ON_CLOTH = "diffuseColor.rgb *= mix(uPano, vec3(1.0), smoothstep(0.3, 0.7, texelMetalness.r));";

/** Dyes the cloth of some pieces. Those that wore one material before still can. */
export function dyeArmour(materials: readonly MeshStandardMaterial[], dye: Color): void {
  const uniforms: Record<string, IUniform> = { uPano: { value: dye } };
  const patches = new Map<Patch, Patch>();
  for (const material of materials) {
    if (!material.metalnessMap) continue;
    const before = material.onBeforeCompile;
    const key = material.customProgramCacheKey();
    let patch = patches.get(before);
    if (!patch) {
      patch = (shader, renderer) => {
        before(shader, renderer);
        Object.assign(shader.uniforms, uniforms);
        shader.fragmentShader = `uniform vec3 uPano;\n${shader.fragmentShader.replace(
          "#include <metalnessmap_fragment>",
          `#include <metalnessmap_fragment>\n${DYE_ON_CLOTH}`,
        )}`;
      };
      patches.set(before, patch);
    }
    material.onBeforeCompile = patch;
    // Looks differ in their uniforms alone, so the key before the dye still tells the program.
    material.customProgramCacheKey = () => `${key} dyed`;
    material.needsUpdate = true;
  }
}
