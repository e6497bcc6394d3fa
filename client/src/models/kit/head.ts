import { type BufferGeometry, Vector3 } from "three";
import { lerp, smoothstep as ramp } from "../../base/numbers";
import { surface } from "../../render/geometry/surface";
import { weldSeam } from "./loft";

/** What makes one face differ from another, in head radii. */
export interface FaceParams {
  /** Width of the jaw against the skull. */
  jaw?: number;
  /** How far the ridge of the brows stands out. */
  brow?: number;
  /** How far the nose stands out, how long it is and how wide at its wings. */
  nose?: number;
  noseLen?: number;
  noseWide?: number;
  cheek?: number;
  chin?: number;
  /** Fullness of the back of the head. */
  skull?: number;
  wide?: number;
  deep?: number;
  /** Depth of the hollows that hold the eyes. */
  socket?: number;
  /** Fullness of the lips. */
  lips?: number;
  /** How far the mouth stands out before the face. */
  muzzle?: number;
  /** How far the forehead leans back. */
  slope?: number;
  /** How high the corners of the mouth stand above its middle. */
  smile?: number;
  /** How deep the flesh under the cheekbones has fallen in. */
  gaunt?: number;
}

/** Heights on a head, from its middle: the crown is at 1, the chin at -1. */
export const EYES = 0.09;
export const MOUTH = -0.555;
/** Distance of an eye from the middle of the face. */
export const EYE_APART = 0.3;

/** A smooth bump: 1 at the centre, fading with the squared distance. */
export const gaussFalloff = (d2: number, sigma: number): number => Math.exp(-d2 / (2 * sigma * sigma));

const G = gaussFalloff;

/** A smooth line through points, given from low to high. */
function curve(...points: readonly (readonly [at: number, value: number])[]): (at: number) => number {
  const slope = points.map((_, i) => {
    const [a, av] = points[Math.max(0, i - 1)] as [number, number];
    const [b, bv] = points[Math.min(points.length - 1, i + 1)] as [number, number];
    return (bv - av) / (b - a);
  });
  return (at) => {
    let i = 0;
    while (i < points.length - 2 && at > (points[i + 1] as [number, number])[0]) i++;
    const [a, av] = points[i] as [number, number];
    const [b, bv] = points[i + 1] as [number, number];
    const d = b - a;
    const t = Math.min(1, Math.max(0, (at - a) / d));
    const s = t * t * (3 - 2 * t);
    const [from, to] = [slope[i] as number, slope[i + 1] as number];
    return av + (bv - av) * s + d * t * (1 - t) * (from * (1 - t) - to * t);
  };
}

/** The outlines of a head against a sphere, by height: half the width, and the depth before and behind the ears. */
const WIDTH = curve(
  [-1, 0.9],
  [-0.92, 0.84],
  [-0.8, 0.77],
  [-0.5, 0.76],
  [-0.1, 0.755],
  [0.3, 0.8],
  [0.7, 0.84],
  [1, 0.84],
);
const FACE = curve(
  [-1, 3],
  [-0.98, 2.9],
  [-0.93, 1.95],
  [-0.82, 1.36],
  [-0.68, 1.07],
  [-0.53, 0.97],
  [-0.35, 0.89],
  [-0.1, 0.81],
  [0.1, 0.79],
  [0.3, 0.85],
  [0.6, 0.91],
  [1, 0.94],
);
const NAPE = curve([-1, 0.9], [-0.7, 0.72], [-0.45, 0.74], [-0.2, 0.84], [0.1, 0.94], [0.5, 1], [1, 1.03]);

/** Above 2 the cross-section is flatter before the face and at the temples than a circle. */
const SQUARE = 2.3;

/** Moves a point of the unit sphere to its place on a head that looks along +z. */
export function sculptHead(params: FaceParams, p: Vector3): Vector3 {
  const { jaw = 0.74, brow = 0.07, nose = 0.2, noseLen = 1, noseWide = 0.1, cheek = 0.05 } = params;
  const { chin = 0.08, skull = 0.08, wide = 0.8, deep = 0.95, socket = 0.06 } = params;
  const { lips = 0.04, smile = 0, muzzle = 0, slope = 0, gaunt = 0 } = params;
  const level = p.y;
  const r = Math.hypot(p.x, p.z);
  const sin = r > 1e-6 ? p.x / r : 0;
  const cos = r > 1e-6 ? p.z / r : 0;

  // The jaw rises from the chin to the ears and the nape.
  let y = level + 0.42 * ramp(-0.35, -1, level) * (0.5 - 0.5 * cos);
  const half = r * WIDTH(level) * (wide / 0.8) * (1 + (jaw / 0.8 - 1) * ramp(-0.05, -0.75, level));
  const depth =
    r * (deep / 0.95) * (cos > 0 ? FACE(level) : NAPE(level) * (1 + (skull - 0.08) * ramp(-0.4, 0.3, level)));
  if (!half || !depth) return p.set(0, y, 0);
  const size = (Math.abs(sin / half) ** SQUARE + Math.abs(cos / depth) ** SQUARE) ** (-1 / SQUARE);
  let x = size * sin;
  let z = size * cos;
  if (cos <= 0) return p.set(x, y, z);

  const aside = Math.abs(x);
  const front = ramp(0.1, 0.6, cos);
  z -= slope * ramp(0.2, 1, level) * front;
  // The ridge of the brows, with a dip between them; under it the hollows of the eyes.
  z += brow * G((level - 0.27) ** 2, 0.065) * ramp(0.72, 0.5, aside) * (0.75 + 0.25 * ramp(0, 0.15, aside)) * front;
  z -= socket * G((aside - EYE_APART) ** 2 + 1.6 * (level - EYES) ** 2, 0.13) * front;
  const bone = cheek * G((aside - 0.5) ** 2 + 1.5 * (level + 0.13) ** 2, 0.15) * front;
  x += Math.sign(x) * 0.5 * bone;
  z += bone;
  z -= gaunt * G((aside - 0.46) ** 2 + (level + 0.42) ** 2, 0.16) * front;
  x -= Math.sign(x) * 0.6 * gaunt * G((level + 0.42) ** 2, 0.16) * ramp(0.3, 0.55, aside);
  z += muzzle * G(0.6 * x * x + (level - MOUTH) ** 2, 0.2) * front;
  z += chin * G(x * x + (level + 0.83) ** 2, 0.15) * front;

  if (nose) {
    const tip = 0.02 - 0.3 * noseLen;
    const out = level > tip ? ramp(0.24, tip, level) ** 1.25 : ramp(tip - 0.13, tip - 0.02, level);
    const wing = 0.05 + (0.85 * noseWide - 0.05) * ramp(0.05, tip, level);
    z += nose * out * G(x * x, wing) * front;
    // Its wings beside the tip.
    z += 0.42 * nose * G((aside - noseWide) ** 2 + (level - tip + 0.035) ** 2, 0.034) * front;
  }
  if (lips) {
    const mouth = ramp(0.24, 0.08, aside);
    const cut = 0.7 * G((level - MOUTH) ** 2, 0.014);
    z += lips * mouth * (0.9 * G((level - MOUTH - 0.04) ** 2, 0.026) + G((level - MOUTH + 0.055) ** 2, 0.034) - cut);
  }
  y += smile * Math.min(1, (aside / 0.22) ** 2) * G((level - MOUTH) ** 2, 0.06) * ramp(0.45, 0.25, aside);
  return p.set(x, y, z);
}

/** Heights of the rows of a head: close together where a face has its features. Every second one is a head as well. */
const ROWS = [
  ...[1, 0.96, 0.87, 0.76, 0.61, 0.48, 0.36, 0.28, 0.2, 0.12, 0.04, -0.05, -0.13, -0.2, -0.26, -0.31, -0.36, -0.42],
  ...[-0.485, -0.525, MOUTH, -0.585, -0.625, -0.68, -0.75, -0.83, -0.91, -0.965, -1],
];

/** `count` + 1 heights from the crown down to `theta` from it. */
function levels(count: number, theta: number): number[] {
  const low = Math.cos(theta);
  const below = ROWS.findIndex((y) => y <= low + 1e-9);
  const from = ROWS[below - 1] as number;
  const end = below - 1 + (from - low) / (from - (ROWS[below] as number));
  return Array.from({ length: count + 1 }, (_, i) => {
    const at = (i / count) * end;
    const k = Math.min(ROWS.length - 2, Math.floor(at + 1e-9));
    return lerp(ROWS[k] as number, ROWS[k + 1] as number, at - k);
  });
}

const _point = new Vector3();

/** A sculpted head of about radius 1 that looks along +z. Its columns, too, crowd toward the face. */
export function headGeometry(
  params: FaceParams = {},
  widthSegments = 28,
  heightSegments = 22,
  thetaLength = Math.PI,
): BufferGeometry {
  const rows = levels(heightSegments, thetaLength);
  const row = widthSegments + 1;
  const position = new Float32Array(rows.length * row * 3);
  const uv = new Float32Array(rows.length * row * 2);
  const index: number[] = [];
  // The fewer there are, the closer they must stand round nose and mouth.
  const crowd = Math.min(0.28, 0.01 * widthSegments);
  rows.forEach((y, i) => {
    const r = Math.sqrt(Math.max(0, 1 - y * y));
    for (let j = 0; j < row; j++) {
      // The seam stands at the back: column 0 and the last one meet there.
      const turn = (2 * j) / widthSegments - 1;
      const angle = Math.PI * turn * (crowd + (1 - crowd) * Math.abs(turn) ** 1.5);
      const at = i * row + j;
      sculptHead(params, _point.set(Math.sin(angle) * r, y, Math.cos(angle) * r)).toArray(position, at * 3);
      uv[at * 2] = j / widthSegments;
      uv[at * 2 + 1] = (1 - y) / 2;
      if (i === 0 || j === widthSegments) continue;
      // At crown and throat a whole row is one point.
      if (i > 1) index.push(at - row, at, at + 1 - row);
      if (y > -1) index.push(at + 1 - row, at, at + 1);
    }
  });
  const geometry = surface(position, uv, index);
  weldSeam(geometry, rows.length, row);
  return geometry;
}
