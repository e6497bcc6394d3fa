/** Stones of every size, and the crystals that show which metal lies in them. */
import {
  BufferAttribute,
  BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  Float32BufferAttribute,
  IcosahedronGeometry,
  Matrix4,
  Quaternion,
  Triangle,
  Vector3,
} from "three";
import { makeRng, type Rng } from "../../base/random";
import { type Cut, hewn } from "../../render/geometry/hewn";
import { mergeGeos } from "../../render/geometry/merge";

/** Metres of rock that one repeat of the texture covers, for a rock of scale 1. */
export const ROCK_TILE = 2.4;

/** The sides that a stone has broken along: directions, each longer the nearer its side lies to the middle. */
function brokenSides(seed: number, sides: number): Vector3[] {
  const rng = makeRng(Math.round(1000 * Math.abs(seed)) + 1);
  return Array.from({ length: sides }, (_, k) => {
    const y = 1 - (2 * k + 0.4 + 1.2 * rng()) / sides;
    const [out, a] = [Math.sqrt(1 - y * y), 2.4 * k + 0.9 * rng()];
    return new Vector3(out * Math.cos(a), y, out * Math.sin(a)).divideScalar(0.76 + 0.3 * rng());
  });
}

const _way = new Vector3();
const _facing = new Vector3();

/** How far a stone reaches in a direction; `_facing` is then the direction that its surface looks to there. */
function reachOf(sides: readonly Vector3[], way: Vector3, sharp: number): number {
  let sum = 0;
  _facing.set(0, 0, 0);
  for (const side of sides) {
    const near = side.dot(way);
    if (near <= 0) continue;
    const weight = near ** (sharp - 1);
    sum += weight * near;
    _facing.addScaledVector(side, weight);
  }
  return sum ** (-1 / sharp);
}

/** A small stone: a few broken sides. The smallest have no edges of their own, and are rounded by their shading. */
function smallRock(seed: number, detail: number): BufferGeometry {
  const cuts = brokenSides(seed, detail < 1 ? 9 : 12).map(({ x, y, z }): Cut => [x, y / 0.75, z, 0.8]);
  const rock = hewn([...cuts, [0, -1, 0, 0.22]], { edge: 0.09, plain: detail < 1, seed: 1 + 9 * Math.abs(seed) });
  rock.deleteAttribute("color");
  if (detail >= 1) return rock;
  const [position, normal] = [rock.getAttribute("position"), rock.getAttribute("normal")];
  for (let i = 0; i < position.count; i++) {
    _way.fromBufferAttribute(position, i).normalize().multiplyScalar(0.8);
    _facing.fromBufferAttribute(normal, i).add(_way).normalize();
    normal.setXYZ(i, _facing.x, _facing.y, _facing.z);
  }
  return rock;
}

/**
 * A stone about 1 m in radius, flat below. `seed` chooses its form, `detail` how finely it is made. It has broken along
 * some planes, and weather has rounded what was sharp: all the more the lower `sharp` is.
 */
export function rockGeometry(seed: number, detail = 3, sharp = 16): BufferGeometry {
  if (detail < 2) return smallRock(seed, detail);
  const ball = new IcosahedronGeometry(1, detail);
  const sides = brokenSides(seed, 13);
  const corners = ball.getAttribute("position");
  const [position, normal, uv, index]: number[][] = [[], [], [], []];
  const known = new Map<string, number>();
  const face = new Triangle();
  const looks = new Vector3();
  for (let i = 0; i < corners.count; i += 3) {
    const three = [face.a, face.b, face.c].map((corner, k) => {
      _way.fromBufferAttribute(corners, i + k).normalize();
      corner.copy(_way).multiplyScalar(reachOf(sides, _way, sharp));
      corner.y = 0.75 * (corner.y < -0.25 ? -0.25 + 0.2 * (corner.y + 0.25) : corner.y);
      _facing.y /= 0.75;
      return { corner, toward: _facing.clone().normalize() };
    });
    // The picture lies on each face from the side it faces most, so that nothing is pinched or stretched.
    const [x, y, z] = face.getNormal(looks).toArray().map(Math.abs) as [number, number, number];
    const along = y >= x && y >= z ? "y" : z >= x ? "z" : "x";
    for (const { corner, toward } of three) {
      const key = `${along}${corner.x.toFixed(4)},${corner.y.toFixed(4)},${corner.z.toFixed(4)}`;
      let at = known.get(key);
      if (at === undefined) {
        at = position!.length / 3;
        known.set(key, at);
        position!.push(corner.x, corner.y, corner.z);
        normal!.push(toward.x, toward.y, toward.z);
        uv!.push((along === "x" ? corner.z : corner.x) / ROCK_TILE, (along === "y" ? corner.z : corner.y) / ROCK_TILE);
      }
      index!.push(at);
    }
  }
  const rock = new BufferGeometry();
  rock.setAttribute("position", new Float32BufferAttribute(position!, 3));
  rock.setAttribute("normal", new Float32BufferAttribute(normal!, 3));
  rock.setAttribute("uv", new Float32BufferAttribute(uv!, 2));
  return rock.setIndex(index!);
}

const wobble = (x: number, y: number, z: number): number =>
  Math.sin(1.7 * x + Math.sin(2.3 * z)) * Math.cos(2.1 * y + Math.sin(1.3 * x)) * 0.5 +
  Math.sin(3.1 * z + 1.9 * y) * 0.25 +
  Math.sin(5.3 * x + 4.7 * z + 3.1 * y) * 0.12;

/** Lays the texture on each face from the side it faces most, so that nothing is pinched or stretched. */
function boxMapped(geometry: BufferGeometry): void {
  const position = geometry.getAttribute("position");
  const normal = geometry.getAttribute("normal");
  const uv = new Float32Array(position.count * 2);
  for (let i = 0; i < position.count; i++) {
    const [x, y, z] = [position.getX(i), position.getY(i), position.getZ(i)];
    const [nx, ny, nz] = [Math.abs(normal.getX(i)), Math.abs(normal.getY(i)), Math.abs(normal.getZ(i))];
    const fromAbove = ny >= nx && ny >= nz;
    uv[2 * i] = (fromAbove || nz >= nx ? x : z) / ROCK_TILE;
    uv[2 * i + 1] = (fromAbove ? z : y) / ROCK_TILE;
  }
  geometry.setAttribute("uv", new BufferAttribute(uv, 2));
}

/**
 * The rock that ores lie in where no model has come. What is placed after the ores hangs on its corners: the crystals try
 * one after the other, and each try uses up chance. So it never changes.
 */
export function oreRock(): BufferGeometry {
  const seed = 1.7;
  const rock = new IcosahedronGeometry(1, 2);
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
