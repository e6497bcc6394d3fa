import type { Game } from "../game";

/** What the player presses before somebody built it: one line, and nothing is consumed. */
export const notYet = (game: Game): void => game.hint("Ainda não disponível.", "#aaaaaa");
