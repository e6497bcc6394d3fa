/*
 * Sends the player's trade and gift requests to the server and carries out what comes back. The
 * operations check a precondition, then send through askServer or straight through net; replies
 * enter at onTradeMsg, which picks the matching entry of HANDLERS. The two sides share trade,
 * tradeInvite and giftInvite on the game: handlers fill them, and the operations read them. Goods
 * change hands here in one place, applyTradeResult, when a tdone message arrives.
 */
import { feature, lasting } from "../../base/feature";
import { wholeFrom } from "../../base/loose";
import { FAILURE, REFUSAL } from "../../base/text-colors";
import type { Game } from "../../game/types";
import { ASKED, GAINED, handle, NOTICE, refuse, type ServerHandlers } from "../handlers";
import { goodsText } from "../rules/goods";
import { NAME_MAX, type ToClient } from "../rules/messages";
import type { OfferedGoods } from "../rules/offer";
import { applyTransfer, type TradeResult } from "../rules/transfer";
import type { GiftInvite, NetMessage, TradeInvite, TradeSession } from "../types";

/** Goods from hand to hand. Nothing moves before the server says so, and what it says moves once. */

const TRADE_S = 60;
const GIFT_S = 110;

/**
 * Builds a new object at each call, so the two sides of a trade do not share one items array. It
 * also supplies the defaults in tstate.
 */
const emptySide = () => ({ items: [], gold: 0, ok: false });

export const tradeOps = feature({
  trade: lasting(() => null as TradeSession | null),
  tradeInvite: lasting(() => null as TradeInvite | null),
  giftInvite: lasting(() => null as GiftInvite | null),

  tradeInviteTo(who?: unknown): boolean {
    if (!hasAccount(this))
      return refuse(this, "Troca precisa do servidor e de uma conta (Configurações → Conta no servidor).");
    const remote = this.partyRemote(who);
    if (!remote) return refuse(this, "Escolha um jogador como alvo ou digite /trocar nome.");
    this.askServer({ t: "tinvite", to: remote.id });
    this.ui.log(`Pedindo uma troca a ${remote.name}…`, NOTICE);
    return true;
  },

  tradeAnswer(yes: boolean): boolean {
    const invite = this.tradeInvite;
    if (!invite) return refuse(this, "Nenhum pedido de troca.");
    // The invite is dropped before the answer goes out, so a second press finds none and is
    // refused.
    this.tradeInvite = null;
    // A yes needs the newest record at the server before it is judged; a no moves nothing and goes
    // out without a save.
    if (yes) this.netSave(true);
    this.net?.send({ t: "tanswer", from: invite.from, yes });
    return true;
  },

  /** The whole own offer, in place of the one before. */
  tradeOffer(items: readonly { i: number; qty?: number }[] = [], gold = 0): boolean {
    const { trade } = this;
    if (!trade) return false;
    // The draft is replaced, not merged: an item left out of this call is no longer offered. Its
    // items and gold travel as fields of the message itself.
    trade.draft = offered(items, gold);
    this.askServer({ t: "toffer", ...trade.draft });
    return true;
  },

  /** Agrees to a version of the offers: the one that the player has seen. */
  tradeConfirm(version?: number): boolean {
    if (!this.trade) return false;
    // What was sold or drunk since the offer must not change hands.
    this.askServer({ t: "tok", v: version ?? this.trade.v });
    return true;
  },

  tradeCancel(): boolean {
    if (!this.trade) return false;
    // The session stays in place here. It is cleared by tclosed, or by a tdone that is no gift.
    this.net?.send({ t: "tcancel" });
    return true;
  },

  giftSendTo(who: unknown, items: readonly { i: number; qty?: number }[] = [], gold = 0): boolean {
    if (!hasAccount(this))
      return refuse(this, "Enviar itens precisa do servidor e de uma conta (Configurações → Conta no servidor).");
    // A number is looked up among the players in view; anything else goes through partyRemote.
    const known = typeof who === "number" ? (this.remotes.get(who) ?? null) : this.partyRemote(who);
    const name = typeof who === "string" ? who.trim().slice(0, NAME_MAX) : "";
    if (!known && !name) return refuse(this, "Jogador não encontrado.");
    const off = offered(items, gold);
    if (!off.items.length && !off.gold) return refuse(this, "Escolha um item ou ouro para enviar.");
    // Somebody who is not in view can still be named: "  Rui " with no match is sent as to -1 and
    // toName "Rui". For a known player toName is left out.
    this.askServer({ t: "gsend", to: known?.id ?? -1, ...(!known && { toName: name }), off });
    return true;
  },

  giftAnswer(yes: boolean): boolean {
    const invite = this.giftInvite;
    if (!invite) return refuse(this, "Nenhum envio esperando resposta.");
    this.giftInvite = null;
    if (yes) this.netSave(true);
    this.net?.send({ t: "ganswer", id: invite.id, yes });
    return true;
  },

  /** Asks for goods to be moved. The server judges by the newest record. */
  askServer(message: NetMessage): void {
    this.netSave(true);
    this.net?.send(message);
  },

  onTradeMsg(message: NetMessage): void {
    handle(HANDLERS, this, message);
  },

  /** Moves goods as the server decided; false when that was done before. */
  applyTradeResult(result: TradeResult, fromBody = false): boolean {
    // A result that was applied before stops here, so it neither saves nor redraws again.
    if (!applyTransfer(this.state, result, fromBody)) return false;
    this.goodsMoved();
    return true;
  },

  /** What was handed over or received is safe on both sides, and shows. */
  goodsMoved(): void {
    this.followCorpse();
    this.save();
    this.netSave(true);
    this.refreshEquipVisual();
    this.ui.refresh();
  },
});

const hasAccount = ({ net }: Game): boolean => !!net?.connected && !!net.account;

/**
 * An item without qty counts as one piece: { i: 3 } becomes { i: 3, qty: 1 }.
 */
const offered = (items: readonly { i: number; qty?: number }[], gold: number): OfferedGoods => ({
  items: items.map(({ i, qty = 1 }) => ({ i, qty })),
  gold: wholeFrom(gold, 0),
});

function closeTradePanel(game: Game): void {
  if (game.ui.panelMode === "trade") game.ui.closePanel();
}

/**
 * "got" marks the receiving side and selects get and goldGet; otherwise this player was the
 * sender, whose gift panel is closed.
 */
function finishGift(game: Game, { gift, name, give, get, goldGive, goldGet }: ToClient["tdone"]): void {
  const got = gift === "got";
  const goods = got ? goodsText(get, goldGet, "ouro") : goodsText(give, goldGive, "ouro");
  game.sound.play("coin");
  game.ui.log(got ? `Você recebeu de ${name}: ${goods}.` : `${name} recebeu: ${goods}.`, GAINED);
  if (!got && game.ui.panelMode === "gift") game.ui.closePanel();
}

const HANDLERS: ServerHandlers = {
  tinvited(game, { from, name = "Alguém" }) {
    // exp is a moment on the game clock, not a length: an invite at second 200 gets 260.
    game.tradeInvite = { from, name, exp: game.clock + TRADE_S };
    game.ui.log(`${name} quer trocar com você. Toque em Aceitar troca.`, ASKED);
    game.sound.play("notify");
  },

  topen(game, { id = 0, with: other, name = "" }) {
    game.trade = {
      id,
      with: other,
      name,
      v: 0,
      mine: emptySide(),
      theirs: emptySide(),
      draft: { items: [], gold: 0 },
    };
    game.tradeInvite = null;
    if (game.ui.panelMode !== "trade") game.ui.openPanel("trade");
  },

  tstate({ trade, ui }, { v, mine, theirs }) {
    if (!trade) return;
    trade.v = v;
    // Fields missing from the message fall back to an empty side, so a side sent without ok counts
    // as not agreed.
    trade.mine = { ...emptySide(), ...mine };
    trade.theirs = { ...emptySide(), ...theirs };
    if (ui.panelMode === "trade") ui.refresh();
  },

  gift(game, { id, from = -1, name = "Alguém", items = [], gold }) {
    const list = goodsText(items, gold, "ouro");
    game.giftInvite = { id, from, name, list, exp: game.clock + GIFT_S };
    game.ui.log(`${name} quer te enviar: ${list}. Aceite no quadro do grupo ou com /aceitar.`, ASKED);
    game.sound.play("coin");
  },

  tdone(game, message) {
    // Read before the session is cleared on the next line, or the name would be lost.
    const partner = game.trade?.name || "o outro jogador";
    // A gift can arrive during a trade and must leave that session and its panel alone.
    if (!message.gift) game.trade = null;
    const news = game.applyTradeResult(message);
    if (!message.gift) closeTradePanel(game);
    // A repeated result still closes the panel, but is not announced twice.
    if (!news) return;
    if (message.gift) {
      finishGift(game, message);
      return;
    }
    game.ui.log(`Troca com ${partner} concluída.`, GAINED);
    game.sound.play("coin");
  },

  tclosed(game, { why }) {
    game.trade = null;
    if (why) game.ui.log(why, REFUSAL);
    closeTradePanel(game);
  },

  trade_err: (game, { err }) => game.ui.log(err, FAILURE),
};
