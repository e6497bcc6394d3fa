/*
 * Draws flames on a flat quad whose picture is computed in the shader, without a texture.
 * `flameBillboard` builds the quad and takes its material from `flameMaterial`; the vertex shader
 * turns it to the camera, and the fragment shader blends a night look with a day look. `uTime` and
 * `uOpenDay` are the shared uniform objects themselves, so one write reaches the flames made here,
 * while colour, intensity and seed belong to each material. A material's `clone()` copies its
 * uniforms and would lose that link.
 */
import {
  Color,
  type ColorRepresentation,
  CustomBlending,
  type IUniform,
  Mesh,
  OneFactor,
  OneMinusSrcAlphaFactor,
  PlaneGeometry,
  ShaderMaterial,
} from "three";
import { nativeRandom } from "../../base/random";
import { uOpenDay, uTime } from "../uniforms";

/**
 * Only place and scale are taken from the model matrix, so turning the mesh has no effect. The
 * view matrix's first row is the camera's right; its y is dropped so that a rolling camera does
 * not tilt the foot. At scale 2 the corner ( 0.5, 1.6 ) lands 1 m aside and 3.2 m up.
 */
const VERTEX = /* glsl */ `
varying vec2 vUv;
void main() {
	vUv = uv;
	vec3 foot = ( modelMatrix * vec4( 0.0, 0.0, 0.0, 1.0 ) ).xyz;
	// Along the frame's own horizon: flames at the rim of the view then stand as straight as those in its middle.
	vec3 right = normalize( vec3( viewMatrix[ 0 ][ 0 ], 0.0, viewMatrix[ 2 ][ 0 ] ) );
	vec3 at = foot + right * position.x * length( modelMatrix[ 0 ].xyz )
		+ vec3( 0.0, position.y * length( modelMatrix[ 1 ].xyz ), 0.0 );
	gl_Position = projectionMatrix * viewMatrix * vec4( at, 1.0 );
}`;

/** What a flame looks like, at a point of its picture and a time: colour and how much of it there is. */
export const FLAME_SHAPE = /* glsl */ `
float lattice( vec2 p ) {
	return fract( sin( dot( p, vec2( 127.1, 311.7 ) ) ) * 43758.5453 );
}
float noise( vec2 p ) {
	vec2 i = floor( p );
	vec2 f = fract( p );
	f = f * f * ( 3.0 - 2.0 * f );
	return mix(
		mix( lattice( i ), lattice( i + vec2( 1.0, 0.0 ) ), f.x ),
		mix( lattice( i + vec2( 0.0, 1.0 ) ), lattice( i + vec2( 1.0, 1.0 ) ), f.x ), f.y );
}
float turmoil( vec2 p ) {
	float sum = 0.0;
	float gain = 0.5;
	for ( int i = 0; i < 4; i ++ ) {
		sum += gain * noise( p );
		p *= 2.1;
		gain *= 0.5;
	}
	return sum;
}
vec4 flame( vec2 at, float t, vec3 tint ) {
	float n = turmoil( vec2( at.x * 4.0, at.y * 3.0 - 2.6 * t ) );
	// Widest a little above the wood, and drawn in below.
	float halfWidth = ( ( 1.0 - at.y ) * 0.55 + 0.08 ) * smoothstep( - 0.12, 0.3, at.y );
	float f = 1.0 - smoothstep( 0.25 * halfWidth, halfWidth, abs( at.x - 0.5 + ( n - 0.5 ) * 0.25 * at.y ) );
	f *= 1.0 - smoothstep( 0.1, 1.0, at.y + ( n - 0.5 ) * 0.6 );
	f *= smoothstep( 0.0, 0.12, at.y );
	f = smoothstep( 0.05, 0.9, f * ( 0.6 + n ) );
	float heat = smoothstep( 0.35, 0.95, f ) * ( 1.0 - 0.8 * smoothstep( 0.1, 0.7, at.y ) );
	return vec4( mix( tint * 0.55, vec3( 1.0, 0.55, 0.15 ), heat ), f );
}`;

/**
 * Colour comes out already multiplied by its cover. Night has alpha 0 and leaves all that is
 * behind; day has alpha `there` and hides it. At `uOpenDay` 0.25 three quarters of the added light
 * remain. By day, noise of 0.5 in the middle gives 0.2 + 0.95 * 0.5 = 0.675, so that tongue ends
 * two thirds up.
 */
const FRAGMENT = /* glsl */ `
uniform float uTime;
uniform vec3 uCol;
uniform float uInt;
uniform float uSeed;
uniform float uOpenDay;
varying vec2 vUv;
${FLAME_SHAPE}
void main() {
	float t = uTime + uSeed;
	vec4 fire = vec4( 0.0 );
	if ( uOpenDay < 1.0 ) {
		fire = flame( vUv, t, uCol );
		fire = vec4( fire.rgb * fire.a * uInt, 0.0 );
	}
	// Light that is merely added drowns in the day. There tongues of several heights stand before what is behind them,
	// white at their heart and dark at their tips.
	if ( uOpenDay > 0.0 ) {
		float x = vUv.x + 0.08 * vUv.y * sin( 7.0 * vUv.y - 4.0 * t );
		float side = 2.0 * x - 1.0;
		float deep = ( 1.0 - 2.6 * side * side ) * ( 0.2 + 0.95 * noise( vec2( 11.0 * x, 1.7 * t ) ) ) - vUv.y;
		float there = smoothstep( 0.0, 0.12, deep ) * smoothstep( 0.0, 0.05, vUv.y );
		vec3 body = mix( 0.3 * uCol, 1.1 * uCol, smoothstep( 0.05, 0.25, deep ) );
		vec3 lit = mix( body, 1.25 * uCol + vec3( 0.1, 0.45, 0.16 ), smoothstep( 0.2, 0.55, deep ) );
		fire = mix( fire, vec4( lit * there, there ), uOpenDay );
	}
	gl_FragColor = fire;
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

export type FlameMaterial = ShaderMaterial & {
  uniforms: { uTime: IUniform<number>; uCol: IUniform<Color>; uInt: IUniform<number>; uSeed: IUniform<number> };
};

/** What a colour argument may be; a triple is read as linear red, green and blue. */
export type FlameColor = ColorRepresentation | readonly [number, number, number];

/** A flame that always turns toward the camera. Each material flickers in its own time. */
export function flameMaterial(color: FlameColor = [1, 0.25, 0.02], intensity = 1.2): FlameMaterial {
  const uCol = new Color();
  // `in` throws on a string or number, so `typeof` comes first. A `Color` has no `length` and goes
  // to `set`, which copies it, so the caller's own stays untouched.
  if (typeof color === "object" && "length" in color) uCol.setRGB(color[0], color[1], color[2]);
  else uCol.set(color);
  // Depth is still tested, so walls hide the flame, but it is not written, so the quad's empty
  // corners hide nothing.
  return new ShaderMaterial({
    name: "flame",
    uniforms: {
      uTime,
      uOpenDay,
      uCol: { value: uCol },
      uInt: { value: intensity },
      uSeed: { value: nativeRandom() * 10 },
    },
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    transparent: true,
    depthWrite: false,
    // By night its alpha is 0, and it only adds light.
    blending: CustomBlending,
    blendSrc: OneFactor,
    blendDst: OneMinusSrcAlphaFactor,
    fog: false,
  }) as unknown as FlameMaterial;
}

/** A flame 1 m wide and 1.6 m high that stands on its origin, times `scale`. */
export function flameBillboard(scale = 1, color?: FlameColor, intensity?: number): Mesh<PlaneGeometry, FlameMaterial> {
  // The plane is centred on its origin; half its height lifts the lower edge to 0, where the
  // shader has the foot.
  const quad = new PlaneGeometry(1, 1.6);
  quad.translate(0, 0.8, 0);
  const mesh = new Mesh(quad, flameMaterial(color, intensity));
  mesh.scale.setScalar(scale);
  mesh.renderOrder = 5; // after the water
  return mesh;
}
