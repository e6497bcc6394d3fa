/*
 * Holds the frame's order against the four sets of steps: no name may stand in it twice, and no
 * written step may be left out.
 */
import { expect, test } from "vitest";
import { actorSteps } from "./actors";
import { surroundingSteps } from "./surroundings";
import { timerSteps } from "./timers";
import { FRAME } from "./update";
import { walkingSteps } from "./walking";

test("every step that is written has its one turn in the frame", () => {
  const order = FRAME.map(({ name }) => name);
  expect(new Set(order).size).toBe(order.length);
  const written = [timerSteps, walkingSteps, actorSteps, surroundingSteps].flatMap((steps) => Object.keys(steps));
  expect(written.filter((name) => !order.includes(name))).toEqual([]);
});
