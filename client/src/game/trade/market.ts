import { feature } from "../../base/feature";
import { roundHalfUp } from "../../base/numbers";
import { DENIED, GOLD } from "../../base/text-colors";
import {
  BULK,
  ITEMS,
  itemName,
  QUEST_DELIVER_ITEMS,
  sellUnit,
  VENDORS,
  vendorPrice,
  vendorSellMult,
} from "../../data/index";
import type { ItemPiece } from "../../data/types";
import { deedBuyBack } from "../../island/rules/estate";
import { putInto } from "../rules/bag";

/** Buying and selling. Both may be called anywhere: whoever opens a vendor's panel stands beside him. */
export const marketOps = feature({
  /** Gold for one purchase. Outposts keep their prices, whatever happens in the valley. */
  buyPrice(id: string, vendor: string): number {
    const factor = VENDORS[vendor]?.post ? 1 : this.events.priceMult();
    return roundHalfUp((vendorPrice(id, vendor) ?? 0) * factor);
  },

  buy(id: string, vendor: string): void {
    const item = ITEMS[id];
    if (!item) return;
    const { state, ui, sound } = this;
    const price = this.buyPrice(id, vendor);
    if (state.gold < price) {
      ui.log("Ouro insuficiente.", DENIED);
      sound.play("fail");
      return;
    }
    const count = BULK[id] ?? 1;
    // Deliveries do not count what was merely bought.
    const marks = item.stack && QUEST_DELIVER_ITEMS.has(id) ? ({ loja: 1 } as const) : null;
    if (!putInto(state.inv, id, count, marks)) {
      ui.log("Mochila cheia!", DENIED);
      return;
    }
    this.pay(price);
    sound.play("coin");
    ui.log(`Comprou ${count}x ${item.name} por ${price} de ouro.`, GOLD);
    ui.refresh();
  },

  /** What a vendor pays for one unit, before rounding. */
  sellUnitAt(piece: ItemPiece, vendor?: string): number {
    const deed = vendor === "lia" ? deedBuyBack(piece.id, this.state.ilha, this.srvNow()) : null;
    return deed ?? sellUnit(piece) * vendorSellMult(piece.id, vendor);
  },

  /** Sells one unit from the bag, or all of its stack. */
  sell(index: number, whole = false, vendor?: string): void {
    const { state, ui, sound } = this;
    const stack = state.inv[index];
    if (!stack) return;
    const count = whole ? stack.qty : 1;
    const total = roundHalfUp(this.sellUnitAt(stack, vendor) * count);
    this.earn(total);
    stack.qty -= count;
    if (stack.qty <= 0) state.inv.splice(index, 1);
    sound.play("coin");
    ui.log(`Vendeu ${count}x ${itemName(stack)} por ${total} de ouro.`, GOLD);
    this.tutEvent("sell", { id: stack.id });
    ui.refresh();
  },
});
