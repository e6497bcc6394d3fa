import { ClampToEdgeWrapping, type Texture } from "three";
import { clamp01 } from "../../base/numbers";
import { tiledFbm } from "./noise";
import { canvasTexture, dataTexture, emptyTexture } from "./texture-kinds";

type Stop = readonly [offset: number, color: string];

/** A round glow from the middle of a square picture to its edge. */
function halo(size: number, stops: readonly Stop[]): Texture {
  const texture = canvasTexture(size, (context, n) => {
    const m = n / 2;
    const gradient = context.createRadialGradient(m, m, 0, m, m, m);
    for (const [offset, color] of stops) gradient.addColorStop(offset, color);
    context.fillStyle = gradient;
    context.fillRect(0, 0, n, n);
  });
  return texture ?? emptyTexture();
}

export const glowSprite = (): Texture =>
  halo(64, [
    [0, "rgba(255,255,255,1)"],
    [0.25, "rgba(255,255,255,0.6)"],
    [1, "rgba(255,255,255,0)"],
  ]);

/** Warm lamp light as it lies on the ground. */
export const poolSprite = (): Texture =>
  halo(128, [
    [0, "rgba(255,170,80,0.9)"],
    [0.35, "rgba(255,120,40,0.35)"],
    [1, "rgba(255,90,20,0)"],
  ]);

/** The soft dark patch under an actor. */
export const blobSprite = (): Texture =>
  halo(64, [
    [0, "rgba(0,0,0,0.6)"],
    [0.6, "rgba(0,0,0,0.3)"],
    [1, "rgba(0,0,0,0)"],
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
