import type { BakedSurface } from "./bake";
import { cutoutLevels, type Level } from "./cutout-levels";
import { paintFlora } from "./flora";
import { paintBough, paintFern, paintGrass, paintLeaves, restartFoliage } from "./foliage";

/** The cut-out textures of plants, always painted in this order: they share one source of chance. */
const PAINTERS = {
  leaf: paintLeaves(88),
  leafAutumn: paintLeaves(40),
  bough: paintBough,
  grassBlade: paintGrass,
  fern: paintFern,
  flora: paintFlora,
};
/** Sheets of many pictures are that many times as wide. */
const WIDER: { [key: string]: number } = { flora: 2 };

export type FoliageKey = keyof typeof PAINTERS;
/** Each texture with all its mipmaps. */
export type FoliageSheets = Record<FoliageKey, Level[]>;

/** A job of this name asks for all plants at once, every other one for a surface. */
export const FOLIAGE = "foliage";
/** Null when a worker cannot do it. */
export type Baked = BakedSurface | FoliageSheets | null;

/** A square canvas to paint on, or null where there is none. */
export type CanvasMaker = (size: number) => CanvasRenderingContext2D | null;

export const pageCanvas: CanvasMaker = (size) => {
  if (typeof document === "undefined") return null;
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = size;
  return canvas.getContext("2d", { willReadFrequently: true });
};

/** For workers. */
export const loneCanvas: CanvasMaker = (size) => {
  if (typeof OffscreenCanvas === "undefined") return null;
  const context = new OffscreenCanvas(size, size).getContext("2d", { willReadFrequently: true });
  return context as unknown as CanvasRenderingContext2D | null;
};

/** So much may a colour change on its way through a canvas. */
const ROUNDING = 12;

/**
 * Whether the browser scrambles what is read back from a canvas, against sites that would know the device by it. Plants
 * and portraits are then noise.
 */
export function scrambles(canvas: CanvasMaker): boolean {
  const context = canvas(8);
  if (!context) return false;
  const colour = [40, 90, 160, 255];
  context.fillStyle = `rgb(${colour.slice(0, 3)})`;
  context.fillRect(0, 0, 8, 8);
  return context.getImageData(0, 0, 8, 8).data.some((value, i) => Math.abs(value - (colour[i % 4] ?? 0)) > ROUNDING);
}

/** Paints all plants. Null where nothing can be painted. */
export function paintFoliage(plain: number, canvas: CanvasMaker): FoliageSheets | null {
  const sheets = {} as FoliageSheets;
  restartFoliage();
  for (const [key, paint] of Object.entries(PAINTERS)) {
    const size = plain * (WIDER[key] ?? 1);
    const context = canvas(size);
    if (!context) return null;
    paint(context, size);
    const painted = context.getImageData(0, 0, size, size).data;
    // Row 0 of a texture is its lowest.
    const data = new Uint8Array(size * size * 4);
    const row = size * 4;
    for (let y = 0; y < size; y++) data.set(painted.subarray(y * row, (y + 1) * row), (size - 1 - y) * row);
    sheets[key as FoliageKey] = cutoutLevels(data, size);
  }
  return sheets;
}
