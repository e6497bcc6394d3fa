import { Box3, type BufferGeometry, Matrix4, type Object3D, type SkinnedMesh, Sphere, Vector3 } from "three";
import { flagsOf } from "../flags";
import { perf } from "../perf-state";
import { quickenBones } from "./quick-bones";
import { quickenPose } from "./quick-pose";
import { facePart } from "./silhouette";

/** All skinned meshes of a body get one sphere, so that it is culled as a whole and never by halves. */

const SAMPLES = 500;

const known = new WeakMap<BufferGeometry, Sphere>();
const _box = new Box3();
const _point = new Vector3();
const _inverse = new Matrix4();

/** Round a mesh in its present pose, with room for its movements. In the mesh's own space. */
function skinnedSphere(mesh: SkinnedMesh): Sphere {
  const { geometry } = mesh;
  let sphere = known.get(geometry);
  if (!sphere) {
    _box.makeEmpty();
    mesh.skeleton.update();
    const { count } = geometry.getAttribute("position");
    const step = count < 2 * SAMPLES ? 1 : Math.floor(count / SAMPLES);
    for (let i = 0; i < count; i += step) _box.expandByPoint(mesh.getVertexPosition(i, _point));
    sphere = _box.getBoundingSphere(new Sphere());
    if (!Number.isFinite(sphere.radius) || sphere.radius < 0) throw new Error(`${mesh.name} has no extent`);
    sphere.radius = sphere.radius * 1.3 + 0.1;
    known.set(geometry, sphere);
  }
  return sphere.clone();
}

/** The last word on a new body, when it has all its meshes. */
export function fitSkinnedBounds(root: Object3D): void {
  root.updateWorldMatrix(true, false);
  // Only this one tells skinned meshes where they stand.
  root.updateMatrixWorld(true);
  const meshes: SkinnedMesh[] = [];
  root.traverse((object) => {
    if ((object as SkinnedMesh).isSkinnedMesh) meshes.push(object as SkinnedMesh);
  });
  const lost = new Set<SkinnedMesh>();
  let whole: Sphere | null = null;
  for (const mesh of meshes) {
    try {
      const sphere = skinnedSphere(mesh).applyMatrix4(mesh.matrixWorld);
      whole = whole ? whole.union(sphere) : sphere;
    } catch {
      lost.add(mesh);
    }
  }
  if (!whole) return;
  for (const mesh of meshes) {
    quickenBones(mesh.skeleton);
    quickenPose(mesh);
    if (facePart(mesh)) {
      mesh.castShadow = false;
      flagsOf(mesh).noAO = true;
    }
    mesh.frustumCulled = !lost.has(mesh);
    if (lost.has(mesh)) continue;
    mesh.boundingSphere = whole.clone().applyMatrix4(_inverse.copy(mesh.matrixWorld).invert());
    perf.stats.culled++;
  }
}
