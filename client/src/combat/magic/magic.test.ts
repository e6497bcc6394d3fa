/*
 * Tests spells from the cast to the harm in a headless game. Each test gets a fresh scene with a
 * mage who knows every spell, and Math.random is replaced so that outcomes are fixed. Tests either
 * step the clock with play and look at health and messages, or call applySpell to skip the
 * casting. Several put obstacles into the world's grid or swap functions on the game to record
 * what would be drawn or sent.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { SPELLS } from "../../data/index";
import { newCharacter } from "../../game/rules/creation";
import { startHeadless } from "../../start/headless/start-headless";
import { CRYPT_POINTS, cryptDoorPoints, cryptWalkable } from "../../world/terrain/dungeons/crypt";
import { REGIONS } from "../../world/terrain/frames";
import { heightAt } from "../../world/terrain/space";
import type { Creature } from "../types";

let scene: ReturnType<typeof startHeadless>;
/**
 * Kept from before the first test, since beforeEach overwrites Math.random and afterEach has to
 * put the real one back.
 */
const { random } = Math;

beforeEach(() => {
  scene = startHeadless({ state: newCharacter("Ana", "#2f6fd6", "#cfa386", "mago"), areas: ["dungeon"] });
  const { game } = scene;
  game.pos.set(-40, 1, 60);
  game.state.skills["magia"] = 120;
  game.state.spells = Object.keys(SPELLS);
  game.state.mana = 60;
  // Zero passes every roll of the form random < chance as long as the chance is above zero. Tests
  // that need another outcome set their own value.
  Math.random = () => 0;
});
afterEach(() => {
  Math.random = random;
  scene.stop();
});

/**
 * Places the creature straight along +z from where beforeEach puts the player, so distance is the
 * true gap on the ground.
 */
const spawn = (type: string, distance: number): Creature => {
  const creature = scene.game.newCreature(type, { pos: { x: -40, z: 60 + distance } });
  scene.game.creatures.push(creature);
  return creature;
};

test("a spell ends in nothing when its reagents were thrown away on the way", () => {
  const { game, hud, play } = scene;
  const { mana } = game.state;
  const wolf = spawn("lobo", 6);
  // Paralysed for longer than the 1.2 seconds played, so the wolf does not interfere with the
  // cast.
  wolf.status.para = 9;
  game.castSpell("seta_magica");
  play(0.2);
  // Taken away in the middle of the cast, after it was allowed to begin.
  game.removeItem("cinza_sulfurosa", 999);
  play(1);
  expect(hud.lines.at(-1)).toBe("O feitiço falhou.");
  expect([wolf.hp, game.cast]).toEqual([wolf.maxHp, null]);
  // The mana is gone although the spell failed.
  expect(game.state.mana).toBeLessThan(mana);
});

test("the figures that a spell shows are what it does", () => {
  const { game } = scene;
  game.state.skills["avaliar"] = 100;
  for (const id of ["coluna_de_fogo", "terremoto", "curar"]) {
    const spell = SPELLS[id]!;
    // Luck 0 and 1 give the two ends of each random range, which must equal the two figures that
    // spellRange shows.
    const done = [0, 1].map((luck) => {
      const bear = spawn("urso_pardo", 3);
      // Plenty of health keeps the blow from being cut off at death, and zero resist and armor
      // leave the damage unreduced.
      Object.assign(bear, { hp: 1000, maxHp: 1000, def: { ...bear.def, level: 50, resist: 0, armor: 0 } });
      game.state.hp = 1;
      Math.random = () => luck;
      game.applySpell(id, spell.kind === "heal" ? game.me : bear);
      // Waits at most 60 * 0.05 = 3 seconds, and stops as soon as the bear or the player shows a
      // change.
      for (let t = 0; t < 60 && bear.hp === 1000 && game.state.hp === 1; t++) scene.play(0.05);
      // Removes this bear, or the next round's area spell would find it as well.
      game.creatures.length = 0;
      return spell.kind === "heal" ? Math.round(game.state.hp - 1) : 1000 - bear.hp;
    });
    expect([id, ...done]).toEqual([id, ...game.spellRange(spell)!]);
  }
  expect(game.spellRange(SPELLS.teleporte)).toBeNull();
});

test("a spell on a creature of the server reaches it with its state", () => {
  const { game } = scene;
  const sent: { t: string; fx?: unknown }[] = [];
  game.net = { connected: true, id: 1, send: (message) => void sent.push(message as { t: string }) };
  const bear = spawn("urso_pardo", 6);
  bear.net = 77;
  // High enough to miss the resist roll, so that both curses take hold.
  Math.random = () => 0.999;
  game.applySpell("paralisar", bear);
  game.applySpell("envenenar", bear);
  const hits = sent.filter(({ t }) => t === "matk");
  // The poison's 9 comes from 3 + 120 / 20, with magia at 120 from beforeEach. Each curse sends
  // its own blow of 1.
  expect(hits).toMatchObject([
    { id: 77, dmg: 1, k: "spell", fx: { para: expect.any(Number) } },
    { id: 77, dmg: 1, k: "spell", fx: { poison: { t: 12, dps: 9 } } },
  ]);
});

test("nobody leaps into the rock, nor through a closed door", () => {
  const { game, world } = scene;
  const { entry } = CRYPT_POINTS;
  const leap = (x: number, z: number, yaw: number) => {
    game.pos.set(x, 0, z);
    game.rotY = yaw;
    game.applySpell("teleporte", game.me);
    // Hands back the live position, so read it before leaping again.
    return game.pos;
  };
  // Angles in radians, spread over nearly a full turn.
  for (const yaw of [0, 1, 2, 3, 4, 5, 6]) {
    const { x, z } = leap(entry.x, entry.z, yaw);
    expect([yaw, cryptWalkable(x, z)]).toEqual([yaw, true]);
  }
  const door = cryptDoorPoints()[0]!;
  const closed = world.grid.add(door.x, door.z, 2, "door");
  // A yaw of half pi faces +x, and the door is 6 ahead, within reach of a leap of 10. Only the
  // closed door can hold the player back.
  expect(leap(door.x - 6, door.z, Math.PI / 2).x).toBeLessThan(door.x - 2);
  closed.on = false;
  expect(leap(door.x - 6, door.z, Math.PI / 2).x).toBeGreaterThan(door.x);
});

test("no leap leads over a land's rim, however often one tries", () => {
  const { game } = scene;
  // Puts the real terrain under the scene, as the rule about rims works on heights.
  game.world.heightAt = heightAt;
  const { cx, half } = REGIONS.brenhas!;
  for (const z of [-150, -40, 70, 180]) {
    game.placePlayer(cx + 0.75 * half, z);
    for (let i = 0; i < 60; i++) {
      // Cycles through three headings, one radian to either side of +x and straight along it. All
      // of them lead toward the rim, so slanting tries are covered too.
      game.rotY = Math.PI / 2 + (i % 3) - 1;
      game.applySpell("teleporte", game.me);
    }
    expect(game.pos.x - cx).toBeLessThan(half - 8);
  }
  game.placePlayer(-190, 100);
  game.rotY = -Math.PI / 2;
  for (let i = 0; i < 20; i++) game.applySpell("teleporte", game.me);
  expect(game.pos.x).toBeGreaterThanOrEqual(-212);
});

test("a leap ends before a boulder or behind it, never inside", () => {
  const { game, world } = scene;
  game.placePlayer(-40, 60);
  game.rotY = 0;
  // Copies the numbers before the leap, since game.pos itself moves.
  const { x, z } = game.pos;
  const boulder = world.grid.add(x, z + 10, 1.1, "rock");
  game.applySpell("teleporte", game.me);
  // Switched off before the check, so a failing test does not leave it standing in the grid.
  boulder.on = false;
  expect(game.pos.z - z).toBeCloseTo(8);
});

test("ids that no table knows do nothing", () => {
  const { game } = scene;
  const before = JSON.stringify(game.state);
  // "constructor" and "toString" exist on every plain object through its prototype, so a careless
  // lookup would find something for them.
  for (const id of ["constructor", "", "toString"]) {
    game.castSpell(id);
    game.applySpell(id, game.me);
    expect([game.resolveInstant(id), game.spellState(id).ok, game.castChance(id)]).toEqual([false, false, 0]);
  }
  for (const index of [-1, 999, 0.5]) {
    game.learnScroll(index);
    game.castScroll(index);
  }
  // The whole state is compared as text, so any spent mana, item or learned spell would show.
  expect(JSON.stringify(game.state)).toBe(before);
});

test("all on one point: a blow, a spell and a slam stay finite", () => {
  const { game, play } = scene;
  const grul = spawn("grul", 0);
  // With no distance between the two, any direction divided by its length would be 0 / 0, and the
  // NaN would spread into positions and health.
  grul.pos.copy(game.pos);
  grul.bossSlam();
  game.target = grul;
  game.applySpell("bola_de_fogo", grul);
  game.state.equip.weapon = { id: "espada_larga" };
  for (const id of ["investida", "corte_cruzado", "estocada", "impacto", "redemoinho"]) {
    game.state.mana = 60;
    game.resolveInstant(id);
    play(0.6);
  }
  const { pos, hp, rotY } = grul;
  for (const n of [pos.x, pos.z, hp, rotY, game.pos.x, game.pos.z, game.rotY, game.state.hp])
    expect(Number.isFinite(n)).toBe(true);
});

test("other players' spells are drawn where they strike, and by what their caster rides", () => {
  const { game } = scene;
  const seen: number[][] = [];
  game.fx.lightning = (x, _, z) => void seen.push([x, z]);
  game.fx.projectile = ({ from }) => void seen.push([from.y - heightAt(from.x, from.z)]) as never;
  // The player rides while the caster is on foot. The shot must start at the caster's 1.7 and not
  // at a rider's 2.6, which the last check tells apart with its limit of 2.
  game.mount = {} as never;
  game.camShake = 0;
  const caster = { rotY: 0, mount: null, anim: {} } as never;
  for (const id of ["corrente_relampagos", "terremoto", "seta_magica"])
    game.remoteSpellFx(caster, SPELLS[id]!, { x: -40, z: 60, tx: -30, tz: 60 });
  game.mount = null;
  // Two records, one bolt and one shot: the quake draws neither, and as a replay it leaves the
  // camera still. The bolt falls on the target point although no enemy stands there.
  expect([seen.length, seen[0], game.camShake]).toEqual([2, [-30, 60], 0]);
  expect(seen[1]?.[0]).toBeLessThan(2);
});
