import type { Material } from "three";
import type { Surface, TextureSet } from "../types";
import { addPatch, afterStep } from "./patch";

/** What the ground and the plants on it share: the noises that vary them, and the colour of grass. */

/** Repeats of the texture `variety` a metre. */
const VARIETY = 0.0179;

/** Writes the three noises at a point of the ground. */
export type VarietyReader = (x: number, z: number, out: number[]) => void;

/** Reads the texture `variety` as the shader does. Without its pixels all is middling. */
export function varietyReader({ variety }: TextureSet): VarietyReader {
  const { data, width = 1 } = (variety.image ?? {}) as { data?: Uint8Array; width?: number };
  const texel = (metres: number): number => Math.floor((metres * VARIETY - Math.floor(metres * VARIETY)) * width);
  return (x, z, out) => {
    const at = 4 * (texel(z) * width + texel(x));
    for (let i = 0; i < 3; i++) out[i] = data ? (data[at + i] ?? 0) / 255 : 0.5;
  };
}

/**
 * What grass looks like at a place. The ground and the blades that stand on it share this, so that they match.
 * `vary.r` and `vary.g` change over ten metres, `vary.b` over two.
 */
export const MEADOW = /* glsl */ `
uniform sampler2D tV;
vec3 varietyAt( vec2 at ) {
	return texture2D( tV, at * ${VARIETY} ).rgb;
}
vec3 meadow( vec3 grass, vec3 vary ) {
	grass = mix( vec3( ( grass.r + grass.g + grass.b ) / 3.0 ), grass, 0.5 ) * vec3( 1.22, 0.95, 0.8 );
	vec3 tone = mix( vec3( 0.64, 0.76, 0.64 ), vec3( 1.0 ), smoothstep( 0.2, 0.55, vary.r ) );
	tone = mix( tone, vec3( 1.55, 1.27, 1.35 ), 0.7 * smoothstep( 0.48, 0.8, vary.r * 0.75 + vary.b * 0.25 ) );
	return grass * mix( tone, vec3( 0.64, 0.84, 0.6 ), 0.75 * smoothstep( 0.5, 0.75, vary.g * 0.7 + vary.b * 0.3 ) );
}`;

/** The baked maps are darker than photographs. */
export const gainOf = (grass: Surface): number => (grass.photo ? 1.15 : 2.2);

/** Colours plants by the grass below them. Their own colour is a factor on it. */
export function meadowPatch<M extends Material>(material: M, { grass, variety }: TextureSet): M {
  return addPatch(material, {
    kind: "meadow",
    key: "meadow",
    apply(shader) {
      Object.assign(shader.uniforms, {
        tG: { value: grass.map },
        tV: { value: variety },
        uGain: { value: gainOf(grass) },
      });
      const head = `uniform sampler2D tG;\nuniform float uGain;\n${MEADOW}`;
      shader.vertexShader = afterStep(shader.vertexShader, "common", head);
      shader.vertexShader = afterStep(
        shader.vertexShader,
        "color_vertex",
        "vColor.rgb *= meadow( textureLod( tG, vec2( 0.5 ), 16.0 ).rgb, varietyAt( instanceMatrix[ 3 ].xz ) ) * uGain;",
      );
    },
  });
}
