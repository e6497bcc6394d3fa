/*
 * Extends the library's output pass with a grade, by editing its shader text once in the
 * constructor. While uOpenDay is above 0, a render first shrinks the incoming frame into a 40 by
 * 24 target of brightness and sunshine; the inherited render then draws the full frame and reads
 * that target as tWide. The vertex stage takes one exposure from it, the fragment stage compares
 * each pixel with it. uOpenDay, uLift and uGold are uniform objects shared with ../uniforms, so
 * changes there need no copying.
 */
import {
  type IUniform,
  Matrix3,
  type PerspectiveCamera,
  ShaderMaterial,
  type Texture,
  Vector2,
  Vector3,
  type WebGLRenderer,
  WebGLRenderTarget,
} from "three";
import { OutputPass } from "three/examples/jsm/postprocessing/OutputPass.js";
import { FullScreenQuad } from "three/examples/jsm/postprocessing/Pass.js";
import { CLOUDS } from "../materials/clouds";
import { replaceOnce } from "../materials/patch";
import { uGold, uLift, uOcc, uOpenDay, uTime } from "../uniforms";
import { CONTRAST, gradeSteps, KEEP_HUE, SATURATION } from "./grade";
import { quadVertex } from "./occlusion-shaders";

/** How bright a place looks, 0 to 1, for light of any strength. */
const BRIGHTNESS = /* glsl */ `
float brightness( vec3 light ) {
  float l = dot( light, vec3( 0.2126, 0.7152, 0.0722 ) );
  return sqrt( l / ( 0.6 + l ) );
}`;

/** Columns and rows of the small copy that tells how bright the frame is round a place. */
const WIDE = [40, 24] as const;
/**
 * Size of one cell in texture coordinates: 1/40 and 1/24 become 0.025000 and 0.041667. Fixed
 * decimals keep each a valid shader float.
 */
const WIDE_CELL = `vec2( ${WIDE.map((count) => (1 / count).toFixed(6))} )`;

export interface GradeUniforms {
  [name: string]: IUniform;
  tDiffuse: IUniform<Texture | null>;
  /** How bright the frame is round each place, and how sunny the ground is there. */
  tWide: IUniform<Texture | null>;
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
  /** One pixel, as a share of the frame. */
  uPixel: IUniform<Vector2>;
}

/**
 * Tone mapping, output colours, then grade, vignette, ghost look, wounds and grain.
 *
 * By day every thing stands out from what lies round it, as to an eye that moves: what is brighter than its
 * surroundings gets brighter, what is darker gets darker, and fine lines are crisp. In a wood's shade the eye opens.
 */
export class GradePass extends OutputPass {
  /**
   * Type only: a real field would be initialised after super() and could wipe the uniforms that
   * OutputPass has made.
   */
  declare uniforms: GradeUniforms;
  private readonly wide = new WebGLRenderTarget(...WIDE, { depthBuffer: false });
  private readonly frame: IUniform<Texture | null> = { value: null };
  /** From a place in the frame to the level ground under it, seen from the player. */
  private readonly toGround = new Matrix3();
  private readonly camera: PerspectiveCamera;
  /**
   * Red gets the mean brightness of 8 by 8 samples, spread from -0.4375 to 0.4375 of a cell round
   * its centre; green gets the sunshine where the view ray meets the ground. The initialiser reads
   * frame and toGround, so those fields must stay above it.
   */
  private readonly shrink = new ShaderMaterial({
    vertexShader: quadVertex,
    fragmentShader: /* glsl */ `
varying vec2 vUv;
uniform sampler2D tFrame;
uniform mat3 uToGround;
uniform vec3 uPlayer;
uniform float uTime;
${BRIGHTNESS}
${CLOUDS}
void main() {
  float sum = 0.0;
  for ( int i = 0; i < 64; i++ ) {
    vec2 at = ( vec2( mod( float( i ), 8.0 ), floor( float( i ) / 8.0 ) ) - 3.5 ) / 8.0;
    sum += brightness( texture2D( tFrame, vUv + at * ${WIDE_CELL} ).rgb );
  }
  vec3 ground = uToGround * vec3( 2.0 * vUv - 1.0, 1.0 );
  gl_FragColor = vec4( sum / 64.0, sunshine( uPlayer.xz + ground.xy / ground.z, uPlayer.xz, uTime ), 0.0, 1.0 );
}`,
    uniforms: { tFrame: this.frame, uToGround: { value: this.toGround }, uPlayer: uOcc, uTime },
    depthTest: false,
    depthWrite: false,
    toneMapped: false,
  });
  private readonly quad = new FullScreenQuad(this.shrink);

  constructor(camera: PerspectiveCamera) {
    super();
    this.camera = camera;
    // Added to the existing object, because the pass's material already refers to it. This uTime
    // is the pass's own, apart from the shared one that shrink uses.
    Object.assign(this.uniforms, {
      tWide: { value: this.wide.texture },
      uPixel: { value: new Vector2() },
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
    const { fragmentShader, vertexShader } = this.material;
    // Fifteen samples of the small copy give one exposure for the whole frame; taken per vertex,
    // they are not repeated for each pixel. With uOpenDay at 1, a mean of 0.37 or more gives 1,
    // 0.3 gives about 1.13, and 0.25 reaches the limit of 1.25.
    this.material.vertexShader = replaceOnce(
      vertexShader,
      "void main() {",
      /* glsl */ `
uniform sampler2D tWide;
uniform float uOpenDay;
varying float vEye;
void main() {
  float light = 0.0;
  for ( int i = 0; i < 15; i++ ) {
    vec2 at = ( vec2( mod( float( i ), 5.0 ), floor( float( i ) / 5.0 ) ) + 0.5 ) / vec2( 5.0, 3.0 );
    light += texture2D( tWide, at ).r / 15.0;
  }
  vEye = mix( 1.0, clamp( pow( 0.37 / max( light, 0.1 ), 0.6 ), 1.0, 1.25 ), uOpenDay );`,
    );
    // Cuts off main's closing brace, so that the grade can follow the library's tone mapping and
    // colour conversion; the appended text closes main again.
    const end = fragmentShader.lastIndexOf("}");
    const declared = /* glsl */ `
uniform float uTime, uVig, uSat, uCon, uGhost, uHurt, uOpenDay, uLift, uGold;
uniform vec3 uTint;
uniform vec2 uPixel;
uniform sampler2D tWide;
varying float vEye;
${KEEP_HUE}
${BRIGHTNESS}
void main() {`;
    const main = replaceOnce(fragmentShader.slice(0, end), "void main() {", declared);
    const read = "gl_FragColor = texture2D( tDiffuse, vUv );";
    // Brightness is measured right after the read, before tone mapping changes the colour. With
    // here 0.6, near 0.5 and wide.r 0.4, apart is ( 0.05 + 0.07 ) / 0.6 = 0.2: at uOpenDay 1 and l
    // up to 0.5 the pixel gets 1.2 times brighter, before vEye. The inserted pieces must also
    // declare l and snow.
    this.material.fragmentShader =
      replaceOnce(
        main,
        read,
        `${read}
  float here = brightness( gl_FragColor.rgb );
  float near = 0.0;
  vec2 wide = vec2( 0.0 );
  for ( int i = 0; i < 4; i++ ) {
    vec2 corner = 2.0 * vec2( mod( float( i ), 2.0 ), floor( float( i ) / 2.0 ) ) - 1.0;
    near += 0.25 * brightness( texture2D( tDiffuse, vUv + corner * uPixel ).rgb );
    wide += 0.25 * texture2D( tWide, vUv + 0.5 * corner * ${WIDE_CELL} ).rg;
  }
  gl_FragColor.rgb = keepHue( gl_FragColor.rgb );`,
      ) +
      /* glsl */ `
  vec3 c = gl_FragColor.rgb;
  ${gradeSteps("uSat", "uCon")}
  float apart = clamp( 0.5 * ( here - near ) + 0.35 * ( here - wide.r ), -0.4, 0.4 ) / max( here, 0.1 );
  // What is white already, as snow on dark boughs, keeps its shades.
  c *= vEye * ( 1.0 + uOpenDay * min( apart, 0.3 * ( 1.0 - smoothstep( 0.5, 0.9, l ) ) ) );
  c -= 0.4 * uOpenDay * max( c - 0.8, 0.0 );
  // What shines keeps its own colour and, at the rim, its light: cold or dimmed gold would be olive.
  float shine = smoothstep( 0.7, 0.95, max( c.r, max( c.g, c.b ) ) );
  c *= mix( uTint, vec3( 1.0 ), 0.8 * shine );
  // Under a cloud snow is blue, red earth deeply red, and all else a little cooler.
  vec3 shade = mix( vec3( 0.68, 0.78, 0.92 ), vec3( 0.74, 0.66, 0.7 ), smoothstep( 0.05, 0.2, c.r - c.g ) );
  vec3 sky = mix( mix( shade, vec3( 0.71, 0.8, 0.92 ), snow ), mix( vec3( 1.1, 1.08, 1.04 ), vec3( 1.0 ), snow ), wide.g );
  c *= mix( vec3( 1.0 ), sky, uOpenDay * ( 1.0 - shine * ( 1.0 - snow ) ) );
  float v = 1.0 - smoothstep( 0.18, 0.82, 1.35 * length( ( vUv - 0.5 ) * vec2( 1.0, 0.85 ) ) );
  // By day the rim is a cold shade, and the hero stands in a pool of sunlight.
  vec3 rim = mix( vec3( 1.0 - uVig ), vec3( 0.87, 0.89, 0.92 ), uOpenDay );
  c *= mix( vec3( 1.0 ), rim, ( 1.0 - v ) * ( 1.0 - 0.7 * shine ) );
  vec2 aside = ( vUv - 0.5 ) * vec2( 1.6, 1.0 );
  // Sand and snow are bright enough.
  float dark = 1.0 - 0.75 * smoothstep( 0.5, 0.8, dot( c, vec3( 0.2126, 0.7152, 0.0722 ) ) );
  c *= 1.0 + vec3( 0.05, 0.04, 0.02 ) * uOpenDay * dark * exp( - 9.0 * dot( aside, aside ) );
  c = mix( c, l * vec3( 0.7, 0.88, 1.2 ), uGhost );
  c = mix( c, c * vec3( 1.4, 0.5, 0.45 ), uHurt * ( 1.0 - v ) );
  float grain = fract( sin( dot( vUv * 913.0 + uTime, vec2( 12.9898, 78.233 ) ) ) * 43758.5453 );
  gl_FragColor = vec4( clamp( c + ( grain - 0.5 ) * 0.022, 0.0, 1.0 ), 1.0 );
}`;
  }

  override setSize(width: number, height: number): void {
    this.uniforms.uPixel.value.set(1 / width, 1 / height);
  }

  override render(
    renderer: WebGLRenderer,
    write: WebGLRenderTarget,
    read: WebGLRenderTarget,
    ...rest: [number, boolean]
  ): void {
    // At 0 the small copy may be stale: the grade weights each use of it by uOpenDay, so this draw
    // can be skipped.
    if (uOpenDay.value > 0) {
      this.frame.value = read.texture;
      this.findGround();
      renderer.setRenderTarget(this.wide);
      this.quad.render(renderer);
    }
    super.render(renderer, write, read, ...rest);
  }

  /**
   * A view ray d meets the player's level after up / d.y steps. Seen from the player, that point
   * lies at ( d.x * up + d.y * east ) / d.y, and likewise for south. The rows yield both
   * numerators and the shared divisor d.y, hence the shader's division by ground.z. The camera's
   * position is taken as a world place, so it must have no moved parent.
   */
  private findGround(): void {
    const { matrixWorld, projectionMatrix, position } = this.camera;
    const [rx = 0, ry = 0, rz = 0, , ux = 0, uy = 0, uz = 0, , bx = 0, by = 0, bz = 0] = matrixWorld.elements;
    const wide = 1 / (projectionMatrix.elements[0] ?? 1);
    const high = 1 / (projectionMatrix.elements[5] ?? 1);
    const { x, y, z } = uOcc.value;
    const [east, up, south] = [position.x - x, y - position.y, position.z - z];
    // biome-ignore format: a matrix reads by rows
    this.toGround.set(
      wide * (rx * up + ry * east), high * (ux * up + uy * east), -bx * up - by * east,
      wide * (rz * up + ry * south), high * (uz * up + uy * south), -bz * up - by * south,
      wide * ry, high * uy, -by,
    );
  }

  override dispose(): void {
    super.dispose();
    this.wide.dispose();
    // The quad frees just its geometry, so this material needs its own call.
    this.shrink.dispose();
    this.quad.dispose();
  }
}
