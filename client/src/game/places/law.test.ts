import { afterEach, expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";

let stop = (): void => {};
afterEach(() => stop());

test("a murderer who prays in town may walk out alive, once, and not after another crime", () => {
  const { game, play, stop: end } = startHeadless();
  stop = end;
  const pray = (): void => {
    game.placePlayer(12, -10);
    game.die();
    play(2);
    game.resurrect();
  };
  game.state.murders = 6;
  pray();
  play(10);
  expect(game.me.alive).toBe(true);
  game.placePlayer(60, 0);
  play(0.2);
  game.placePlayer(20, 0);
  play(3);
  expect(game.me.alive).toBe(false);

  pray();
  game.becomeCriminal("atacou Bento");
  play(3);
  expect(game.me.alive).toBe(false);
});
