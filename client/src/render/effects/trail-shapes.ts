import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Color,
  DoubleSide,
  type IUniform,
  ShaderMaterial,
} from "three";

import { glowOutput, nearerDepth } from "./glow-sprite";

/**
 * A flat arc round +z, for weapon trails. `aT` runs from 0 to 1 along it, `aW` from its inner edge to its outer one.
 */
export function slashRibbonGeometry(
  innerRadius: number,
  outerRadius: number,
  arcLength: number,
  segments = 28,
): BufferGeometry {
  const corners = 2 * (segments + 1);
  const position = new Float32Array(3 * corners);
  const along = new Float32Array(corners);
  const across = new Float32Array(corners);
  const index: number[] = [];
  for (let c = 0; c <= segments; c++) {
    const t = c / segments;
    const h = (t - 0.5) * arcLength;
    position.set([Math.sin(h) * innerRadius, 0, Math.cos(h) * innerRadius], 6 * c);
    position.set([Math.sin(h) * outerRadius, 0, Math.cos(h) * outerRadius], 6 * c + 3);
    along.fill(t, 2 * c, 2 * c + 2);
    across[2 * c + 1] = 1;
    if (c < segments) index.push(2 * c, 2 * c + 1, 2 * c + 2, 2 * c + 1, 2 * c + 3, 2 * c + 2);
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(position, 3));
  geometry.setAttribute("aT", new BufferAttribute(along, 1));
  geometry.setAttribute("aW", new BufferAttribute(across, 1));
  geometry.setIndex(index);
  return geometry;
}

const FINISH = /* glsl */ `
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

const RIBBON_VERTEX = /* glsl */ `
attribute float aT;
attribute float aW;
varying vec2 vAt;
void main() {
	vAt = vec2( aT, aW );
	vec4 seen = modelViewMatrix * vec4( position, 1.0 );
	gl_Position = projectionMatrix * seen;
${nearerDepth("seen", "0.8")}}`;

const RIBBON_FRAGMENT = /* glsl */ `
uniform vec3 uColor;
uniform float uHead;
uniform float uFade;
varying vec2 vAt;
void main() {
	float w = clamp( vAt.y, 0.0, 1.0 );
	float tail = smoothstep( uHead - 0.7, uHead, vAt.x ) * ( 1.0 - smoothstep( uHead, uHead + 0.04, vAt.x ) );
	float edge = pow( w, 1.6 ) * ( 1.0 - smoothstep( 0.9, 1.0, w ) ) + 0.12 * w;
	float alpha = tail * edge * uFade;
	if ( alpha < 0.003 ) discard;
${glowOutput("uColor * ( 0.55 + 1.6 * w * tail )", "alpha")}${FINISH}`;

const RING_VERTEX = /* glsl */ `
varying vec2 vAt;
void main() {
	vAt = uv * 2.0 - 1.0;
	gl_Position = projectionMatrix * modelViewMatrix * vec4( position, 1.0 );
}`;

const RING_FRAGMENT = /* glsl */ `
uniform vec3 uColor;
uniform float uK;
uniform float uWidth;
varying vec2 vAt;
void main() {
	float d = length( vAt );
	float radius = mix( 0.12, 1.0, uK );
	float width = uWidth * ( 1.0 - 0.55 * uK );
	float band = smoothstep( radius - width, radius, d ) * ( 1.0 - smoothstep( radius, radius + 0.03, d ) );
	float core = ( 1.0 - smoothstep( 0.0, radius, d ) ) * 0.07 * ( 1.0 - uK );
	float alpha = ( band + core ) * ( 1.0 - uK * uK );
	if ( alpha < 0.003 ) discard;
${glowOutput("uColor", "alpha")}${FINISH}`;

export type RibbonMaterial = ShaderMaterial & {
  uniforms: { uColor: IUniform<Color>; uHead: IUniform<number>; uFade: IUniform<number> };
};
export type RingMaterial = ShaderMaterial & {
  uniforms: { uColor: IUniform<Color>; uK: IUniform<number>; uWidth: IUniform<number> };
};

const glowing = { transparent: true, depthWrite: false, blending: AdditiveBlending, side: DoubleSide, fog: false };

/** `uHead` is where the blade is along the arc; the glow hangs behind it. */
export const ribbonMaterial = (): RibbonMaterial =>
  new ShaderMaterial({
    name: "weapon trail",
    uniforms: { uColor: { value: new Color() }, uHead: { value: 0 }, uFade: { value: 1 } },
    vertexShader: RIBBON_VERTEX,
    fragmentShader: RIBBON_FRAGMENT,
    ...glowing,
  }) as unknown as RibbonMaterial;

/** `uK` runs from 0 to 1 while the ring grows to the edge of its square. */
export const ringMaterial = (): RingMaterial =>
  new ShaderMaterial({
    name: "shock ring",
    uniforms: { uColor: { value: new Color() }, uK: { value: 0 }, uWidth: { value: 0.22 } },
    vertexShader: RING_VERTEX,
    fragmentShader: RING_FRAGMENT,
    ...glowing,
  }) as unknown as RingMaterial;
