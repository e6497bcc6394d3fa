/*
 * Checks crafting, vendors and treasure maps in a headless game, through the game's own methods
 * and the lines they leave in the hud. Tests that need a game take it from `master`, which starts
 * one, sets skills and bag, and keeps it in `running` for the hook to stop. `running` holds a
 * single game, so tests that loop over cases stop each one before the next begins. Rolls are
 * passed in as a function: 0 unless a test asks for a failure or for real chance.
 */
import { afterEach, expect, test } from "vitest";
import { BAG_SLOTS, ITEMS, TREASURE } from "../../data/index";
import type { ItemStack } from "../../data/types";
import { startHeadless } from "../../start/headless/start-headless";
import { riskAtPoint } from "../../world/rules/law";
import { regionAt } from "../../world/terrain/frames";
import { heightAt } from "../../world/terrain/space";
import { treasureSpot } from "../rules/treasure";

let running: ReturnType<typeof startHeadless> | undefined;
afterEach(() => running?.stop());

/** A master of every craft with these goods, for whom all goes well. */
function master(inv: ItemStack[], random: () => number = () => 0) {
  running = startHeadless({ random });
  const { state } = running.game;
  for (const skill in state.skills) state.skills[skill] = 100;
  state.inv = inv;
  // Drops whatever the start has logged, so that `hud.lines` begins with the first line a test
  // causes.
  running.hud.lines.length = 0;
  return running;
}

const stack = (id: string, qty = 1): ItemStack => ({ id, qty });
const swords = (n: number): ItemStack[] => Array.from({ length: n }, () => stack("katana"));

test("a full bag refuses what would find no place, before anything is spent", () => {
  const cases: [recipe: string, more: ItemStack[], made: boolean][] = [
    ["r_adaga", [stack("lingote_ferro", 3)], true], // the ingots free their place
    ["r_adaga", [stack("lingote_ferro", 9)], false],
    ["r_tab", [stack("tora", 9), stack("tabua")], true], // joins a stack
    ["r_tab", [stack("tora", 9), stack("katana")], false],
  ];
  for (const [recipe, more, made] of cases) {
    // Swords fill the bag to exactly BAG_SLOTS. The dagger costs 3 ingots: a stack of 3 vanishes
    // and leaves its place, while 9 leave 6 behind and no place for the dagger.
    const inv = [...swords(BAG_SLOTS - more.length), ...more];
    // A string, because `master` puts this very array into the state: compared as an object, it
    // would be compared with itself.
    const before = JSON.stringify(inv);
    const { game, hud } = master(inv);
    expect([recipe, game.craft(recipe), hud.lines[0]?.includes("Mochila cheia!") ?? false]).toEqual([
      recipe,
      made,
      !made,
    ]);
    if (!made) expect(JSON.stringify(game.state.inv)).toBe(before);
    else expect(game.state.inv.length).toBeLessThanOrEqual(BAG_SLOTS);
    // The hook stops the last game once more, so `stop` has to bear a second call.
    running?.stop();
  }
});

test("the refusal names what no gathering would mend", () => {
  // Ingots enough, but no hammer and no iron: copper fails for the tool, iron for want of
  // material. The name "constructor" is inherited by plain objects, so a careless lookup would
  // find something under it.
  const copper = [stack("lingote_cobre", 9), stack("pergaminho_branco", 9), stack("cinza_sulfurosa", 9)];
  const cases: [recipe: string, material: string, line: string][] = [
    ["r_adaga", "cobre", "Material T2: precisa de martelo de ferreiro T2 ou melhor."],
    ["r_adaga", "ferro", "Materiais ou mana insuficientes."],
    ["i_bola_de_fogo", "ferro", "Você precisa ter essa magia no grimório."],
    ["nada", "ferro", "Materiais ou mana insuficientes."],
    ["constructor", "constructor", "Materiais ou mana insuficientes."],
  ];
  for (const [recipe, material, line] of cases) {
    // Copies of the stacks, so that `copper` stays a true measure even if crafting changes a stack
    // in place.
    const { game, hud } = master(copper.map((one) => ({ ...one })));
    expect([game.craft(recipe, material), hud.lines]).toEqual([false, [line]]);
    expect(game.state.inv).toEqual(copper);
    running?.stop();
  }
});

test("gear tells its maker and metal; of a strange material it is made as it is written", () => {
  const { game } = master([stack("lingote_cobre", 9), stack("martelo_ferreiro_2"), stack("lingote_ferro", 6)]);
  expect(game.craft("r_adaga", "cobre")).toBe(true);
  // Oak is no metal for a dagger: the iron is used instead, and the piece carries no `mat`.
  expect(game.craft("r_adaga", "carvalho")).toBe(true);
  expect(game.state.inv.filter(({ id }) => id === "adaga")).toEqual([
    { id: "adaga", qty: 1, by: "Aurora", exc: true, mat: "cobre" },
    { id: "adaga", qty: 1, by: "Aurora", exc: true },
  ]);
});

test("a failure takes half of the materials and trains all the same", () => {
  const { game } = master([stack("lingote_ferro", 7)], () => 0.99);
  const trained: unknown[] = [];
  game.gainSkill = (...what) => trained.push(what);
  expect(game.craft("r_adaga")).toBe(false);
  // Half of 3 ingots is rounded down to 1, so 7 become 6.
  expect([game.state.inv, trained]).toEqual([[stack("lingote_ferro", 6)], [["ferraria", 0]]]);
});

test("nothing moves for goods, stacks and vendors that do not exist", () => {
  const { game } = master([stack("couro", 3)]);
  // Gold enough, so that poverty cannot be what stops the purchase.
  game.state.gold = 1000;
  game.buy("nada", "tobias");
  game.buy("constructor", "tobias");
  for (const index of [-1, 99, 1.5]) game.sell(index, true, "tobias");
  expect([game.state.gold, game.state.inv]).toEqual([1000, [stack("couro", 3)]]);
});

test("treasure of every level lies where one can dig: in its land, lawless or wild, on firm ground", () => {
  for (const [level, { region }] of Object.entries(TREASURE)) {
    // Many spots for each level, so that a rare bad one has a chance to show.
    for (let i = 0; i < 200; i++) {
      const { x, z } = treasureSpot(region, heightAt);
      const deep = heightAt(x, z) <= -0.6;
      // A region of null stands for the valley, hence the null for an x outside the listed
      // regions. The level is in the list only to name the culprit when a case fails.
      expect([level, regionAt(x)?.key ?? null, deep, riskAtPoint(x, z) === "protegida"]).toEqual([
        level,
        region,
        false,
        false,
      ]);
    }
  }
});

test("a read map is dug up once: chest, guards, and no guards without their chest", () => {
  const { game, hud, play } = master([stack("mapa_1")], Math.random);
  // Even a master's chance is capped at 0.95, so reading may take several tries. The loop ends
  // with the first success: one more call would only tell the spot and log another last line.
  for (let i = 0; i < 60 && !game.state.inv[0]?.decoded; i++) game.decodeMap(0);
  const map = game.state.inv[0]!;
  expect(hud.lines.at(-1)).toBe("Você decifrou o mapa! O X está no Vale de Aurora e foi marcado no seu mapa.");
  expect(game.nearTreasure()).toBe(-1);
  game.placePlayer(map.x!, map.z!);
  game.spawnTreasure(game.nearTreasure());
  // The first call took the map out of the bag, so `nearTreasure` now gives −1 and nothing more is
  // dug up.
  game.spawnTreasure(game.nearTreasure());
  const chests = game.corpses.filter(({ type }) => type === "chest");
  expect([chests.length, chests[0]?.items.every(({ id }) => ITEMS[id]), game.state.inv.length]).toEqual([1, true, 0]);
  // Keeps the creatures themselves, since `treasureGuards` drops them once they are dismissed.
  const guards = game.treasureGuards.map(({ creature }) => creature);
  expect(guards.map(({ type, target }) => [type, target === game.me])).toEqual([
    ["esqueleto", true],
    ["esqueleto", true],
  ]);
  game.placePlayer(0, 0);
  play(1);
  game.removeCorpse(chests[0]!);
  // A guard in state "chase" outlives its chest; only when idle does the next tick send it away.
  for (const guard of guards) guard.state = "idle";
  play(0.1);
  expect(guards.some((guard) => game.creatures.includes(guard))).toBe(false);
});

test("a map marked as read but without a place counts as unread", () => {
  // With a usable place `decodeMap` would merely tell the spot; NaN has to send it on to draw a
  // new one.
  const { game } = master([{ ...stack("mapa_1"), decoded: true, x: Number.NaN, z: 4 }]);
  expect(game.nearTreasure()).toBe(-1);
  game.decodeMap(0);
  expect(Number.isFinite(game.state.inv[0]!.x)).toBe(true);
});
