import { installOperations, type Joined } from "../base/install";
import { Game } from "../game/game";
import type { GameOptions } from "../game/types";
import * as sets from "./sets";

/** Everything the game can do. Importing this file puts it on the `Game` class, once. */
installOperations(Game, Object.values(sets));

/** The same as a type: what `this` can do inside every set. */
export interface Features extends Joined<typeof sets> {}

export const createGame = (options: GameOptions): Game => new Game(options);
