import type { Game } from "../game/types";
import type { CombatOps } from "./operations";

/**
 * Declares a set of the game's fighting operations. Inside them `this` is the game.
 * Each must fit its line in `CombatOps`, through which everybody else knows it.
 */
export const combatFeature = <T extends Partial<CombatOps>>(ops: T & ThisType<Game>): T => ops;
