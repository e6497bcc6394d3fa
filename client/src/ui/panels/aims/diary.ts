/*
 * Lists the goals of the game with the play time at which each was reached, and offers a button
 * that shows or hides the next goal on the HUD. htmlDiario looks up each goal id in got;
 * bindDiario passes the opposite of the current oculto on through panelAction.
 */
import { escapeHtml } from "../../../base/text";
import { DIARIO_GOALS } from "../../../game/rules/aims/diary-goals";
import { onClick } from "../../dom";
import { hudFeature } from "../../hud/feature";

/** "2 h 5 min" of seconds of play. */
function playTime(seconds: number): string {
  // 3725 seconds give 1 h 2 min, as the 125 left over are floored to whole minutes. Below an hour
  // the hours are left out, so 59 seconds read 0 min.
  const hours = Math.floor(seconds / 3600);
  const minutes = Math.floor((seconds % 3600) / 60);
  return hours > 0 ? `${hours} h ${minutes} min` : `${minutes} min`;
}

export const diaryPanelOps = hudFeature({
  htmlDiario(): string {
    const { game } = this;
    if (!game) return "";
    const { got, oculto } = game.diario();
    const goals = DIARIO_GOALS.map((goal) => {
      const at = got[goal.id];
      // Tested against undefined and not for truth, so a goal reached at second 0 still counts as
      // reached.
      const reached = at !== undefined;
      const when = reached ? `Conquistada com ${playTime(at)} de jogo` : "Em aberto";
      return (
        `<li class="dmeta${reached ? " done" : ""}"><i class="mark">${reached ? "✓" : ""}</i>` +
        `<div><b>${escapeHtml(goal.nome)}</b><p>${escapeHtml(game.diarioText(goal))}</p><small>${when}</small></div></li>`
      );
    });
    return (
      `<p class="cnote">Metas para o jogo todo, sem prazo nem obrigação. A próxima em aberto aparece no quadro do objetivo.</p>` +
      `<ol class="steps">${goals.join("")}</ol><div class="btns">` +
      `<button type="button" class="btn" id="diahud">${oculto ? "Mostrar a próxima meta no HUD" : "Ocultar do HUD"}</button></div>`
    );
  },

  bindDiario(panel: HTMLElement): void {
    const { game } = this;
    onClick(panel, "#diahud", () => this.panelAction(() => game?.diarioHide(!game.diario().oculto)));
  },
});
