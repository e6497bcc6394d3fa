/** Faceted rocks, and the crystals that show which metal lies in them. */
import {
  BufferAttribute,
  type BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  IcosahedronGeometry,
  Matrix4,
  Quaternion,
  Vector3,
} from "three";
import type { Rng } from "../../base/random";
import { mergeGeos } from "../../render/geometry/merge";

const wobble = (x: number, y: number, z: number): number =>
  Math.sin(1.7 * x + Math.sin(2.3 * z)) * Math.cos(2.1 * y + Math.sin(1.3 * x)) * 0.5 +
  Math.sin(3.1 * z + 1.9 * y) * 0.25 +
  Math.sin(5.3 * x + 4.7 * z + 3.1 * y) * 0.12;

/** Metres of rock that one repeat of the texture covers, for a rock of scale 1. */
const TILE = 2.4;

/** Lays the texture on each face from the side it faces most, so that nothing is pinched or stretched. */
function boxMapped(geometry: BufferGeometry): void {
  const position = geometry.getAttribute("position");
  const normal = geometry.getAttribute("normal");
  const uv = new Float32Array(position.count * 2);
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    const [nx, ny, nz] = [Math.abs(normal.getX(i)), Math.abs(normal.getY(i)), Math.abs(normal.getZ(i))];
    const fromAbove = ny >= nx && ny >= nz;
    uv[2 * i] = (fromAbove || nz >= nx ? x : z) / TILE;
    uv[2 * i + 1] = (fromAbove ? z : y) / TILE;
  }
  geometry.setAttribute("uv", new BufferAttribute(uv, 2));
}

/** A rock about 1 m in radius, flat below. `seed` chooses its form, `detail` how often its faces are divided. */
export function rockGeometry(seed: number, detail = 3): BufferGeometry {
  const rock = new IcosahedronGeometry(1, detail);
  const position = rock.getAttribute("position");
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    const k = 1 + 0.28 * wobble(1.3 * x + seed, 1.3 * y + 0.7 * seed, 1.3 * z - seed);
    const height = y * k;
    position.setXYZ(i, x * k, (height < -0.25 ? -0.25 + (height + 0.25) * 0.2 : height) * 0.75, z * k);
  }
  rock.computeVertexNormals();
  boxMapped(rock);
  return rock;
}

const _corner = new Vector3();
const _up = new Vector3(0, 1, 0);
const _turn = new Quaternion();
const _size = new Vector3(1, 1, 1);
const _place = new Matrix4();

/** A six-sided column that ends in a point, 2 r high round the origin. */
function crystalGeometry(r: number): BufferGeometry {
  const column = new CylinderGeometry(0.62 * r, 0.7 * r, 1.4 * r, 6, 1, true).translate(0, -0.3 * r, 0);
  const point = new ConeGeometry(0.62 * r, 0.6 * r, 6, 1, true).translate(0, 0.7 * r, 0);
  const crystal = mergeGeos([column, point])!.toNonIndexed();
  crystal.computeVertexNormals();
  return crystal;
}

/** Nine crystals that stand out of a rock's upper side, as one shape. */
export function makeOreShell(rock: BufferGeometry, rng: Rng, minY: number): BufferGeometry {
  const position = rock.getAttribute("position");
  const crystals: BufferGeometry[] = [];
  for (let k = 0; k < 9; k++) {
    for (let tries = 0; tries < 60; tries++) {
      _corner.fromBufferAttribute(position, Math.floor(rng() * position.count));
      if (_corner.y > minY) break;
    }
    const crystal = crystalGeometry(0.16 + 0.12 * rng());
    crystal.scale(1, 1.6 + rng(), 1);
    _turn.setFromUnitVectors(_up, _corner.clone().normalize());
    crystal.applyMatrix4(_place.compose(_corner.multiplyScalar(0.97), _turn, _size));
    crystals.push(crystal);
  }
  const shell = mergeGeos(crystals);
  if (!shell) throw new Error("the crystals of an ore do not fit together");
  return shell;
}
