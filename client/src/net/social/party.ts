/*
 * Keeps the player's group as the server last told it and sends his wishes about it. Inviting,
 * leaving and kicking change nothing here: `party` is replaced whole when the server's `party`
 * message reaches HANDLERS through onPartyMsg. The same message sets `toldParty`, which is
 * compared with the next one to decide what to log. A pending invitation is held in `partyInvite`
 * until it is answered or a newer one replaces it. Healing by a member is applied here to the
 * player's own hit points.
 */
import { feature, lasting } from "../../base/feature";
import { FAILURE } from "../../base/text-colors";
import { MONSTERS } from "../../data/index";
import type { Game } from "../../game/types";
import { ASKED, handle, NOTICE, refuse, type ServerHandlers } from "../handlers";
import { CHAT_MAX } from "../rules/messages";
import type { NetMessage, Party, PartyInvite, PlayerId, RemotePlayer } from "../types";

/** Groups of players. The server decides who belongs to one. */

const INVITE_S = 60;
const STRONG_HEAL = 40;
const HEALED = "#5dff7a";

export const partyOps = feature({
  party: lasting(() => null as Party | null),
  /** The party as the player knows it: a line that breaks and mends is not news. */
  toldParty: lasting(() => null as Party | null),
  partyInvite: lasting(() => null as PartyInvite | null),

  onPartyMsg(message: NetMessage): void {
    handle(HANDLERS, this, message);
  },

  // The player's own id does not count, so this means "another member"; without a party it is
  // false.
  isPartyMember(id: unknown): boolean {
    return id !== this.net?.id && !!this.party?.members.some((member) => member.id === id);
  },

  /** The player in view that is meant: himself, his name or its beginning; with nothing said the target. */
  partyRemote(who?: unknown): RemotePlayer | null {
    // An object is taken as it is or turned down. One that is no remote player gives null and does
    // not fall back to the target.
    if (typeof who === "object" && who !== null) return (who as RemotePlayer).isRemote ? (who as RemotePlayer) : null;
    const wanted = String(who ?? "")
      .trim()
      .toLowerCase();
    if (!wanted) return this.target?.isRemote ? this.target : null;
    const all = [...this.remotes.values()];
    const named = (fits: (name: string) => boolean) => all.find(({ name }) => fits(name.toLowerCase()));
    // The whole name goes first, over all players in view: "ana" finds Ana even if Anabela stands
    // earlier in the map. Among several that merely begin so, the first in map order wins.
    return named((name) => name === wanted) ?? named((name) => name.startsWith(wanted)) ?? null;
  },

  partyInviteTo(who?: unknown): boolean {
    if (!this.net?.connected) return refuse(this, "Grupos precisam do servidor (Configurações → Multijogador).");
    const remote = this.partyRemote(who);
    if (!remote) return refuse(this, "Escolha um jogador como alvo ou digite /convidar nome.");
    this.net.send({ t: "pinvite", to: remote.id });
    this.ui.log(`Convidando ${remote.name} para o grupo…`, NOTICE);
    return true;
  },

  partyAnswer(yes: boolean): boolean {
    const invite = this.partyInvite;
    if (!invite) return refuse(this, "Nenhum convite pendente.");
    // Cleared before sending, so a second answer finds no invitation and is refused instead of
    // going out twice.
    this.partyInvite = null;
    this.net?.send({ t: yes ? "paccept" : "pdecline", from: invite.from });
    return true;
  },

  partyLeave(): boolean {
    // The false is used by the /sair command for its message. On true the party is still set,
    // until the server answers.
    if (!this.party) return false;
    this.net?.send({ t: "pleave" });
    return true;
  },

  partyKick(who: unknown): boolean {
    const name = String(who ?? "")
      .trim()
      .toLowerCase();
    // `who` may be an id or a typed name, which must match in full but for case. The player
    // himself is left out, so he cannot be kicked this way.
    const member = this.party?.members.find(
      ({ id, name: other }) => id !== this.net?.id && (id === who || other.toLowerCase() === name),
    );
    if (!member) return refuse(this, "Esse jogador não é do grupo.");
    this.net?.send({ t: "pkick", id: member.id });
    return true;
  },

  partyChat(typed: string): boolean {
    if (!this.party) return refuse(this, "Você não está num grupo.");
    // Text of nothing but blanks ends up empty: it is not sent, and the answer is false.
    const text = typed.trim().slice(0, CHAT_MAX);
    if (text) this.net?.send({ t: "pchat", text });
    return !!text;
  },

  /** A friend's spell. */
  onPartyHeal(message: NetMessage): void {
    const { from, amt, name } = message as unknown as { from: PlayerId; amt: number; name?: string };
    if (this.state.ghost || !this.isPartyMember(from)) return;
    // The gain is cut to the whole points that are missing, so hp cannot pass maxHp: an amount of
    // 12.4 at 95.5 of 100 gives min(12, 4) = 4.
    const gain = Math.min(Math.round(amt), Math.floor(this.maxHp - this.state.hp));
    // Written as a negation so that NaN, from a missing amount, is turned away as well as zero and
    // less.
    if (!(gain > 0)) return;
    this.state.hp += gain;
    const { x, y, z } = this.pos;
    this.ui.floatText(this.headPos(), `+${gain}`, HEALED, true);
    this.fx.healFx(x, y, z, 0x5dff7a, gain > STRONG_HEAL);
    this.ui.log(`${name} curou você (+${gain}).`, HEALED);
  },
});

function tellChanges(game: Game, before: Party, now: Party): void {
  // Members are compared by id, not by name. From ids 1, 2 to 1, 3 the log tells that 3 came and 2
  // left; a pure change of leader tells nothing.
  const [old, present] = [before, now].map(({ members }) => new Set(members.map(({ id }) => id)));
  for (const { id, name } of now.members) if (!old?.has(id)) game.ui.log(`${name} entrou no grupo.`, NOTICE);
  for (const { id, name } of before.members) if (!present?.has(id)) game.ui.log(`${name} saiu do grupo.`, NOTICE);
}

const HANDLERS: ServerHandlers = {
  party(game, { id, leader, members = [], why }) {
    // With no current party, the last one told serves for comparison if its id is the same. The
    // player then reads just what changed meanwhile, not the welcome again.
    const before = game.party ?? (game.toldParty?.id === id ? game.toldParty : null);
    // A message without an id means that the player is in no group. A missing leader becomes -1.
    const now = id == null ? null : { id, leader: leader ?? -1, members };
    game.party = now;
    game.toldParty = now;
    if (!now) {
      if (why) game.ui.log(why, NOTICE);
    } else if (before) tellChanges(game, before, now);
    else {
      const names = now.members.map(({ name }) => name).join(", ");
      game.ui.log(`Você entrou num grupo: ${names}. Use /p para falar com o grupo.`, NOTICE);
    }
  },

  pinvited(game, { from, name = "Alguém" }) {
    game.partyInvite = { from, name, exp: game.clock + INVITE_S };
    game.ui.log(`${name} convidou você para um grupo. Toque em Aceitar ou digite /aceitar.`, ASKED);
    game.sound.play("notify");
  },

  party_err: (game, { err }) => game.ui.log(err, FAILURE),
  party_info: (game, { msg }) => game.ui.log(msg, NOTICE),
  pchat: (game, { name, text }) => game.ui.chatLine(`[Grupo] ${name}`, text, "#7fd0ff"),

  pkill(game, { m, name }) {
    // Kinds of monster that the game data lacks are skipped. `shared` is added just when a name
    // came along, so its presence marks a kill reported with somebody's name.
    if (MONSTERS[m]) game.onQuestKill({ type: m, ...(name && { shared: name }) });
  },
};
