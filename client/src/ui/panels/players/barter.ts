/*
 * Draws a running trade as two offers above the player's bag, and turns taps and the gold field
 * into new offers. The own choice is kept by stack rather than by place, because the bag may shift
 * while the panel is open; places are worked out only when an offer is sent. barterChoice brings
 * that choice up to date and has to run before an offer is built from it. Confirming remembers the
 * other side's lines, so that later changes in them can be marked.
 */
import { fresh } from "../../../base/install";
import { escapeHtml } from "../../../base/text";
import type { ItemStack } from "../../../data/types";
import { goodsKey } from "../../../net/rules/goods";
import type { TradeSession, TradeSide } from "../../../net/types";
import { onClick, query } from "../../dom";
import { hudFeature } from "../../hud/feature";
import type { Hud } from "../../hud/hud";
import { onData } from "../../markup";
import {
  bagCells,
  type Choice,
  chosenPlaces,
  goldField,
  goldFrom,
  goodsLine,
  stillThere,
  toggleStack,
} from "./bag-choice";

/**
 * Most stacks in one offer. At the limit a chosen stack can still be taken out, as toggleStack
 * tries removal first.
 */
const MOST = 48;

/**
 * The quantity is part of the key: if 5 of something become 3, the key differs and the line is
 * marked as changed.
 */
const lineKey = (stack: ItemStack): string => `${goodsKey(stack)}×${stack.qty}`;

/** The offers of a trade as they were when the player last agreed to them. */
interface Agreed {
  trade: TradeSession["id"] | null;
  lines: Set<string>;
}

/** Two offers side by side, and the bag to choose from. */
export const barterPanelOps = hudFeature({
  /** The own offer by stack, and the draft that it stands for. */
  barterSel: fresh((): Choice => new Map()),
  barterDraft: null as TradeSession["draft"] | null,
  barterAgreed: fresh((): Agreed => ({ trade: null, lines: new Set() })),

  /** The own offer. Somebody else may have made it: then it is read by its places in the bag. */
  barterChoice(): Choice {
    const { game } = this;
    const trade = game?.trade;
    if (!game || !trade) return new Map();
    const { inv } = game.state;
    // Compared by identity: another draft object means that the offer was made elsewhere, so the
    // choice is rebuilt from it. The same object keeps the choice as it stands.
    if (this.barterDraft !== trade.draft) {
      this.barterDraft = trade.draft;
      this.barterSel = new Map(
        trade.draft.items.flatMap(({ i, qty }): [ItemStack, number][] => (inv[i] ? [[inv[i], qty]] : [])),
      );
    }
    // Drops stacks that have left the bag and lowers quantities to what remains: 8 chosen of a
    // stack now holding 5 becomes 5. This makes a new Map, so callers must use the returned one
    // and not one held from before.
    this.barterSel = stillThere(this.barterSel, inv);
    return this.barterSel;
  },

  htmlTrade(): string {
    const { game } = this;
    const trade = game?.trade;
    if (!game || !trade) return "";
    const { inv, gold } = game.state;
    const choice = this.barterChoice();
    const { mine, theirs, name, draft } = trade;
    // Marks are drawn on the other side only, and only if the remembered agreement belongs to this
    // very trade; null marks nothing. The gold field is held to what the bag has: a draft of 500
    // with 300 in the bag shows 300.
    return (
      `<div class="stores">${sideHtml(this, "Você oferece", mine, null)}` +
      `${sideHtml(this, `${escapeHtml(name)} oferece`, theirs, this.barterAgreed.trade === trade.id ? this.barterAgreed.lines : null)}</div>` +
      `<div class="btns deal">${goldField("trgold", Math.min(draft.gold, gold), gold)}` +
      `<button type="button" class="btn main" id="trok"${mine.ok ? " disabled" : ""}>${mine.ok ? "Confirmado" : "Confirmar troca"}</button>` +
      `<button type="button" class="btn danger" id="trno">Cancelar</button></div>` +
      `<p class="baghead"><b>Sua mochila — toque para oferecer ou retirar</b></p>` +
      bagCells(this, inv, {
        control: "ti",
        chosen: (stack) => choice.has(stack),
        // A chosen part of a stack shows as a fraction, such as 3/10; a whole stack shows its
        // plain number.
        part: (stack) => choice.get(stack),
        empty: "vazia",
      }) +
      `<p class="muted small">Qualquer mudança desfaz as confirmações. O servidor confere os itens e troca tudo de uma vez.</p>`
    );
  },

  bindTrade(panel: HTMLElement): void {
    const { game } = this;
    if (!game) return;
    // A copy of the bag in the order in which the cells were drawn. A tapped cell sends its index,
    // and after a potion is used up the live list could have another stack there.
    const shown = [...game.state.inv];
    // Taken when the panel is bound, so a confirmation carries the v that belongs to this drawing
    // and not one that came in since.
    const version = game.trade?.v;
    const offer = (gold: number): void => {
      game.tradeOffer(chosenPlaces(this.barterSel, game.state.inv), gold);
      // The new draft is what was chosen here.
      this.barterDraft = game.trade?.draft ?? null;
    };
    onData(panel, "ti", (index) => {
      if (toggleStack(this.barterChoice(), shown[Number(index)], MOST)) offer(game.trade?.draft.gold ?? 0);
    });
    const field = query<HTMLInputElement>("#trgold", panel);
    if (field)
      field.onchange = () => {
        // Called for its effect: it refreshes barterSel, from which the offer below is built.
        this.barterChoice();
        offer(goldFrom(field.value, game.state.gold));
      };
    onClick(panel, "#trok", () => {
      const { trade } = game;
      if (trade) this.barterAgreed = { trade: trade.id, lines: new Set(trade.theirs.items.map(lineKey)) };
      game.tradeConfirm(version);
    });
    onClick(panel, "#trno", () => game.tradeCancel());
  },
});

/** What changed since the player agreed stays marked until he agrees again. */
function sideHtml(hud: Hud, title: string, { items, gold, ok }: TradeSide, agreed: Set<string> | null): string {
  // With no agreement to compare with, nothing counts as changed.
  const lines = items.map((stack) => goodsLine(hud, stack, agreed !== null && !agreed.has(lineKey(stack))));
  return (
    `<section class="offer${ok ? " agreed" : ""}"><div class="baghead"><b>${title}</b>` +
    `<span class="${ok ? "ok" : "muted"}">${ok ? "✓ confirmou" : "aguardando"}</span></div>` +
    `${lines.join("") || `<p class="muted">nada</p>`}${gold > 0 ? `<p class="gold">${gold} de ouro</p>` : ""}</section>`
  );
}
