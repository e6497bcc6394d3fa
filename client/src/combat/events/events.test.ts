import { afterEach, expect, test } from "vitest";
import { BAG_SLOTS } from "../../data/index";
import { startHeadless } from "../../start/headless/start-headless";
import { EventCore } from "../rules/events/core";
import { RITUAL } from "../rules/events/settings";
import type { EventOptions } from "../rules/events/types";

/** The world events in a game without a page. */

let running: ReturnType<typeof startHeadless> | undefined;
afterEach(() => running?.stop());

function begin(options: EventOptions = {}) {
  running = startHeadless();
  const { game, hud, play } = running;
  game.__god = true;
  game.events.local = new EventCore(game.events.adapter(), { rnd: () => 0.1, ...options });
  const attackers = () => game.creatures.filter((creature) => creature.ev && creature.alive);
  return {
    game,
    hud,
    play,
    attackers,
    killAll() {
      for (const creature of attackers()) creature.die(game.me);
      play(0.1);
    },
    at(clock: number) {
      game.clock = clock;
      play(0.1);
    },
    heard: (text: string) => hud.lines.some((line) => line.includes(text)),
  };
}

test("a horde marches on the town, is beaten, pays, and leaves nothing behind but its bodies", () => {
  const { game, at, killAll, attackers, heard, play } = begin({ firstIn: 600 });
  game.placePlayer(60, 20);
  at(300);
  expect(heard("Tambores no Acampamento Orc")).toBe(true);
  at(600);
  const [first] = attackers();
  const { x } = first!.pos;
  play(5);
  expect([attackers().length, first!.pos.x < x - 4]).toEqual([10, true]);
  const { gold } = game.state;
  killAll();
  killAll();
  expect(attackers().at(-1)?.maxHp).toBe(900);
  killAll();
  expect([game.state.gold - gold, game.countItem("mapa_3"), game.events.honor().bosses]).toEqual([300, 1, 1]);
  expect([heard("A horda foi rechaçada"), heard("Recompensa (defesa da vila)")]).toEqual([true, true]);
  expect(game.creatures.some((creature) => creature.ev)).toBe(true);
  for (const corpse of [...game.corpses]) game.removeCorpse(corpse);
  play(7);
  expect(game.creatures.some((creature) => creature.ev)).toBe(false);
});

test("a lost invasion makes the town dear for half an hour, also after a reload", () => {
  const { game, at, attackers } = begin({ firstIn: 300 });
  at(0);
  at(301);
  at(301 + 901);
  expect([attackers(), game.events.priceMult(), game.state.ev?.penIn]).toEqual([[], 1.1, 1800]);
  const stored = structuredClone(game.state);
  running?.stop();
  running = startHeadless({ state: stored });
  expect(running.game.events.priceMult()).toBe(1.1);
  running.game.clock += 1801;
  expect(running.game.events.priceMult()).toBe(1);
});

test("another character brings timers of his own, and leaves the horde behind", () => {
  const { game, at, attackers } = begin({ firstIn: 300 });
  const other = structuredClone({ ...game.state, ev: { invIn: 900, penIn: 60, ritCd: 0 } });
  at(0);
  at(301);
  game.loadState(other);
  expect([attackers(), game.events.view()?.inv.st, game.events.priceMult()]).toEqual([[], "idle", 1.1]);
  at(400);
  expect([game.state.ev?.invIn, game.events.priceMult()]).toEqual([801, 1]);
  const { ev: _ev, ...fresh } = other;
  game.loadState(fresh as typeof other);
  at(401);
  expect(game.state.ev).toEqual({ invIn: 7199, penIn: 0, ritCd: 0 });
});

test("pearls leave the bag when the altar takes them, and only then", () => {
  const { game, heard } = begin();
  game.placePlayer(RITUAL.altar.x, RITUAL.altar.z);
  game.addItem("perola", 4);
  expect([game.events.offer(), heard("oferenda de 5 pérolas")]).toEqual([false, true]);
  game.addItem("perola", 6);
  expect([game.events.offer(), game.countItem("perola"), game.events.offer(), game.countItem("perola")]).toEqual([
    true,
    5,
    false,
    5,
  ]);
});

test("of a server's reward what makes sense is paid, and lists are shown letter by letter", () => {
  const { game } = begin();
  const { gold, fame } = game.state;
  const items = [{ id: "constructor" }, { id: "mapa_3", qty: -1 }, { id: "mapa_3", qty: "3" }, { id: "mapa_3" }, null];
  game.events.onEvent({ t: "evreward", gold: Number.NaN, fame: 7, items });
  expect([game.state.gold - gold, game.state.fame - fame, game.countItem("mapa_3")]).toEqual([0, 7, 1]);
  // A full bag loses none of it.
  while (game.state.inv.length < BAG_SLOTS) game.state.inv.push({ id: "adaga", qty: 1 });
  game.events.onEvent({ t: "evreward", items: [{ id: "mapa_3" }] });
  expect(game.countItem("mapa_3")).toBe(2);

  Object.assign(game, { net: { connected: true, id: 1, send() {} }, mobsDivivi: true });
  const many = Array.from({ length: 10_000 }, () => ({ name: "<b>", v: "x" }));
  game.events.onEvent({ t: "honor", lists: { fame: many, karma: 5 }, ago: "?" });
  const markup = game.events.htmlHonor();
  expect([markup.split("&lt;b&gt;").length - 1, markup.includes("<b>&"), markup.includes("<small>0</small>")]).toEqual([
    10,
    false,
    true,
  ]);
  game.events.onEvent({ t: "evstate", v: { inv: { penaltyIn: 600 } } });
  expect(game.events.priceMult()).toBe(1.1);
  game.clock += 601;
  expect(game.events.priceMult()).toBe(1);
});
