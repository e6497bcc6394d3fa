import { CustomToneMapping, ShaderChunk, UniformsUtils, type WebGLRenderer } from "three";
import { uGold, uLift, uOpenDay } from "../uniforms";

export const SATURATION = 0.9;
export const CONTRAST = 1.08;

/**
 * The colour grade, written once: a little less colour, a little more contrast, cold shadows and warm lights.
 * What is dark is lifted and loses its colour, as under the moon, unless a fire lights it: shapes stay readable by
 * night, and contrast does not press them into black.
 *
 * An open day has colours of its own: shade leans to blue and what the sun meets to gold. What is cold, such as snow,
 * stays cold, and what has much colour already gets no more of it. The low sun gilds everything, and snow turns rose.
 *
 * Works on `vec3 c`, an sRGB colour in 0 to 1, and leaves its luminance in `float l`. Reads `uOpenDay`, `uLift` and
 * `uGold`.
 */
export const gradeSteps = (saturation: string, contrast: string): string => /* glsl */ `
  float l = dot( c, vec3( 0.2126, 0.7152, 0.0722 ) );
  vec3 full = c;
  c = mix( vec3( l ), c, ${saturation} );
  // By day warm colours keep all that they have.
  c = mix( c, full, uOpenDay * step( c.b, c.r ) );
  // Leaves and grass are olive, not emerald; what shines green is neither.
  c += uOpenDay * max( c.g - max( c.r, c.b ), 0.0 ) * ( 1.0 - smoothstep( 0.6, 0.8, c.g ) ) * vec3( 0.36, -0.14, 0.2 );
  // Dry grass and turf in the sun are not lemon yellow.
  c.b += 0.4 * uOpenDay * max( min( c.r, c.g ) - c.b - 0.14, 0.0 );
  float dim = 1.0 - smoothstep( 0.0, 0.4, l );
  float cold = ( 1.0 - smoothstep( 0.0, 0.3, l ) ) * ( 1.0 - smoothstep( 0.02, 0.2, c.r - c.b ) );
  c = mix( c, l * vec3( 0.8, 0.96, 1.3 ), 0.55 * cold ) * ( 1.0 + 0.5 * dim );
  c = mix( ( c - 0.5 ) * ${contrast} + 0.5, c, dim );
  c += mix( vec3( -0.012, 0.004, 0.022 ), vec3( 0.025, 0.008, -0.025 ), smoothstep( 0.15, 0.75, l ) );
  c += uLift * c * ( 1.0 - c );
  c = mix( c, 1.12 * c - 0.05, uOpenDay );
  // Where all is dark, less light is sunlight.
  float sunlit = smoothstep( 0.16 - 0.12 * uLift, 0.44 - 0.27 * uLift, dot( c, vec3( 0.2126, 0.7152, 0.0722 ) ) );
  float warm = smoothstep( 0.05, 0.12, c.r - c.b );
  float pale = min( c.r, min( c.g, c.b ) ) / max( max( c.r, max( c.g, c.b ) ), 0.01 );
  float snow = smoothstep( 0.7, 0.85, pale ) * smoothstep( 0.58, 0.76, l );
  vec3 noon = mix( vec3( 0.88, 0.95, 1.07 ), mix( mix( vec3( 0.99, 1.01, 1.04 ), vec3( 1.06, 1.04, 1.0 ), snow ), mix( vec3( 1.02 ), vec3( 1.09, 1.03, 0.92 ), smoothstep( 0.5, 0.85, pale ) ), warm ), sunlit );
  vec3 evening = mix( vec3( 0.95, 0.9, 1.05 ), mix( vec3( 1.2, 0.98, 0.94 ), vec3( 1.3, 1.02, 0.7 ), warm * ( 1.0 - smoothstep( 0.7, 0.85, pale ) * smoothstep( 0.4, 0.6, l ) ) ), sunlit );
  c *= mix( mix( vec3( 1.0 ), noon, uOpenDay ), evening, uGold );
`;

/**
 * Film bleaches whatever is much brighter than white, and embers, brews and runes would all end in the same pale
 * yellow. A strong colour is therefore dimmed before it reaches the film; grey light stays as it is.
 */
export const KEEP_HUE = /* glsl */ `
vec3 keepHue( vec3 color ) {
  float top = max( color.r, max( color.g, color.b ) );
  float pure = 1.0 - min( color.r, min( color.g, color.b ) ) / max( top, 0.0001 );
  float over = max( top - 0.8, 0.0 );
  return color * ( top - over + over / ( 1.0 + 2.2 * over * pure * pure ) ) / max( top, 0.0001 );
}`;

const STUB = "vec3 CustomToneMapping( vec3 color ) { return color; }";

/** Direct drawing has no pass for the grade, so it becomes a part of every material's tone mapping. */
export function installGradeToneMapping(renderer: WebGLRenderer): void {
  ShaderChunk.tonemapping_pars_fragment = ShaderChunk.tonemapping_pars_fragment.replace(
    STUB,
    /* glsl */ `${KEEP_HUE}
uniform float uOpenDay;
uniform float uLift;
uniform float uGold;
vec3 CustomToneMapping( vec3 color ) {
  vec3 c = ACESFilmicToneMapping( keepHue( color ) );
  c = mix( 1.055 * pow( max( c, vec3( 0.0031308 ) ), vec3( 1.0 / 2.4 ) ) - 0.055, 12.92 * c, vec3( lessThan( c, vec3( 0.0031308 ) ) ) );
  ${gradeSteps(String(SATURATION), String(CONTRAST))}
  c = clamp( c, 0.0, 1.0 );
  return mix( pow( ( c + 0.055 ) / 1.055, vec3( 2.4 ) ), c / 12.92, vec3( lessThan( c, vec3( 0.04045 ) ) ) );
}`,
  );
  renderer.toneMapping = CustomToneMapping;
  // Where the library draws, it copies a shader's uniforms for each material. These are the same for all.
  const { clone } = UniformsUtils;
  UniformsUtils.clone = (uniforms) => Object.assign(clone(uniforms), { uOpenDay, uLift, uGold });
}
