import { afterEach, expect, test } from "vitest";
import { BAG_SLOTS } from "../../data/index";
import { startHeadless } from "../../start/headless/start-headless";
import { fits } from "./bag";

let stop = (): void => {};
afterEach(() => stop());

const hundreds = (list: readonly { id: string; qty: number; bl?: boolean; loja?: unknown }[]): string =>
  list.map(({ qty, bl, loja }) => `${qty}${bl ? " blessed" : ""}${loja ? " bought" : ""}`).join(", ");

test("blessed, bought and gathered units stay apart in the bag and in the bank, and find their like again", () => {
  const { game, stop: end } = startHeadless();
  stop = end;
  const { state } = game;
  state.inv = [{ id: "bandagem", qty: 29, bl: true }];
  state.bank.items = [];
  game.addItem("bandagem", 300);
  game.addItem("bandagem", 5, { loja: 1 });
  game.addItem("bandagem", 7);
  expect(hundreds(state.inv)).toBe("29 blessed, 307, 5 bought");
  for (let i = 0; i < 3; i++) game.deposit(0);
  expect(hundreds(state.bank.items)).toBe("29 blessed, 307, 5 bought");
  state.inv = [
    { id: "bandagem", qty: 1 },
    { id: "bandagem", qty: 2, bl: true },
  ];
  for (let i = 0; i < 3; i++) game.withdraw(0);
  expect([hundreds(state.inv), game.countItem("bandagem")]).toEqual(["308, 31 blessed, 5 bought", 344]);
  game.removeItem("bandagem", 310);
  expect(game.countItem("bandagem")).toBe(34);
});

test("a full bag has room for what joins a stack, and for gold", () => {
  const bag = [
    { id: "bandagem", qty: 3, bl: true },
    ...Array.from({ length: BAG_SLOTS - 1 }, () => ({ id: "adaga", qty: 1 })),
  ];
  expect([fits(bag, []), fits(bag, [{ id: "bandagem", qty: 2 }])]).toEqual([true, false]);
  expect(fits(bag, [{ id: "bandagem", qty: 2, bl: true }])).toBe(true);

  const { game, play, stop: end } = startHeadless();
  stop = end;
  Object.assign(game.state, { inv: bag, gold: 0, opts: { autoLoot: true, autoTold: true } });
  game.placePlayer(-60, 70);
  const troll = game.newCreature("troll", { pos: { x: -58, z: 70 } });
  game.creatures = [troll];
  troll.die(game.me);
  Object.assign(troll.corpse!, { gold: 2846, items: [{ id: "pocao_vida_maior", qty: 1 }] });
  play(2);
  expect([game.state.gold, troll.corpse?.items.length]).toEqual([2846, 1]);
});
