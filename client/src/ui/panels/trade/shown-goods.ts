import type { ItemStack } from "../../../data/types";
import type { Game } from "../../../game/types";

/** Lists that change under the finger: a row stands for the goods that it showed, not for a place in the bag. */

/**
 * Remembers a list as it is shown now. The answer finds the present place of what the row with an index stood for;
 * −1 when it has gone.
 */
export function shownStacks(list: () => readonly ItemStack[]): (index: string) => number {
  const shown = [...list()];
  return (index) => {
    const stack = shown[Number(index)];
    return stack ? list().indexOf(stack) : -1;
  };
}

/** The same for the pieces that one wears: whether the slot still holds what its row showed. */
export function shownPieces({ state }: Game): (slot: string) => boolean {
  const shown: Record<string, unknown> = { ...state.equip };
  return (slot) => !!shown[slot] && (state.equip as Record<string, unknown>)[slot] === shown[slot];
}
