/** Pools of lava: plates of dark crust that drift on the glow beneath them, in ground that they have burnt. */
import { type BufferGeometry, Float32BufferAttribute, MeshStandardMaterial } from "three";
import { TAU } from "../../base/numbers";
import { flagsOf } from "../../render/flags";
import { turned } from "../../render/geometry/round-shapes";
import { surface } from "../../render/geometry/surface";
import { addPatch, afterStep } from "../../render/materials/patch";
import { uOpenDay, uTime } from "../../render/uniforms";
import type { Circle, World } from "../types";

/** Metres that one repeat of the flowing texture covers. */
const TILE = 4;

const HEAD = /* glsl */ `
#ifndef PLATE_TIME
	#define PLATE_TIME uTime
#endif
uniform float uTime;
#ifndef TONE_MAPPING
	uniform float uOpenDay;
#endif
varying vec2 vLava;
varying float vShore;

vec2 plateCentre( vec2 cell ) {
	vec2 p = vec2( dot( cell, vec2( 127.1, 311.7 ) ), dot( cell, vec2( 269.5, 183.3 ) ) );
	vec2 seed = fract( sin( p ) * 43758.5453 );
	// Two centres that met would leave no plate between them, only glow.
	return 0.5 + 0.26 * sin( 6.2831 * seed + PLATE_TIME * ( 0.1 + 0.15 * seed.yx ) );
}
// Distance to the nearest crack between two plates.
float crack( vec2 at ) {
	vec2 cell = floor( at );
	vec2 inside = at - cell;
	float first = 8.0;
	float second = 8.0;
	for ( int j = - 1; j <= 1; j ++ ) {
		for ( int i = - 1; i <= 1; i ++ ) {
			vec2 next = vec2( float( i ), float( j ) );
			float d = length( next + plateCentre( cell + next ) - inside );
			second = min( second, max( first, d ) );
			first = min( first, d );
		}
	}
	return second - first;
}
`;

/** The texture tells crust from melt; the shore cools first. */
const GLOW = /* glsl */ `
{
	float melt = 0.5;
	#ifdef USE_EMISSIVEMAP
		melt = clamp( dot( emissiveColor.rgb, vec3( 2.0 ) ), 0.0, 1.0 );
	#endif
	vec2 at = vLava + 0.35 * ( melt - 0.5 );
	float shore = smoothstep( 1.0, 0.45, vShore + 0.25 * ( melt - 0.5 ) );
	float wide = crack( at * 0.62 );
	float fine = crack( at * 1.9 + 7.0 );
	float heat = ( 1.0 - smoothstep( 0.02, 0.1 + 0.14 * shore, wide ) ) + 0.34 * ( 1.0 - smoothstep( 0.0, 0.13, fine ) );
	heat = clamp( heat * ( 0.35 + 0.65 * shore ) + 0.1 * shore * melt, 0.0, 1.3 );
	heat *= smoothstep( 1.0, 0.9, vShore );
	// Orange where it is thin, yellow where it is deep.
	totalEmissiveRadiance = emissive * heat * heat * mix( vec3( 0.8, 0.45, 0.4 ), vec3( 1.1, 2.0, 2.2 ), clamp( heat * 0.75, 0.0, 1.0 ) );
	// In the sun it would be one yellow sheet.
	totalEmissiveRadiance *= mix( vec3( 1.0 ), vec3( 0.62, 0.36, 0.25 ), uOpenDay );
}
`;

/** Charred ground that cracks open toward the pool. */
const SCORCH = /* glsl */ `
vec2 scorchAt = vLava * 0.7;
float scorchCrack = crack( scorchAt + 0.12 * sin( vLava.yx * 2.3 ) );
float scorchHeat = ( 1.0 - smoothstep( 0.01, 0.07, scorchCrack ) ) * smoothstep( 0.75, 0.0, vShore )
	* ( 0.8 + 0.2 * sin( uTime * 0.9 + vLava.x ) );
float scorchEdge = vShore + 0.22 * ( crack( scorchAt * 0.5 + 3.0 ) - 0.4 );
diffuseColor.a = max( 0.82 * smoothstep( 0.95, 0.2, scorchEdge ), scorchHeat );
`;

function lavaPatch(material: MeshStandardMaterial, key: string, patch: (fragment: string) => string): void {
  flagsOf(material).noShadow = true;
  addPatch(material, {
    kind: "lava",
    key,
    apply(shader) {
      Object.assign(shader.uniforms, { uTime, uOpenDay });
      const varyings = "attribute float shore;\nvarying vec2 vLava;\nvarying float vShore;";
      shader.vertexShader = afterStep(shader.vertexShader, "common", varyings);
      shader.vertexShader = afterStep(
        shader.vertexShader,
        "begin_vertex",
        "vLava = ( modelMatrix * vec4( transformed, 1.0 ) ).xz;\nvShore = shore;",
      );
      shader.fragmentShader = patch(afterStep(shader.fragmentShader, "common", HEAD));
    },
  });
}

/** Flat things on the ground must win against it. */
const ON_GROUND = { polygonOffset: true, polygonOffsetFactor: -2, polygonOffsetUnits: -2 };

/** The lava of one area. It flows with the texture that all lava of the world shares. */
export function lavaMaterial({ lavaTex }: Pick<World, "lavaTex">): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    name: "lava",
    color: 0x1a0500,
    emissive: 0xff5a10,
    emissiveIntensity: 2.6,
    roughness: 0.5,
    ...ON_GROUND,
  });
  if (lavaTex) material.emissiveMap = lavaTex;
  lavaPatch(material, "lava", (text) => afterStep(text, "emissivemap_fragment", GLOW));
  return material;
}

/** The ground round a pool: wear it on a shape that starts at the shore. */
export function scorchMaterial(): MeshStandardMaterial {
  const material = new MeshStandardMaterial({
    name: "scorch",
    color: 0x0c0908,
    emissive: 0xff4a0c,
    emissiveIntensity: 1.8,
    roughness: 0.9,
    transparent: true,
    depthWrite: false,
    ...ON_GROUND,
  });
  lavaPatch(material, "scorch", (text) => {
    const charred = afterStep(`#define PLATE_TIME 0.0\n${text}`, "map_fragment", SCORCH);
    return afterStep(charred, "emissivemap_fragment", "totalEmissiveRadiance *= scorchHeat;");
  });
  return material;
}

/** A vent that smokes, where no model has it: a low cone with a hollow. */
export const ventCone = (): BufferGeometry =>
  turned(9, 2, [1.45, -0.3], [1.1, 0.2], [0.72, 0.65], [0.5, 0.9], [0.32, 0.8], [0.2, 0.4]);

/** How far the ragged edge of a pool reaches in a direction. */
export const lavaReach = (r: number, angle: number, phase: number): number =>
  r * (1 + 0.16 * Math.sin(3 * angle + phase));

/**
 * The surface of a pool in world metres, laid over the ground; or, with `from` and `to` in radii, the ring round it.
 * `phase` turns the ragged outline. The attribute `shore` grows from 0 inside to 1 at the outer edge.
 */
export function lavaGeometry(
  { x, z, r }: Circle,
  phase: number,
  ground: (x: number, z: number) => number,
  { from = 0, to = 1, lift = 0.08 } = {},
): BufferGeometry {
  const sides = 44;
  const rings = Math.max(3, Math.round(1.5 * r * (to - from)));
  const position: number[] = [];
  const uv: number[] = [];
  const shore: number[] = [];
  const index: number[] = [];
  for (let ring = 0; ring <= rings; ring++) {
    for (let k = 0; k < sides; k++) {
      const a = (k / sides) * TAU;
      const reach = (from + (ring / rings) * (to - from)) * lavaReach(r, a, phase);
      const px = x + reach * Math.cos(a);
      const pz = z + reach * Math.sin(a);
      position.push(px, ground(px, pz) + lift, pz);
      uv.push(px / TILE, pz / TILE);
      shore.push(ring / rings);
      if (ring === 0) continue;
      const next = (k + 1) % sides;
      const outer = ring * sides;
      const inner = outer - sides;
      index.push(inner + k, inner + next, outer + k, outer + k, inner + next, outer + next);
    }
  }
  const out = surface(position, uv, index);
  out.setAttribute("shore", new Float32BufferAttribute(shore, 1));
  return out;
}
