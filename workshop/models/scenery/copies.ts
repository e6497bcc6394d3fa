/** Finds model files again in a land that is built of them. */
import {
  Box3,
  type BufferAttribute,
  type BufferGeometry,
  type InstancedMesh,
  Matrix4,
  type Mesh,
  type Object3D,
  Vector3,
} from "three";
import { eachMesh } from "../../../client/src/render/geometry/meshes";

/** Where one copy of a piece stands. Its size is that of the file times `scale`, its face looks to `yaw`. */
export interface Copy {
  box: Box3;
  scale: number;
  yaw: number;
}

/**
 * Notes every copy that builders make of a kit's pieces from now on. All of them come about by `clone`; most are merged
 * into larger meshes afterwards, and keep their places. Ask for the copies when the land stands.
 */
export function watchKit(kit: { readonly [piece: string]: Object3D }): () => Map<string, Copy[]> {
  const made = new Map<string, Object3D[]>();
  for (const [piece, model] of Object.entries(kit)) {
    const copies: Object3D[] = [];
    made.set(piece, copies);
    model.clone = function (this: Object3D, deep) {
      const copy = Object.getPrototypeOf(this).clone.call(this, deep);
      copies.push(copy);
      return copy;
    };
  }
  return () => {
    const places = new Map<string, Copy[]>();
    for (const [piece, copies] of made) {
      places.set(
        piece,
        copies.map((copy) => {
          copy.updateWorldMatrix(true, true);
          const { scale, rotation } = copy;
          return { box: new Box3().setFromObject(copy), scale: scale.y, yaw: rotation.y };
        }),
      );
    }
    return places;
  };
}

const _matrix = new Matrix4();
const _box = new Box3();
const _corner = new Vector3();

/** Visits the places where a mesh is drawn: one, or those of its instances. */
function eachPlace(mesh: Mesh | InstancedMesh, visit: (place: Matrix4) => void): void {
  if (!("isInstancedMesh" in mesh)) visit(mesh.matrixWorld);
  else
    for (let i = 0; i < mesh.count; i++) {
      mesh.getMatrixAt(i, _matrix);
      visit(_matrix.premultiply(mesh.matrixWorld));
    }
}

const sameUv = (uv: ArrayLike<number>, own: ArrayLike<number>, at: number): boolean => {
  for (let i = 0; i < own.length; i++) if (uv[at + i] !== own[i]) return false;
  return true;
};

/**
 * Copies of some geometries below an object: drawn as instances, or merged into larger meshes, where their places in the
 * picture give them away.
 */
export function copiesOf(root: Object3D, shapes: { readonly [name: string]: BufferGeometry }): Map<string, Copy[]> {
  const found = new Map<string, Copy[]>(Object.keys(shapes).map((name) => [name, []]));
  const note = (name: string, box: Box3): void => {
    const { high } = known.find((one) => one.name === name)!;
    found.get(name)!.push({ box, scale: (box.max.y - box.min.y) / high, yaw: 0 });
  };
  const known = Object.entries(shapes).map(([name, geometry]) => {
    geometry.computeBoundingBox();
    const { min, max } = geometry.boundingBox!;
    return { name, uv: (geometry.getAttribute("uv") as BufferAttribute).array, high: max.y - min.y };
  });
  eachMesh(root, (mesh: Mesh) => {
    const uv = (mesh.geometry.getAttribute("uv") as BufferAttribute | undefined)?.array;
    const position = mesh.geometry.getAttribute("position");
    if (!uv) return;
    for (let at = 0; at < uv.length; ) {
      const shape = known.find((one) => sameUv(uv, one.uv, at));
      if (!shape) {
        at += 2;
        continue;
      }
      const from = at / 2;
      at += shape.uv.length;
      const to = at / 2;
      _box.makeEmpty();
      for (let i = from; i < to; i++) _box.expandByPoint(_corner.fromBufferAttribute(position, i));
      eachPlace(mesh, (place) => note(shape.name, _box.clone().applyMatrix4(place)));
    }
  });
  return found;
}

/** The corners of whatever stands below an object, as far as they lie in one of some boxes: their places in centimetres. */
export function cornersIn(root: Object3D, boxes: readonly Box3[]): string[][] {
  const corners = boxes.map(() => new Set<string>());
  eachMesh(root, (mesh: Mesh) => {
    const position = mesh.geometry.getAttribute("position");
    if (!mesh.geometry.boundingBox) mesh.geometry.computeBoundingBox();
    eachPlace(mesh, (place) => {
      _box.copy(mesh.geometry.boundingBox!).applyMatrix4(place);
      for (const [k, box] of boxes.entries()) {
        if (!box.intersectsBox(_box)) continue;
        for (let v = 0; v < position.count; v++) {
          if (!box.containsPoint(_corner.fromBufferAttribute(position, v).applyMatrix4(place))) continue;
          corners[k]!.add(_corner.multiplyScalar(100).round().toArray().join());
        }
      }
    });
  });
  return corners.map((set) => [...set]);
}
