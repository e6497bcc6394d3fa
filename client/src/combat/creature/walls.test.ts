import { afterEach, expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import { AREAS } from "../../world/terrain/valley";
import { INVASION } from "../rules/events/settings";
import type { Creature } from "../types";

/** A palisade holds the hero, his foes, their eyes and all blows; trunks hold the hero alone. */

let stop = (): void => {};
afterEach(() => stop());

/** The hero in the west and an orc in the east of a straight obstacle. */
function between(tag: string, far = 1.6) {
  const scene = startHeadless({ random: () => 0.01 });
  stop = scene.stop;
  const { game, world } = scene;
  for (let z = 40; z <= 80; z += 0.6) world.grid.add(-60, z, 0.5, tag);
  game.placePlayer(-60 - far, 60);
  const orc = game.newCreature("orc", { pos: { x: -60 + far, z: 60 } });
  game.creatures = [orc];
  return { ...scene, orc };
}

const hunt = (orc: Creature): void => void Object.assign(orc, { target: orc.game.me, state: "chase" });

test("whoever is held by a palisade strikes nobody behind it, and gives up", () => {
  const { game, play, orc } = between("palisade");
  hunt(orc);
  play(8);
  expect([game.state.hp, orc.state, orc.pos.x > -59.5]).toEqual([game.maxHp, "idle", true]);
});

test("no blow, shot, spell or move of the hero passes it either", () => {
  const { game, play, orc, fx } = between("palisade", 1.1);
  Object.assign(game, { __god: true });
  game.state.equip.weapon = { id: "arco" };
  game.addItem("flecha", 20);
  game.target = orc;
  game.input.attack = true;
  play(4);
  expect(game.countItem("flecha")).toBe(20);
  game.resolvePlayerHit(orc);
  game.resolveWhirlwind();
  game.applySpell("terremoto", null);
  game.applySpell("bola_de_fogo", orc);
  fx.update(1);
  play(2);
  expect(orc.hp).toBe(orc.maxHp);
});

test("trunks hold no pack back", () => {
  const { game, play, orc } = between("tree");
  hunt(orc);
  play(5);
  expect(game.state.hp).toBeLessThan(game.maxHp);
});

test("the way of an invasion leads through the gate of its camp to the town's wall", () => {
  const { camp, path } = INVASION;
  const [out, next] = path.slice(0, 2);
  const { x, z } = AREAS.orccamp;
  for (const stop of [out, next]) {
    const angle = (Math.atan2(stop!.z - z, stop!.x - x) + 2 * Math.PI) % (2 * Math.PI);
    expect(Math.abs(angle - 1.25 * Math.PI)).toBeLessThan(0.07);
  }
  expect([camp.x, camp.z]).toEqual([x, z]);
  expect(path.every((stop) => Math.hypot(stop.x, stop.z) > AREAS.town.r)).toBe(true);
});

test("bodies part by their length and width, also from one point, and nobody leaps", () => {
  const { game, play, stop: end } = startHeadless();
  stop = end;
  Object.assign(game, { __god: true });
  game.placePlayer(-60, 70);
  const toads = [0, 1, 2].map(() => game.newCreature("sapo_gigante", { pos: { x: -52, z: 78 } }));
  game.creatures.push(...toads);
  for (let i = 0; i < 60; i++) {
    const before = toads.map(({ pos }) => pos.clone());
    play(1 / 30, 1 / 30);
    for (const [n, { pos }] of toads.entries()) expect(pos.distanceTo(before[n]!)).toBeLessThan(0.8);
  }
  const [a, b, c] = toads.map(({ pos }) => pos);
  expect(Math.min(a!.distanceTo(b!), b!.distanceTo(c!), a!.distanceTo(c!))).toBeGreaterThan(1.1);
});
