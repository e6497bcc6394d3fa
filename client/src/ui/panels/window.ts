import { escapeHtml } from "../../base/text";
import { makeEl, onClick, query } from "../dom";
import { hudFeature } from "../hud/feature";
import { ICONS } from "../icons/icon-set";
import { coverPress, leavePlace, pressedRow } from "../input/gone-places";
import { data, onData } from "../markup";
import type { PanelArg, PanelMode } from "../types";
import { keepFields } from "./kept-fields";
import { PANEL_MODES } from "./modes";
import { patch } from "./patch";
import { repairFactor } from "./trade/worn-gear";

const REFRESH_SOON = 250;
/** After a finger leaves the panel its click is still to come, ms. */
const CLICK_GRACE = 80;

export type PanelTab = readonly [key: string, label: string, icon?: string, small?: string];

const NOT_YET = `<p class="cnote">Esta tela ainda não está pronta.</p>`;

/** Whether a finger is on the panel, whether a refresh waits for it, and the timer that lets it go. One window exists. */
const touch = { down: false, refresh: false, leaves: 0 };

/** What scrolls by itself beside the body: strips of tabs, and the column that holds them on low screens. */
const STRIPS = ".ctabs, .pside";

type Scroll = readonly [left: number, top: number];

const scrollsOf = (root: ParentNode): Scroll[] =>
  [...root.querySelectorAll(STRIPS)].map((strip) => [strip.scrollLeft, strip.scrollTop]);

/** Strips stand where they stood, but for the open tab: that is always in view. */
function restoreStrips(root: ParentNode, before: readonly Scroll[]): void {
  root.querySelectorAll(STRIPS).forEach((strip, i) => {
    if (strip.scrollWidth <= strip.clientWidth && strip.scrollHeight <= strip.clientHeight) return;
    const [left, top] = before[i] ?? [0, 0];
    strip.scrollTo(left, top);
    const open = query(".ctabs .on", strip)?.getBoundingClientRect();
    if (!open) return;
    const box = strip.getBoundingClientRect();
    strip.scrollBy(
      Math.min(0, open.left - box.left) + Math.max(0, open.right - box.right),
      Math.min(0, open.top - box.top) + Math.max(0, open.bottom - box.bottom),
    );
  });
}

/** The one window of all panels. Most are written anew whenever the game changes them; a large one may be patched. */
export const panelWindowOps = hudFeature({
  /** Counts the openings, so that work begun in one panel does not go on in the next. */
  panelOpened: 0,

  openPanel(mode: PanelMode, arg?: PanelArg): void {
    this.cardInfo = null;
    const { game } = this;
    if (!game) return;
    if (mode === this.panelMode && arg === undefined) {
      game.sound.play("click");
      this.closePanel();
      return;
    }
    if (mode !== this.panelMode) game.sound.play(PANEL_MODES[mode].sound ?? "click");
    this.panelMode = mode;
    this.panelArg = arg;
    this.panelOpened++;
    this.selInv = -1;
    this.chatOpen = mode === "chat";
    this.panel.classList.remove("hidden");
    coverPress();
    this.releaseControls();
    this.renderPanel();
    if (mode === "chat") {
      // At once, so that the first letters are not lost; and again for phones that only then show their keyboard.
      const focus = (): void => query("#chatinput", this.panel)?.focus();
      focus();
      setTimeout(focus, 50);
    }
  },

  closePanel(): void {
    const shown = query(".pwin", this.panel);
    if (this.panelMode && shown) leavePlace(shown.getBoundingClientRect());
    this.plog.textContent = "";
    this.panelMode = null;
    this.chatOpen = false;
    this.panel.classList.add("hidden");
    // What had the focus is out of sight: the keys belong to the game again.
    if (this.panel.contains(document.activeElement)) (document.activeElement as HTMLElement).blur();
    this.uiR?.detach();
    this.showFace();
    // What was typed, a password perhaps, goes with its panel.
    this.panel.replaceChildren();
    this.kbUpd();
  },

  renderPanel(): void {
    const { panel, panelMode: mode, panelArg: arg } = this;
    touch.refresh = false; // whatever waits for a finger is written now
    if (!mode) return;
    const def = PANEL_MODES[mode];
    if (def.subject && !def.subject(this, arg)) {
      this.closePanel();
      return;
    }
    const title = typeof def.title === "string" ? def.title : def.title(this, arg);
    const body = makeEl("div", "pbody", def.html?.(this) ?? NOT_YET);
    const shown = `${mode}:${arg ?? ""}`;
    // The same panel stays as it was under the player's hands; another one begins at its top.
    const again = panel.dataset["shown"] === shown && panel.hasChildNodes();
    const written = again && def.patched ? query(".pbody", panel) : null;
    if (written) {
      patch(written, body);
      this.bindPanel(mode);
      return;
    }
    const restore = again ? keepFields(panel) : null;
    const scroll = again ? (query(".pbody", panel)?.scrollTop ?? 0) : 0;
    const strips = again ? scrollsOf(panel) : [];
    const pressed = again ? pressedRow() : null;
    panel.dataset["shown"] = shown;

    const help = query(".hint", body)
      ? `<button type="button" class="pinfo" title="Ajuda" aria-label="Ajuda">?</button>`
      : "";
    const icon = def.icon ? `<i class="pic">${ICONS[def.icon]}</i>` : "";
    const win = makeEl(
      "div",
      `pwin ${mode}${this.showHint ? " showhint" : ""}`,
      `<div class="phead"><div class="ptitle">${icon}<span>${title.replace(/ — .*/, "<small>$&</small>")}</span></div><div class="pbtns">${help}` +
        `<button type="button" class="pclose" title="Fechar" aria-label="Fechar">${ICONS.close}</button></div></div>`,
    );
    win.append(body);
    panel.replaceChildren(win);
    body.scrollTop = scroll;
    restoreStrips(body, strips);

    onClick(panel, ".pclose", () => this.closePanel());
    onClick(panel, ".pinfo", () => {
      this.showHint = win.classList.toggle("showhint");
    });
    onData(panel, "ctab", (tab) => {
      this.cardInfo = null;
      this.ctab[shown] = tab;
      this.renderPanel();
      query(".pbody", panel)?.scrollTo(0, 0);
    });
    this.bindPanel(mode);
    const showCard = (info: string | null, event: MouseEvent): void => {
      event.stopPropagation();
      this.cardInfo = info;
      this.renderPanel();
    };
    onData(panel, "info", showCard);
    onClick(panel, ".cdclose", (_, event) => showCard(null, event));
    restore?.();
    // The next row has come to lie under the finger.
    if (pressed && (pressedRow()?.rows ?? 0) < pressed.rows) leavePlace(pressed.box);
  },

  /** Does something to the game, and writes the panel once, however often the game asks for it meanwhile. */
  panelAction(action: () => void): void {
    const { down } = touch;
    touch.down = true;
    try {
      action();
    } finally {
      touch.down = down;
      this.renderPanel();
    }
  },

  /** Writes the open panel as if it had just been opened. For whoever has sent what was typed in it. */
  freshPanel(): void {
    this.panel.replaceChildren();
    this.renderPanel();
  },

  bindPanel(mode: PanelMode): void {
    PANEL_MODES[mode].bind?.(this, this.panel);
  },

  refresh(): void {
    const mode = this.panelMode;
    if (!mode || PANEL_MODES[mode].refreshable === false) return;
    // A panel written anew between press and release would swallow the tap.
    if (touch.down) touch.refresh = true;
    else this.renderPanel();
  },

  refreshSoon(): void {
    clearTimeout(this._rs);
    this._rs = window.setTimeout(() => this.refresh(), REFRESH_SOON);
  },

  subTab(tabs: readonly PanelTab[], preferred?: string): string | undefined {
    const memory = `${this.panelMode}:${this.panelArg ?? ""}`;
    const has = (key: string | undefined): boolean => tabs.some(([tab]) => tab === key);
    if (!has(this.ctab[memory])) {
      const first = has(preferred) ? preferred : tabs[0]?.[0];
      if (first === undefined) return undefined;
      this.ctab[memory] = first;
    }
    return this.ctab[memory];
  },

  tabsHtml(tabs: readonly PanelTab[], current: string | undefined, className = ""): string {
    const buttons = tabs.map(
      ([key, label, icon, small]) =>
        `<button type="button"${key === current ? ` class="on"` : ""}${data("ctab", key)}>` +
        `${icon ? `<i class="ti">${icon}</i>` : ""}<span class="tl">${escapeHtml(label)}</span>${small ? `<small>${escapeHtml(small)}</small>` : ""}</button>`,
    );
    return `<div class="ctabs${className && ` ${className}`}">${buttons.join("")}</div>`;
  },

  openCraft(station: string): void {
    this.openPanel("craft", station);
  },

  openVendor(vendor = "tobias"): void {
    // Not everybody repairs: his other customers begin at the goods.
    if (!this.vendTab || (this.vendTab === "rep" && repairFactor(vendor) === null)) this.vendTab = "buy";
    this.openPanel("vendor", vendor);
  },

  watchPanelTouches(): void {
    let begunHere = false;
    window.addEventListener(
      "pointerdown",
      ({ target }) => {
        begunHere = target instanceof Node && this.panel.contains(target);
      },
      true,
    );
    // The press that opened a panel ends on whatever button came to lie under the finger. Scripts press nothing.
    this.panel.addEventListener(
      "click",
      (event) => {
        if (begunHere || event.detail === 0) return;
        event.preventDefault();
        event.stopPropagation();
      },
      true,
    );
    this.panel.addEventListener("pointerdown", () => {
      // The next tap may come before the last one has left.
      clearTimeout(touch.leaves);
      touch.down = true;
    });
    const up = (): void => {
      if (!touch.down) return;
      clearTimeout(touch.leaves);
      touch.leaves = window.setTimeout(() => {
        touch.down = false;
        if (touch.refresh) this.refresh();
        touch.refresh = false;
      }, CLICK_GRACE);
    };
    for (const end of ["pointerup", "pointercancel", "blur"]) window.addEventListener(end, up, true);
  },
});
