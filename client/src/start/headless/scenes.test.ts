/*
 * Plays whole scenes through the headless game: walking, camera, animals, journeys between areas,
 * death and saving. Each scene sets the state or the input, lets time pass with `play` and then
 * reads the game, the recorded messages or the stored save. Saves live in storage that outlasts a
 * single game, which lets a scene reload what an earlier game wrote. Scenes that wait for a
 * crossing replace `setTimeout` and move it on by hand.
 */
import { afterEach, expect, test, vi } from "vitest";
import { newCharacter } from "../../game/rules/creation";
import { currentSaveKey, deleteSave, loadSave, setSaveSlot } from "../../game/rules/saves";
import type { CharacterState } from "../../game/types";
import { REGIONS } from "../../world/terrain/frames";
import { type HeadlessOptions, startHeadless } from "./start-headless";

/** Scenes of the running game, over flat ground. */

let running: ReturnType<typeof startHeadless> | undefined;
/**
 * Remembers the newest game so that the cleanup can stop it, even when an expectation has failed.
 */
const start = (options?: HeadlessOptions) => {
  running = startHeadless(options);
  return running;
};
afterEach(() => running?.stop());

const make = (template: string): CharacterState => newCharacter("Ana", "#2f6fd6", "#cfa386", template);

test("a game without a page walks over flat ground", () => {
  const { game, play } = start();
  game.input.jx = 1;
  play(1);
  expect(game.pos.x).toBeCloseTo(6.2, 1);
  expect(game.model.root.position.x).toBe(game.pos.x);
});

test("one walks round the well, but stands still in the corner of two walls", () => {
  const { game, world, play } = start();
  world.grid.add(0, 0, 1.8, "well");
  game.input.jz = -1;
  // The start is at z 6 and the well at 0, straight ahead. Getting past -5 shows that the player
  // slid round it.
  play(3, 1 / 60);
  expect(game.pos.z).toBeLessThan(-5);

  // The two circles reach 0.05 past the middle from either side, so they overlap and leave no gap.
  world.grid.add(-0.9, -20, 0.95, "wall");
  world.grid.add(0.9, -20, 0.95, "wall");
  game.placePlayer(0.2, -16);
  // The stick is still pushed towards the walls from the first half. One second brings the player
  // into the corner before measuring begins.
  play(1, 1 / 60);
  const { x, z } = game.pos;
  let moved = 0;
  for (let i = 0; i < 60; i++) {
    play(1 / 60, 1 / 60);
    // The greatest distance over all 60 frames is kept, because trembling to and fro would not
    // show in the last position alone.
    moved = Math.max(moved, Math.hypot(game.pos.x - x, game.pos.z - z));
  }
  expect([z > -20, moved < 0.01]).toEqual([true, true]);
});

test("the camera keeps its distance, but never enters the cliff behind the player", () => {
  // Level at 1 up to z 40, then rising 6 for each metre until it stays at 31 from z 45.
  const ground = (_x: number, z: number) => 1 + Math.min(30, Math.max(0, 6 * (z - 40)));
  const { game, play } = start({ ground });
  const { position } = game.camera;
  const distance = () => position.distanceTo(game.camTarget);
  play(0.1);
  expect([position.y - game.pos.y, position.z - game.pos.z]).toEqual([10, 7.75]);
  const usual = distance();
  // From z 38 the usual camera place would be z 45.75, where the ground is 31 high, far above the
  // camera's normal height. It has to move, yet keep its distance.
  game.placePlayer(0, 38);
  play(0.1);
  expect(position.y).toBeGreaterThan(ground(0, position.z) + 1);
  expect(distance()).toBeCloseTo(usual);
});

test("whose blade does not skin a wolf is told so once, and the emptied wolf is offered only with a better one", () => {
  const { game, hud, play } = start();
  // Two wolves die one after the other; the second shows that the message is not repeated.
  for (let i = 0; i < 2; i++) {
    const wolf = game.newCreature("lobo", { pos: { x: 1, z: 6 } });
    game.creatures.push(wolf);
    wolf.die(game.me);
    play(3);
  }
  expect(hud.lines.filter((line) => line.startsWith("O couro do "))).toHaveLength(1);
  const offered = () => game.findInteract()?.kind;
  // Both bodies still lie there, but neither is offered until better shears are in the bag.
  expect([game.corpses.length, offered()]).toEqual([2, undefined]);
  game.addItem("tesoura_5", 1);
  expect(offered()).toBe("corpse");
});

test("each ready-made character stands in the square with its kit, and the tamer's horse follows", () => {
  for (const template of ["guerreiro", "mago", "domador", "artesao", "arqueiro"]) {
    const { game, play } = start({ state: make(template) });
    expect([game.pos.x, game.pos.z, game.state.equip.chest?.id]).toEqual([0, 6, "gibao_couro"]);
    expect(game.pets.map((pet) => pet.type)).toEqual(template === "domador" ? ["cavalo"] : []);
    game.input.jx = 1;
    play(4);
    game.input.jx = 0;
    play(3);
    for (const pet of game.pets) expect(pet.pos.distanceTo(game.pos)).toBeLessThan(6);
  }
});

test("a horse walks behind its master at his pace, without stopping and going", () => {
  const { game, play } = start({ state: make("domador") });
  const [horse] = game.pets;
  // Full and half push: the horse has to match a slow walk as well as a fast one.
  for (const push of [1, 0.5]) {
    game.input.jx = push;
    play(3, 1 / 60);
    let halts = 0;
    for (let i = 0; i < 120; i++) {
      play(1 / 60, 1 / 60);
      // A missing horse counts as a halt too, so the test cannot pass without one.
      if (!horse?.anim.moving) halts++;
    }
    expect([push, halts, horse!.pos.distanceTo(game.pos) < 3.3]).toEqual([push, 0, true]);
  }
});

test("while an area is crossed everything stands still; then its creatures are there, and gone behind the player", async () => {
  // Only `setTimeout` is replaced. Promises still settle by themselves, and game time moves
  // through `play`.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const zone = { type: "lobo_cinzas", x: 900, z: 0, r: 10, count: 3, region: "ash" };
  const { game, hud, play } = start({ areas: ["ash"], zones: [zone] });
  // A running cooldown serves as a probe: it must still be 5 after three seconds played during the
  // crossing.
  game.potionCD = 5;
  // Not awaited yet, because the checks that follow look at the middle of the journey.
  const arrival = game.travel("ash");
  expect([game.crossing !== null, hud.covers]).toEqual([true, 1]);
  // A second request during a crossing gets the promise of the first, even though it names another
  // area.
  expect(game.travel("ice")).toBe(arrival);
  const { clock, state } = game;
  const { dayTime } = state;
  play(3);
  expect([game.clock, state.dayTime, game.potionCD, game.pos.x]).toEqual([clock, dayTime, 5, 0]);
  await vi.advanceTimersByTimeAsync(1100);
  expect([await arrival, game.pos.x, hud.covers, game.lastCross?.ok]).toEqual([true, 855, 0, true]);
  expect([game.creatures.filter((c) => c.zone).length, game.npcs.some((npc) => npc.area === "ash")]).toEqual([3, true]);
  // The timers stand still here, so the way back has to finish without waiting for a timeout.
  expect(await game.travel("vale")).toBe(true);
  expect([game.pos.z, game.creatures.some((c) => c.zone), game.npcs.some((npc) => npc.area === "ash")]).toEqual([
    191,
    false,
    false,
  ]);
  vi.useRealTimers();
});

test("every region says its name to whoever comes in", () => {
  const { game, hud, play } = start();
  // Collecting the keys lets one failure name all silent regions instead of stopping at the first.
  const silent: string[] = [];
  play(0.3);
  for (const { key, cx, cz } of Object.values(REGIONS)) {
    const banner = vi.spyOn(hud, "areaBanner");
    game.placePlayer(cx, cz);
    play(0.3);
    // A banner that was not called and one called with an empty name both count as silent.
    if (!banner.mock.lastCall?.[0]) silent.push(key);
    banner.mockRestore();
  }
  expect(silent).toEqual([]);
});

test("whoever stands where nothing can be built is brought to the valley's gate", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  // The record holds just a name and a place; the rest is filled in when the game is made. No area
  // can be built, so the crossing has to fail.
  const { game, hud, play } = start({ areas: [], state: { name: "Longe", pos: { x: 3000, z: 10 } } });
  play(0.05);
  await vi.advanceTimersByTimeAsync(1100);
  expect([game.pos.x, game.pos.z, game.crossing]).toEqual([0, 191, null]);
  expect(hud.lines).toContain("A travessia falhou. Tente de novo.");
  play(1);
  // After another second the last crossing is still the failed one to "ice"; no new attempt has
  // replaced it.
  expect(game.lastCross?.id).toBe("ice");
  vi.useRealTimers();
});

test("one falls once: neither poison nor a second blow, nor closing the page, changes that", () => {
  const { game, hud, sound, play } = start();
  game.status.poison = { t: 30, dps: 3 };
  // Damage that is not a number must leave health alone, since one subtraction would turn it into
  // NaN for good.
  game.damagePlayer(Number.NaN);
  expect(game.state.hp).toBe(game.maxHp);
  game.damagePlayer(999);
  // Between the blow and the ghost lies the fall: the player is no longer alive but not yet a
  // ghost.
  expect([game.state.hp, game.me.alive, game.state.ghost]).toEqual([0, false, false]);
  game.damagePlayer(5);
  game.useItem(game.state.inv.findIndex((entry) => entry.id === "pocao_vida"));
  expect(game.state.hp).toBe(0);
  play(0.5);
  // Ends the fall early, as closing the page would, so that the save already holds a ghost. The
  // three seconds played afterwards must not make him die again.
  game.finishFall();
  game.save();
  expect([game.state.ghost, loadSave()?.ghost]).toEqual([true, true]);
  play(3);
  expect([
    hud.toasts.filter((text) => text === "Você morreu!").length,
    sound.played.filter((s) => s === "death").length,
  ]).toEqual([1, 1]);
  game.resurrect();
  expect([game.me.alive, game.state.hp, game.status]).toEqual([true, Math.round(game.maxHp / 2), { buffs: [] }]);
});

test("a death in the red costs what is not blessed, and the body gives it back, even after a reload", () => {
  const first = start();
  first.game.state.gold = 100;
  first.game.addItem("lingote_ferro", 5);
  first.game.placePlayer(2020, 40);
  first.game.damagePlayer(999);
  // Gives the fall time to end, which leaves the body with the gold and the ingots.
  first.play(2);
  first.game.save();
  const saved = loadSave();
  expect([saved?.ghost, saved?.corpse?.gold, saved?.corpse?.items]).toEqual([
    true,
    100,
    [{ id: "lingote_ferro", qty: 5 }],
  ]);
  expect(saved?.equip.chest?.id).toBe("gibao_couro");

  const { game } = start({ state: saved });
  expect([game.state.ghost, game.corpses.length, game.state.gold]).toEqual([true, 1, 0]);
  game.resurrect();
  const corpse = game.corpses[0]!;
  // Body and save record share one array, so whatever is looted from the body also leaves the
  // record.
  expect(corpse.items).toBe(game.state.corpse?.items);
  game.takeLoot(corpse, "all");
  expect([game.countItem("lingote_ferro"), game.state.gold, game.corpses, game.state.corpse]).toEqual([
    5,
    100,
    [],
    undefined,
  ]);
});

test("another character takes the place of the old one, animals and body and all", () => {
  const { game, play } = start({ state: make("domador") });
  const [horse] = game.pets;
  game.status.poison = { t: 9, dps: 1 };
  // The old character is still falling and poisoned when the next one is loaded; neither may pass
  // to the newcomer.
  game.damagePlayer(999);
  const other = make("guerreiro");
  other.pets = [{ type: "lobo", name: "Bruma", hp: 9, command: "ficar" }];
  // The body expires a minute from now, so it is still valid when loaded.
  other.corpse = { x: 3, z: 3, rot: 0, gold: 0, items: [{ id: "tora", qty: 2 }], exp: Date.now() + 60_000 };
  game.loadState(other);
  expect(game.pets.map((pet) => [pet.name, pet.hp, pet.command])).toEqual([["Bruma", 9, "ficar"]]);
  expect([game.creatures.includes(horse!), horse?.gone, game.dyingT, game.status]).toEqual([
    false,
    true,
    0,
    { buffs: [] },
  ]);
  expect([game.corpses.length, game.corpses[0]?.mesh != null]).toEqual([1, true]);
  play(2);
  game.save();
  expect(loadSave()?.pets).toMatchObject([{ type: "lobo", name: "Bruma" }]);
  game.loadState(make("mago"));
  expect([game.corpses, game.pets]).toEqual([[], []]);
});

test("a deleted character stays deleted, and a full device is told about once", () => {
  const { game, hud, play } = start();
  expect(game.save()).toBe(true);
  deleteSave();
  // With the save deleted, the running game may not write it back. Choosing a slot again allows
  // saving.
  expect([game.save(), loadSave()]).toEqual([false, null]);
  setSaveSlot(0);
  expect(game.save()).toBe(true);
  vi.spyOn(localStorage, "setItem").mockImplementation(() => {
    throw new Error("full");
  });
  // Long enough for the game to try saving by itself while the storage refuses.
  play(31);
  vi.restoreAllMocks();
  expect(hud.lines.filter((line) => line === "Não foi possível salvar neste aparelho.")).toHaveLength(1);
  expect(currentSaveKey()).toBe("tessmar_save_v2");
});
