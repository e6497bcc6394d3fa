import { feature } from "../../base/feature";
import { finite } from "../../base/numbers";

/** The carried gold: whole, and never below 0. Words, sounds and saving are the callers' own. */
export const purseOps = feature({
  /** Takes a price, if there is enough. */
  pay(price: number): boolean {
    const left = Math.floor(finite(this.state.gold, 0) - Math.max(0, finite(price, 0)));
    if (left < 0) return false;
    this.state.gold = left;
    return true;
  },

  earn(amount: number): void {
    this.state.gold = Math.max(0, Math.floor(finite(this.state.gold, 0) + Math.max(0, finite(amount, 0))));
  },
});
