import {
  type Camera,
  type DirectionalLight,
  type Object3D,
  type PerspectiveCamera,
  type Scene,
  Sphere,
  Vector3,
} from "three";
import { flatLength } from "../../base/distance";
import { flagsOf } from "../flags";
import { cells, shadowCut } from "../perf-state";
import { inFrustum, shadowSweepVisible } from "./frustum";
import { groupSphere, largestScale } from "./spheres";
import { addThrower, keepThrowers, showThrowers } from "./throwers";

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
    if (near && inFrustum(_sphere)) continue;
    if (near && reach > 0 && flatLength(centre.x - x, centre.z - z) < reach + radius) {
      addThrower(child);
      continue;
    }
    child.visible = false;
    hidden.push(child);
  }
}

const _light = new Vector3();

/** Whether a group outside the frustum may throw its shadow into it. */
export function throwsIntoView(group: Object3D, light: Vector3): boolean {
  const own = groupSphere(group);
  if (own.r > 400) return true;
  _sphere.center.copy(group.position).add(own.off);
  _sphere.radius = own.r * largestScale(group);
  const bottom = _sphere.center.y - _sphere.radius;
  const ground = _sphere.radius < 4 ? Math.max(group.position.y, bottom) - 0.5 : bottom - 1;
  return shadowSweepVisible(_sphere, light, ground);
}

/** Of those that are visible for their shadows alone, hides whose shadow falls elsewhere: nobody need know their bones. */
export function cullShadows({ position, target }: DirectionalLight): void {
  if (!shadowCut.on) return;
  _light.copy(target.position).sub(position).normalize();
  keepThrowers((group) => {
    if (flagsOf(group).cell || throwsIntoView(group, _light)) return true;
    group.visible = false;
    hidden.push(group);
    return false;
  });
}

/** Game code always finds the culled groups visible again. */
export function restoreCulledGroups(): void {
  showThrowers(true);
  for (const group of hidden) group.visible = true;
  hidden.length = 0;
}
