import { byId } from "../dom";
import { hudFeature } from "../hud/feature";
import { joystickOn } from "./preferences";

/** Reach of the knob and least travel of a drag, px. A trembling finger does not walk. */
const RADIUS = 55;
const DEAD_ZONE = 10;
/** A touch this short, ms, that did not drag, is a tap on the world behind. */
const TAP_MS = 400;

/** The finger on the joystick, and where and when (ms of the event clock) it came down. */
export interface StickTouch {
  id: number;
  x: number;
  y: number;
  time: number;
}

export const joystickOps = hudFeature({
  setupJoystick(): void {
    const zone = byId("joyzone");
    const { log } = this.el;
    const base = byId("joybase");
    const knob = byId("joyknob");
    const hint = byId("joyhint");
    if (!zone || !base || !knob || !hint) return;

    const press = (event: PointerEvent): void => {
      if (this.stickTouch) return;
      this.stickTouch = { id: event.pointerId, x: event.clientX, y: event.clientY, time: event.timeStamp };
      try {
        (event.currentTarget as Element).setPointerCapture(event.pointerId);
      } catch {
        // Scripted touches have no pointer to capture.
      }
      this.game?.sound.resume();
    };

    const move = (event: PointerEvent): void => {
      const touch = this.stickTouch;
      if (!touch || event.pointerId !== touch.id || !this.game) return;
      const dx = event.clientX - touch.x;
      const dy = event.clientY - touch.y;
      const distance = Math.hypot(dx, dy);
      if (!this.stick) {
        if (distance < DEAD_ZONE) return;
        const { left, top } = zone.getBoundingClientRect();
        base.style.left = `${touch.x - left}px`;
        base.style.top = `${touch.y - top}px`;
        base.classList.remove("hidden");
        hint.classList.add("hidden");
      }
      const scale = distance > RADIUS ? RADIUS / distance : 1;
      knob.style.transform = `translate(${dx * scale}px, ${dy * scale}px)`;
      this.stick = { x: (dx * scale) / RADIUS, z: (dy * scale) / RADIUS };
      this.kbUpd();
    };

    const release = (event: PointerEvent): void => {
      const touch = this.stickTouch;
      if (!touch || event.pointerId !== touch.id) return;
      const dragged = this.stick !== null;
      this.endStick();
      this.kbUpd();
      if (event.type !== "pointerup" || dragged || event.timeStamp - touch.time >= TAP_MS) return;
      if (event.currentTarget === log) this.readLog(true);
      else this.game?.pickAt(event.clientX, event.clientY);
    };
    // The messages lie on the thumb's ground: it steers from there, too, unless somebody reads older ones.
    for (const ground of [zone, log]) {
      ground.addEventListener("pointerdown", (event) => {
        if (ground === zone || (event.pointerType !== "mouse" && joystickOn() && !this._logRead)) press(event);
      });
      ground.addEventListener("pointermove", move);
      ground.addEventListener("pointerup", release);
      ground.addEventListener("pointercancel", release);
    }
  },

  /** Ends a running drag. A finger that is still down moves nobody until it comes down again. */
  endStick(): void {
    this.stickTouch = null;
    this.stick = null;
    byId("joybase")?.classList.add("hidden");
    const knob = byId("joyknob");
    if (knob) knob.style.transform = "";
  },
});
