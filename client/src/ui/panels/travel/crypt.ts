/*
 * Warns and advises the player before the crypts, then closes the panel or travels to the dungeon
 * by the button chosen.
 */
import { OSSUARY_TEXTS } from "../../../data/ossuary";
import { hudFeature } from "../../hud/feature";
import { bindWarning, warningHtml } from "../warning";

/**
 * Shared by drawing and binding, so that the handlers look for the same buttons that were drawn.
 */
const BUTTONS = ["crdown", "crno"] as const;
const ADVICE =
  "No 1º andar (T4) vigia a Sentinela de Ossos; ela carrega a Chave de Osso, que ergue a grade do Ossário (T5), onde dorme " +
  "Vel'Morath. Feitas para grupos de 2 a 4. Leve tocha ou Visão Noturna.";

/** At the stair into the crypts. */
export const cryptPanelOps = hudFeature({
  htmlCripta(): string {
    return warningHtml(BUTTONS, OSSUARY_TEXTS.entry, ADVICE);
  },

  bindCripta(panel: HTMLElement): void {
    bindWarning(
      panel,
      BUTTONS,
      () => this.closePanel(),
      () => void this.game?.travel("dungeon"),
    );
  },
});
