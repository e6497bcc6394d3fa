import { clamp, finite } from "../client/src/base/numbers";
import { isHeroine } from "../client/src/data/hero/skills";
import { SPELLS } from "../client/src/data/index";
import { announce } from "./talk";
import type { Handlers, Player } from "./types";

/** Players against players, and for each other. */

const REACH = 25;
const MOST = 180;
/** Only who struck so lately can have killed. */
const BLAME_S = 30;

const isDead = ({ shown }: Player): boolean => !!shown.gh || finite(shown.hp, 1) <= 0;

export const fightHandlers: Handlers = {
  hit(world, line, { to, dmg, crit, sp, lt }) {
    const { player } = line;
    const victim = world.players.get(Number(to));
    if (!player || !victim || victim === player || isDead(player) || isDead(victim)) return;
    if (player.party && player.party === victim.party) return;
    if (!world.near(player, victim.mob, REACH)) return;
    if (player.young || victim.young) {
      const err = player.young
        ? "Você tem o status de Protegido: não ataca outros jogadores (Configurações → abrir mão do status)."
        : `${victim.name} tem o status de Protegido: jogadores não podem atacar.`;
      return world.say(line, { t: "pvp_err", to, err });
    }
    let damage = clamp(Math.round(dmg), 1, MOST);
    const magic = !!sp && SPELLS[sp] !== undefined;
    const resisted = magic && world.rnd() < finite(victim.shown.rs, 0) / 200;
    if (resisted) damage = Math.max(1, Math.round(damage / 2));
    victim.struckBy.set(player.id, world.now());
    world.tell(victim, {
      t: "hit",
      from: player.id,
      name: player.name,
      dmg: damage,
      crit,
      sp,
      lt,
      ...(magic && { mg: 1 }),
      ...(resisted && { rs: 1 }),
    });
  },

  died(world, line, { by, n }) {
    const { player } = line;
    const killer = world.players.get(Number(by));
    const struck = player?.struckBy.get(Number(by));
    if (!player || !killer || struck === undefined || world.now() - struck > BLAME_S) return;
    player.struckBy.clear();
    world.tell(killer, { t: "kill", victim: player.name, innocent: n === "b" && player.shown.n === "b" });
    announce(world, `${player.name} foi mort${isHeroine({ look: player.shown.lk }) ? "a" : "o"} por ${killer.name}.`);
  },

  pheal(world, line, { to, amt }) {
    const { player } = line;
    const friend = world.players.get(Number(to));
    if (!player?.party || friend?.party !== player.party || !world.near(player, friend.mob, REACH)) return;
    world.tell(friend, { t: "pheal", from: player.id, name: player.name, amt: Math.min(MOST, Math.round(amt)) });
  },
};
