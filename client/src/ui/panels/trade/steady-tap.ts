import type { ItemStack } from "../../../data/types";
import type { Game } from "../../../game/types";

/**
 * Taps on lists that change under the finger. A row stands for the goods that it showed, not for a place in the bag;
 * and when it has gone, the next one does not inherit its taps.
 */

/** For so long, ms, a place (within some px) is still the old row's. */
const SETTLES = 400;
const NEAR = 12;

/** Where and when a row left its list last. */
const left = { x: 0, y: 0, time: Number.NEGATIVE_INFINITY };

/** A row goes with this tap. */
export function rowLeaves({ clientX, clientY, timeStamp }: MouseEvent): void {
  left.x = clientX;
  left.y = clientY;
  left.time = timeStamp;
}

/** Whether a tap was meant for a row that has just gone. Scripts click elements, not places: theirs always count. */
export const isSlip = ({ detail, clientX, clientY, timeStamp }: MouseEvent): boolean =>
  detail !== 0 && timeStamp - left.time < SETTLES && Math.hypot(clientX - left.x, clientY - left.y) < NEAR;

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
