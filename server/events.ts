import { isRecord, numberFrom } from "../client/src/base/loose";
import { EventCore } from "../client/src/combat/rules/events/core";
import { honorEntry, honorRanking } from "../client/src/combat/rules/events/honor";
import { RITUAL } from "../client/src/combat/rules/events/settings";
import type { EventMessage } from "../client/src/combat/rules/events/types";
import type { HonorRecord } from "../client/src/combat/rules/types";
import { MONSTERS } from "../client/src/data/index";
import type { CharacterState } from "../client/src/game/rules/types";
import { heroes, heroOf } from "./lookups";
import { clientBag, truth } from "./records";
import type { Handlers, Hero, Player } from "./types";
import type { GameServer } from "./world";

/** The invasion, the ritual and the honour board, for everybody at once. */

/** Metres from the altar within which its ritual is heard of. */
const ALTAR_HEARD = 300;
/** Seconds for which one reading of the honour lists serves. */
const LISTS_S = 60;

export function makeEvents(world: GameServer): EventCore {
  const mob = (id: unknown) => world.creatures.mobs.get(Number(id));
  return new EventCore(
    {
      now: world.now,
      spawn: (type, x, z, options) => world.creatures.spawnEvent(type, x, z, options) ?? -1,
      alive: (id) => (mob(id)?.st ?? "dead") !== "dead",
      remove: (id) => world.creatures.remove(Number(id)),
      pos: (id) => mob(id) ?? null,
      hits: (id) => mob(id)?.hits ?? null,
      players: () => [...world.players.values()].filter(({ line }) => line).map((player) => player.mob),
      emit: (message) => announce(world, message),
    },
    { rnd: world.rnd },
  );
}

function announce(world: GameServer, message: EventMessage): void {
  if (message.k === "rit") world.tellNear(RITUAL.altar, ALTAR_HEARD, message);
  else for (const player of world.players.values()) world.tell(player, message);
  if (message.t !== "evend") return;
  const pay = (to: string, reward: object, why: string): void => {
    const player = world.players.get(Number(to));
    if (player) world.hand(player, { t: "evreward", ...reward, why });
  };
  if (message.k === "inv") for (const { to, ...reward } of message.rewards) pay(to, reward, "defesa da vila");
  else {
    for (const { to, items } of message.loot) pay(to, { items }, "campeão");
    for (const to of message.champs) honour(world, world.players.get(Number(to)), "champs");
  }
}

/** One more deed for the honour board. The client's next save brings it into the record. */
function honour(world: GameServer, player: Player | undefined, deed: keyof HonorRecord): void {
  const hero = player && heroOf(player);
  if (!hero) return;
  const now = honourOf(world, hero);
  now[deed]++;
  world.honours.set(hero, now);
  world.tell(player, { t: "evhonor", honor: now });
}

function honourOf(world: GameServer, hero: Hero): HonorRecord {
  const { honor } = truth(hero);
  const stored = isRecord(honor) ? honor : {};
  const known = world.honours.get(hero) ?? { bosses: 0, champs: 0 };
  return {
    bosses: Math.max(known.bosses, numberFrom(stored.bosses, 0)),
    champs: Math.max(known.champs, numberFrom(stored.champs, 0)),
  };
}

export function countBoss(world: GameServer, killer: Player, type: string): void {
  if (MONSTERS[type]?.boss) honour(world, killer, "bosses");
}

export const eventHandlers: Handlers = {
  ritual(world, line) {
    const hero = heroOf(line);
    const { player } = line;
    const { id, n } = RITUAL.offering;
    const pearls = hero
      ? clientBag(hero).reduce((sum, stack) => sum + (stack?.id === id ? (stack.qty ?? 1) : 0), 0)
      : n;
    const answer =
      pearls < n
        ? { err: `O altar pede uma oferenda de ${n} pérolas (você tem ${pearls}).` }
        : world.events.startRitual(player?.mob);
    world.say(line, "err" in answer ? { t: "ev_err", err: answer.err } : { t: "ritual_ok" });
  },

  honor(world, line) {
    const now = world.now();
    if (!world.honourLists || now - world.honourLists.at > LISTS_S) {
      const entries = [...heroes(world)].map((hero) => {
        const record = truth(hero) as unknown as CharacterState;
        return honorEntry({ ...record, name: hero.name, honor: honourOf(world, hero) });
      });
      world.honourLists = { at: now, lists: honorRanking(entries) };
    }
    const { lists, at } = world.honourLists;
    world.say(line, { t: "honor", lists, ago: Math.round(now - at) });
  },
};

/** Tells the state of the events when it changed, and now and then in any case. */
export function tellEvents(world: GameServer, always: boolean): void {
  const view = world.events.view();
  const mark = JSON.stringify([view.inv.st, view.inv.wave, view.inv.left, view.rit.st, view.rit.wave, view.rit.left]);
  if (!always && mark === world.eventMark) return;
  world.eventMark = mark;
  for (const player of world.players.values()) world.tell(player, { t: "evstate", v: view });
}
