import type { GroundPoint } from "../../base/points";

interface Place extends GroundPoint {
  readonly y: number;
}

/** Metres from the hero's feet to his eyes, and from his middle to his shoulder. */
const EYES = 1.6;
const SHOULDER = 0.3;
/** How deep a body's chest is, as a share of its half width. */
const CHEST = 0.6;

/** Whether a body, `side` metres wide to each side and `height` high, stands between the camera and the hero's head. */
export function hidesHead(camera: Place, hero: Place, at: Place, side: number, height: number): boolean {
  const away = camera.z - hero.z;
  // Its chest is nearer to him than its middle.
  const south = at.z - CHEST * side - hero.z;
  if (south <= 0 || south >= away || Math.abs(at.x - hero.x) > side + SHOULDER) return false;
  // The line of sight rises toward the camera, and passes over whoever is low or stands far off.
  const sight = hero.y + EYES + ((camera.y - hero.y - EYES) * south) / away;
  return at.y + height > sight;
}
