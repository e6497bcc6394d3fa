import { afterEach, expect, test, vi } from "vitest";
import * as clock from "../../base/clock";
import { startHeadless } from "../../start/headless/start-headless";
import { bossKillHook } from "../../world/dungeons/boss-chests";
import { zoneArea } from "../../world/rules/areas";
import { regionSpawnZones } from "../../world/rules/zones";

let stop: (() => void) | undefined;
afterEach(() => {
  stop?.();
  vi.restoreAllMocks();
});

test("a boss who fell rests for his time, however often one comes and goes, and his emptied chest makes room", async () => {
  const lair = regionSpawnZones().filter((zone) => zoneArea(zone) === "covas" && zone.type === "grakk");
  const running = startHeadless({ areas: ["covas"], zones: lair });
  stop = running.stop;
  const { game, play, world } = running;
  world.onKill = bossKillHook;
  world.areas!.instant = true;
  Object.assign(game, { __god: true });
  game.state.opts = {};
  const boss = () => game.creatures.filter(({ type, alive }) => type === "grakk" && alive);
  const chests = () => game.corpses.filter(({ masm }) => masm === "covas");

  await game.travel("covas");
  play(0.1);
  boss()[0]!.die(game.me);
  game.takeLoot(chests()[0]!, "all");
  const seconds = vi.spyOn(clock, "nowSeconds");
  const fell = performance.now() / 1000;
  for (const [later, alive] of [
    [5, 0],
    [300, 0],
    [590, 0],
    [605, 1],
  ] as const) {
    seconds.mockReturnValue(fell + later);
    await game.travel("vale");
    play(0.1);
    await game.travel("covas");
    play(0.1);
    expect([later, boss().length]).toEqual([later, alive]);
  }
  boss()[0]!.die(game.me);
  expect(chests().map(({ gold }) => gold > 0)).toEqual([true]);
});
