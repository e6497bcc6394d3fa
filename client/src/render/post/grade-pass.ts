import { type IUniform, type Texture, Vector3 } from "three";
import { OutputPass } from "three/examples/jsm/postprocessing/OutputPass.js";
import { replaceOnce } from "../materials/patch";
import { uGold, uLift, uOpenDay } from "../uniforms";
import { CONTRAST, gradeSteps, KEEP_HUE, SATURATION } from "./grade";

export interface GradeUniforms {
  [name: string]: IUniform;
  tDiffuse: IUniform<Texture | null>;
  /** Seconds, for the grain. */
  uTime: IUniform<number>;
  /** Strength of the darkened rim. */
  uVig: IUniform<number>;
  uSat: IUniform<number>;
  uCon: IUniform<number>;
  /** 0 to 1. */
  uGhost: IUniform<number>;
  /** Strength of the red edges after a wound, from 0 up. */
  uHurt: IUniform<number>;
  uTint: IUniform<Vector3>;
}

/** Tone mapping, output colours, then grade, vignette, ghost look, wounds and grain. */
export class GradePass extends OutputPass {
  declare uniforms: GradeUniforms;

  constructor() {
    super();
    Object.assign(this.uniforms, {
      uTime: { value: 0 },
      uVig: { value: 0.42 },
      uSat: { value: SATURATION },
      uCon: { value: CONTRAST },
      uGhost: { value: 0 },
      uHurt: { value: 0 },
      uTint: { value: new Vector3(1, 1, 1) },
      uOpenDay,
      uLift,
      uGold,
    });
    const { fragmentShader } = this.material;
    const end = fragmentShader.lastIndexOf("}");
    const declared = /* glsl */ `
uniform float uTime, uVig, uSat, uCon, uGhost, uHurt, uOpenDay, uLift, uGold;
uniform vec3 uTint;
${KEEP_HUE}
void main() {`;
    const main = replaceOnce(fragmentShader.slice(0, end), "void main() {", declared);
    const read = "gl_FragColor = texture2D( tDiffuse, vUv );";
    this.material.fragmentShader =
      replaceOnce(main, read, `${read}\n  gl_FragColor.rgb = keepHue( gl_FragColor.rgb );`) +
      /* glsl */ `
  vec3 c = gl_FragColor.rgb;
  ${gradeSteps("uSat", "uCon")}
  // What shines keeps its own colour and, at the rim, its light: cold or dimmed gold would be olive.
  float shine = smoothstep( 0.7, 0.95, max( c.r, max( c.g, c.b ) ) );
  c *= mix( uTint, vec3( 1.0 ), 0.8 * shine );
  float v = 1.0 - smoothstep( 0.18, 0.82, 1.35 * length( ( vUv - 0.5 ) * vec2( 1.0, 0.85 ) ) );
  // By day the rim is a cold shade, and the hero stands in a pool of sunlight.
  vec3 rim = mix( vec3( 1.0 - uVig ), vec3( 0.7, 0.74, 0.8 ), uOpenDay );
  c *= mix( vec3( 1.0 ), rim, ( 1.0 - v ) * ( 1.0 - 0.7 * shine ) );
  vec2 aside = ( vUv - 0.5 ) * vec2( 1.6, 1.0 );
  // Sand and snow are bright enough.
  float dark = 1.0 - 0.75 * smoothstep( 0.5, 0.8, dot( c, vec3( 0.2126, 0.7152, 0.0722 ) ) );
  c *= 1.0 + vec3( 0.13, 0.11, 0.07 ) * uOpenDay * dark * exp( - 9.0 * dot( aside, aside ) );
  c = mix( c, l * vec3( 0.7, 0.88, 1.2 ), uGhost );
  c = mix( c, c * vec3( 1.4, 0.5, 0.45 ), uHurt * ( 1.0 - v ) );
  float grain = fract( sin( dot( vUv * 913.0 + uTime, vec2( 12.9898, 78.233 ) ) ) * 43758.5453 );
  gl_FragColor = vec4( clamp( c + ( grain - 0.5 ) * 0.022, 0.0, 1.0 ), 1.0 );
}`;
  }
}
