import { DIARIO_GOAL_IDS } from "../game/rules/aims/guide-record";
import { newCharacter } from "../game/rules/creation";
import type { CharacterState, Game } from "../game/types";
import type { DebugApi } from "./types";

/** Replaces the character of the running game by a fresh one in the town square, with nothing left of the old. */
export function freshCharacter(dbg: DebugApi, template: string, name: string): CharacterState {
  const game: Game = dbg.g;
  dbg.clearCD();
  for (const pet of [...game.pets]) dbg.remove(pet);
  if (game.mount) game.toggleMount();

  const state = newCharacter(name, "#2f6fd6", "#e0ac7e", template);
  Object.assign(state.opts, { autoLoot: false, autoSkin: false });
  state.tut = { step: 7, n: 0, t: 0, done: true };
  state.diario = { got: Object.fromEntries(DIARIO_GOAL_IDS.map((goal) => [goal, 0])) };
  game.state = state;
  game.pets = [];
  game.resetPlayer();
  game.ui.tutRefresh();
  game.cancelPlacing();
  game.setGhost(false, true);
  game.applyGhostMats(false);
  game.restorePets();
  dbg.tp(0, 6);
  game.refreshEquipVisual();
  game.ui.refresh();
  return game.state;
}
