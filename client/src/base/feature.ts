import type { Game } from "../game/types";

export { fresh, lasting } from "./install";

/**
 * Declares a feature of the game: its operations, inside which `this` is the game, and its plain fields. A field starts
 * anew with each character, unless it is `lasting`; lists and records are made by `fresh`.
 * Write the return type of every operation: the game's own type is made of these sets. The folder's `sets.ts` names them.
 */
export const feature = <T extends object>(ops: T & ThisType<Game>): T => ops;
