/*
 * Drives the engine of the world events against an in-memory host, where a test sets the clock,
 * the players and the deaths by hand. `begin` builds host and engine together; `kill` marks the
 * living creatures dead and records who hurt them, and the next `at` moves the clock and ticks
 * once, so that the engine sees those deaths. The order matters: a wave must be killed before the
 * tick that should bring the following one. The last two tests need no host and call the share
 * draw and the honour ranking directly.
 */
import { expect, test } from "vitest";
import { EventCore, pickShares } from "./core";
import { honorEntry, honorRanking } from "./honor";
import { INVASION, RITUAL } from "./settings";
import type { EventHost, EventMessage, EventOptions, EventPlayer, SpawnOptions } from "./types";

const HERO: EventPlayer = { id: "me", x: 60, z: 20 };
const AWAY: EventPlayer = { id: "me", x: 1200, z: 0 };
const PRIEST: EventPlayer = { id: "me", x: RITUAL.altar.x, z: RITUAL.altar.z };

/** A host whose creatures die on request, all by the hand of "me". */
function begin(options: EventOptions = {}, players: EventPlayer[] = [HERO]) {
  const mobs = new Map<number, { type: string; options: SpawnOptions; alive: boolean; hits: Map<string, number> }>();
  const said: EventMessage[] = [];
  const world = { now: 0, players };
  const host: EventHost = {
    now: () => world.now,
    spawn(type, _x, _z, given) {
      // Ids count up from 1, because the size is read after the insertion. The dead stay in the
      // map until `remove`, so their damage can still be asked for.
      mobs.set(mobs.size + 1, { type, options: given, alive: true, hits: new Map() });
      return mobs.size;
    },
    alive: (id) => !!mobs.get(Number(id))?.alive,
    remove: (id) => void mobs.delete(Number(id)),
    // The camp lies about 171 m from HERO, far beyond `INVASION.near`, so he earns nothing by
    // standing near.
    pos: () => INVASION.camp,
    hits: (id) => mobs.get(Number(id))?.hits ?? null,
    players: () => world.players,
    emit: (message) => void said.push(message),
  };
  // A fixed draw of 0.1 lies below the reward's chance of 0.25, which is why winners get the map.
  // A test's own `rnd` would replace it.
  const core = new EventCore(host, { rnd: () => 0.1, ...options });
  const living = () => [...mobs.values()].filter(({ alive }) => alive);
  return {
    core,
    said,
    world,
    living,
    types: () => living().map(({ type }) => type),
    kill(by: Record<string, number> = { me: 50 }) {
      for (const mob of living()) Object.assign(mob, { alive: false, hits: new Map(Object.entries(by)) });
    },
    at(now: number) {
      world.now = now;
      core.tick();
      return core.inv.st;
    },
  };
}

test("three waves march on the town, and whoever beats them is paid", () => {
  const { core, said, living, kill, at } = begin({ firstIn: 600 });
  // With the start at 600 and a warning of 300 s, the drums begin at exactly 300.
  expect([at(299), at(300), at(599), at(600)]).toEqual(["idle", "warn", "warn", "on"]);
  expect(living()).toHaveLength(10);
  kill();
  at(700);
  expect(living().map(({ type }) => type)).toEqual(Array(8).fill("orc"));
  kill();
  at(800);
  expect(living().at(-1)).toMatchObject({ type: "grul", options: { hpMult: 1.5, ev: "inv" } });
  kill({ me: 5, ally: 5 });
  expect(at(900)).toBe("idle");
  const items = [{ id: "mapa_3", qty: 1 }];
  expect(said.at(-1)).toMatchObject({
    win: true,
    rewards: ["me", "ally"].map((to) => ({ to, gold: 300, fame: 100, karma: 50, items })),
  });
  // The next invasion counts from the end of this one: 900 + 7200 = 8100.
  expect([core.priceMult(), core.inv.next]).toEqual([1, 900 + INVASION.every]);
});

test("a last kill in the moment when the time runs out comes too late, and raises the prices", () => {
  const { core, kill, at, said, living } = begin({ firstIn: 300 });
  at(0);
  at(300);
  for (const now of [400, 500]) {
    kill();
    at(now);
  }
  kill();
  // 300 + 900 = 1200 is already too late: the limit wins over a third wave that lies dead at the
  // same tick.
  at(300 + INVASION.limit);
  expect([said.at(-1), living()]).toMatchObject([{ t: "evend", win: false, rewards: [] }, []]);
  // The penalty's end is exclusive: at 1200 + 1800 = 3000 the factor is 1 again.
  expect([core.priceMult(), core.priceMult(1200 + INVASION.penalty.dur)]).toEqual([1.1, 1]);
});

test("nobody in the valley: no drums, and no invasion after them", () => {
  const { core, world, at, said } = begin({ firstIn: 300 }, [AWAY]);
  // With nobody near, the start slips by `retry` from 300 to 360, so the warning becomes due at
  // 60.
  expect([at(0), core.inv.next]).toEqual(["idle", 360]);
  world.players = [HERO];
  expect(at(60)).toBe("warn");
  // A dead player counts as nobody, even where a living one would keep the invasion going.
  world.players = [{ ...HERO, alive: false }];
  expect([at(360), said.at(-1)?.t, core.inv.next]).toEqual(["idle", "evcancel", 360 + INVASION.every]);
});

test("the timers of a stored engine go on, each within its period", () => {
  const { core, world } = begin();
  core.load({ invIn: 100, penIn: 99_999, ritCd: -5 });
  // Too long a timer is cut to its period, and a negative one becomes 0.
  expect(core.save()).toEqual({ invIn: 100, penIn: INVASION.penalty.dur, ritCd: 0 });
  world.now = 50;
  // This engine's clock starts at 0 again, so the equal timers show that spans are saved, not host
  // times.
  const later = begin();
  later.core.load(core.save());
  expect(later.core.save()).toEqual({ invIn: 50, penIn: INVASION.penalty.dur - 50, ritCd: 0 });
  core.load({ invIn: Number.NaN });
  // NaN leaves the running timer alone: 100 s less the 50 that passed.
  expect(core.save().invIn).toBe(50);
});

test.each([
  [1, 1],
  [2, 1.5],
  [5, 3],
  [9, 3],
])("for %i at the altar the champion has %f times his health", (count, hpMult) => {
  const players = Array.from({ length: count }, (_, id) => ({ ...PRIEST, id }));
  const { core, living, kill, at } = begin({}, players);
  expect(core.startRitual(players[0])).toEqual({ ok: true });
  // Three waves come before the champion, so three rounds of kill and tick bring him. Two players
  // give 1 + 0.5 = 1.5; nine count as five, 1 + 4 × 0.5 = 3.
  for (const now of [1, 2, 3]) {
    kill();
    at(now);
  }
  expect(living()).toMatchObject([{ type: RITUAL.champion, options: { hpMult } }]);
});

test("a ritual pays by shares, rests an hour, and fails when everybody leaves", () => {
  const { core, world, said, kill, at, living } = begin({}, [PRIEST]);
  expect(core.startRitual(HERO)).toEqual({ err: "Aproxime-se do altar." });
  core.startRitual(PRIEST);
  expect(core.startRitual(PRIEST)).toEqual({ err: "O ritual já está acontecendo." });
  for (const now of [1, 2, 3]) {
    kill({ me: 10, passer: 1 });
    at(now);
  }
  kill({ me: 95, passer: 5 });
  at(4);
  const end = said.at(-1);
  expect(end).toMatchObject({ t: "evend", k: "rit", win: true, champs: ["me", "passer"] });
  // Narrows the union for the compiler, since `toMatchObject` does not, so that `loot` can be read
  // below.
  if (end?.t !== "evend" || end.k !== "rit") throw new Error("no end");
  expect(end.loot.map(({ to, items }) => [to, items[0]?.id.split("_")[0]])).toEqual([
    ...Array(3).fill(["me", "poder"]),
    ["me", "amago"],
  ]);
  expect(core.startRitual(PRIEST)).toEqual({ err: "O altar ainda está adormecido (60 min)." });
  // The rest runs from the start at 0, not from the win at 4, and is over at exactly `cd`.
  expect(core.startRitual(PRIEST, RITUAL.cd)).toEqual({ ok: true });
  world.players = [HERO];
  // Exactly `abandon` seconds without anybody near are still allowed; one more ends the ritual and
  // clears its creatures.
  at(RITUAL.cd + RITUAL.abandon);
  expect(core.rit.st).toBe("on");
  at(RITUAL.cd + RITUAL.abandon + 1);
  expect([core.rit.st, living()]).toEqual(["idle", []]);
});

test("shares are drawn by damage, and a small one draws nothing", () => {
  const draws = [0.1, 0.9, 0.999];
  const pick = (dmg: Record<string, number>) => {
    let i = 0;
    return pickShares(new Map(Object.entries(dmg)), 3, 0.1, () => draws[i++]!);
  };
  // b's 5 % is below the minimum of 0.1 and drops out; otherwise the draw of 0.999 would fall to
  // b, as a would reach only to 0.95.
  expect(pick({ a: 95, b: 5 })).toEqual(["a", "a", "a"]);
  expect(pick({ a: 50, b: 50 })).toEqual(["a", "b", "b"]);
  expect([pick({}), pick({ a: 0 })]).toEqual([[], []]);
});

test("the honour board ranks who has done something, and a bad name counts", () => {
  const entry = (name: string, fame: number, karma: number) =>
    honorEntry({ name, fame, karma, skills: { espadas: 100, magia: 99.9 } });
  // Equal fame is ordered by name. The nameless entry has no fame or karma but still counts among
  // the `gms`, for its one skill at 100; 99.9 is not enough.
  const lists = honorRanking([entry("Zé", 5, -20), entry("Ana", 5, 0), entry("", 0, 0)]);
  expect(lists.fame).toEqual([
    { name: "Ana", v: 5 },
    { name: "Zé", v: 5 },
  ]);
  expect([lists.karma, lists.gms.length, lists.champs]).toEqual([[{ name: "Zé", v: -20 }], 3, []]);
});
