import { type BufferAttribute, type BufferGeometry, SphereGeometry, Vector3 } from "three";
import { smoothstep as ramp } from "../../base/numbers";
import { weldSeam } from "./loft";

/** What makes one face differ from another, in head radii. */
export interface FaceParams {
  jaw?: number;
  brow?: number;
  nose?: number;
  noseLen?: number;
  cheek?: number;
  chin?: number;
  skull?: number;
  wide?: number;
  deep?: number;
  socket?: number;
}

/** A smooth bump: 1 at the centre, fading with the squared distance. */
export const gaussFalloff = (d2: number, sigma: number): number => Math.exp(-d2 / (2 * sigma * sigma));

/** How strongly the columns of a head crowd toward the face, where the detail is. */
const FACE_DENSITY = 1.35;

/** A sphere whose columns stand closer together at the front (+z). */
function faceSphere(widthSegments: number, heightSegments: number, thetaLength: number): BufferGeometry {
  const geometry = new SphereGeometry(1, widthSegments, heightSegments, 0, Math.PI * 2, 0, thetaLength);
  const position = geometry.getAttribute("position") as BufferAttribute;
  for (let i = 0; i < position.count; i++) {
    // The seam stands at the back: column 0 and the last one meet there.
    const turn = ((i % (widthSegments + 1)) / widthSegments) * 2 - 1;
    const angle = Math.sign(turn) * Math.abs(turn) ** FACE_DENSITY * Math.PI;
    const radius = Math.hypot(position.getX(i), position.getZ(i));
    position.setXYZ(i, Math.sin(angle) * radius, position.getY(i), Math.cos(angle) * radius);
  }
  return geometry;
}

const G = gaussFalloff;

/** Moves a point of the unit sphere to its place on a head that looks along +z. */
export function sculptHead(params: FaceParams, p: Vector3): Vector3 {
  const { jaw = 0.74, brow = 0.07, nose = 0.2, noseLen = 1, cheek = 0.05 } = params;
  const { chin = 0.08, skull = 0.08, wide = 0.8, deep = 0.95, socket = 0.06 } = params;
  const { y } = p;
  const front = Math.max(0, p.z);
  let x = p.x * wide;
  let z = p.z * deep;

  const taper = ramp(-0.1, -0.95, y);
  x *= 1 - (1 - jaw) * taper;
  z *= 1 - 0.12 * taper * (1 - front);
  z += chin * G(x * x + (y + 0.78) ** 2, 0.18) * front;
  if (z < 0) z *= 1 + skull * ramp(-0.4, 0.3, y);
  z += brow * G((y - 0.28) ** 2, 0.07) * ramp(0.5, 0.9, front) * (1 - 0.3 * Math.abs(x));
  for (const side of [-1, 1]) z -= socket * G((x - 0.3 * side) ** 2 + (y - 0.12) ** 2, 0.11) * front;
  for (const side of [-1, 1]) x += side * cheek * G((x - 0.55 * side) ** 2 + (y + 0.05) ** 2 + (z - 0.55) ** 2, 0.17);
  z +=
    nose *
    G(x * x, 0.07 + 0.05 * ramp(0.05, -0.3, y)) *
    G((y + 0.1 * noseLen) ** 2, 0.17 * noseLen) *
    ramp(0.6, 0.95, front) *
    (0.6 + 0.4 * ramp(0.2, -0.25, y));
  z -= 0.025 * G(x * x, 0.18) * G((y + 0.45) ** 2, 0.03) * front;
  return p.set(x, y, z);
}

const _point = new Vector3();

/** A sculpted head of about radius 1 that looks along +z. */
export function headGeometry(
  params: FaceParams = {},
  widthSegments = 28,
  heightSegments = 22,
  thetaLength = Math.PI,
): BufferGeometry {
  const geometry = faceSphere(widthSegments, heightSegments, thetaLength);
  const position = geometry.getAttribute("position") as BufferAttribute;
  for (let i = 0; i < position.count; i++) {
    const { x, y, z } = sculptHead(params, _point.fromBufferAttribute(position, i));
    position.setXYZ(i, x, y, z);
  }
  geometry.computeVertexNormals();
  weldSeam(geometry, heightSegments + 1, widthSegments + 1);
  return geometry;
}
