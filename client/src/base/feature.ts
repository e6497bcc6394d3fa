import type { Game } from "../game/types";

/**
 * Declares a set of operations of the game. Inside them `this` is the game.
 * Write the return type of every operation: the game's own type is made of these sets. `start/features` lists them.
 */
export const feature = <T extends object>(ops: T & ThisType<Game>): T => ops;
