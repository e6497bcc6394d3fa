import { feature } from "../../base/feature";
import { wholeFrom } from "../../base/loose";
import { FAILURE, GOLD } from "../../base/text-colors";
import { BANK_HINT, nearBank } from "../../data/bankers";
import { AWAY, GAINED, handle, hasService, refuse, type ServerHandlers } from "../handlers";
import { goodsText } from "../rules/goods";
import { NAME_MAX, type ToClient } from "../rules/messages";
import { MAIL, mailPostage, mailRefusal } from "../rules/refusals";
import { applyLetter } from "../rules/transfer";
import type { NetMessage } from "../types";

/** Letters with goods, from bank to bank. */

const NEWS = 20;
const WHO = "Correio";

const MISSING = {
  server: "Este servidor não tem correio.",
  account: "O correio só funciona online, com uma conta no servidor.",
};

export const mailOps = feature({
  /** Quietly, it only answers. */
  mailReady(quiet = false): boolean {
    return hasService(this, "correio", !quiet && MISSING);
  },

  mailOpen(to = ""): void {
    const name = to.trim().slice(0, NAME_MAX);
    if (name) this.ui.mailTo = name;
    if (this.ui.panelMode === "mail") this.ui.renderPanel?.();
    else this.ui.openPanel("mail");
  },

  mailSend(typed: string, items: readonly { i: number; qty?: number }[] = [], typedGold = 0): boolean {
    if (!this.mailReady()) return false;
    const to = String(typed ?? "")
      .trim()
      .slice(0, NAME_MAX);
    const { state, pos } = this;
    const why = ((): string | null => {
      if (!to) return "Escreva o nome de quem vai receber.";
      if (to.toLowerCase() === state.name.toLowerCase()) return "Não dá para mandar uma carta ao próprio personagem.";
      if (!nearBank(pos.x, pos.z)) return `O correio fica no banco: fale com ${BANK_HINT}.`;
      if (!items.length && !typedGold) return "Escolha um item ou ouro para enviar.";
      if (items.length > MAIL.items) return `No máximo ${MAIL.items} itens por carta.`;
      if (!(typedGold >= 0 && typedGold <= MAIL.goldMax)) return "Ouro inválido.";
      for (const { i } of items) {
        const stack = state.inv[i];
        const refusal = stack ? mailRefusal(stack) : "Item que não está na mochila.";
        if (refusal) return refusal;
      }
      const cost = mailPostage(Math.trunc(typedGold));
      if (state.gold >= Math.trunc(typedGold) + cost) return null;
      const sum = typedGold ? `${Math.trunc(typedGold)} de envio + ` : "";
      return `Ouro insuficiente na mochila: ${sum}${cost} de selo e taxa.`;
    })();
    if (why) return refuse(this, why);
    const off = { items: items.map(({ i, qty = 1 }) => ({ i, qty })), gold: wholeFrom(typedGold, 0) };
    this.askServer({ t: "mail", to, off });
    return true;
  },

  onMailMsg(message: NetMessage): void {
    handle(HANDLERS, this, message);
    if (this.ui.panelMode === "mail" || this.ui.panelMode === "bank") this.ui.refresh();
  },
});

const letterLine = ({ from, items, gold }: ToClient["mail"], away?: boolean): string =>
  `${away ? AWAY : ""}${from} mandou ${goodsText(items, gold)}. Está no seu banco.`;

const HANDLERS: ServerHandlers = {
  merr(game, { err }) {
    game.ui.log(err, FAILURE);
    game.sound.play("fail");
  },

  mok(game, message) {
    const { to, cost = 0, give, goldGive = 0 } = message;
    if (!game.applyTradeResult(message)) return;
    game.sound.play("coin");
    game.ui.clearLetter?.();
    const goods = goodsText(give, goldGive - cost) || "nada";
    game.ui.log(`Carta enviada a ${to}: ${goods} (selo e taxa: ${cost} de ouro). Vai direto para o banco.`, GAINED);
  },

  mail(game, letter) {
    if (!applyLetter(game.state, letter)) return;
    game.goodsMoved();
    game.sound.play("notify");
    game.ui.chatLine(WHO, letterLine(letter, letter.away), GOLD);
  },

  mnews(game, { l = [] }) {
    for (const letter of l.slice(-NEWS)) game.ui.chatLine(WHO, letterLine(letter, true), GOLD);
  },
};
