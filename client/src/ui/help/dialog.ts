import { fresh } from "../../base/feature";
import { tableOf } from "../../base/table";
import { ITEMS, SPELLS } from "../../data";
import { makeEl, onClick, query } from "../dom";
import { hudFeature } from "../hud/feature";
import type { Hud } from "../hud/hud";
import { ICONS } from "../icons/icon-set";
import { leavePlace } from "../input/gone-places";
import { recipeById } from "./lines";

/** The encyclopedia's window. It lies over the HUD and over an open panel, which stays as it is. */

/** A finger that rests this long, ms, asks for the page of the thing under it. */
const LONG_PRESS = 480;
/** And moves no farther than this, px. */
const STEADY = 10;
/** The click that ends a long press comes within this time, ms; on many phones none comes. */
const CLICK_AFTER = 600;

/** Rows and cards that speak for the picture inside them. */
const HOLDERS = ".islot, .eslot, .vcard, .vrow, .crow, .recipe, .reg, .spell, .card.mg";

/** Kinds of pages, and whether there is one of an id. */
const KINDS = tableOf<(id: string) => unknown>()({
  it: (id) => ITEMS[id],
  mg: (id) => SPELLS[id],
  rc: recipeById,
});

/** The running press, and whether the click that ends it is to be swallowed. One finger asks at a time. */
const press = { timer: 0, x: 0, y: 0, swallow: 0 };

const endPress = (): void => clearTimeout(press.timer);

/** The page that an element under the finger stands for. */
function keyAt(hud: Hud, target: EventTarget | null): string | null {
  if (!(target instanceof Element) || !(hud.panel.contains(target) || hud.ajEl?.contains(target))) return null;
  const own = target.closest<HTMLElement>("[data-ajopen], [data-aj]")?.dataset;
  if (own) return own["ajopen"] ?? own["aj"] ?? null;
  const holder = target.closest(HOLDERS);
  const inner = holder && query(`[data-ajopen], [data-info^="mg:"], [data-aj]`, holder)?.dataset;
  return inner?.["ajopen"] ?? inner?.["info"] ?? inner?.["aj"] ?? null;
}

function stop(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

function longPress(hud: Hud, key: string, target: Element): void {
  hud.drag = null;
  clearTimeout(press.swallow);
  press.swallow = window.setTimeout(() => {
    press.swallow = 0;
  }, CLICK_AFTER);
  try {
    navigator.vibrate?.(12);
  } catch {
    // A device that may not tremble opens the page all the same.
  }
  hud.abrirAjuda(key, !!hud.ajEl?.contains(target));
}

export const helpDialogOps = hudFeature({
  ajEl: null as HTMLElement | null,
  /** Keys of the opened pages; the last one is shown. */
  ajPilha: fresh(() => [] as string[]),
  /** How far each of them was scrolled. */
  _ajTop: fresh(() => [] as number[]),

  /** Puts the dialog into the page, once, with all that opens and closes it. */
  ajudaInit(): void {
    if (this.ajEl) return;
    const dialog = makeEl("div", "hidden");
    dialog.id = "ajuda";
    dialog.setAttribute("role", "dialog");
    dialog.setAttribute("aria-label", "Detalhes");
    document.body.append(dialog);
    this.ajEl = dialog;

    const first = { capture: true };
    window.addEventListener(
      "click",
      (event) => {
        if (press.swallow) {
          clearTimeout(press.swallow);
          press.swallow = 0;
          stop(event);
          return;
        }
        const { target } = event;
        const opener = target instanceof Element ? target.closest<HTMLElement>("[data-ajopen]") : null;
        if (!opener) return;
        stop(event);
        this.abrirAjuda(opener.dataset["ajopen"] ?? "", dialog.contains(opener));
      },
      first,
    );
    window.addEventListener(
      "pointerdown",
      (event) => {
        endPress();
        clearTimeout(press.swallow);
        press.swallow = 0;
        const key = event.button > 0 ? null : keyAt(this, event.target);
        if (!key) return;
        press.x = event.clientX;
        press.y = event.clientY;
        press.timer = window.setTimeout(() => longPress(this, key, event.target as Element), LONG_PRESS);
      },
      first,
    );
    window.addEventListener(
      "pointermove",
      (event) => {
        if (Math.hypot(event.clientX - press.x, event.clientY - press.y) > STEADY) endPress();
      },
      first,
    );
    for (const end of ["pointerup", "pointercancel"]) window.addEventListener(end, endPress, first);
    window.addEventListener(
      "contextmenu",
      (event) => {
        const key = keyAt(this, event.target);
        if (!key) return;
        event.preventDefault();
        // A held finger calls for this menu, too, and has been heard already.
        if ((event as PointerEvent).pointerType !== "touch")
          this.abrirAjuda(key, !!this.ajEl?.contains(event.target as Node));
      },
      first,
    );
    window.addEventListener(
      "keydown",
      (event) => {
        if (event.key !== "Escape" || !this.ajudaAberta()) return;
        stop(event);
        this.fecharAjuda();
      },
      first,
    );
  },

  /** Opens a page, on top of the shown one or in place of all. False for what the book does not know. */
  abrirAjuda(key: string, push = false): boolean {
    this.ajudaInit();
    const [kind = "", id = ""] = key.split(":");
    if (!KINDS[kind]?.(id)) return false;
    if (push && this.ajudaAberta()) {
      this._ajTop[this.ajPilha.length - 1] = query("#ajuda .ajbody")?.scrollTop ?? 0;
      this.ajPilha.push(key);
    } else {
      this.ajPilha = [key];
    }
    this._ajTop[this.ajPilha.length - 1] = 0;
    this.game?.sound.play("page");
    this.renderAjuda();
    return true;
  },

  renderAjuda(): void {
    const { ajEl: dialog, ajPilha: pages } = this;
    const key = pages.at(-1);
    if (!dialog || key === undefined) return;
    const back =
      pages.length > 1 ? `<button type="button" class="ajback" title="Voltar" aria-label="Voltar">‹</button>` : "";
    dialog.innerHTML =
      `<div class="ajbg"></div><div class="ajbox"><div class="ajbar">${back}<b>Detalhes</b>` +
      `<button type="button" class="ajx" title="Fechar" aria-label="Fechar">${ICONS.close}</button></div>` +
      `<div class="ajbody">${this.ajudaHtml(key)}</div></div>`;
    dialog.classList.remove("hidden");
    query(".ajbody", dialog)?.scrollTo(0, this._ajTop[pages.length - 1] ?? 0);
    onClick(dialog, ".ajbg, .ajx", () => this.fecharAjuda());
    onClick(dialog, ".ajback", () => {
      this.ajPilha.pop();
      this.renderAjuda();
    });
  },

  ajudaAberta(): boolean {
    return !!this.ajEl && !this.ajEl.classList.contains("hidden");
  },

  fecharAjuda(): void {
    const shown = this.ajudaAberta() && query("#ajuda .ajbox");
    if (shown) leavePlace(shown.getBoundingClientRect());
    this.ajEl?.classList.add("hidden");
    this.ajEl?.replaceChildren();
    this.ajPilha = [];
  },
});
