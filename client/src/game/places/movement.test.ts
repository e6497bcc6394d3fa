import { expect, test } from "vitest";
import { CollisionGrid } from "../../world/rules/collision";
import { REGIONS } from "../../world/terrain/frames";
import { heightAt } from "../../world/terrain/space";
import type { Game } from "../game";
import { movementOps } from "./movement";

/** Somebody on the bare ground of the real lands. */
function walker(x: number, z: number) {
  const world = { grid: new CollisionGrid(), heightAt };
  const game = { pos: { x, y: 0, z }, world, mount: null, creatures: [], state: {}, ...movementOps } as unknown as Game;
  /** Goes on in one direction until he is held. */
  const walk = (angle: number): void => {
    for (let held = 0, step = 0; held < 5 && step < 1500; step++) {
      const before = game.pos.x + game.pos.z;
      game.tryMove(0.3 * Math.cos(angle), 0.3 * Math.sin(angle));
      held = game.pos.x + game.pos.z === before ? held + 1 : 0;
    }
  };
  return { game, walk };
}

test.each(["ash", "swamp", "ice", "brenhas", "desfiladeiro", "varga", "ermo"])(
  "in %s no straight way leads to where the ground ends",
  (area) => {
    const { cx, half } = REGIONS[area]!;
    const ends: string[] = [];
    for (let k = 0; k < 12; k++)
      for (let n = 0; n < 16; n++) {
        const start = [0.65 * Math.cos(k / 1.9) * half, 0.65 * Math.sin(k / 1.9) * half] as const;
        // In the canyon: where one arrives.
        const [x, z] = area === "desfiladeiro" ? [-196, k / 2 - 3] : start;
        if (heightAt(cx + x, z) < 0) continue;
        const { game, walk } = walker(cx + x, z);
        walk((n * Math.PI) / 8);
        if (Math.max(Math.abs(game.pos.x - cx), Math.abs(game.pos.z)) > half - 1) ends.push(`${x},${z} at ${n}`);
      }
    expect(ends).toEqual([]);
  },
);

test("a ghost, whom no rim holds, stops before the end as well, and gets back from where he fell", () => {
  const { cx, half } = REGIONS.varga!;
  const { game, walk } = walker(cx + 0.5 * half, 20);
  game.state.ghost = true;
  walk(0);
  expect(half - (game.pos.x - cx)).toBeCloseTo(14, 0);
  game.pos.x = cx + half - 5;
  walk(0);
  expect(game.pos.x - cx).toBe(half - 5);
  walk(Math.PI);
  expect(game.pos.x - cx).toBeLessThan(0);
});

test("whoever wades under a cliff gets up to the waterline again, and no higher", () => {
  const { game } = walker(REGIONS.coast!.cx - 125, -185.4);
  const start = heightAt(game.pos.x, game.pos.z);
  for (let i = 0; i < 20; i++) game.tryMove(0.15, -0.15);
  const end = heightAt(game.pos.x, game.pos.z);
  expect([start < -0.5, end > -0.1, end < 1]).toEqual([true, true, true]);
});

test("no rock pushes anybody into deep water", () => {
  const { cx } = REGIONS.coast!;
  const { game, walk } = walker(cx - 60, 90);
  game.world.grid.add(cx - 88, 90, 6, "rock");
  walk(Math.PI + 0.1);
  expect(heightAt(game.pos.x, game.pos.z)).toBeGreaterThanOrEqual(-1.2);
});
