import { Color, type ColorRepresentation } from "three";
import { TAU } from "../../base/numbers";
import { nativeRandom } from "../../base/random";
import type { Effects } from "./effects";
import { deepen } from "./glow";
import { fxOperations } from "./operations";
import type { EmitOptions } from "./types";

/** One line of a recipe: how many particles of which colour, and how they fly. */
export interface ParticleSet {
  n: number;
  color: ColorRepresentation;
  /** Metres above the effect's own point. */
  y?: number;
  how: EmitOptions;
}

export type ParticleOps = typeof particleOps;

/** Sparks are small: they need less of their hue than rings and trails. Many at once would still blind the player. */
const SPARK_DEPTH = 1.4;
const SPARK_GAIN = 0.65;

const _color = new Color();
const NO_OPTIONS: EmitOptions = {};

export const particleOps = fxOperations({
  /** Spawns particles round a point. All other recipes come down to this. */
  emit(x: number, y: number, z: number, count: number, color: ColorRepresentation, options?: EmitOptions): void {
    const {
      blend,
      dir,
      cone = 0.5,
      speed = 4,
      spread = 0.3,
      up = 2,
      gravity = 6,
      drag = 0.985,
    } = options ?? NO_OPTIONS;
    const { life = 0.7, alpha = 1, size = 0.35, size1, fadeIn = false, hdr } = options ?? NO_OPTIONS;
    const pool = blend === "normal" ? this.norm : this.add;
    const gain = blend === "normal" ? (hdr ?? 1) : SPARK_GAIN * (hdr ?? 2.2);
    _color.set(color);
    if (blend !== "normal") deepen(_color, SPARK_DEPTH);
    const { r, g, b } = _color;
    for (let i = 0; i < count; i++) {
      const p = pool.spawn();
      p.x = x + (nativeRandom() - 0.5) * spread;
      p.y = y + (nativeRandom() - 0.5) * spread;
      p.z = z + (nativeRandom() - 0.5) * spread;
      const azimuth = nativeRandom() * TAU;
      const elevation = (nativeRandom() - 0.3) * Math.PI;
      const quick = nativeRandom();
      if (dir) {
        const s = speed * (0.35 + 0.65 * quick);
        p.vx = (dir.x + (nativeRandom() - 0.5) * 2 * cone) * s;
        p.vz = (dir.z + (nativeRandom() - 0.5) * 2 * cone) * s;
        p.vy = up + ((dir.y ?? 0) + (nativeRandom() - 0.3) * cone) * s;
      } else {
        const s = speed * quick;
        p.vx = Math.cos(azimuth) * Math.cos(elevation) * s;
        p.vz = Math.sin(azimuth) * Math.cos(elevation) * s;
        p.vy = up + Math.sin(elevation) * s;
      }
      p.g = gravity;
      p.drag = drag;
      p.life = p.max = life * (0.6 + 0.6 * nativeRandom());
      p.r = r * gain;
      p.g2 = g * gain;
      p.b = b * gain;
      p.a = alpha;
      p.s0 = size * (0.7 + 0.6 * nativeRandom());
      p.s1 = size1 === undefined ? 0.3 * p.s0 : size1 * (0.7 + 0.6 * nativeRandom());
      p.fadeIn = fadeIn;
    }
  },

  /** The performance test measures with and without particles. */
  setParticles(on: boolean): void {
    this.particlesOff = !on;
    for (const pool of [this.add, this.norm]) {
      pool.points.visible = false;
      if (on) pool.clear();
    }
  },
});

/** Shows the lines of a recipe at one point. */
export function show(fx: Effects, x: number, y: number, z: number, ...sets: readonly ParticleSet[]): void {
  for (const { n, color, y: above = 0, how } of sets) fx.emit(x, y + above, z, Math.round(n), color, how);
}

export function updateParticles(fx: Effects, dt: number): void {
  if (fx.particlesOff) {
    fx.add.points.visible = fx.norm.points.visible = false;
    return;
  }
  fx.add.update(dt);
  fx.norm.update(dt);
}
