/*
 * Shows one full-page notice while the player passes into another area. The element is made at the
 * first crossing, then found by its id and used again, and the function handed back must be called
 * to take it away.
 */
import { byId, makeEl, query } from "../dom";
import { hudFeature } from "../hud/feature";
import { crestSvg } from "./crest";

function createOverlay(): HTMLElement {
  const overlay = makeEl(
    "div",
    null,
    `<div class="tv-mid"><div class="tv-crest">${crestSvg("tvc")}</div><div class="tv-txt"></div><div class="tv-sub"></div><div class="tv-bar"><i></i></div></div>`,
  );
  overlay.id = "travessia";
  overlay.setAttribute("role", "status");
  overlay.setAttribute("aria-live", "polite");
  document.body.append(overlay);
  return overlay;
}

export const crossingOps = hudFeature({
  /** Covers the game while an area is built. The answer uncovers it. */
  showCrossing(title: string, subtitle = ""): () => void {
    const overlay = byId("travessia") ?? createOverlay();
    // Writes plain text, so a title with markup signs shows as it is.
    const write = (selector: string, text: string): void => {
      const line = query(selector, overlay);
      if (line) line.textContent = text;
    };
    write(".tv-txt", `Atravessando para ${title}…`);
    write(".tv-sub", subtitle);
    // Clears the leaving state of the crossing before.
    overlay.classList.remove("out");
    overlay.classList.add("on");
    return () => {
      overlay.classList.add("out");
      overlay.classList.remove("on");
    };
  },
});
