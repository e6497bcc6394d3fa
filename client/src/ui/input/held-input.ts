import { byId } from "../dom";
import { hudFeature } from "../hud/feature";
import { asksAttack, type Held, heldInput } from "./key-map";

/** The one place that writes the game's movement and attack input. */
export const heldInputOps = hudFeature({
  heldControls(): Held {
    return { keys: this.keys, stick: this.stick, attack: this.attackHeld };
  },

  kbUpd(): void {
    const { game } = this;
    if (!game || this.chatOpen) return;
    Object.assign(game.input, heldInput(this.heldControls(), { option: !!game.state.opts.warMode, on: game.warOn }));
  },

  kbAttack(): boolean {
    return asksAttack(this.heldControls(), !!this.game?.state.opts.warMode);
  },

  /** Lets go of joystick and attack button. Held keys stay held, but not under the chat. */
  releaseControls(): void {
    this.endStick();
    this.attackHeld = false;
    const { game } = this;
    if (!game) return;
    byId("btn-attack")?.classList.toggle("on", game.warOn);
    Object.assign(game.input, { jx: 0, jz: 0, attack: game.warOn });
    this.kbUpd();
  },
});
