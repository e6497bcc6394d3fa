import { Color, type IUniform, type MeshStandardMaterial } from "three";
import { tableOf } from "../../base/table";

/** The metal of a piece of armour shows where its picture says that there is metal: straps and cloth keep their look. */

export interface MetalLook {
  tint: number;
  /** Gain of the tint. */
  k: number;
  rough: number;
  /** How strongly it mirrors what is around. */
  env: number;
  glow: number;
  glowC?: number;
}

export const METAL_LOOKS = tableOf<MetalLook>()({
  ferro: { tint: 0xffffff, k: 1, rough: 1, env: 1.4, glow: 0 },
  cobre: { tint: 0xf09060, k: 1.35, rough: 0.8, env: 1.7, glow: 0 },
  bronze: { tint: 0xf0c478, k: 1.35, rough: 0.66, env: 1.9, glow: 0 },
  ouro: { tint: 0xffd468, k: 1.45, rough: 0.55, env: 2.1, glow: 0.015, glowC: 0xffb030 },
  verita: { tint: 0xc8f2a8, k: 1.15, rough: 0.5, env: 2.1, glow: 0.04, glowC: 0x2fd07a },
  valorita: { tint: 0xa6c2ff, k: 1.25, rough: 0.42, env: 2.2, glow: 0.06, glowC: 0x4a78ff },
});

type Patch = MeshStandardMaterial["onBeforeCompile"];
const patches = new Map<string, Patch>();

const DECLARATIONS = `
uniform vec3 uMetalTint;
uniform float uMetalRough;
uniform float uMetalGlow;
uniform vec3 uMetalGlowC;
`;

export const METAL_SURFACE = `
float metalMask = smoothstep(0.25, 0.75, metalnessFactor);
diffuseColor.rgb *= mix(vec3(1.0), uMetalTint, metalMask);
roughnessFactor *= mix(1.0, uMetalRough, metalMask);`;

export const METAL_GLOW = "totalEmissiveRadiance += uMetalGlowC * uMetalGlow * metalMask;";

/** The same function for every material of a look: pieces that wear it can then be merged. */
export function metalLookPatch(id: string): Patch {
  let patch = patches.get(id);
  if (!patch) {
    const { tint, k, rough, glow, glowC } = METAL_LOOKS[id] ?? METAL_LOOKS.ferro;
    const uniforms: Record<string, IUniform> = {
      uMetalTint: { value: new Color(tint).multiplyScalar(k) },
      uMetalRough: { value: rough },
      uMetalGlow: { value: glow },
      uMetalGlowC: { value: new Color(glowC ?? tint) },
    };
    patch = (shader) => {
      Object.assign(shader.uniforms, uniforms);
      shader.fragmentShader =
        DECLARATIONS +
        shader.fragmentShader
          .replace("#include <metalnessmap_fragment>", `#include <metalnessmap_fragment>${METAL_SURFACE}`)
          .replace("#include <emissivemap_fragment>", `#include <emissivemap_fragment>\n${METAL_GLOW}`);
    };
    patches.set(id, patch);
  }
  return patch;
}

/** Gives a material the look of a metal. What is no metal of ours looks like iron. */
export function applyMetalLook(material: MeshStandardMaterial, metal: string): MeshStandardMaterial {
  const id = METAL_LOOKS[metal] ? metal : "ferro";
  material.metalness = 1;
  material.envMapIntensity = METAL_LOOKS[id]!.env;
  material.userData["metalLook"] = id;
  material.onBeforeCompile = metalLookPatch(id);
  material.customProgramCacheKey = () => "metalArmor";
  material.needsUpdate = true;
  return material;
}
