import { feature, lasting } from "../../base/feature";
import { FAILURE, GOLD } from "../../base/text-colors";
import { CONSIGN, validConsignPrice } from "../../data/consignment";
import { AWAY, GAINED, handle, hasService, refuse, type ServerHandlers } from "../handlers";
import { countOf, itemLine } from "../rules/goods";
import type { ToClient } from "../rules/messages";
import { checkConsign } from "../rules/refusals";
import { applySale } from "../rules/transfer";
import type { ConsignBoard, NetMessage, PlayerId } from "../types";

/** Goods for sale with the broker of the square, also while their owner sleeps. */

const NEWS = 20;
const WHO = "Consignação";

const MISSING = {
  server: "Este servidor não tem consignação.",
  account: "A consignação só funciona online, com uma conta no servidor.",
};

export const consignOps = feature({
  /** The offers; null until the server has told them. */
  consign: lasting(() => null as ConsignBoard | null),

  consignReady(): boolean {
    return hasService(this, "consignacao", MISSING);
  },

  consignOpen(): void {
    this.ui.openPanel("consign");
    if (this.netHas("consignacao") && this.net?.account) this.net.send({ t: "clist" });
  },

  consignSell(index: number, qty: number, price: number): boolean {
    if (!this.consignReady()) return false;
    const stack = this.state.inv[index];
    const why = stack ? checkConsign(stack) : "Escolha um item da mochila.";
    if (!stack || why) return refuse(this, why ?? "");
    if (!validConsignPrice(price))
      return refuse(this, `Preço inválido: use um número inteiro de 1 a ${CONSIGN.priceMax.toLocaleString("pt-BR")}.`);
    const held = countOf(stack);
    const wanted = Math.min(held, Math.max(1, Math.trunc(Number(qty)) || held));
    this.askServer({ t: "csell", i: index, qty: wanted, price });
    return true;
  },

  consignTake(id: PlayerId): boolean {
    if (!this.consignReady()) return false;
    this.askServer({ t: "ctake", id });
    return true;
  },

  consignBuy(id: PlayerId, price: number): boolean {
    if (!this.consignReady()) return false;
    if (this.state.gold < price) return refuse(this, `Ouro insuficiente: custa ${price} (o ouro da mochila).`);
    this.askServer({ t: "cbuy", id, price });
    return true;
  },

  onConsignMsg(message: NetMessage): void {
    const { l, max = CONSIGN.max, fee = CONSIGN.fee } = message;
    if (message.t !== "cnews" && Array.isArray(l)) this.consign = { l: inOldOrder(this.consign, l), max, fee };
    handle(HANDLERS, this, message);
    if (this.ui.panelMode === "consign") this.ui.refresh();
  },
});

/** What is new joins the end: nothing moves under a finger. */
function inOldOrder(before: ConsignBoard | null, now: ConsignBoard["l"]): ConsignBoard["l"] {
  const place = new Map(before?.l.map(({ id }, i) => [id, i]));
  return now
    .map((offer, i) => ({ offer, at: place.get(offer.id) ?? 1e6 + i }))
    .sort((a, b) => a.at - b.at)
    .map(({ offer }) => offer);
}

const DONE: { readonly [op: string]: (goods: string, price: number) => string } = {
  sell: (goods, price) => `${goods} à venda por ${price} de ouro com a ${CONSIGN.name}.`,
  take: (goods) => `Você retirou ${goods} da consignação.`,
  buy: (goods, price) => `Você comprou ${goods} por ${price} de ouro.`,
};

const soldLine = ({ buyer, item, price, net, fee }: Partial<ToClient["csold"]>, away?: boolean): string =>
  `${away ? AWAY : ""}${buyer} comprou ${item ? itemLine(item) : "item"} por ${price}: ${net} de ouro no seu banco (taxa ${fee}).`;

const HANDLERS: ServerHandlers = {
  cok(game, message) {
    const { op = "", price = 0, l, give, get } = message;
    if (!game.applyTradeResult(message)) return;
    game.sound.play("coin");
    if (l) game.state.consign = l.filter(({ mine }) => mine).map(({ mine: _, ...offer }) => offer);
    const goods = give?.[0] ?? get?.[0];
    const text = goods && DONE[op]?.(itemLine(goods), price);
    if (text) game.ui.log(text, GAINED);
  },

  cerr(game, { err }) {
    game.ui.log(err, FAILURE);
    game.sound.play("fail");
  },

  csold(game, sale) {
    if (!applySale(game.state, sale)) return;
    if (game.consign) game.consign.l = game.consign.l.filter(({ id }) => id !== sale.id);
    game.goodsMoved();
    game.sound.play("coin");
    game.ui.chatLine(WHO, soldLine(sale, sale.away), GOLD);
  },

  cnews(game, { l = [] }) {
    for (const sale of l.slice(-NEWS)) game.ui.chatLine(WHO, soldLine(sale, true), GOLD);
  },
};
