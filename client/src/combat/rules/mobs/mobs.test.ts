import { expect, test } from "vitest";
import { groundDist } from "../../../base/distance";
import { makeRng } from "../../../base/random";
import { MONSTERS } from "../../../data/index";
import type { SpawnZone } from "../../../world/types";
import type { MobPlayer, MobWorldOptions } from "./types";
import { MobWorld } from "./world";

const at = (id: number, x: number, z = 0, more: Partial<MobPlayer> = {}): MobPlayer => ({ id, x, z, ...more });

/** A world of one creature at (0, 0), with a clock that ticks along. */
function den(type: string, zone: Partial<SpawnZone> = {}, options: MobWorldOptions = {}) {
  const clock = { t: 1 };
  const world = new MobWorld([{ type, x: 0, z: 0, r: 0, count: 1, ...zone }], {
    rnd: makeRng(4),
    now: () => clock.t,
    ...options,
  });
  const mob = [...world.mobs.values()][0]!;
  return {
    world,
    mob,
    clock,
    run(seconds: number, ...players: MobPlayer[]) {
      for (let i = 0; i < Math.round(seconds * 10); i++) {
        clock.t += 0.1;
        world.tick(0.1, players);
      }
    },
  };
}

test("a hit is believed as far as it can be true", () => {
  const { world, mob, clock } = den("urso_pardo");
  const hero = at(1, 2);
  const hit = (dmg: unknown, kind = "melee", who = hero) => world.damage(mob.id, who, dmg as number, kind);
  expect(hit(20, "melee", at(2, 30))).toEqual({ err: "longe demais" });
  expect(hit(20, "melee", at(2, Number.NaN))).toEqual({ err: "longe demais" });
  for (const nothing of [0, -5, Number.NaN, "9", undefined]) expect(hit(nothing)).toEqual({ err: "dano inválido" });
  mob.hp = 100_000;
  expect(hit(999)).toEqual({ ok: true, dmg: 180 });
  expect(hit(999, "aoe")).toEqual({ ok: true, dmg: 120 });
  for (let i = 0; i < 5; i++) hit(1);
  expect(hit(1)).toEqual({ err: "rápido demais" });
  expect(hit(1, "aoe")).toMatchObject({ ok: true });
  clock.t += 1;
  expect(hit(1)).toMatchObject({ ok: true });
  expect([mob.st, mob.tgt, mob.hits.get(1)]).toEqual(["chase", 1, 100_000 - mob.hp]);
});

test("effects of a hit have their limits, and immunity refuses them", () => {
  const { world, mob } = den("urso_pardo");
  const fx = (effects: object) => world.applyFx(mob, { id: 1 }, effects);
  fx({ bleed: { t: 600, dps: 1e9 }, poison: { t: "x", dps: null }, disarm: 20, mortal: 99, stun: 9, para: 9 });
  expect(mob.status).toMatchObject({ bleed: { t: 10, dps: 15, src: 1 }, poison: { t: 0, dps: 1 } });
  expect(mob.status).toMatchObject({ disarm: 6, mortal: 8, stun: 3, para: 3 });
  mob.status = { paraImm: 1, stunImm: 1 };
  fx({ para: 3, stun: 3 });
  expect(mob.status).toEqual({ paraImm: 1, stunImm: 1 });
});

test("bleeding kills in the name of who struck, and his party alone may loot at first", () => {
  const { world, mob, run, clock } = den("urso_pardo");
  world.applyFx(mob, { id: 7, party: 3 }, { bleed: { t: 6, dps: 9 } });
  mob.hp = 18;
  run(2);
  expect(world.drain().map((event) => event.t)).toEqual(["mdot", "mdot", "mdead"]);
  const corpse = [...world.corpses.values()][0]!;
  expect(world.view(at(8, 0, 0, { party: 3 })).corpses[0]).toMatchObject({ mine: true, sk: false, mob: mob.id });
  expect(world.loot(corpse.id, at(9, 1))).toEqual({ err: "Esse saque ainda pertence a quem matou." });
  expect(world.skin(corpse.id, at(7, 1))).toMatchObject({ ok: true });
  expect(world.loot(corpse.id, at(7, 1), "__proto__")).toMatchObject({ err: expect.any(String) });
  clock.t += 121;
  expect(world.loot(corpse.id, at(9, 1))).toMatchObject({ gone: true });
  expect([world.corpses.size, mob.corpse]).toEqual([0, null]);
});

test("the dead come back in their time, unseen, once their body is gone", () => {
  const { world, mob, run, clock } = den("lobo", { respawn: 600 });
  world.kill(mob, { id: 1 });
  run(2);
  clock.t += 598;
  world.tick(0.1, []);
  expect(mob.st).toBe("dead");
  clock.t += 3;
  world.tick(0.1, [at(1, 20)]);
  expect(mob.st).toBe("dead");
  world.tick(0.1, [at(1, 30)]);
  expect([mob.st, mob.hp, world.drain().at(-1)]).toEqual(["idle", MONSTERS.lobo.hp, { t: "mspawn", id: mob.id }]);
});

test("a boss opens one chest; a creature of an event lies as long as its corpse", () => {
  const { world, mob, run } = den("grakk", {}, { chests: { grakk: { x: 5, z: 5 } } });
  world.kill(mob, { id: 1 });
  mob.st = "idle";
  world.kill(mob, { id: 1 });
  expect(world.drain().filter((event) => event.t === "mchest")).toHaveLength(1);
  const orc = world.spawnEvent("orc", 50, 0, { ev: "inv", hpMult: 1.5, march: [{ x: 90, z: 0 }] })!;
  const entry = () => world.view(at(1, 50)).mobs.find(({ id }) => id === orc);
  expect(entry()).toMatchObject({ ev: "inv", mh: MONSTERS.orc.hp * 1.5 });
  run(5);
  expect(world.mobs.get(orc)!.hx).toBeGreaterThan(55);
  world.kill(world.mobs.get(orc)!, { id: 1 });
  run(9);
  expect(entry()).toMatchObject({ st: "d" });
  world.corpses.clear();
  world.mobs.get(orc)!.corpse = null;
  run(1);
  expect(world.mobs.has(orc)).toBe(false);
});

test("a pack hunts, spreads round its prey, loses who hides, and goes home healed", () => {
  const { world, run } = den("lobo", { count: 5, r: 2 });
  const wolves = [...world.mobs.values()];
  const hero = at(1, 10);
  run(8, hero);
  expect(wolves.map((wolf) => wolf.st)).toEqual(Array(5).fill("chase"));
  expect(world.drain().some((event) => event.t === "mstrike" && event.to === 1)).toBe(true);
  const gaps = wolves.flatMap((a, i) => wolves.slice(i + 1).map((b) => groundDist(a, b)));
  expect(Math.min(...gaps)).toBeGreaterThan(0.5);
  hero.hidden = true;
  run(0.1, hero);
  expect(wolves[0]?.st).toBe("search");
  wolves[0]!.hp = 1;
  run(12, hero);
  expect([wolves[0]?.st, wolves[0]?.hp]).toEqual(["idle", wolves[0]?.mhp]);
});

test("cliffs, water and the town stop a hunter, and nobody hunts in town", () => {
  const town = { x: 30, z: 0, r: 10 };
  const { mob, run } = den("lobo", {}, { town, heightAt: (x) => (x > 12 ? 50 : 0), maxClimb: 0.9 });
  run(2, at(1, 31));
  expect(mob.tgt).toBeNull();
  run(2, at(1, 11));
  expect(mob.tgt).toBe(1);
  run(3, at(1, 18));
  expect(mob.x).toBeLessThan(12.5);
});

test("who cannot get home over water is set down there, once nobody looks", () => {
  const { mob, run } = den("lobo", {}, { walk: (x) => Math.abs(x - 5) > 0.5 });
  Object.assign(mob, { x: 10, st: "return" });
  run(30, at(1, 30));
  expect([mob.st, mob.x > 5]).toEqual(["return", true]);
  run(1, at(1, 45));
  expect([mob.st, mob.x, mob.z]).toEqual(["idle", 0, 0]);
});
