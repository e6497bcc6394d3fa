import { REFUSAL } from "../base/text-colors";
import type { Game } from "../game/types";

/** Says why not. Answers false, as whoever refuses does. */
export function refuse(game: Game, text: string, color = REFUSAL): false {
  game.ui.log(text, color);
  game.sound.play("fail");
  return false;
}
