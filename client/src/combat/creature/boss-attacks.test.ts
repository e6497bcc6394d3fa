/*
 * Lets announced blows fall in a headless scene and measures what they take from the player. A
 * blow lands some time after its call, so the tests play part of the wind-up, change something,
 * and play on past the landing. `creatureStrike` is emptied, which leaves the ring as the source
 * of damage.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import type { Creature } from "../types";

let scene: ReturnType<typeof startHeadless>;
let boss: Creature;

beforeEach(() => {
  scene = startHeadless();
  const { game } = scene;
  game.pos.set(-40, 1, 60);
  boss = game.newCreature("grul", { pos: { x: -40, z: 62 } });
  game.creatures.push(boss);
  game.state.hp = game.maxHp;
  // Nothing but the slam may hurt.
  game.creatureStrike = () => undefined;
});
afterEach(() => scene.stop());

/** What the player lost to a slam during which something happened. */
function lostTo(meanwhile: () => void): number {
  const { game, play } = scene;
  const { hp } = game.state;
  game.bandage = { t: 0, dur: 99, pet: null, skill: "cura" };
  boss.bossSlam();
  // The ring fills in 1.3 seconds: `meanwhile` comes 0.1 before the blow, and the next 0.2 carry
  // the scene past it.
  play(1.2);
  meanwhile();
  play(0.2);
  return Math.round(hp - game.state.hp);
}

test("whoever stands in the ring when it is full is struck, and drops his bandage", () => {
  // The roll is 24 to 36 before armour, which keeps out armor / 200 of it.
  expect(lostTo(() => undefined)).toBeGreaterThan(20);
  expect(scene.game.bandage).toBeNull();
  expect(scene.hud.lines).toContain("A pancada derrubou sua bandagem!");
});

test.each<[string, () => void]>([
  ["who left the ring", () => scene.game.pos.setZ(54)],
  ["who rolls", () => Object.assign(scene.game, { dash: { dx: 0, dz: 0, t: 1 } })],
  ["of a boss that died", () => boss.die(null)],
  ["of a boss that was taken away", () => boss.dispose()],
  ["of a boss that was set back", () => boss.place(-40, 62)],
  ["who is between two areas", () => Object.assign(scene.game, { crossing: new Promise(() => undefined) })],
])("a slam spares those %s", (_, meanwhile) => {
  expect(lostTo(meanwhile)).toBe(0);
  expect(scene.game.bandage).not.toBeNull();
});

test("a breath falls where its target stood, and a tamed dragon spares its master", () => {
  const { game, play } = scene;
  const wyrm = game.newCreature("wyrm_geada", { pos: { x: -40, z: 70 } });
  game.creatures = [wyrm];
  const breathe = () => {
    game.state.hp = game.maxHp;
    // `breathAttack` copies the target's place at once, so this stub may be taken away right after
    // the call.
    wyrm.target = { alive: true, pos: game.pos.clone() } as never;
    wyrm.breathAttack();
    wyrm.target = null;
    expect(wyrm.breathCD).toBe(9);
  };
  breathe();
  // 1.1 seconds of wind-up and 0.38 of flight make 1.48.
  play(1.6);
  expect(game.maxHp - game.state.hp).toBeGreaterThan(10);
  breathe();
  play(0.5);
  // Six metres from the point aimed at, where the blast reaches 3.8.
  game.pos.z = 54;
  play(1.2);
  expect(game.state.hp).toBe(game.maxHp);

  wyrm.owner = "me";
  const wolf = game.newCreature("lobo", { pos: { x: game.pos.x, z: game.pos.z } });
  game.creatures.push(wolf);
  // Holds the wolf inside the circle until the blast.
  wolf.status.para = 9;
  breathe();
  play(1.6);
  expect([game.state.hp, wolf.hp < wolf.maxHp]).toEqual([game.maxHp, true]);
});
