import { feature } from "../base/feature";
import { CHAT_MAX } from "../net/rules/messages";

const NOTICE = "#ffd27a";
/** Seconds that a typed line stands over the head. */
const BUBBLE = 6;

export const chatOps = feature({
  /** A line typed into the chat: a command, or something to say. */
  sendChat(typed: unknown): void {
    const text = String(typed ?? "")
      .trim()
      .slice(0, CHAT_MAX);
    if (!text) return;
    const rate = /^\/rate(?:\s+([\d.,]+))?$/i.exec(text);
    if (rate) {
      this.rateCommand(rate[1]);
      return;
    }
    if (text.startsWith("/")) {
      if (this.partyCommand(text)) return;
      if (this.debugMode && this.dbg) {
        void this.dbg.command(text);
        return;
      }
    }
    this.say(text);
    this.bubbleT = BUBBLE;
  },

  /** "/rate" tells how fast skills rise; "/rate 10" changes it, for play without a server. */
  rateCommand(number?: string): void {
    if (this.net?.connected && this.netCfg) {
      const [skills, stats] = [this.trainRate("skillRate"), this.trainRate("statRate")];
      this.ui.log(`Online, o ritmo é o do servidor: skills ×${skills}, atributos ×${stats}.`, NOTICE);
    } else if (number === undefined) {
      const now = this.trainRate();
      this.ui.log(`Ritmo de treino: ×${now} (use /rate 10; /rate 1 volta ao normal).`, NOTICE);
    } else {
      const rate = this.setLocalRate(number.replace(",", "."));
      this.ui.log(`Ritmo de treino offline: ×${rate}${rate === 1 ? " (normal)" : ""}.`, NOTICE);
    }
  },
});
