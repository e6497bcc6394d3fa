/*
 * Shows the running story step by step and lets the player give it up. htmlChain compares the
 * index of each step with current.step: earlier ones are ticked, the current one carries its task
 * and place, and later ones keep their text back. bindChain wants two taps on one button before it
 * drops the story and closes the panel.
 */
import { escapeHtml } from "../../../base/text";
import { CHAINS, chainStepText } from "../../../game/rules/aims/stories";
import { onClick } from "../../dom";
import { hudFeature } from "../../hud/feature";
import { small, whereLine } from "./rows";

/** The running story, as far as it has been told. */
export const storyPanelOps = hudFeature({
  chainWhereTxt(): string {
    const at = this.chainWhere();
    return at ? whereLine(this.pointWhere(at.x, at.z)) : "";
  },

  htmlChain(): string {
    const current = this.game?.chainCur();
    const chain = CHAINS[current?.id ?? ""];
    if (!current || !chain) return "";
    const steps = chain.steps.map((step, i) => {
      const done = i < current.step;
      const now = i === current.step;
      // A later step still shows its title. With current.step at 1, index 0 is ticked, index 1 is
      // told in full under the number 2, and from index 2 on the text is an ellipsis.
      const text = i > current.step ? `<span class="muted">…</span>` : escapeHtml(step.txt);
      const task = now ? small(`<b>${escapeHtml(chainStepText(step, current.n))}</b>`) + this.chainWhereTxt() : "";
      return (
        `<li class="${done ? "done" : now ? "now" : ""}"><i class="mark">${done ? "✓" : i + 1}</i>` +
        `<div><b>${escapeHtml(step.title)}</b><p>${text}</p>${task}</div></li>`
      );
    });
    return (
      `<p class="cnote">${escapeHtml(chain.desc)} A seta na borda da tela aponta o próximo passo; o alfinete fica no mapa.</p>` +
      `<ol class="steps">${steps.join("")}</ol>` +
      `<div class="btns"><button type="button" class="btn danger" data-chdrop>Desistir da história</button></div>`
    );
  },

  bindChain(panel: HTMLElement): void {
    // The question stands on the button alone: whatever writes the panel anew takes it back.
    let asked = false;
    onClick(panel, "[data-chdrop]", (button) => {
      if (!asked) {
        asked = true;
        button.textContent = "Toque de novo para desistir";
        return;
      }
      this.game?.chainDrop();
      this.closePanel();
    });
  },
});
