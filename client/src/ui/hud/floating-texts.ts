import type { Camera, Vector3 } from "three";
import { nativeRandom } from "../../base/random";
import { makeEl } from "../dom";
import type { FloatingText } from "../types";
import { hudFeature } from "./feature";
import { addPlates, plateBefore } from "./labels";
import { covers, type Spot, settle, viewport } from "./spacing";

/** Seconds a text lives, and from when on it fades. */
const LIFE = 1.1;
const FADE = 0.7;
/** World units a second that it rises. */
const RISE = 1.6;
/** How early a text makes way for a name in the north, px, and how fast it goes aside, px a second. */
const AHEAD = 34;
const ASIDE = 260;
/** A name tag this near, px, pushes a new text up. */
const NEAR_X = 50;
const NEAR_Y = 45;

const MISSES = new Set(["errou", "esquivou"]);

/** A number grows with the blow: from a damage of this many points on it is half as large again. */
const HEAVY_BLOW = 50;
const blowSize = (text: string): number => {
  const points = Number.parseInt(text.replace(/^-/, ""), 10);
  return points > 0 ? 1 + 0.5 * Math.min(1, points / HEAVY_BLOW) : 1;
};

const _others: Spot[] = [];

export const floatingTextOps = hudFeature({
  floatText(pos: Vector3, text: string, color = "#fff", big = false): void {
    const shown = String(text);
    const miss = MISSES.has(shown);
    const el = makeEl("div", miss ? "float miss" : big ? "float big" : "float");
    el.textContent = shown;
    if (!miss) el.style.color = color;
    this.el.floats.append(el);
    const size = miss ? 1 : blowSize(shown);
    const half = (miss ? 8 : big ? 15 : 11) * size;
    this.floats.push({
      ...{ el, pos: pos.clone(), t: 0, dx: (nativeRandom() - 0.5) * 30 },
      ...{ half, size, halfWidth: shown.length * half * 0.36 + 4, x: 0, y: 0, aside: 0, way: 0 },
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

  /** A new text finds its place over the name tag, clear of the hero and of the texts that are already there. */
  placeFloat(float: FloatingText, camera: Camera): void {
    const { v } = this;
    const lift = this.floatLift(float, camera, viewport.width, viewport.height);
    v.copy(float.pos).project(camera);
    const x = ((v.x + 1) / 2) * viewport.width;
    const y = ((1 - v.y) / 2) * viewport.height - lift;
    float.x = x;
    float.y = y;
    _others.length = 0;
    _others.push(this.heroSpot);
    addPlates(_others);
    for (const other of this.floats) if (other.lift !== undefined) _others.push(other);
    settle(float, _others);
    float.aside = float.x - x;
    float.lift = lift + y - float.y;
  },

  moveFloats(dt: number, camera: Camera): void {
    const { floats, v } = this;
    for (const float of floats) if (float.lift === undefined) this.placeFloat(float, camera);
    // The objective steps back in a fight.
    const box = this.game?.inCombatT ? null : this.objectiveSpot;
    for (let i = floats.length - 1; i >= 0; i--) {
      const float = floats[i] as FloatingText;
      float.t += dt;
      if (float.t > LIFE) {
        float.el.remove();
        floats.splice(i, 1);
        continue;
      }
      v.copy(float.pos);
      v.y += float.t * RISE;
      v.project(camera);
      float.x = ((v.x + 1) / 2) * viewport.width + float.dx * float.t + float.aside;
      float.y = ((1 - v.y) / 2) * viewport.height - (float.lift ?? 0);
      const plate = plateBefore(float, AHEAD) ?? (box && covers(float, box) ? box : null);
      if (plate) {
        // To the nearer side, and it keeps to that.
        if (!float.way) float.way = float.x < plate.x ? -1 : 1;
        const step = float.way * ASIDE * dt;
        float.aside += step;
        float.x += step;
        // Whoever stands in its way goes along.
        for (const other of floats) {
          if (other === float || (other.x - float.x) * step <= 0 || !covers(other, float)) continue;
          other.aside += step;
          other.x += step;
          other.way = float.way;
        }
      }
      const scale = (float.t < 0.12 ? 0.6 + float.t * 4 : 1) * float.size;
      const { style } = float.el;
      style.transform = `translate(${float.x.toFixed(1)}px, ${float.y.toFixed(1)}px) translate(-50%, -50%) scale(${scale.toFixed(2)})`;
      style.opacity = float.t < FADE ? "1" : ((LIFE - float.t) / (LIFE - FADE)).toFixed(2);
    }
  },
});
