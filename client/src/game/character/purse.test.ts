import { expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";

test("gold stays whole and never falls below nothing, whatever is asked or given", () => {
  const { game, stop } = startHeadless();
  const { state } = game;
  state.gold = 10;
  const steps: [amount: number, paid: boolean, left: number][] = [
    [11, false, 10],
    [4, true, 6],
    [Number.NaN, true, 6],
    [-5, true, 6],
    [6, true, 0],
    [1, false, 0],
  ];
  for (const [price, paid, left] of steps) expect([price, game.pay(price), state.gold]).toEqual([price, paid, left]);
  for (const amount of [7.9, -3, Number.NaN, Number.POSITIVE_INFINITY]) game.earn(amount);
  expect(state.gold).toBe(7);
  stop();
});
