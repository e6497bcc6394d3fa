import { BufferAttribute, BufferGeometry, Vector3 } from "three";
import { TAU } from "../../base/numbers";

export type Vec3 = readonly [x: number, y: number, z: number];

/** How a ring departs from a plain ellipse. All default to 0, except `n`. */
export interface RingShape {
  /** Superellipse exponent: 2 is an ellipse, larger is boxier, smaller is sharper at the sides. */
  n?: number;
  /** Front, back and side bulge, as a share of the half-depth or half-width. */
  f?: number;
  b?: number;
  s?: number;
  /** A sharp edge along the front, as on a breastplate. */
  ridge?: number;
  /** How much of the back half is pressed flat, as under a foot. */
  flat?: number;
  /** Folds of cloth: how many go round, and how deep they are against the radius. */
  folds?: readonly [count: number, depth: number];
  /** Offset of the whole ring along its side and front axes. */
  ox?: number;
  oz?: number;
}

/** One cross-section: its centre, its half-width and its half-depth. */
export interface Ring extends RingShape {
  p: Vec3;
  rx: number;
  rz: number;
  /** Which way the front lies, where the ring is cut at a slant. Otherwise it stands square to the path. */
  lean?: Vec3;
}

export interface LoftOptions {
  /** Segments around. */
  seg?: number;
  /** Where the rings' front leans toward. */
  front?: Vec3;
  /** End caps at start and end. */
  caps?: readonly [start: boolean, end: boolean];
  /** The ends are shaded as part of the surface, as on a fist. Otherwise they are cut off with an edge. */
  round?: boolean;
}

/** A ring of a limb or trunk: its place along the length (0 to 1), half-width, half-depth, and what makes it special. */
export type BodyRing = readonly [t: number, rx: number, rz: number, extra?: RingShape & { x?: number; z?: number }];

const _tangent = new Vector3();
const _front = new Vector3();
const _side = new Vector3();
const _a = new Vector3();
const _b = new Vector3();

const signedPower = (v: number, e: number): number => (v < 0 ? -1 : 1) * Math.abs(v) ** e;

/** Sweeps a skin over a row of rings. Always faces outward, whichever way the rings run. */
export function loftGeometry(rings: readonly Ring[], options: LoftOptions = {}): BufferGeometry {
  const { seg = 14, front = [0, 0, 1], caps = [true, true], round = false } = options;
  const count = rings.length;
  const row = seg + 1;
  const capCount = (caps[0] ? 1 : 0) + (caps[1] ? 1 : 0);
  const vertices = count * row + capCount * (round ? 1 : row + 1);
  const position = new Float32Array(vertices * 3);
  const uv = new Float32Array(vertices * 2);
  const index = new Uint16Array((count - 1) * seg * 6 + capCount * seg * 3);

  const centre = (i: number, into: Vector3) => into.set(...(rings[i] as Ring).p);
  const lengths = [0];
  for (let i = 1; i < count; i++)
    lengths.push((lengths[i - 1] as number) + centre(i, _a).distanceTo(centre(i - 1, _b)));
  const total = lengths[count - 1] as number;

  let at = 0;
  for (let i = 0; i < count; i++) {
    const ring = rings[i] as Ring;
    const { n = 2.2, f = 0, b = 0, s = 0, ridge = 0, flat = 0, folds, ox = 0, oz = 0 } = ring;
    _tangent.copy(centre(Math.min(i + 1, count - 1), _a)).sub(centre(Math.max(i - 1, 0), _b));
    _tangent.normalize();
    _front.set(...front).addScaledVector(_tangent, -_tangent.dot(_a.set(...front)));
    if (_front.lengthSq() < 1e-6) _front.set(0, 1, 0).addScaledVector(_tangent, -_tangent.y);
    if (ring.lean) _front.set(...ring.lean);
    _front.normalize();
    _side.crossVectors(_tangent, _front).normalize();

    for (let j = 0; j <= seg; j++, at++) {
      const angle = (TAU * (j % seg)) / seg;
      const cos = Math.cos(angle);
      const sin = Math.sin(angle);
      let x = signedPower(cos, 2 / n) * ring.rx;
      let z = signedPower(sin, 2 / n) * ring.rz;
      if (sin > 0) z += f * ring.rz * sin ** 3;
      if (sin < 0) z -= b * ring.rz * (-sin) ** 3;
      x += s * ring.rx * signedPower(cos, 3);
      if (sin > 0) z += ridge * ring.rz * sin ** 14;
      if (sin < 0) z *= 1 - flat * sin * sin;
      if (folds) {
        const fold = 1 + folds[1] * Math.cos(folds[0] * angle + 0.8);
        x *= fold;
        z *= fold;
      }
      const aside = x + ox;
      const ahead = z + oz;
      position[at * 3] = ring.p[0] + _side.x * aside + _front.x * ahead;
      position[at * 3 + 1] = ring.p[1] + _side.y * aside + _front.y * ahead;
      position[at * 3 + 2] = ring.p[2] + _side.z * aside + _front.z * ahead;
      uv[at * 2] = j / seg;
      uv[at * 2 + 1] = total > 0 ? (lengths[i] as number) / total : 0;
    }
  }

  let k = 0;
  const face = (a: number, b: number, c: number) => {
    index[k++] = a;
    index[k++] = b;
    index[k++] = c;
  };
  for (let i = 0; i < count - 1; i++) {
    for (let j = 0; j < seg; j++) {
      const a = i * row + j;
      face(a, a + row, a + 1);
      face(a + 1, a + row, a + row + 1);
    }
  }
  for (const end of [0, 1] as const) {
    if (!caps[end]) continue;
    let first = end ? (count - 1) * row : 0;
    if (!round) {
      // A rim of its own, or the cap would bend the normals of the last ring.
      position.copyWithin(at * 3, first * 3, (first + row) * 3);
      uv.copyWithin(at * 2, first * 2, (first + row) * 2);
      first = at;
      at += row;
    }
    centre(end ? count - 1 : 0, _a).toArray(position, at * 3);
    uv[at * 2] = 0.5;
    uv[at * 2 + 1] = end;
    for (let j = 0; j < seg; j++) face(at, first + j + end, first + j + 1 - end);
    at++;
  }

  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(position, 3));
  geometry.setAttribute("uv", new BufferAttribute(uv, 2));
  geometry.setIndex(new BufferAttribute(index, 1));
  geometry.computeVertexNormals();
  if (facesInward(geometry, rings, row, seg)) {
    for (let i = 0; i < index.length; i += 3) {
      const second = index[i + 1] as number;
      index[i + 1] = index[i + 2] as number;
      index[i + 2] = second;
    }
    geometry.computeVertexNormals();
  }
  weldSeam(geometry, count, row);
  return geometry;
}

/** Whether the normals of the middle ring point at its centre. */
function facesInward(geometry: BufferGeometry, rings: readonly Ring[], row: number, seg: number): boolean {
  const middle = Math.floor(rings.length / 2);
  const centre = (rings[middle] as Ring).p;
  const position = geometry.getAttribute("position");
  const normal = geometry.getAttribute("normal");
  let outward = 0;
  for (let j = 0; j < seg; j++) {
    const i = middle * row + j;
    outward +=
      (position.getX(i) - centre[0]) * normal.getX(i) +
      (position.getY(i) - centre[1]) * normal.getY(i) +
      (position.getZ(i) - centre[2]) * normal.getZ(i);
  }
  return outward < 0;
}

/** First and last vertex of a row stand in one place: one normal for both, or a line runs down every limb. */
export function weldSeam(geometry: BufferGeometry, rings: number, row: number): void {
  const normal = geometry.getAttribute("normal");
  for (let i = 0; i < rings; i++) {
    const first = i * row;
    const last = first + row - 1;
    _a.fromBufferAttribute(normal, first).add(_b.fromBufferAttribute(normal, last)).normalize();
    normal.setXYZ(first, _a.x, _a.y, _a.z);
    normal.setXYZ(last, _a.x, _a.y, _a.z);
  }
}

/** A limb that hangs from its bone, `length` metres down. */
export const limbLoft = (length: number, rings: readonly BodyRing[], options?: LoftOptions): BufferGeometry =>
  loftGeometry(
    rings.map(([t, rx, rz, { x = 0, z = 0, ...shape } = {}]) => ({ ...shape, p: [x, -t * length, z], rx, rz })),
    options,
  );

/** A piece of trunk that rises from `y0` to `y1`. */
export const torsoLoft = (y0: number, y1: number, rings: readonly BodyRing[], options?: LoftOptions): BufferGeometry =>
  loftGeometry(
    rings.map(([t, rx, rz, { x = 0, z = 0, ...shape } = {}]) => ({
      ...shape,
      p: [x, y0 + (y1 - y0) * t, z],
      rx,
      rz,
    })),
    options,
  );
