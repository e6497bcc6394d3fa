/*
 * Builds the ground's material by splicing shader text into the library's standard material.
 * terrainMaterial picks textures by a Floor, gathers them with the floor's numbers as uniforms,
 * and hands addPatch one patch, whose apply inserts the texts before the renderer compiles. The
 * vertex text passes weights, mean colours and a reworked tint to the pixels; COLOR mixes the
 * layers and leaves its weights, coordinates and masks in local variables. The texts for dampness
 * and relief read those variables, so they work only in steps that follow map_fragment. Lands
 * differ in uniform values alone, whereas the quality changes the text itself.
 */
import { type IUniform, MeshStandardMaterial, Vector4 } from "three";
import type { Quality, SurfaceKey, TextureSet } from "../types";
import { uOcc, uOpenDay, uShades, uTime, waterLight } from "../uniforms";
import { CLOUDS } from "./clouds";
import { FOREGROUND } from "./foreground";
import { gainOf, MEADOW } from "./meadow";
import { addPatch, afterStep, replaceStep } from "./patch";

/**
 * The ground of every area. Five layers are blended by weights that lie in the mesh: `splatA` (grass, dirt,
 * rock, cobble) and `splatS` (sand or snow). The higher layer wins where two meet, so stones and tufts
 * stick out of the other, and steep slopes turn to rock by themselves. The alpha of the maps holds their heights.
 *
 * What grows on a land tells which textures its floor has (`FLOORS`): moss and litter in a wood, shingle on a shore.
 *
 * One text serves three variants:
 * - "alto" reads every layer;
 * - "medio" (TERRAIN_FAST) skips absent layers and, on flat ground, two of the rock's three projections;
 * - "baixo" (TERRAIN_SKIP) skips absent layers and has no relief.
 *
 * One read of the texture `variety` gives every pixel three slow noises. They fray the borders between the layers and
 * keep each of them from being one colour over many metres: moss, clover and dry grass, damp and worn paving.
 */

/** What the vertices tell the pixels. */
const VARYINGS = /* glsl */ `
varying vec4 vSplat;
varying float vSand;
varying vec3 vGround;
varying vec3 vGroundNormal;
varying vec3 vMeanG;
varying vec3 vMeanD;
varying vec3 vMeanC;
varying float vMeanR;
varying float vSun;
varying float vMist;
varying float vDyed;
varying float vDry;
// What the land's own floor is like: see "Floor".
uniform vec4 uFloor;`;

/**
 * The geometry must bring splatA and splatS: without them no layer has its weight. VARYINGS is put
 * into this head and into the fragment's, so that both stages declare the same names and types; a
 * varying added to one stage alone would fail to link or carry nothing. The samplers stand here
 * because VERTEX reads the mean colours once per vertex, not once per pixel. There is none for
 * sand, whose mean COLOR reads for itself. The vertex stage has no screen gradients to choose a
 * mipmap by, which is why VERTEX names the level in each read.
 */
const VERTEX_HEAD = /* glsl */ `
attribute vec4 splatA;
attribute float splatS;
${VARYINGS}
uniform sampler2D tG;
uniform sampler2D tD;
uniform sampler2D tR;
uniform sampler2D tC;
uniform sampler2D tV;
uniform float uTime;
${FOREGROUND}
${CLOUDS}`;

/**
 * Level 16 is clamped to the smallest copy there is. vMeanR is kept at 0.01 or more, as COLOR
 * divides by it. The tint's steps depend on their order: vDyed fades out the old tint and greys
 * the new one, and is reduced by the floor's own share only at the end. With a floor of four
 * zeros, a tint of 0.4, 0.3, 0.2 has top 0.4 and pure 0.5, so vDyed is 1 and the tint becomes
 * about 0.85, 0.52, 0.26. A white tint has vDyed 0 and stays white.
 */
const VERTEX = /* glsl */ `
// The last of a texture's smaller copies is its mean colour.
vMeanG = textureLod( tG, vec2( 0.5 ), 16.0 ).rgb;
vMeanD = textureLod( tD, vec2( 0.5 ), 16.0 ).rgb;
vMeanC = textureLod( tC, vec2( 0.5 ), 16.0 ).rgb;
vMeanR = max( 0.01, dot( textureLod( tR, vec2( 0.5 ), 16.0 ).rgb, vec3( 1.0 / 3.0 ) ) );
vSplat = splatA;
vSand = splatS;
vGround = ( modelMatrix * vec4( transformed, 1.0 ) ).xyz;
vMist = textureLod( tV, ( vGround.xz - uTime * vec2( 0.5, 0.2 ) ) * 0.0143, 2.0 ).g;
vSun = sunshine( vGround.xz, uOcc.xz, uTime );
vGroundNormal = normalize( mat3( modelMatrix ) * normal );
// A dark or strong tint is the colour of a whole land. As a mere factor it would leave brown or black: it is
// lifted here, and its hue dyes the greyed textures.
{
	float top = max( 0.01, max( vColor.r, max( vColor.g, vColor.b ) ) );
	float pure = 1.0 - min( vColor.r, min( vColor.g, vColor.b ) ) / top;
	vDyed = uFloor.w < 0.0 ? 0.0 : max( smoothstep( 0.6, 0.5, top ), smoothstep( 0.4, 0.5, pure ) );
	// Among snow the bare ground is as grey as it is, and never black.
	if ( uFloor.w < 0.0 ) vColor.rgb *= max( 1.0, 0.55 / top );
	// Where a light tint lacks blue, the grass is straw.
	vDry = smoothstep( 0.22, 0.34, 1.0 - vColor.b / max( 0.01, vColor.g ) ) * ( 1.0 - vDyed );
	vColor.rgb = mix( vColor.rgb, pow( vColor.rgb / top, vec3( 1.7 ) ) * ( 0.5 + 0.7 * smoothstep( 0.3, 0.5, top ) ), vDyed );
	// A floor that is painted in the land's own colours needs hardly any of its dye.
	vColor.rgb = mix( vColor.rgb, vec3( dot( vColor.rgb, vec3( 0.3, 0.5, 0.2 ) ) ), 0.85 * uFloor.x * vDyed );
	vDyed *= 1.0 - uFloor.x;
}`;

/**
 * The scale given to LAYER or TURNED must be the one already multiplied into the coordinates, or
 * the gradients fit another mipmap. TURNED with 0.45 repeats the paving every 1 / ( 0.45 * 0.61 ),
 * about 3.6 units. evenOut reads a copy about 18 texels wide, whatever the texture's size, and
 * returns a factor, not a colour. In pick a share of 0 or 1 is final; at 0.5, a first read
 * brighter by 0.2 gives 0.7 and so the second read alone. turnReliefBack multiplies from the left
 * of TURN, which is the inverse turn.
 */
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
uniform float uBurnt;
uniform float uCalm;
uniform float uWorn;
uniform float uTime;
uniform float uShades;
uniform vec3 uSun;
#ifndef TONE_MAPPING
	uniform float uOpenDay;
#endif
${VARYINGS}
${MEADOW}
${FOREGROUND}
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
// The small copy that it reads is always at hand, so this costs next to nothing.
vec3 evenOut( sampler2D map, vec2 at, vec3 mean, float share ) {
	vec3 patches = textureLod( map, at, log2( float( textureSize( map, 0 ).x ) ) - 4.2 ).rgb;
	return mix( vec3( 1.0 ), mean / max( patches, vec3( 0.004 ) ), share );
}
// Rock is read a second time, turned by 36 degrees and wider, and slow noise picks between the two reads: the eye
// then finds no repeat. Paving is read in that way only.
const mat2 TURN = mat2( 0.809, - 0.588, 0.588, 0.809 );
#define TURNED( map, at, scale ) textureGrad( map, TURN * ( at ) * 0.61 + 0.37, \
	TURN * gDx.xz * ( 0.61 * ( scale ) ), TURN * gDy.xz * ( 0.61 * ( scale ) ) )
// Burnt crust has broken into large slabs there.
#define TURNED_ROCK( map ) textureGrad( map, TURN * atR * gWide + 0.37, TURN * gDx.xz * 0.19 * gWide, TURN * gDy.xz * 0.19 * gWide )
// Where the two reads meet, the darker one wins: joints close round small stones instead of fading out.
float pick( float share, vec3 first, vec3 second ) {
	return smoothstep( 0.3, 0.7, share + ( brightness( first ) - brightness( second ) ) * 4.0 * share * ( 1.0 - share ) );
}
vec3 turnReliefBack( vec3 n ) {
	vec2 slope = ( n.xy - 0.5 ) * vec2( 1.0, - 1.0 ) * TURN;
	return vec3( slope.x + 0.5, 0.5 - slope.y, n.z );
}`;

/**
 * In gW lie the weights of grass, earth, rock and cobble, in gWs that of sand or snow; gH and gHs
 * hold the heights likewise. Each weight is scaled by 0.65 plus 0.7 times its height, divided by
 * the greatest, and raised to gKeen. In an undyed land without calm turf, snow or ash gKeen is 10:
 * grass and cobble of weight 1 with heights 0.5 and 1 become 1 and 1.35, then 0.05 and 1, so
 * cobble keeps about 95 percent. What WET and RELIEF read must stay declared outside the inner
 * braces.
 */
const COLOR = /* glsl */ `
vec3 gN = normalize( vGroundNormal );
vec3 gDx = dFdx( vGround );
vec3 gDy = dFdy( vGround );
vec2 atG = vGround.xz * 0.21;
vec2 atD = vGround.xz * 0.17;
vec2 atR = vGround.xz * 0.19;
float gWide = uBurnt > 0.0 ? 0.4 : 0.86;
vec2 atC = vGround.xz * 0.45;
vec2 atS = vGround.xz * 0.2;
vec3 gVary = varietyAt( vGround.xz );
// The same noises for what is as small as a hand.
vec3 gFine = texture2D( tV, TURN * vGround.xz * 0.071 + 0.035 * gVary.bg ).rgb;
float gSteep = smoothstep( 0.32, 0.6, 1.0 - gN.y );
// The noises are hills and hollows, too: above 0 where they face the sun.
vec3 gSunward = varietyAt( vGround.xz + uSun.xz );
vec3 gLit = ( gVary - gSunward ) * uOpenDay * step( 0.0, uFloor.w );
// The same ground is read straight in one place and turned in the next: nobody finds its repeat.
bool gTurn = gVary.g + 0.5 * gVary.b > 0.75;
if ( gTurn ) atD = TURN * atD + 0.37;
vec2 gDxD = ( gTurn ? TURN * gDx.xz : gDx.xz ) * 0.17;
vec2 gDyD = ( gTurn ? TURN * gDy.xz : gDy.xz ) * 0.17;
// Ripples bend otherwise in each place.
atS += 0.25 * gVary.rg;
// Heights of the layers, from joint to crown.
vec4 gH = vec4( 0.5 );
float gHs = 0.5;
vec4 gW = vec4( vSplat.xy, vSplat.z + 3.0 * gSteep, vSplat.w );
// In a wood the grass's weight tells where moss may grow.
if ( uFloor.y > 0.0 ) gW.x = 0.0;
// Sand lies on the ledges of a wall, and on none of its faces.
float gWs = vSand * ( 1.0 - max( uFloor.z, 0.0 ) * smoothstep( 0.1, 0.22, 1.0 - gN.y ) );
// In the cold lands ice lies on the level alone: slopes are snow.
float gSlope = uFloor.w < 0.0 ? smoothstep( 0.03, 0.06, 1.0 - gN.y ) : 0.0;
// Toward its rim the wind has laid snow over it in tongues.
gW.z *= ( 1.0 - gSlope ) * ( uFloor.w < 0.0 ? 0.4 + 0.75 * gFine.g + 0.45 * gVary.b : 1.0 );
gWs = max( gWs, gSlope );
// Here and there the wind has swept it off frozen pools and bare rock, most of all on steep slopes.
float gCliff = smoothstep( 0.16, 0.26, 1.0 - gN.y );
float gSwept = uFloor.w < 0.0 ? 0.62 * gVary.g + 0.23 * gFine.g + 0.15 * gFine.b + 0.08 * gCliff + 0.12 * smoothstep( 0.3, 0.45, 1.0 - gN.y ) - 0.74 : - 1.0;
// How green the land is.
float gLush = max( - uFloor.z, 0.0 );
// No border runs straight, and each is torn, though turf and snow lie closed. What lies there alone stays there: below it is nothing but black.
float gTorn = ( uFloor.w < 0.0 || uWorn > 0.0 ? 0.4 : 1.0 ) * ( gVary.b + 0.8 * gFine.b - 0.9 );
gW *= max( 1.0 + vec4( -1.0, 1.1, 0.5, 0.2 ) * gTorn, 0.2 );
// In the few driest places turf grows thin over a step or two, and ends in bare earth.
float gWorn = 0.0;
if ( uWorn > 0.0 ) {
	float turf = smoothstep( 0.2, 0.6, gW.x );
	gWorn = turf * smoothstep( 0.62, 0.9, 0.45 * gVary.r + 0.35 * gVary.g + 0.12 * gFine.r + 0.08 * gFine.b + 0.06 * ( uWorn - 1.0 ) );
	gW.yz *= 1.0 - 0.6 * turf * ( 1.0 - gSteep );
	gW.x *= 1.0 - gWorn;
	gW.y += gWorn;
}
// Where a land's rock and earth are of one red, its sand lies closed and calm.
float gRed = max( uFloor.z, 0.0 ) * step( 0.01, vDyed ) * step( uFloor.x, 0.01 );
gWs *= 1.0 + mix( 1.1, 0.5, gRed ) * gTorn;
float gBare = 0.0;
// Wide ice has neither islands nor pools.
gSwept -= smoothstep( 0.1, 0.5, gW.z );
if ( gSwept > 0.0 ) {
	// Pools lie on the level, stones beside them and on slopes, and only sheer cliffs are bare rock.
	float rocky = smoothstep( 0.48, 0.56, 1.0 - gN.y + 0.06 * ( gFine.r - 0.5 ) );
	gBare = max( smoothstep( 0.5, 0.4, gVary.r + 0.2 * ( gFine.b - 0.5 ) ), max( rocky, smoothstep( 0.01, 0.04, 1.0 - gN.y + 0.05 * ( gFine.g - 0.4 ) ) ) );
	gW.y = 1.2 * gBare * ( 1.0 - rocky );
	gW.z = 1.2 - gW.y;
	gWs = min( gWs, max( 1.15 - 9.0 * gSwept, 0.06 ) );
}
// Where water ran through it, it has left a bed of gravel.
float gBed = gRed * smoothstep( 0.11, 0.03, abs( gVary.r + 0.2 * gFine.g - 0.6 ) ) * ( 1.0 - gSteep );
// In its hollows mud has dried and split.
float gPan = gRed * smoothstep( 0.74, 0.86, 0.75 * gVary.g + 0.15 * gFine.g + 0.1 * gFine.b ) * ( 1.0 - gSteep );
gWs *= ( 1.0 - gBed ) * ( 1.0 - gPan );
gW.y += gBed;
gW.z += 1.2 * gPan * ( 1.0 - gBed );
float gDry = gRed * mix( 0.9, 0.2, gBed );
// Burnt land is black crust, on which the wind has heaped pale ash. Both are read where they meet.
float gAsh = 0.5 * gVary.r + 0.32 * gVary.g + 0.05 * gVary.b + 0.12 * gFine.r - gSteep;
// Beds of broken cinder lie on the crust.
float gScree = 0.0;
if ( uBurnt > 0.0 ) {
	gScree = smoothstep( 0.56, 0.61, 0.45 * gVary.g + 0.4 * gFine.r + 0.15 * gFine.b ) * smoothstep( 0.5, 0.44, gAsh );
	gDry = 1.0 - gScree;
	gW = vec4( 0.0, max( step( 0.37, gAsh ), step( 0.01, gScree ) ), step( gAsh, 0.62 ), gW.w );
}
// Dust lies in wide drifts over a barren land's rock, and hides its cracks.
float gDust = max( uFloor.z, 0.0 ) * vDyed * smoothstep( 0.44, 0.6, 0.65 * gVary.r + 0.25 * gVary.g + 0.1 * gFine.b ) * ( 1.0 - gPan );
float gWet = 0.0;
float gIce = 0.0;
// How far snow lies over the rock.
float gSnowed = 0.0;
float gMoss = 0.0;
// How far earth lies over paving.
float gSunk = 0.0;

vec3 cG = vec3( 0.0 );
vec3 cD = vec3( 0.0 );
vec3 cR = vec3( 0.0 );
vec3 cC = vec3( 0.0 );
vec3 cS = vec3( 0.0 );
float rockTurn = 0.0;
// How high the rock's plates stand above their joints.
float gLow = 1.0;
vec3 side = gN * gN;
side *= side;
side /= side.x + side.y + side.z;

#ifdef TERRAIN_LEAN
if ( gW.x > 0.05 )
#endif
{
	vec4 turf = LAYER( tG, atG, 0.21, gDx.xz, gDy.xz );
	cG = turf.rgb;
	gH.x = turf.a;
	// Most of it is short and even. Tufts show in drifts, and each kind of grass ends blade by blade.
	float tufts = smoothstep( 0.5, 0.62, 0.7 * gVary.r + 0.3 * gFine.r );
	cG = meadow( mix( cG * evenOut( tG, atG, vMeanG, 1.0 ), vMeanG, max( uCalm, gLush * mix( 0.7, 0.35, tufts ) ) ), gVary + 0.16 * ( gFine.b - 0.5 ) + 0.14 * ( gH.x - 0.5 ) );
	// Calm turf is fresh green or pale straw: what lies between them would be mustard.
	// In the sun a dark land's turf is equally light on earth and on sand: else it would look like mould.
	if ( uCalm > 0.0 ) cG = brightness( cG ) * vec3( 1.46, 1.44, 0.78 ) * mix( 1.0 - 0.4 * vDyed, clamp( 0.82 / brightness( vColor.rgb ), 0.9, 2.0 ), uOpenDay * vDyed );
	// It dries blade by blade.
	float straw = vDry > 0.0 ? smoothstep( 0.3, 0.7, vDry + 0.9 * ( gFine.g - 0.5 ) + 0.9 * ( gH.x - 0.5 ) ) : 0.0;
	cG = mix( cG, brightness( cG ) * mix( vec3( 2.35, 1.92, 1.4 ), vec3( 1.58, 1.36, 1.0 ), step( 0.01, uCalm ) ), 0.9 * straw );
	// Tufts in a barren land are hardly darker than its stones: else they would look like shadows.
	cG *= mix( 1.0, clamp( 0.9 * min( brightness( vMeanD ), 0.87 * vMeanR ) / max( brightness( vMeanG ), 0.01 ), 1.0, 2.0 ), vDyed );
	// Earth shows between thin blades.
	cG = mix( cG, 0.8 * vMeanD, 0.6 * gWorn );
}
#ifdef TERRAIN_LEAN
if ( gW.y > 0.05 )
#endif
{
	vec4 earth = textureGrad( tD, atD, gDxD, gDyD );
	// Only where its stones lie open do they stick out of what has drifted over them.
	gH.y = mix( earth.a, 0.5, gDry );
	cD = earth.rgb * evenOut( tD, atD, vMeanD, 0.5 );
	// It is no lighter than the rock of its land.
	cD *= min( 1.0, 0.87 * vMeanR / max( brightness( vMeanD ), 0.01 ) );
	cD *= mix( vec3( 0.76, 0.79, 0.86 ), vec3( 0.94, 0.92, 0.88 ), smoothstep( 0.3, 0.65, gVary.r ) ) * ( 1.0 - 0.3 * min( vSplat.w, 1.0 ) );
	cD = mix( cD, brightness( cD ) * vec3( 1.06, 1.04, 0.62 ), 0.35 * gLush );
	// Where a land's rock lies open, its earth is the same rock, ground to dust.
	cD = mix( cD, vec3( brightness( cD ) ), 0.8 * step( 0.01, uFloor.z ) * vDyed );
	// Feet grind calm turf to dust of its own colour.
	cD = mix( cD, brightness( cD ) * vec3( 1.14, 1.0, 0.82 ), uCalm );
	// Gravel lies where water ran. Elsewhere dust has closed over it.
	cD *= mix( 1.0, clamp( brightness( vMeanD ) * 0.9 / max( brightness( cD ), 0.004 ), 0.4, 2.5 ), gDry ) * ( 1.0 + 0.3 * gRed );
}

#ifdef TERRAIN_LEAN
if ( gW.z > 0.05 )
#endif
{
	vec4 plates = LAYER( tR, atR, 0.19, gDx.xz, gDy.xz );
	rockTurn = smoothstep( 0.4, 0.6, gVary.g );
	if ( rockTurn > 0.001 ) {
		vec4 other = TURNED_ROCK( tR );
		rockTurn = pick( rockTurn, plates.rgb, other.rgb );
		plates = mix( plates, other, rockTurn );
	}
	cR = plates.rgb;
	gLow = plates.a;
	#ifdef TERRAIN_FAST
	if ( side.y <= 0.85 )
	#endif
	cR = LAYER( tR, vGround.zy * 0.19, 0.19, gDx.zy, gDy.zy ).rgb * side.x + cR * side.y
		+ LAYER( tR, vGround.xy * 0.19, 0.19, gDx.xy, gDy.xy ).rgb * side.z;
	gH.z = clamp( 0.6 * brightness( cR ) / vMeanR - 0.1, 0.0, 1.0 );
	// A floor of rock is quiet: it keeps less than half of its texture's contrast. Cliffs keep all.
	cR *= mix( 1.0, clamp( vMeanR / max( brightness( cR ), 0.01 ), 0.55, 1.8 ), 0.6 * smoothstep( 0.5, 0.9, side.y ) * ( 1.0 - max( max( - uFloor.z, 0.4 * uFloor.z ), - uFloor.w ) ) );
	// It is no lighter than the earth beside it.
	cR *= mix( 1.0, min( 1.0, 1.12 * brightness( vMeanD ) / vMeanR ), smoothstep( 0.6, 0.9, side.y ) );
	cR *= mix( 1.0, clamp( vMeanR / max( brightness( cR ), 0.01 ), 0.5, 2.0 ), max( 0.8 * gDust, 0.5 * gRed ) ) * ( 1.0 + 0.35 * gPan );
	// Slopes show the layers that the land is built of: a rough face in shade, a broken rim that catches the light, and
	// a dusty ledge, on which the next one throws a shadow.
	float beds = max( uFloor.z, 0.0 ) * smoothstep( 0.1, 0.2, 1.0 - gN.y ) * ( 1.0 - 0.45 * gRed );
	if ( beds > 0.0 ) {
		// In a red land they are broad and quiet.
		cR *= mix( 1.0, clamp( vMeanR / max( brightness( cR ), 0.01 ), 0.4, 2.5 ), 0.75 * beds * vDyed );
		float level = 0.8 * vGround.y + 1.1 * gVary.r + 0.25 * gFine.r + 0.1 * gFine.b;
		level += 0.3 * sin( 2.1 * level );
		float bed = floor( level );
		float inBed = level - bed;
		float tone = fract( sin( bed * 12.9898 ) * 43758.5453 );
		float rim = 0.4 + 0.25 * tone + 0.5 * ( gVary.g - 0.5 );
		float ledge = smoothstep( rim, rim + 0.05, inBed );
		vec3 face = mix( vec3( 0.62, 0.55, 0.57 ), vec3( 0.95, 0.85, 0.78 ), tone ) * ( 0.75 + 0.5 * smoothstep( 0.0, rim, inBed ) );
		// Leaves of stone, thick and thin, lie in each face.
		face *= 1.0 - 0.25 * smoothstep( 0.3, 0.9, sin( 27.0 * level + 9.0 * gFine.g ) ) * smoothstep( 0.4, 0.6, gFine.r );
		// The stone is rough.
		face *= clamp( 1.0 + 1.6 * ( cR.r / vMeanR - 1.0 ), 0.6, 1.4 ) * ( 0.8 + 0.4 * gFine.b );
		vec3 dusty = vec3( 1.4, 1.62, 1.65 ) * ( 1.0 - 0.25 * vDyed ) * ( 1.0 - 0.6 * smoothstep( 0.9, 0.98, inBed ) );
		cR *= mix( vec3( 1.0 ), mix( face, dusty, ledge ) * ( 1.0 + 0.25 * ledge * smoothstep( rim + 0.12, rim + 0.05, inBed ) ), beds );
	}
	// Cold grey, and ochre where water ran.
	cR *= mix( vec3( 0.61, 0.62, 0.65 ), vec3( 0.75, 0.72, 0.67 ), smoothstep( 0.2, 0.8, gVary.r * 0.7 + gVary.b * 0.3 ) );
	// Moss grows on it from the joints, where the land is green.
	if ( gLush > 0.0 ) {
		float moss = smoothstep( 0.64, 0.88, 0.5 * gVary.g + 0.5 * gVary.b + 0.7 * ( 0.5 - gH.z ) );
		gMoss = gLush * moss * side.y * ( 1.0 - 0.8 * smoothstep( 0.0, 0.3, gWorn ) );
		cR = mix( cR * vec3( 1.22, 1.1, 0.88 ), mix( 0.62 * vMeanR, brightness( cR ), 0.4 ) * vec3( 0.86, 0.94, 0.42 ), gMoss );
	}
}
if ( gW.w > 0.05 ) {
	// One size of stones everywhere: patches of large and small ones would meet in a blurred border.
	vec4 setts = TURNED( tC, atC, 0.45 );
	gH.w = setts.a;
	cC = setts.rgb * evenOut( tC, TURN * atC * 0.61 + 0.37, vMeanC, 0.8 );
	// Earth and moss fill the joints; in hollows they creep over the lower stones.
	float creep = smoothstep( 0.5, 0.8, gVary.g * 0.55 + gVary.b * 0.45 );
	float buried = 1.0 - smoothstep( 0.032, 0.043 + 0.03 * creep, brightness( cC ) );
	// By night it is cold and warm by turns. The sun makes it one stone.
	vec3 tone = mix( vec3( 0.7, 0.74, 0.8 ), vec3( 1.06, 0.97, 0.85 ), smoothstep( 0.15, 0.85, gVary.r * 0.6 + gVary.b * 0.4 ) );
	// There one sees where people walk, who have rubbed it pale, and where nobody does.
	float rubbed = 0.55 * gVary.r + 0.45 * gFine.r;
	cC *= mix( tone, mix( vec3( 0.66, 0.64, 0.61 ), vec3( 0.9, 0.85, 0.76 ), smoothstep( 0.36, 0.6, rubbed ) ), uOpenDay );
	cC = mix( cC, mix( vec3( 0.042, 0.034, 0.025 ), vec3( 0.036, 0.04, 0.02 ), creep ), 0.7 * buried );
	gWet = smoothstep( 0.48, 0.2, gVary.r ) * ( 1.0 - creep ) * ( 1.0 - uOpenDay );
	cC *= 1.0 - 0.3 * gWet;
	if ( uOpenDay > 0.0 ) {
		// Moss has closed over low stones, and where some have sunk or are missing earth lies over the rest.
		float grown = smoothstep( 0.56, 0.72, 0.5 * gVary.b + 0.5 * gFine.g + 0.4 * ( 0.5 - gH.w ) );
		cC = mix( cC, brightness( vMeanC ) * vec3( 0.54, 0.57, 0.31 ) * ( 0.8 + 0.4 * gFine.b ), 0.65 * uOpenDay * grown );
		gSunk = uOpenDay * smoothstep( 0.65, 0.72, 0.45 * gVary.g + 0.55 * gFine.r + 0.4 * ( 0.5 - gH.w ) + 0.08 * ( gFine.b - 0.5 ) );
		if ( gSunk > 0.0 ) cC = mix( cC, textureGrad( tD, atD, gDxD, gDyD ).rgb * vec3( 0.52, 0.54, 0.57 ), 0.95 * gSunk );
		#ifndef TERRAIN_SKIP
			// Carts and cattle have lost straw.
			float strewn = uOpenDay * smoothstep( 0.6, 0.78, 0.4 * gVary.r + 0.6 * gFine.g );
			if ( strewn > 0.0 ) {
				vec2 along = vec2( 0.25, 1.9 );
				float stalk = textureGrad( tV, vGround.xz * along, gDx.xz * along, gDy.xz * along ).b;
				vec2 across = along.yx;
				stalk = max( stalk, textureGrad( tV, TURN * vGround.xz * across, TURN * gDx.xz * across, TURN * gDy.xz * across ).b );
				cC = mix( cC, brightness( vMeanC ) * vec3( 1.85, 1.45, 0.8 ), 0.75 * smoothstep( 0.7, 0.78, stalk - 0.2 * ( 1.0 - strewn ) ) );
			}
		#endif
		// The lowest places are damp, and the last rain stands there between the stones.
		float low = 0.35 * gVary.r + 0.65 * gFine.r + 0.1 * ( gH.w - 0.5 );
		float pool = uOpenDay * smoothstep( 0.235, 0.22, low );
		cC *= 1.0 - 0.35 * uOpenDay * smoothstep( 0.35, 0.24, low );
		cC = mix( cC, brightness( vMeanC ) * vec3( 0.45, 0.5, 0.55 ), 0.7 * pool );
		gSunk = max( gSunk, pool );
		gWet = max( gWet, pool );
	}
}
#ifdef TERRAIN_LEAN
if ( gWs > 0.05 )
#endif
{
	vec4 drift = LAYER( tS, atS, 0.2, gDx.xz, gDy.xz );
	gHs = drift.a;
	// Ripples come and go: between them the sand lies smooth. In a red land they are faint.
	float calm = max( 0.6 * smoothstep( 0.45, 0.7, gVary.g ), gRed * mix( 0.5, 0.9, smoothstep( 0.35, 0.6, gVary.g ) ) );
	cS = mix( drift.rgb, textureLod( tS, vec2( 0.5 ), 16.0 ).rgb, calm );
	cS *= mix( 0.84, 1.04, smoothstep( 0.25, 0.75, gVary.r ) ) * ( 1.0 - 0.08 * gRed );
	// There it is of the rock's own red.
	cS = mix( cS, vec3( brightness( cS ) ), 0.7 * gRed );
	// The noon sun would bleach a red land's. Elsewhere it makes all sand equally pale and warm.
	vec3 sunlit = vec3( 1.04, 1.0, 0.92 ) * clamp( 0.42 / brightness( vColor.rgb ), 0.55, 1.2 );
	cS *= mix( vec3( 1.0 ), mix( sunlit, vec3( 0.65, 0.66, 0.68 ), gRed ), uOpenDay );
	// All open water stands at height 0. The sand dries slowly behind the last wave.
	float soaked = smoothstep( 0.4, 0.08, vGround.y + 0.12 * gVary.b + 0.04 * gFine.b ) * min( gWs, 1.0 );
	cS *= 1.0 - soaked * mix( vec3( 0.5, 0.52, 0.52 ), vec3( 0.36, 0.34, 0.3 ), uOpenDay );
	gWet = max( gWet, 0.8 * soaked );
	// A bog has no sand: below its water lies mud.
	if ( uFloor.w > 0.0 ) {
		cS = vMeanD * mix( vec3( 0.34, 0.32, 0.28 ), vec3( 0.5, 0.52, 0.36 ), gVary.g );
		gHs = 0.3;
		gWet = 0.0;
	}
}

#ifdef USE_COLOR
	// A tint that is bluer than white marks snow; the snow's colour then stands for itself. Caves are darker than that.
	float snow = uFloor.w < 0.0 ? 1.0 : vColor.b < 0.4 ? 0.0 : smoothstep( 1.04, 1.15, vColor.b / vColor.r );
	if ( snow > 0.0 && gWs > 0.05 ) {
		// The wind blows to the south-east, and has heaped the snow in drifts that run across it. They rise softly to a crest.
		vec2 atWind = mat2( 0.83, - 0.56, 0.56, 0.83 ) * vGround.xz;
		vec2 atDrift = atWind * vec2( 0.033, 0.013 ) + 0.02 * gVary.rb;
		float crest = abs( textureLod( tV, atDrift, 1.5 ).g - 0.5 );
		float beyond = abs( textureLod( tV, atDrift - vec2( 0.0165, 0.0 ), 1.5 ).g - 0.5 );
		// What looks to the sun is white, and what looks away is blue: so one sees how the land rises and falls.
		float heaped = smoothstep( 0.25, 0.5, gVary.r );
		float relief = 5.0 * heaped * ( crest - beyond );
		float facing = 2.0 * dot( gN.xz, vec2( 0.8, 0.6 ) ) + relief;
		float lee = smoothstep( 0.05, - 0.95, facing );
		vec3 white = mix( vec3( 0.245, 0.31, 0.41 ), vec3( 0.275, 0.34, 0.43 ), smoothstep( 0.25, 0.7, gVary.r ) );
		// Under a dark tint it is grey as ash.
		white = mix( vec3( 0.17, 0.205, 0.27 ) * ( 0.85 + 0.3 * gVary.r ), white, smoothstep( 1.06, 1.14, vColor.b ) );
		white *= mix( vec3( 0.83, 0.86, 0.91 ), vec3( 0.53, 0.61, 0.76 ), lee ) * ( 1.0 + 0.25 * smoothstep( 0.1, 0.6, relief ) );
		// Here and there it has combed them into fine ripples.
		float combed = smoothstep( 0.6, 0.76, 0.6 * gVary.g + 0.4 * gFine.b ) * ( 1.0 - lee ) * smoothstep( 0.12, 0.05, 1.0 - gN.y );
		float ripple = sin( 20.0 * atWind.x + 14.0 * gVary.b + 3.0 * gFine.r );
		white *= mix( vec3( 1.0 ), mix( vec3( 0.9, 0.94, 0.985 ), vec3( 1.02 ), smoothstep( - 0.9, 0.3, ripple ) ), combed );
		// On a slope it has packed the snow in beds: each ends in a lit rim, over the blue shade on the next.
		float packed = smoothstep( 0.06, 0.16, 1.0 - gN.y ) * smoothstep( 0.3, 0.62, gVary.g + 0.2 * ( gFine.r - 0.5 ) );
		float bed = fract( 0.4 * vGround.y + 0.35 * sin( 0.7 * vGround.y ) + 2.4 * gVary.r + 0.12 * gFine.r + 0.05 * gFine.b );
		white *= mix( vec3( 1.0 ), mix( vec3( 0.83, 0.895, 0.975 ), vec3( 1.04, 1.03, 1.015 ), smoothstep( 0.02, 0.7, bed ) * smoothstep( 1.0, 0.96, bed ) ), packed );
		// The sun makes it white.
		white *= mix( vec3( 1.0 ), vec3( 1.24, 1.15, 1.15 ), uOpenDay );
		// Here and there somebody has crossed it: prints in a winding line, left and right.
		float row = floor( atWind.y / 11.0 );
		float offLine = atWind.y - 11.0 * ( row + 0.5 ) - 2.4 * sin( 0.11 * atWind.x + 2.1 * row ) - 0.9 * sin( 0.27 * atWind.x + row );
		float pace = 1.7 * atWind.x;
		float foot = mod( floor( pace ), 2.0 ) - 0.5;
		vec2 toPrint = vec2( ( fract( pace ) - 0.5 ) / 1.7 - 0.04 * sin( 5.0 * floor( pace ) ), offLine - 0.32 * foot );
		// Toes point outward, each a little differently. A sole, and a heel behind it.
		toPrint.y -= toPrint.x * ( 0.4 * foot + 0.16 * sin( 3.0 * floor( pace ) ) );
		float walked = smoothstep( 0.25, 0.45, sin( 0.047 * atWind.x + 1.7 * row ) ) * smoothstep( 0.12, 0.06, 1.0 - gN.y );
		float sole = min( length( ( toPrint - vec2( 0.045, 0.0 ) ) * vec2( 7.5, 13.5 ) ), length( ( toPrint + vec2( 0.125, 0.0 ) ) * vec2( 14.0, 17.0 ) ) );
		// One wall of it lies in the shade.
		vec3 trod = mix( vec3( 0.5, 0.62, 0.82 ), vec3( 0.76, 0.84, 0.95 ), smoothstep( - 0.05, 0.03, toPrint.y ) );
		white *= mix( vec3( 1.0 ), trod, walked * smoothstep( 1.15, 0.85, sole ) );
		cS = mix( cS, white / max( vColor.rgb * uGain, vec3( 0.05 ) ), snow );
	}
	// What sticks out of snow is not as white as snow.
	float lightest = max( vColor.r, max( vColor.g, vColor.b ) );
	float bare = mix( 1.0, min( 1.0, mix( 0.6, 1.0, smoothstep( 1.06, 1.25, lightest ) ) / lightest ), snow );
	vec3 cold = uFloor.w < 0.0 ? bare * vec3( 0.88, 1.0, 1.18 ) : vec3( bare );
	cG *= bare;
	cD = mix( cD, vec3( brightness( cD ) ), max( - 0.8 * uFloor.w, 0.0 ) ) * cold;
	cR = mix( cR, vec3( brightness( cR ) ), max( - 0.8 * uFloor.w, 0.0 ) ) * cold;
	cC *= bare;
	// Level rock under the snow is bare ice: blue depth, and white cracks.
	if ( uFloor.w < 0.0 ) {
		gIce = smoothstep( 0.6, 0.85, side.y ) * ( 1.0 - gBare );
		float clean = smoothstep( 1.06, 1.14, vColor.b );
		vec3 ice = mix( mix( vec3( 0.055, 0.085, 0.125 ), vec3( 0.085, 0.19, 0.3 ), clean ), mix( vec3( 0.095, 0.14, 0.19 ), vec3( 0.15, 0.29, 0.4 ), clean ), gVary.r );
		ice = mix( ice, mix( vec3( 0.16, 0.2, 0.25 ), vec3( 0.34, 0.44, 0.53 ), clean ), 0.12 * smoothstep( 0.42, 0.2, gH.z ) + 0.1 * smoothstep( 0.45, 0.75, gVary.b ) );
		// By day one looks down into it: here it is deep and dark, there full of air.
		float clear = smoothstep( 0.62, 0.36, 0.55 * gVary.g + 0.45 * gFine.r );
		ice *= mix( 1.0, mix( 1.05, 0.5, clear ), uOpenDay );
		// White cracks run through it from floe to floe.
		ice = mix( ice, vec3( 0.3, 0.42, 0.52 ), 0.7 * uOpenDay * smoothstep( 0.42, 0.18, gH.z ) );
		// A pool is darkest in its middle.
		ice *= 1.0 - 0.4 * smoothstep( 0.7, 0.0, gWs / max( gW.z, 0.05 ) );
		// Trodden earth is full of snow: only its stones look out.
		cD = mix( 0.5 * cD, cS, 0.9 * smoothstep( 0.66, 0.48, gH.y ) );
		// Bare rock is warm beside blue ice and shade, and snow fills its joints.
		cR *= mix( vec3( 1.0 ), vec3( 0.55, 0.46, 0.39 ), 1.0 - gIce );
		// Toward the rock's edge it covers all but the highest of it.
		float drifted = smoothstep( 0.08, 0.0, gSwept );
		float filled = ( 1.0 - gIce ) * mix( 0.85, 1.0, drifted ) * smoothstep( 0.42, 0.3, gH.z - 0.6 * drifted );
		cR = mix( cR, cS, filled );
		cR = mix( cR, ice / max( vColor.rgb * uGain, vec3( 0.05 ) ), gIce );
		gH.z = mix( gH.z, 0.5, 0.8 * gIce );
		// Toward its rim ever more snow lies on it.
		gSnowed = gIce * smoothstep( 2.0, 1.0, gW.z / max( gWs, 0.01 ) * ( 0.5 + 0.9 * gFine.g + 0.2 * gH.z ) );
		cR = mix( cR, cS, gSnowed );
		gSnowed = max( gSnowed, filled );
	}
#endif

if ( uBurnt > 0.0 ) {
	// It has drifted into the cracks first, then over the plates, and cinders lie in it, most of them along its edge.
	float crumbs = texture2D( tV, TURN * vGround.xz * 0.6 ).b;
	float deep = 1.8 * gAsh - 0.4 + 0.06 * ( 0.7 - gLow ) + 0.08 * ( gFine.b - 0.5 ) + 0.06 * ( crumbs - 0.5 );
	float ash = smoothstep( 0.495, 0.53, deep );
	float cinders = smoothstep( 0.88, 0.95, crumbs - 0.04 + 0.18 * smoothstep( 0.58, 0.5, deep ) - 0.2 * smoothstep( 0.66, 0.5, gFine.g ) );
	// The wind has combed it, and sorted dark from pale.
	float ripple = sin( 15.0 * vGround.x - 10.0 * vGround.z + 14.0 * gVary.b + 3.0 * gFine.r );
	cR = mix( cR, cD * vec3( 0.92, 0.9, 0.95 ), gScree );
	gLow = mix( gLow, 1.0, gScree );
	cD = mix( vMeanD, cD, 0.6 * ( 1.0 - gScree ) ) * vec3( 0.86, 0.72, 0.65 ) * ( 1.0 + 0.08 * ripple * smoothstep( 0.5, 0.7, 0.5 + 0.5 * ( gVary.r - gVary.g ) + 0.3 * ( gFine.b - 0.5 ) ) );
	cD *= mix( 0.8, 1.0, smoothstep( 0.5, 0.62, deep ) * smoothstep( 0.36, 0.54, 0.7 * gVary.g + 0.3 * gFine.g ) ) * ( 1.0 - 0.5 * cinders );
	cD *= mix( vec3( 1.0 ), vec3( 0.59, 0.83, 0.92 ), uOpenDay );
	cR *= vec3( 0.5, 0.5, 0.54 );
	gW.yz = vec2( ash, 1.0 - ash );
}

// Snow and sand lie level: ripples of the wind do not carry them over stones.
gHs = 0.5 + 0.12 * ( gHs - 0.4 );
// Whoever is higher wins, and hardly anything is mixed: least of all with snow.
gW *= 0.65 + 0.7 * gH;
gWs *= 0.65 + 0.7 * gHs;
float gMost = max( max( max( gW.x, gW.y ), max( gW.z, gW.w ) ), max( gWs, 0.0001 ) );
// A barren land's earth and rock are one stuff: they run into each other.
float gShore = step( 0.01, uCalm * uFloor.x );
float gKeen = uFloor.w < 0.0 ? 12.0 : uBurnt > 0.0 ? 1.0 : mix( 10.0, mix( 4.0, 2.5, gRed ), max( vDyed, uCalm ) );
gKeen = mix( gKeen, 12.0, gShore * uOpenDay );
gW = pow( max( gW, 0.0 ) / gMost, vec4( gKeen ) );
gWs = pow( max( gWs, 0.0 ) / gMost, max( gKeen, 10.0 * step( 0.01, uBurnt ) ) );
float gTotal = gW.x + gW.y + gW.z + gW.w + gWs + 0.000001;
vec3 ground = ( cG * gW.x + cD * gW.y + cR * gW.z + cC * gW.w + cS * gWs ) / gTotal;
// A wood's floor: brown humus with its leaves, and mats of moss that close over it, cushion by cushion. In a bog the
// lowest of it gleams with water by night. By day it is plain mud: under a blue sky the film would look like a stain.
float gFilm = 0.0;
// How far moss and water cover what lies there.
float gEven = 0.0;
if ( uFloor.y > 0.0 ) {
	float soil = ( gW.x + gW.y + 0.5 * gW.z ) / gTotal;
	float mud = max( uFloor.w, 0.0 );
	float calm = brightness( vMeanD );
	vec3 cushions = texture2D( tV, TURN * vGround.xz * 0.27 ).rgb;
	ground = mix( ground, brightness( ground ) * mix( vec3( 1.24, 0.98, 0.66 ), vec3( 1.08, 1.02, 0.7 ), mud ), 0.6 * soil );
	ground *= mix( 1.0, clamp( calm * 0.9 / max( brightness( ground ), 0.004 ), 0.6, 1.6 ), 0.2 * soil );
	// Leaves have drifted together here, and there it is bare and damp.
	ground *= mix( 1.0, mix( 0.74, 1.08, smoothstep( 0.42, 0.46, gVary.r + 0.25 * ( gFine.b - 0.5 ) ) ), soil );
	// None grows where people walk.
	float trodden = smoothstep( 0.3, 0.05, vSplat.x );
	float grown = 0.55 * gVary.g + 0.45 * gFine.g + 0.18 * ( cushions.g - 0.5 ) + 0.1 * ( cushions.b - 0.5 ) - 0.5 * trodden;
	// It thins out between the leaves, which stick out of it.
	grown -= 0.3 * ( gH.y - 0.3 );
	float moss = smoothstep( 0.57, 0.67, grown ) * soil;
	// Toward open water all is dark, bare mud.
	float drowned = mud * smoothstep( 0.06, 0.0, vGround.y - 0.12 * ( gVary.b - 0.5 ) - 0.1 * ( gFine.b - 0.5 ) );
	moss *= 1.0 - drowned;
	ground = mix( ground, calm * vec3( 0.5, 0.43, 0.31 ), 0.75 * drowned );
	// It is as thick as a hand, and shades what lies beside it.
	ground *= 1.0 - 0.2 * smoothstep( 0.45, 0.59, grown ) * soil;
	// Some of it is old and deep green, some young and yellow.
	vec3 mat = mix( vec3( 0.8, 0.93, 0.42 ), vec3( 1.05, 1.02, 0.42 ), smoothstep( 0.4, 0.6, 0.7 * gVary.r + 0.3 * gFine.g ) );
	mat *= 0.9 + 0.3 * smoothstep( 0.6, 0.76, grown ) + 0.2 * smoothstep( 0.28, 0.72, cushions.b + 0.3 * ( cushions.g - 0.5 ) );
	#ifndef TERRAIN_SKIP
		// Its stems are those of grass, as small as they are.
		mat *= mix( 1.0, clamp( brightness( textureGrad( tG, 1.9 * atG, 0.4 * gDx.xz, 0.4 * gDy.xz ).rgb ) / brightness( vMeanG ), 0.5, 1.7 ), 0.6 );
	#endif
	ground = mix( ground, calm * mat * ( 1.0 + 0.15 * mud ), 0.92 * moss );
	float low = 0.6 * gVary.r + 0.4 * gFine.r + 0.2 * ( cushions.r - 0.5 ) + 0.22 * gH.y + 0.5 * moss;
	gFilm = mud * soil * smoothstep( 0.535, 0.515, low ) * ( 1.0 - uOpenDay );
	ground = ( 1.12 + 0.14 * mud ) * mix( ground, ground * 0.3 + calm * mix( vec3( 0.06, 0.075, 0.045 ), vec3( 0.2, 0.23, 0.15 ), smoothstep( 0.35, 0.65, gVary.g + 0.3 * ( gFine.g - 0.5 ) ) ), gFilm );
	gEven = max( gFilm, 0.8 * moss );
}
ground *= mix( vec3( 1.0 ), mix( vec3( 0.97, 0.95, 0.97 ), vec3( 1.14, 1.28, 1.32 ), gDust ), max( uFloor.z, 0.0 ) * vDyed * ( 1.0 - gSteep ) );
// At noon its red is deep, and stones and foes are lighter. The wind has laid long tongues of pale sand over it.
if ( gRed > 0.0 ) {
	float blown = textureLod( tV, ( TURN * vGround.xz ) * vec2( 0.007, 0.019 ), 3.0 ).r + 0.07 * ( gFine.b - 0.5 );
	vec3 sand = mix( vec3( 0.61, 0.58, 0.61 ), vec3( 0.7, 0.84, 0.97 ), max( smoothstep( 0.5, 0.61, blown ), 0.5 * gBed ) );
	ground *= mix( vec3( 0.78 ), sand, gRed * ( 1.0 - gSteep ) );
}
ground *= 1.0 + 0.9 * ( gLit.r + gLit.g );
// By day a shore's sand is pale and warm and its turf fresh, whatever the land is dyed with.
if ( gShore > 0.0 ) {
	vec3 hue = ( vec3( 0.92, 1.02, 0.44 ) * gW.x + vec3( 1.14, 1.02, 0.8 ) * ( gW.y + gW.z + gW.w ) + vec3( 1.43, 1.16, 0.87 ) * gWs ) / gTotal;
	ground = mix( ground, brightness( ground ) * hue * brightness( vColor.rgb ) / max( vColor.rgb, vec3( 0.01 ) ), uOpenDay );
}
diffuseColor.rgb *= mix( ground, vec3( brightness( ground ) ), 0.5 * vDyed * ( 1.0 - gShore * uOpenDay ) ) * uGain;
// In few places it still glows in the crust's cracks: red at their edge, yellow in their depth.
if ( uBurnt > 0.0 ) {
	float embers = smoothstep( 0.73, 0.81, 0.9 * gVary.g + 0.1 * gFine.g ) * gW.z / gTotal;
	// Toward their ends they grow thin.
	float lit = gLow + 0.2 * ( 1.0 - embers );
	vec3 heat = mix( vec3( 0.8, 0.04, 0.004 ), vec3( 1.5, 0.2, 0.01 ), smoothstep( 0.36, 0.22, lit ) );
	diffuseColor.rgb = mix( diffuseColor.rgb, heat, smoothstep( 0.0, 0.2, embers ) * smoothstep( 0.48, 0.36, lit ) );
}
gWet = max( 0.6 * gFilm, ( gWet * ( gW.w + gWs ) + 0.9 * gIce * gW.z ) / gTotal );
// The eye finds the player by the lighter ground round him.
if ( uOcc.y > - 900.0 ) {
	vec2 fromPlayer = vGround.xz - uOcc.xz;
	float pool = uFloor.w < 0.0 ? 0.02 : 0.16 * ( 1.0 - 0.7 * smoothstep( 0.22, 0.42, brightness( diffuseColor.rgb ) ) );
	diffuseColor.rgb *= 1.0 + pool * exp( - 0.1 * dot( fromPlayer, fromPlayer ) );
}
diffuseColor.rgb *= 1.0 - ( uFloor.w < 0.0 ? 0.2 : 0.42 ) * foreground( vGround );
// On snow a cloud's shade is blue, and in the sun single crystals sparkle.
vec3 gCloudy = uFloor.w < 0.0 ? mix( vec3( 0.56, 0.68, 0.88 ), vec3( 1.02, 1.01, 1.0 ), vSun ) : mix( vec3( 0.74, 0.77, 0.83 ), vec3( 1.22, 1.18, 1.1 ), vSun );
diffuseColor.rgb *= mix( vec3( 1.0 ), gCloudy, uShades * uOpenDay );
if ( uFloor.w < 0.0 ) {
	vec2 grain = mod( floor( 30.0 * vGround.xz ), 211.0 );
	float crystal = fract( sin( dot( grain, vec2( 12.9898, 78.233 ) ) ) * 43758.5453 );
	float glint = smoothstep( 0.9965, 1.0, crystal ) * ( 0.5 + 0.5 * sin( 1.3 * uTime + 900.0 * crystal ) );
	diffuseColor.rgb *= 1.0 + 2.2 * glint * vSun * gWs / gTotal;
}`;

/** By day the sun falls through a wood's leaves: a few wide pools of warm light, with blue shade between them. */
const DAPPLE = /* glsl */ `
if ( uFloor.y > 0.0 && uOpenDay > 0.0 ) {
	vec2 sway = 0.012 * vec2( sin( 0.6 * uTime + 0.4 * vGround.x ), cos( 0.47 * uTime + 0.3 * vGround.z ) );
	vec3 crowns = texture2D( tV, vGround.xz * 0.026 + sway ).rgb;
	float fleck = smoothstep( 0.52, 0.78, 0.84 * crowns.r + 0.16 * crowns.b );
	// The widest gap in the leaves is always where the player stands.
	vec2 aside = vGround.xz - uOcc.xz;
	if ( uOcc.y > - 900.0 ) fleck = max( fleck, 0.8 * exp( - 0.045 * dot( aside, aside ) * ( 0.8 + 0.5 * crowns.b ) ) );
	reflectedLight.directDiffuse *= mix( vec3( 1.0 ), mix( vec3( 0.85, 0.91, 0.98 ), vec3( 2.25, 2.05, 1.5 ), fleck ), uFloor.y * uOpenDay );
}`;

/** Damp stones and sand mirror fires and the moon. */
const WET = "roughnessFactor = max( 0.16, mix( roughnessFactor, 0.38, gWet ) );";

/** Thin mist drifts over the ground in the distance; what stands there rises out of it. */
const MIST = /* glsl */ `
#ifdef USE_FOG
{
	vec3 mist = fogColor * 0.9 + vec3( 0.016, 0.022, 0.034 );
	#ifdef TONE_MAPPING
		mist = sqrt( mist );
	#endif
	gl_FragColor.rgb = mix( gl_FragColor.rgb, mist,
		0.3 * smoothstep( 0.35, 0.75, vMist ) * smoothstep( 12.0, 26.0, vFogDepth ) );
}
#endif`;

/**
 * The reliefs are summed as they are stored, from 0 to 1, with ( 0.5, 0.5, 1.0 ) for flat; only
 * the mean is spread to the range from −1 to 1. The sum starts with flat times gWs, since sand has
 * no relief here but must still count in the mean. No tangents are needed: the map's x and y are
 * laid along the world's x and z, and viewMatrix brings the result into the view space of the
 * library's normal. At 45 degrees toward x, side.x and side.y are 0.5 each, so steeper rock takes
 * the cliff reads.
 */
const RELIEF = /* glsl */ `
{
	// Sand and snow are smooth: a trace of grass among them must not bring the grass's whole relief.
	vec3 bumps = vec3( 0.5, 0.5, 1.0 ) * ( gWs + 0.000001 );
	#ifdef TERRAIN_LEAN
		if ( gW.x > 0.002 * gTotal ) bumps += mix( LAYER( nG, atG, 0.21, gDx.xz, gDy.xz ).xyz, vec3( 0.5, 0.5, 1.0 ), uCalm ) * gW.x;
	#else
		bumps += mix( texture2D( nG, atG ).xyz, vec3( 0.5, 0.5, 1.0 ), uCalm ) * gW.x;
	#endif
	if ( gW.y > 0.002 * gTotal ) {
		vec3 b = textureGrad( nD, atD, gDxD, gDyD ).xyz;
		b = mix( gTurn ? turnReliefBack( b ) : b, vec3( 0.5, 0.5, 1.0 ), gDry );
		bumps += b * gW.y;
	}
	// Steep rock is read from the side that it faces most: from above its relief would be long smears.
	vec3 cliff = vec3( 0.0 );
	// Dust, snow and moss fill the cracks.
	float layered = max( max( max( 0.9 * gDust, gSnowed ), max( gMoss, 0.9 * gIce ) ), max( 0.4 * max( uFloor.z, 0.0 ), max( 0.6 * gRed, 0.4 * min( uBurnt, 1.0 ) ) ) );
	if ( gW.z > 0.002 * gTotal ) {
		vec3 b = vec3( 0.5, 0.5, 1.0 );
		if ( side.y > 0.5 ) {
			b = textureGrad( nR, atR, gDx.xz * 0.19, gDy.xz * 0.19 ).xyz;
			if ( rockTurn > 0.001 ) b = mix( b, turnReliefBack( TURNED_ROCK( nR ).xyz ), rockTurn );
		} else if ( side.x > side.z ) {
			vec2 face = textureGrad( nR, vGround.zy * 0.19, gDx.zy * 0.19, gDy.zy * 0.19 ).xy - 0.5;
			cliff = vec3( 0.0, - face.y, face.x );
		} else {
			vec2 face = textureGrad( nR, vGround.xy * 0.19, gDx.xy * 0.19, gDy.xy * 0.19 ).xy - 0.5;
			cliff = vec3( face.x, - face.y, 0.0 );
		}
		bumps += mix( b, vec3( 0.5, 0.5, 1.0 ), layered ) * gW.z;
		cliff *= 1.0 - layered;
	}
	if ( gW.w > 0.002 * gTotal ) {
		vec3 b = turnReliefBack( TURNED( nC, atC, 0.45 ).xyz );
		bumps += mix( b, vec3( 0.5, 0.5, 1.0 ), gSunk ) * gW.w;
	}
	bumps = ( bumps / gTotal * 2.0 - 1.0 ) * ( 1.0 - 0.9 * gEven );
	cliff *= 2.0 * gW.z / gTotal;
	vec3 bent = normalize( gN + ( vec3( bumps.x, 0.0, - bumps.y ) + cliff ) * 0.9 );
	normal = normalize( ( viewMatrix * vec4( bent, 0.0 ) ).xyz );
}`;

/**
 * These lines are set before FRAGMENT_HEAD, whose first test turns either define into
 * TERRAIN_LEAN; behind it they would come too late. With the empty text of "alto" no layer but
 * cobble is guarded by its weight, and LAYER becomes a plain read that lets the hardware choose
 * the mipmap. The Record type demands an entry for each quality, so a new one cannot be forgotten.
 */
const VARIANT: Record<Quality, string> = {
  baixo: "#define TERRAIN_SKIP\n",
  medio: "#define TERRAIN_FAST\n",
  alto: "",
};

/** How the floor of a land is painted, by what grows there. */
interface Floor {
  /**
   * The surface that is bound as tD and nD and weighted by the y of splatA. It shows in more
   * places than bare earth: worn turf takes on its mean colour, by day it covers sunken paving,
   * and in burnt land it serves as both ash and cinder. A surface chosen here must look right in
   * all of those.
   */
  dirt: SurfaceKey;
  /**
   * The surface that is bound as tR and nR. It appears even where the mesh gives it no weight,
   * since slopes add up to 3 to it: at 60 degrees 1.0 - gN.y is 0.5, which adds about 2.1. Its
   * height for the blending comes from its brightness, 0.5 at the mean, while the alpha of its map
   * tells where embers glow in the cracks. Earth is darkened to 0.87 of its mean brightness or
   * less, so a darker rock darkens the earth, too.
   */
  rock: SurfaceKey;
  /** How far its textures have the land's own colours: they then need no dye. */
  own: number;
  /** How much sun the leaves let through in flecks; 0 where no wood stands. */
  dapple: number;
  /** Whether slopes show the layers of the rock; −1 where moss and grass grow on it, and on all that is worn. */
  beds: number;
  /** How wet its hollows are; −1 where all that the wind heaps up is snow. */
  wet: number;
  /** Whether fire has left black crust and ash. */
  burnt: number;
  /** How much of its turf's pattern is taken back: blades then are only what stands there. */
  calm: number;
  /** How wide its turf has worn through; 0 where it is whole. */
  worn: number;
}

/**
 * The floor of terrainMaterial when none is given, and the base that every entry of FLOORS
 * spreads, so a number changed here reaches each land that does not set its own. Zero is the
 * neutral value: the shader tests these numbers with "greater than 0" or "less than 0", and at 0
 * the parts for moss, beds, snow, fire and worn turf stay out of the picture.
 */
const PLAIN: Floor = { dirt: "dirt", rock: "bedrock", own: 0, dapple: 0, beds: 0, wet: 0, burnt: 0, calm: 0, worn: 0 };

/**
 * Some looks hang on combinations. Calm times own of at least 0.01 marks a shore, whose colours
 * are fixed by day: the shore has 0.8 * 0.35 = 0.28, the steppe 0.72 * 0 = 0. Beds above 0 with
 * own of at most 0.01 on dyed ground mark a red land: the canyon is one, heath and shore are not.
 * A new entry can slip into either by its numbers. Worn above 1 widens the bare places slightly:
 * the steppe's 1.25 adds 0.06 * 0.25 = 0.015 to the noise. The satisfies keeps the exact names as
 * keys while the values are checked.
 */
export const FLOORS = {
  meadow: { ...PLAIN, beds: -1, worn: 1 },
  woods: { ...PLAIN, dirt: "litter", own: 1, dapple: 1 },
  bog: { ...PLAIN, dirt: "litter", own: 1, dapple: 0.8, wet: 1 },
  heath: { ...PLAIN, dirt: "shingle", rock: "plates", own: 0.2, beds: 0.15, burnt: 1 },
  canyon: { ...PLAIN, dirt: "shingle", rock: "plates", beds: 1 },
  shore: { ...PLAIN, dirt: "sand", own: 0.35, beds: 0.4, calm: 0.8 },
  steppe: { ...PLAIN, calm: 0.72, worn: 1.25 },
  snow: { ...PLAIN, dirt: "shingle", rock: "rock", wet: -1 },
  waste: { ...PLAIN, dirt: "shingle", rock: "rock", wet: -1 },
} satisfies { [grows: string]: Floor };

/** All lands share one program. */
export function terrainMaterial(textures: TextureSet, quality: Quality, floor: Floor = PLAIN): MeshStandardMaterial {
  // These three are the same in every land; only earth and rock are chosen by the floor. Sand also
  // carries the snow: there COLOR paints over its colour, but its map's alpha still gives the
  // layer's height.
  const { grass, cobble, sand } = textures;
  // This may be a surface that another layer uses as well. On the shore it is the sand itself, so
  // tD and tS hold one and the same picture, and only the different scales, 0.17 and 0.2, and the
  // later colouring keep the two layers apart.
  const dirt = textures[floor.dirt];
  // Read straight at a scale of 0.19, so one repeat is about 5.3 units wide, and a second time
  // turned and wider: about 6.1 units in most lands, and 13.2 where uBurnt is above 0. A picture
  // put in this place should bear being shown at each of these sizes.
  const rock = textures[floor.rock];
  // One flag for three things that must agree: whether the normal maps are bound, whether they are
  // listed among the patch's pictures, and whether RELIEF is in the text. RELIEF without its maps
  // would read samplers to which no picture was given.
  const relief = quality !== "baixo";
  // Goes into the key alone, so materials from sets that differ in it do not share a program.
  // Boolean makes a photo that is not set read as "false" in the key, the same as one that is set
  // to false.
  const photo = Boolean(grass.photo);
  // Two kinds of entries stand side by side. uOcc, uTime, uOpenDay, uShades and waterLight.uSun
  // are the imported holders themselves: whoever sets their value changes it for all terrain
  // materials at once, and wrapping one in a new object would cut that link. The others are
  // holders of this material alone. uFloor packs four fields, and the shader knows them only by
  // place: x is own, y dapple, z beds, w wet, so a bog is ( 1, 0.8, 0, 1 ) and the heath ( 0.2, 0,
  // 0.15, 0 ). The names must match the shader's to the letter.
  const uniforms: Record<string, IUniform> = {
    tG: { value: grass.map },
    tD: { value: dirt.map },
    tR: { value: rock.map },
    tC: { value: cobble.map },
    tS: { value: sand.map },
    tV: { value: textures.variety },
    uOcc,
    uTime,
    uOpenDay,
    uSun: waterLight.uSun,
    uShades,
    uFloor: { value: new Vector4(floor.own, floor.dapple, floor.beds, floor.wet) },
    uGain: { value: gainOf(grass) },
    uBurnt: { value: floor.burnt },
    uCalm: { value: floor.calm },
    uWorn: { value: floor.worn },
  };
  // For "baixo" the samplers nG to nC are still declared in FRAGMENT_HEAD, but no code reads them,
  // so they need no value. Any new read of a normal map outside RELIEF would have to widen this
  // condition.
  if (relief) {
    // Read at atG like the grass's colour, so that light and blades fall together; a scale changed
    // for one must be changed for the other. uCalm flattens it: at the steppe's 0.72 little more
    // than a quarter of the relief is left.
    uniforms["nG"] = { value: grass.normalMap };
    // Follows tD through the same coordinates. Where gTurn holds, atD is turned, and the relief
    // has to be turned back by turnReliefBack, or its bumps would be lit from a wrong side. The
    // gradients gDxD and gDyD are passed along because atD jumps where gTurn changes, and the
    // hardware would take that jump for a great distance and pick a blurred copy.
    uniforms["nD"] = { value: dirt.normalMap };
    // The one relief that is read from three sides: from above on gentle ground, and on steep rock
    // along z and y or x and y. The share rockTurn that mixed the two colour reads mixes these two
    // as well, so joints in colour and relief stay in one place.
    uniforms["nR"] = { value: rock.normalMap };
    // Paving is read in the turned way only, for colour and relief alike, so this one always
    // passes through turnReliefBack. Where earth or a puddle covers the stones, gSunk flattens it.
    uniforms["nC"] = { value: cobble.normalMap };
  }
  // vertexColors is a must, not a choice: it makes the library declare vColor, which VERTEX
  // rewrites and COLOR reads without a guard. No map is set, because the layers come in through
  // the patch's own uniforms. The roughness is that of dry ground, from which WET starts.
  const material = new MeshStandardMaterial({
    name: "terrain",
    vertexColors: true,
    roughness: 0.92,
    metalness: 0,
    envMapIntensity: 0.6,
  });
  // The key has to name whatever changes the text: quality and relief do, and a key for "alto"
  // reads "terraintruefalsealto" where the grass has no photo. The floor is left out because it
  // acts through uniforms alone; should a text ever depend on it, the key must too, or one land
  // would be drawn with another's program. The pictures are those of the two surfaces that the
  // floor chooses: four with relief, two without.
  return addPatch(material, {
    kind: "terrain",
    key: `terrain${relief}${photo}${quality}`,
    pictures: [dirt, rock].flatMap(({ map, normalMap }) => (relief ? [map, normalMap] : [map])),
    // Works on text whose include lines are not yet resolved, since these are its anchors. If one
    // is absent, replaceOnce throws. The steps map_fragment and normal_fragment_maps are gone
    // afterwards, so another patch on this material that looks for either would throw; the other
    // steps keep their include line and can be used again. Text that a later patch adds after the
    // same step lands before the text added here, right behind the include. It may run more than
    // once, each time on a fresh shader, and so must change nothing but the shader.
    apply(shader) {
      // Copies references to the holders, not their values. That is how a later change of uTime or
      // uOpenDay reaches a material that is already compiled. Materials that share a program still
      // have their own set of uniforms, which is what lets one program draw every land.
      Object.assign(shader.uniforms, uniforms);
      // After "common" the text stands outside main, where attributes, varyings and functions have
      // to be declared, and ahead of the code in main that uses them.
      shader.vertexShader = afterStep(shader.vertexShader, "common", VERTEX_HEAD);
      // This step declares transformed, from which vGround is made, and the library has filled
      // vColor before it, so the tint can be reworked here. Earlier in main one or the other would
      // not exist yet. vGround is the position before any displacement of the vertices that the
      // library applies later.
      shader.vertexShader = afterStep(shader.vertexShader, "begin_vertex", VERTEX);
      // From here on the edits gather in text, each made on the result of the one before; starting
      // again from shader.fragmentShader would drop the earlier ones.
      let text = afterStep(shader.fragmentShader, "common", VARIANT[quality] + FRAGMENT_HEAD);
      // The library multiplies diffuseColor by vColor in the step after this one. COLOR therefore
      // divides snow and ice by vColor times uGain, so that their colours come out as written: a
      // white of 0.4 under a tint of 0.8 and a gain of 2 is stored as 0.25, and 0.25 * 2 * 0.8 is
      // 0.4 again. The divisor is kept at 0.05 or more, so a very dark tint cannot blow the value
      // up.
      text = replaceStep(text, "map_fragment", COLOR);
      // roughnessFactor is declared in this step, and the lights read it later. From a roughness
      // of 0.92, a gWet of 0.5 gives 0.65 and a gWet of 1 gives 0.38.
      text = afterStep(text, "roughnessmap_fragment", WET);
      // By this step the light of all lamps has been added up, and it has not yet been joined into
      // the final colour. Only direct diffuse light is scaled; ambient light and reflections stay
      // as they are. In a bog with uOpenDay at 1, a full fleck multiplies red by 1 + 0.8 * 1.25 =
      // 2.
      text = afterStep(text, "lights_fragment_end", DAPPLE);
      // gl_FragColor is finished by now, fog included, so the mist lies over everything and no
      // light changes it. Its share is 0 up to a depth of 12, at most 0.15 at 19 and at most 0.3
      // from 26 on. vFogDepth exists only with USE_FOG, hence the guard in the text.
      text = afterStep(text, "fog_fragment", MIST);
      // The library has set normal one step earlier, and RELIEF overwrites it before the lights
      // use it. With the empty text that normal simply stays. Nothing is lost with the replaced
      // step, as the material has no normalMap of its own.
      shader.fragmentShader = replaceStep(text, "normal_fragment_maps", relief ? RELIEF : "");
    },
  });
}
