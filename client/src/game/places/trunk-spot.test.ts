import { CylinderGeometry, Matrix4 } from "three";
import { expect, it } from "vitest";
import type { ResourceNode } from "../../world/types";
import type { Game } from "../game";
import { trunkSpot } from "./trunk-spot";

/** How far from the middle of a trunk 0.3 m thick somebody goes who stands so far east of it; null when he stays. */
function chop(from: number, blocked = false): number | null {
  const wood = { geometry: new CylinderGeometry(0.3, 0.3, 6, 64) };
  const woodI = { i: 0, m: new Matrix4().makeTranslation(50, 10, 20) };
  const node = { kind: "tree", x: 50, z: 20, t: { wood, woodI, s: 1 } } as unknown as ResourceNode;
  const resolve = (at: { x: number }): void => {
    if (blocked) at.x += 1;
  };
  const world = { heightAt: () => 8, grid: { resolve } };
  const game = { pos: { x: 50 + from, y: 8, z: 20 }, model: { rig: {} }, world } as unknown as Game;
  const spot = trunkSpot(game, node);
  return spot && Math.hypot(spot.x - 50, spot.z - 20);
}

it("whoever fells a tree stands where his axe meets the trunk, and not in an obstacle", () => {
  expect(chop(3.1)).toBeCloseTo(1.36);
  expect(chop(0.6)).toBeCloseTo(1.36);
  expect(chop(1.4)).toBeNull();
  expect(chop(3.1, true)).toBeNull();
});
