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

/** How news begins that came to somebody who was not there. */
export const AWAY = "Enquanto você estava fora, ";

/** Says why something is not done. */
export function refuse(game: Game, text: string): false {
  game.ui.log(text, FAILURE);
  return false;
}

/** Whether the server has a feature for accounts, and the player has one. Says which of the two is missing. */
export function hasService(game: Game, feature: string, missing: { server: string; account: string } | false): boolean {
  const { net } = game;
  if (game.netHas(feature) && net?.account) return true;
  return missing ? refuse(game, net?.connected && net.account ? missing.server : missing.account) : false;
}
