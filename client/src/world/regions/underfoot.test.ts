/*
 * Checks that `standOnStones` raises the drawn ground over a loose stone, also across the border
 * of a square, and leaves it alone beside the stone and where an obstacle stands.
 */
import { expect, test } from "vitest";
import { CollisionGrid } from "../rules/collision";
import type { Placed } from "./near-things";
import { loose } from "./set-shapes";
import { standOnStones } from "./underfoot";

test("people are drawn on top of a stone that stops nobody, and beside one that does", () => {
  const grid = new CollisionGrid();
  const drawnLand = { cx: 0, cz: 0, half: 50, heightAt: () => 2 };
  const stone = (x: number): Placed => ({ x, z: 3.9, r: 0, s: 1, form: loose("stone", 5, 0.5, 0.35) });
  grid.add(20, 3.9, 0.5, "rock");
  standOnStones({ drawnLand, grid }, [stone(-4), stone(20)]);
  const at = drawnLand.heightAt as (x: number, z: number) => number;
  // Ground 2, plus the height 0.35, less the 0.12 by which a stone is sunk by default.
  expect(at(-4, 3.9)).toBeCloseTo(2.23);
  // Its edge lies in the next square.
  expect(at(-3.6, 4.1)).toBeGreaterThan(2);
  // 0.8 m is beyond the stone's reach of 1.25 * 0.5 = 0.625 m.
  expect([at(-3.2, 3.9), at(20, 3.9)]).toEqual([2, 2]);
});
