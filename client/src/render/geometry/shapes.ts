import { BoxGeometry, BufferAttribute, BufferGeometry, Float32BufferAttribute, Vector3, type Vector3Like } from "three";
import { TAU } from "../../base/numbers";
import { latticeHash } from "../textures/noise";
import { BOARD_SHIFT } from "../textures/recipes";
import { mergeGeos } from "./merge";

/** Multiplies the texture coordinates in place. */
export function scaleUv<G extends BufferGeometry>(geometry: G, su: number, sv = su): G {
  const uv = geometry.getAttribute("uv");
  for (let i = 0; i < uv.count; i++) uv.setXY(i, uv.getX(i) * su, uv.getY(i) * sv);
  uv.needsUpdate = true;
  return geometry;
}

let cube: BoxGeometry | null = null;

const numbersOf = (geometry: BufferGeometry, name: string): Float32Array<ArrayBuffer> =>
  geometry.getAttribute(name).array.slice() as Float32Array<ArrayBuffer>;

/**
 * A box round the origin. One repeat of the texture covers `tile` metres on every face. Towns are made of thousands:
 * each is a stretched copy of one cube, which takes a fraction of the time.
 */
export function boxGeometry(w: number, h: number, d: number, tile = 2): BufferGeometry {
  cube ??= new BoxGeometry();
  const position = numbersOf(cube, "position");
  for (let i = 0; i < position.length; i += 3) {
    position[i]! *= w;
    position[i + 1]! *= h;
    position[i + 2]! *= d;
  }
  const uv = numbersOf(cube, "uv");
  for (let i = 0; i < uv.length; i += 2) {
    // Six faces of four vertices: +x, -x, +y, -y, +z, -z.
    const face = i >> 3;
    uv[i] = (uv[i]! * (face < 2 ? d : w)) / tile;
    uv[i + 1] = (uv[i + 1]! * (face === 2 || face === 3 ? d : h)) / tile;
  }
  const box = new BufferGeometry();
  box.setAttribute("position", new BufferAttribute(position, 3));
  box.setAttribute("normal", new BufferAttribute(numbersOf(cube, "normal"), 3));
  box.setAttribute("uv", new BufferAttribute(uv, 2));
  box.setIndex(new BufferAttribute(cube.index!.array.slice(), 1));
  box.groups = cube.groups.slice();
  return box;
}

/** One triangle that faces +z and stands on the origin: the end of a gable. */
export function triangleGeometry(width: number, height: number, tile = 2): BufferGeometry {
  const half = width / 2;
  const out = new BufferGeometry();
  out.setAttribute("position", new Float32BufferAttribute([-half, 0, 0, half, 0, 0, 0, height, 0], 3));
  out.setAttribute("normal", new Float32BufferAttribute([0, 0, 1, 0, 0, 1, 0, 0, 1], 3));
  out.setAttribute("uv", new Float32BufferAttribute([0, 0, width / tile, 0, half / tile, height / tile], 2));
  return out;
}

/**
 * Two slabs that meet in a ridge along z, `rise` above the eaves. The courses of tiles run along the
 * ridge with their thick ends downhill, and the last course ends at the eave.
 */
export function gableRoofGeometry(
  width: number,
  depth: number,
  rise: number,
  overhang = 0.4,
  uvTile = 2,
  thickness = 0.12,
): BufferGeometry {
  const r = width / 2 + overhang;
  const n = depth / 2 + overhang;
  const length = Math.hypot(r, rise);
  const slabs = [-1, 1].map((side) => {
    const slab = new BoxGeometry(length, thickness, 2 * n);
    const position = slab.getAttribute("position");
    const normal = slab.getAttribute("normal");
    const uv = slab.getAttribute("uv");
    for (let i = 0; i < uv.count; i++) {
      const y = position.getY(i);
      const z = position.getZ(i);
      /** Metres from the eave, uphill; the ridge lies at side × length / 2. */
      const uphill = length / 2 + side * position.getX(i);
      if (Math.abs(normal.getX(i)) > 0.5) {
        // The eave shows the thick ends of the last course, not a squeezed slice of the slope.
        uv.setXY(i, (z + n) / uvTile, (-0.02 - 0.03 * (0.5 - y / thickness)) * (uvTile > 0 ? 1 : -1));
      } else if (Math.abs(normal.getZ(i)) > 0.5) {
        uv.setXY(i, y / uvTile, -uphill / uvTile);
      } else {
        uv.setXY(i, (z + n) / uvTile, -uphill / uvTile);
      }
    }
    slab.rotateZ(side * Math.atan2(rise, r));
    slab.translate((-side * r) / 2, rise / 2, 0);
    return slab.toNonIndexed();
  });
  return mergeGeos(slabs)!;
}

const _tangent = new Vector3();
const _normal = new Vector3();
const _binormal = new Vector3();
const _direction = new Vector3();

/** A tube along a line of points, from radius `r0` to `r1`, with open ends. */
export function tubeGeometry(
  points: readonly Vector3Like[],
  r0: number,
  r1: number,
  sides = 7,
  uvScale = 1,
): BufferGeometry {
  const lengths: number[] = [0];
  for (let i = 1; i < points.length; i++) {
    const a = points[i - 1]!;
    const b = points[i]!;
    lengths.push(lengths[i - 1]! + Math.hypot(b.x - a.x, b.y - a.y, b.z - a.z));
  }
  const total = lengths[lengths.length - 1] || 1;
  const position: number[] = [];
  const normal: number[] = [];
  const uv: number[] = [];
  const index: number[] = [];

  _normal.set(1, 0, 0);
  for (let i = 0; i < points.length; i++) {
    const p = points[i]!;
    const from = points[Math.min(i, points.length - 2)] ?? p;
    const to = points[Math.min(i + 1, points.length - 1)] ?? p;
    _tangent.set(to.x - from.x, to.y - from.y, to.z - from.z).normalize();
    _normal.addScaledVector(_tangent, -_normal.dot(_tangent));
    if (_normal.lengthSq() < 1e-12) _normal.set(0, 0, 1);
    _normal.normalize();
    _binormal.crossVectors(_tangent, _normal).normalize();
    const along = lengths[i]!;
    const radius = r0 + (r1 - r0) * (along / total);
    for (let j = 0; j <= sides; j++) {
      const angle = (TAU * j) / sides;
      _direction.copy(_normal).multiplyScalar(Math.cos(angle)).addScaledVector(_binormal, Math.sin(angle));
      position.push(p.x + _direction.x * radius, p.y + _direction.y * radius, p.z + _direction.z * radius);
      normal.push(_direction.x, _direction.y, _direction.z);
      uv.push(j / sides, along * uvScale);
    }
    if (i + 1 === points.length) continue;
    for (let j = 0; j < sides; j++) {
      const b = i * (sides + 1) + j;
      const c = b + sides + 1;
      index.push(b, b + 1, c, c, b + 1, c + 1);
    }
  }
  const out = new BufferGeometry();
  out.setAttribute("position", new Float32BufferAttribute(position, 3));
  out.setAttribute("normal", new Float32BufferAttribute(normal, 3));
  out.setAttribute("uv", new Float32BufferAttribute(uv, 2));
  out.setIndex(index);
  return out;
}

/** Widths of the plank texture's boards, as shares of one repeat. */
const BOARD = 0.25;

/**
 * A squared timber round the origin: like a box, but the grain runs along its longest side and no board's edge
 * crosses it. Use it for posts, beams and rails in "wood" or "darkwood". Where many lie side by side, each shows another of
 * the texture's `board`s.
 */
export function beamGeometry(w: number, h: number, d: number, tile = 2, board = 0): BufferGeometry {
  const beam = new BoxGeometry(w, h, d);
  const position = beam.getAttribute("position");
  const normal = beam.getAttribute("normal");
  const uv = beam.getAttribute("uv");
  const size = [w, h, d];
  const long = size.indexOf(Math.max(w, h, d));
  for (let i = 0; i < uv.count; i++) {
    const face = [normal.getX(i), normal.getY(i), normal.getZ(i)].findIndex((n) => Math.abs(n) > 0.5);
    const at = [position.getX(i), position.getY(i), position.getZ(i)];
    const [a, b] = [0, 1, 2].filter((axis) => axis !== face) as [number, number];
    const along = face === long ? a : long;
    const across = along === a ? b : a;
    // Each face shows the clear middle of one board. Up to twice the texture's length, the grain is
    // stretched between the board's two ends; longer timbers show the joints.
    const length = size[along]! / tile;
    const repeats = length < 2 ? Math.min(length, 0.94) : length;
    const column = (face + board) % 4;
    const u = BOARD * (column + 0.5 + 0.8 * (at[across]! / size[across]!));
    const v = 0.5 - latticeHash(column, 0, BOARD_SHIFT) + repeats * (at[along]! / size[along]!);
    uv.setXY(i, u, v);
  }
  return beam;
}
