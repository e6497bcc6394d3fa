/*
 * Sends each body down one of three paths: animal, rig, or a gait looked up by kind. On the gait
 * path order matters: `w` is blended first because `followGround` scales the bank by it, and
 * `followGround` fills the shared `gait` speed and pace before a gait reads them.
 */
import { showSaddle } from "../beasts/harness";
import { animateAnimal, animateRig } from "../rig/rig";
import type { AnimState, Model, ModelKind } from "../types";
import { followGround, leanIntoTurn } from "./ground";
import { animateCrab, animateSpider } from "./many-legs";
import { animatePerson } from "./person";
import { animateQuad } from "./quadruped";
import { animateRaptor, animateSerpent, animateVortex } from "./small-beasts";
import { flapWings } from "./wings";

type Gait = (model: Model, state: AnimState, dt: number) => void;

/**
 * A kind without an entry gets no gait, yet still follows the ground and leans.
 */
const GAITS: Partial<Record<ModelKind, Gait>> = {
  humanoid: animatePerson,
  quad: animateQuad,
  raptor: animateRaptor,
  spider: animateSpider,
  vortex: animateVortex,
  crab: animateCrab,
  serpent: animateSerpent,
};

/** Poses a body for this frame. Call it after its root is placed; riders after their mount. */
export function animate(model: Model, state: AnimState, dt: number): void {
  if (model.animal) animateAnimal(model, state, dt);
  else if (model.rig) animateRig(model, state, dt);
  else {
    // An undefined `tacked` differs from false too, so it calls `showSaddle` even without tack.
    if (model.shapeOf && model.tacked !== !!state.tack) showSaddle(model, !!state.tack);
    model.w += ((state.moving ? 1 : 0) - model.w) * Math.min(1, 10 * dt);
    followGround(model, state, dt);
    flapWings(model, state);
    GAITS[model.kind]?.(model, state, dt);
    leanIntoTurn(model, state);
  }
}
