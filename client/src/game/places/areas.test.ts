/*
 * Checks that a slain boss stays away across area changes and across a restart from kept state,
 * and what becomes of his chest. Each test starts a headless game through `visit` and kills the
 * boss, then either travels out and back or starts a second game from the first one's state.
 */
import { afterEach, expect, test, vi } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import { bossKillHook } from "../../world/dungeons/boss-chests";
import { zoneArea } from "../../world/rules/areas";
import { regionSpawnZones } from "../../world/rules/zones";

let stop: (() => void) | undefined;
afterEach(() => {
  stop?.();
  vi.useRealTimers();
});

const lair = regionSpawnZones().filter((zone) => zoneArea(zone) === "covas" && zone.type === "grakk");

/** Before Grakk, in the Covas. */
async function visit(state?: unknown) {
  stop?.();
  const running = startHeadless({ areas: ["covas"], zones: lair, state });
  stop = running.stop;
  const { game, play, world } = running;
  world.onKill = bossKillHook;
  world.areas!.instant = true;
  Object.assign(game, { __god: true });
  game.state.opts = {};
  const enter = async (): Promise<void> => {
    // Leaving takes the Covas down with its creatures, so coming back populates the zone anew and
    // reads the boss's rest again.
    await game.travel("vale");
    play(0.1);
    await game.travel("covas");
    play(0.1);
  };
  await enter();
  return {
    game,
    enter,
    boss: () => game.creatures.find(({ type, alive }) => type === "grakk" && alive),
    chests: () => game.corpses.filter(({ masm }) => masm === "covas"),
  };
}

test("a boss who fell rests for his time, however often one comes and goes, and his emptied chest makes room", async () => {
  // Only the date is faked: the boss's remaining rest is reckoned from `Date.now()`, while real
  // timers keep running.
  vi.useFakeTimers({ toFake: ["Date"] });
  const { game, enter, boss, chests } = await visit();
  const fell = Date.now();
  boss()!.die(game.me);
  game.takeLoot(chests()[0]!, "all");
  for (const [later, alive] of [
    [5, false],
    [590, false],
    [605, true],
  ] as const) {
    // Counted from the kill, not from the step before: 590 seconds still fall within the rest, 605
    // lie past it.
    vi.setSystemTime(fell + 1000 * later);
    await enter();
    expect([later, !!boss()]).toEqual([later, alive]);
  }
  boss()!.die(game.me);
  expect(chests().map(({ gold }) => gold > 0)).toEqual([true]);
});

test("a page that ends brings no boss back, and takes nothing from his chest", async () => {
  const first = await visit();
  first.boss()!.die(first.game.me);
  const [chest] = first.chests();
  const left = { gold: chest!.gold, items: chest!.items.length };
  // The round trip through JSON keeps only what plain data can carry, and shares no object with
  // the first game.
  const { boss, chests } = await visit(JSON.parse(JSON.stringify(first.game.state)));
  expect([boss(), chests().map(({ gold, items }) => ({ gold, items: items.length }))]).toEqual([undefined, [left]]);
});
