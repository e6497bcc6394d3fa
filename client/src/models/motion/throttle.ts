import { lightModels } from "../../render/asset-package";
import { sphereInFrustum } from "../../render/culling";
import { flagsOf } from "../../render/flags";
import type { Model } from "../types";

/** Off screen, clips advance in steps of at least this many seconds. */
const STEP = 0.16;
/**
 * On a phone a body is fifty points high. There nobody sees whether it moves its limbs thirty times a second or sixty;
 * where it stands is always new. Half of them begin so much earlier, so that they take turns.
 */
const LIGHT_STEP = 0.024;
const EARLIER = 0.012;

/**
 * Seconds by which a clip-driven model advances this frame; 0 leaves it as it is. No time is ever lost: what is held
 * back is returned later, and all of it as soon as the model comes into view. `always` is for riders and their mounts,
 * who must move as one.
 */
export function animStep(model: Model, dt: number, always = false): number {
  const { _acc: before = -1, hero, root } = model;
  const { position } = root;
  const held = Math.max(0, before) + dt;
  const height = model.height || 2;
  const seen = hero || sphereInFrustum(position.x, position.y + height / 2, position.z, 0.9 * height + 0.6);
  const light = lightModels.on && !hero && !always;
  const due = held >= (seen ? (light && before >= 0 ? LIGHT_STEP : 0) : STEP - 1e-9);
  model._acc = due ? (light && before < 0 && root.id % 2 ? EARLIER : 0) : held;
  flagsOf(root).heldBack = !due;
  if (!due) return 0;
  // Where nothing was held back, the very number that came in: a new one would be garbage.
  return held === dt ? dt : held;
}
