/** What the places of the stories are made of. Each piece stands in a frame: metres, +z away from the viewer. */
import { type BufferGeometry, DodecahedronGeometry, Matrix4, TorusGeometry } from "three";
import { TAU } from "../../base/numbers";
import type { Rng } from "../../base/random";
import { placement } from "../../render/geometry/mesh-batcher";
import { type Box, boxes, cylinder, lean, sphere } from "../../render/geometry/round-shapes";
import { scaleUv, tubeGeometry } from "../../render/geometry/shapes";

/** Where pieces go: both kinds of batcher take them. */
export interface PieceTaker {
  add(geometry: BufferGeometry, key: string, matrix: Matrix4): void;
}

/** Adds a shape to a still life: its place, and how it is turned about z, y and x. */
export type Place = (
  geometry: BufferGeometry,
  key: string,
  x: number,
  y: number,
  z: number,
  turn?: readonly [rotX: number, rotY: number, rotZ: number],
  scale?: readonly [number, number, number],
) => void;

const _local = new Matrix4();
const _place = new Matrix4();

/** A frame on the ground, turned by an angle, in which a piece is put together. */
export type SpotAt = (dx: number, dz: number, yaw?: number) => Place;

/** Spots round the middle of a still life. Each stands on the ground of its own place. */
export const spotsRound =
  (batcher: PieceTaker, ground: (x: number, z: number) => number, cx: number, cz: number): SpotAt =>
  (dx, dz, yaw = 0) => {
    const [x, z] = [cx + dx, cz + dz];
    return placeIn(batcher, new Matrix4().makeRotationY(yaw).setPosition(x, ground(x, z), z));
  };

const placeIn =
  (batcher: PieceTaker, frame: Matrix4): Place =>
  (geometry, key, x, y, z, [rotX, rotY, rotZ] = [0, 0, 0], [sx, sy, sz] = [1, 1, 1]) => {
    placement(_local, x, y, z, rotY, sx, sy, sz, rotX, rotZ);
    batcher.add(geometry, key, _place.multiplyMatrices(frame, _local));
  };

/** A full sack that has sat down. */
export function sack(put: Place, x: number, z: number, yaw: number, key = "clothTan", y = 0): void {
  put(sphere(0.34, 9, 7), key, x, y + 0.24, z, [0, yaw, 0], [1, 0.8, 0.82]);
  put(cylinder(0.13, 0.03, 0.26, 7), key, x, y + 0.56, z, [0, yaw, 0]);
}

const wheel = (): BufferGeometry[] => [
  new TorusGeometry(0.52, 0.055, 5, 16),
  ...[0, 1, 2, 3].map((i) => boxes(1, [1, 0.05, 0.05, 0, 0, 0]).rotateZ((i * Math.PI) / 4)),
  cylinder(0.1, 0.1, 0.16, 8, { tile: 1 }).rotateX(Math.PI / 2),
];

export function cartWheel(
  put: Place,
  key: string,
  x: number,
  y: number,
  z: number,
  turn: readonly [number, number, number],
): void {
  for (const part of wheel()) put(part, key, x, y, z, turn);
}

/** The bed of a cart with its sides, 2.4 m long, and the shafts for the horse. */
export function cartBed(): BufferGeometry {
  const sides = [-0.6, 0.6].flatMap((z): Box[] => [
    [2.4, 0.16, 0.06, 0, 0.18, z],
    [2.4, 0.16, 0.06, 0, 0.42, z],
    ...[-1.1, 0, 1.1].map((x): Box => [0.08, 0.56, 0.08, x, 0.26, z]),
  ]);
  const shafts = [-0.42, 0.42].map((z): Box => [1.7, 0.07, 0.07, 2, -0.04, z]);
  return boxes(1, [2.4, 0.07, 1.24, 0, 0, 0], [0.06, 0.4, 1.2, -1.2, 0.24, 0], ...sides, ...shafts);
}

/** Stones round charred wood; nobody has lit it for a while. */
export function coldFire(put: Place, x: number, z: number, rnd: Rng): void {
  for (let i = 0; i < 8; i++) {
    const a = (i / 8) * TAU;
    const size = 0.13 + 0.05 * rnd();
    const stone = scaleUv(new DodecahedronGeometry(size), 0.4);
    put(stone, "stone", x + 0.5 * Math.cos(a), 0.06, z + 0.5 * Math.sin(a), [rnd(), 6 * rnd(), 0], [1, 0.8, 1]);
  }
  for (let i = 0; i < 4; i++) put(cylinder(0.05, 0.06, 0.7, 5, { tile: 1 }), "bark", x, 0.12, z, lean(1.2, 1.6 * i));
}

/** A horn that was blown here. */
export const horn = (): BufferGeometry =>
  tubeGeometry(
    [
      { x: -0.26, y: 0.14, z: 0 },
      { x: -0.1, y: 0.06, z: 0 },
      { x: 0.1, y: 0.07, z: 0 },
      { x: 0.26, y: 0.2, z: 0 },
    ],
    0.02,
    0.08,
  );
