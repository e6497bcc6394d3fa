import type { Object3D, Scene } from "three";
import { clamp } from "../base/numbers";
import type { World } from "../world/types";

/**
 * Bodies stand on the real ground, whose drawn mesh leaves out small bumps: on a phone's quality heroes would wade to the
 * knees in rock, or float. While a frame is drawn they stand on what is seen. In a bog's water the hero wades; all others,
 * and the dead, swim so high that nobody overlooks them.
 */

/** Metres above the ground within which somebody stands on it, or rides. */
const RIDING = 2;
/** Metres of whoever swims that are under water. */
const DRAUGHT = 0.15;
/** Metres by which a body is moved at most. */
const MOST = 0.8;

/** Who was moved, and where he stood. The lists are never emptied: they would be made anew in every frame. */
const moved: (Object3D | null)[] = [];
const heights: number[] = [];
let count = 0;

/** `ring` marks the target, which lies on the water. Whoever calls this must call `standAsBefore`, also after an error. */
export function standOnDrawn(
  { children }: Scene,
  { heightAt, drawnAt, drawnLand }: Pick<World, "heightAt" | "drawnAt" | "drawnLand">,
  ring: Object3D | null = null,
  hero: Object3D | null = null,
): void {
  if (!drawnAt) return;
  for (const body of children) {
    if (!body.visible || !(body.userData["disc"] || body === ring)) continue;
    const { x, y, z } = body.position;
    const ground = heightAt(x, z);
    if (Math.abs(y - ground) > RIDING) continue;
    moved[count] = body;
    heights[count++] = y;
    let floor = drawnAt(x, z);
    if (drawnLand?.waterAt && body !== hero)
      floor = Math.max(floor, drawnLand.waterAt(x, z) - (body === ring ? 0 : DRAUGHT));
    body.position.y = y + clamp(floor - ground, -MOST, MOST);
  }
}

export function standAsBefore(): void {
  while (count > 0) {
    count--;
    moved[count]!.position.y = heights[count]!;
    moved[count] = null;
  }
}
