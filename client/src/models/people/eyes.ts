import { BufferAttribute, BufferGeometry, Color } from "three";
import { smoothstep } from "../../base/numbers";
import { surface } from "../../render/geometry/surface";
import { EYE_APART, EYES } from "../kit/head";
import type { Vec3 } from "../kit/loft";
import type { HeadFrame } from "./face";
import { type Look, luminance, type Sculpt, SKIN, shade } from "./sculpt";

/** How an eye looks out at rest. Angles in radians. */
export interface Gaze {
  /** Radius of the eyeball, in head units. */
  size: number;
  /** How far the lids stand apart, upper and lower, seen from the eye's middle. */
  upper: number;
  lower: number;
  /** How far the outer corner stands above the inner one. */
  tilt: number;
}

/** Half the width of the gap between the lids, as an angle round the eyeball. */
const WIDE = 1.02;

type LidRow = readonly [share: number, out: number, tone: number];

/** From the lashes over the lid to where it is lost in the face: share of the way, thickness, and how light it is. */
const UPPER: readonly LidRow[] = [
  [0, 1.03, 0.16],
  [0.03, 1.14, 0.3],
  [0.14, 1.13, 0.92],
  [0.45, 1.08, 0.78],
  [1, 0.9, 1],
];
const LOWER: readonly LidRow[] = [
  [0, 1.03, 0.42],
  [0.06, 1.11, 0.8],
  [0.4, 1.05, 0.95],
  [1, 0.86, 1],
];

/** One lid: a shell on the eyeball (radius 1, looking along +z) whose edge arches from corner to corner. */
function lidGeometry(rows: readonly LidRow[], columns: number, gap: number, tilt: number, up: 1 | -1) {
  const row = columns + 1;
  const position = new Float32Array(rows.length * row * 3);
  const uv = new Float32Array(rows.length * row * 2);
  const tones: number[] = [];
  const index: number[] = [];
  rows.forEach(([share, out, tone], i) => {
    for (let j = 0; j <= columns; j++) {
      const across = ((2 * j) / columns - 1) * 1.3;
      const arch = Math.max(0, 1 - (across / WIDE) ** 2) ** 0.62;
      const edge = tilt * across + up * gap * arch;
      const rise = edge + (up * 1.35 - edge) * share;
      const at = i * row + j;
      position[at * 3] = out * Math.sin(across) * Math.cos(rise);
      position[at * 3 + 1] = out * Math.sin(rise);
      position[at * 3 + 2] = out * Math.cos(across) * Math.cos(rise);
      uv[at * 2] = j / columns;
      uv[at * 2 + 1] = share;
      tones.push(tone);
      if (i === 0 || j === columns) continue;
      const [a, b] = up > 0 ? [at, at - row] : [at - row, at];
      index.push(a, b, a + 1, a + 1, b, b + 1);
    }
  });
  const geometry = surface(position, uv, index);
  return { geometry, tones };
}

/** Rings of an eyeball by their distance from its middle: pupil, iris, white. The last ones lie under the lids. */
const RINGS = [0, 0.2, 0.25, 0.5, 0.57, 1] as const;
const COARSE_RINGS = [0, 0.42, 0.56, 1] as const;

function eyeballGeometry(rings: readonly number[], around: number): BufferGeometry {
  const position: number[] = [];
  const index: number[] = [];
  rings.forEach((r, i) => {
    for (let j = 0; j <= around; j++) {
      const angle = (Math.PI * 2 * j) / around;
      // The iris is a little flatter than the ball.
      position.push(r * Math.cos(angle), r * Math.sin(angle), Math.sqrt(1 - Math.min(0.98, r * r)));
      if (i === 0 || j === around) continue;
      const at = i * (around + 1) + j;
      const inner = at - around - 1;
      if (i > 1) index.push(inner, at, inner + 1);
      index.push(inner + 1, at, at + 1);
    }
  });
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(new Float32Array(position), 3));
  geometry.setAttribute("normal", new BufferAttribute(new Float32Array(position), 3));
  geometry.setAttribute("uv", new BufferAttribute(new Float32Array((position.length / 3) * 2).fill(0.5), 2));
  geometry.setIndex(index);
  return geometry;
}

const WHITE = new Color(0xece4d6);
const BROWN = new Color(0x5a3a1e);
const GREY = new Color(0x4a6470);
const PUPIL = new Color(0x080504);

export function addEyes(s: Sculpt, { v, D, Hc, zs }: HeadFrame, gaze: Gaze): void {
  const r = gaze.size * v;
  const y = Hc + EYES * 1.12 * v;
  for (const side of [-1, 1]) {
    const x = EYE_APART * side * D;
    const at = [x, y, zs(x, y) - 0.72 * r] as const;
    addEyeball(s, at, r, side);
    addLids(s, at, r, { ...gaze, tilt: gaze.tilt * side });
  }
}

function addEyeball({ shapes, put, opts, hair, kind }: Sculpt, pos: Vec3, r: number, side: number): void {
  const fine = shapes.detail >= 1;
  const ball = eyeballGeometry(fine ? RINGS : COARSE_RINGS, fine ? 11 : 7);
  const [x, y, z] = pos;
  if (opts.eyes) {
    // It burns in the middle and dies away under the lids.
    const paint: Look["paint"] = (color, px, py) =>
      color.multiplyScalar(1 - 0.82 * smoothstep(0.3, 0.62, Math.hypot(px - x, py - y) / r));
    put("head", ball, { pos, scale: r, q: SKIN, color: opts.eyeColor ?? 0x1a1410, rough: 0.25, emis: 0.55, paint });
    if (kind === "zombie") return;
    // A slit, as beasts of prey have it.
    put("head", eyeballGeometry([0, 1], 5), {
      pos: [x, y, z + 0.98 * r],
      scale: [0.11 * r, 0.44 * r, 0.02 * r],
      q: SKIN,
      color: PUPIL,
    });
    return;
  }
  const iris = luminance(hair) > 0.25 ? GREY : BROWN;
  put("head", ball, {
    pos,
    scale: r,
    // Both look at somebody a few steps away.
    rot: [0.03, -0.05 * side, 0],
    q: SKIN,
    color: WHITE,
    rough: 0.16,
    paint: (color, px, py, pz) => {
      const off = Math.hypot(px - x, py - y) / r;
      if (pz < z) return;
      if (off < (fine ? 0.23 : 0.2)) color.copy(PUPIL);
      else if (off < (fine ? 0.54 : 0.48)) color.copy(iris).multiplyScalar(off > 0.48 ? 0.45 : py < y ? 1.5 : 0.8);
      // The upper lid throws its shadow on the white.
      else color.multiplyScalar(1 - 0.45 * smoothstep(0.1, 0.6, (py - y) / r));
    },
  });
  if (!fine) return;
  // A glint makes it alive.
  put("head", eyeballGeometry([0, 1], 5), {
    pos: [x - 0.17 * r, y + 0.2 * r, z + 0.97 * r],
    scale: [0.1 * r, 0.1 * r, 0.02 * r],
    q: SKIN,
    color: 0xffffff,
    emis: 0.16,
  });
}

function addLids(s: Sculpt, pos: Vec3, r: number, { upper, lower, tilt }: Gaze): void {
  const columns = s.shapes.detail >= 1 ? 8 : s.opts.eyes ? 7 : 5;
  for (const { geometry, tones } of [
    lidGeometry(s.shapes.thin(UPPER, 0, 3), columns, upper, tilt, 1),
    lidGeometry(s.shapes.thin(LOWER, 0, 2), columns, lower, tilt, -1),
  ])
    s.put("head", geometry, {
      ...s.bare,
      pos,
      scale: r,
      color: shade(s.skin, 0.96),
      paint: (color, _x, _y, _z, vertex) => color.multiplyScalar(tones[vertex] as number),
    });
}
