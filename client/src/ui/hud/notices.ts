import { byId, restartAnimation } from "../dom";
import { hudFeature } from "./feature";
import { writeText } from "./writer";

export interface NoticeOps {
  toast(text: unknown, color?: string): void;
  areaBanner(text: string): boolean;
  setRisk(risk: string): void;
  hurtFlash(): void;
  setGhost(on: boolean): void;
  showPlacement(on: boolean): void;
  setPlacementInfo(text: string): void;
}

/** Short notices over the game, and the looks of danger, damage and death. */
export const noticeOps: NoticeOps = hudFeature<NoticeOps>({
  toast(text) {
    this.el.toast.textContent = String(text ?? "");
    restartAnimation(this.el.toast, "show");
  },

  areaBanner(text) {
    const { game } = this;
    if (!text || (game && (game.inCombatT > 0 || game.target?.alive))) return false;
    this.el.banner.textContent = text;
    restartAnimation(this.el.banner, "show");
    this._bannerT = performance.now();
    return true;
  },

  setRisk(risk) {
    const lawless = risk === "semlei";
    byId("mapwrap")?.classList.toggle("red", lawless);
    byId("risktag")?.classList.toggle("hidden", !lawless);
  },

  hurtFlash() {
    restartAnimation(this.el.hurt, "on");
  },

  setGhost(on) {
    document.body.classList.toggle("ghost", on);
    this.el.ghostarrow.classList.toggle("hidden", !on);
  },

  showPlacement(on) {
    byId("placebar")?.classList.toggle("hidden", !on);
  },

  setPlacementInfo(text) {
    const info = byId("placeinfo");
    if (info) writeText(info, text);
  },
});
