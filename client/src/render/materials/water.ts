/*
 * Draws water as a transparent ShaderMaterial whose single fragment program holds two looks. The
 * sign of uSurf chooses between them: below zero gives flat, still bog water, zero gives waves,
 * and above zero adds surf running up the shore. The uniforms are `{ value }` objects held by
 * reference, so materials that hold the same object change together, and putting a new object in
 * one material's map cuts that link for it alone. A clone and a depth bake both work by such
 * replacement. Still water needs its ground baked before it is drawn, while wavy water can fall
 * back on the depth given per vertex.
 */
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
import { uOcc, uTime, waterLight } from "../uniforms";

/**
 * The swell is taken from the local position before modelMatrix, so two meshes placed side by side
 * meet without a step only if their local coordinates run on. It moves the surface by at most 0.08
 * up or down: at x = 0, z = 0 and time 0 the sine gives 0 and the cosine 0.04. Below zero uSurf
 * keeps the surface flat. vDepth is read only by wavyWater and only until a ground is baked.
 * `mark` goes through unchanged for the fragment program to interpret.
 */
const VERTEX = /* glsl */ `
uniform float uTime;
uniform float uSurf;
attribute float depth;
attribute vec4 mark;
varying vec3 vWorld;
varying float vDepth;
varying vec4 vMark;
void main() {
	vec3 p = position;
	if ( uSurf >= 0.0 ) p.y += sin( p.x * 0.3 + 1.2 * uTime ) * 0.04 + cos( p.z * 0.25 + uTime ) * 0.04;
	vDepth = depth;
	vMark = mark;
	vec4 world = modelMatrix * vec4( p, 1.0 );
	vWorld = world.xyz;
	gl_Position = projectionMatrix * viewMatrix * world;
}`;

/**
 * Depth at a pixel is uWY minus the ground, times uDMul. With water at 0, ground at -0.8 and the
 * noises at 0.5, wavyWater takes off 0.13 and gets 0.67, which gives an alpha of about 0.60.
 * fromShore reads uHT without asking uUseH, hence still water's need of a bake. vMark holds an
 * offset from a middle in xy, a kind in z and a radius in w. Kinds above 0.5 replace the plain
 * water's result, and from 1.5 up wavyWater divides by w, so it must not be zero. Fog blends only
 * the colour, before tone mapping, and leaves alpha as it was.
 */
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
uniform vec3 uOcc;
varying vec3 vWorld;
varying float vDepth;
varying vec4 vMark;

// The slope of the waves in the ripples' picture, which is laid over the world turned by an angle.
vec2 slopeOf( vec4 waves, vec2 turn ) {
	vec2 n = vec2( 2.0, - 2.0 ) * waves.xy + vec2( - 1.0, 1.0 );
	return vec2( turn.x * n.x + turn.y * n.y, turn.x * n.y - turn.y * n.x );
}
vec2 turned( vec2 p, vec2 turn ) {
	return vec2( turn.x * p.x - turn.y * p.y, turn.x * p.y + turn.y * p.x );
}

float ranOf( vec2 cell ) {
	return fract( sin( dot( cell, vec2( 12.9898, 78.233 ) ) ) * 43758.5453 );
}

// A leaf of a water lily, at a point round its middle: round, notched, in one of many greens, and here and there a flower.
vec4 lily( vec2 d, float ran ) {
	d += 0.012 * sin( uTime + 9.0 * ran );
	float r = length( d );
	float wide = 0.2 + 0.14 * fract( 7.0 * ran );
	if ( r > wide + 0.05 ) return vec4( 0.0 );
	float turn = atan( d.y, d.x ) + 30.0 * ran;
	float notch = smoothstep( 0.0, 0.12, abs( sin( 0.5 * turn ) ) - 0.03 / max( r, 0.02 ) * 0.4 );
	float on = smoothstep( wide, wide - 0.02, r ) * notch;
	vec3 green = mix( vec3( 0.1, 0.2, 0.05 ), vec3( 0.24, 0.32, 0.09 ), fract( 13.0 * ran ) );
	green *= 0.85 + 0.35 * smoothstep( 0.6 * wide, wide, r ) + 0.12 * sin( 9.0 * turn ) * r / wide;
	float shade = 0.5 * smoothstep( wide + 0.05, wide - 0.02, length( d - vec2( -0.035, 0.035 ) ) );
	vec4 leaf = mix( vec4( green * 0.1, shade ), vec4( green, 1.0 ), on );
	if ( fract( 29.0 * ran ) > 0.84 ) {
		float petals = 0.085 + 0.03 * cos( 8.0 * turn );
		leaf = mix( leaf, vec4( mix( vec3( 0.85, 0.6, 0.15 ), vec3( 0.8, 0.74, 0.7 ), smoothstep( 0.02, 0.04, r ) ), 1.0 ), smoothstep( petals + 0.015, petals, r ) );
	}
	return leaf;
}

// Where the leaf of a square lies in it.
vec2 asideOf( float ran ) {
	return 0.5 + 0.16 * vec2( sin( 40.0 * ran ), cos( 50.0 * ran ) );
}

vec4 lilies( vec2 at, float thin ) {
	vec4 pad = vec4( 0.0 );
	for ( float k = 0.0; k < 2.0; k ++ ) {
		vec2 q = at * ( 1.5 + 0.35 * k ) + 3.7 * k;
		vec2 cell = floor( q );
		float ran = ranOf( cell + 17.0 * k );
		if ( ran < thin ) continue;
		vec4 leaf = lily( q - cell - asideOf( ran ), ran );
		pad = mix( pad, vec4( leaf.rgb, 1.0 ), leaf.a );
	}
	return pad;
}

// Rings that open from one distance to another and are gone there, broken by a noise.
float ringsAt( float away, float from, float to, float broken ) {
	float rings = 0.0;
	for ( float k = 0.0; k < 1.0; k += 0.34 ) {
		float way = fract( 0.3 * uTime + k );
		float wide = 0.035 + 0.06 * way;
		rings += smoothstep( wide, 0.0, abs( away - mix( from, to, way ) ) ) * ( 1.0 - way ) * smoothstep( 0.0, 0.12, way );
	}
	return rings * smoothstep( 0.28, 0.62, broken );
}

float froth( float cover, float web ) {
	return smoothstep( 1.0 - cover, 1.2 - cover, web + 0.12 );
}

// Waves of two lengths cross each other.
const vec2 LONG = vec2( 0.94, 0.34 );
const vec2 SHORT = vec2( 0.42, - 0.907 );

// Still water's baked ground tells the metres from its shore.
float fromShore( vec2 p ) {
	return ( uWY - texture2D( uHT, ( p - uHB.xy ) * uHB.zw ).r ) * uDMul;
}

// A bog's water: dark and clear, inside a rim of wet mud. The sky lies on it in quiet patches, with a few glints. Duckweed
// has drifted together to small mats that thin out to single leaves, and lilies grow in some bays.
vec4 stillWater( vec2 p ) {
	vec4 bay = texture2DLodEXT( tN, turned( p, SHORT ) * 0.083, 2.0 );
	vec4 grain = texture2DLodEXT( tN, 0.43 * p.yx, 1.0 );
	float inside = fromShore( p );
	inside += min( 1.0, 0.25 + 0.9 * max( inside, 0.0 ) ) * ( 1.7 * ( bay.a - 0.5 ) + 0.7 * ( grain.a - 0.5 ) ) - 0.42;
	if ( vMark.z > 0.5 ) {
		// Whatever stands in it is wet and dark where it goes down, and has a soft image before it.
		float foot = smoothstep( 0.12, - 0.12, length( vMark.xy ) - vMark.w );
		float wave = 0.06 * sin( 9.0 * p.y + 9.0 * grain.a + 0.8 * uTime );
		float image = smoothstep( vMark.w + 0.2, 0.3 * vMark.w, abs( vMark.x + wave ) ) * smoothstep( 0.0, 0.2, vMark.y );
		image *= smoothstep( 1.2 + 4.0 * vMark.w, 0.3, vMark.y );
		return vec4( vec3( 0.014, 0.018, 0.012 ) * uLight, max( 0.36 * foot, 0.2 * image ) * smoothstep( 0.1, 0.6, inside ) );
	}
	vec4 far = texture2DLodEXT( tN, vec2( 0.021, 0.034 ) * p + 0.004 * sin( 0.3 * uTime + 0.4 * p.yx ), 1.0 );
	float sky = smoothstep( 0.35, 0.75, far.a + 0.12 * ( bay.a - 0.5 ) );
	vec3 color = mix( vec3( 0.012, 0.019, 0.012 ), vec3( 0.033, 0.046, 0.035 ), sky );
	// Fine ripples, where the wind touches it.
	color *= 1.0 + 0.3 * sky * ( grain.z - 0.4 );
	color += uLight * vec3( 0.045, 0.056, 0.054 ) * smoothstep( 0.72, 0.84, grain.z ) * smoothstep( 0.5, 0.66, grain.a ) * smoothstep( 0.5, 0.72, far.a ) * smoothstep( 0.8, 1.6, inside );
	color = mix( vec3( 0.016, 0.014, 0.008 ), color, smoothstep( 0.1, 1.1, inside ) );
	float alpha = max( 0.5 * smoothstep( - 0.34, 0.05, inside ), mix( 0.75, 0.94, smoothstep( 0.1, 0.9, inside ) ) * smoothstep( 0.08, 0.12, inside ) );
	// Whoever wades stirs up the mud, and his legs are seen through it: they lie north of the water before them.
	float wader = distance( p, uOcc.xz + vec2( 0.0, 0.3 ) );
	alpha = mix( alpha, 0.9, smoothstep( 1.1, 0.3, wader ) * smoothstep( 0.1, 0.5, inside ) );
	// The wind has laid the leaves against the shore.
	float drift = texture2DLodEXT( tN, 0.067 * turned( p, LONG ) + 0.37, 1.0 ).a;
	float raft = drift + 0.22 * ( bay.a - 0.5 ) + 0.16 * ( grain.a - 0.5 );
	float thick = smoothstep( 0.76, 0.94, raft + 0.14 * min( 0.0, grain.z - 0.4 ) ) * smoothstep( 0.4, 1.5, inside );
	vec2 spot = 11.0 * turned( p, SHORT ) + 4.0 * grain.xy + 3.0 * bay.xy;
	vec2 cell = floor( spot );
	float own = ranOf( cell );
	float leaf = length( spot - cell - 0.5 - 0.34 * ( vec2( own, ranOf( cell + 5.0 ) ) - 0.5 ) );
	float weed = max( smoothstep( 0.5, 0.3, leaf ) * step( own, 1.3 * thick ), 0.7 * smoothstep( 0.7, 1.0, thick ) );
	// Who wades through it parts it.
	weed *= smoothstep( 0.35, 0.6, inside ) * smoothstep( 0.35, 0.75, wader + 0.6 * ( grain.a - 0.5 ) );
	vec3 leaves = mix( vec3( 0.056, 0.07, 0.022 ), vec3( 0.09, 0.105, 0.034 ), ( 0.4 + 0.6 * fract( 9.0 * own ) ) * smoothstep( 0.6, 0.25, leaf ) );
	color = mix( color, leaves, 0.9 * weed );
	alpha = max( alpha, 0.9 * weed );
	#ifdef FINE
		if ( bay.a > 0.6 ) {
			// Whether a lily grows is asked of its middle, so that none is cut.
			vec2 q = 1.9 * turned( p, LONG );
			q.x += 9.0 * ranOf( vec2( floor( q.y ), 2.0 ) );
			vec2 square = floor( q );
			float ran = ranOf( square );
			vec2 aside = q - square - asideOf( ran );
			vec2 middle = p - turned( aside, vec2( LONG.x, - LONG.y ) ) / 1.9;
			float bed = texture2DLodEXT( tN, 0.083 * turned( middle, SHORT ), 2.0 ).a;
			if ( bed > 0.65 && fract( 5.0 * ran ) < 0.5 && fromShore( middle ) > 1.6 ) {
				vec4 pad = lily( aside * ( 0.9 + 0.9 * fract( 3.0 * ran ) ), ran );
				color = mix( color, 0.45 * pad.rgb, pad.a );
				alpha = max( alpha, pad.a );
			}
		}
		if ( wader < 2.6 && fromShore( uOcc.xz ) > 0.7 ) {
			float away = distance( p, uOcc.xz );
			color += 0.05 * ringsAt( away + 0.25 * ( bay.a - 0.5 ), 0.3, 1.5, grain.a );
		}
	#endif
	// At night the moon lies on it.
	return vec4( color * uLight * mix( 0.5, 1.0, uLight ) + vec3( 0.008, 0.0105, 0.0125 ) * ( 1.0 - uLight ), alpha );
}

vec4 wavyWater( vec2 p, vec3 view, float far ) {
	float mirrors = clamp( uRefl, 0.0, 1.0 );
	// Each picture of the waves carries a noise besides.
	vec4 a = texture2D( tN, turned( p, LONG ) * 0.047 - vec2( 0.03, 0.0 ) * uTime );
	vec4 b = texture2D( tN, turned( p, SHORT ) * 0.113 - vec2( 0.05, 0.01 ) * uTime );
	float dp = vDepth;
	if ( uUseH > 0.5 ) {
		// The ground is known in squares of two metres: no wave reaches a line as straight as theirs.
		float back = max( 0.02, 0.13 + 0.5 * ( a.a - 0.5 ) + 0.2 * ( b.a - 0.5 ) );
		dp = max( 0.0, uWY - back - texture2D( uHT, ( p - uHB.xy ) * uHB.zw ).r ) * uDMul;
		dp *= 1.0 + 0.7 * ( a.a - 0.5 ) + 0.3 * ( b.a - 0.5 );
	}
	vec2 slope = slopeOf( a, LONG ) + 0.6 * slopeOf( b, SHORT );
	float high = 0.62 * a.z + 0.38 * b.z;
	float gust = 0.5;
	float cloud = 0.5;
	float web = 0.6 * b.z + 0.4 * a.a;
	#ifdef FINE
		// Gusts roughen the water here and leave it calm there; the sky in it has clouds.
		vec4 wide = texture2D( tN, turned( p, SHORT ) * 0.012 + vec2( 0.0016, 0.0009 ) * uTime );
		gust = smoothstep( 0.3, 0.7, wide.a );
		vec4 fine = texture2D( tN, turned( p, vec2( 0.77, 0.64 ) ) * 0.31 - vec2( 0.06, 0.02 ) * uTime );
		web = 0.62 * fine.z + 0.38 * b.a;
		float near = smoothstep( 40.0, 14.0, far );
		slope *= 0.55 + 0.75 * gust;
		slope += ( 0.15 + 0.45 * gust ) * slopeOf( fine, vec2( 0.77, 0.64 ) ) * near;
		float run = dot( p, vec2( 0.5, 0.16 ) ) - 0.7 * uTime + 5.0 * wide.a + 1.2 * a.a;
		float crest = exp( 1.5 * ( sin( run ) - 1.0 ) );
		slope -= 0.5 * cos( run ) * crest * vec2( 0.95, 0.3 );
		high += 0.26 * ( crest - 0.3 ) + 0.16 * ( fine.z - 0.5 ) * near + 0.12 * ( gust - 0.5 );
		cloud = smoothstep( 0.45, 0.8, wide.a + 0.12 * slope.x - 0.06 * slope.y );
	#endif
	vec3 n = normalize( vec3( 0.5 * slope.x, 1.0, 0.5 * slope.y ) );
	vec3 calm = normalize( vec3( 0.16 * slope.x, 1.0, 0.16 * slope.y ) );

	// One smooth run from the clear shallows to the blue deep.
	float deep = 1.0 - exp( - 0.36 * dp );
	vec3 green = sqrt( uShallow * uDeep ) * vec3( 0.85, 1.25, 1.15 );
	vec3 color = mix( mix( uShallow, green, smoothstep( 0.0, 0.55, deep ) ), uDeep, smoothstep( 0.3, 0.95, deep ) );
	// Waves are soft: no trough is a stain, and only a crest has a light edge.
	float lit = dot( slope, vec2( 0.6, 0.8 ) );
	color *= 1.0 + 0.14 * clamp( lit, - 1.0, 1.0 ) + 0.3 * ( high - 0.45 ) + 0.2 * smoothstep( 0.58, 0.8, high );
	#ifdef FINE
		// A net of light lies on the sand below, and fades with the depth.
		float net = smoothstep( 0.09, 0.0, abs( 0.55 * b.a + 0.45 * fine.a - 0.5 ) );
		color *= 1.0 + 0.4 * net * mix( 0.4, 1.0, exp( - 0.7 * dp ) ) * ( 0.4 + 0.6 * gust );
	#endif
	color *= uLight;

	float grazing = 1.0 - max( dot( calm, view ), 0.0 );
	float fresnel = ( grazing * grazing * grazing * 0.85 + 0.06 + 0.06 * cloud ) * uRefl;
	color = mix( color, uSky * uLight * ( 0.8 + 0.5 * cloud ), fresnel );
	// The sun stands behind the camera at noon. Its soft path lies before us all the same.
	vec3 sun = normalize( vec3( uSun.x, uSun.y, - abs( uSun.z ) ) );
	color += uSunCol * pow( max( dot( reflect( - view, n ), sun ), 0.0 ), 10.0 ) * 0.04 * mirrors;

	// Foam where the water ends; mud on dull water. Where it gets thin only threads are left of it.
	vec3 shore = mix( uShallow * 1.5, vec3( 0.75, 0.8, 0.8 ), mirrors ) * uLight;

	// The water thins out before the ground cuts it, so no straight line shows.
	float alpha = mix( 0.22, 0.95, 1.0 - exp( - 1.1 * dp ) ) * smoothstep( 0.0, 0.3, dp );
	// Whoever wades is seen through it: his legs lie north of the water before them. On a pier he stands above it.
	float veil = max( smoothstep( 0.3, 1.3, distance( p, uOcc.xz + vec2( 0.0, 0.35 ) ) ), step( 0.4, uOcc.y ) );
	alpha *= 0.6 + 0.4 * veil;
	// A rim of foam laps up the shore and sinks back, here sooner and there later.
	float lap = 0.09 + 0.05 * sin( 0.8 * uTime + 0.35 * p.x - 0.2 * p.y ) + 0.16 * ( a.a + b.a - 1.0 );
	float rim = smoothstep( 0.03 + 0.05 * b.a, 0.0, abs( dp - lap ) ) * smoothstep( 0.5, 0.74, a.a + 0.25 * ( web - 0.5 ) );
	// A lake hardly foams.
	rim *= ( uSurf > 0.0 ? 1.0 : 0.3 ) * smoothstep( 0.0, 0.03, dp );
	color = mix( color, shore, 0.7 * rim );
	alpha = max( alpha, 0.5 * rim * mirrors );
	if ( uSurf > 0.0 && dp < 1.4 ) {
		// Waves run up the shore one after the other: a front of foam, and torn lace behind it.
		float along = 0.35 * sin( 0.045 * ( p.x + 1.3 * p.y ) ) + 0.3 * ( a.a + 0.5 * b.a - 0.75 );
		float surf = 0.0;
		for ( float k = 0.0; k < 1.0; k += 0.5 ) {
			float way = fract( 0.11 * uTime + k + along );
			float front = 1.15 * pow( 1.0 - way, 1.4 );
			float behind = dp - front;
			float threads = smoothstep( 0.075, 0.02, abs( web - 0.5 ) ) * smoothstep( 0.62, 0.1, behind );
			float lace = smoothstep( 0.0, 0.03, behind ) * max( froth( 0.62 - 2.4 * behind, web ), 0.7 * threads );
			surf += ( smoothstep( 0.015 + 0.1 * b.a * b.a, 0.0, abs( behind ) ) + 0.75 * lace ) * sin( 3.14159 * way );
		}
		surf = clamp( surf, 0.0, 1.0 ) * uSurf * veil * smoothstep( 0.0, 0.04, dp );
		color = mix( color, vec3( 0.88, 0.92, 0.92 ) * uLight, 0.85 * surf );
		alpha = max( alpha, 0.9 * surf );
	}
	#ifdef FINE
		// Round whoever wades the water opens in soft rings.
		float wader = distance( p, uOcc.xz );
		if ( wader < 2.6 && uOcc.y < 0.4 ) {
			float stir = ringsAt( wader + 0.25 * ( b.a - 0.5 ), 0.3, 2.1, a.a );
			stir += 0.5 * smoothstep( 0.62, 0.25, wader ) * smoothstep( 0.35, 0.75, web );
			color = mix( color, shore, 0.42 * stir * smoothstep( 0.0, 0.3, dp ) );
		}
	#endif
	if ( vMark.z > 0.5 ) {
		// What lies on the water or just below it.
		float r = length( vMark.xy );
		if ( vMark.z < 1.5 ) {
			// Round what stands in it the swell lays torn froth, here wide and there none.
			float away = r - vMark.w;
			float torn = texture2DLodEXT( tN, 0.37 * p.yx + 0.012 * uTime, 0.0 ).a;
			float swell = 0.08 * sin( 1.1 * uTime + 1.7 * vMark.w + 0.9 * p.x );
			float collar = smoothstep( 0.5, 0.0, away + swell + 0.7 * ( b.a - 0.4 ) ) * smoothstep( 1.0, 0.7, away );
			alpha = collar * ( 0.12 + 0.5 * smoothstep( 0.08, 0.0, abs( torn - 0.5 ) ) );
			color = vec3( 0.72, 0.79, 0.8 ) * uLight;
		} else {
			vec4 pads = lilies( vMark.xy + 0.5 * vMark.w, 0.15 + 0.8 * smoothstep( 0.3, 1.0, r / vMark.w ) );
			color = pads.rgb * uLight * ( 0.7 + 0.3 * uSunCol );
			alpha = pads.a;
		}
	}
	return vec4( color, alpha );
}

void main() {
	vec3 toCamera = cameraPosition - vWorld;
	float far = length( toCamera );
	vec4 seen = uSurf < 0.0 ? stillWater( vWorld.xz ) : wavyWater( vWorld.xz, toCamera / far, far );
	gl_FragColor = vec4( mix( seen.rgb, uFog, smoothstep( uFogNear, uFogFar, far ) ), seen.a );
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

/**
 * Builds one material round the uniforms it is given. Its clone method calls this function again,
 * so a clone of a clone follows the same sharing rules. The caller must pass a map made for this
 * material alone, as both callers do by spreading into a new object: bakeWaterDepth replaces
 * entries in that map, and a map used by two materials would give both the same ground. Depth
 * writing is off, so water does not hide transparent things drawn after it. The built-in fog is
 * off because main mixes in uFog itself.
 */
function waterWith(uniforms: WaterUniforms, fine: boolean): WaterMaterial {
  const material = new ShaderMaterial({
    name: "water",
    vertexShader: VERTEX,
    fragmentShader: FRAGMENT,
    transparent: true,
    depthWrite: false,
    fog: false,
  }) as unknown as WaterMaterial;
  // The shader's #ifdef asks only whether the name is defined, so without it the FINE blocks are
  // never compiled and cost nothing per pixel. For wavy water that saves two texture reads, the
  // gusts and the fine ripples. The choice is fixed when the program is compiled: changing defines
  // later has no effect until the material's needsUpdate is set. Fine and plain water are separate
  // programs.
  if (fine) material.defines = { FINE: "" };
  // The map is taken as it is, with its `{ value }` objects uncopied. A write to uTime.value
  // therefore shows in every water that holds that object, with no list of materials to walk
  // through.
  material.uniforms = uniforms;
  // Clones have colours of their own, and share time, sun and fog with the lake: one write reaches them all.
  material.clone = function (this: WaterMaterial) {
    // The stock ShaderMaterial copy clones every uniform, so a clone made that way would stand
    // still at the moment it was copied and miss later changes of sun and fog. That is why clone
    // is replaced here.
    const { uDeep, uShallow, uRefl, uSurf } = this.uniforms;
    // A new wrapper is enough for the two numbers, but the colours are objects and need their own
    // clone(): otherwise setting uDeep on the twin would tint the source as well. With its own
    // uSurf a clone of a lake can be set to -1 and become a bog while the lake keeps its waves.
    const own = {
      uDeep: { value: uDeep.value.clone() },
      uShallow: { value: uShallow.value.clone() },
      uRefl: { value: uRefl.value },
      uSurf: { value: uSurf.value },
    };
    // `own` must be spread last so that its four entries win over the shared ones. All other
    // entries stay the same objects, including uHT, uHB and uWY: a clone taken after a bake uses
    // the same ground texture until it is baked itself, so that texture may be freed only when
    // neither needs it. `fine` comes from the enclosing call, so the clone keeps the same level of
    // detail.
    const twin = waterWith({ ...this.uniforms, ...own }, fine);
    // Only side and userData are carried over by hand. Any other property changed after creation,
    // such as opacity or depthTest, falls back in the clone to what waterWith sets, so a new one
    // that must survive cloning has to be copied here.
    twin.side = this.side;
    // A shallow copy: keys added to one are not seen by the other, but objects nested inside are
    // still shared.
    twin.userData = { ...this.userData };
    return twin;
  };
  return material;
}

/** The water of lakes, swamps and coasts. `depth` per vertex is its depth in metres, unless one is baked. */
export const waterMaterial = (textures: Pick<TextureSet, "waterN">, fine = true): WaterMaterial =>
  waterWith(
    {
      uTime,
      uOcc,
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
    },
    fine,
  );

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
  // One half float per texel, size * size in all: at 256 that is 65,536 calls of heightAt and 128
  // KiB. Half floats get coarser away from zero: between 8 and 16 m they step by 1/128 m, between
  // 64 and 128 m by 1/16 m, which can show as steps on a very flat shore.
  const heights = new Uint16Array(size * size);
  for (let j = 0; j < size; j++) {
    // Samples lie at texel centres, where the linear filter returns exactly the stored value. With
    // z0 = 0, depth = 512 and size = 256 the rows lie at 1, 3, 5 and so on up to 511. Without the
    // 0.5 the whole shore would shift by half a texel, here one metre.
    const z = z0 + ((j + 0.5) / size) * depth;
    for (let i = 0; i < size; i++) {
      // Row by row, x running fastest, as DataTexture expects: i = 3, j = 2 at size 256 lands at
      // index 515. Swapping the two would mirror the ground across its diagonal.
      heights[j * size + i] = DataUtils.toHalfFloat(heightAt(x0 + ((i + 0.5) / size) * width, z));
    }
  }
  // A single channel is enough, since the shader reads only `.r`. Half floats can be filtered
  // linearly in WebGL 2 as they are, while full floats need an extension for it.
  const texture = new DataTexture(heights, size, size, RedFormat, HalfFloatType);
  // DataTexture starts with nearest filtering, which would turn the shoreline into stairs of texel
  // squares. Linear filtering blends the heights in between.
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearFilter;
  // Water reaching past the frame goes on with the ground of the nearest border texel. Repeating
  // would bring in the opposite bank instead.
  texture.wrapS = ClampToEdgeWrapping;
  texture.wrapT = ClampToEdgeWrapping;
  // Without this the heights are never uploaded. Writing into the array later needs it set again.
  texture.needsUpdate = true;
  // New objects: clones that share the other uniforms keep their own ground.
  const { uniforms } = material;
  // Baking the same material again drops its earlier texture from the map without disposing it, so
  // keep hold of the earlier return value to free it.
  uniforms.uHT = { value: texture };
  // Origin and inverse size, so that the shader gets texture coordinates with one subtraction and
  // one multiplication. With x0 = -100 and width = 200, a point at x = 50 gives 150 / 200 = 0.75.
  // The second component is world z, not y. Width and depth must not be zero.
  uniforms.uHB = { value: new Vector4(x0, z0, 1 / width, 1 / depth) };
  // Must be measured from the same zero as heightAt, since only the difference counts. It does not
  // move the mesh, which has to lie at this height by itself.
  uniforms.uWY = { value: waterY };
  // Scales the depth the shader sees, not the ground: with water at 0, ground at -0.5 and a factor
  // of 2, fromShore gives 1. A larger factor makes the water look deeper and narrows the band of
  // shallows and foam.
  uniforms.uDMul = { value: depthMul };
  // From here on wavyWater takes its depth from the texture and ignores the `depth` attribute.
  uniforms.uUseH = { value: 1 };
  return texture;
}
