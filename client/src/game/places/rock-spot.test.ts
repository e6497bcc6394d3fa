import { CylinderGeometry, Matrix4 } from "three";
import { expect, it } from "vitest";
import type { ResourceNode } from "../../world/types";
import type { Game } from "../game";
import { rockSpot } from "./rock-spot";

/** A rock of 1.6 m height at (0, 0), and a player 1.5 m south of it on flat ground. */
const spotBefore = (top: number, foot: number): number | undefined => {
  const node = {
    ...{ kind: "rock", x: 0, z: 0, rockGeo: new CylinderGeometry(top, foot, 1.6, 32) },
    matrix: new Matrix4().makeTranslation(0, 0.8, 0),
  } as unknown as ResourceNode;
  const game = { pos: { x: 0, y: 0, z: 1.5 }, model: { rig: {} }, world: { heightAt: () => 0 } } as unknown as Game;
  return rockSpot(game, node)?.z;
};

it("keeps the pick's length from the widest part that it can meet", () => {
  const upright = spotBefore(0.8, 0.8)!;
  expect(upright).toBeGreaterThan(1.6);
  // At the height of the pick this one is as wide as the first; its foot is narrow.
  expect(spotBefore(1, 0.4)).toBeCloseTo(upright, 1);
});
