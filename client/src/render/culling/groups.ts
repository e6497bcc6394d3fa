import { type Camera, type Object3D, type PerspectiveCamera, type Scene, Sphere } from "three";
import { flatLength } from "../../base/distance";
import { flagsOf } from "../flags";
import { cells } from "../perf-state";
import { inFrustum } from "./frustum";
import { groupSphere, largestScale } from "./spheres";

type Maybe = Object3D & { isLight?: boolean; isCamera?: boolean; isMesh?: boolean };

const hidden: Object3D[] = [];
const _sphere = new Sphere();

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
    const own = groupSphere(child);
    const radius = own.r * largestScale(child);
    const centre = _sphere.center.copy(child.position).add(own.off);
    _sphere.radius = radius;
    const near = centre.distanceTo((camera as Camera).position) - radius < camera.far;
    const seen = near && (inFrustum(_sphere) || (reach > 0 && flatLength(centre.x - x, centre.z - z) < reach + radius));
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
