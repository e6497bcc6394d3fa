import type { Game } from "../game/types";

/** Declares a set of the game's operations, as `game/feature` does. Write the return type of every operation. */
export const feature = <T extends object>(ops: T & ThisType<Game>): T => ops;
