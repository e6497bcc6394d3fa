import { type Camera, type Object3D, type PerspectiveCamera, type Scene, Vector3 } from "three";
import { flagsOf } from "../flags";
import { cells } from "../perf-state";
import { sphereInFrustum } from "./frustum";
import { groupSphere, largestScale } from "./spheres";

type Maybe = Object3D & { isLight?: boolean; isCamera?: boolean; isMesh?: boolean };

const hidden: Object3D[] = [];
const _centre = new Vector3();

/** Groups that culling may hide: creatures, props, buildings. */
export const isCullable = (child: Maybe): boolean =>
  child.visible &&
  child.children.length > 0 &&
  !child.isMesh &&
  !child.isLight &&
  !child.isCamera &&
  !flagsOf(child).noCull;

/**
 * Hides, while one frame is drawn, every top-level group that neither can be seen nor throws a visible shadow.
 * `keep` (the hero) is never hidden. Whoever calls this must call `restoreCulledGroups`, also after an error.
 */
export function cullGroups(
  scene: Scene,
  camera: PerspectiveCamera,
  x: number,
  z: number,
  reach: number,
  keep: Object3D | null = null,
): void {
  if (!cells.on) return;
  for (const child of scene.children) {
    if (child === keep || flagsOf(child).cell || !isCullable(child)) continue;
    const sphere = groupSphere(child);
    const radius = sphere.r * largestScale(child);
    _centre.copy(child.position).add(sphere.off);
    const near = _centre.distanceTo((camera as Camera).position) - radius < camera.far;
    const seen =
      near &&
      (sphereInFrustum(_centre.x, _centre.y, _centre.z, radius) ||
        (reach > 0 && Math.hypot(_centre.x - x, _centre.z - z) < reach + radius));
    if (seen) continue;
    child.visible = false;
    hidden.push(child);
  }
}

/** Game code always finds the culled groups visible again. */
export function restoreCulledGroups(): void {
  for (const group of hidden) group.visible = true;
  hidden.length = 0;
}
