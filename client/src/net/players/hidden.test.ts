/*
 * Reports player 9 to a headless game as seen, hidden and seen again, and checks that hiding
 * clears the game's target while his entry among the remotes stays.
 */
import { expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";

test("who hides is no longer anybody's target, until he is seen again", () => {
  const { game } = startHeadless();
  game.net = { connected: true, id: 1, send() {} };
  const seen = (hd: 0 | 1) => {
    game.onNet({ t: "states", list: [{ id: 9, name: "Rui", x: 2, z: 0, hp: 50, mhp: 50, hd }] } as never);
    return game.remotes.get(9);
  };
  game.target = seen(0) ?? null;
  expect(seen(0)?.hidden).toBe(false);
  expect(game.target?.isRemote).toBe(true);
  expect(seen(1)?.hidden).toBe(true);
  expect(game.target).toBeNull();
  expect(seen(0)?.hidden).toBe(false);
});
