import { isRecord } from "../client/src/base/loose";
import { finite } from "../client/src/base/numbers";
import type { ItemStack } from "../client/src/data/types";
import { atMost } from "../client/src/net/rules/goods";
import { stack } from "../client/src/net/rules/messages";
import { riskAtPoint } from "../client/src/world/rules/law";
import { heroOf, playerOf } from "./lookups";
import { truth } from "./records";
import type { Handlers, Hero, Line } from "./types";
import type { GameServer } from "./world";

/** What players leave where they fall, and who takes it. */

const REACH = 4.5;
const SEEN = 120;
/** Longest that a body may lie, in milliseconds: a device's clock may be wrong. */
const LONGEST = 15 * 60_000;

const millis = (world: GameServer): number => world.now() * 1000;

const goodsOf = (list: unknown): ItemStack[] =>
  Array.isArray(list) ? list.flatMap((each) => stack.read(each) ?? []) : [];

/** A save tells of its character's body. A body is known by its end: what was taken here stays taken. */
export function heardBody(world: GameServer, line: Line, hero: Hero, state: { corpse?: unknown }): void {
  const { corpse } = state;
  const exp = isRecord(corpse) ? finite(corpse.exp, 0) : 0;
  const old = hero.body;
  if (!isRecord(corpse) || exp <= millis(world) || exp > millis(world) + LONGEST) {
    hero.body = null;
    world.fallen.delete(hero);
    return;
  }
  const items = goodsOf(corpse.items);
  const gold = Math.max(0, finite(corpse.gold, 0));
  if (old?.exp === exp) {
    old.items = atMost(old.items, items);
    old.gold = Math.min(old.gold, gold);
    return;
  }
  const x = finite(corpse.x, 0);
  const z = finite(corpse.z, 0);
  const innocent = line.player?.shown.n !== "g" && line.player?.shown.n !== "r";
  const sem = riskAtPoint(x, z) === "semlei";
  const id = world.data.next++;
  hero.body = { exp, id, x, z, rot: finite(corpse.rot, 0), items, gold, crim: innocent, sem };
  world.fallen.add(hero);
  tellOwner(world, hero);
}

/** The owner learns the number of his body. What others take from it he hears as results. */
export function tellOwner(world: GameServer, hero: Hero): void {
  const player = playerOf(world, hero);
  if (player && hero.body) world.tell(player, { t: "mycorpse", id: hero.body.id, exp: hero.body.exp });
}

export const bodyHandlers: Handlers = {
  ploot(world, line, { c, w }) {
    const { player } = line;
    const refuse = (err: string): void => world.say(line, { t: "ploot_err", err });
    const owner = [...world.fallen].find((hero) => hero.body?.id === c);
    const body = owner?.body;
    if (!player || player.mob.alive === false) return;
    if (!owner || !body) return refuse("Esse corpo não está mais aí.");
    if (!world.near(player, body, REACH)) return refuse("Longe demais do corpo.");
    let items: ItemStack[] = [];
    let gold = 0;
    if (w === "all" || w === "gold") {
      gold = body.gold;
      body.gold = 0;
      if (w === "all") items = body.items.splice(0);
    } else if (Number.isInteger(w) && body.items[Number(w)]) items = body.items.splice(Number(w), 1);
    else return refuse("Item não está mais no corpo.");
    const own = heroOf(line) === owner;
    const crime = body.crim && !body.sem && !own;
    // Wherever the owner's record has these goods by now, they leave it.
    const taken = { give: items, goldGive: gold };
    const rest = { items: [...body.items], gold: body.gold };
    world.hand(player, { t: "plooted", c, gold, items, crime, name: owner.name, rest, ...(own && taken) });
    if (!own) world.decide(owner, { t: "mycorpse", id: body.id, exp: body.exp, by: player.name, ...taken });
  },
};

export function tellBodies(world: GameServer): void {
  for (const hero of world.fallen) {
    if (hero.body && hero.body.exp > millis(world)) continue;
    hero.body = null;
    world.fallen.delete(hero);
  }
  for (const player of world.players.values()) {
    if (!player.line) continue;
    const l = [...world.fallen].flatMap((hero) => {
      const { body } = hero;
      if (!body || hero === heroOf(player) || !world.near(player, body, SEEN)) return [];
      if (!body.items.length && !body.gold) return [];
      const { id, x, z, rot, items, gold, crim, sem } = body;
      const { color, skin, look } = truth(hero);
      const looks = { nm: hero.name, cl: color, sk: skin, lk: look };
      return [{ id, x, z, r: rot, ...looks, items, gold, crim: crim ? 1 : 0, sem: sem ? 1 : 0 }];
    });
    const text = JSON.stringify(l);
    if (text === player.bodies || (!l.length && !player.bodies)) continue;
    player.bodies = text;
    player.line.write(`{"t":"pcorpses","l":${text}}`);
  }
}
