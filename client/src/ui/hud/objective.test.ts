/*
 * Turns the arrow round the hero on two phone sizes and checks each place that `besideObjective`
 * picks against a fixed objective box.
 */
import { expect, test } from "vitest";
import { besideObjective } from "./objective";
import { covers, type Spot, viewport } from "./spacing";

test.each([
  [800, 360],
  [667, 375],
])("on a phone of %i × %i the objective never covers the arrow to it", (width, height) => {
  Object.assign(viewport, { width, height });
  const objective: Spot = { x: 312, y: 99, halfWidth: 100, half: 44 };
  const arrow: Spot = { x: 0, y: 0, halfWidth: 20, half: 20 };
  for (let angle = -3.14; angle < 3.14; angle += 0.02) {
    besideObjective(arrow, angle, objective);
    expect(covers(arrow, objective), `${angle}`).toBe(false);
    // Offset from the middle of the page; its dot product with the direction is positive while the
    // arrow stands less than a quarter turn aside.
    const [dx, dy] = [arrow.x - width / 2, arrow.y - height / 2];
    // It still stands on the side to which it points.
    expect(dx * Math.cos(angle) + dy * Math.sin(angle), `${angle}`).toBeGreaterThan(0);
  }
});
