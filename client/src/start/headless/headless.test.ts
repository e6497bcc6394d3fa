/*
 * Pushes a default headless game to the right for one second and checks that the model moves with
 * the player.
 */
import { expect, test } from "vitest";
import { startHeadless } from "./start-headless";

test("a game without a page walks over flat ground", () => {
  const { game, play } = startHeadless();
  expect([game.pos.x, game.pos.z]).toEqual([0, 6]);
  game.input.jx = 1;
  play(1);
  expect(game.pos.x).toBeCloseTo(6.2, 1);
  expect(game.model.root.position.x).toBe(game.pos.x);
});
