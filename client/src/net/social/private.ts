/*
 * Sends and shows private messages. pmCommand finds where the name ends in a typed line, pmReply
 * takes the name and id from `lastPm`, and both hand over to pmSend, which checks the connection
 * and cuts the text. onPm handles what comes back: errors, the echo of an own message, and words
 * from others, of which the last kind alone sets `lastPm`.
 */
import { feature, lasting } from "../../base/feature";
import { FAILURE } from "../../base/text-colors";
import { NAME_MAX } from "../rules/messages";
import type { NetMessage, PlayerId } from "../types";

/** Words between two players. */

const LONGEST = 200;
const VIOLET = "#e0a8ff";

export const privateOps = feature({
  /** Who wrote last, for an answer. */
  lastPm: lasting(() => null as { id: PlayerId; name: string } | null),
  /** That one can answer is said once. */
  toldPm: lasting(() => false),

  /** "name text": names in view may have blanks, any other ends at the first one. */
  pmCommand(rest: string): boolean {
    const line = rest.trim();
    if (!line) {
      this.ui.log("Use /w nome mensagem (ou /r mensagem para responder).", FAILURE);
      return false;
    }
    // Longest first, so that with Ana and Ana Maria both in view, "Ana Maria oi" goes to Ana Maria
    // and not to Ana with "Maria oi".
    const names = [...this.remotes.values()].map(({ name }) => name).sort((a, b) => b.length - a.length);
    const known = names.find((name) => line.toLowerCase().startsWith(`${name.toLowerCase()} `));
    // For "Bia oi" with no Bia in view the first blank gives 3: the name is "Bia", the text "oi".
    // Without a blank it is -1, a name with no message.
    const end = known?.length ?? line.indexOf(" ");
    if (end < 0) {
      this.ui.log("Escreva a mensagem depois do nome.", FAILURE);
      return false;
    }
    return this.pmSend(line.slice(0, end), line.slice(end + 1));
  },

  pmSend(name: string, typed: string, id?: PlayerId): boolean {
    if (!this.net?.connected) {
      this.ui.log("Mensagens privadas precisam do servidor.", FAILURE);
      return false;
    }
    const text = typed.trim().slice(0, LONGEST);
    if (!text) return false;
    const known = [...this.remotes.values()].find((remote) => remote.name.toLowerCase() === name.toLowerCase());
    // A known id wins, then that of a player in view with this name; otherwise -1 goes out and the
    // name is all there is to find the receiver by.
    this.net.send({ t: "pm", to: id ?? known?.id ?? -1, toName: name.slice(0, NAME_MAX), text });
    return true;
  },

  pmReply(text: string): boolean {
    // The id goes along, so an answer does not depend on the writer still being in view.
    if (this.lastPm) return this.pmSend(this.lastPm.name, text, this.lastPm.id);
    this.ui.log("Ninguém falou com você em privado ainda.", FAILURE);
    return false;
  },

  onPm({ t, err, echo, from, name = "", text }: NetMessage): void {
    if (t === "pm_err") this.ui.log(err, FAILURE);
    else if (echo) this.ui.chatLine(`[Para ${name}]`, text, VIOLET);
    else {
      this.lastPm = { id: from, name };
      this.ui.chatLine(`[De ${name}]`, text, VIOLET);
      this.sound.play("notify", { vol: 0.6 });
      if (!this.toldPm) this.ui.log("Mensagem privada: responda com /r texto.", VIOLET);
      this.toldPm = true;
    }
  },
});
