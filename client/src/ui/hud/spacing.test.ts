import { expect, test } from "vitest";
import { covers, type Spot, settle } from "./spacing";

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
