import { byId, restartAnimation } from "../dom";
import { hudFeature } from "./feature";
import { writeText } from "./writer";

/** How long a toast and a banner stand, ms. */
const TOAST_MS = 2600;
const BANNER_MS = 1800;

/** Short notices over the game, and the looks of danger, damage and death. */
export const noticeOps = hudFeature({
  /** Remembers where a notice stands: the plate over the hero makes way for it. */
  holdNotice({ offsetLeft: x, offsetTop, offsetWidth, offsetHeight }: HTMLElement, ms: number): void {
    const [halfWidth, half] = [offsetWidth / 2, offsetHeight / 2];
    Object.assign(this.noticeSpot, { x, y: offsetTop + half, halfWidth, half, until: performance.now() + ms });
  },

  toast(text: unknown): void {
    this.el.toast.textContent = String(text ?? "");
    restartAnimation(this.el.toast, "show");
    this.holdNotice(this.el.toast, TOAST_MS);
  },

  areaBanner(text: string): boolean {
    const { game } = this;
    if (!text || (game && (game.inCombatT > 0 || game.target?.alive))) return false;
    this.el.banner.textContent = text;
    restartAnimation(this.el.banner, "show");
    this.holdNotice(this.el.banner, BANNER_MS);
    // On a phone the tag stands where the banner does, which says the same: it waits.
    byId("risktag")?.animate({ opacity: [0, 0] }, 1800);
    this._bannerT = performance.now();
    return true;
  },

  setRisk(risk: string): void {
    const lawless = risk === "semlei";
    byId("mapwrap")?.classList.toggle("red", lawless);
    byId("risktag")?.classList.toggle("hidden", !lawless);
  },

  hurtFlash(): void {
    restartAnimation(this.el.hurt, "on");
  },

  setGhost(on: boolean): void {
    document.body.classList.toggle("ghost", on);
    this.el.ghostarrow.classList.toggle("hidden", !on);
  },

  showPlacement(on: boolean): void {
    byId("placebar")?.classList.toggle("hidden", !on);
  },

  setPlacementInfo(text: string): void {
    const info = byId("placeinfo");
    if (info) writeText(info, text);
  },
});
