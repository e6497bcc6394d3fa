/*
 * Turns a typed slash line into a call on the running game. partyCommand splits the line, looks
 * its first word up in COMMANDS without regard to case and hands over the rest as one string;
 * several words share a handler. Most handlers pass straight on to other operations of the game.
 * The result tells whether the word was known, not whether the action succeeded, so a refused
 * command still counts as handled.
 */
import { feature } from "../../base/feature";
import { type Table, table } from "../../base/table";
import { FAILURE } from "../../base/text-colors";
import type { Game } from "../../game/types";

/** What players type to each other after a slash. */

type Command = (game: Game, argument: string) => unknown;

const say = (game: Game, text: string): void => game.ui.log(text, FAILURE);

/** A gift comes before a trade, unless somebody asks the player into a party; what has run out asks for nothing. */
const answer =
  (yes: boolean): Command =>
  (game) => {
    // The end itself is too late: an invitation with exp 100 still waits at clock 99.9 and no
    // longer at 100.
    const waits = (invite: { exp: number } | null): boolean => !!invite && invite.exp > game.clock;
    if (waits(game.giftInvite)) return game.giftAnswer(yes);
    if (waits(game.tradeInvite) && !waits(game.partyInvite)) return game.tradeAnswer(yes);
    return game.partyAnswer(yes);
  };

const invite: Command = (game, who) => game.partyInviteTo(who);
const whisper: Command = (game, rest) => game.pmCommand(rest);
const reply: Command = (game, text) => game.pmReply(text);
const toParty: Command = (game, text) => game.partyChat(text);
const company: Command = (game) => game.ui.openPanel("company");

const COMMANDS: Table<Command> = table<Command>(
  Object.entries<Command>({
    convidar: invite,
    grupo: invite,
    aceitar: answer(true),
    recusar: answer(false),
    trocar: (game, who) => game.tradeInviteTo(who),
    // partyLeave answers false just when there is no party, so the message stands for that one
    // case.
    sair: (game) => game.partyLeave() || say(game, "Você não está num grupo."),
    expulsar: (game, who) => game.partyKick(who),
    p: toParty,
    g: toParty,
    w: whisper,
    m: whisper,
    msg: whisper,
    pm: whisper,
    sussurrar: whisper,
    r: reply,
    responder: reply,
    enviar(game, who) {
      // An empty argument makes partyRemote fall back to the target, so the last branch is reached
      // when neither a name nor a player as target is there.
      const remote = game.partyRemote(who);
      if (remote) {
        game.target = remote;
        game.ui.openPanel("gift", remote.id);
      } else if (who)
        say(
          game,
          `${who} não está por perto. Para quem está offline ou longe, use o Correio no banco (/correio ${who}).`,
        );
      else say(game, "Escolha um jogador como alvo ou digite /enviar nome.");
    },
    correio: (game, to) => game.mailOpen(to),
    c: (game, text) => game.coChat(text),
    companhia: company,
    cia: company,
    caceitar: (game) => game.coAnswer(true),
    crecusar: (game) => game.coAnswer(false),
  }),
);

export const commandOps = feature({
  /** Answers whether the line was a command between players. */
  partyCommand(line: string): boolean {
    // The first character is dropped unseen, and runs of blanks shrink to one: "/W Ana  oi" gives
    // the word "W" and the argument "Ana oi".
    const [word = "", ...rest] = line.trim().slice(1).split(/\s+/);
    const command = COMMANDS[word.toLowerCase()];
    command?.(this, rest.join(" "));
    return !!command;
  },
});
