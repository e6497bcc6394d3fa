/*
 * Plays a headless game frame by frame while position reports reach it late and unevenly, and
 * measures how fast the shown figure moves. The same walk is tried for a player and for a wolf,
 * whose reports have different shapes and rates.
 */
import { expect, test } from "vitest";
import { makeRng } from "../base/random";
import { startHeadless } from "../start/headless/start-headless";

/**
 * Somebody walks at an even pace, and his reports come over a line with delay, jitter and some that are held back.
 * Answers the shown speeds, metres a second, once he has set off.
 */
function shownSpeeds(
  pace: number,
  rate: number,
  report: (x: number) => object,
  shownX: () => number,
  play: Play,
): number[] {
  const rnd = makeRng(11);
  const wire: { at: number; x: number }[] = [];
  const speeds: number[] = [];
  const dt = 1 / 60;
  let last = Number.NaN;
  let arrives = 0;
  for (let frame = 0, t = 0; t < 20; frame++, t += dt) {
    // At 10 reports a second one is sent every 6 frames, at 5 every 12.
    if (frame % Math.round(60 / rate) === 0) {
      // A report takes 75 to 95 ms, and about one in fifty takes 250 ms more. Math.max keeps the
      // order: whatever is sent after a late report waits behind it.
      arrives = Math.max(arrives, t + 0.075 + rnd() * 0.02 + (rnd() < 0.02 ? 0.25 : 0));
      wire.push({ at: arrives, x: pace * t });
    }
    while (wire[0] && wire[0].at <= t) game().onNet(report(wire.shift()?.x ?? 0) as never);
    play(dt, dt);
    const x = shownX();
    // The first three seconds are left out, so neither the start nor the NaN in last reaches the
    // result.
    if (t > 3) speeds.push((x - last) / dt);
    last = x;
  }
  return speeds;
}

type Play = ReturnType<typeof startHeadless>["play"];
let running: ReturnType<typeof startHeadless>;
const game = () => running.game;

function spread(speeds: number[]): { mean: number; deviation: number; least: number } {
  const mean = speeds.reduce((sum, v) => sum + v, 0) / speeds.length;
  // Divided by the mean, so the limit of 0.25 means a quarter of the pace for both walkers.
  const deviation = Math.sqrt(speeds.reduce((sum, v) => sum + (v - mean) ** 2, 0) / speeds.length) / mean;
  return { mean, deviation, least: Math.min(...speeds) };
}

test.each([
  ["another player", 4.2, 10],
  ["a wolf", 5.4, 5],
])("%s walks evenly on a bad line, and never backwards", (who, pace, rate) => {
  running = startHeadless();
  game().net = { connected: true, id: 1, send() {} };
  const player = who !== "a wolf";
  const report = (x: number) =>
    player
      ? { t: "states", list: [{ id: 9, name: "Rui", x, z: 0, r: Math.PI / 2, hp: 50, mhp: 50 }] }
      : {
          t: "mobs",
          l: [{ id: 9, ty: "lobo", x, z: 0, r: Math.PI / 2, hp: 50, st: "m", sp: pace / 4, k: 0, tg: null }],
        };
  const shownX = () => (player ? game().remotes.get(9) : game().netMobs.get(9))?.pos.x ?? 0;
  const { mean, deviation, least } = spread(shownSpeeds(pace, rate, report, shownX, running.play));
  expect(mean).toBeCloseTo(pace, 0);
  expect(deviation).toBeLessThan(0.25);
  expect(least).toBeGreaterThanOrEqual(0);
});
