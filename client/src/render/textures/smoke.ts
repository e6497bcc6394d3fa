import { clamp01 } from "../../base/numbers";
import type { BakedSurface } from "./bake";
import { tiledFbm } from "./noise";

/** A puff of smoke: white all over, its form is in the opacity. */
export function bakeSmoke(size: number): BakedSurface {
  const map = new Uint8Array(size * size * 4).fill(255);
  for (let y = 0, p = 3; y < size; y++) {
    for (let x = 0; x < size; x++, p += 4) {
      const r = 2 * Math.hypot(x / size - 0.5, y / size - 0.5);
      const cloud = tiledFbm(x / size, y / size, 4, 4, 181);
      map[p] = clamp01(clamp01((1 - r) * 1.4) * (0.4 + 0.8 * cloud)) * 255;
    }
  }
  return { size, map, normalMap: new Uint8Array(0) };
}
