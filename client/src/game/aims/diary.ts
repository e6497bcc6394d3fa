import { feature } from "../../base/feature";
import { NEWS, QUIET } from "../../base/text-colors";
import { DIARIO_GOALS, type Goal, goalText } from "../rules/aims/diary-goals";
import type { DiaryState } from "../types";

/** The goals diary: recorded whenever one is met, announced once, never taken back. */
export const diaryOps = feature({
  diario(): DiaryState {
    this.state.diario ??= { got: {} };
    return this.state.diario;
  },

  /** Whether the next goal stands under the portrait. */
  diarioShown(): boolean {
    const { tut } = this.state;
    return !!tut?.done && !tut.off && !this.diario().oculto && !!this.diarioNext();
  },

  diarioNext(): Goal | null {
    const { got } = this.diario();
    return DIARIO_GOALS.find(({ id }) => !(id in got)) ?? null;
  },

  /** A goal's line; that of the next one unless given. */
  diarioText(goal?: Goal | null): string {
    const shown = goal === undefined ? this.diarioNext() : goal;
    if (!shown) return "";
    // What was reached is not counted any more, even when the gold is spent.
    return shown.id in this.diario().got ? shown.txt : goalText(shown, this);
  },

  diarioCheck(quiet = false): void {
    const { got } = this.diario();
    for (const { id, met } of DIARIO_GOALS) if (met && !(id in got) && met(this)) this.diarioMark(id, quiet);
  },

  diarioMark(id: string, quiet = false): boolean {
    const { got } = this.diario();
    const goal = DIARIO_GOALS.find((one) => one.id === id);
    if (!goal || id in got) return false;
    got[id] = Math.trunc(this.state.playT ?? 0);
    if (!quiet) {
      const next = this.diarioNext();
      const count = `${Object.keys(got).length}/${DIARIO_GOALS.length}`;
      const rest = next ? `Próxima: ${next.txt}.` : "Todas as metas do Diário concluídas!";
      this.ui.log(`Diário de metas: "${goal.nome}" conquistada (${count}). ${rest}`, NEWS);
      this.ui.toast(`Meta do Diário: ${goal.nome}`);
      this.sound.play("skill");
    }
    this.save();
    this.ui.tutRefresh();
    return true;
  },

  diarioHide(hide = true): void {
    const diary = this.diario();
    if (hide) diary.oculto = true;
    else delete diary.oculto;
    this.save();
    this.ui.tutRefresh();
    if (hide) this.ui.log("Diário de metas oculto do HUD. Para ver: Configurações → Jogo.", QUIET);
  },
});
