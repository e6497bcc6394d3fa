import { type IUniform, MeshStandardMaterial } from "three";
import type { Quality, TextureSet } from "../types";
import { addPatch, afterStep, replaceStep } from "./patch";

/**
 * The ground of every area. Five layers are blended by weights that lie in the mesh: `splatA` (grass, dirt,
 * rock, cobble) and `splatS` (sand or snow). The brighter layer wins where two meet, so stones and tufts
 * show through, and steep slopes turn to rock by themselves.
 *
 * One text serves three variants:
 * - "alto" reads every layer;
 * - "medio" (TERRAIN_FAST) skips absent layers, the wide second read of grass and, on flat ground, two of the
 *   rock's three projections;
 * - "baixo" (TERRAIN_SKIP) skips absent layers and has no relief.
 */

const VERTEX_HEAD = /* glsl */ `
attribute vec4 splatA;
attribute float splatS;
varying vec4 vSplat;
varying float vSand;
varying vec3 vGround;
varying vec3 vGroundNormal;`;

const VERTEX = /* glsl */ `
vSplat = splatA;
vSand = splatS;
vGround = ( modelMatrix * vec4( transformed, 1.0 ) ).xyz;
vGroundNormal = normalize( mat3( modelMatrix ) * normal );`;

const FRAGMENT_HEAD = /* glsl */ `
#if defined( TERRAIN_FAST ) || defined( TERRAIN_SKIP )
	#define TERRAIN_LEAN
#endif
uniform sampler2D tG;
uniform sampler2D tD;
uniform sampler2D tR;
uniform sampler2D tC;
uniform sampler2D tS;
uniform sampler2D nG;
uniform sampler2D nD;
uniform sampler2D nR;
uniform sampler2D nC;
uniform float uGain;
varying vec4 vSplat;
varying float vSand;
varying vec3 vGround;
varying vec3 vGroundNormal;

float groundHash( vec2 q ) {
	vec3 p = fract( vec3( q.xyx ) * 0.1031 );
	p += dot( p, p.yzx + 33.33 );
	return fract( ( p.x + p.y ) * p.z );
}
float groundNoise( vec2 p ) {
	vec2 i = floor( p );
	vec2 f = fract( p );
	f = f * f * ( 3.0 - 2.0 * f );
	return mix(
		mix( groundHash( i ), groundHash( i + vec2( 1.0, 0.0 ) ), f.x ),
		mix( groundHash( i + vec2( 0.0, 1.0 ) ), groundHash( i + vec2( 1.0, 1.0 ) ), f.x ), f.y );
}
// Inside a branch the hardware cannot tell which mipmap to take: the gradients must come along.
#ifdef TERRAIN_LEAN
	#define LAYER( map, at, scale, dx, dy ) textureGrad( map, at, ( dx ) * ( scale ), ( dy ) * ( scale ) )
#else
	#define LAYER( map, at, scale, dx, dy ) texture2D( map, at )
#endif
float brightness( vec3 c ) {
	return ( c.r + c.g + c.b ) / 3.0;
}
// Takes a texture's large patches back to its mean colour: they are what the eye would find again in every repeat.
// The small copies that it reads are always at hand, so this costs next to nothing.
vec3 evenOut( sampler2D map, vec2 at, float share ) {
	float top = log2( float( textureSize( map, 0 ).x ) );
	vec3 patches = textureLod( map, at, top - 4.2 ).rgb;
	return mix( vec3( 1.0 ), textureLod( map, at, top ).rgb / max( patches, vec3( 0.004 ) ), share );
}
// Rock is read a second time, turned by 36 degrees and wider, and slow noise picks between the two reads: the eye
// then finds no repeat. Paving is read in that way only.
const mat2 TURN = mat2( 0.809, - 0.588, 0.588, 0.809 );
#define TURNED( map, at, scale ) textureGrad( map, TURN * ( at ) * 0.61 + 0.37, \
	TURN * gDx.xz * ( 0.61 * ( scale ) ), TURN * gDy.xz * ( 0.61 * ( scale ) ) )
// Where the two reads meet, the darker one wins: joints close round small stones instead of fading out.
float pick( float share, vec3 first, vec3 second ) {
	return smoothstep( 0.3, 0.7, share + ( brightness( first ) - brightness( second ) ) * 4.0 * share * ( 1.0 - share ) );
}
vec3 turnReliefBack( vec3 n ) {
	vec2 slope = ( n.xy - 0.5 ) * vec2( 1.0, - 1.0 ) * TURN;
	return vec3( slope.x + 0.5, 0.5 - slope.y, n.z );
}`;

const COLOR = /* glsl */ `
vec3 gN = normalize( vGroundNormal );
vec3 gDx = dFdx( vGround );
vec3 gDy = dFdy( vGround );
vec2 atG = vGround.xz * 0.21;
vec2 atD = vGround.xz * 0.17;
vec2 atR = vGround.xz * 0.19;
vec2 atC = vGround.xz * 0.45;
vec2 atS = vGround.xz * 0.2;
float gSteep = smoothstep( 0.32, 0.6, 1.0 - gN.y );
vec4 gW = vec4( vSplat.x, vSplat.y, vSplat.z + 3.0 * gSteep, vSplat.w );
float gWs = vSand;

vec3 cG = vec3( 0.0 );
vec3 cD = vec3( 0.0 );
vec3 cR = vec3( 0.0 );
vec3 cC = vec3( 0.0 );
vec3 cS = vec3( 0.0 );
float rockTurn = 0.0;

#ifdef TERRAIN_LEAN
if ( gW.x > 0.003 )
#endif
{
	cG = LAYER( tG, atG, 0.21, gDx.xz, gDy.xz ).rgb;
	#ifndef TERRAIN_FAST
		cG = mix( cG, LAYER( tG, atG * 0.23 + 0.31, 0.0483, gDx.xz, gDy.xz ).rgb, 0.35 );
	#endif
	cG *= evenOut( tG, atG, 1.0 );
	// Grass dries out here and there.
	float dry = groundNoise( vGround.xz * 0.11 + 3.0 ) * 0.65 + groundNoise( vGround.xz * 0.37 ) * 0.35;
	cG *= mix( vec3( 0.88, 1.0, 0.95 ), vec3( 1.35, 1.08, 0.85 ), smoothstep( 0.42, 0.82, dry ) );
}
#ifdef TERRAIN_LEAN
if ( gW.y > 0.003 )
#endif
cD = LAYER( tD, atD, 0.17, gDx.xz, gDy.xz ).rgb * evenOut( tD, atD, 0.7 );

#ifdef TERRAIN_LEAN
if ( gW.z > 0.003 )
#endif
{
	vec3 side = gN * gN;
	side *= side;
	side /= side.x + side.y + side.z;
	cR = LAYER( tR, atR, 0.19, gDx.xz, gDy.xz ).rgb;
	rockTurn = smoothstep( 0.4, 0.6, groundNoise( vGround.xz * 0.17 + 29.0 ) );
	if ( rockTurn > 0.001 ) {
		vec3 other = TURNED( tR, atR, 0.19 ).rgb;
		rockTurn = pick( rockTurn, cR, other );
		cR = mix( cR, other, rockTurn );
	}
	#ifdef TERRAIN_FAST
	if ( side.y <= 0.85 )
	#endif
	cR = LAYER( tR, vGround.zy * 0.19, 0.19, gDx.zy, gDy.zy ).rgb * side.x + cR * side.y
		+ LAYER( tR, vGround.xy * 0.19, 0.19, gDx.xy, gDy.xy ).rgb * side.z;
}
if ( gW.w > 0.003 ) {
	// One size of stones everywhere: patches of large and small ones would meet in a blurred border.
	cC = TURNED( tC, atC, 0.45 ).rgb * evenOut( tC, TURN * atC * 0.61 + 0.37, 0.8 );
	cC *= mix( 0.88, 1.12, groundNoise( vGround.xz * 1.1 + 40.0 ) );
	cC *= mix( 0.82, 1.12, groundNoise( vGround.xz * 0.06 ) );
	float joint = 1.0 - smoothstep( 0.16, 0.34, brightness( cC ) );
	cC = mix( cC, vec3( 0.24, 0.19, 0.14 ),
		joint * 0.35 * smoothstep( 0.25, 0.75, groundNoise( vGround.xz * 0.11 - 5.0 ) ) );
}
#ifdef TERRAIN_LEAN
if ( gWs > 0.003 )
#endif
cS = LAYER( tS, atS, 0.2, gDx.xz, gDy.xz ).rgb;

#ifdef USE_COLOR
	// A tint that is bluer than white marks snow; the snow's colour then stands for itself.
	float snow = vColor.b < 1.2 * vColor.r ? 0.0 : smoothstep( 1.25, 1.5, vColor.b );
	if ( snow > 0.0 && gWs > 0.003 ) {
		float drift = groundNoise( vGround.xz * 0.15 ) * 0.65 + groundNoise( vGround.xz * 0.6 + 9.0 ) * 0.35;
		vec3 white = mix( vec3( 0.62, 0.69, 0.78 ), vec3( 0.93, 0.95, 0.99 ), smoothstep( 0.25, 0.7, drift ) );
		white *= 0.94 + ( brightness( cS ) - 0.5 ) * 0.12;
		cS = mix( cS, white / max( vColor.rgb * uGain, vec3( 0.05 ) ), snow );
	}
#endif

gW *= 2.0 * vec4( brightness( cG ), brightness( cD ), brightness( cR ), brightness( cC ) ) + 0.35;
gW *= gW * gW;
gWs *= 2.0 * brightness( cS ) + 0.35;
gWs *= gWs * gWs;
float gTotal = gW.x + gW.y + gW.z + gW.w + gWs + 0.0001;
diffuseColor.rgb *= ( cG * gW.x + cD * gW.y + cR * gW.z + cC * gW.w + cS * gWs ) / gTotal * uGain;`;

const RELIEF = /* glsl */ `
{
	// Sand and snow are smooth: a trace of grass among them must not bring the grass's whole relief.
	vec3 bumps = vec3( 0.5, 0.5, 1.0 ) * ( gWs + 0.0001 );
	#ifdef TERRAIN_LEAN
		if ( gW.x > 0.002 ) bumps += LAYER( nG, atG, 0.21, gDx.xz, gDy.xz ).xyz * gW.x;
		if ( gW.y > 0.002 ) bumps += LAYER( nD, atD, 0.17, gDx.xz, gDy.xz ).xyz * gW.y;
	#else
		bumps += texture2D( nG, atG ).xyz * gW.x + texture2D( nD, atD ).xyz * gW.y;
	#endif
	if ( gW.z > 0.002 ) {
		vec3 b = textureGrad( nR, atR, gDx.xz * 0.19, gDy.xz * 0.19 ).xyz;
		if ( rockTurn > 0.001 ) b = mix( b, turnReliefBack( TURNED( nR, atR, 0.19 ).xyz ), rockTurn );
		bumps += b * gW.z;
	}
	if ( gW.w > 0.002 ) {
		vec3 b = turnReliefBack( TURNED( nC, atC, 0.45 ).xyz );
		bumps += b * gW.w;
	}
	bumps = bumps / ( gW.x + gW.y + gW.z + gW.w + gWs + 0.0001 ) * 2.0 - 1.0;
	vec3 bent = normalize( gN + vec3( bumps.x, 0.0, - bumps.y ) * 0.9 );
	normal = normalize( ( viewMatrix * vec4( bent, 0.0 ) ).xyz );
}`;

const VARIANT: Record<Quality, string> = {
  baixo: "#define TERRAIN_SKIP\n",
  medio: "#define TERRAIN_FAST\n",
  alto: "",
};

export function terrainMaterial(textures: TextureSet, quality: Quality): MeshStandardMaterial {
  const { grass, dirt, rock, cobble, sand } = textures;
  const relief = quality !== "baixo";
  const photo = Boolean(grass.photo);
  const uniforms: Record<string, IUniform> = {
    tG: { value: grass.map },
    tD: { value: dirt.map },
    tR: { value: rock.map },
    tC: { value: cobble.map },
    tS: { value: sand.map },
    // The baked maps are darker than photographs.
    uGain: { value: photo ? 1.15 : 2.2 },
  };
  if (relief) {
    uniforms["nG"] = { value: grass.normalMap };
    uniforms["nD"] = { value: dirt.normalMap };
    uniforms["nR"] = { value: rock.normalMap };
    uniforms["nC"] = { value: cobble.normalMap };
  }
  const material = new MeshStandardMaterial({
    name: "terrain",
    vertexColors: true,
    roughness: 0.92,
    metalness: 0,
    envMapIntensity: 0.6,
  });
  return addPatch(material, {
    kind: "terrain",
    key: `terrain${relief}${photo}${quality}`,
    apply(shader) {
      Object.assign(shader.uniforms, uniforms);
      shader.vertexShader = afterStep(shader.vertexShader, "common", VERTEX_HEAD);
      shader.vertexShader = afterStep(shader.vertexShader, "begin_vertex", VERTEX);
      let text = afterStep(shader.fragmentShader, "common", VARIANT[quality] + FRAGMENT_HEAD);
      text = replaceStep(text, "map_fragment", COLOR);
      shader.fragmentShader = replaceStep(text, "normal_fragment_maps", relief ? RELIEF : "");
    },
  });
}
