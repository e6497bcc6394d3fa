/*
 * Plays a short fight in a headless scene to check which creatures a held attack strikes. The
 * goblins stand 1.5 and 2 m east of the player, the deer 1.5 m west, so distance alone would not
 * spare it.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import type { Creature } from "../types";

let scene: ReturnType<typeof startHeadless>;
beforeEach(() => {
  scene = startHeadless({ random: () => 0.01 });
  // Under __god damagePlayer returns at once, so the goblins cannot kill him.
  Object.assign(scene.game, { __god: true });
  scene.game.placePlayer(-60, 70);
});
afterEach(() => scene.stop());

function put(type: string, x: number, hp = 5): Creature {
  const creature = scene.game.newCreature(type, { pos: { x, z: 70 }, hp });
  scene.game.creatures.push(creature);
  return creature;
}

test("a held attack goes on to the next foe and spares the deer, which falls to a new press", () => {
  const { game, play } = scene;
  const foes = [put("goblin", -58.5), put("goblin", -58)];
  const deer = put("cervo", -61.5);
  game.input.attack = true;
  play(8);
  expect([foes.map(({ alive }) => alive), deer.hp, deer.alive]).toEqual([[false, false], 5, true]);
  // Letting go first makes the next hold a new press.
  game.input.attack = false;
  play(0.1);
  game.input.attack = true;
  play(3);
  expect(deer.alive).toBe(false);
});
