/** Shader text of the ambient occlusion. All three passes draw one full-screen triangle. */

export const quadVertex = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = vec4( position.xy, 0.0, 1.0 );
}`;

/**
 * Pasted into the occlusion and denoise shaders, whose materials both carry the shared uniforms.
 * `placeAt` stretches uv and depth from 0 to 1 into clip space from -1 to 1, applies the inverse
 * projection and divides by w; a uv of 0.5 becomes 0. The camera looks along negative z, so what
 * is seen has a negative `place.z`, and callers negate it to get a distance. `normalAt` undoes the
 * packing of the normal material, where 0.5 stands for 0 and 1 for 1, and normalizes because
 * stored values are rounded.
 */
const readScene = /* glsl */ `
uniform sampler2D tDepth;
uniform sampler2D tNormal;
uniform mat4 uProjection;
uniform mat4 uUnproject;

float depthAt( vec2 uv ) { return texture2D( tDepth, uv ).x; }

/** Place in view space, metres. */
vec3 placeAt( vec2 uv, float depth ) {
  vec4 p = uUnproject * vec4( vec3( uv, depth ) * 2.0 - 1.0, 1.0 );
  return p.xyz / p.w;
}

vec3 normalAt( vec2 uv ) { return normalize( texture2D( tNormal, uv ).xyz * 2.0 - 1.0 ); }
`;

/**
 * Ground-truth occlusion: for a few directions across the screen the horizon is searched on both sides, and the
 * open arc between them, seen from the surface's normal, is the light that arrives.
 */
export const occlusionFragment = /* glsl */ `
varying vec2 vUv;
${readScene}
uniform vec2 uSize;
uniform float uRadius, uExponent, uThickness, uScale, uFallOff;

#define PI 3.14159265

float noise( vec2 p ) { return fract( 52.9829189 * fract( dot( p, vec2( 0.06711056, 0.00583715 ) ) ) ); }

void main() {
  float depth = depthAt( vUv );
  if ( depth >= 1.0 ) { gl_FragColor = vec4( 1.0 ); return; }
  vec3 place = placeAt( vUv, depth );
  vec3 normal = normalAt( vUv );
  vec3 toEye = normalize( -place );
  // The radius as a share of the frame; near surfaces are not searched over the whole screen.
  vec2 reach = min( uRadius * vec2( uProjection[0][0], uProjection[1][1] ) * 0.5 / -place.z, vec2( 0.25 ) );
  vec2 pixel = floor( vUv * uSize );
  float turn = noise( pixel );
  float start = noise( pixel + 5.588238 );
  float open = 0.0;
  for ( int i = 0; i < SLICES; i++ ) {
    float angle = ( float( i ) + turn ) * PI / float( SLICES );
    vec2 way = vec2( cos( angle ), sin( angle ) );
    vec3 along = vec3( way, 0.0 );
    vec3 side = along - toEye * dot( along, toEye );
    vec3 axis = normalize( cross( along, toEye ) );
    vec3 flat_ = normal - axis * dot( normal, axis );
    float weight = max( length( flat_ ), 1e-4 );
    float tilt = sign( dot( side, flat_ ) ) * acos( clamp( dot( flat_, toEye ) / weight, -1.0, 1.0 ) );
    for ( int s = 0; s < 2; s++ ) {
      float sense = s == 0 ? -1.0 : 1.0;
      float limit = cos( tilt + sense * PI * 0.5 );
      float horizon = limit;
      for ( int j = 0; j < STEPS; j++ ) {
        float far = pow( ( float( j ) + 0.3 + 0.7 * start ) / float( STEPS ), uExponent );
        vec2 uv = vUv + sense * way * reach * far;
        if ( uv != clamp( uv, 0.0, 1.0 ) ) continue;
        vec3 delta = placeAt( uv, depthAt( uv ) ) - place;
        float d = length( delta );
        // What stands far in front of the surface is another thing, not its neighbour.
        float counts = clamp( ( uRadius - d ) / ( uRadius * uFallOff ), 0.0, 1.0 ) * step( delta.z, uThickness );
        horizon = max( horizon, mix( limit, dot( delta, toEye ) / max( d, 1e-4 ), counts ) );
      }
      float h = tilt + clamp( sense * acos( clamp( horizon, -1.0, 1.0 ) ) - tilt, -PI * 0.5, PI * 0.5 );
      open += weight * ( cos( tilt ) + 2.0 * h * sin( tilt ) - cos( 2.0 * h - tilt ) ) * 0.25;
    }
  }
  gl_FragColor = vec4( vec3( pow( clamp( open / float( SLICES ), 0.0, 1.0 ), uScale ) ), 1.0 );
}`;

/** Evens out the grain of few samples among pixels of the same surface. */
export const denoiseFragment = /* glsl */ `
varying vec2 vUv;
${readScene}
uniform sampler2D tOcclusion;
uniform vec2 uSize;
uniform float uLumaPhi, uDepthPhi, uNormalPhi, uRadius;

void main() {
  float depth = depthAt( vUv );
  if ( depth >= 1.0 ) { gl_FragColor = vec4( 1.0 ); return; }
  vec3 place = placeAt( vUv, depth );
  vec3 normal = normalAt( vUv );
  float own = texture2D( tOcclusion, vUv ).x;
  float sum = own;
  float total = 1.0;
  vec2 pixel = floor( vUv * uSize );
  float turn = 6.2831853 * fract( 52.9829189 * fract( dot( pixel, vec2( 0.06711056, 0.00583715 ) ) ) );
  for ( int i = 0; i < SAMPLES; i++ ) {
    float angle = turn + 6.2831853 * float( RINGS * i ) / float( SAMPLES );
    float r = uRadius * sqrt( ( float( i ) + 0.5 ) / float( SAMPLES ) );
    vec2 uv = vUv + vec2( cos( angle ), sin( angle ) ) * r / uSize;
    float there = texture2D( tOcclusion, uv ).x;
    float offPlane = abs( dot( placeAt( uv, depthAt( uv ) ) - place, normal ) );
    float w = exp( -abs( there - own ) / uLumaPhi - offPlane * uDepthPhi * 4.0 ) * pow( max( dot( normalAt( uv ), normal ), 0.0 ), uNormalPhi );
    sum += there * w;
    total += w;
  }
  gl_FragColor = vec4( vec3( sum / total ), 1.0 );
}`;

/** Multiplied into the frame by the blending. */
export const blendFragment = /* glsl */ `
varying vec2 vUv;
uniform sampler2D tOcclusion;
uniform float uIntensity;
void main() { gl_FragColor = vec4( vec3( mix( 1.0, texture2D( tOcclusion, vUv ).x, uIntensity ) ), 1.0 ); }`;
