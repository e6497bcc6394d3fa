import type { Object3D } from "three";
import { flatLength } from "../../base/distance";
import { flagsOf } from "../flags";
import { cityLod, perf } from "../perf-state";

/** Whether an object still hangs in a scene. */
export function isInScene(object: Object3D | null | undefined): boolean {
  let top = object ?? null;
  while (top?.parent) top = top.parent;
  return (top as (Object3D & { isScene?: boolean }) | null)?.isScene === true;
}

/** Swaps each city district between its detailed and its flat meshes, by the camera's distance to its edge. */
export function updateCityLod(): void {
  if (!perf.ready || cityLod.lods.length === 0) return;
  if (perf.frame % 256 === 0) cityLod.lods = cityLod.lods.filter((entry) => isInScene(entry.lods[0]));
  const { x, z } = perf.cam;
  let count = 0;
  for (const entry of cityLod.lods) {
    const distance = flatLength(x - entry.c.x, z - entry.c.z) - entry.r;
    const far = distance > (entry.dist || cityLod.lodDist);
    if (far) count++;
    if (far === entry.far) continue;
    entry.far = far;
    for (const mesh of entry.near) mesh.visible = !far;
    for (const mesh of entry.lods) mesh.visible = far;
    for (const mesh of entry.proxies) flagsOf(mesh).far = far;
  }
  cityLod.stats.far = count;
}
