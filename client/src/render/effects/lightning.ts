import { type ColorRepresentation, type Object3D, Vector3 } from "three";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { glowColor, glowEnd } from "./glow";
import { Swarm, swarmMaterial, writeFour } from "./swarm";
import { squareGeometry } from "./trail-shapes";
import type { LiveStroke, Point } from "./types";

/** Strokes of light: bolts with their branches, and thrusts. All pieces of all strokes are one draw call. */

const POINTS = 10;
const HEIGHT = 14;
const BRANCHES = 3;

const jitter = (width: number): number => (nativeRandom() - 0.5) * width;

/** The points of a bolt: it wanders less and less, and ends just above the target. */
function boltPoints(x: number, y: number, z: number): Vector3[] {
  const startX = x + jitter(2);
  const startZ = z + jitter(2);
  return Array.from({ length: POINTS + 1 }, (_, c) => {
    const t = c / POINTS;
    const wander = 0.9 * (1 - t);
    return new Vector3(
      startX + (x - startX) * t + jitter(wander),
      y + HEIGHT * (1 - t) + 0.2,
      startZ + (z - startZ) * t + jitter(wander),
    );
  });
}

function branchFrom(start: Vector3): Vector3[] {
  const heading = nativeRandom() * 6.28;
  const points = [start];
  let last = start;
  for (let i = 0; i < 4; i++) {
    last = new Vector3(
      last.x + Math.cos(heading) * 0.5 + jitter(0.4),
      last.y - 0.7 - nativeRandom() * 0.4,
      last.z + Math.sin(heading) * 0.5 + jitter(0.4),
    );
    points.push(last);
  }
  return points;
}

/** A band between two points that turns toward the camera; its ends follow the stroke's bends. */
const VERTEX = /* glsl */ `
attribute vec4 begin; // place and half width
attribute vec4 end;
attribute vec4 bend0; // direction there
attribute vec4 bend1;
attribute vec4 tone;
varying float vSide;
varying vec4 vTone;
void main() {
	float t = uv.y;
	vSide = uv.x * 2.0 - 1.0;
	vTone = tone;
	vec4 at = mix( begin, end, t );
	vec3 along = mix( bend0.xyz, bend1.xyz, t );
	vec3 across = normalize( cross( along, cameraPosition - at.xyz ) + vec3( 1e-5, 0.0, 0.0 ) );
	gl_Position = projectionMatrix * viewMatrix * vec4( at.xyz + across * vSide * at.w, 1.0 );
}`;

const FRAGMENT = /* glsl */ `
varying float vSide;
varying vec4 vTone;
void main() {
	float inner = 1.0 - abs( vSide );
	float alpha = inner * inner * vTone.a;
	float core = smoothstep( 0.66, 0.96, inner );
	vec3 color = mix( vTone.rgb, vec3( 1.2 ), 0.75 * core ) * ( 0.7 + 0.9 * core );
${glowEnd("color", "alpha", 0.6)}`;

export const strokeSwarm = (parent: Object3D): Swarm =>
  new Swarm(
    parent,
    squareGeometry(),
    swarmMaterial("strokes of light", VERTEX, FRAGMENT),
    ["begin", "end", "bend0", "bend1", "tone"],
    7,
  );

/** Shows a stroke through some points that fades within `dur` seconds. `width`: half of it at each point, metres. */
export function stroke(
  fx: Effects,
  points: readonly Point[],
  color: ColorRepresentation,
  gain: number,
  width: readonly number[],
  dur = 0.28,
): void {
  const live: LiveStroke = { points, color: glowColor(color, gain), width, kind: "line", t: 0, dur };
  fx.flashes.push(live);
}

const _a = new Vector3();
const _b = new Vector3();

/** Which way a stroke runs at one of its points. */
function bendAt(points: readonly Point[], i: number, out: Vector3): Vector3 {
  const to = points[Math.min(i + 1, points.length - 1)]!;
  const from = points[Math.max(i - 1, 0)]!;
  return out.set(to.x - from.x, to.y - from.y, to.z - from.z).normalize();
}

export function showStroke({ strokes }: Effects, { points, color, width }: LiveStroke, alpha: number): void {
  const last = points.length - 1;
  for (let i = 0; i < last; i++) {
    const from = points[i]!;
    const to = points[i + 1]!;
    const at = strokes.next();
    const { data } = strokes;
    writeFour(data, at, from.x, from.y, from.z, width[i] ?? 0);
    writeFour(data, at + 4, to.x, to.y, to.z, width[i + 1] ?? 0);
    bendAt(points, i, _a);
    bendAt(points, i + 1, _b);
    writeFour(data, at + 8, _a.x, _a.y, _a.z, 0);
    writeFour(data, at + 12, _b.x, _b.y, _b.z, 0);
    writeFour(data, at + 16, color.r, color.g, color.b, alpha);
  }
}

const taper = (points: number, from: number, to: number): number[] =>
  Array.from({ length: points }, (_, i) => from + ((to - from) * i) / (points - 1));

/** Draws a bolt with its branches. Returns the points of the bolt. */
export function strikeBolt(fx: Effects, x: number, y: number, z: number, color: ColorRepresentation): Vector3[] {
  const points = boltPoints(x, y, z);
  // Its upper end is near to the camera.
  stroke(fx, points, color, 1.7, taper(points.length, 0.05, 0.17));
  for (let i = 0; i < BRANCHES; i++) {
    const start = points[2 + Math.floor(nativeRandom() * 6)];
    if (start) stroke(fx, branchFrom(start), color, 1.3, taper(5, 0.09, 0.01));
  }
  return points;
}
