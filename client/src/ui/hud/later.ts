import type { Game } from "../../game/types";
import { restartAnimation } from "../dom";
import { hudFeature } from "./feature";

/**
 * The party frame, the objective box's content and the pins of contracts have nothing to show yet: their elements
 * stay hidden, and their operations answer "nothing".
 */
export const laterOps = hudFeature({
  updateParty(): void {},
  tutRefresh(): void {},
  tutArrow(_game: Game): void {},
  questPins(): { x: number; z: number }[] {
    return [];
  },

  /** The controls of the objective box. It has three forms: guide, story ("cad") and diary ("dia"). */
  setupObjective(): void {
    const { tutobj, btnDiario, tutarrow } = this.el;
    const inForm = (form: "cad" | "dia"): boolean => tutobj.classList.contains(form);
    const redraw = (): void => {
      this._tutKey = null;
      this.tutRefresh();
    };

    btnDiario.onclick = () => {
      btnDiario.classList.toggle("on", tutobj.classList.toggle("aberto"));
      btnDiario.classList.remove("novo");
      this.game?.sound.play("click");
    };
    const dismiss = tutobj.querySelector<HTMLElement>("#tutx");
    dismiss?.addEventListener("pointerdown", (event) => {
      event.stopPropagation();
      if (inForm("dia")) {
        this.game?.diarioHide(true);
      } else if (inForm("cad")) {
        this.openPanel("cadeia");
      } else if (this._tutArm && performance.now() - this._tutArm < 3000) {
        this._tutArm = 0;
        this.game?.tutSkip();
      } else {
        // The first tap only asks; the question goes away by itself.
        this._tutArm = performance.now();
        redraw();
        setTimeout(redraw, 3100);
      }
    });
    tutobj.onclick = (event) => {
      if (dismiss?.contains(event.target as Node)) return;
      if (inForm("dia")) {
        this.openPanel("diario");
      } else if (inForm("cad")) {
        this.openPanel("cadeia");
      } else if (this.game?.tutActive()) {
        restartAnimation(tutarrow, "pulse");
        if (this.game.tutTarget) this.toast("Siga a seta dourada");
      }
    };
  },
});
