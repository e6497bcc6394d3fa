/*
 * Quotes prices from the data functions while no deal goes through. Making, buying and selling end
 * in the hint and change nothing; a chance of 0 and a false `canCraft` say the same beforehand.
 */
import { feature } from "../../base/feature";
import { sellUnit, vendorPrice, vendorSellMult } from "../../data/index";
import type { ItemPiece, RecipeDef } from "../../data/types";
import { notYet } from "./not-yet";

/** Until things can be made, bought and sold. */
export const tradeOps = feature({
  craftToolNeed(_recipe: RecipeDef, _material?: string): { tool: string; tier: number } | null {
    return null;
  },
  craftChance(_recipe: RecipeDef, _material?: string): number {
    return 0;
  },
  canCraft(_recipe: RecipeDef, _times = 1, _material?: string): boolean {
    return false;
  },
  craft(_id: string, _material = "ferro"): boolean {
    notYet(this);
    return false;
  },
  buyPrice(id: string, vendor: string): number {
    // Without a vendor price the answer is 0, so callers get a number in either case.
    return vendorPrice(id, vendor) ?? 0;
  },
  buy(_id: string, _vendor: string): void {
    notYet(this);
  },
  buyFarm(_animal: string, _vendor: string): void {
    notYet(this);
  },
  sellUnitAt(stack: ItemPiece, vendor: string): number {
    // The price of one piece: a unit value of 10 and a multiplier of 0.5 give 5, with no rounding
    // here.
    return sellUnit(stack) * vendorSellMult(stack.id, vendor);
  },
  sell(_index: number, _whole = false, _vendor?: string): void {
    notYet(this);
  },
});
