import { REFUSAL } from "../../base/text-colors";
import type { Game } from "../game";

/** Why something cannot be done: when it holds, and what the player reads then. A refusal without a text is silent. */
export type Refusal<Subject> = readonly [
  holds: (game: Game, subject: Subject) => unknown,
  text?: string | ((game: Game, subject: Subject) => string),
  color?: string,
];

/** Tells the first refusal of a list that holds; false when none does. */
export function refuses<Subject>(game: Game, list: readonly Refusal<Subject>[], subject: Subject): boolean {
  const found = list.find(([holds]) => holds(game, subject));
  if (!found) return false;
  const [, text, color = REFUSAL] = found;
  if (text) game.ui.log(typeof text === "string" ? text : text(game, subject), color);
  return true;
}
