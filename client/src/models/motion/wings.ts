import { lerp } from "../../base/numbers";
import type { AnimState, Model } from "../types";

/** Wings beat faster and wider while their owner moves. */
export function flapWings(model: Model, state: AnimState): void {
  if (!model.wings) return;
  const beat = (state.moving ? 0.5 : 0.15) * Math.sin((state.t ?? 0) * (state.moving ? 4 : 1.6));
  // A dead owner lies on its side: the wings fold together over its back.
  const folded = Math.min(1, 2.5 * state.dead);
  for (const { g, sd } of model.wings) g.rotation.set(0, sd * -0.2, sd * lerp(0.2 + beat, 1.3, folded));
}
