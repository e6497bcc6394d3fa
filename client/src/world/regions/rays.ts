/** Where the leaves let it through, the sun stands in the air, and lights a patch of the ground. */
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Color,
  CustomBlending,
  DoubleSide,
  DstColorFactor,
  Mesh,
  OneFactor,
  ShaderMaterial,
} from "three";
import { makeRng } from "../../base/random";
import { flagsOf } from "../../render/flags";
import { uOcc, uOpenDay, uTime } from "../../render/uniforms";
import { within } from "../gathering-spots";
import type { GroundPoint } from "../types";
import type { Site } from "./site";

type Light = readonly [r: number, g: number, b: number];

export interface Rays {
  seed: number;
  /** The light's colour, linear. */
  light: Light;
  /** How many there are at most, how many metres apart, and whether one falls on a local point. */
  most: number;
  apart: number;
  fits(x: number, z: number): boolean;
}

/** Metres that a ray reaches up, and how far it comes from the south-east for each of them. */
const HIGH = 9;
const [EAST, SOUTH] = [0.5, 0.2];

/** What a sheet of light is: one that stands in the air, or the spot where it falls. */
const [BEAM, SPOT] = [0, 1];

/** A beam always turns its broad side to the camera; what lies on the ground is lifted over the plants that it lights. */
const VERTEX = /* glsl */ `
attribute vec4 sheet;
varying vec2 vAt;
varying float vKind;
varying float vOwn;
varying float vNear;
varying vec3 vSight;
void main() {
	vAt = sheet.xy;
	vKind = sheet.w;
	vOwn = fract( 0.37 * position.x + 0.73 * position.z );
	vec3 at = position;
	if ( sheet.w < 0.5 ) {
		vec3 way = vec3( ${EAST.toFixed(2)}, 1.0, ${SOUTH.toFixed(2)} );
		at += ${HIGH.toFixed(1)} * sheet.y * way;
		at += sheet.x * sheet.z * ( 0.8 + 0.3 * sheet.y ) * normalize( cross( way, cameraPosition - at ) );
	} else at.xz += sheet.z * sheet.xy;
	vSight = at - cameraPosition;
	vec4 seen = viewMatrix * vec4( at, 1.0 );
	vNear = smoothstep( 2.5, 8.0, length( seen.xyz ) );
	gl_Position = projectionMatrix * seen;
	// Low plants are lit as well. What stands higher would be so up to a hard line.
	if ( sheet.w > 0.5 ) {
		vec4 over = projectionMatrix * ( seen + vec4( 0.0, 0.0, 0.7, 0.0 ) );
		gl_Position.z = over.z / over.w * gl_Position.w;
	}
}`;

const FRAGMENT = /* glsl */ `
uniform vec3 uLit;
uniform float uOpenDay;
uniform float uTime;
varying vec2 vAt;
varying float vKind;
varying float vOwn;
varying float vNear;
varying vec3 vSight;
uniform vec3 uOcc;
void main() {
	vec3 light = uLit * uOpenDay;
	if ( vKind < 0.5 ) {
		// Wide and faint: the gap in the leaves is far above.
		float rim = 1.0 - vAt.x * vAt.x;
		float gaps = 0.8 + 0.2 * sin( 5.0 * vAt.x + 40.0 * vOwn + 0.1 * uTime );
		// It begins softly between the crowns, and is gone before it reaches the patch that it lights.
		light *= rim * rim * gaps * smoothstep( 0.0, 0.55, vAt.y ) * smoothstep( 1.0, 0.5, vAt.y );
		// The hero keeps his colours behind it.
		float aside = length( cross( uOcc + vec3( 0.0, 1.0, 0.0 ) - cameraPosition, normalize( vSight ) ) );
		light *= mix( 0.2, 1.0, smoothstep( 0.5, 2.2, aside ) );
	} else {
		// It lights what lies there by a share of its own colour: black water stays black.
		float soft = max( 0.0, 1.0 - dot( vAt, vAt ) );
		light = vec3( 0.85, 0.74, 0.47 ) * uOpenDay * soft * soft;
	}
	gl_FragColor = vec4( light * vNear, 1.0 );
	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

interface Sheet extends GroundPoint {
  kind: number;
  r: number;
}

/** Two triangles for each sheet, in world metres. */
function sheetsGeometry(sheets: readonly Sheet[], { frame, drawn }: Site): BufferGeometry {
  const position = new Float32Array(12 * sheets.length);
  const sheet = new Float32Array(16 * sheets.length);
  const index: number[] = [];
  sheets.forEach(({ x, z, r, kind }, n) => {
    const [wx, wz] = [frame.cx + x, frame.cz + z];
    const up = kind === BEAM ? 0 : 0.12;
    const low = kind === BEAM ? 0 : -1;
    [
      [-1, low],
      [1, low],
      [1, 1],
      [-1, 1],
    ].forEach(([side, along], k) => {
      position.set([wx, drawn(wx, wz) + up, wz], 12 * n + 3 * k);
      sheet.set([side!, along!, r, kind], 16 * n + 4 * k);
    });
    index.push(4 * n, 4 * n + 1, 4 * n + 2, 4 * n, 4 * n + 2, 4 * n + 3);
  });
  const shape = new BufferGeometry();
  shape.setAttribute("position", new BufferAttribute(position, 3));
  shape.setAttribute("sheet", new BufferAttribute(sheet, 4));
  shape.setIndex(index);
  shape.computeBoundingSphere();
  shape.boundingSphere!.radius += HIGH;
  return shape;
}

/** Points that fit, each so far from all others. */
function places(
  rng: () => number,
  { most, apart, half, fits }: { most: number; apart: number; half: number; fits: Rays["fits"] },
): GroundPoint[] {
  const found: GroundPoint[] = [];
  for (let tries = 0; tries < 12 * most && found.length < most; tries++) {
    const [x, z] = [within(rng, half), within(rng, half)];
    if (!found.some((one) => Math.hypot(one.x - x, one.z - z) < apart) && fits(x, z)) found.push({ x, z });
  }
  return found;
}

export function buildRays(site: Site, { seed, light, ...falls }: Rays): void {
  const { world, grp, quality, frame } = site;
  if (quality === "baixo") return;
  const rng = makeRng(seed);
  const half = frame.half - 25;
  const clear = (x: number, z: number): boolean =>
    falls.fits(x, z) && !world.grid.any(frame.cx + x, z, 2.6) && !world.grid.covered(frame.cx + x, z, 2, "pools");
  const sheets = places(rng, { ...falls, half, fits: clear }).flatMap(({ x, z }): Sheet[] => {
    const r = 1.5 + 0.9 * rng();
    return [
      { kind: BEAM, x, z, r },
      { kind: SPOT, x, z, r: 1.7 * r },
    ];
  });
  const air = new ShaderMaterial({
    name: "rays of the sun",
    uniforms: {
      ...{ uLit: { value: new Color(...light) }, uOpenDay, uTime, uOcc },
    },
    ...{ vertexShader: VERTEX, fragmentShader: FRAGMENT, fog: false },
    ...{ transparent: true, blending: AdditiveBlending, depthWrite: false, side: DoubleSide },
  });
  flagsOf(air).noShadow = true;
  const lit = air.clone();
  Object.assign(lit, { name: "spots of the sun", uniforms: air.uniforms });
  Object.assign(lit, { blending: CustomBlending, blendSrc: DstColorFactor, blendDst: OneFactor });
  flagsOf(lit).noShadow = true;
  // So few corners that all are drawn in one call, wherever the hero is.
  for (const [material, lies] of [
    [lit, true],
    [air, false],
  ] as const) {
    const some = sheets.filter(({ kind }) => (kind === SPOT) === lies);
    const mesh = new Mesh(sheetsGeometry(some, site), material);
    flagsOf(mesh).noAO = true;
    mesh.renderOrder = 4;
    grp.add(mesh);
  }
}
