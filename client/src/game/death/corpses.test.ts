import { expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";

const NO_BLADE = /lâmina \(espada/;

test("without a blade nothing is skinned by itself, and only who asks for it is refused", () => {
  const { game, stop } = startHeadless();
  const said: string[] = [];
  game.ui.log = (text: string) => void said.push(text);
  game.state.opts = { autoLoot: true, autoSkin: true };
  game.state.inv = [];
  game.state.equip.weapon = null;
  const wolf = game.newCreature("lobo", { pos: { x: game.pos.x + 1, z: game.pos.z } });
  game.creatures = [wolf];
  wolf.takeDamage(1e6, game.me);
  for (let i = 0; i < 90; i++) game.update(1 / 30);
  const refusals = () => said.filter((text) => NO_BLADE.test(text)).length;
  expect(said.some((text) => text.includes("automáticos"))).toBe(true); // so the game did look at the body
  expect([wolf.corpse?.skinned ?? false, refusals()]).toEqual([false, 0]);
  game.skinNearest();
  expect(refusals()).toBe(1);
  stop();
});
