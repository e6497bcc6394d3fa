import { sphereInFrustum } from "../../render/culling";
import { flagsOf } from "../../render/flags";
import type { Model } from "../types";

/** Off screen, clips advance in steps of at least this many seconds. */
const STEP = 0.16;

/**
 * Seconds by which a clip-driven model advances this frame; 0 leaves it as it is. No time is ever lost: what is held
 * back is returned later, and all of it as soon as the model comes into view.
 */
export function animStep(model: Model, dt: number): number {
  const held = (model._acc ?? 0) + dt;
  const { position } = model.root;
  const height = model.height || 2;
  const seen = model.hero || sphereInFrustum(position.x, position.y + height / 2, position.z, 0.9 * height + 0.6);
  const due = seen || held >= STEP - 1e-9;
  model._acc = due ? 0 : held;
  flagsOf(model.root).heldBack = !due;
  return due ? held : 0;
}
