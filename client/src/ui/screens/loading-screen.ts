/*
 * Fills the element with id `loading` with a crest, a progress bar, a step label and a quote, then
 * hands back a controller whose three calls drive them. `set` turns each step text into a label
 * and a percentage, while a timer swaps the quote on its own. `fail` and `done` both stop that
 * timer before they change anything. Progress, timers and the place in the lists live in the
 * closure of the one call that made them.
 */
import { byId, query, reducedMotion } from "../dom";
import { applyBackgrounds } from "../icons/pictures";
import type { LoadingController } from "../types";
import { crestSvg } from "./crest";
import { FLAVOUR_LINES, shuffled, tips } from "./loading-lines";
import { stepLabel, stepProgress } from "./loading-steps";

const LINE_MS = 4200;
const LINE_FADE_MS = 260;
const SCREEN_FADE_MS = 700;

export const LOGO = `<div class="logo">TESSMAR<small>DIVIVI</small></div>`;

const MARKUP =
  `<div class="ld-mid"><div class="ld-crest">${crestSvg("ldc")}</div>${LOGO}` +
  `<div class="ld-bar" role="progressbar" aria-label="Carregando" aria-valuemin="0" aria-valuemax="100" aria-valuenow="0"><i></i><span>0%</span></div>` +
  `<div class="ld-step">Carregando…</div><p class="ld-quote" aria-live="polite"><b></b><span></span></p></div>`;

/** Fills the page's loading screen and drives it until the game is ready, or has failed for good. */
export function createLoadingScreen(): LoadingController {
  const screen = byId("loading");
  // Without the element the caller still gets a controller, whose calls do nothing.
  if (!screen) return { set() {}, fail() {}, done() {} };
  applyBackgrounds();
  screen.innerHTML = MARKUP;
  const part = (selector: string) => query(selector, screen) as HTMLElement;
  const bar = part(".ld-bar");
  const fill = part(".ld-bar i");
  const percent = part(".ld-bar span");
  const step = part(".ld-step");
  const quote = part(".ld-quote");

  let progress = 0;
  // The bar never goes back: at 40, a text worth 20 leaves it at 40. A step from 40.2 to 40.4 is
  // remembered, but the page is touched only when the rounded number changes.
  const advance = (value: number): void => {
    const before = Math.round(progress);
    progress = Math.max(progress, Math.min(100, value));
    const now = Math.round(progress);
    if (now === before) return;
    // Not by its width: the page would be laid out anew in each frame while the bar grows.
    fill.style.transform = `scaleX(${now / 100})`;
    percent.textContent = `${now}%`;
    bar.setAttribute("aria-valuenow", String(now));
  };

  let swap = 0;
  const showLine = (text: string, tip: boolean, at: "now" | "faded"): void => {
    const write = (): void => {
      quote.classList.toggle("tip", tip);
      part(".ld-quote b").textContent = tip ? "Dica" : "";
      part(".ld-quote span").textContent = text;
      quote.classList.add("in");
    };
    // A write still pending from the line before would otherwise replace this one.
    clearTimeout(swap);
    if (at === "now") {
      write();
    } else {
      quote.classList.remove("in");
      swap = window.setTimeout(write, LINE_FADE_MS);
    }
  };

  const lines = shuffled(FLAVOUR_LINES);
  const advice = shuffled(tips());
  let shown = 0;
  const nextLine = (at: "now" | "faded"): void => {
    // Flavour lines and tips take turns: counts 0, 1, 2, 3 give lines[0], advice[0], lines[1],
    // advice[1]. The remainder starts a list again when it runs out.
    const tip = shown % 2 === 1;
    const list = tip ? advice : lines;
    showLine(list[Math.floor(shown / 2) % list.length] ?? "", tip, at);
    shown++;
  };
  nextLine("now");
  const rotation = window.setInterval(() => nextLine("faded"), LINE_MS);
  const stop = (): void => {
    clearInterval(rotation);
    clearTimeout(swap); // a pending line must not replace the last word
  };

  return {
    set(text) {
      const label = stepLabel(text);
      if (label !== step.textContent) step.textContent = label;
      const value = stepProgress(text);
      // An unknown step changes the label and leaves the bar where it is.
      if (value !== null) advance(value);
    },
    fail(message) {
      stop();
      screen.classList.add("fail");
      step.textContent = "";
      showLine(message, false, "now");
    },
    done() {
      stop();
      advance(100);
      screen.classList.add("done");
      // With reduced motion there is no fade to wait for.
      if (reducedMotion()) screen.remove();
      else window.setTimeout(() => screen.remove(), SCREEN_FADE_MS);
    },
  };
}
