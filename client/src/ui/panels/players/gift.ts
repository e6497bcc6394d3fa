/*
 * Builds and wires the panel in which the player picks stacks from the bag and some gold for the
 * remote player whose id is in `panelArg`. The choice lives in `giftSel` and `giftGold`, outside
 * the markup, so it outlasts a redraw. `htmlGift` writes numbered cells, and `bindGift` must run
 * on the same bag state, because it ties those numbers to stacks. A successful send or a cancel
 * empties the choice and closes the panel.
 */
import { fresh } from "../../../base/install";
import { onClick, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { onData } from "../../markup";
import {
  askQuantity,
  bagCells,
  type Choice,
  chosenPlaces,
  goldField,
  goldFrom,
  nameOf,
  stillThere,
  toggleStack,
} from "./bag-choice";

const MOST = 12;

/** Goods for another player, who must accept them. */
export const giftPanelOps = hudFeature({
  giftSel: fresh((): Choice => new Map()),
  giftGold: 0,

  clearGift(): void {
    this.giftSel = new Map();
    this.giftGold = 0;
  },

  htmlGift(): string {
    const { game } = this;
    const player = game?.remotes.get(Number(this.panelArg));
    if (!game || !player) return "";
    const { inv, gold } = game.state;
    // The bag can change between two drawings, so the choice is matched against the present bag
    // before it is shown or counted.
    const choice = stillThere(this.giftSel, inv);
    this.giftSel = choice;
    const lines = [...choice].map(([stack, qty]) => `${nameOf(stack)}${qty > 1 ? ` ×${qty}` : ""}`);
    return (
      `<p class="cnote">Toque nos itens para escolher (até ${MOST}). ${nameOf({ id: player.name, qty: 1 })} precisa aceitar; o servidor confere e entrega na hora.</p>` +
      bagCells(this, inv, {
        control: "gi",
        chosen: (stack) => choice.has(stack),
        part: (stack) => choice.get(stack),
        empty: "mochila vazia",
      }) +
      `<p class="chosen">${lines.join(", ")}</p>` +
      `<div class="btns">${goldField("ggold", Math.min(this.giftGold, gold), gold)}` +
      `<button type="button" class="btn main" id="gsend">Enviar${choice.size ? ` (${choice.size})` : ""}</button>` +
      `<button type="button" class="btn danger" id="gno">Cancelar</button></div>`
    );
  },

  bindGift(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    // The cells carry only indexes; this copy keeps index 3 tied to the stack drawn there even if
    // the live bag shifts later.
    const shown = [...game.state.inv];
    const field = query<HTMLInputElement>("#ggold", panel);
    const readGold = (): void => {
      this.giftGold = goldFrom(field?.value, game.state.gold);
    };
    onData(panel, "gi", (index) => {
      // Must come before the redraw, which fills the field from `giftGold`: a sum just typed would
      // be lost otherwise.
      readGold();
      if (toggleStack(this.giftSel, shown[Number(index)], MOST, askQuantity)) this.freshPanel();
    });
    if (field) field.onchange = readGold;
    onClick(panel, "#gsend", () => {
      readGold();
      const choice = stillThere(this.giftSel, game.state.inv);
      // A falsy answer leaves the panel open and the choice intact, so the player can try again.
      if (!game.giftSendTo(Number(this.panelArg), chosenPlaces(choice, game.state.inv), this.giftGold)) return;
      this.clearGift();
      this.closePanel();
    });
    onClick(panel, "#gno", () => {
      this.clearGift();
      this.closePanel();
    });
  },
});
