import { PARTY_MOST } from "../client/src/net/rules/refusals";
import type { Handlers, Line, Party, Player } from "./types";
import type { GameServer } from "./world";

/** Groups of players: whoever invites leads. */

const INVITE_S = 60;
/** Metres within which a kill counts for the others too. */
const SHARED = 60;

const refuse = (world: GameServer, line: Line, err: string): void => world.say(line, { t: "party_err", err });

export const partyHandlers: Handlers = {
  pinvite(world, line, { to }) {
    const { player } = line;
    const guest = world.players.get(Number(to));
    if (!player || !guest?.line || guest === player)
      return refuse(world, line, "Esse jogador não está no mundo agora.");
    const { party } = player;
    if (party && party.leader !== player.id)
      return refuse(world, line, "Só o líder convida: peça a ele que chame o jogador.");
    if (party && party.members.length >= PARTY_MOST)
      return refuse(world, line, `O grupo está cheio: cabem ${PARTY_MOST} jogadores.`);
    if (guest.party) return refuse(world, line, `${guest.name} já está num grupo e precisa sair dele antes.`);
    world.invites.set(`party:${player.id}:${guest.id}`, world.now() + INVITE_S);
    world.tell(guest, { t: "pinvited", from: player.id, name: player.name });
  },

  paccept(world, line, { from }) {
    const { player } = line;
    const host = world.players.get(Number(from));
    if (!player) return;
    if (!host || !world.takeInvite(`party:${host.id}:${player.id}`))
      return refuse(world, line, "Esse convite não vale mais: peça outro.");
    if (player.party) return refuse(world, line, "Saia do seu grupo antes de entrar em outro.");
    host.party ??= { id: world.nextParty++, leader: host.id, members: [host] };
    const { party } = host;
    if (party.members.length >= PARTY_MOST)
      return refuse(world, line, `O grupo está cheio: cabem ${PARTY_MOST} jogadores.`);
    party.members.push(player);
    player.party = party;
    tellParty(world, party);
  },

  pdecline(world, line, { from }) {
    const { player } = line;
    const host = world.players.get(Number(from));
    if (!player || !host || !world.takeInvite(`party:${host.id}:${player.id}`)) return;
    world.tell(host, { t: "party_info", msg: `${player.name} recusou o convite.` });
  },

  pleave(world, line) {
    if (line.player) leaveParty(world, line.player, "Você saiu do grupo.");
  },

  pkick(world, line, { id }) {
    const { player } = line;
    const party = player?.party;
    if (!player || !party) return refuse(world, line, "Você não está num grupo.");
    if (party.leader !== player.id) return refuse(world, line, "Só o líder expulsa alguém do grupo.");
    const member = party.members.find((other) => other.id === id && other !== player);
    if (!member) return refuse(world, line, "Esse jogador não é do grupo.");
    leaveParty(world, member, "O líder expulsou você do grupo.");
  },

  pchat(world, line, { text }) {
    const { player } = line;
    for (const member of player?.party?.members ?? []) world.tell(member, { t: "pchat", name: player?.name, text });
  },

  pkill(world, line, { m }) {
    if (line.player) shareKill(world, line.player, m);
  },
};

/** Friends near by count a kill as their own. */
export function shareKill(world: GameServer, player: Player, type: string): void {
  for (const member of player.party?.members ?? [])
    if (member !== player && world.near(member, player.mob, SHARED))
      world.tell(member, { t: "pkill", m: type, name: player.name });
}

export function tellParty(world: GameServer, { id, leader, members }: Party): void {
  const list = members.map((member) => ({ id: member.id, name: member.name }));
  for (const member of members) world.tell(member, { t: "party", id, leader, members: list });
}

export function leaveParty(world: GameServer, player: Player, why?: string): void {
  const { party } = player;
  if (!party) return;
  player.party = null;
  party.members = party.members.filter((member) => member !== player);
  world.tell(player, { t: "party", id: null, leader: null, members: [], why });
  if (party.members.length > 1) {
    if (party.leader === player.id) party.leader = party.members[0]?.id ?? 0;
    tellParty(world, party);
    return;
  }
  for (const last of party.members) {
    last.party = null;
    world.tell(last, { t: "party", id: null, leader: null, members: [], why: "O grupo se desfez." });
  }
}
