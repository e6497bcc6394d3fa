import { Box3, type InstancedMesh, type Mesh, type Object3D, Sphere, Vector3 } from "three";

interface GroupSphere {
  /** Child count when it was computed. */
  n: number;
  /** Centre relative to the group's position. */
  off: Vector3;
  r: number;
}

const _box = new Box3();
const _part = new Box3();
const _ball = new Sphere();

type Drawn = Object3D & { geometry?: Mesh["geometry"]; isMesh?: boolean; isPoints?: boolean; isLine?: boolean };

/** What bounds a mesh: many copies of one shape know where they all stand, the shape itself does not. */
function bounded(object: Drawn): InstancedMesh | Mesh["geometry"] | null {
  if ((object as InstancedMesh).isInstancedMesh) return object as InstancedMesh;
  return object.isMesh || object.isPoints || object.isLine ? (object.geometry ?? null) : null;
}

/** The sphere round everything beneath a group, kept until its child count changes. */
export function groupSphere(group: Object3D): GroupSphere {
  const kept = group.userData._esf as GroupSphere | undefined;
  if (kept && kept.n === group.children.length) return kept;
  group.updateWorldMatrix(true, true);
  _box.makeEmpty();
  group.traverse((object: Drawn) => {
    const owner = bounded(object);
    if (!owner) return;
    if (!owner.boundingBox) owner.computeBoundingBox();
    if (owner.boundingBox) _box.union(_part.copy(owner.boundingBox).applyMatrix4(object.matrixWorld));
  });
  const sphere: GroupSphere = { n: group.children.length, off: new Vector3(), r: 3 };
  if (!_box.isEmpty()) {
    _box.getBoundingSphere(_ball);
    sphere.off.copy(_ball.center).sub(group.position);
    sphere.r = Math.min(_ball.radius, 2000) + 1;
  }
  group.userData._esf = sphere;
  return sphere;
}

/** World sphere of a mesh; kept on the mesh once its matrix is frozen. */
export function meshWorldSphere(mesh: Mesh): Sphere {
  const kept = mesh.userData._wsph as Sphere | undefined;
  if (kept) return kept;
  const owner = bounded(mesh);
  if (owner && !owner.boundingSphere) owner.computeBoundingSphere();
  const sphere = new Sphere().copy(owner?.boundingSphere ?? _ball.set(mesh.position, 3)).applyMatrix4(mesh.matrixWorld);
  if (!mesh.matrixAutoUpdate) mesh.userData._wsph = sphere;
  return sphere;
}

export const largestScale = (object: Object3D): number => Math.max(object.scale.x, object.scale.y, object.scale.z);
