import { feature } from "../../base/feature";
import { actorSteps } from "./actors";
import { type FrameStep, frame } from "./frame";
import { surroundingSteps } from "./surroundings";
import { timerSteps } from "./timers";
import { walkingSteps } from "./walking";

/** A frame of play, in its order: later steps read what earlier ones wrote. A profile reads like this list. */
export const FRAME: FrameStep[] = [
  {
    name: "crossing",
    run: (game) => game.areaTick(),
  },
  ...timerSteps,
  ...walkingSteps,
  ...actorSteps,
  ...surroundingSteps,
];

export const updateOps = feature({
  /** One frame of all play. `dt` in seconds. */
  update(dt: number): void {
    frame.dt = dt;
    for (const step of FRAME) if (step.run(this, frame) === true) return;
  },
});
