import { Color, type ColorRepresentation, Object3D, PlaneGeometry } from "three";
import { TAU } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import { FLAME_SHAPE } from "../materials/flame";
import { uTime } from "../uniforms";
import type { Effects } from "./effects";
import { glowEnd } from "./glow";
import { drawnAt, GroundPiece } from "./ground";
import { showEmbers } from "./ground-marks";
import { Swarm, swarmMaterial, writeFour } from "./swarm";

/** Fire that spells make, in one draw call. It looks like that of torches and hearths. */

const VERTEX = /* glsl */ `
attribute vec4 spot; // place and width
attribute vec4 tone; // colour and strength
attribute vec4 how; // height, and its own time
varying vec2 vUv;
varying vec4 vTone;
varying float vOwn;
void main() {
	vUv = uv;
	vTone = tone;
	vOwn = how.y;
	vec3 right = normalize( vec3( viewMatrix[ 0 ][ 0 ], 0.0, viewMatrix[ 2 ][ 0 ] ) );
	vec3 at = spot.xyz + right * position.x * spot.w + vec3( 0.0, position.y * how.x, 0.0 );
	gl_Position = projectionMatrix * viewMatrix * vec4( at, 1.0 );
}`;

const FRAGMENT = /* glsl */ `
uniform float uTime;
varying vec2 vUv;
varying vec4 vTone;
varying float vOwn;
${FLAME_SHAPE}
void main() {
	float t = uTime + vOwn;
	vec4 fire = flame( vUv, t, vTone.rgb );
	// Tongues within the flame: a large one would else be a mere drop of light. They eat it up as it dies.
	float tongue = turmoil( vec2( vUv.x * 7.0, vUv.y * 5.0 - 4.0 * t ) );
	float eaten = 1.0 - clamp( 0.2 + 0.55 * vTone.a, 0.0, 1.0 );
	float alpha = fire.a * smoothstep( 0.15 + 0.75 * eaten, 0.6 + 0.6 * eaten, tongue + 0.3 * fire.a );
	if ( alpha < 0.003 ) discard;
	float heat = smoothstep( 0.35, 1.15, fire.a * ( 0.2 + 1.2 * tongue ) ) * ( 1.0 - 0.6 * vUv.y );
	vec3 color = mix( vTone.rgb * vec3( 0.95, 0.7, 0.5 ), vec3( 1.15, 0.6, 0.18 ), heat );
${glowEnd("color", "alpha", 0.4)}`;

export function flameSwarm(parent: Object3D): Swarm {
  const square = new PlaneGeometry(1, 1);
  square.translate(0, 0.5, 0);
  const material = swarmMaterial("flames of spells", VERTEX, FRAGMENT, { uTime });
  return new Swarm(parent, square, material, ["spot", "tone", "how"], 5);
}

/** The default colour of a flame. */
const EMBER = new Color(1, 0.25, 0.02);

/** One flame: an empty object in the scene, which burns until it is taken out or its time is over. */
export class Flame extends Object3D {
  readonly color: Color;
  /** Metres. */
  readonly wide: number;
  readonly high: number;
  strength: number;
  readonly own = nativeRandom() * 10;
  /** Draws the rim of this burning ground instead. */
  rim: GroundPiece | null = null;

  constructor(wide: number, high: number, strength: number, color?: ColorRepresentation) {
    super();
    this.wide = wide;
    this.high = high;
    this.strength = strength;
    this.color = color === undefined ? EMBER : new Color(color);
  }
}

export function light(fx: Effects, flame: Flame, x: number, y: number, z: number): Flame {
  flame.position.set(x, y, z);
  fx.scene.add(flame);
  fx.fires.push(flame);
  return flame;
}

/** How far the fire of a field reaches, metres, and how its flames stand: number and radius of each ring. */
const FIELD = 2.6;
const RINGS = [
  [12, 2.25, 0.9],
  [6, 1.2, 1.15],
] as const;

/** Ground that burns as far as its rim shows. */
export function lightField(fx: Effects, x: number, y: number, z: number): Flame[] {
  const rim = new Flame(FIELD, 0, 1, 0xff6a1a);
  rim.rim = new GroundPiece().lay(fx.world, x, y, z, FIELD, 0.06);
  const flames = [light(fx, rim, x, y, z)];
  for (const [count, radius, size] of RINGS)
    for (let k = 0; k < count; k++) {
      const a = ((k + 0.3 * nativeRandom()) / count) * TAU;
      const fxAt = x + Math.cos(a) * radius;
      const fzAt = z + Math.sin(a) * radius;
      flames.push(light(fx, new Flame(size, 1.9 * size, 1.4), fxAt, drawnAt(fx.world, fxAt, fzAt), fzAt));
    }
  flames.push(light(fx, new Flame(1.15, 2.3, 1.4), x, y, z));
  return flames;
}

/** Draws all that still burn. Whoever took a flame out of the scene has put it out. */
export function showFires(fx: Effects): void {
  const { fires, flames } = fx;
  flames.clear();
  let kept = 0;
  for (const fire of fires) {
    if (!fire.parent) continue;
    fires[kept++] = fire;
    const { position, color, strength, wide, high, own } = fire;
    if (fire.rim) {
      showEmbers(fx, fire.rim, color, 0.9 * strength, uTime.value);
      continue;
    }
    const at = flames.next();
    writeFour(flames.data, at, position.x, position.y, position.z, wide);
    writeFour(flames.data, at + 4, color.r, color.g, color.b, strength);
    writeFour(flames.data, at + 8, high, own, 0, 0);
  }
  fires.length = kept;
  flames.flush();
}
