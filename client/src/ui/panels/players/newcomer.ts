/*
 * Asks the player to confirm the loss of his protected status, worded either for entering a red
 * area or for giving it up by choice. `htmlYoung` writes the question and `bindYoung` passes the
 * reason to the game on a yes; a no only closes the panel.
 */
import { YOUNG_LIMITS } from "../../../net/rules/young-limits";
import { onClick } from "../../dom";
import { hudFeature } from "../../hud/feature";

/** The question before a newcomer gives up his protection. */
export const newcomerPanelOps = hudFeature({
  htmlYoung(arg?: unknown): string {
    // An explicit `arg` wins over `panelArg`, while `bindYoung` reads only `panelArg`: both must
    // agree once the buttons are live.
    const red = (arg ?? this.panelArg) === "red";
    const lost = "outros jogadores poderão atacar você, e você a eles.";
    return (
      `<p class="cnote warn">${
        red
          ? `Você vai entrar numa <b>área vermelha</b>. Lá você perde o status de Protegido, e isso não volta: ${lost}`
          : `Abrir mão do status de Protegido não tem volta: ${lost}`
      }</p><p class="muted">O status dura até ${YOUNG_LIMITS.hours} h de jogo ou ${YOUNG_LIMITS.skills} pontos de skill somados.</p>` +
      `<div class="btns"><button type="button" class="btn danger" id="ygyes">${red ? "Entrar e abrir mão" : "Abrir mão"}</button>` +
      `<button type="button" class="btn" id="ygno">${red ? "Voltar" : "Cancelar"}</button></div>`
    );
  },

  bindYoung(panel: HTMLElement): void {
    const why = this.panelArg === "red" ? "red" : "opt";
    onClick(panel, "#ygyes", () => {
      this.game?.youngGiveUp(why);
      this.closePanel();
    });
    onClick(panel, "#ygno", () => this.closePanel());
  },
});
