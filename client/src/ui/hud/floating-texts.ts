import type { Camera, Vector3 } from "three";
import { nativeRandom } from "../../base/random";
import { makeEl } from "../dom";
import type { FloatingText } from "../types";
import { hudFeature } from "./feature";

/** Seconds a text lives, and from when on it fades. */
const LIFE = 1.1;
const FADE = 0.7;
/** World units a second that it rises. */
const RISE = 1.6;
/** A name tag this near, px, pushes a new text up. */
const NEAR_X = 50;
const NEAR_Y = 45;

const MISSES = new Set(["errou", "esquivou"]);

export const floatingTextOps = hudFeature({
  floatText(pos: Vector3, text: string, color = "#fff", big = false): void {
    const miss = MISSES.has(text);
    const el = makeEl("div", miss ? "float miss" : big ? "float big" : "float");
    el.textContent = String(text);
    if (!miss) el.style.color = color;
    this.el.floats.append(el);
    this.floats.push({
      el,
      pos: pos.clone(),
      t: 0,
      dx: (nativeRandom() - 0.5) * 30,
      half: miss ? 8 : big ? 15 : 11,
    });
  },

  /** How far a new text must rise, px, to stand just above the nearest name tag. */
  floatLift(float: FloatingText, camera: Camera, width: number, height: number): number {
    const { v } = this;
    v.copy(float.pos).project(camera);
    const x = ((v.x + 1) / 2) * width;
    const y = ((1 - v.y) / 2) * height;
    let nearest = Number.POSITIVE_INFINITY;
    let lift = 0;
    for (const label of this.labelEls.values()) {
      const dx = Math.abs(label._ax - x);
      const dy = Math.abs(label._ay - y);
      if (dx > NEAR_X || dy > NEAR_Y || dx + dy >= nearest) continue;
      nearest = dx + dy;
      lift = Math.max(0, y - (label._ay - label._lh - 3 - float.half));
    }
    return lift;
  },

  moveFloats(dt: number, camera: Camera): void {
    const { floats, v } = this;
    for (let i = floats.length - 1; i >= 0; i--) {
      const float = floats[i] as FloatingText;
      float.t += dt;
      if (float.t > LIFE) {
        float.el.remove();
        floats.splice(i, 1);
        continue;
      }
      float.lift ??= this.floatLift(float, camera, innerWidth, innerHeight);
      v.copy(float.pos);
      v.y += float.t * RISE;
      v.project(camera);
      const x = ((v.x + 1) / 2) * innerWidth + float.dx * float.t;
      const y = ((1 - v.y) / 2) * innerHeight - float.lift;
      const scale = float.t < 0.12 ? 0.6 + float.t * 4 : 1;
      const { style } = float.el;
      style.transform = `translate(${x.toFixed(1)}px, ${y.toFixed(1)}px) translate(-50%, -50%) scale(${scale.toFixed(2)})`;
      style.opacity = float.t < FADE ? "1" : ((LIFE - float.t) / (LIFE - FADE)).toFixed(2);
    }
  },
});
