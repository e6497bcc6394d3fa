/*
 * Wires the on-screen action buttons to the game and keeps their faces up to date. setupActions
 * attaches the listeners and hands each hotbar slot to setupHotbarButton, which tells tap, swipe
 * and long press apart. The attack button has two modes: in war mode a press toggles a lasting
 * state, otherwise it lasts as long as it is held. Listeners look the game up when they fire, so
 * they can be attached before there is one; calling setupActions twice would attach them twice.
 */
import { shipped } from "../../base/shipped";
import { escapeHtml } from "../../base/text";
import { byId } from "../dom";
import { hudFeature } from "../hud/feature";
import { ACTION_ICONS, keyWord } from "../icons/action-icons";
import { iconOr } from "../icons/icon-set";
import { hudPicture, VERB_PICTURES } from "../icons/pictures";
import type { PageId } from "../markup";

/** Holding a hotbar button this long, ms, chooses what it does; sliding this far, px, turns the page. */
const LONG_PRESS = 650;
const SWIPE = 40;
/** A finger that has moved so far, px, does not rest on the button. */
const STEADY = 12;

function interactFace(label: string): string {
  const word = keyWord(label);
  const picture = VERB_PICTURES[label] ?? VERB_PICTURES[word];
  // hudPicture would answer an unshipped path with a pictogram of its own, often the star, so it
  // is asked only when the file exists and ACTION_ICONS gets its turn otherwise.
  if (picture && shipped.has(picture)) return hudPicture(picture);
  if (word === "Falar") return iconOr("chat", "hand");
  return iconOr(ACTION_ICONS[label] ?? ACTION_ICONS[word], "hand");
}

export const actionButtonOps = hudFeature({
  setupActions(): void {
    const onPress = (id: PageId, action: () => void): void => {
      byId(id)?.addEventListener("pointerdown", (event) => {
        event.preventDefault();
        event.stopPropagation();
        action();
      });
    };
    onPress("btn-attack", () => {
      const { game } = this;
      if (!game) return;
      game.sound.resume();
      if (game.state.opts.warMode) {
        game.setWar(!game.warOn);
        return;
      }
      this.attackHeld = true;
      byId("btn-attack")?.classList.add("on");
      this.kbUpd();
    });
    const attackEnds = (): void => {
      this.attackHeld = false;
      // In war mode the "on" class belongs to setWar, and letting go of the button must not clear
      // it.
      if (!this.game || this.game.state.opts.warMode) return;
      byId("btn-attack")?.classList.remove("on");
      this.kbUpd();
    };
    for (const end of ["pointerup", "pointercancel", "pointerleave"])
      byId("btn-attack")?.addEventListener(end, attackEnds);

    onPress("btn-dodge", () => {
      const button = byId("btn-dodge");
      // The button flashes only when the dodge took place.
      if (!this.game?.dodge() || !button) return;
      button.classList.add("press");
      setTimeout(() => button.classList.remove("press"), 150);
    });
    onPress("btn-potion", () => this.game?.quickPotion());
    onPress("btn-tab", () => this.game?.cycleTarget(1));
    onPress("btn-page", () => this.setHbPage(1 - this.hbPage));
    onPress("btn-interact", () => this.game?.interact());
    this.el.abs.forEach((button, slot) => {
      this.setupHotbarButton(button, slot);
    });
  },

  setupHotbarButton(button: HTMLElement, slot: number): void {
    let timer = 0;
    let pressX = 0;
    let pressY = 0;
    let pending = false;
    const cancel = (): void => {
      clearTimeout(timer);
      pending = false;
      button.classList.remove("press");
    };
    button.addEventListener("pointerdown", (event) => {
      event.preventDefault();
      event.stopPropagation();
      if (!this.game || event.button > 0) return;
      pressX = event.clientX;
      pressY = event.clientY;
      pending = true;
      button.classList.add("press");
      clearTimeout(timer);
      timer = window.setTimeout(() => {
        pending = false;
        this.openPanel("hotbar", slot);
      }, LONG_PRESS);
    });
    button.addEventListener("pointermove", (event) => {
      // A slow swipe is no long press.
      if (Math.hypot(event.clientX - pressX, event.clientY - pressY) > STEADY) clearTimeout(timer);
    });
    button.addEventListener("pointerup", (event) => {
      // This must be read before cancel resets it. It is already false once the long press has
      // opened the panel, so lifting the finger then does not use the slot as well.
      const meant = pending;
      cancel();
      if (!meant) return;
      // Only sideways travel counts. A slide of 41 px turns the page; one of 30 px has stopped the
      // long-press timer but still uses the slot.
      if (Math.abs(event.clientX - pressX) > SWIPE) this.setHbPage(1 - this.hbPage);
      else this.game?.useHotbar(slot);
    });
    button.addEventListener("pointerleave", cancel);
    button.addEventListener("pointercancel", cancel);
    button.addEventListener("contextmenu", (event) => {
      event.preventDefault();
      // Stops the running timer, which would otherwise open the panel a second time.
      cancel();
      this.openPanel("hotbar", slot);
    });
  },

  setHbPage(page: unknown): void {
    // Takes any value, and whatever is truthy means the second page. Callers flip with 1 - hbPage,
    // and the button shows the index plus one, so 1 or 2.
    this.hbPage = page ? 1 : 0;
    byId("actions")?.classList.toggle("pg1", this.hbPage === 1);
    const button = byId("btn-page");
    if (button) button.textContent = String(this.hbPage + 1);
  },

  setWar(on: boolean): void {
    const { classList } = byId("btn-attack") ?? this.root;
    classList.toggle("on", on);
    classList.toggle("war", on);
  },

  setInteract(label: string | null): void {
    const button = this.el.interact;
    button.classList.toggle("hidden", !label);
    // The last label drawn is kept on the element, so repeated calls do not rebuild the markup.
    // Visibility is set before this return, which lets the same label reappear after a null.
    if (!label || button.dataset["l"] === label) return;
    button.dataset["l"] = label;
    button.innerHTML = `<span class="face">${interactFace(label)}</span><span class="cap">${escapeHtml(label)}</span><span class="kb">E</span>`;
  },
});
