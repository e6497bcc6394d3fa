import { FieldMaker } from "./fields";

/** What a recipe writes for each pixel: a colour from 0 to 1 and a height. One record is used for all. */
export interface Texel {
  r: number;
  g: number;
  b: number;
  h: number;
}

/** Writes the pixel of column i and row j, which lies at texture coordinates u and v. */
export type Painter = (out: Texel, i: number, j: number, u: number, v: number) => void;

/** Prepares the noise of a surface, then hands back its painter, which reads the noise of its row by column. */
export type Recipe = (fields: FieldMaker) => Painter;

export interface BakedSurface {
  size: number;
  /** RGBA bytes; row 0 lies at v = 0. */
  map: Uint8Array<ArrayBuffer>;
  normalMap: Uint8Array<ArrayBuffer>;
}

/**
 * Turns heights into a normal map that tiles. Its green channel grows with the slope,
 * so materials read it with a negative vertical normal scale.
 */
export function normalFromHeight(heights: Float32Array, size: number, k: number): Uint8Array<ArrayBuffer> {
  const out = new Uint8Array(size * size * 4);
  for (let y = 0; y < size; y++) {
    const row = y * size;
    const above = ((y + size - 1) % size) * size;
    const below = ((y + 1) % size) * size;
    for (let x = 0; x < size; x++) {
      const left = x === 0 ? size - 1 : x - 1;
      const right = x === size - 1 ? 0 : x + 1;
      const dx = (heights[row + right]! - heights[row + left]!) * k;
      const dy = (heights[below + x]! - heights[above + x]!) * k;
      const length = Math.sqrt(dx * dx + dy * dy + 1);
      const p = (row + x) * 4;
      out[p] = ((-dx / length) * 0.5 + 0.5) * 255;
      out[p + 1] = ((dy / length) * 0.5 + 0.5) * 255;
      out[p + 2] = ((1 / length) * 0.5 + 0.5) * 255;
      out[p + 3] = 255;
    }
  }
  return out;
}

const toByte = (share: number): number => (share <= 0 ? 0 : share >= 1 ? 255 : (share * 255) | 0);

/** Runs a recipe over a whole texture. With `tall` the map's alpha holds the heights, which then lie between 0 and 1. */
export function paintPixels(
  size: number,
  recipe: Recipe,
  tall = false,
): { map: Uint8Array<ArrayBuffer>; heights: Float32Array } {
  const fields = new FieldMaker(size);
  const paint = recipe(fields);
  const map = new Uint8Array(size * size * 4);
  const heights = new Float32Array(size * size);
  const texel: Texel = { r: 0, g: 0, b: 0, h: 0 };
  for (let j = 0, p = 0; j < size; j++) {
    fields.moveTo(j);
    for (let i = 0; i < size; i++, p++) {
      paint(texel, i, j, i / size, j / size);
      map[p * 4] = toByte(texel.r);
      map[p * 4 + 1] = toByte(texel.g);
      map[p * 4 + 2] = toByte(texel.b);
      map[p * 4 + 3] = tall ? toByte(texel.h) : 255;
      heights[p] = texel.h;
    }
  }
  return { map, heights };
}

/** Bakes a surface. The relief looks the same at every size. */
export function bakePixels(size: number, recipe: Recipe, normalStrength = 2, tall = false): BakedSurface {
  const { map, heights } = paintPixels(size, recipe, tall);
  return { size, map, normalMap: normalFromHeight(heights, size, (normalStrength * size) / 256) };
}
