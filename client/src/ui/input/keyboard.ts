/*
 * Turns the window's key events into movement, attack and single acts. A keydown is handed to
 * `keyDown` as plain values; its answer decides whether the page sees the key, whether the code
 * joins `this.keys`, and which act `runKey` carries out. Keyup and blur take codes out again, and
 * `kbUpd` passes the set on to the game after each change.
 */
import { SKIN } from "../../data";
import type { Game } from "../../game/types";
import { hudFeature } from "../hud/feature";
import { corpseOf } from "../panels/modes";
import { type KeyAct, keyDown } from "./key-map";

/**
 * Looks at the ancestors too, since the target may be an element inside an editable one.
 */
const isTyping = (target: EventTarget | null): boolean =>
  target instanceof Element && target.closest("input, textarea, select, [contenteditable]") !== null;

export const keyboardOps = hudFeature({
  setupKeyboard(): void {
    window.addEventListener("keydown", (event) => {
      const { game } = this;
      const { act, hold, keep } = keyDown(
        {
          code: event.code,
          repeat: event.repeat,
          shift: event.shiftKey,
          command: event.ctrlKey || event.altKey || event.metaKey,
          typing: isTyping(event.target),
        },
        {
          game: !!game,
          panel: this.chatOpen ? "chat" : this.panelMode,
          hasTarget: !!game?.target,
          warMode: !!game?.state.opts.warMode,
        },
      );
      if (keep) event.preventDefault();
      if (hold) {
        this.keys.add(event.code);
        this.kbUpd();
      }
      // An act comes only while a game runs; the second check tells the type checker so.
      if (act && game) this.runKey(act, game);
    });
    // Not filtered by chat or field: a key let go there must leave the set too, or the walk would
    // go on once the chat closes.
    window.addEventListener("keyup", (event) => {
      this.keys.delete(event.code);
      this.kbUpd();
    });
    // Without focus the keyup goes elsewhere, and the key would stay held.
    window.addEventListener("blur", () => {
      this.keys.clear();
      this.kbUpd();
    });
  },

  runKey(act: KeyAct, game: Game): void {
    switch (act.do) {
      case "close":
        // Only one of the two is called at a press.
        if (this.ajudaAberta()) this.fecharAjuda();
        else this.closePanel();
        break;
      case "dropTarget":
        game.target = null;
        game.setWar(false);
        break;
      case "open":
        this.openPanel(act.mode);
        break;
      case "slot":
        game.useHotbar(act.slot);
        break;
      case "war":
        game.setWar(!game.warOn);
        break;
      case "nextTarget":
        game.cycleTarget(1);
        break;
      case "previousTarget":
        game.cycleTarget(-1);
        break;
      case "lootAll":
        game.lootAllOpen();
        break;
      case "skinOpen":
        this.skinOpenCorpse(game);
        break;
      default:
        // The names left over are those in `ACTION_KEYS`, called as methods of the game without
        // arguments. Any other new act needs its own case above.
        game[act.do]();
    }
  },

  /** The corpse in the loot panel comes first, while there is something on it to skin. */
  skinOpenCorpse(game: Game): void {
    // F arrives here under other panels as well, where `panelArg` is not read as a corpse.
    const corpse = this.panelMode === "loot" ? corpseOf(this, this.panelArg) : undefined;
    if (corpse && !corpse.skinned && SKIN[corpse.type]) {
      game.skinCorpse(corpse);
      this.renderPanel();
    } else {
      game.skinNearest();
    }
  },
});
