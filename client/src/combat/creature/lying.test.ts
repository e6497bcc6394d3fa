/*
 * Kills a wolf in a headless game and counts how often its model is posed, to show that posing
 * stops once the body has lain for some seconds and starts again after its corpse is removed.
 */
import { expect, it } from "vitest";
import { flagsOf } from "../../render/flags";
import { startHeadless } from "../../start/headless/start-headless";

it("lets a fallen body rest when it has lain for a while, and moves it again when it sinks", () => {
  const { game, stop } = startHeadless();
  const wolf = game.newCreature("lobo", { pos: { x: game.pos.x + 3, z: game.pos.z } });
  game.creatures = [wolf];
  let posed = 0;
  const { bodies } = game;
  // Everything but `animate` is inherited from the real bodies, and the real `animate` still runs,
  // so counting changes nothing.
  game.bodies = Object.assign(Object.create(bodies), {
    animate: (...args: Parameters<typeof bodies.animate>) => {
      if (args[0] === wolf.model) posed++;
      bodies.animate(...args);
    },
  });
  const play = (seconds: number): void => {
    for (let i = 0; i < seconds * 30; i++) game.update(1 / 30);
  };
  wolf.takeDamage(1e6, game.me);
  play(1);
  expect([posed > 20, flagsOf(wolf.model.root).still ?? false]).toEqual([true, false]);
  play(6);
  // Counted afresh after seven seconds of lying: the next 30 updates must not pose it once.
  posed = 0;
  play(1);
  expect([posed, flagsOf(wolf.model.root).still]).toEqual([0, true]);
  if (wolf.corpse) game.removeCorpse(wolf.corpse);
  play(1);
  expect([posed > 20, flagsOf(wolf.model.root).still]).toEqual([true, false]);
  stop();
});
