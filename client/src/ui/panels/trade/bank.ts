/*
 * Shows the bag beside a store and moves stacks and gold between them. One set of methods serves
 * both stores: the argument `house` means the island's chest, anything else the bank's vault.
 * `storeGridHtml` draws either list as numbered cells, and `bindBank` turns a tapped number back
 * into a stack and hands it to `deposit` or `withdraw`. Gold moves only at the bank, since its
 * buttons are not drawn for the chest.
 */
import { escapeHtml } from "../../../base/text";
import { BAG_SLOTS, BANK_SLOTS, itemName, itemTier } from "../../../data";
import type { ItemStack } from "../../../data/types";
import { hudFeature } from "../../hud/feature";
import { data, onData } from "../../markup";
import type { PanelMode } from "../../types";
import { PANEL_MODES } from "../modes";
import { shownStacks } from "./shown-goods";

/** Cells that a grid shows at least. */
const LEAST = 12;

/** What else one does at a bank, as soon as there is something to open. */
const SERVICES: readonly (readonly [mode: PanelMode, label: string])[] = [
  ["mail", "Correio (enviar a quem está offline)"],
  ["company", "Cofre da companhia"],
];

/** The bag beside a store: the bank's vault, or the chest of the player's island. */
export const bankPanelOps = hudFeature({
  htmlBank(arg?: unknown): string {
    const { game } = this;
    if (!game) return "";
    const house = (arg ?? this.panelArg) === "house";
    // Has to come before the store is read: without an island there is no chest to list.
    if (house && !game.state.ilha) return `<p class="cnote">Sem ilha, sem baú seguro: fale com a Arquiteta Lia.</p>`;
    const { inv, gold, bank } = game.state;
    const store = game.storage(house ? "house" : "bank");
    const button = (what: string, label: string): string =>
      `<button type="button" class="btn"${data("bkgold", what)}>${label}</button>`;
    // A service whose panel mode has no `html` gets no button, and with none left the whole row is
    // omitted.
    const services = SERVICES.filter(([mode]) => PANEL_MODES[mode].html).map(
      ([mode, label]) => `<button type="button" class="btn"${data("bkgo", mode)}>${label}</button>`,
    );
    return (
      `<div class="stores"><div><div class="baghead"><b>Mochila</b><span>${inv.length}/${BAG_SLOTS}</span><span class="gold">${gold} ouro</span></div>` +
      `${this.storeGridHtml(inv, "dep")}<p class="muted small">Toque num item para guardar. Peso ${Math.round(game.weight())} / ${Math.round(game.maxWeight())} kg</p></div>` +
      `<div><div class="baghead"><b>${house ? "Baú da ilha" : "Cofre"}</b><span>${store.length}/${house ? game.ilhaSlots() : BANK_SLOTS}</span>` +
      `${house ? "" : `<span class="gold">${bank.gold} ouro</span>`}</div>${this.storeGridHtml(store, "wd")}` +
      (house
        ? `<p class="muted small">Só você abre este baú. Ele cresce com a casa: 40, 80 e 125 espaços.</p>`
        : `<div class="btns">${button("all", "Guardar todo o ouro")}${button("100", "Sacar 100")}${button("out", "Sacar tudo")}</div>`) +
      `</div></div>${!house && services.length ? `<div class="btns services">${services.join("")}</div>` : ""}`
    );
  },

  // `control` becomes the name of the data attribute and so sets the direction of a tap: `dep`
  // puts the stack into the store, `wd` takes it out.
  storeGridHtml(list: readonly ItemStack[], control: "dep" | "wd"): string {
    // With 5 stacks the grid has 5 filled and 7 empty cells; with 30 it has 30. Empty cells carry
    // no data attribute, so no index past the end of the list can be tapped.
    const cells = Array.from({ length: Math.max(LEAST, list.length) }, (_, i) => {
      const stack = list[i];
      if (!stack) return `<div class="islot empty"></div>`;
      const count = stack.qty > 1 ? `<b class="qty">${stack.qty}</b>` : "";
      return (
        `<div class="islot t${itemTier(stack)}${stack.exc ? " exc" : ""}"${data(control, i)} title="${escapeHtml(itemName(stack))}">` +
        `${this.icon(stack)}${this.tierTag(stack)}${count}</div>`
      );
    });
    return `<div class="grid">${cells.join("")}</div>`;
  },

  bindBank(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    // Must choose the same store as `htmlBank` did, or a cell's number would be looked up in the
    // wrong list.
    const kind = this.panelArg === "house" ? "house" : "bank";
    const inBag = shownStacks(() => game.state.inv);
    const inStore = shownStacks(() => game.storage(kind));
    onData(panel, "dep", (index) => this.panelAction(() => game.deposit(inBag(index), kind)));
    onData(panel, "wd", (index) => this.panelAction(() => game.withdraw(inStore(index), kind)));
    onData(panel, "bkgold", (what) => {
      const { gold, bank } = game.state;
      // A positive sum goes into the vault, a negative one comes out. With 250 in the bag and 900
      // in the vault, `all` gives 250, `out` gives -900, and the remaining button gives -100. Both
      // amounts are read at the tap, not at the drawing.
      const sum = what === "all" ? gold : what === "out" ? -bank.gold : -100;
      this.panelAction(() => game.bankGold(sum));
    });
    onData(panel, "bkgo", (mode) => this.openPanel(mode as PanelMode));
  },
});
