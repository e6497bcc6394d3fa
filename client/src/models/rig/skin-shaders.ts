import { Color, type IUniform, type Material, type MeshStandardMaterial, type Texture } from "three";

/** Skin tones, stubble and dye, painted into the pictures that heroes wear. */

/** The average of the skin's picture, linear: a tone is laid over it as what is missing. */
const SKIN_MEAN = [0.622, 0.364, 0.238] as const;

const clampTone = (value: number): number => Math.min(1.3, Math.max(0.08, value));

/** What the skin's picture is multiplied with, so that it shows a tone. */
export function ganhoPele(tone: number): Color {
  const { r, g, b } = new Color(tone);
  return new Color(clampTone(r / SKIN_MEAN[0]), clampTone(g / SKIN_MEAN[1]), clampTone(b / SKIN_MEAN[2]));
}

/** Cloth shows two thirds of a dye; its picture is .62 of white on average, and takes the rest. */
const DYE_GAIN = 1.1;

/** What the shirt's picture is multiplied with, so that it shows a dye: strong colours stay strong, and black is dark. */
export function tintaPano(dye: number): Color {
  const { r, g, b } = new Color(dye);
  const gain = (value: number): number => Math.min(1.3, Math.max(0.02, value * DYE_GAIN));
  return new Color(gain(r), gain(g), gain(b));
}

/** Adds lines right after a material's picture is read. Materials of one key share their program. */
export function patchMapFragment(
  material: Material,
  uniforms: Record<string, IUniform>,
  declarations: string,
  snippet: string,
  key: string,
): void {
  material.onBeforeCompile = (shader) => {
    Object.assign(shader.uniforms, uniforms);
    shader.fragmentShader =
      declarations + shader.fragmentShader.replace("#include <map_fragment>", `#include <map_fragment>\n${snippet}`);
  };
  material.customProgramCacheKey = () => key;
  material.needsUpdate = true;
}

interface HairMask {
  mask: Texture;
  scalp: number;
  beard: number;
  hair: Color;
}

/** Hair that is too short for a mesh darkens the skin. Fair hair on fair skin is hardly seen. */
export const HAIR_ON_SKIN = `{
      float k = max(pelo.r * uCouro, pelo.g * uBarba) * 0.85;
      vec3 luma = vec3(0.2126, 0.7152, 0.0722);
      k *= clamp((dot(diffuseColor.rgb, luma) - dot(uCorPelo, luma)) * 3.0, 0.1, 1.0);
      diffuseColor.rgb = mix(diffuseColor.rgb, uCorPelo, k);
    }`;

/**
 * From the game's height a face is fourteen points wide and an eye two: there the hollow below the brow and the mouth are
 * painted larger. `at` is the place in the skin's picture, which shows half a face.
 */
export const faceFromAfar = (at: string, part = "1.0"): string => `{
      float afar = ${part} * smoothstep(5.0, 8.0, vViewPosition.z);
      float eye = smoothstep(1.0, 0.45, length((${at} - vec2(0.085, 0.58)) / vec2(0.085, 0.062)));
      float mouth = smoothstep(1.0, 0.4, length((${at} - vec2(0.04, 0.768)) / vec2(0.07, 0.024)));
      diffuseColor.rgb *= 1.0 - afar * mix(vec3(0.05, 0.2, 0.3), vec3(0.74, 0.82, 0.84), max(eye, 0.6 * mouth));
    }`;

/**
 * Dyed cloth is painted pale. From afar its dots and those of the leather beside it become one: where that is darker
 * than cloth it takes more of the dye, or belts and seams have pale edges.
 */
export const DYE_ON_SHIRT =
  "diffuseColor.rgb *= mix(vec3(1.0), uTinta, min(1.0, tinge.r * clamp(0.62 / max(diffuseColor.g, 0.01), 1.0, 2.5)));";

/** Tells whoever puts this skin into a larger material that it has a face. */
const FACE = { uRosto: { value: 1 } };

/** For whoever is bald and shaved. */
export function paintFace(material: MeshStandardMaterial): void {
  patchMapFragment(material, FACE, "", faceFromAfar("vMapUv"), "rostoMpfb");
}

export function paintHair(material: MeshStandardMaterial, { mask, scalp, beard, hair }: HairMask): void {
  patchMapFragment(
    material,
    { ...FACE, uPelos: { value: mask }, uCouro: { value: scalp }, uBarba: { value: beard }, uCorPelo: { value: hair } },
    "uniform sampler2D uPelos;\nuniform float uCouro;\nuniform float uBarba;\nuniform vec3 uCorPelo;\n",
    `vec4 pelo = texture2D(uPelos, vMapUv);\n${HAIR_ON_SKIN}\n${faceFromAfar("vMapUv")}`,
    "pelosMpfb",
  );
}

export function dyeShirt(material: MeshStandardMaterial, mask: Texture, dye: Color): void {
  patchMapFragment(
    material,
    { uTinge: { value: mask }, uTinta: { value: dye } },
    "uniform sampler2D uTinge;\nuniform vec3 uTinta;\n",
    `vec4 tinge = texture2D(uTinge, vMapUv);\n${DYE_ON_SHIRT}`,
    "tingeRoupa",
  );
}
