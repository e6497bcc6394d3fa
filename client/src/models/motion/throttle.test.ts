/*
 * Runs a bare model through animStep frame by frame, with the light-model switch on, and checks
 * the steps that come back.
 */
import { Group } from "three";
import { afterEach, expect, test } from "vitest";
import { lightModels } from "../../render/asset-package";
import type { Model } from "../types";
import { animStep } from "./throttle";

// The switch is shared state, so it is put back or it would reach later tests.
afterEach(() => {
  lightModels.on = false;
});

const steps = (more: Partial<Model>, dt: number, frames: number, always = false): number[] => {
  const model = { root: new Group(), _acc: -1, ...more } as Model;
  return Array.from({ length: frames }, () => animStep(model, dt, always));
};

test("on light devices the many move their limbs at most forty times a second, and lose no time", () => {
  lightModels.on = true;
  // Groups made one after the other get neighbouring ids, and animStep gives the odd one a head
  // start.
  const quick = [steps({}, 1 / 60, 61), steps({}, 1 / 60, 61)];
  for (const body of quick) {
    // Nobody is seen as he was built.
    expect(body[0]).toBeGreaterThan(0);
    expect(body.filter((step) => step > 0).length).toBeLessThan(33);
    expect(Math.abs(body.reduce((sum, step) => sum + step, 0) - 61 / 60)).toBeLessThan(0.03);
  }
  // They take turns.
  expect(quick[0]!.map((step, i) => step > 0 || quick[1]![i]! > 0)).not.toContain(false);
  for (const every of [steps({}, 1 / 30, 20), steps({ hero: true }, 1 / 60, 20), steps({}, 1 / 60, 20, true)])
    expect(every.slice(1)).not.toContain(0);
});
