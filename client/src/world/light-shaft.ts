/** Light that falls through a hole: a cone of bright air. */
import { AdditiveBlending, Color, CylinderGeometry, DoubleSide, Mesh, ShaderMaterial } from "three";
import { flagsOf } from "../render/flags";

/** Its rim fades like the edge of a beam, and it fades downward. */
const VERTEX = /* glsl */ `
varying vec3 vNormalView;
varying vec3 vToEye;
varying float vHigh;
void main() {
	vHigh = uv.y;
	vec4 at = modelViewMatrix * vec4( position, 1.0 );
	vNormalView = normalMatrix * normal;
	vToEye = - at.xyz;
	gl_Position = projectionMatrix * at;
}`;

const FRAGMENT = /* glsl */ `
uniform vec3 uLit;
varying vec3 vNormalView;
varying vec3 vToEye;
varying float vHigh;
void main() {
	float facing = abs( dot( normalize( vNormalView ), normalize( vToEye ) ) );
	gl_FragColor = vec4( uLit * facing * facing * vHigh * smoothstep( 1.0, 0.8, vHigh ), 1.0 );
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

/** `light` is linear. The cone stands on its middle, `height` metres high. */
export function lightShaft(
  height: number,
  top: number,
  foot: number,
  light: readonly [number, number, number],
): Mesh<CylinderGeometry, ShaderMaterial> {
  const air = new ShaderMaterial({
    ...{ name: "light shaft", uniforms: { uLit: { value: new Color(...light) } } },
    ...{ vertexShader: VERTEX, fragmentShader: FRAGMENT, fog: false },
    ...{ transparent: true, blending: AdditiveBlending, depthWrite: false, side: DoubleSide },
  });
  flagsOf(air).noShadow = true;
  const mesh = new Mesh(new CylinderGeometry(top, foot, height, 24, 1, true), air);
  flagsOf(mesh).noAO = true;
  mesh.renderOrder = 4;
  return mesh;
}
