import { FAILURE } from "../base/text-colors";
import type { Game } from "../game/types";
import type { ToClient } from "./rules/messages";
import type { NetMessage } from "./types";

/** What the game does with each message of a feature, by its type. Messages were read before: their fields are sound. */
export type ServerHandlers = {
  readonly [T in keyof ToClient]?: (game: Game, message: ToClient[T]) => void;
};

export function handle(handlers: ServerHandlers, game: Game, message: NetMessage): void {
  const run = Object.hasOwn(handlers, message.t) ? handlers[message.t as keyof ToClient] : undefined;
  (run as ((game: Game, message: NetMessage) => void) | undefined)?.(game, message);
}

/** Colours of what is said about playing together. */
export const NOTICE = "#9fe7ff";
export const ASKED = "#ffe27a";
export const GAINED = "#9aff6a";

/** Says why something is not done. */
export function refuse(game: Game, text: string): false {
  game.ui.log(text, FAILURE);
  return false;
}
