import type { AnimState, Model } from "../types";

/** Wings beat faster and wider while their owner moves. */
export function flapWings(model: Model, state: AnimState): void {
  if (!model.wings) return;
  const beat = (state.moving ? 0.5 : 0.15) * Math.sin((state.t ?? 0) * (state.moving ? 4 : 1.6));
  for (const { g, sd } of model.wings) g.rotation.set(0, sd * -0.2, sd * (0.2 + beat));
}
