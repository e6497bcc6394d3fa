import { groundDist } from "../client/src/base/distance";
import { isRecord } from "../client/src/base/loose";
import { finite } from "../client/src/base/numbers";
import { carriedWeight } from "../client/src/combat/rules/formulas";
import { caravanFare, checkCaravan, masterNear } from "../client/src/data/caravan-fare";
import { knownPosts } from "../client/src/data/caravan-posts";
import { MONSTERS } from "../client/src/data/index";
import { OSSUARY, OSSUARY_TEXTS } from "../client/src/data/ossuary";
import { inGateway } from "../client/src/game/rules/grate";
import { areaKeyAt } from "../client/src/world/rules/areas";
import { CRYPT_GRATE } from "../client/src/world/terrain/dungeons/crypt";
import { heroOf } from "./lookups";
import { clientBag, goldOf, truth } from "./records";
import type { Handlers, Line, Player } from "./types";
import type { GameServer } from "./world";

/** Trips with the caravans, and the grate of the Ossário. Prices are the client's own; its next save books them. */

/** The player may have moved since he asked. */
const REACH = 6;
const FIGHT_S = 6;
/** Seconds until the bars are tried again while somebody stands below them. */
const HOLD_S = 0.5;

function inCombat(world: GameServer, player: Player): boolean {
  for (const at of player.struckBy.values()) if (world.now() - at < FIGHT_S) return true;
  return world.creatures.nearMobs(player.mob).some(({ tgt, st }) => st === "chase" && tgt === player.id);
}

const hasKey = (inv: unknown): boolean => Array.isArray(inv) && inv.some((stack) => stack?.id === OSSUARY.key);

export const roadHandlers: Handlers = {
  viajar(world, line, { to }) {
    const hero = heroOf(line);
    const { player } = line;
    if (!hero || !player) return;
    const { viagem, equip } = truth(hero);
    const from = masterNear(player.mob.x, player.mob.z, REACH);
    const gold = goldOf(hero);
    const kg = carriedWeight(clientBag(hero), isRecord(equip) ? equip : {});
    const err = checkCaravan({
      ...{ from, to, gold, kg },
      visits: viagem,
      combat: inCombat(world, player),
      ghost: !!player.shown.gh,
    });
    if (err || !from) return world.say(line, { t: "verr", err });
    const cost = caravanFare(from, to, kg);
    // No revision: it would pass over a result that is still on its way.
    world.say(line, { t: "vok", to, cost, gold: Math.floor(gold) - cost });
  },

  ossario(world, line) {
    const hero = heroOf(line);
    const { player } = line;
    if (!hero || !player || player.shown.gh || groundDist(player.mob, CRYPT_GRATE) > REACH) return;
    const left = world.grateUntil - world.now();
    if (left > 0) return world.say(line, { t: "odoor", left });
    const inside = player.mob.z > CRYPT_GRATE.z + 0.5;
    if (!inside && !hasKey(truth(hero).inv)) return world.say(line, { t: "oerr", err: OSSUARY_TEXTS.locked });
    world.say(line, { t: "ook", ...(!inside && { key: 1 }) });
    world.grateUntil = world.now() + OSSUARY.open;
    tellGrate(world, OSSUARY.open);
  },
};

function tellGrate(world: GameServer, left: number): void {
  for (const player of world.players.values()) world.tell(player, { t: "odoor", left });
}

/** Lets the bars down when their time is over, but on nobody. */
export function stepGrate(world: GameServer): void {
  if (!world.grateUntil || world.now() < world.grateUntil) return;
  const held = [...world.players.values()].some(({ mob }) => mob.alive !== false && inGateway(mob, CRYPT_GRATE));
  world.grateUntil = held ? world.now() + HOLD_S : 0;
  if (!held) tellGrate(world, 0);
}

/** Whoever kills the keeper of the key gets it; in a party its leader, when he is in the crypts too. */
export function handKey(world: GameServer, killer: Player, type: string): void {
  const keeper = MONSTERS[type];
  if (!keeper?.key) return;
  const leader = killer.party?.members.find(({ id }) => id === killer.party?.leader);
  const owner = leader && areaKeyAt(leader.mob.x) === "dungeon" ? leader : killer;
  world.hand(owner, { t: "okey", from: keeper.name, items: [{ id: OSSUARY.key, qty: 1 }] });
}

/** What a character that comes in has to know. */
export function tellRoads(world: GameServer, line: Line): void {
  const hero = heroOf(line);
  if (hero) world.say(line, { t: "vvis", l: knownPosts(truth(hero).viagem) });
  const left = finite(world.grateUntil, 0) - world.now();
  if (left > 0) world.say(line, { t: "odoor", left });
}
