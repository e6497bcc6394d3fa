import {
  Box3,
  type BufferGeometry,
  type Frustum,
  type InstancedMesh,
  Matrix4,
  type Mesh,
  Sphere,
  Vector3,
} from "three";
import { boundShape } from "../geometry/bounds";

/**
 * The boulders of a whole valley are one mesh: some of them are always near, and hardly ever in the picture. Such a mesh
 * knows in which places its pieces lie, and is drawn when one of them can be seen.
 */

/** Edge of a place, metres. Larger pieces are a place by themselves. */
const EDGE = 10;

const _middle = new Vector3();
const _ball = new Sphere();
const _matrix = new Matrix4();

/** Middle and radius of each place, one after the other, after those of all together: a frame reads them all. */
function placesOf(pieces: readonly Box3[], world: Matrix4): Float32Array {
  const places = new Map<string, Box3>();
  const all = new Box3();
  for (const piece of pieces) {
    const room = piece.clone().applyMatrix4(world);
    const { x, z } = room.getCenter(_middle);
    const key = `${Math.floor(x / EDGE)},${Math.floor(z / EDGE)}`;
    places.set(key, places.get(key)?.union(room) ?? room);
    all.union(room);
  }
  const numbers = new Float32Array(4 * places.size + 4);
  let at = 0;
  for (const place of [all, ...places.values()]) {
    const { center, radius } = place.getBoundingSphere(_ball);
    center.toArray(numbers, at);
    numbers[at + 3] = radius + 0.01;
    at += 4;
  }
  return numbers;
}

function isSeen(places: Float32Array, at: number, { planes }: Frustum): boolean {
  for (let k = 0; k < 6; k++) {
    const { normal, constant } = planes[k]!;
    const { x, y, z } = normal;
    if (x * places[at]! + y * places[at + 1]! + z * places[at + 2]! + constant < -places[at + 3]!) return false;
  }
  return true;
}

function anySeen(places: Float32Array, frustum: Frustum): boolean {
  if (!isSeen(places, 0, frustum)) return false;
  for (let at = 4; at < places.length; at += 4) if (isSeen(places, at, frustum)) return true;
  return false;
}

/** A number that changes when a thing is moved or turned. */
const whereIs = ({ elements: e }: Matrix4): number => e[0] + 3 * e[8] + 5 * e[12] + 7 * e[13] + 11 * e[14];

const piecesOf = new WeakMap<Mesh, readonly Box3[]>();

/** `pieces` tells the room of each piece, as the mesh's own shape has it. Whatever is no larger than a place is asked for as a whole. */
export function drawWhereSeen(mesh: Mesh, pieces: readonly Box3[]): void {
  const { boundingSphere } = mesh.geometry;
  if (!(mesh as InstancedMesh).isInstancedMesh && boundingSphere && boundingSphere.radius < EDGE) return;
  piecesOf.set(mesh, pieces);
  const { intersectsFrustum } = mesh;
  let places: Float32Array = new Float32Array();
  let stood = Number.NaN;
  mesh.intersectsFrustum = (frustum) => {
    if (!("planes" in frustum)) return intersectsFrustum.call(mesh, frustum);
    const stands = whereIs(mesh.matrixWorld);
    if (stands !== stood) places = placesOf(piecesOf.get(mesh)!, mesh.matrixWorld);
    stood = stands;
    return anySeen(places, frustum);
  };
}

/** Call it when the shape of such a mesh was moved within it. */
export function movePieces(mesh: Mesh, by: Vector3): void {
  const pieces = piecesOf.get(mesh);
  if (pieces)
    piecesOf.set(
      mesh,
      pieces.map((piece) => piece.clone().translate(by)),
    );
}

/** The room that a piece takes before it is merged with others. */
export function roomOfShape(shape: BufferGeometry): Box3 {
  if (!shape.boundingBox) boundShape(shape);
  return shape.boundingBox!;
}

/** The room of each copy of a shape. */
export function roomOfEach(mesh: InstancedMesh): Box3[] {
  const { geometry, count } = mesh;
  const room = roomOfShape(geometry);
  return Array.from({ length: count }, (_, i) => {
    mesh.getMatrixAt(i, _matrix);
    return new Box3().copy(room).applyMatrix4(_matrix);
  });
}
