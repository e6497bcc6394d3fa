import { expect, test } from "vitest";
import { covers, moveClear, type Spot, settle, viewport } from "./spacing";

const text = (x: number, y: number, halfWidth = 20, half = 10): Spot => ({ x, y, halfWidth, half });

test("texts born at one place are all read: the second above the first, the next ones beside them", () => {
  const texts: Spot[] = [];
  for (let i = 0; i < 5; i++) {
    const next = text(100, 50);
    settle(next, texts);
    texts.push(next);
  }
  expect(texts.slice(0, 2)).toEqual([text(100, 50), text(140 + 3, 50)]);
  for (const one of texts) {
    expect(50 - one.y).toBeLessThanOrEqual(18);
    for (const other of texts) if (one !== other) expect(covers(one, other)).toBe(false);
  }
});

test("nothing moves without need, and nothing runs away from a crowd", () => {
  const alone = text(100, 50);
  settle(alone, [text(200, 50), text(100, 90)]);
  expect(alone).toEqual(text(100, 50));
  const crowd = Array.from({ length: 40 }, (_, i) => text(20 * i - 300, 50, 20, 60));
  settle(alone, crowd);
  expect(alone).toEqual(text(100, 50));
});

test("a name on the hero's face goes to the nearest place that is free, on the page and not too far", () => {
  Object.assign(viewport, { width: 960, height: 540 });
  const card = text(312, 91, 100, 36);
  const hero = text(480, 270, 18, 39);
  const name = text(480, 241, 138, 15);
  expect([moveClear(name, [hero, card], 120), name]).toEqual([true, text(480, 270 - 39 - 15 - 3, 138, 15)]);
  // With her head right under the card there is room over it only right of the card.
  const high = text(480, 170, 18, 39);
  const aside = text(480, 141, 138, 15);
  expect([moveClear(aside, [high, card], 200), aside]).toEqual([
    true,
    text(312 + 100 + 138 + 3, 170 - 39 - 15 - 3, 138, 15),
  ]);
  for (const [start, farthest] of [
    [text(480, 241, 138, 15), 20], // too far
    [text(312, 60, 100, 30), 40], // over the card the page ends
  ] as const) {
    const stays = { ...start };
    expect([moveClear(stays, [hero, card], farthest), stays]).toEqual([false, start]);
  }
});
