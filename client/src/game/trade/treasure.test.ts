/*
 * Follows a dug-up chest and its guards through travel, a new page and the loading of another
 * record. `dig` brings a fresh game to the point where a chest has been raised at `AT`; `stored`
 * copies its state through JSON, and `begin` starts another game from that copy, as a reloaded
 * page would. Since `begin` first stops the game before it, one runs at a time, though the state
 * of a stopped one can still be read.
 */
import { afterEach, expect, test } from "vitest";
import { startHeadless } from "../../start/headless/start-headless";
import { REGIONS } from "../../world/terrain/frames";
import type { Game } from "../game";

/** A treasure that was dug up stays one, wherever its finder goes meanwhile. */

let stop: (() => void) | undefined;
afterEach(() => stop?.());

const AT = { x: REGIONS.ash!.cx + 30, z: 10 };

function begin(state?: unknown) {
  stop?.();
  const running = startHeadless({ areas: ["ash"], state });
  stop = running.stop;
  running.game.world.areas!.instant = true;
  Object.assign(running.game, { __god: true });
  running.game.state.opts = {};
  return running;
}

/** Digs up a map of level 3 in the ash lands. */
async function dig() {
  const running = begin();
  const { game, play } = running;
  await game.travel("ash");
  // The map comes already read and with its place, so no roll is needed, and it is the whole bag,
  // hence index 0 below.
  game.state.inv = [{ id: "mapa_3", qty: 1, decoded: true, ...AT }];
  game.placePlayer(AT.x, AT.z);
  game.spawnTreasure(0);
  play(0.2);
  return running;
}

const chestOf = (game: Game) => game.corpses.find(({ type }) => type === "chest");
const guards = (game: Game) => game.treasureGuards.filter(({ creature }) => creature.alive);

/** What a page finds that was ended without a word. */
const stored = (game: Game): unknown => JSON.parse(JSON.stringify(game.state));

test("whoever guards a chest guards it still after a trip to another land, and no fallen one comes back", async () => {
  const { game, play } = await dig();
  guards(game)[0]!.creature.die(game.me);
  // The tick strikes the fallen guard's type from the chest's record, and only the types left
  // there are raised again on return.
  play(0.1);
  await game.travel("vale");
  play(1);
  expect(guards(game)).toEqual([]);
  await game.travel("ash");
  play(1);
  expect(guards(game).map(({ creature }) => creature.type)).toEqual(["draco_cinza", "lobo_cinzas"]);
  expect(guards(game).every(({ creature }) => game.creatures.includes(creature))).toBe(true);
});

test("a page that ends in the fight takes neither chest nor guards, and nothing is paid twice", async () => {
  const first = await dig();
  const { gold, items } = chestOf(first.game)!;
  // Taken as text before anything is looted, because the chest and the record share one list.
  const goods = JSON.stringify(items);
  guards(first.game)[0]!.creature.die(first.game.me);
  first.play(0.1);

  const second = begin(stored(first.game));
  second.play(0.5);
  const chest = chestOf(second.game)!;
  // Three guards rose and one fell, so two return.
  expect([chest.gold, JSON.stringify(chest.items), guards(second.game).length]).toEqual([gold, goods, 2]);
  const before = second.game.state.gold;
  second.game.takeLoot(chest, "gold");
  second.game.takeLoot(chest, 0);
  expect(second.game.state.gold).toBe(before + gold);

  const third = begin(stored(second.game));
  const rest = chestOf(third.game)!;
  // `items` still has its full length: the second game looted its own copy from the JSON.
  expect([rest.gold, rest.items.length]).toEqual([0, items.length - 1]);
  third.game.takeLoot(rest, "all");
  // An emptied chest is still set down again, with nothing in it, until its time is over.
  const emptied = chestOf(begin(stored(third.game)).game)!;
  expect([emptied.gold, emptied.items]).toEqual([0, []]);
});

test("another record of the character brings its own chests along", async () => {
  const { game, play } = await dig();
  // Copied before the gold is taken, so the record still holds a full chest while the world has a
  // looted one.
  const record = stored(game) as Game["state"];
  game.takeLoot(chestOf(game)!, "gold");
  game.loadState(record);
  play(0.2);
  // Exactly one chest with gold: the looted one was cleared, not left beside that of the record.
  expect(game.corpses.filter(({ type }) => type === "chest").map(({ gold }) => gold > 0)).toEqual([true]);
  expect(guards(game)).toHaveLength(3);
  expect(game.creatures.filter(({ type }) => type === "draco_cinza")).toHaveLength(1);
});
