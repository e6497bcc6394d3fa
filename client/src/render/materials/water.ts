import {
  ClampToEdgeWrapping,
  Color,
  DataTexture,
  DataUtils,
  HalfFloatType,
  LinearFilter,
  RedFormat,
  ShaderMaterial,
  Vector4,
} from "three";
import type { TextureSet, WaterMaterial, WaterUniforms } from "../types";
import { uTime, waterLight } from "../uniforms";

const VERTEX = /* glsl */ `
uniform float uTime;
attribute float depth;
varying vec3 vWorld;
varying float vDepth;
void main() {
	vec3 p = position;
	p.y += sin( p.x * 0.3 + 1.2 * uTime ) * 0.04 + cos( p.z * 0.25 + uTime ) * 0.04;
	vDepth = depth;
	vec4 world = modelMatrix * vec4( p, 1.0 );
	vWorld = world.xyz;
	gl_Position = projectionMatrix * viewMatrix * world;
}`;

const FRAGMENT = /* glsl */ `
uniform float uTime;
uniform sampler2D tN;
uniform vec3 uSun;
uniform vec3 uSunCol;
uniform vec3 uSky;
uniform vec3 uDeep;
uniform vec3 uShallow;
uniform vec3 uFog;
uniform float uFogNear;
uniform float uFogFar;
uniform float uLight;
uniform sampler2D uHT;
uniform vec4 uHB;
uniform float uWY;
uniform float uDMul;
uniform float uUseH;
uniform float uRefl;
uniform float uSurf;
varying vec3 vWorld;
varying float vDepth;
void main() {
	float dp = vDepth;
	if ( uUseH > 0.5 ) {
		dp = max( 0.0, uWY - texture2D( uHT, ( vWorld.xz - uHB.xy ) * uHB.zw ).r ) * uDMul;
	}
	vec2 a = texture2D( tN, vWorld.xz * 0.05 + vec2( 0.012, 0.008 ) * uTime ).xy * 2.0 - 1.0;
	vec2 b = texture2D( tN, vWorld.xz * 0.11 + vec2( - 0.01, 0.017 ) * uTime ).xy * 2.0 - 1.0;
	vec3 n = normalize( vec3( a.x + b.x, 1.8, - ( a.y + b.y ) ) );

	vec3 toCamera = cameraPosition - vWorld;
	float far = length( toCamera );
	vec3 view = toCamera / far;
	float grazing = 1.0 - max( dot( n, view ), 0.0 );
	float fresnel = ( grazing * grazing * grazing * 0.85 + 0.08 ) * uRefl;
	float glint = max( dot( reflect( - view, n ), normalize( uSun ) ), 0.0 );
	float spec = pow( glint, 120.0 ) * 3.0 + pow( glint, 12.0 ) * 0.15;

	vec3 color = mix( uShallow, uDeep, clamp( dp / 3.0, 0.0, 1.0 ) ) * uLight;
	color = mix( color, uSky * uLight, fresnel ) + uSunCol * spec;

	// White foam on water that mirrors, mud on dull water.
	float foam = ( 1.0 - smoothstep( 0.0, 0.35, dp ) )
		* ( 0.5 + 0.5 * sin( 2.0 * uTime + 1.7 * vWorld.x + 1.3 * vWorld.z ) );
	vec3 shore = mix( uShallow * 1.5, vec3( 0.75, 0.8, 0.8 ), clamp( uRefl, 0.0, 1.0 ) ) * uLight;
	color = mix( color, shore, foam * 0.5 );

	// The water thins out before the ground cuts it, so no straight line shows.
	float alpha = mix( 0.35, 0.93, smoothstep( 0.0, 1.6, dp ) ) * smoothstep( 0.0, 0.3, dp / min( uDMul, 2.0 ) );
	// A rim of foam laps up the shore and sinks back, here sooner and there later.
	float lap = 0.09 + 0.05 * sin( 0.8 * uTime + 0.35 * vWorld.x - 0.2 * vWorld.z ) + 0.05 * ( a.x + b.y );
	float rim = smoothstep( 0.055, 0.0, abs( dp - lap ) ) * smoothstep( -0.5, 0.4, a.y + b.x );
	color = mix( color, shore, 0.7 * rim );
	alpha = max( alpha, 0.5 * rim * clamp( uRefl, 0.0, 1.0 ) );
	if ( uSurf > 0.0 && dp < 1.4 ) {
		// Waves run up the shore one after the other: a front of foam, and torn lace behind it.
		float torn = smoothstep( 0.5, 0.05, abs( a.x + b.y ) );
		float along = 0.35 * sin( 0.045 * ( vWorld.x + 1.3 * vWorld.z ) ) + 0.12 * ( a.y + b.x );
		float surf = 0.0;
		for ( float k = 0.0; k < 1.0; k += 0.5 ) {
			float way = fract( 0.11 * uTime + k + along );
			float front = 1.15 * pow( 1.0 - way, 1.4 );
			float behind = dp - front;
			float lace = smoothstep( 0.0, 0.03, behind ) * smoothstep( 0.45, 0.05, behind );
			surf += ( smoothstep( 0.07, 0.0, abs( behind ) ) + 0.75 * torn * lace ) * sin( 3.14159 * way );
		}
		surf = clamp( surf, 0.0, 1.0 ) * uSurf;
		color = mix( color, vec3( 0.78, 0.83, 0.84 ) * uLight, 0.85 * surf );
		alpha = max( alpha, 0.9 * surf );
	}
	color = mix( color, uFog, smoothstep( uFogNear, uFogFar, far ) );
	gl_FragColor = vec4( color, alpha );
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

function waterWith(uniforms: WaterUniforms): WaterMaterial {
  const material = new ShaderMaterial({
    name: "water",
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    transparent: true,
    depthWrite: false,
    fog: false,
  }) as unknown as WaterMaterial;
  material.uniforms = uniforms;
  // Clones have colours of their own, and share time, sun and fog with the lake: one write reaches them all.
  material.clone = function (this: WaterMaterial) {
    const { uDeep, uShallow, uRefl, uSurf } = this.uniforms;
    const twin = waterWith({
      ...this.uniforms,
      uDeep: { value: uDeep.value.clone() },
      uShallow: { value: uShallow.value.clone() },
      uRefl: { value: uRefl.value },
      uSurf: { value: uSurf.value },
    });
    twin.side = this.side;
    twin.userData = { ...this.userData };
    return twin;
  };
  return material;
}

/** The water of lakes, swamps and coasts. `depth` per vertex is its depth in metres, unless one is baked. */
export const waterMaterial = (textures: Pick<TextureSet, "waterN">): WaterMaterial =>
  waterWith({
    uTime,
    tN: { value: textures.waterN },
    ...waterLight,
    uDeep: { value: new Color(0x0e3444) },
    uShallow: { value: new Color(0x3a7f80) },
    uHT: { value: null },
    uHB: { value: new Vector4(0, 0, 0, 1) },
    uWY: { value: 0 },
    uDMul: { value: 1 },
    uUseH: { value: 0 },
    uRefl: { value: 1 },
    uSurf: { value: 0 },
  });

/**
 * Gives a water the heights of the ground below it, so that the shore is soft at every pixel.
 * The frame is in world metres. Whoever made the water frees the texture that comes back.
 */
export function bakeWaterDepth(
  material: WaterMaterial,
  heightAt: (x: number, z: number) => number,
  x0: number,
  z0: number,
  width: number,
  depth: number,
  waterY = 0,
  depthMul = 1,
  size = 256,
): DataTexture {
  const heights = new Uint16Array(size * size);
  for (let j = 0; j < size; j++) {
    const z = z0 + ((j + 0.5) / size) * depth;
    for (let i = 0; i < size; i++) {
      heights[j * size + i] = DataUtils.toHalfFloat(heightAt(x0 + ((i + 0.5) / size) * width, z));
    }
  }
  const texture = new DataTexture(heights, size, size, RedFormat, HalfFloatType);
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearFilter;
  texture.wrapS = ClampToEdgeWrapping;
  texture.wrapT = ClampToEdgeWrapping;
  texture.needsUpdate = true;
  // New objects: clones that share the other uniforms keep their own ground.
  const { uniforms } = material;
  uniforms.uHT = { value: texture };
  uniforms.uHB = { value: new Vector4(x0, z0, 1 / width, 1 / depth) };
  uniforms.uWY = { value: waterY };
  uniforms.uDMul = { value: depthMul };
  uniforms.uUseH = { value: 1 };
  return texture;
}
