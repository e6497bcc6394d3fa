/*
 * Draws the consignment board in three tabs and sends purchases, withdrawals and new offers to the
 * game. The listings in game.consign are split by their mine flag into what can be bought and what
 * can be taken back; the selling tab works from the bag. The stack picked for sale is kept in cSel
 * as the object itself, across redraws, and is looked up in the bag again when it is sold. Prices
 * are remembered from the moment the panel is bound, so a purchase names the sum that was on show.
 */
import { escapeHtml } from "../../../base/text";
import { CONSIGN, consignFee } from "../../../data/consignment";
import type { ItemStack } from "../../../data/types";
import { checkConsign } from "../../../net/rules/refusals";
import type { ConsignBoard, ConsignListing } from "../../../net/types";
import { byId, onClick, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { ICONS } from "../../icons/icon-set";
import { type ControlData, data, onData } from "../../markup";
import { bagCells, nameOf, whyOffline } from "./bag-choice";

const NOTE =
  `<p class="cnote hint">Deixe um item com preço: outro jogador compra mesmo com você offline. O ouro vai para o seu banco, menos a taxa de ${CONSIGN.fee}%, e o chat avisa você. ` +
  `Até ${CONSIGN.max} ofertas por personagem. Itens abençoados e os comprados na loja para contratos não entram.</p>`;

/**
 * Escapes its text, so callers pass plain words and no markup.
 */
const warn = (text: string): string => `<p class="cnote warn">${escapeHtml(text)}</p>`;

/** The broker's board: what others sell, what one could sell, what one has for sale. */
export const consignPanelOps = hudFeature({
  /** The stack that is to be sold. */
  cSel: null as ItemStack | null,

  htmlConsign(): string {
    const { game } = this;
    if (!game) return "";
    // Two things are needed: the server must offer the feature and the player must be in an
    // account. whyOffline picks the sentence for the one that fails.
    if (!game.netHas("consignacao") || !game.net?.account)
      return `${NOTE}${warn(`A consignação só funciona online. ${whyOffline(this, "Este servidor não tem consignação.")}`)}`;
    const { consign } = game;
    // No board yet is not the same as an empty one: this is the waiting text, while an empty list
    // gets its tabs and a line saying so.
    if (!consign) return `${NOTE}<p class="muted">Consultando as ofertas…</p>`;
    const own = consign.l.filter(({ mine }) => mine);
    const others = consign.l.filter(({ mine }) => !mine);
    const tabs = [
      ["comprar", "Comprar", ICONS.coins, String(others.length)],
      ["vender", "Vender", ICONS.bag],
      ["minhas", "Minhas ofertas", ICONS.scroll, String(own.length)],
    ] as const;
    const tab = this.subTab(tabs, "comprar");
    const body =
      tab === "vender"
        ? this.consignSaleHtml(own.length, consign)
        : tab === "minhas"
          ? this.offersHtml(own, "ctake", "Você não tem ofertas.") +
            `<p class="muted small">${own.length}/${consign.max} ofertas.</p>`
          : this.offersHtml(others, "cbuy", "Nenhuma oferta de outros jogadores agora.");
    return `${this.tabsHtml(tabs, tab)}${body}${NOTE}`;
  },

  // Serves two tabs; control decides the label of the button, the data it carries and whether the
  // price matters.
  offersHtml(list: readonly ConsignListing[], control: keyof ControlData & ("cbuy" | "ctake"), none: string): string {
    const gold = this.game?.state.gold ?? 0;
    const rows = list.map(({ id, item, price, seller, mine }) => {
      // With 90 gold in the bag a price of 100 disables the button, and one of 90 does not. Taking
      // back an own offer is not held up by its price.
      const short = control === "cbuy" && gold < price;
      const button =
        `<button type="button" class="btn main"${data(control, String(id))}` +
        `${short ? ` disabled title="Ouro insuficiente na mochila"` : ""}>${control === "cbuy" ? "Comprar" : "Retirar"}</button>`;
      const words =
        `<b>${nameOf(item)}${(item.qty ?? 1) > 1 ? ` ×${item.qty}` : ""}</b>` +
        `<small>${mine ? "sua oferta" : `de ${escapeHtml(seller || "?")}`}</small>`;
      return `<div class="vrow good">${this.thingHtml(item, words)}<b class="gold">${price} ouro</b>${button}</div>`;
    });
    return rows.length ? `<div class="rows">${rows.join("")}</div>` : `<p class="muted">${none}</p>`;
  },

  consignSaleHtml(count: number, { max }: ConsignBoard): string {
    const inv = this.game?.state.inv ?? [];
    // The stack may have been used, moved or sold since it was picked. This has to happen before
    // the cells are drawn, or a form would appear for goods that are gone.
    if (this.cSel && !inv.includes(this.cSel)) this.cSel = null;
    const chosen = this.cSel;
    const grid = bagCells(this, inv, {
      control: "csel",
      refusal: checkConsign,
      // Compared by identity, so of two equal stacks only the tapped one is marked.
      chosen: (stack) => stack === chosen,
      empty: "mochila vazia",
    });
    if (!chosen) return `${grid}<p class="muted">Toque num item para pôr à venda (${count}/${max} ofertas).</p>`;
    // A single item gets no quantity field; bindConsign then takes 1 for the missing field.
    const qty = chosen.qty ?? 1;
    const amount =
      qty > 1
        ? `<label class="tfield"><span>Quantidade</span><input type="number" id="cqty" inputmode="numeric" min="1" max="${qty}" value="${qty}"></label>`
        : "";
    // The count is of own offers, so with the board's max reached the form stays but the button is
    // disabled.
    return (
      `${grid}<div class="forsale"><b>${nameOf(chosen)}</b><div class="btns">${amount}` +
      `<label class="tfield"><span>Preço (ouro)</span><input type="number" id="cprice" inputmode="numeric" min="1" max="${CONSIGN.priceMax}"></label>` +
      `<button type="button" class="btn main" id="csell"${count >= max ? " disabled" : ""}>Deixar à venda</button></div>` +
      `<p class="muted" id="cnet"></p></div>`
    );
  },

  bindConsign(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    // The bag in drawn order, because a cell only knows its index and the live list may shift
    // before the tap.
    const shown = [...game.state.inv];
    // Keyed by text, as ids come back from the markup as strings, while the value keeps the id in
    // its original form. Without a board the map is empty and taps on offers do nothing.
    const prices = new Map(game.consign?.l.map(({ id, price }) => [String(id), { id, price }]));
    onData(panel, "cbuy", (key) => {
      const offer = prices.get(key);
      // The price goes along with the id as it stood at binding, even if the board has been
      // replaced meanwhile.
      if (offer) game.consignBuy(offer.id, offer.price);
    });
    onData(panel, "ctake", (key) => {
      const offer = prices.get(key);
      if (offer) game.consignTake(offer.id);
    });
    onData(panel, "csel", (index) => {
      this.cSel = shown[Number(index)] ?? null;
      this.freshPanel();
    });
    const field = query<HTMLInputElement>("#cprice", panel);
    // Fractions are cut off, 12.7 to 12. An empty field gives 0, and a missing field or unreadable
    // text gives NaN.
    const price = (): number => Math.floor(Number(field?.value));
    if (field)
      field.oninput = () => {
        const net = byId("cnet");
        // The test for at least 1 fails for 0 and for NaN alike, so the line is emptied rather
        // than showing a nonsense sum. If the fee on 100 were 5, it would promise 95.
        const sum = price();
        if (net)
          net.textContent =
            sum >= 1 ? `Você recebe ${sum - consignFee(sum)} de ouro no banco (taxa ${consignFee(sum)}).` : "";
      };
    onClick(panel, "#csell", () => {
      // The place is looked up at the moment of selling, not when the stack was picked; -1 goes to
      // the game when nothing is selected or the stack has left.
      const index = this.cSel ? game.state.inv.indexOf(this.cSel) : -1;
      const qty = Number(query<HTMLInputElement>("#cqty", panel)?.value ?? 1);
      // A refused sale keeps the selection and what was typed, so the player can correct it; only
      // an accepted one clears cSel and redraws.
      if (!game.consignSell(index, qty, price())) return;
      this.cSel = null;
      this.freshPanel();
    });
  },
});
