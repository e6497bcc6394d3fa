import { Vector3 } from "three";
import { afterEach, beforeEach, expect, test } from "vitest";
import type { RemotePlayer } from "../../net/types";
import { startHeadless } from "../../start/headless/start-headless";
import type { Creature } from "../types";

let scene: ReturnType<typeof startHeadless>;
beforeEach(() => {
  scene = startHeadless({ random: () => 0.01 });
  scene.game.pos.set(-40, 1, 60);
});
afterEach(() => scene.stop());

/** A friend stands near, innocent and selected, as after an invitation. Answers what was sent to strike him. */
function friendSelected(): { friend: RemotePlayer; blows: unknown[] } {
  const { game } = scene;
  const blows: unknown[] = [];
  const send = (message: { t: string }): void => void (message.t === "hit" && blows.push(message));
  game.net = { connected: true, id: 1, send } as unknown as typeof game.net;
  game.onNet({ t: "states", list: [{ id: 2, name: "Bento", x: -39, z: 60, r: 0, n: "b", hp: 80, mhp: 80 }] });
  const friend = game.remotes.get(2)!;
  game.target = friend;
  return { friend, blows };
}

function wolf(): Creature {
  const creature = scene.game.newCreature("lobo", { pos: { x: -40, z: 61.5 } });
  creature.target = scene.game.me;
  scene.game.creatures.push(creature);
  return creature;
}

test("while a wolf bites, a held attack strikes the wolf and not the friend who was merely selected", () => {
  const { game, play } = scene;
  const { friend, blows } = friendSelected();
  const beast = wolf();
  game.input.attack = true;
  play(3);
  expect([blows.length, beast.hp < beast.maxHp, game.target === friend]).toEqual([0, true, false]);
});

test("whoever means the player strikes him: in a feud, in a red area, or after a first blow", () => {
  const { game } = scene;
  const cases: [what: string, prepare: (friend: RemotePlayer) => void, stays: boolean][] = [
    ["an innocent", () => {}, false],
    ["he struck first", ({ id }) => game.aggressors.set(id, game.clock), true],
    ["the player struck him before the wolf came", ({ id }) => Object.assign(game, { rival: id }), true],
    ["a criminal", (friend) => Object.assign(friend, { n: "g" }), true],
    ["a red area", () => Object.assign(game, { riskAt: () => "semlei" }), true],
  ];
  for (const [what, prepare, stays] of cases) {
    game.aggressors.clear();
    game.rival = null;
    const { friend } = friendSelected();
    wolf();
    prepare(friend);
    game.turnToAttacker();
    expect([what, game.target === friend]).toEqual([what, stays]);
  }
});

test("a tap that meets nobody lets the target go, but not a foe in the fight", () => {
  const { game } = scene;
  game.camera.position.set(-40, 30, 75);
  game.camera.lookAt(new Vector3(-40, 1, 60));
  game.camera.updateMatrixWorld();
  Object.assign(globalThis, { innerWidth: 800, innerHeight: 400 });
  friendSelected();
  expect(game.pickAt(5, 395)).toBe(false);
  expect(game.target).toBeNull();
  game.target = wolf();
  game.pickAt(5, 395);
  expect(game.target?.name).toBe("Lobo Cinzento");
});
