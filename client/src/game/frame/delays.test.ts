/*
 * Drives the delay queue by hand in a headless game, with two actions due at once: one throws, the
 * other schedules a third.
 */
import { expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";

test("delayed actions wait for play, run in order, and survive one that fails", () => {
  const { game, stop } = startHeadless();
  const done: string[] = [];
  const { error } = console;
  console.error = () => done.push("told");
  // Drops what the start of the game had scheduled, so nothing else fires below.
  game.timers = [];
  game.later(0.1, () => {
    throw new Error("on purpose");
  });
  game.later(0.1, () => {
    done.push("second");
    game.later(0, () => done.push("next frame"));
  });
  game.timersTick(0.1);
  console.error = error;
  expect(done).toEqual(["told", "second"]);
  game.timersTick(0.01);
  expect(done).toEqual(["told", "second", "next frame"]);
  stop();
});
