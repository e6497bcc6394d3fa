import { ClampToEdgeWrapping, type Texture } from "three";
import { clamp01, lerp } from "../../base/numbers";
import { tiledFbm } from "./noise";
import { dataTexture } from "./texture-kinds";

/** Distance from the middle, 0 to 1 at the edge, and the colour there: red, green, blue (0 to 255) and opacity. */
type Stop = readonly [offset: number, r: number, g: number, b: number, opacity: number];

/** A round glow from the middle of a square picture to its edge. Reckoned, not painted: the page's first canvas is slow. */
function halo(size: number, stops: readonly Stop[]): Texture {
  const bytes = new Uint8Array(size * size * 4);
  for (let y = 0, p = 0; y < size; y++) {
    for (let x = 0; x < size; x++, p += 4) {
      const r = (2 * Math.hypot(x + 0.5 - size / 2, y + 0.5 - size / 2)) / size;
      const at = Math.max(
        1,
        stops.findIndex(([offset]) => offset >= r),
      );
      const [from, to] = r >= 1 ? [stops.at(-1)!, stops.at(-1)!] : [stops[at - 1]!, stops[at]!];
      const k = to === from ? 0 : (r - from[0]) / (to[0] - from[0]);
      for (let c = 0; c < 3; c++) bytes[p + c] = lerp(from[c + 1]!, to[c + 1]!, k);
      bytes[p + 3] = 255 * lerp(from[4], to[4], k);
    }
  }
  const texture = dataTexture(bytes, size);
  texture.wrapS = texture.wrapT = ClampToEdgeWrapping;
  return texture;
}

export const glowSprite = (): Texture =>
  halo(64, [
    [0, 255, 255, 255, 1],
    [0.25, 255, 255, 255, 0.6],
    [1, 255, 255, 255, 0],
  ]);

/** Warm lamp light as it lies on the ground. */
export const poolSprite = (): Texture =>
  halo(128, [
    [0, 255, 170, 80, 0.9],
    [0.35, 255, 120, 40, 0.35],
    [1, 255, 90, 20, 0],
  ]);

/** The soft dark patch under an actor. */
export const blobSprite = (): Texture =>
  halo(64, [
    [0, 0, 0, 0, 0.6],
    [0.6, 0, 0, 0, 0.3],
    [1, 0, 0, 0, 0],
  ]);

export function smokeSprite(size = 128): Texture {
  const bytes = new Uint8Array(size * size * 4).fill(255);
  for (let y = 0, p = 3; y < size; y++) {
    for (let x = 0; x < size; x++, p += 4) {
      const r = 2 * Math.hypot(x / size - 0.5, y / size - 0.5);
      const cloud = tiledFbm(x / size, y / size, 4, 4, 181);
      bytes[p] = clamp01(clamp01((1 - r) * 1.4) * (0.4 + 0.8 * cloud)) * 255;
    }
  }
  const texture = dataTexture(bytes, size);
  texture.wrapS = ClampToEdgeWrapping;
  texture.wrapT = ClampToEdgeWrapping;
  return texture;
}
