/*
 * Plays scenes of a few seconds between the player and creatures that run their own behaviour, and
 * checks where they end up and in which state. `meet` starts the scene and keeps it in `scene`, so
 * each test calls it before `move` or `scene.play`. Chance comes from a fixed seed unless a test
 * passes its own.
 */
import { afterEach, expect, test } from "vitest";
import { groundDist } from "../../base/distance";
import { makeRng } from "../../base/random";
import { startHeadless } from "../../start/headless/start-headless";
import type { Creature } from "../types";

type Scene = ReturnType<typeof startHeadless>;
let scene: Scene;

/** A creature in the open field, so many metres south of the player, who takes no damage. */
function meet(type: string, distance: number, options: Parameters<typeof startHeadless>[0] = {}): Creature {
  // The caller's options come last and may replace the seeded chance.
  scene = startHeadless({ random: makeRng(9), ...options });
  const { game } = scene;
  game.__god = true;
  game.pos.set(-40, 1, 60);
  const creature = game.newCreature(type, { pos: { x: -40, z: 60 + distance } });
  game.creatures.push(creature);
  return creature;
}

const move = (x: number, z: number): void => {
  scene.game.pos.x = x;
  scene.game.pos.z = z;
};

afterEach(() => scene.stop());

test("a wolf notices the player, bites, and gives up when he leads it too far from home", () => {
  const wolf = meet("lobo", 8);
  scene.play(0.1);
  expect(wolf.state).toBe("chase");
  scene.play(3);
  expect(wolf.pos.distanceTo(scene.game.pos)).toBeLessThan(2.5);
  expect(scene.game.inCombatT).toBeGreaterThan(0);

  // Leads it away at one metre per 0.2 seconds, and stops as soon as it gives up.
  for (let z = 60; z < 110 && wolf.state === "chase"; z++) {
    move(-40, z);
    scene.play(0.2);
  }
  expect(wolf.state).toBe("return");
  expect(groundDist(wolf.pos, wolf.home)).toBeLessThan(34);
  // 82 metres from where the wolf began (z 68): too far to be drawn (48), yet near enough to stay
  // awake (110).
  move(-40, 150);
  wolf.hp = 1;
  scene.play(12);
  expect([wolf.state, wolf.hp]).toEqual(["idle", wolf.maxHp]);
});

test("the town is closed to the wild, and the player is safe in it", () => {
  const goblin = meet("goblin", 0);
  goblin.place(0, 44);
  move(0, 38);
  scene.play(1);
  expect(goblin.state).toBe("chase");
  move(0, 20);
  let nearest = 99;
  // Looks every tenth of a second, so that a short step over the border at 34 metres shows as
  // well.
  for (let i = 0; i < 100; i++) {
    scene.play(0.1);
    nearest = Math.min(nearest, Math.hypot(goblin.pos.x, goblin.pos.z));
  }
  expect(nearest).toBeGreaterThanOrEqual(34);
  expect(goblin.target).toBeNull();
});

test("on its way home it goes round the town and stands on no spot, though the player looks on", () => {
  const wolf = meet("lobo", 0);
  wolf.place(0, 45);
  // The town lies around the origin with a radius of 34, right between the wolf at z 45 and this
  // home.
  wolf.home.set(0, 0, -60);
  wolf.state = "return";
  move(0, 30);
  const way: number[] = [];
  for (let i = 0; i < 40 && wolf.state === "return"; i++) {
    scene.play(0.5);
    way.push(Math.hypot(wolf.pos.x, wolf.pos.z));
  }
  expect([wolf.state, Math.min(...way) >= 34, Math.max(...way) < 62]).toEqual(["idle", true, true]);
  // More than ten samples are over five seconds of walking: it did not simply appear at home.
  expect(way.length).toBeGreaterThan(10);
});

test("it looks for a player who hid, finds him when he shows himself, and else goes home", () => {
  const troll = meet("troll", 3);
  scene.play(0.5);
  const { game } = scene;
  game.setHidden(true);
  // No time is played in between: hiding takes effect within the call.
  expect([troll.state, troll.target]).toEqual(["search", null]);
  scene.play(2);
  game.setHidden(false);
  scene.play(0.1);
  expect(troll.target).toBe(game.me);
  game.setHidden(true);
  scene.play(4.2);
  // It may be home already, having strayed only a little.
  expect(["return", "idle"]).toContain(troll.state);
});

test("stun and slowness pass; a stunned creature does not ready its next blow", () => {
  const troll = meet("troll", 1.8);
  scene.play(0.1);
  troll.atkCD = 0.3;
  troll.status = { stun: 1.5, slow: 1 };
  scene.play(1.1);
  // `countAttacks` leaves `atkCD` alone while `stun` is above 0, so the 0.3 stays though 1.1
  // seconds pass.
  expect(troll.atkCD).toBeGreaterThan(0.25);
  expect(troll.status.slow).toBe(0);
  scene.play(0.6);
  expect(troll.status.stun).toBe(0);
  // After 1.7 seconds the stun of 1.5 is over and has left an immunity, which the next 3.1 seconds
  // use up.
  expect(troll.status.stunImm).toBeGreaterThan(2);
  scene.play(3.1);
  expect(troll.status.stunImm).toBe(0);
});

test("a creature of a zone comes back when nobody is near; one without a home is taken away", () => {
  const zone = { type: "goblin", x: -40, z: 100, r: 5, count: 1 };
  const stray = meet("goblin", 5, { zones: [zone] });
  const goblin = scene.game.creatures.find((creature) => creature.zone) as Creature;
  for (const creature of [stray, goblin]) {
    creature.die(null);
    scene.game.removeCorpse(creature.corpse!);
  }
  // Must come before `respawnAt` is set: on first meeting a removed corpse, `lieDead` moves
  // `respawnAt` at least ten seconds ahead.
  scene.play(1);
  goblin.respawnAt = 0;
  // About ten metres from the zone's middle, where a return needs more than 25; from z 60 it is
  // about 40.
  move(-40, 90);
  scene.play(1);
  expect(goblin.alive).toBe(false);
  move(-40, 60);
  scene.play(0.1);
  expect([goblin.alive, goblin.hp]).toEqual([true, goblin.maxHp]);
  // Without a zone it is marked `gone` once it has been dead for more than 5 seconds.
  scene.play(6);
  expect(scene.game.creatures).not.toContain(stray);
});

test("no creature climbs a cliff, however short its steps are", () => {
  // Flat up to z 64, then 1.5 metres up for each metre towards the player, who stands at a height
  // of 7.
  const wolf = meet("lobo", 6, { ground: (_x, z) => 1 + Math.max(0, 64 - z) * 1.5 });
  wolf.target = scene.game.me;
  wolf.state = "chase";
  scene.play(2, 1 / 120);
  expect(wolf.state).toBe("chase");
  // A height of 1.6 is 0.4 metres into the slope.
  expect(wolf.pos.y).toBeLessThan(1.6);
  const states = new Set<string>();
  for (let i = 0; i < 20; i++) {
    scene.play(0.1, 1 / 120);
    states.add(wolf.state);
  }
  expect([...states]).toContain("return");
});

test("a pack bites from all sides and leaves the player where he stands", () => {
  meet("lobo", 6);
  const { game } = scene;
  for (let i = 0; i < 5; i++)
    game.creatures.push(game.newCreature("lobo", { pos: { x: -40 + i / 10, z: 67 + i / 2 } }));
  scene.play(10);
  expect(Math.hypot(game.pos.x + 40, game.pos.z - 60)).toBeLessThan(0.5);
  expect(game.creatures.filter((wolf) => !wolf.decor && wolf.pos.distanceTo(game.pos) < 2.6)).toHaveLength(6);
});

test("a wolf runs through a boulder, but stands beside it when it bites", () => {
  const wolf = meet("lobo", 6);
  const { game } = scene;
  // Covers z 61 to 62.8 on the straight line to the player, just where a biting wolf would stand.
  game.world.grid.add(-40, 61.9, 0.9, "rock");
  scene.play(5);
  expect(wolf.state).toBe("chase");
  expect(game.world.grid.any(wolf.pos.x, wolf.pos.z, 0.1)).toBe(false);
  expect(wolf.pos.distanceTo(game.pos)).toBeLessThan(2.6);
});

test("bodies on one and the same point stay finite", () => {
  // The same number at every draw, so that no chance parts the bodies and distances of zero do
  // occur.
  const first = meet("lobo", 0, { random: () => 0.5 });
  const { game } = scene;
  for (let i = 0; i < 3; i++) game.creatures.push(game.newCreature("lobo", { pos: { x: -40, z: 60 } }));
  scene.play(2);
  first.takeDamage(5, game.me);
  // One sum is enough: a NaN or an infinity in any part leaves it not finite.
  for (const { pos, rotY } of game.creatures) expect(Number.isFinite(pos.x + pos.y + pos.z + rotY)).toBe(true);
});
