import { byId, restartAnimation } from "../dom";
import { hudFeature } from "./feature";
import { writeText } from "./writer";

/** Short notices over the game, and the looks of danger, damage and death. */
export const noticeOps = hudFeature({
  toast(text: unknown): void {
    this.el.toast.textContent = String(text ?? "");
    restartAnimation(this.el.toast, "show");
  },

  areaBanner(text: string): boolean {
    const { game } = this;
    if (!text || (game && (game.inCombatT > 0 || game.target?.alive))) return false;
    this.el.banner.textContent = text;
    restartAnimation(this.el.banner, "show");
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
