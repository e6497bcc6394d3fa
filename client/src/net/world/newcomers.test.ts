/*
 * Plays the newcomer's guard through in a headless game with a stub connection: put back at the
 * gate and asked, then returned to the first spot with the protection gone.
 */
import { expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import { PASS_GATE } from "../../world/terrain/valley";

test("a newcomer who wakes in lawless land is asked outside, and a yes leads back to where he stood", () => {
  const { game, stop } = startHeadless();
  game.net = { connected: true, id: 1, send() {} };
  game.young = true;
  game.placePlayer(2020, 40);
  // No safe point has been noted before this call, so the guard falls back to PASS_GATE.
  game.youngGuard();
  expect([game.pos.x, game.pos.z, game.ui.panelMode]).toEqual([PASS_GATE.x, PASS_GATE.z, "young"]);
  game.youngGiveUp("red");
  expect([game.pos.x, game.pos.z, game.young]).toEqual([2020, 40, false]);
  stop();
});
