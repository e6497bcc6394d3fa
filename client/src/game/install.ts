import { installOperations } from "../base/install";
import { Game } from "./game";

/** Puts the sets of operations on the class. Once, before the first game is made. */
export const installGame = (sets: readonly object[]): void => installOperations(Game, sets);
