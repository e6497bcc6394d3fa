/*
 * Builds and binds the panel for emptying a corpse or chest: gold and items with a button each,
 * one button for everything and one for skinning. Item buttons carry their index in the corpse's
 * list, which holds only until that list changes, so the panel is drawn again after each action if
 * it is still open on loot.
 */
import { nowSeconds } from "../../../base/clock";
import { decimal, escapeHtml } from "../../../base/text";
import { itemName, itemWeight, SKIN } from "../../../data";
import { some } from "../../../data/grammar";
import { nameOfItem } from "../../../data/names";
import type { Corpse } from "../../../game/types";
import { onClick } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { ICONS } from "../../icons/icon-set";
import { data, onData } from "../../markup";
import { corpseOf } from "../modes";

const takeButton = (what: "gold" | number): string =>
  `<button type="button" class="btn"${data("take", what)}>Pegar</button>`;

/** What the hide and meat of a creature would give: "2 couro, 1 carne crua". */
const skinYields = (type: string): string =>
  Object.entries(SKIN[type] ?? {})
    .map(([id, n]) => `${n} ${nameOfItem(id).toLowerCase()}`)
    .join(", ");

export const lootPanelOps = hudFeature({
  // A caller may pass the corpse to show; otherwise it is found from the panel's argument, as
  // bindLoot does.
  htmlLoot(shown?: Corpse): string {
    const { game } = this;
    const corpse = shown ?? corpseOf(this, this.panelArg);
    if (!game || !corpse) return "";
    const rows = corpse.items.map((stack, index) => {
      const count = stack.qty > 1 ? `${stack.qty}x ` : "";
      return (
        `<div class="vrow">${this.iconT(stack)}<span>${count}${escapeHtml(itemName(stack))}` +
        `<small>${decimal(itemWeight(stack))} kg</small></span>${takeButton(index)}</div>`
      );
    });
    // Gold goes on top after the item rows are made, so their indexes still match the corpse's
    // list.
    if (corpse.gold)
      rows.unshift(
        `<div class="vrow"><i class="micon svgi gold">${ICONS.coins}</i><span>${some(corpse.gold, "moeda")} de ouro</span>${takeButton("gold")}</div>`,
      );
    const buttons: string[] = [];
    if (rows.length) buttons.push(`<button type="button" class="btn main"${data("take", "all")}>Pegar tudo</button>`);
    // Offered once per corpse, and only for kinds that SKIN lists.
    if (!corpse.skinned && SKIN[corpse.type])
      buttons.push(
        `<button type="button" class="btn" data-skin>Esfolar (${escapeHtml(skinYields(corpse.type))})</button>`,
      );
    const what = corpse.type === "chest" ? "baú" : "corpo";
    // Worked out at drawing time: until 130.4 at second 100 gives 30, and a moment already past
    // gives 0. An infinite until stays infinite, so the line about vanishing is left out.
    const left = Math.max(0, Math.round(corpse.until - nowSeconds()));
    const end = Number.isFinite(left) ? ` O ${what} some em ${left} s.` : "";
    return (
      `<div class="rows">${rows.join("") || `<p class="cnote">O ${what} está vazio.</p>`}</div>` +
      `<div class="btns">${buttons.join("")}</div>` +
      `<p class="muted small">Peso: ${decimal(game.weight())} / ${game.maxWeight()} kg.${end}</p>`
    );
  },

  bindLoot(panel: HTMLElement): void {
    const { game } = this;
    const corpse = corpseOf(this, this.panelArg);
    if (!game || !corpse) return;
    onData(panel, "take", (what) => {
      // The button's value arrives as text: "all" and "gold" pass through, and "2" becomes index
      // 2.
      game.takeLoot(corpse, what === "all" || what === "gold" ? what : Number(what));
      // Taking the last thing may have closed the panel.
      if (this.panelMode === "loot") this.renderPanel();
    });
    onClick(panel, "[data-skin]", () => {
      game.skinCorpse(corpse);
      this.renderPanel();
    });
  },
});
