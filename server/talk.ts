import { heroNamed, heroOf, playerMeant } from "./lookups";
import type { Handlers } from "./types";
import type { GameServer } from "./world";

/** What players say to each other, and what they are seen doing. */

/** Metres within which a spell or a swing is seen. */
const SEEN = 60;

/** What the server itself says in the chat. No player is shown under this name. */
export const inOwnVoice = (text: string) => ({ t: "chat", name: "Aviso", text });

export function announce(world: GameServer, text: string): void {
  for (const player of world.players.values()) world.tell(player, inOwnVoice(text));
}

export const CANNOT_WRITE =
  "O servidor não consegue gravar agora: trocas e entradas esperam, e o progresso fica só no seu aparelho.";

export const talkHandlers: Handlers = {
  chat(world, line, { text }) {
    const { player } = line;
    if (!player || !text.trim()) return;
    for (const other of world.players.values())
      if (other !== player) world.tell(other, { t: "chat", id: player.id, name: player.name, text });
  },

  fx(world, line, fx) {
    const { player } = line;
    if (player) world.tellNear(player.mob, SEEN, { ...fx, t: "fx", id: player.id }, player);
  },

  pm(world, line, { to, toName = "", text }) {
    const { player } = line;
    if (!player || !text.trim()) return;
    const other = playerMeant(world, to, toName);
    if (!other?.line) {
      const known = other ?? heroNamed(world, toName);
      const err = known
        ? `${known.name} não está no mundo agora. No banco você pode mandar uma carta.`
        : `Ninguém chamado "${toName}" neste servidor: confira o nome.`;
      return world.say(line, { t: "pm_err", err });
    }
    if (other === player || (heroOf(line) && heroOf(other) === heroOf(line)))
      return world.say(line, { t: "pm_err", err: "Essa mensagem é para você: escolha outro jogador." });
    world.tell(other, { t: "pm", from: player.id, name: player.name, text });
    world.say(line, { t: "pm", from: player.id, name: other.name, text, echo: true });
  },
};
