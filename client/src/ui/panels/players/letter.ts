/*
 * Writes and wires the letter form: recipient, gold, attached stacks, postage, and the bag to pick
 * from. The draft lives in `mailTo`, `mailGold` and `mailSel`; `readLetter` copies the inputs into
 * it before a redraw, and `htmlMail` writes them back. Rows and cells carry indexes into the bag,
 * which `bindMail` resolves through a copy taken when it binds. Sending hands the draft to the
 * game without emptying it; that is the separate step of `clearLetter`.
 */
import { fresh } from "../../../base/install";
import { escapeHtml } from "../../../base/text";
import { FAILURE } from "../../../base/text-colors";
import { BANK_HINT, nearBank } from "../../../data/bankers";
import type { ItemStack } from "../../../data/types";
import { NAME_MAX } from "../../../net/rules/messages";
import { MAIL, mailPostage, mailRefusal } from "../../../net/rules/refusals";
import { byId, onClick, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import type { Hud } from "../../hud/hud";
import { data, onData } from "../../markup";
import {
  bagCells,
  type Choice,
  chosenPlaces,
  goldFrom,
  nameOf,
  stillThere,
  toggleStack,
  whyOffline,
} from "./bag-choice";

const NOTE =
  `<p class="cnote hint">Mande itens ou ouro a qualquer personagem deste servidor, mesmo offline: chega no banco dele, com aviso no chat. ` +
  `Selo de ${MAIL.stamp} de ouro + ${MAIL.fee}% do ouro enviado. Até ${MAIL.items} itens por carta; animais não viajam.</p>`;

const costLine = (sum: number, gold: number): string =>
  `Selo e taxa: ${mailPostage(sum)} de ouro (sai da mochila; você tem ${gold}).`;

/** A letter with goods. */
export const letterPanelOps = hudFeature({
  mailSel: fresh((): Choice => new Map()),
  mailGold: 0,
  mailTo: "",

  /** It is on its way: the next one begins empty. */
  clearLetter(): void {
    // Only goods and gold are emptied: `mailTo` keeps the name, so another letter to the same
    // character needs no retyping.
    this.mailSel = new Map();
    this.mailGold = 0;
    if (this.panelMode === "mail") this.freshPanel();
  },

  htmlMail(): string {
    const { game } = this;
    if (!game) return "";
    if (!game.mailReady(true))
      return `${NOTE}<p class="cnote warn">O correio só funciona online. ${whyOffline(this, "Este servidor não tem correio.")}</p>`;
    const { inv, gold } = game.state;
    const choice = stillThere(this.mailSel, inv);
    this.mailSel = choice;
    // Away from a bank the letter can still be prepared; only the send button is disabled.
    const atBank = nearBank(game.pos.x, game.pos.z);
    // The row number is the stack's place in the bag, the same numbering as the cells below, so
    // `bindMail` can resolve both through one copy.
    const rows = [...choice].map(([stack, qty]) => letterRow(this, stack, qty, inv.indexOf(stack)));
    return (
      (atBank ? "" : `<p class="cnote warn">Para enviar, fale com ${escapeHtml(BANK_HINT)}.</p>`) +
      `<div class="btns letter"><label class="tfield wide"><span>Para</span><input type="text" id="mto" maxlength="${NAME_MAX}" autocomplete="off" placeholder="nome do personagem" value="${escapeHtml(this.mailTo)}"></label>` +
      `<label class="tfield"><span>Ouro</span><input type="number" id="mgold" inputmode="numeric" min="0" max="${gold}" value="${this.mailGold}"></label>` +
      `<button type="button" class="btn main" id="msend"${atBank ? "" : " disabled"}>Enviar carta</button></div>` +
      `<p class="muted" id="mcost">${costLine(this.mailGold, gold)}</p>` +
      `<p class="baghead"><b>Na carta (${choice.size}/${MAIL.items})</b></p>` +
      (rows.length
        ? `<div class="rows">${rows.join("")}</div>`
        : `<p class="muted">Toque nos itens da mochila para pôr na carta.</p>`) +
      `<p class="baghead"><b>Mochila</b></p>` +
      bagCells(this, inv, {
        control: "mi",
        refusal: mailRefusal,
        chosen: (stack) => choice.has(stack),
        part: (stack) => choice.get(stack),
        empty: "vazia",
      }) +
      NOTE
    );
  },

  /** What was typed, before the panel is written anew. */
  readLetter(panel: HTMLElement): void {
    this.mailTo = query<HTMLInputElement>("#mto", panel)?.value ?? this.mailTo;
    // The limit passed here is that of a letter, not the gold in hand as in the gift panel; the
    // cost line tells the player what he holds.
    this.mailGold = goldFrom(query<HTMLInputElement>("#mgold", panel)?.value, MAIL.goldMax);
  },

  bindMail(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    const shown = [...game.state.inv];
    // Taps on a cell or on "Tirar" go through here. The typed text has to be read first, since the
    // redraw fills the fields from the draft.
    const change = (action: () => void): void => {
      this.readLetter(panel);
      action();
      this.freshPanel();
    };
    onData(panel, "mi", (index) =>
      change(() => {
        const stack = shown[Number(index)];
        // The limit stops only a stack that is not yet in the letter; with a full letter, a tap on
        // a chosen one must still reach `toggleStack`. The quantity is answered with the whole
        // stack, and the row's own field can lower it afterwards.
        const full = stack && !this.mailSel.has(stack) && this.mailSel.size >= MAIL.items;
        if (full) this.log(`No máximo ${MAIL.items} itens por carta.`, FAILURE);
        else toggleStack(this.mailSel, stack, MAIL.items, (all) => all.qty ?? 1);
      }),
    );
    onData(panel, "mdrop", (index) => change(() => void this.mailSel.delete(shown[Number(index)] as ItemStack)));
    for (const field of panel.querySelectorAll<HTMLInputElement>("input[data-mqty]"))
      field.onchange = () => {
        const stack = shown[Number(field.dataset["mqty"])];
        // For a stack of 20, typing 50 gives 20, 7.9 gives 7, and 0, -3 or an empty field give 1.
        const qty = Math.min(stack?.qty ?? 1, Math.max(1, Math.trunc(Number(field.value)) || 1));
        if (stack) this.mailSel.set(stack, qty);
        // No redraw follows here, so the field itself has to show the corrected number.
        field.value = String(qty);
      };
    const gold = query<HTMLInputElement>("#mgold", panel);
    if (gold)
      gold.oninput = () => {
        // Only the cost text is renewed while typing: a redraw at each digit would replace the
        // field under the cursor.
        this.readLetter(panel);
        const cost = byId("mcost");
        if (cost) cost.textContent = costLine(this.mailGold, game.state.gold);
      };
    onClick(panel, "#msend", () => {
      this.readLetter(panel);
      const { inv } = game.state;
      // The bag may have changed since the last drawing, so the choice is matched again before it
      // is turned into places.
      this.mailSel = stillThere(this.mailSel, inv);
      game.mailSend(this.mailTo, chosenPlaces(this.mailSel, inv), this.mailGold);
    });
  },
});

function letterRow(hud: Hud, stack: ItemStack, qty: number, index: number): string {
  // A stack without `qty` counts as one, and a single piece gets no number field because there is
  // nothing to divide.
  const all = stack.qty ?? 1;
  const amount =
    all > 1
      ? `<input type="number" class="few" inputmode="numeric" min="1" max="${all}" value="${qty}"${data("mqty", index)}> de ${all}`
      : "";
  return (
    `<div class="vrow">${hud.iconT(stack)}<span>${nameOf(stack)}</span>${amount}` +
    `<button type="button" class="btn"${data("mdrop", index)}>Tirar</button></div>`
  );
}
