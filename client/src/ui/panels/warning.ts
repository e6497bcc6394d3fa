import { escapeHtml } from "../../base/text";
import { onClick } from "../dom";

/** The last word before a way down: what awaits there, and two buttons. */

/** Ids of the two buttons, by panel. */
type WayButtons = readonly [down: "crdown" | "msdown", back: "crno" | "msno"];

export const warningHtml = ([down, back]: WayButtons, warning: string, advice: string, red = true): string =>
  `<p class="cnote${red ? " warn" : ""}">${escapeHtml(warning)}</p><p class="cnote">${escapeHtml(advice)}</p>` +
  `<div class="btnrow"><button type="button" class="btn danger" id="${down}">Descer</button>` +
  `<button type="button" class="btn" id="${back}">Voltar</button></div>`;

/** "Descer" closes the panel and goes; "Voltar" only closes it. */
export function bindWarning(panel: HTMLElement, [down, back]: WayButtons, close: () => void, go: () => void): void {
  onClick(panel, `#${down}`, () => {
    close();
    go();
  });
  onClick(panel, `#${back}`, close);
}
