import { CylinderGeometry, Matrix4 } from "three";
import { describe, expect, it } from "vitest";
import { pickReach } from "../../models/rig/pick-reach";
import type { ResourceNode } from "../../world/types";
import type { Game } from "../game";
import { blowHeight, rockSpot } from "./rock-spot";

interface Scene {
  /** Radii of the rock, which is 1.6 m high and lies at (0, 0). */
  top?: number;
  foot?: number;
  /** How steeply the ground rises toward +z. */
  slope?: number;
  /** Where the player stands. */
  from?: readonly [x: number, z: number];
}

/** Where the player goes, and where the pick comes down then. */
function mine({ top = 0.8, foot = 0.8, slope = 0, from = [0, 1.5] }: Scene) {
  const node = {
    ...{ kind: "rock", x: 0, z: 0, rockGeo: new CylinderGeometry(top, foot, 1.6, 64) },
    matrix: new Matrix4().makeTranslation(0, 0.8, 0),
  } as unknown as ResourceNode;
  const heightAt = (_: number, z: number): number => 10 + slope * z;
  node.matrix!.elements[13]! += 10;
  const pos = { x: from[0], y: 0, z: from[1] };
  const game = { pos, model: { rig: {} }, world: { heightAt, grid: { resolve() {} } } } as unknown as Game;
  const place = rockSpot(game, node) ?? pos;
  const up = blowHeight(game, node, place)!;
  const far = Math.hypot(place.x, place.z);
  const y = heightAt(place.x, place.z) + up - 10;
  const surface = foot + ((top - foot) * y) / 1.6;
  return { far, up, way: Math.hypot(place.x - pos.x, place.z - pos.z), y, gap: far - pickReach(up) - surface };
}

describe("the pick meets the rock", () => {
  it.each<[string, Scene]>([
    ["on level ground", {}],
    ["which is wider above", { top: 1, foot: 0.4 }],
    ["which is wider below", { top: 0.5, foot: 1.1 }],
    ["on a slope, from below", { slope: 0.5, from: [0, -1.5] }],
    ["on a slope, from above", { slope: 0.5 }],
    ["high on a steep slope, from a step aside", { slope: 0.85, from: [0, -1.6] }],
    ["where nobody can climb straight to it", { slope: 1.1, from: [0, -2] }],
  ])("%s", (_, scene) => {
    const { gap, y, way } = mine(scene);
    expect(Math.abs(gap)).toBeLessThan(0.15);
    expect(y).toBeGreaterThan(0);
    expect(y).toBeLessThan(1.6);
    expect(way).toBeLessThan(2.3);
  });

  it("as low as usual where nothing speaks against it", () => {
    expect(mine({}).up).toBe(0.45);
  });
});
