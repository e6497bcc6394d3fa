/** Where the leaves let it through, the sun stands in the air. */
import { AdditiveBlending, Color, CylinderGeometry, DoubleSide, Mesh, ShaderMaterial } from "three";
import { makeRng } from "../../base/random";
import { flagsOf } from "../../render/flags";
import { mergeGeos } from "../../render/geometry/merge";
import { uOpenDay } from "../../render/uniforms";
import { within } from "../gathering-spots";
import { groupByCell } from "../vegetation/instancing";
import type { Site } from "./site";

export interface Rays {
  seed: number;
  /** The light's colour, linear. */
  light: readonly [r: number, g: number, b: number];
  /** How many groups of them at most, and whether one falls on a local point. */
  most: number;
  fits(x: number, z: number): boolean;
}

/** Its rim fades like the edge of a beam; so do its foot, and its top, which hangs before the camera. */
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
uniform float uOpenDay;
varying vec3 vNormalView;
varying vec3 vToEye;
varying float vHigh;
void main() {
	float facing = abs( dot( normalize( vNormalView ), normalize( vToEye ) ) );
	float near = smoothstep( 3.0, 9.0, length( vToEye ) );
	float along = smoothstep( 0.0, 0.35, vHigh ) * smoothstep( 1.0, 0.6, vHigh );
	gl_FragColor = vec4( uLit * uOpenDay * facing * facing * facing * near * along, 1.0 );
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

/** Metres that a ray reaches up, and how far it comes from the south-east. */
const [HIGH, SLANT] = [9, 0.5];

export function buildRays({ grp, drawn, quality, frame }: Site, { seed, light, most, fits }: Rays): void {
  if (quality === "baixo") return;
  const rng = makeRng(seed);
  const places: { x: number; z: number; r: number }[] = [];
  const half = frame.half - 40;
  for (let tries = 0; tries < 6000 && places.length < 3 * most; tries++) {
    const [x, z, r] = [within(rng, half), within(rng, half), 0.35 + 0.55 * rng()];
    if (!fits(x, z)) continue;
    if (places.some((one) => Math.abs(one.x - x) < 6 && Math.abs(one.z - z) < 5)) continue;
    // Two or three fall side by side.
    for (let k = 0; k < 3; k++)
      places.push({ x: x + 1.3 * k + 0.4 * rng(), z: z + 0.7 * (rng() - 0.5), r: r * (0.5 + rng()) });
  }
  const air = new ShaderMaterial({
    ...{ name: "rays of the sun", uniforms: { uLit: { value: new Color(...light) }, uOpenDay } },
    ...{ vertexShader: VERTEX, fragmentShader: FRAGMENT, fog: false },
    ...{ transparent: true, blending: AdditiveBlending, depthWrite: false, side: DoubleSide },
  });
  flagsOf(air).noShadow = true;
  for (const group of groupByCell(places, 130)) {
    const beams = group.map(({ x, z, r }) => {
      const beam = new CylinderGeometry(0.7 * r, r, HIGH, 10, 1, true);
      const position = beam.getAttribute("position");
      const [wx, ground] = [frame.cx + x, drawn(frame.cx + x, z)];
      for (let i = 0; i < position.count; i++) {
        const up = position.getY(i) + 0.5 * HIGH;
        position.setXYZ(i, wx + position.getX(i) + SLANT * up, ground + up, z + position.getZ(i) + 0.2 * up);
      }
      return beam;
    });
    const mesh = new Mesh(mergeGeos(beams)!, air);
    flagsOf(mesh).noAO = true;
    mesh.renderOrder = 4;
    grp.add(mesh);
  }
}
