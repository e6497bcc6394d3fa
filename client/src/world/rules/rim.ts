import type { GroundPoint } from "../../base/points";
import { regionAt } from "../terrain/frames";

/** Grade of a rim that nobody climbs. */
const STEEP = 0.95;

/** The rim of a land: outward nobody gets onto ground that is steep in itself, however slantwise he goes at it. */
export function rimHolds(
  heightAt: (x: number, z: number) => number,
  from: GroundPoint,
  { x, z }: GroundPoint,
): boolean {
  const region = regionAt(x);
  if (!region) return false;
  const out = (px: number, pz: number): number => Math.max(Math.abs(px - region.cx), Math.abs(pz - region.cz));
  if (out(x, z) <= out(from.x, from.z)) return false;
  const east = heightAt(x + 0.5, z) - heightAt(x - 0.5, z);
  const south = heightAt(x, z + 0.5) - heightAt(x, z - 0.5);
  return east * east + south * south > STEEP * STEEP;
}

/** Nobody walks farther in the valley, on either axis; m. */
export const VALLEY_EDGE = 212;

function isBeyond({ x, z }: GroundPoint): boolean {
  const { cx, cz, half } = regionAt(x) ?? { cx: 0, cz: 0, half: VALLEY_EDGE };
  return Math.max(Math.abs(x - cx), Math.abs(z - cz)) > half;
}

/** Whether a leap would lead up a rim, or over it: it carries nobody where he could not climb. */
export function leadsUpRim(heightAt: (x: number, z: number) => number, from: GroundPoint, to: GroundPoint): boolean {
  if (isBeyond(to)) return true;
  const height = heightAt(from.x, from.z);
  const steps = Math.ceil(Math.hypot(to.x - from.x, to.z - from.z));
  for (let i = 1; i <= steps; i++) {
    const at = { x: from.x + ((to.x - from.x) * i) / steps, z: from.z + ((to.z - from.z) * i) / steps };
    if (heightAt(at.x, at.z) > height && rimHolds(heightAt, from, at)) return true;
  }
  return false;
}
