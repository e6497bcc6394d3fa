import { clamp } from "../base/numbers";
import type { AppContext } from "./context";

const clampZoom = (zoom: number): number => clamp(zoom, 0.6, 1.6);

const fingerDistance = (touches: TouchList): number => {
  const [a, b] = [touches[0], touches[1]];
  return a && b ? Math.hypot(a.clientX - b.clientX, a.clientY - b.clientY) : 0;
};

/** Taps pick targets, two fingers and the wheel zoom, the mouse shows what a click would do. */
export function installCanvasInput(app: AppContext): void {
  const canvas = app.renderer.domElement;
  let pinch: { distance: number; zoom: number } | null = null;
  let press: { x: number; y: number; at: number } | null = null;
  let mouse: { x: number; y: number } | null = null;
  let lastHover = 0;
  let cursor = "";

  const passive = { passive: true };
  // Only fingers on the canvas pinch: a thumb on the joystick must not spoil the other hand's taps.
  canvas.addEventListener(
    "touchstart",
    ({ targetTouches: touches }) => {
      if (touches.length === 2) pinch = { distance: fingerDistance(touches), zoom: app.game?.zoom ?? 1 };
    },
    passive,
  );
  canvas.addEventListener(
    "touchmove",
    ({ targetTouches: touches }) => {
      const distance = fingerDistance(touches);
      if (touches.length === 2 && pinch && app.game && distance > 0)
        app.game.zoom = clampZoom((pinch.zoom * pinch.distance) / distance);
    },
    passive,
  );
  const endPinch = ({ targetTouches: touches }: TouchEvent) => {
    if (touches.length < 2) pinch = null;
  };
  canvas.addEventListener("touchend", endPinch, passive);
  canvas.addEventListener("touchcancel", endPinch, passive);
  canvas.addEventListener(
    "wheel",
    ({ deltaY }) => {
      if (app.game) app.game.zoom = clampZoom(app.game.zoom * (deltaY > 0 ? 1.08 : 0.92));
    },
    passive,
  );

  canvas.addEventListener("pointerdown", ({ clientX, clientY }) => {
    press = { x: clientX, y: clientY, at: performance.now() };
    app.sound.resume();
  });
  canvas.addEventListener("pointerup", ({ clientX, clientY }) => {
    const moved = press && Math.hypot(clientX - press.x, clientY - press.y);
    const tapped = press && moved !== null && moved < 12 && performance.now() - press.at < 400;
    press = null;
    if (tapped && app.game && !pinch) app.game.pickAt(clientX, clientY);
  });

  const showCursor = (kind: string | null | undefined) => {
    const next = kind ? `cur-${kind}` : "";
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
    mouse = { x: clientX, y: clientY };
    const now = performance.now();
    if (now - lastHover < 100) return;
    lastHover = now;
    hover();
  });
  // Under a resting mouse the world moves on.
  setInterval(hover, 250);
  canvas.addEventListener("pointerleave", () => {
    mouse = null;
    if (app.game) app.game.hover = null;
    showCursor(null);
  });

  document.addEventListener("contextmenu", (event) => event.preventDefault());
}
