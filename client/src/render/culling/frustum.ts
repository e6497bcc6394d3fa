import { Frustum, Matrix4, type PerspectiveCamera, type Plane, Sphere, Vector3 } from "three";
import { perf } from "../perf-state";

/** The frame's one frustum: computed once a frame, asked by culling, bodies and the shadow pass. */
const frustum = new Frustum();
/** Its six planes: the direction of each and its distance. A frame asks for some hundred spheres. */
const planes = new Float64Array(24);
const _projection = new Matrix4();
const _sphere = new Sphere();
const _sweep = new Vector3();

function tellPlane({ normal, constant }: Plane, i: number): void {
  normal.toArray(planes, 4 * i);
  planes[4 * i + 3] = constant;
}

/** Whether one of many spheres meets the frustum: middle and radius, one after the other. */
function oneMeets(spheres: Float64Array, at: number): boolean {
  const x = spheres[at]!;
  const y = spheres[at + 1]!;
  const z = spheres[at + 2]!;
  const r = spheres[at + 3]!;
  for (let i = 0; i < 24; i += 4)
    if (planes[i]! * x + planes[i + 1]! * y + planes[i + 2]! * z + planes[i + 3]! < -r) return false;
  return true;
}

const _one = new Float64Array(4);

function meets({ center, radius }: Sphere): boolean {
  _one[0] = center.x;
  _one[1] = center.y;
  _one[2] = center.z;
  _one[3] = radius;
  return oneMeets(_one, 0);
}

/** First culling step of each frame; also counts the frames. */
export function updateCullFrustum(camera: PerspectiveCamera): void {
  camera.updateMatrixWorld();
  _projection.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse);
  frustum.setFromProjectionMatrix(_projection, camera.coordinateSystem, camera.reversedDepth);
  frustum.planes.forEach(tellPlane);
  perf.cam = camera.position;
  perf.frame++;
  perf.ready = true;
}

/** Whether a sphere can be seen. True before the first frame. */
export function sphereInFrustum(x: number, y: number, z: number, r: number): boolean {
  if (!perf.ready) return true;
  _sphere.center.set(x, y, z);
  _sphere.radius = r;
  return meets(_sphere);
}

/** The same for a sphere at hand: no number is handed over, and none is left behind. */
export const inFrustum = (sphere: Sphere): boolean => !perf.ready || meets(sphere);

/** The same for one of many spheres, whose middles and radii follow one another. */
export const isInFrustum = (spheres: Float64Array, at: number): boolean => !perf.ready || oneMeets(spheres, at);

/**
 * Whether a caster or its shadow can be seen: the sphere is moved along the light down to the ground, which lies a metre
 * below it unless somebody knows better.
 */
export function shadowSweepVisible(sphere: Sphere, lightDir: Vector3, groundY?: number): boolean {
  if (meets(sphere)) return true;
  const k = Math.max(0.25, -lightDir.y);
  const drop = groundY === undefined ? sphere.radius + 1 : sphere.center.y - groundY;
  const length = Math.max(0, drop) / k;
  const steps = Math.min(8, Math.ceil(length / Math.max(0.5, sphere.radius)));
  for (let i = 1; i <= steps; i++) {
    _sphere.center.copy(sphere.center).add(_sweep.copy(lightDir).multiplyScalar((length * i) / steps));
    _sphere.radius = i === steps ? sphere.radius / k : sphere.radius;
    if (meets(_sphere)) return true;
  }
  return false;
}
