/*
 * Turns pointer and wheel events into target picks, zoom and a cursor that follows what lies under
 * the mouse. Touches are told to a Pinch in the capture phase; when it comes on, the zoom is
 * remembered and the joystick gives up its thumb, which it gets back if no zooming came of it.
 * Handlers look up `app.game` at the time of the event, since it is null until a character enters.
 */
import { clamp } from "../base/numbers";
import { Pinch } from "../ui/input/pinch";
import type { AppContext } from "./context";

const clampZoom = (zoom: number): number => clamp(zoom, 0.6, 1.6);

/** What a finger may come down on, beside the picture. */
const GROUNDS = [
  ["#joyzone, #log", "stick"],
  ["#actions", "button"],
] as const;

/** Taps pick targets, two fingers and the wheel zoom, the mouse shows what a click would do. */
export function installCanvasInput(app: AppContext): void {
  const canvas = app.renderer.domElement;
  const pinch = new Pinch();
  let press: { x: number; y: number; at: number } | null = null;
  let mouse: { x: number; y: number } | null = null;
  let lastHover = 0;
  let cursor = "";

  /** The thumb that would steer, if the two fingers do not zoom after all. */
  let thumb: AppContext["ui"]["stickTouch"] = null;
  let zoom = 1;
  const begin = (): void => {
    zoom = app.game?.zoom ?? 1;
    const { stickTouch = null } = app.ui;
    thumb = stickTouch && pinch.holds(stickTouch.id) ? stickTouch : null;
    if (!thumb) return;
    app.ui.endStick?.();
    app.ui.kbUpd();
  };
  // Carries the answer from the capturing listener to the bubbling one: the joystick takes its
  // thumb between the two, and begin needs to see that.
  let begins = false;
  // Before the buttons, which keep their presses to themselves.
  window.addEventListener(
    "pointerdown",
    ({ target, pointerType, pointerId, clientX: x, clientY: y, timeStamp: time }) => {
      if (pointerType === "mouse" || !(target instanceof Element)) return;
      const on = target === canvas ? "picture" : GROUNDS.find(([ground]) => target.closest(ground))?.[1];
      const before = pinch.on;
      if (on) pinch.down(pointerId, { x, y, time, on }, !!app.ui.stick);
      begins = !before && pinch.on;
    },
    true,
  );
  // After the joystick: it has taken its thumb by now.
  window.addEventListener("pointerdown", () => begins && begin());
  window.addEventListener("pointermove", ({ pointerId, clientX, clientY, timeStamp }) => {
    const before = pinch.on;
    const factor = pinch.move(pointerId, clientX, clientY, timeStamp);
    if (!before && pinch.on) {
      begin();
      // Whatever was pressed was not meant.
      for (const button of document.querySelectorAll("#actions .press, #btn-attack"))
        button.dispatchEvent(new PointerEvent("pointercancel"));
    }
    if (factor === null || !app.game) return;
    // The factor applies to the zoom at the pinch's start, not to the latest one: from 1.2, a
    // factor of 1.5 gives 1.8, clamped to 1.6.
    app.game.zoom = clampZoom(zoom * factor);
    // A finger that has zoomed must not pick a target when it lifts.
    press = null;
  });
  const leave = ({ pointerId }: PointerEvent): void => {
    // pinch.up stands first, so it hears of a leaving pointer even when there is no thumb to give
    // back. The stick regains its thumb only if the other finger left and nothing was zoomed.
    if (pinch.up(pointerId) && thumb && !pinch.zoomed && thumb.id !== pointerId) app.ui.stickTouch = thumb;
  };
  window.addEventListener("pointerup", leave, true);
  window.addEventListener("pointercancel", leave, true);
  canvas.addEventListener(
    "wheel",
    ({ deltaY }) => {
      if (app.game) app.game.zoom = clampZoom(app.game.zoom * (deltaY > 0 ? 1.08 : 0.92));
    },
    { passive: true },
  );

  canvas.addEventListener("pointerdown", ({ clientX, clientY, timeStamp }) => {
    press = { x: clientX, y: clientY, at: timeStamp };
    app.sound.resume();
  });
  canvas.addEventListener("pointerup", ({ clientX, clientY, timeStamp }) => {
    const moved = press && Math.hypot(clientX - press.x, clientY - press.y);
    // From (100, 100) to (108, 106) is 10 pixels: released after 250 ms, that is a tap.
    const tapped = press && moved !== null && moved < 12 && timeStamp - press.at < 400;
    press = null;
    if (tapped) app.game?.pickAt(clientX, clientY);
  });

  const showCursor = (kind: string | null | undefined) => {
    const next = kind ? `cur-${kind}` : "";
    // `cursor` names the class now on the body, so an unchanged kind touches no styles and a
    // changed one removes just its forerunner.
    if (next === cursor) return;
    if (cursor) document.body.classList.remove(cursor);
    if (next) document.body.classList.add(next);
    cursor = next;
  };
  const hover = () => {
    if (mouse && app.game) showCursor(app.game.hoverAt(mouse.x, mouse.y));
  };
  canvas.addEventListener("pointermove", ({ pointerType, clientX, clientY }) => {
    if (pointerType !== "mouse") return;
    // Kept even when the limit below skips this move, so that the timer's next hover uses the
    // latest place.
    mouse = { x: clientX, y: clientY };
    const now = performance.now();
    if (now - lastHover < 100) return;
    lastHover = now;
    hover();
  });
  // Under a resting mouse the world moves on.
  setInterval(hover, 250);
  canvas.addEventListener("pointerleave", () => {
    // Otherwise the timer would go on hovering at the last place and bring the cursor back.
    mouse = null;
    if (app.game) app.game.hover = null;
    showCursor(null);
  });

  document.addEventListener("contextmenu", (event) => event.preventDefault());
}
