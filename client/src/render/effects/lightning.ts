import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Color,
  type ColorRepresentation,
  DoubleSide,
  Line,
  LineBasicMaterial,
  Mesh,
  ShaderMaterial,
  Vector3,
} from "three";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { glowOutput } from "./glow-sprite";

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

const GLOW_VERTEX = /* glsl */ `
attribute vec3 along;
attribute float side;
uniform float uWidth;
varying float vSide;
void main() {
	vSide = side;
	vec3 across = normalize( cross( along, cameraPosition - position ) + vec3( 1e-5, 0.0, 0.0 ) );
	gl_Position = projectionMatrix * viewMatrix * vec4( position + across * side * uWidth, 1.0 );
}`;

const GLOW_FRAGMENT = /* glsl */ `
uniform vec3 uColor;
uniform float uFade;
varying float vSide;
void main() {
	float inner = 1.0 - abs( vSide );
${glowOutput("uColor * ( 0.25 + smoothstep( 0.55, 0.9, inner ) )", "inner * inner * uFade")}	#include <tonemapping_fragment>
	#include <colorspace_fragment>
}`;

export const boltMaterial = (color: Color, width: number): ShaderMaterial =>
  new ShaderMaterial({
    name: "lightning",
    uniforms: { uColor: { value: color }, uFade: { value: 1 }, uWidth: { value: width } },
    vertexShader: GLOW_VERTEX,
    fragmentShader: GLOW_FRAGMENT,
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
    side: DoubleSide,
  });

export const strokeMaterial = (color: Color, opacity: number): LineBasicMaterial =>
  new LineBasicMaterial({
    color,
    opacity,
    transparent: true,
    depthWrite: false,
    blending: AdditiveBlending,
    fog: false,
  });

/** The body of a stroke: a band that turns toward the camera, since a line is never wider than a pixel. */
function glowBand(points: readonly Vector3[], color: Color, width: number): Mesh<BufferGeometry, ShaderMaterial> {
  const position = new Float32Array(6 * points.length);
  const along = new Float32Array(6 * points.length);
  const side = new Float32Array(2 * points.length);
  const index: number[] = [];
  const direction = new Vector3();
  points.forEach((point, i) => {
    direction.subVectors(points[i + 1] ?? point, points[i - 1] ?? point).normalize();
    for (const k of [2 * i, 2 * i + 1]) {
      point.toArray(position, 3 * k);
      direction.toArray(along, 3 * k);
      side[k] = k % 2 ? 1 : -1;
    }
    if (i) index.push(2 * i - 2, 2 * i - 1, 2 * i, 2 * i - 1, 2 * i + 1, 2 * i);
  });
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(position, 3));
  geometry.setAttribute("along", new BufferAttribute(along, 3));
  geometry.setAttribute("side", new BufferAttribute(side, 1));
  geometry.setIndex(index);
  return new Mesh(geometry, boltMaterial(color, width));
}

/** Shows a stroke that fades with its line. `width` is that of its glowing body in metres; 0: the bare line. */
function stroke(
  fx: Effects,
  points: Vector3[],
  color: ColorRepresentation,
  gain: number,
  opacity: number,
  width: number,
): void {
  const material = strokeMaterial(new Color(color).multiplyScalar(gain), opacity);
  const line = new Line(new BufferGeometry().setFromPoints(points), material);
  if (width) {
    const band = glowBand(points, material.color, width);
    band.frustumCulled = false;
    band.onBeforeRender = () => {
      (band.material.uniforms.uFade as { value: number }).value = material.opacity;
      band.material.uniformsNeedUpdate = true;
    };
    line.add(band);
    material.addEventListener("dispose", () => {
      band.geometry.dispose();
      band.material.dispose();
    });
  }
  fx.scene.add(line);
  fx.flashes.push({ mesh: line, t: 0, dur: 0.28, kind: "line" });
}

/** Draws a bolt with its bright core and its branches. Returns the points of the bolt. */
export function strikeBolt(fx: Effects, x: number, y: number, z: number, color: ColorRepresentation): Vector3[] {
  const points = boltPoints(x, y, z);
  stroke(fx, points, color, 6, 1, 0.1);
  const core = points.map((p) => new Vector3(p.x + jitter(0.12), p.y, p.z + jitter(0.12)));
  stroke(fx, core, 0xffffff, 4, 0.9, 0);
  for (let i = 0; i < BRANCHES; i++) {
    const start = points[2 + Math.floor(nativeRandom() * 6)];
    if (start) stroke(fx, branchFrom(start), color, 3.5, 0.8, 0.06);
  }
  return points;
}
